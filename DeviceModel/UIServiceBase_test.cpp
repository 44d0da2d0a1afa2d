#include "DeviceModel/UIServiceBase.h"

#include <atomic>
#include <thread>

#include "DeviceModel/ModelTest.h"
#include "DeviceModel/NumericParameter.h"
#include "DeviceModel/StringParameter.h"
#include "dtm/documents/UserInfo.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/LogCapture.h"

namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

// Has one page, 7.
class OnePageService : public CUIServiceBase {
public:
    using CUIServiceBase::CUIServiceBase;

    std::wstring GetLayoutDescription(const CUserInfo&, const std::wstring&, LONG) override { return {}; }
    std::wstring GetViewLayoutDescription(const CUserInfo&, const std::wstring&, LONG, LONG) override {
        return layout;
    }

    std::wstring layout =
        L"<UILayoutDescription><ApplicationArea><GenericView viewId='7'>"
        L"<FdtNumericControl tag='1' enabled='0'/><FdtImageControl tag=''/>"
        L"<FdtOptionControl tag='2'><ChoiceCollection><Choice tag='1'/></ChoiceCollection></FdtOptionControl>"
        L"</GenericView></ApplicationArea></UILayoutDescription>";
};

class UIServiceBaseTest : public ModelTest {
protected:
    UIServiceBaseTest() {
        for (CVirtualMemory* memory : {&offline, &online}) {
            CParameterFactory(memory, &services).CreateNumericParameter(1, L"Speed", ValueType::UInt8);
            CParameterFactory(memory, &services).CreateStringParameter(2, L"Tag", ValueType::Ascii, 10);
        }
        online.GetPrimitiveParameter(1)->SetPreEditAction(5, &operations);
        online.GetPrimitiveParameter(1)->SetPostEditAction(9, &operations);
    }

    LogCapture log{L"LOG_LEVEL_ERROR"};
    NotedAudit audit;
    NotedOperations operations;
    OnePageService service{parameters, services, audit, &operations};
};

}  // namespace

TEST_F(UIServiceBaseTest, EditsAreCheckedAndRecorded) {
    EXPECT_EQ(service.SetEngineeringValue(DATASET_OFFLINE, 1, L"12"), L"");
    EXPECT_EQ(offline.GetParameter(1)->GetEngineeringValue(), L"12");
    EXPECT_EQ(online.GetParameter(1)->GetEngineeringValue(), L"0");
    EXPECT_THAT(audit.events,
                ElementsAre(AllOf(HasSubstr(L"Speed"), HasSubstr(L"\"0\""), HasSubstr(L"\"12\""))));

    EXPECT_NE(service.SetEngineeringValue(DATASET_OFFLINE, 1, L"256"), L"");
    EXPECT_EQ(service.SetEngineeringValue(DATASET_OFFLINE, 99, L"1"),
              TranslateText(L"UISERVICE_NONEXISTENT_PARAM"));
    EXPECT_EQ(service.SetEngineeringValue(5, 1, L"1"), TranslateText(L"UISERVICE_UNKNOWN_ERROR"));
    EXPECT_EQ(offline.GetParameter(1)->GetEngineeringValue(), L"12");
    EXPECT_EQ(audit.events.size(), 1u);
}

TEST_F(UIServiceBaseTest, TellsWhatTheControlsShow) {
    service.SetEngineeringValue(DATASET_OFFLINE, 2, L"{OK_KEY}");
    const std::wstring data = service.GetViewData(
        DATASET_ONLINE,
        L"<ListOfControls><Control tag='2' showInstanceDatasetIcon='1'/><Control/><Control tag='2'/>"
        L"</ListOfControls>");
    EXPECT_THAT(data, HasSubstr(L"preEditActionFlag=\"0\""));
    EXPECT_LT(data.find(L"value=\"{OK_KEY}\""), data.find(L"value=\"\""));  // what users type is no text key
    EXPECT_THAT(service.GetViewData(DATASET_ONLINE, L"<ListOfControls><Control tag='1'/></ListOfControls>"),
                HasSubstr(L"preEditActionFlag=\"1\""));
    EXPECT_EQ(service.GetViewData(DATASET_ONLINE, L"<ListOfControls><Control tag='a'/></ListOfControls>"),
              L"<ViewData />");
    EXPECT_EQ(service.GetViewData(DATASET_ONLINE, L"no document"), L"<ViewData />");
    EXPECT_ANY_THROW(service.GetViewData(5, L"<ListOfControls/>"));
}

TEST_F(UIServiceBaseTest, DescribesTheControlsOfAPage) {
    const std::wstring data = service.GetViewData(CUserInfo(), L"UI", DATASET_OFFLINE, 7);
    const std::size_t second = data.find(L"name=\"Tag\"");
    EXPECT_LT(data.find(L"name=\"Speed\""), second);
    EXPECT_EQ(data.find(L"name=\"Speed\"", second), std::wstring::npos);  // not for the choice
    EXPECT_LT(data.find(L"enabled=\"0\""), second);
    EXPECT_EQ(data.find(L"enabled=\"0\"", second), std::wstring::npos);
    EXPECT_EQ(service.GetViewData(CUserInfo(), L"UI", DATASET_OFFLINE, 8), L"<ViewData/>");
}

TEST_F(UIServiceBaseTest, RunsTheMethodsAroundEditing) {
    service.ExecutePreEditActions(
        DATASET_ONLINE,
        L"<ListOfControls><Control tag='method_set'/><Control tag='1'/><Control tag='99'/></ListOfControls>");
    EXPECT_EQ(std::exchange(operations.notes, L""), L"5UI ");
    service.ExecutePreEditActions(DATASET_ONLINE, service.layout, 7);
    EXPECT_EQ(operations.notes, L"5UI ");
    EXPECT_FALSE(service.ExecutePostEditAction(DATASET_ONLINE, 1));  // method 9 fails
    EXPECT_TRUE(service.ExecutePostEditAction(DATASET_ONLINE, 2));
    EXPECT_FALSE(service.ExecutePostEditAction(DATASET_ONLINE, 99));
}

TEST_F(UIServiceBaseTest, DescribesWhatAnotherThreadChanges) {
    CPrimitiveParameter& speed = *online.GetPrimitiveParameter(1);
    std::atomic<bool> done = false;
    std::thread worker([&] {
        for (int i = 0; !done; ++i) {
            const std::wstring text(i % 2 ? 30 : 5, L'x');
            speed.SetUnit(text);
            speed.SetLabel(text);
            speed.SetHelp(text);
        }
    });
    for (int i = 0; i < 200; ++i) {
        EXPECT_THAT(service.GetParameterDescription(DATASET_ONLINE, 1), HasSubstr(L"name=\"Speed\""));
        speed.GetLabel();
    }
    done = true;
    worker.join();
}
