// What a frame and a DTM may do to a user interface.

#include <gmock/gmock.h>

#include "interfaces/UINotifications.h"
#include "platform/window/MessageBox.h"
#include "platform/window/SystemValues.h"
#include "ui/framework/testui/PageTest.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class HostTest : public PageTest {
protected:
    // Presses the button that asks the user something, and does `work` while the question is open.
    void Ask(const std::function<void()>& work) {
        Choose(L"Displays");
        int questions = 0;
        SetMessageBoxProvider([&](const MessageBoxQuestion&) {
            ++questions;
            work();
            return IDYES;
        });
        TurnWheel(GetParent(Find(L"State")), 5, 5, 20);
        Click(Find(L"Open && close"));
        SetMessageBoxProvider(nullptr);
        EXPECT_EQ(questions, 1);
    }
    static std::wstring UserLevel(const wchar_t* level) {
        return std::wstring(L"<DTMInfo userLevel='") + level + L"'/>";
    }
};

TEST_F(HostTest, RegistersWithTheDtmAndLetsGoOfIt) {
    ASSERT_TRUE(Open());
    EXPECT_THAT(dtm->CallsOf(L"RegisterActiveXControl"),
                ElementsAre(L"RegisterActiveXControl Test.UICtrl 1 yes"));
    EXPECT_TRUE(Close());
    EXPECT_THAT(dtm->CallsOf(L"UnregisterActiveXControl"), ElementsAre(L"UnregisterActiveXControl 1 yes"));
    dtm = nullptr;
    EXPECT_EQ(CTestDtm::living, 0) << "although the frame keeps the control";
}

TEST_F(HostTest, WithoutTheLockOfTheDataSetNothingCanBeChanged) {
    dtm->refused.insert(L"RegisterActiveXControl");
    ASSERT_TRUE(Open()) << "only the editing is refused";
    Replace(Field(L"Speed"), L"60");
    Press(VK_RETURN);
    EXPECT_THAT(Written(), IsEmpty());
    EXPECT_TRUE(Close());
    EXPECT_THAT(dtm->CallsOf(L"UnregisterActiveXControl"), ElementsAre(L"UnregisterActiveXControl 1 no"));
}

TEST_F(HostTest, TakesOnlyAFunctionCallAndADtm) {
    ASSERT_TRUE(Open());
    IDtmActiveXControlPtr other;
    ASSERT_EQ(other.CreateInstance(testUI.classId), S_OK);
    VARIANT_BOOL result = VARIANT_TRUE;
    EXPECT_EQ(other->Init(_bstr_t(L"2").GetBSTR(), _bstr_t(L"<FDT/>").GetBSTR(), dtm, &result), S_OK);
    EXPECT_EQ(result, VARIANT_FALSE);
    EXPECT_EQ(other->Init(nullptr, nullptr, nullptr, &result), S_OK);
    EXPECT_EQ(result, VARIANT_FALSE);
    EXPECT_FALSE(Init(control, L"2")) << "it has one already";
    EXPECT_EQ(dtm->CallsOf(L"RegisterActiveXControl").size(), 1u);
}

// --- notifications in the middle of something ---

TEST_F(HostTest, NotificationsWaitForTheAnswerAndComeInTheirOrder) {
    ASSERT_TRUE(Open());
    std::size_t during = 0;
    Ask([&] {
        const std::size_t before = dtm->calls.size();
        dtm->Notify(UI_NOTIFY_DTMINFO, UserLevel(L"observer"));
        dtm->Notify(UI_NOTIFY_VALUE_CHANGED, L"10");
        dtm->Notify(UI_NOTIFY_DTMINFO, UserLevel(L"operator"));
        PumpMessages();  // as the question does
        during = dtm->calls.size() - before;
    });
    EXPECT_EQ(during, 0u);
    PumpMessages();
    EXPECT_FALSE(dtm->CallsOf(L"GetLayoutDescription").empty());
    EXPECT_EQ(dtm->CallsOf(L"GetLayoutDescription").size(), 2u) << "the page has been built anew";
    Choose(L"Values");
    Replace(Field(L"Speed"), L"60");
    Press(VK_RETURN);
    EXPECT_THAT(Written(), ElementsAre(L"10=60")) << "the last level counts";
}

TEST_F(HostTest, ANewPageTakesThePlaceOfOneWithTypedText) {
    ASSERT_TRUE(Open());
    Replace(Field(L"Speed"), L"60");
    dtm->Notify(UI_NOTIFY_VALUE_CHANGED, L"11");
    PumpMessages();
    EXPECT_THAT(Written(), ElementsAre(L"10=60"));
    EXPECT_EQ(TextOf(Field(L"Speed")), L"60");
}

// --- closing in the middle of something ---

TEST_F(HostTest, CannotBeClosedUnderAQuestion) {
    ASSERT_TRUE(Open());
    bool isClosed = true;
    Ask([&] { isClosed = Close(); });
    EXPECT_FALSE(isClosed);
    EXPECT_TRUE(Find(L"Displays and actions"));
    EXPECT_TRUE(Close());
}

TEST_F(HostTest, AFrameMayDestroyTheWindowUnderAQuestion) {
    ASSERT_TRUE(Open());
    Ask([&] {
        control = nullptr;
        host.DestroyWindow();
        PumpMessages();
    });
    EXPECT_FALSE(Find(L"Close page"));
    EXPECT_FALSE(dtm->HasControls());
}

TEST_F(HostTest, WhatIsTypedReachesTheDtmWhenTheControlCloses) {
    ASSERT_TRUE(Open());
    Replace(Field(L"Speed"), L"60");
    EXPECT_TRUE(Close());
    EXPECT_THAT(Written(), ElementsAre(L"10=60"));
}

// --- a DTM that fails ---

TEST_F(HostTest, AStartThatFailsIsToldAndTheControlCloses) {
    dtm->failures[L"GetLayoutDescription"] = L"There is no layout";
    ASSERT_TRUE(Open());
    EXPECT_EQ(Message(), L"There is no layout");
    EXPECT_TRUE(Close());
    EXPECT_FALSE(dtm->HasControls());
}

TEST_F(HostTest, ANotificationReachesTheStatusBarThoughThePageCannotBeBuilt) {
    ASSERT_TRUE(Open());
    dtm->failures[L"GetLayoutDescription"] = L"There is no layout";
    dtm->calls.clear();
    EXPECT_EQ(dtm->Notify(UI_NOTIFY_DTMINFO, L"<DTMInfo languageChanged='1' state='Disconnected'/>"), E_FAIL);
    PumpMessages();
    EXPECT_EQ(Message(), L"There is no layout");
    EXPECT_THAT(dtm->calls, testing::Contains(L"TranslateText UI_TEXT_1")) << "the state's tip";
    dtm->failures.clear();
    EXPECT_EQ(dtm->Notify(UI_NOTIFY_VALUE_CHANGED, L"10"), S_OK);
    EXPECT_TRUE(Find(L"Speed"));
}

TEST_F(HostTest, ClosesAlthoughTheDtmHasGone) {
    ASSERT_TRUE(Open());
    dtm->isGone = true;
    Replace(Field(L"Speed"), L"60");
    Press(VK_RETURN);
    EXPECT_EQ(TextOf(Field(L"Speed")), L"60");
    EXPECT_NE(Message(), L"");
    Choose(L"Displays");
    EXPECT_NE(Message(), L"");
    EXPECT_TRUE(Close());
}

// --- several controls, and the module ---

TEST_F(HostTest, AControlWithoutAWindowTakesNothingFromAnother) {
    ASSERT_TRUE(Open());
    {
        IDtmActiveXControlPtr other;
        ASSERT_EQ(other.CreateInstance(testUI.classId), S_OK);
        EXPECT_TRUE(Init(other, L"2"));
        dtm->Notify(UI_NOTIFY_DTMINFO, UserLevel(L"operator"));
        VARIANT_BOOL result = VARIANT_FALSE;
        EXPECT_EQ(other->PrepareToRelease(&result), S_OK);
        EXPECT_EQ(result, VARIANT_TRUE);
    }
    EXPECT_EQ(TipOf(Find(L"Speed")), L"Of the motor");
    SetFocus(Tree());
    Press(VK_TAB);
    EXPECT_EQ(GetFocus(), Field(L"Speed"));
}

TEST_F(HostTest, LeavesNothingBehind) {
    const auto count = [] {
        return std::pair(GetGuiResources(GetCurrentProcess(), GR_GDIOBJECTS),
                         GetGuiResources(GetCurrentProcess(), GR_USEROBJECTS));
    };
    std::pair<DWORD, DWORD> before;
    for (int i = 0; i < 1000; ++i) {
        ASSERT_TRUE(Open());
        Replace(Field(L"Speed"), L"60");
        ASSERT_TRUE(Close());
        control = nullptr;
        host.DestroyWindow();
        PumpMessages();
        if (i == 0) before = count();
    }
    EXPECT_EQ(count(), before);
    CoFreeUnusedLibraries();
    Press(VK_TAB);  // no hook of the module is left
}

}  // namespace
