#include "ui/framework/model/MethodProxy.h"

#include <gmock/gmock.h>

#include "ui/framework/model/EditModelBase.h"
#include "ui/framework/model/ModelTest.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

constexpr LONG savedView = 5;

// An edit model that leaves everything to its proxy, and notes what that leaves to it.
class TestModel : public CEditModelBase {
public:
    CMethodProxy methods;
    std::vector<LONG> refreshed;  // the kinds, and the view that was active
    IUIController* controller = nullptr;

    bool HandleEvent(CUIEventBase& event) override {
        return methods.OnEvent(event) || CEditModelBase::HandleEvent(event);
    }
    void OnUpdateUI(LONG kind, const std::wstring& payload) override {
        if (methods.OnUpdateUI(kind, payload)) return;
        refreshed.insert(refreshed.end(), {kind, controller->GetActiveViewId()});
    }
};

std::wstring Page(const std::wstring& message, const std::wstring& title = L"Calibrate") {
    return L"<MethodPage><UILayoutDescription><ApplicationArea><GenericView viewId='1'><FdtCaptionControl "
           L"label='" +
           title + L"'/><FdtButtonControl tag='ok'/></GenericView></ApplicationArea></UILayoutDescription>" +
           L"<ControlData tag='text' label='" + message +
           L"'/><Response clicked='ok'><Value tag='12' value=''/>" +
           L"<Value tag=\"it's\" value=''/></Response></MethodPage>";
}

class MethodProxyTest : public ModelTest {
protected:
    MethodProxyTest() {
        controller.model = &model;
        model.controller = &controller;
        controller.AddPage(0);
        controller.AddPage(savedView);
        controller.ActivateView(savedView);
        controller.SetUserLevel(L"operator");
        actions.AddAction(100, L"OK", false);
        model.methods.Init(&controller, dtm, &model);
        model.methods.SetRequesterText(L"Test.UICtrl");
    }

    bool IsLocked() const { return !IsWindowEnabled(GetWindow(actions, GW_CHILD)); }
    void Enter(const std::wstring& tag, const std::wstring& text, bool valid = true,
               LONG viewId = METHOD_VIEW_ID) {
        CTextDataSetEvent event(text, valid);
        event.viewId = viewId;
        event.tag = tag;
        isTaken = controller.FireEvent(event);
    }
    void Press(const std::wstring& tag, LONG actionId = -1) {
        CActionEvent event(actionId, tag);
        isTaken = controller.FireEvent(event);
        reason = event.message;
    }

    TestModel model;
    CMethodProxy& methods = model.methods;
    bool isTaken = false;
    std::wstring reason;
};

TEST_F(MethodProxyTest, ShowsPagesAndSendsTheirAnswers) {
    ASSERT_TRUE(methods.StartMethod(L"method_calibrate"));
    EXPECT_THAT(dtm->calls, ElementsAre(L"QueueMethodRequest Test.UICtrl method_calibrate"));
    EXPECT_TRUE(IsLocked());
    EXPECT_EQ(controller.activeViewId, 0);
    EXPECT_FALSE(methods.StartMethod(L"method_other")) << "one at a time";

    model.OnUpdateUI(UI_NOTIFY_METHOD_PAGE, Page(L"Open the valve"));
    EXPECT_EQ(controller.activeViewId, METHOD_VIEW_ID);
    EXPECT_TRUE(controller.FindView(METHOD_VIEW_ID));
    EXPECT_NE(controller.GetUserLevel(), L"observer");
    EXPECT_THAT(controller.viewData, HasSubstr(L"Open the valve"));
    EXPECT_TRUE(methods.HasButtons());
    methods.EnableOk(false);
    EXPECT_EQ(controller.viewData, L"<ControlData tag='ok' enabled='0'/>");

    Enter(L"12", L"50");
    EXPECT_TRUE(isTaken);
    Enter(L"12", L"5000", false);
    Enter(L"it's", L"x");
    Press(L"cancel");
    EXPECT_TRUE(isTaken);
    const auto answers = dtm->CallsOf(L"SendMethodAnswer");
    ASSERT_EQ(answers.size(), 1U);
    EXPECT_THAT(answers[0], HasSubstr(L"<Response clicked=\"cancel\"><Value tag=\"12\" value=\"50\"/>"
                                      L"<Value tag=\"it's\" value=\"x\"/></Response>"));
    EXPECT_EQ(controller.GetUserLevel(), L"observer") << "nobody can press twice";

    model.OnUpdateUI(UI_NOTIFY_METHOD_PAGE, Page(L"Close the valve"));
    EXPECT_NE(controller.GetUserLevel(), L"observer");
    EXPECT_EQ(controller.layouts.size(), 2U);

    model.OnUpdateUI(UI_NOTIFY_METHOD_END, {});
    EXPECT_EQ(controller.activeViewId, savedView);
    EXPECT_EQ(controller.GetUserLevel(), L"operator");
    EXPECT_FALSE(IsLocked());
    EXPECT_FALSE(controller.isToolbarHidden);
    EXPECT_FALSE(methods.IsRunning());
    EXPECT_THAT(model.refreshed, IsEmpty());
}

TEST_F(MethodProxyTest, KeepsAPageThatOnlyTellsNewValues) {
    methods.StartMethod(L"method_observe");
    model.OnUpdateUI(UI_NOTIFY_METHOD_PAGE, Page(L"3 s"));
    IApplicationView* const view = controller.FindView(METHOD_VIEW_ID);
    Enter(L"12", L"50");
    model.OnUpdateUI(UI_NOTIFY_METHOD_PAGE, Page(L"2 s"));
    EXPECT_THAT(controller.viewData, HasSubstr(L"2 s"));
    EXPECT_EQ(controller.FindView(METHOD_VIEW_ID), view);
    EXPECT_EQ(controller.layouts.size(), 1U);
    Press(L"ok");
    EXPECT_THAT(dtm->CallsOf(L"SendMethodAnswer"), ElementsAre(HasSubstr(L"value=\"50\"")));
    model.OnUpdateUI(UI_NOTIFY_METHOD_PAGE, Page(L"Done", L"Result"));
    EXPECT_EQ(controller.layouts.size(), 2U);
}

TEST_F(MethodProxyTest, LeavesToTheModelWhatIsNotOfThePage) {
    Enter(L"12", L"50", true, savedView);
    EXPECT_FALSE(isTaken);
    Press(L"ok");
    EXPECT_FALSE(isTaken) << "no method runs";
    methods.StartMethod(L"method_calibrate");
    model.OnUpdateUI(UI_NOTIFY_METHOD_PAGE, Page(L"Open the valve"));
    Enter(L"12", L"50", true, savedView);
    EXPECT_FALSE(isTaken) << "typed before the page came, and sent when its field went";
    for (const LONG id : {100, 200, 300, 10, 11}) {
        Press(L"ok", id);
        EXPECT_FALSE(isTaken) << id;
    }
    EXPECT_THAT(dtm->CallsOf(L"SendMethodAnswer"), IsEmpty());
}

TEST_F(MethodProxyTest, LetsThePageBeAnsweredAgainWhenTheAnswerWasNotTaken) {
    methods.StartMethod(L"method_calibrate");
    model.OnUpdateUI(UI_NOTIFY_METHOD_PAGE, Page(L"Open the valve"));
    dtm->failures[L"SendMethodAnswer"] = L"No device model";
    Press(L"ok");
    EXPECT_EQ(reason, L"No device model");
    EXPECT_NE(controller.GetUserLevel(), L"observer");
}

TEST_F(MethodProxyTest, HoldsNotificationsBackAndRefreshesTheViewBefore) {
    const struct {
        std::vector<LONG> kinds;
        std::vector<LONG> refreshed;
    } cases[] = {
        {{UI_NOTIFY_VALUE_STORED}, {}},
        {{UI_NOTIFY_REFRESH}, {UI_NOTIFY_REFRESH, savedView}},
        {{UI_NOTIFY_REFRESH, UI_NOTIFY_VALUE_CHANGED, UI_NOTIFY_REFRESH},
         {UI_NOTIFY_VALUE_CHANGED, savedView}},
    };
    for (const auto& test : cases) {
        model.refreshed.clear();
        methods.StartMethod(L"method_calibrate");
        for (const LONG kind : test.kinds) model.OnUpdateUI(kind, {});
        EXPECT_THAT(model.refreshed, IsEmpty());
        model.OnUpdateUI(UI_NOTIFY_METHOD_END, {});
        EXPECT_EQ(model.refreshed, test.refreshed);
    }
}

TEST_F(MethodProxyTest, StaysLockedUntilACancelledMethodHasEnded) {
    methods.StartMethod(L"method_calibrate");
    methods.CancelMethod();
    EXPECT_TRUE(methods.IsRunning());
    EXPECT_TRUE(IsLocked());
    model.OnUpdateUI(UI_NOTIFY_METHOD_END, {});
    EXPECT_FALSE(IsLocked());
}

TEST_F(MethodProxyTest, LocksNothingWhenTheDtmRefuses) {
    dtm->refused = {L"QueueMethodRequest"};
    EXPECT_FALSE(methods.StartMethod(L"method_calibrate"));
    EXPECT_FALSE(IsLocked());
    EXPECT_EQ(controller.activeViewId, savedView);
}

TEST_F(MethodProxyTest, FollowsActionsThatTheDtmRuns) {
    model.OnUpdateUI(UI_NOTIFY_EDIT_ACTION, Page(L"Not for this user interface"));
    EXPECT_EQ(controller.activeViewId, savedView);
    methods.BeginEditSession();
    EXPECT_TRUE(IsLocked());
    model.OnUpdateUI(UI_NOTIFY_EDIT_ACTION, Page(L"Please wait"));
    EXPECT_EQ(controller.activeViewId, METHOD_VIEW_ID);
    model.OnUpdateUI(UI_NOTIFY_METHOD_END, {});
    EXPECT_TRUE(IsLocked());
    model.OnUpdateUI(UI_NOTIFY_DISCONNECT_ACTION, {});
    EXPECT_FALSE(IsLocked());
    EXPECT_EQ(controller.activeViewId, savedView);
}

TEST_F(MethodProxyTest, CancelsWhatRunsWhenItIsReleased) {
    methods.StartMethod(L"method_calibrate");
    dtm->calls.clear();
    methods.Release();
    EXPECT_THAT(dtm->calls, ElementsAre(L"CancelMethod "));
    dtm = nullptr;
    EXPECT_EQ(CTestDtm::living, 0);
}

}  // namespace
