/*
 * Works a combo box by keys, mouse and messages and checks which notifications reach its parent,
 * in which order and with which choice. The fixture's dialog adds an entry such as "ok 1; " to
 * `log` for each WM_COMMAND, asking for the choice at that very moment, and then calls
 * `onCommand`, where a test can answer as an owner would. The open list is a window of its own,
 * found by its place on the screen.
 */
#include <gmock/gmock.h>

#include "platform/window/ComboBoxMessages.h"
#include "platform/window/DialogKeys.h"
#include "platform/window/Gdi.h"
#include "platform/window/TextMeasures.h"
#include "platform/window/WindowTest.h"

namespace {

// The field is at (10, 10) of the screen, 100 wide and 24 high; a line of the list is 18 high.
class ComboBoxTest : public WindowTest {
protected:
    // The windows already exist here, as members are built before this body runs. Beta at 1 and
    // Bravo at 3 share a first letter for the searches by character.
    ComboBoxTest() {
        for (const wchar_t* text : {L"Alpha", L"Beta", L"Gamma", L"Bravo"}) {
            SendMessageW(combo, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(text));
        }
        SendMessageW(combo, CB_SETCURSEL, 0, 0);
    }

    void Open(bool open = true) { SendMessageW(combo, CB_SHOWDROPDOWN, open, 0); }
    LRESULT Chosen() const { return SendMessageW(combo, CB_GETCURSEL, 0, 0); }
    static HWND List() {
        // The field ends at y 34, so this point is in the list's first line while it is open below
        // the field, and in the dialog otherwise. WS_POPUP tells the two apart.
        const HWND window = WindowFromPoint({20, 40});
        return GetWindowLongPtrW(window, GWL_STYLE) & WS_POPUP ? window : nullptr;
    }
    static std::string NameOf(WORD code) {
        switch (code) {
            case CBN_SELCHANGE: return "change";
            case CBN_KILLFOCUS: return "killfocus";
            case CBN_DROPDOWN: return "dropdown";
            case CBN_CLOSEUP: return "closeup";
            case CBN_SELENDOK: return "ok";
            default: return std::to_string(code);
        }
    }
    // Emptying the log with each reading lets the next check see just what came since.
    std::string TakeLog() { return std::exchange(log, ""); }

    // The order matters: the dialog's handler uses `log` and `onCommand`, and the combo box needs
    // the dialog as its parent. Destruction runs the other way, so the combo box goes first.
    FixedTextMeasures measures;
    std::string log;  // each notification and what was chosen then
    std::function<void(WORD code)> onCommand = [](WORD) {};
    TestWindow dialog{{.rect = {0, 0, 300, 200}},
                      [this](UINT message, WPARAM wParam, LPARAM) -> std::optional<LRESULT> {
                          if (message != WM_COMMAND) return {};
                          log += NameOf(HIWORD(wParam)) + " " + std::to_string(Chosen()) + "; ";
                          onCommand(HIWORD(wParam));
                          return 0;
                      }};
    TestWindow combo{{.parent = dialog,
                      .style = WS_VISIBLE | WS_TABSTOP | WS_VSCROLL | CBS_DROPDOWNLIST,
                      .exStyle = WS_EX_CLIENTEDGE,
                      .rect = {10, 10, 110, 34},
                      .className = L"COMBOBOX"}};
};

TEST_F(ComboBoxTest, TheClosedFieldChangesWithKeysAndLetters) {
    SetFocus(combo);
    // Each case goes on from the one before: 0, Down to 1, End to 3, then "b" starts again at the
    // top and finds 1, and "B" goes on from there to 3. Upper and lower case count as the same
    // letter.
    const struct {
        const char* what;
        std::function<void()> act;
        int chosen;
    } cases[] = {{"Down", [] { Press(VK_DOWN); }, 1},
                 {"End", [] { Press(VK_END); }, 3},
                 {"letter", [] { Type(L"b"); }, 1},
                 {"same letter", [] { Type(L"B"); }, 3}};
    for (const auto& item : cases) {
        item.act();
        const std::string chosen = std::to_string(item.chosen);
        EXPECT_EQ(TakeLog(), "ok " + chosen + "; change " + chosen + "; ") << item.what;
    }
    Press(VK_END);
    TakeLog();
    // Below the last line there is nowhere to go, and no choice begins with "x".
    Press(VK_DOWN);
    Type(L"x");
    EXPECT_EQ(TakeLog(), "");
    SendMessageW(combo, CB_SETCURSEL, 0, 0);
    EXPECT_EQ(TakeLog(), "");
    TurnWheel(combo, 50, 10, 1);  // who turns it means to scroll the page
    EXPECT_EQ(Chosen(), 0);
    EXPECT_EQ(TakeLog(), "");
}

TEST_F(ComboBoxTest, AClickInTheOpenListChooses) {
    Click(combo, 50, 10);
    EXPECT_EQ(GetFocus(), combo);
    ASSERT_TRUE(List());
    // Lines are 18 high, so y 41 falls into the third one, from 36 to 53, which is index 2.
    Click(List(), 10, 2 * 18 + 5);
    EXPECT_FALSE(List());
    EXPECT_EQ(GetFocus(), combo);
    EXPECT_EQ(TakeLog(), "dropdown 0; ok 2; closeup 2; change 2; ");

    // Choosing the same line again still confirms with "ok" but reports no change.
    Click(combo, 50, 10);
    Click(List(), 10, 2 * 18 + 5);
    EXPECT_EQ(TakeLog(), "dropdown 2; ok 2; closeup 2; ");
}

TEST_F(ComboBoxTest, KeysGoOnFromTheLineUnderTheMouse) {
    SetFocus(combo);
    Open();
    Mouse(List(), 10, 2 * 18 + 5, WM_MOUSEMOVE);
    PumpMessages();
    Press(VK_DOWN);
    EXPECT_EQ(Chosen(), 3);
    Mouse(List(), 10, 5, WM_MOUSEMOVE);
    PumpMessages();
    Type(L"b");
    Press(VK_RETURN);
    EXPECT_EQ(TakeLog(), "dropdown 0; ok 1; closeup 1; change 1; ");
}

// The list shows ten lines; its scroll bar is 17 wide, with arrows as long.
TEST_F(ComboBoxTest, ALongListScrollsBeforeAClickChooses) {
    for (int i = 4; i < 14; ++i) SendMessageW(combo, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(L"More"));
    Click(combo, 50, 10);
    const HWND list = List();
    // The point (90, 175) is on the scroll bar's lower arrow. Three clicks scroll by three lines,
    // so the first visible line, clicked below, is index 3.
    for (int i = 0; i < 3; ++i) Click(list, 90, 10 * 18 - 5);
    EXPECT_EQ(List(), list);
    // Using the scroll bar must leave the capture with the list, or a later click outside would
    // not reach it.
    EXPECT_EQ(GetCapture(), list);
    Click(list, 10, 5);
    EXPECT_EQ(TakeLog(), "dropdown 0; ok 3; closeup 3; change 3; ");
    EXPECT_EQ(GetCapture(), nullptr);
}

TEST_F(ComboBoxTest, EachWayToCloseTheListLeavesTheRightChoice) {
    // Each case starts with 0 chosen and the list opened, then Down moves to 1. Escape goes back
    // to 0 and a choice by the program replaces the starting point, so neither reports a change;
    // the others keep the 1 and report it.
    const struct {
        const char* what;
        std::function<void()> act;
        const char* log;
    } cases[] = {
        {"Return", [] { Press(VK_RETURN); }, "ok 1; closeup 1; change 1; "},
        {"Escape", [] { Press(VK_ESCAPE); }, "closeup 0; "},
        {"Alt+Up", [] { Press(VK_UP, VK_MENU); }, "ok 1; closeup 1; change 1; "},
        {"focus", [] { SetFocus(nullptr); }, "ok 1; closeup 1; change 1; killfocus 1; "},
        {"program", [&] { Open(false); }, "ok 1; closeup 1; change 1; "},
        {"program with a choice of its own", [&] { SendMessageW(combo, CB_SETCURSEL, 3, 0), Open(false); },
         "closeup 3; "},
    };
    for (const auto& item : cases) {
        SetFocus(combo);
        SendMessageW(combo, CB_SETCURSEL, 0, 0);
        Press(VK_DOWN, VK_MENU);
        Press(VK_DOWN);
        // Moving to 1 in the open list has sent nothing yet.
        EXPECT_EQ(TakeLog(), "dropdown 0; ") << item.what;
        item.act();
        EXPECT_EQ(TakeLog(), item.log) << item.what;
        EXPECT_FALSE(List()) << item.what;
        EXPECT_EQ(GetCapture(), nullptr) << item.what;
    }
}

// The mouse only passes over the lines.
TEST_F(ComboBoxTest, AClickElsewhereClosesTheListAndChoosesNothing) {
    SetFocus(combo);
    Open();
    Mouse(List(), 10, 2 * 18 + 5, WM_MOUSEMOVE);
    PumpMessages();
    Click(dialog, 250, 150);
    EXPECT_FALSE(List());
    EXPECT_EQ(TakeLog(), "dropdown 0; closeup 0; ");
}

TEST_F(ComboBoxTest, TheWindowIsAlwaysTheClosedField) {
    const LRESULT height = SendMessageW(combo, CB_GETITEMHEIGHT, static_cast<WPARAM>(-1), 0);
    // The field's 24 less 2 at the top and 2 at the bottom for the client edge.
    EXPECT_EQ(height, 20);
    onCommand = [&](WORD code) {
        if (code != CBN_DROPDOWN) return;
        // Asks for 7 * 20 = 140 while the list is opening. The field must stay 24 high and the
        // list fill the other 116, so that both together end at 140.
        SetWindowPos(combo, nullptr, 0, 0, 100, 7 * static_cast<int>(height), SWP_NOMOVE | SWP_NOZORDER);
    };
    const HWND before = GetFocus();
    Open();
    EXPECT_EQ(GetFocus(), before);
    RECT field;
    RECT list;
    GetWindowRect(combo, &field);
    GetWindowRect(List(), &list);
    EXPECT_EQ(field.bottom - field.top, 24);
    EXPECT_EQ(list.top, field.bottom);
    EXPECT_EQ(list.bottom - field.top, 7 * height);
    EXPECT_EQ(list.right - list.left, 100);
}

// As a field whose value may not be changed does.
TEST_F(ComboBoxTest, TheOwnerMayPutTheChoiceBack) {
    onCommand = [&](WORD code) {
        // Both notifications come after the new choice is in place. That 0 remains shows that the
        // combo box does not write its own choice again afterwards.
        if (code == CBN_SELENDOK || code == CBN_CLOSEUP) SendMessageW(combo, CB_SETCURSEL, 0, 0);
    };
    SetFocus(combo);
    Press(VK_DOWN);
    EXPECT_EQ(Chosen(), 0);
    Open();
    Click(List(), 10, 2 * 18 + 5);
    EXPECT_EQ(Chosen(), 0);
}

TEST_F(ComboBoxTest, NewChoicesTakeThePlaceOfTheOldOnes) {
    // The second round does the same with the list open and leaves it open for the click below, so
    // the list's lines must follow the field's choices.
    for (const bool open : {false, true}) {
        Open(open);
        SendMessageW(combo, CB_SETCURSEL, 1, 0);
        SendMessageW(combo, CB_RESETCONTENT, 0, 0);
        EXPECT_EQ(Chosen(), -1);
        EXPECT_EQ(SendMessageW(combo, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(L"Only")), 0);
        // With one choice, index 1 is out of range and leaves nothing chosen.
        EXPECT_EQ(SendMessageW(combo, CB_SETCURSEL, 1, 0), -1);
        EXPECT_EQ(Chosen(), -1);
    }
    // The first line is now "Only". Going from -1 to 0 counts as a change.
    Click(List(), 10, 5);
    EXPECT_EQ(TakeLog(), "dropdown -1; ok 0; closeup 0; change 0; ");
}

TEST_F(ComboBoxTest, AnOpenListWantsReturnAndEscapeInADialog) {
    SetFocus(combo);
    for (const UINT key : {VK_RETURN, VK_ESCAPE}) {
        for (const bool open : {true, false}) {
            Open(open);
            // Drops the entry for the opening, so that the log holds just what the key leads to.
            TakeLog();
            MSG message{.hwnd = combo, .message = WM_KEYDOWN, .wParam = key};
            IsDialogMessageW(dialog, &message);
            // The open list takes the key and closes; with a closed list the key is left to the
            // dialog and no "closeup" comes.
            EXPECT_EQ(log.find("closeup") != std::string::npos, open);
        }
    }
}

TEST_F(ComboBoxTest, TheFieldAndItsListAskForTheirColours) {
    std::vector<UINT> asked;
    // Serves as handler for the field and its parent, because the field owns the list and may be
    // the one that is asked. It notes the message and leaves the answer to the usual handling.
    const auto listen = [&](UINT message, WPARAM, LPARAM) -> std::optional<LRESULT> {
        if (message == WM_CTLCOLOREDIT || message == WM_CTLCOLORSTATIC || message == WM_CTLCOLORLISTBOX)
            asked.push_back(message);
        return {};
    };
    const TestWindow parent({.parent = dialog, .rect = {0, 0, 200, 100}}, listen);
    const TestWindow field({.parent = parent, .className = L"COMBOBOX"}, listen);
    const auto paint = [&] {
        asked.clear();
        PumpMessages();
        return asked;
    };
    EXPECT_EQ(paint(), std::vector<UINT>{WM_CTLCOLOREDIT});
    SendMessageW(field, CB_SHOWDROPDOWN, TRUE, 0);
    // Opening repaints the field as well, so other questions may stand beside the list's.
    EXPECT_THAT(paint(), testing::Contains(WM_CTLCOLORLISTBOX));
    // Disabling also closes the list, so the field alone is left to ask, now with the message for
    // a control that cannot be edited.
    EnableWindow(field, FALSE);
    EXPECT_EQ(paint(), std::vector<UINT>{WM_CTLCOLORSTATIC});
}

TEST_F(ComboBoxTest, ANotificationMayDestroyTheComboBox) {
    // The keys below lead to these notifications in turn: Alt+Down to the first, Return to the
    // other two. In each round the field is gone from the chosen one on, and the rest of the work
    // must do without it.
    for (const WORD last : {CBN_DROPDOWN, CBN_SELENDOK, CBN_CLOSEUP}) {
        const TestWindow parent({.parent = dialog, .rect = {0, 0, 200, 100}},
                                [&](UINT message, WPARAM wParam, LPARAM lParam) -> std::optional<LRESULT> {
                                    if (message == WM_COMMAND && HIWORD(wParam) == last)
                                        DestroyWindow(reinterpret_cast<HWND>(lParam));
                                    return {};
                                });
        const TestWindow field({.parent = parent, .className = L"COMBOBOX"});
        SendMessageW(field, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(L"one"));
        SetFocus(field);
        Press(VK_DOWN, VK_MENU);
        Press(VK_DOWN);
        Press(VK_RETURN);
        EXPECT_FALSE(IsWindow(field)) << last;
        // The list has taken the capture when it opened and must not leave it behind.
        EXPECT_EQ(GetCapture(), nullptr);
    }
}

TEST_F(ComboBoxTest, TheListClosesWhenItsWindowMovesOrChangesItsSize) {
    // The first place moves the dialog by one pixel and keeps its width of 300. The second keeps
    // the position and makes it 299 wide, so moving and sizing are tested apart.
    for (const RECT& place : {RECT{1, 0, 301, 200}, RECT{1, 0, 300, 200}}) {
        Open();
        ASSERT_TRUE(List());
        MoveWindow(dialog, place.left, place.top, place.right - place.left, place.bottom - place.top, TRUE);
        EXPECT_FALSE(List());
        EXPECT_EQ(GetCapture(), nullptr);
    }
    EXPECT_EQ(Chosen(), 0);
}

}  // namespace
