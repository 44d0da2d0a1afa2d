// A person's ways through the pages of a user interface.

#include <algorithm>
#include <gmock/gmock.h>

#include "interfaces/UINotifications.h"
#include "ui/framework/testui/PageTest.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(PageTest, ATypedValueIsSentOnce) {
    ASSERT_TRUE(Open());
    Replace(Field(L"Speed"), L"60");
    EXPECT_THAT(Written(), IsEmpty()) << "while it is typed";
    Press(VK_RETURN);
    Press(VK_RETURN);
    Click(Field(L"Torque"));
    EXPECT_THAT(Written(), ElementsAre(L"10=60"));
    EXPECT_EQ(TextOf(Field(L"Speed")), L"60");
}

TEST_F(PageTest, AValueOutsideItsRangeIsMarkedWhileItIsTyped) {
    ASSERT_TRUE(Open());
    Replace(Field(L"Speed"), L"105");
    const std::wstring reason = TipOf(Mark(L"Speed"));
    EXPECT_NE(reason, L"");
    Press(VK_RETURN);
    EXPECT_EQ(TextOf(Field(L"Speed")), L"105") << "although the page has been read anew";
    EXPECT_EQ(TipOf(Mark(L"Speed")), reason);
    Click(Field(L"Torque"));
    EXPECT_EQ(TextOf(Field(L"Speed")), L"105");
    EXPECT_THAT(Written(), IsEmpty());
}

TEST_F(PageTest, AValueThatTheDtmRefusesStaysWithTheReason) {
    ASSERT_TRUE(Open());
    dtm->refusals[10] = L"Too fast";
    Replace(Field(L"Speed"), L"60");
    Press(VK_RETURN);
    EXPECT_EQ(TextOf(Field(L"Speed")), L"60");
    EXPECT_EQ(TipOf(Mark(L"Speed")), L"Too fast");
    EXPECT_EQ(Message(), L"Too fast");

    dtm->refusals.clear();
    dtm->failures[L"SetEngineeringValue"] = L"The data set is locked";
    Replace(Field(L"Speed"), L"61");
    Press(VK_RETURN);
    EXPECT_EQ(TextOf(Field(L"Speed")), L"61");
    EXPECT_EQ(TipOf(Mark(L"Speed")), L"The data set is locked");
    EXPECT_EQ(Message(), L"The data set is locked");

    dtm->failures.clear();
    Replace(Field(L"Speed"), L"62");
    Press(VK_RETURN);
    EXPECT_EQ(Message(), L"") << "until the next event";
    EXPECT_TRUE(Close());
}

// The keys go round the tree, the page and the buttons, and the page follows them.
TEST_F(PageTest, TabGoesRoundTheWholeUserInterface) {
    ASSERT_TRUE(Open());
    ::MoveWindow(host, 0, 0, 700, 300, TRUE);
    PumpMessages();
    EXPECT_EQ(GetFocus(), Tree());
    std::vector<HWND> stops;
    for (int i = 0; i < 12; ++i) {
        Press(VK_TAB);
        stops.push_back(GetFocus());
        EXPECT_TRUE(IsSeen(stops.back())) << "stop " << i;
    }
    EXPECT_EQ(stops.front(), Field(L"Speed"));
    EXPECT_EQ(stops[8], Field(L"Tag"));
    EXPECT_EQ(stops[9], Find(L"Close page"));
    EXPECT_EQ(stops[10], Tree());
    EXPECT_EQ(stops[11], Field(L"Speed"));
    for (int i = 10; i >= 0; --i) {
        Press(VK_TAB, VK_SHIFT);
        EXPECT_EQ(GetFocus(), stops[static_cast<std::size_t>(i)]) << "back to stop " << i;
        EXPECT_TRUE(IsSeen(GetFocus())) << "back to stop " << i;
    }
}

TEST_F(PageTest, AnotherLanguageLeavesNoOldText) {
    dtm->info = L"<DTMInfo name='{actuator}' userLevel='planningEngineer' state='Online'/>";
    ASSERT_TRUE(Open());
    const auto replace = [](std::wstring& text, const std::wstring& from, const std::wstring& to) {
        for (auto at = text.find(from); at != text.npos; at = text.find(from, at + to.size()))
            text.replace(at, from.size(), to);
    };
    for (std::wstring* const text : {&dtm->layout, &dtm->viewData}) {
        replace(*text, L"Speed", L"Drehzahl");
        replace(*text, L"Numbers", L"Zahlen");
    }
    dtm->texts[L"BUTTON_LABEL_CLOSE"] = L"Schliessen";
    dtm->texts[L"UI_TEXT_0"] = L"Verbunden";
    dtm->info = L"<DTMInfo name='Antrieb' userLevel='planningEngineer' state='Online'/>";
    dtm->Notify(UI_NOTIFY_DTMINFO, L"<DTMInfo languageChanged='1'/>");
    PumpMessages();
    for (const LPCWSTR text : {L"Drehzahl", L"Zahlen", L"Schliessen", L"Antrieb"}) EXPECT_TRUE(Find(text));
    for (const LPCWSTR text : {L"Speed", L"Numbers", L"Close page", L"Actuator"}) EXPECT_FALSE(Find(text));
}

TEST_F(PageTest, TypingGoesOnWhileTheWindowsChangeTheirSizes) {
    ASSERT_TRUE(Open());
    const HWND field = Field(L"Speed");
    Replace(field, L"6");
    ::MoveWindow(host, 0, 0, 800, 500, TRUE);
    PumpMessages();
    RECT tree;
    GetClientRect(Tree(), &tree);
    const HWND splitter = GetParent(Tree());
    Mouse(splitter, tree.right + 3, 50, WM_LBUTTONDOWN);
    Mouse(splitter, tree.right + 43, 50, WM_MOUSEMOVE);
    Mouse(splitter, tree.right + 43, 50, WM_LBUTTONUP);
    PumpMessages();
    RECT wider;
    GetClientRect(Tree(), &wider);
    EXPECT_EQ(wider.right, tree.right + 40);
    EXPECT_EQ(GetFocus(), field);
    Type(L"5");
    EXPECT_EQ(TextOf(field), L"65");
    EXPECT_THAT(Written(), IsEmpty());
}

TEST_F(PageTest, AnObserverChangesNothing) {
    dtm->info = L"<DTMInfo name='Actuator' userLevel='observer' state='Online'/>";
    ASSERT_TRUE(Open());
    Replace(Field(L"Speed"), L"60");
    Press(VK_RETURN);
    Choose(L"Choices & dates");
    for (const LPCWSTR label : {L"Direction", L"Reaction", L"Last service"}) {
        Click(Field(label));
        Press(VK_DOWN);
        Press(VK_RETURN);
    }
    Click(GetWindow(Find(L"Motor"), GW_HWNDPREV));
    EXPECT_THAT(Written(), IsEmpty());
}

TEST_F(PageTest, EveryControlSendsWhatIsEntered) {
    ASSERT_TRUE(Open());
    Replace(Field(L"Speed"), L"60");
    Replace(Field(L"Torque"), L"13.25");
    Replace(Field(L"Station"), L"2a");
    Replace(Field(L"Name & place"), L"Valve 8");
    Replace(Field(L"Tag"), L"v-008");
    Choose(L"Choices & dates");
    Click(Field(L"Direction"));
    Press(VK_DOWN);
    Press(VK_RETURN);
    Click(Field(L"Reaction"));
    Press(VK_DOWN);
    Press(VK_RETURN);
    Click(GetWindow(Find(L"Heater"), GW_HWNDPREV));
    std::vector<std::wstring> written = Written();
    written.erase(std::ranges::unique(written).begin(), written.end());  // a choice may be sent again
    EXPECT_THAT(written, ElementsAre(L"10=60", L"11=13.25", L"12=42", L"20=Valve 8", L"21=V-008", L"30=2",
                                     L"32=1", L"34=7"));
}

TEST_F(PageTest, ThePageTakesThePlaceOfTheTree) {
    ASSERT_TRUE(Open());
    const HWND page = GetParent(Find(L"Speed"));
    RECT narrow;
    GetClientRect(page, &narrow);
    POINT button{10, 83};
    ClientToScreen(host, &button);
    const HWND toolbar = WindowFromPoint(button);
    EXPECT_EQ(TipOf(toolbar, 10), L"Navigation tree");
    Click(toolbar);
    EXPECT_FALSE(IsWindowVisible(Tree()));
    RECT wide;
    GetClientRect(page, &wide);
    EXPECT_GT(wide.right, narrow.right + 200);
    Press(VK_TAB);
    EXPECT_EQ(GetParent(GetFocus()), page);
    Click(toolbar);
    EXPECT_TRUE(IsWindowVisible(Tree()));
}

// --- a device method ---

std::wstring MethodPage(const std::wstring& label) {
    return L"<MethodPage><UILayoutDescription><ApplicationArea>"
           L"<GenericView viewId='1' layoutManager='SingleColumnLayout'>"
           L"<FdtTextControl tag='1' label='" +
           label +
           L"'/><FdtButtonControl tag='ok' label='Next' actionId='1'/></GenericView></ApplicationArea>"
           L"</UILayoutDescription><Response clicked=''><Value tag='1' value=''/></Response></MethodPage>";
}

TEST_F(PageTest, AMethodAsksOnItsPagesAndLeavesTheUsersRights) {
    ASSERT_TRUE(Open());
    Choose(L"Displays");
    TurnWheel(GetParent(Find(L"State")), 5, 5, 20);
    Click(Find(L"Test"));
    EXPECT_THAT(dtm->CallsOf(L"QueueMethodRequest"),
                ElementsAre(L"QueueMethodRequest Test.UICtrl method_test"));
    EXPECT_FALSE(IsWindowEnabled(Tree()));
    EXPECT_FALSE(IsWindowEnabled(Find(L"Close page")));
    EXPECT_FALSE(Close()) << "while the method runs";

    for (const LPCWSTR question : {L"Begin", L"End"}) {
        dtm->Notify(UI_NOTIFY_METHOD_PAGE, MethodPage(question));
        PumpMessages();
        Replace(Field(question), question);
        const HWND field = GetFocus();
        dtm->Notify(UI_NOTIFY_METHOD_PAGE, MethodPage(question));
        PumpMessages();
        EXPECT_EQ(GetFocus(), field) << "a page that counts the seconds comes again and again";
        Click(Find(L"Next"));
        const auto answers = dtm->CallsOf(L"SendMethodAnswer");
        ASSERT_FALSE(answers.empty());
        EXPECT_THAT(answers.back(), testing::HasSubstr(std::wstring(L"value=\"") + question));
        EXPECT_THAT(answers.back(), testing::HasSubstr(L"clicked=\"ok\""));
    }
    dtm->Notify(UI_NOTIFY_METHOD_END, L"");
    PumpMessages();
    EXPECT_TRUE(Find(L"Displays and actions"));
    EXPECT_TRUE(IsWindowEnabled(Tree()));
    Choose(L"Values");
    Replace(Field(L"Speed"), L"60");
    Press(VK_RETURN);
    EXPECT_THAT(Written(), ElementsAre(L"10=60"));
}

}  // namespace
