#include <gmock/gmock.h>

#include "interfaces/Plot.h"
#include "interfaces/UINotifications.h"
#include "platform/window/Picture.h"
#include "ui/framework/testing/UserInterfaceTest.h"
#include "ui/observe/ObserveValues.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class ObservePage : public UserInterfaceTest {
protected:
    ObservePage() : UserInterfaceTest(vintrelUI, L"Vintrel.dll") {
        dtm->items = {{L"IsIdentityCheckNeeded", L"0"}, {L"IsConsistencyUploadNeeded", L"0"}};
    }
};

TEST_F(ObservePage, Opens) {
    ASSERT_TRUE(Open());
    SaveWindowAsPng(host, L"C:\\tmp\\observe.png");
}

}  // namespace
