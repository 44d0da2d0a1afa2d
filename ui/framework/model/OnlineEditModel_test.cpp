#include "ui/framework/model/OnlineEditModel.h"

#include <gmock/gmock.h>

#include "ui/framework/model/ModelTest.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class TestModel : public COnlineEditModel {
    std::wstring GetBuiltInLayout() const override {
        return L"<UILayoutDescription><NavigationArea hide='1'>"
               L"<Entry label='Page' assignedApplicationViewId='1'/></NavigationArea></UILayoutDescription>";
    }
    bool OnViewRequest(CViewRequestEvent& event) override {
        if (event.viewId != 1) return false;
        AddView(1, MakeWindowPtr<TestPage>());
        return true;
    }
};

class OnlineEditModelTest : public ModelTest {
protected:
    OnlineEditModelTest() {
        controller.model = &model;
        dtm->items = {{L"IsIdentityCheckNeeded", L"0"}, {L"IsConsistencyUploadNeeded", L"0"}};
    }

    void Start() {
        model.Initialize(&controller, &controller, dtm.GetInterfacePtr(), L"invoke 7", L"Test.UICtrl");
        model.Start();
    }
    // With a check that waits.
    void StartWithChecks() {
        dtm->items.clear();
        Start();
        ASSERT_EQ(controller.activeViewId, CONSISTENCY_VIEW_ID);
    }
    bool Set(CValueEvent&& event) {
        event.tag = L"10";
        const bool isHandled = controller.FireEvent(event);
        reason = event.failed ? event.message : L"";
        return isHandled;
    }

    TestModel model;
    std::wstring reason;
};

TEST_F(OnlineEditModelTest, ShowsItsPageWhenNothingIsToBeChecked) {
    Start();
    EXPECT_EQ(controller.activeViewId, 1);
    EXPECT_THAT(dtm->CallsOf(L"ManageEditSession"), IsEmpty());
    EXPECT_TRUE(controller.isToolbarHidden);
}

TEST_F(OnlineEditModelTest, ShowsTheProgressOfTheChecks) {
    StartWithChecks();
    EXPECT_THAT(dtm->CallsOf(L"ManageEditSession"), ElementsAre(L"ManageEditSession 2 0 "));
    const struct {
        LONG kind;
        const wchar_t* payload;
        LONG shown;
    } steps[] = {
        {UI_NOTIFY_VALUE_CHANGED, L"12", CONSISTENCY_VIEW_ID},
        {UI_NOTIFY_DTMINFO, L"<DTMInfo languageChanged='1'/>", CONSISTENCY_VIEW_ID},
        {UI_NOTIFY_IDENTITY_CHECK_START, L"", CONSISTENCY_VIEW_ID},
        {UI_NOTIFY_IDENTITY_CHECK_END, L"1", 1},
        {UI_NOTIFY_CONSISTENCY_START, L"", CONSISTENCY_VIEW_ID},
        {UI_NOTIFY_CONSISTENCY_PROGRESS, L"40", CONSISTENCY_VIEW_ID},
        {UI_NOTIFY_VALUE_CHANGED, L"12", CONSISTENCY_VIEW_ID},
        {UI_NOTIFY_CONSISTENCY_RESULT, L"canceled", 1},
        {UI_NOTIFY_VALUE_CHANGED, L"12", 1},
    };
    for (const auto& step : steps) {
        model.OnUpdateUI(step.kind, step.payload);
        EXPECT_EQ(controller.activeViewId, step.shown) << step.kind;
    }
    EXPECT_THAT(dtm->CallsOf(L"ShowUserMessage"), IsEmpty());
}

TEST_F(OnlineEditModelTest, KeepsItsPageWhenTheDtmRefusesTheChecks) {
    dtm->items.clear();
    dtm->refused = {L"ManageEditSession"};
    Start();
    EXPECT_EQ(controller.activeViewId, 1);
}

TEST_F(OnlineEditModelTest, TellsAFailedUploadOnceAndComesBack) {
    StartWithChecks();
    dtm->calls.clear();
    model.OnUpdateUI(UI_NOTIFY_CONSISTENCY_RESULT, L"error");
    EXPECT_EQ(controller.activeViewId, 1);
    EXPECT_THAT(dtm->CallsOf(L"ShowUserMessage"),
                ElementsAre(L"ShowUserMessage 0 ONLINEUI_MSGBOX_TITLE ERROR_CREATING_ONLINE_CONSISTENCY"));
    EXPECT_THAT(dtm->CallsOf(L"ManageEditSession"),
                ElementsAre(L"ManageEditSession 2 11 ERROR_CREATING_ONLINE_CONSISTENCY"));

    model.OnUpdateUI(UI_NOTIFY_CONSISTENCY_START, {});
    dtm->failures[L"ShowUserMessage"] = L"No frame";
    EXPECT_THROW(model.OnUpdateUI(UI_NOTIFY_CONSISTENCY_RESULT, L"error"), _com_error);
    EXPECT_EQ(controller.activeViewId, 1);
}

TEST_F(OnlineEditModelTest, BearsTheEndOfItsViewsWhileTheDtmTranslates) {
    StartWithChecks();
    controller.onTranslate = [this] { controller.RemoveAllViews(); };
    model.OnUpdateUI(UI_NOTIFY_CONSISTENCY_PROGRESS, L"40");
    EXPECT_FALSE(controller.FindView(CONSISTENCY_VIEW_ID));
}

TEST_F(OnlineEditModelTest, WritesValuesToTheDevice) {
    Start();
    dtm->calls.clear();
    EXPECT_TRUE(Set(CTextDataSetEvent(L"5.0", true)));
    EXPECT_THAT(dtm->calls,
                ElementsAre(L"SetEngineeringValue 2 10 5.0", L"RequestParameterWrite 2 Test.UICtrl 10 no"));
    Set(CGenericSetEvent(L"2024-03-05", true));
    Set(CBitEnumSetEvent(0x80000001, true));
    Set(CComboBoxSetEvent(CChoice(L"Open", L"3"), 0));
    EXPECT_THAT(dtm->CallsOf(L"SetEngineeringValue"),
                ElementsAre(L"SetEngineeringValue 2 10 5.0", L"SetEngineeringValue 2 10 2024-03-05",
                            L"SetEngineeringValue 2 10 2147483649", L"SetEngineeringValue 2 10 3"));
    EXPECT_EQ(reason, L"");
}

TEST_F(OnlineEditModelTest, SaysWhyAValueIsNotWritten) {
    Start();
    dtm->calls.clear();
    EXPECT_FALSE(Set(CTextDataSetEvent(L"1000", false)));
    EXPECT_FALSE(Set(CBitEnumSetEvent(1, false)));
    EXPECT_FALSE(Set(CComboBoxSetEvent(CChoice(), -1)));
    EXPECT_THAT(dtm->calls, IsEmpty());

    dtm->refusals[10] = L"Too fast";
    EXPECT_FALSE(Set(CTextDataSetEvent(L"90", true)));
    EXPECT_EQ(reason, L"Too fast");
    EXPECT_THAT(dtm->CallsOf(L"RequestParameterWrite"), IsEmpty());

    dtm->refusals.clear();
    dtm->failures[L"RequestParameterWrite"] = L"The device is busy";
    EXPECT_FALSE(Set(CTextDataSetEvent(L"90", true)));
    EXPECT_EQ(reason, L"The device is busy");
}

TEST_F(OnlineEditModelTest, MayEditOnlyWhileTheDeviceIsConnected) {
    Start();
    EXPECT_TRUE(model.IsEditAllowed());
    controller.SetUserLevel(L"observer");
    EXPECT_FALSE(model.IsEditAllowed());
    controller.SetUserLevel(L"operator");
    model.OnUpdateUI(UI_NOTIFY_DTMINFO, L"<DTMInfo state='Disconnected'/>");
    EXPECT_FALSE(model.IsEditAllowed());
    model.OnUpdateUI(UI_NOTIFY_DTMINFO, L"<DTMInfo userLevel='maintenance'/>");
    EXPECT_FALSE(model.IsEditAllowed());
    model.OnUpdateUI(UI_NOTIFY_DTMINFO, L"<DTMInfo state='Online'/>");
    EXPECT_TRUE(model.IsEditAllowed());
}

TEST_F(OnlineEditModelTest, AsksToBeClosedByItsButton) {
    Start();
    const CWindow button = GetWindow(actions, GW_CHILD);
    EXPECT_EQ(button.GetWindowText(), L"BUTTON_LABEL_CLOSE");
    CActionEvent close(ACTION_CLOSE);
    dtm->failures[L"CloseRequest"] = L"The frame does not answer";
    controller.FireEvent(close);
    EXPECT_EQ(close.message, L"The frame does not answer");
    EXPECT_TRUE(IsWindowEnabled(button)) << "to try it again";
    dtm->failures.clear();
    controller.FireEvent(close);
    EXPECT_THAT(dtm->CallsOf(L"CloseRequest"), testing::Contains(L"CloseRequest invoke 7"));
    EXPECT_FALSE(IsWindowEnabled(button));
}

TEST_F(OnlineEditModelTest, LetsGoOfADtmThatFails) {
    StartWithChecks();
    model.OnUpdateUI(UI_NOTIFY_IDENTITY_CHECK_START, {});
    dtm->calls.clear();
    dtm->failures[L"CancelParameterReadRequests"] = L"No";
    model.ReleaseDtm();
    EXPECT_THAT(dtm->calls, ElementsAre(L"CancelParameterReadRequests Test.UICtrl no",
                                        L"ManageEditSession 2 1 CancelConsistencyUpload"));
    dtm = nullptr;
    EXPECT_EQ(CTestDtm::living, 0);
}

}  // namespace
