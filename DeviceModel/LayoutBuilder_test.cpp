#include "DeviceModel/LayoutBuilder.h"

#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>

#include "dtm/runtime/ComApartment.h"
#include "dtm/runtime/LanguageSupport.h"
#include "platform/system/Text.h"

using testing::HasSubstr;

TEST(LayoutBuilder, PicksTheLayoutOfAUserInterface) {
    const ComApartment apartment;
    const std::string path = std::filesystem::path(testing::TempDir()) / "LayoutBuilder_test.xml";
    std::ofstream(path) << "<Layouts><UILayoutDescription progId=\"Bob's\"><Entry label='{OK_KEY}'/>"
                           "</UILayoutDescription><Group><UILayoutDescription a='others'/></Group></Layouts>";
    CLayoutBuilder builder;
    EXPECT_EQ(builder.GetLayoutDescription(L"Bob's"), L"<UILayoutDescription />");
    builder.LoadLayoutFile(L"C:" + FromUtf8(path));
    std::filesystem::remove(path);
    EXPECT_THAT(builder.GetLayoutDescription(L"Bob's"),
                HasSubstr(L"label=\"" + TranslateText(L"OK_KEY") + L"\""));
    EXPECT_THAT(builder.GetLayoutDescription(L"bob's"), HasSubstr(L"others"));
    EXPECT_ANY_THROW(builder.LoadLayoutFile(L"C:" + FromUtf8(path)));
}
