/*
 * Drives the EDIT window class with messages, simulated keys and mouse, and the clipboard, and
 * checks its text, selection, notifications and pixels. The edits sit in or below the fixture's
 * dialog window, whose handler counts EN_CHANGE in a shared counter. Keys go to the window that
 * has the focus, so a test sets the focus or clicks before it types. Time moves by Advance, which
 * keeps two clicks from becoming a double click and makes the caret blink.
 */
#include "platform/window/Clipboard.h"
#include "platform/window/DialogKeys.h"
#include "platform/window/EditMessages.h"
#include "platform/window/Gdi.h"
#include "platform/window/ScrollBar.h"
#include "platform/window/TextMeasures.h"
#include "platform/window/WindowTest.h"

namespace {

// Characters are 7 pixels wide and 16 high: the font is the system's.
class EditTest : public WindowTest {
protected:
    // With 2 pixels free at either side, a width of 102 holds (102 - 4) / 7 = 14 characters, and
    // the height of 60 holds three lines of 16. Click positions and scroll results in the tests
    // depend on these numbers. A handler sees the edit's messages first and may answer them in its
    // place.
    TestWindow Make(DWORD style = ES_AUTOHSCROLL, TestWindow::Handler handler = nullptr) {
        return TestWindow({.parent = dialog,
                           .style = WS_VISIBLE | WS_TABSTOP | style,
                           .rect = {0, 0, 102, 60},
                           .className = L"EDIT"},
                          std::move(handler));
    }
    static std::wstring TextOf(HWND edit) {
        std::wstring text(static_cast<std::size_t>(GetWindowTextLengthW(edit)), L' ');
        // The length does not count the terminating zero, so the size given is one more; that zero
        // lands on the string's own terminator.
        GetWindowTextW(edit, text.data(), static_cast<int>(text.size()) + 1);
        return text;
    }
    static std::pair<DWORD, DWORD> Selection(HWND edit) {
        DWORD start = 0;
        DWORD end = 0;
        SendMessageW(edit, EM_GETSEL, reinterpret_cast<WPARAM>(&start), reinterpret_cast<LPARAM>(&end));
        return {start, end};
    }
    static bool IsModified(HWND edit) { return SendMessageW(edit, EM_GETMODIFY, 0, 0) != 0; }
    static void FillClipboard(const std::wstring& text) {
        // The clipboard has to be closed again at the end, or the edit could not open it for a
        // paste.
        OpenClipboard(nullptr);
        EmptyClipboard();
        SetClipboardData(CF_UNICODETEXT, MemoryOfText(text));
        CloseClipboard();
    }

    FixedTextMeasures measures;
    // Declared before the dialog, whose handler writes to it, so that it exists before that window
    // is made and until after it is destroyed.
    int changes = 0;
    TestWindow dialog{{.rect = {0, 0, 300, 200}},
                      [this](UINT message, WPARAM wParam, LPARAM) -> std::optional<LRESULT> {
                          // An empty result leaves the message to the default handling.
                          if (message != WM_COMMAND || HIWORD(wParam) != EN_CHANGE) return {};
                          ++changes;
                          return 0;
                      }};
};

TEST_F(EditTest, OnlyTheUserMarksTheTextAsModified) {
    const TestWindow edit = Make();
    // For a single line, setting the text sends EN_CHANGE but leaves the modified flag alone.
    SetWindowTextW(edit, L"12");
    EXPECT_EQ(changes, 1);
    EXPECT_FALSE(IsModified(edit));

    // A single line takes a paste only up to its first line break, so "12" becomes "12p" below.
    FillClipboard(L"p\r\nq");
    const struct {
        const char* what;
        std::function<void()> act;
        const wchar_t* text;
    } cases[] = {
        {"typing", [] { WindowTest::Type(L"a"); }, L"12a"},
        {"Backspace", [] { Press(VK_BACK); }, L"1"},
        {"Delete", [] { Press(VK_HOME), Press(VK_DELETE); }, L"2"},
        {"pasting", [] { Press('V', VK_CONTROL); }, L"12p"},
        {"cutting", [&] { SendMessageW(edit, EM_SETSEL, 0, 1), Press('X', VK_CONTROL); }, L"2"},
        {"clearing", [&] { SendMessageW(edit, EM_SETSEL, 0, -1), SendMessageW(edit, WM_CLEAR, 0, 0); }, L""},
    };
    SetFocus(edit);
    for (const auto& item : cases) {
        // Each case starts from "12" with the caret behind it. The counter is reset last, because
        // SetWindowTextW has just sent an EN_CHANGE of its own.
        SetWindowTextW(edit, L"12");
        SendMessageW(edit, EM_SETSEL, 2, 2);
        SendMessageW(edit, EM_SETMODIFY, FALSE, 0);
        changes = 0;
        item.act();
        EXPECT_EQ(TextOf(edit), item.text) << item.what;
        EXPECT_TRUE(IsModified(edit)) << item.what;
        EXPECT_EQ(changes, 1) << item.what;

        // Cleared once more, so that the flag seen afterwards can only come from the undo, which
        // counts as a change by the user too.
        SendMessageW(edit, EM_SETMODIFY, FALSE, 0);
        SendMessageW(edit, EM_UNDO, 0, 0);
        EXPECT_EQ(TextOf(edit), L"12") << item.what;
        EXPECT_TRUE(IsModified(edit)) << item.what;
    }
}

TEST_F(EditTest, AReadOnlyOneChangesForItsProgramOnly) {
    const TestWindow edit = Make();
    SetWindowTextW(edit, L"12");
    SendMessageW(edit, EM_SETREADONLY, TRUE, 0);
    EXPECT_TRUE(GetWindowLongPtrW(edit, GWL_STYLE) & ES_READONLY);
    SetFocus(edit);
    SendMessageW(edit, EM_SETSEL, 0, -1);
    FillClipboard(L"x");
    Type(L"a");
    Press(VK_BACK);
    Press(VK_DELETE);
    Press('V', VK_CONTROL);
    Press('X', VK_CONTROL);  // copies
    EXPECT_EQ(TextOf(edit), L"12");
    SendMessageW(edit, EM_SETREADONLY, FALSE, 0);
    // Ctrl+X has put "12" on the clipboard in place of "x" without removing it from the edit. End
    // drops the selection, so the paste is appended instead of replacing the text.
    Press(VK_END);
    Press('V', VK_CONTROL);
    EXPECT_EQ(TextOf(edit), L"1212");
}

// As fields that take numbers or capitals only do.
TEST_F(EditTest, TheOwnerMayFilterEachKeystrokeAndEachPaste) {
    const TestWindow edit =
        Make(ES_AUTOHSCROLL, [](UINT message, WPARAM wParam, LPARAM) -> std::optional<LRESULT> {
            // Characters below the space must pass, since Backspace arrives as WM_CHAR as well.
            // Thus "1a2-3" becomes "123", Backspace leaves "12", and the pasted "9" never gets in.
            const bool refused =
                message == WM_PASTE || (message == WM_CHAR && wParam >= L' ' && !std::iswdigit(wParam));
            return refused ? std::optional<LRESULT>(0) : std::nullopt;
        });
    FillClipboard(L"9");
    SetFocus(edit);
    Type(L"1a2-3");
    Press(VK_BACK);
    Press('V', VK_CONTROL);
    EXPECT_EQ(TextOf(edit), L"12");
}

TEST_F(EditTest, LimitAndCapitalsHoldForTypingAndPasting) {
    const TestWindow edit = Make();
    SendMessageW(edit, EM_LIMITTEXT, 5, 0);
    // The style is changed on the finished window, so the edit has to look at it while typing and
    // not only when it is created.
    SetWindowLongPtrW(edit, GWL_STYLE, GetWindowLongPtrW(edit, GWL_STYLE) | ES_UPPERCASE);
    FillClipboard(L"defg");
    SetFocus(edit);
    Type(L"abc");
    // Three of the five places are taken, so only "de" of "defg" fits; the "x" typed next finds no
    // room.
    Press('V', VK_CONTROL);
    Type(L"x");
    EXPECT_EQ(TextOf(edit), L"ABCDE");
    // The limit and the capitals bind the user only: these 16 small letters and spaces stay as
    // they are.
    SetWindowTextW(edit, L"from the program");
    EXPECT_EQ(TextOf(edit), L"from the program");
}

TEST_F(EditTest, KeysAndMouseSelect) {
    const TestWindow edit = Make();
    SetWindowTextW(edit, L"one two");
    // The text begins 2 pixels from the left edge, so this hits the gap behind the third
    // character.
    Click(edit, 2 + 3 * 7, 30);
    EXPECT_EQ(GetFocus(), edit);
    EXPECT_EQ(Selection(edit), std::pair(3U, 3U));
    KeyDown(VK_SHIFT);
    Press(VK_LEFT);
    Press(VK_HOME);
    KeyUp(VK_SHIFT);
    EXPECT_EQ(Selection(edit), std::pair(0U, 3U));
    // Without Shift, Right collapses the selection to its right end, 3; it does not step on from
    // the caret, which stands at 0.
    Press(VK_RIGHT);
    EXPECT_EQ(Selection(edit), std::pair(3U, 3U));
    Press(VK_RIGHT, VK_CONTROL);
    EXPECT_EQ(Selection(edit), std::pair(4U, 4U));

    // Without this pause the press would form a double click with the click above and select a
    // word.
    Advance(1000);
    Mouse(edit, 2 + 7, 30, WM_LBUTTONDOWN);
    Mouse(edit, 2 + 5 * 7, 30, WM_MOUSEMOVE);
    Mouse(edit, 2 + 5 * 7, 30, WM_LBUTTONUP);
    // The button is up by now, so this move must not change the selection.
    Mouse(edit, 2, 30, WM_MOUSEMOVE);
    PumpMessages();
    EXPECT_EQ(Selection(edit), std::pair(1U, 5U));

    Advance(1000);
    Click(edit, 2 + 5 * 7, 30);
    // This second click follows without a pause and makes a double click, which selects the word
    // around position 5: "two", from 4 to 7.
    Click(edit, 2 + 5 * 7, 30);
    EXPECT_EQ(Selection(edit), std::pair(4U, 7U));
}

// Paste is the fourth line that can be reached when everything can.
TEST_F(EditTest, ItsMenuPastesThroughTheMessage) {
    int pasted = 0;
    const TestWindow edit = Make(ES_AUTOHSCROLL, [&](UINT message, WPARAM, LPARAM) -> std::optional<LRESULT> {
        pasted += message == WM_PASTE;
        return {};
    });
    FillClipboard(L"new");
    SetFocus(edit);
    // Typing gives the menu something to undo, the selection something to cut and copy, and the
    // clipboard something to paste, so no line above Paste is skipped by the arrow keys.
    Type(L"old");
    SendMessageW(edit, EM_SETSEL, 0, -1);
    Mouse(edit, 10, 30, WM_RBUTTONDOWN);
    Mouse(edit, 10, 30, WM_RBUTTONUP);
    for (const UINT key : {VK_DOWN, VK_DOWN, VK_DOWN, VK_DOWN, VK_RETURN}) KeyDown(key), KeyUp(key);
    PumpMessages();
    EXPECT_EQ(pasted, 1);
    EXPECT_EQ(TextOf(edit), L"new");
}

// The field shows 14 characters.
TEST_F(EditTest, TheTextScrollsToTheCaret) {
    const TestWindow edit = Make();
    SetWindowTextW(edit, L"0123456789abcdefghij");
    SetFocus(edit);
    Press(VK_END);
    // With the caret at 20 and 14 characters in view, the first one shown is 20 - 14 = 6, which a
    // click at the left edge finds.
    Click(edit, 2, 30);
    EXPECT_EQ(Selection(edit), std::pair(6U, 6U));
    // From 6, two steps go to 4, beyond the left edge, so the text scrolls back just far enough to
    // show the caret.
    Press(VK_LEFT);
    Press(VK_LEFT);
    Advance(1000);
    Click(edit, 2, 30);
    EXPECT_EQ(Selection(edit), std::pair(4U, 4U));
}

TEST_F(EditTest, SeveralLinesWrapAtWordsAndTellNothingWhenSet) {
    const TestWindow edit = Make(ES_MULTILINE);
    SetWindowTextW(edit, L"one two three four\r\nlast");  // "one two three " fits
    EXPECT_EQ(changes, 0);
    SetFocus(edit);
    // The first line wraps after 14 characters, so the second starts at 14 and "four" ends at 18.
    Press(VK_DOWN);
    EXPECT_EQ(Selection(edit).first, 14U);
    Press(VK_END);
    EXPECT_EQ(Selection(edit).first, 18U);
    // The line break takes 18 and 19 and "last" starts at 20. Column 4 is kept on the way down,
    // which gives 24, the end of the text.
    Press(VK_DOWN);
    EXPECT_EQ(Selection(edit).first, 24U);
    Press(VK_RETURN);
    EXPECT_EQ(TextOf(edit), L"one two three four\r\nlast\r\n");
}

// As a page that shows a long file does. Three lines are seen, of 14 characters less the bar.
TEST_F(EditTest, TabStopsStandWhereTheProgramWantsThem) {
    const TestWindow edit = Make(ES_MULTILINE | ES_AUTOHSCROLL);
    SetWindowTextW(edit, L"a\tbcd");
    // If the tab ends at 21 pixels, "b" and "c" fill the 14 after it and this point lies before
    // "d", at position 4. With the wider default stops it is still in the gap of the tab, at
    // position 2 at most.
    const auto clickBehindThree = [&] {
        Advance(1000);  // no double click
        Click(edit, 3 * 7 + 14 + 2, 8);
        return Selection(edit).first;
    };
    EXPECT_LE(clickBehindThree(), 2u);
    const int distance = 14;  // 21 pixels
    EXPECT_TRUE(SendMessageW(edit, EM_SETTABSTOPS, 1, reinterpret_cast<LPARAM>(&distance)));
    EXPECT_EQ(clickBehindThree(), 4u);
    // A count of 0 brings the default stops back.
    EXPECT_TRUE(SendMessageW(edit, EM_SETTABSTOPS, 0, 0));
    EXPECT_LE(clickBehindThree(), 2u);
}

TEST_F(EditTest, ALongTextIsScrolledWithBarsAndWheel) {
    const TestWindow edit = Make(ES_MULTILINE | ES_AUTOHSCROLL | ES_READONLY | WS_VSCROLL);
    std::wstring text;
    // 19 characters and the line break make 20 positions, so a position divided by 20 is the
    // number of its line.
    for (int line = 0; line < 10; ++line) text += L"0123456789abcdefghi\n";
    SetWindowTextW(edit, text.c_str());
    // The click that finds the top line also puts the caret there, which is why the caret is set
    // to 0 explicitly before EM_SCROLLCARET below.
    const auto lineAtTop = [&] {
        Advance(1000);
        Click(edit, 2, 5);
        return Selection(edit).first / 20;
    };
    SetFocus(edit);
    SendMessageW(edit, WM_VSCROLL, SB_LINEDOWN, 0);
    EXPECT_EQ(lineAtTop(), 1U);
    SendMessageW(edit, WM_VSCROLL, SB_BOTTOM, 0);
    EXPECT_EQ(lineAtTop(), 8U);  // the last line is empty
    // One notch moves three lines, here upwards: 8 - 3 = 5.
    TurnWheel(edit, 2, 5, -1);
    EXPECT_EQ(lineAtTop(), 5U);
    SendMessageW(edit, EM_SETSEL, 0, 0);
    SendMessageW(edit, EM_SCROLLCARET, 0, 0);
    EXPECT_EQ(lineAtTop(), 0U);
}

TEST_F(EditTest, NoLineIsCutOffAtTheLowerEdge) {
    const TestWindow edit = Make(ES_MULTILINE);
    const auto drawnBelow = [&](int top) {
        // The edit has to paint before its pixels can be read.
        PumpMessages();
        const HDC dc = GetDC(edit);
        int pixels = 0;
        for (int x = 0; x < 102; ++x) {
            for (int y = top; y < 60; ++y) pixels += GetPixel(dc, x, y) != GetSysColor(COLOR_WINDOW);
        }
        ReleaseDC(edit, dc);
        return pixels;
    };
    SetWindowTextW(edit, L"#\r\n#\r\n#\r\n#");  // three of them fit
    // The lines start 1 pixel from the top, so the third covers 33 to 48. The fourth would need 49
    // to 64, beyond the height of 60, and must be left out as a whole.
    EXPECT_GT(drawnBelow(1 + 2 * 16), 0);
    EXPECT_EQ(drawnBelow(1 + 3 * 16), 0);
}

TEST_F(EditTest, OnlySeveralLinesThatWantReturnGetItInADialog) {
    const struct {
        DWORD style;
        const wchar_t* text;
    } cases[] = {{ES_WANTRETURN, L""}, {ES_MULTILINE, L""}, {ES_MULTILINE | ES_WANTRETURN, L"\r\n"}};
    for (const auto& item : cases) {
        const TestWindow edit = Make(item.style);
        // Made after the edit, so it comes next in the tab order and receives the focus on Tab.
        const TestWindow next = Make();
        SetFocus(edit);
        for (const UINT key : {VK_RETURN, VK_TAB}) {
            KeyDown(key, static_cast<wchar_t>(key));
            // The messages go through IsDialogMessageW as in a dialog's loop, since that is where
            // it is decided whether Return and Tab reach the edit or serve the dialog.
            MSG message;
            while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) IsDialogMessageW(dialog, &message);
            KeyUp(key);
            PumpMessages();
        }
        EXPECT_EQ(TextOf(edit), item.text);
        EXPECT_EQ(GetFocus(), next);
    }
}

TEST_F(EditTest, TheCaretBlinksWhileTheEditHasTheFocus) {
    const TestWindow edit = Make();
    // In an empty edit the caret stands at the left edge of the text, x = 2, and crosses the
    // middle of the height.
    const auto caretSeen = [&] {
        PumpMessages();
        const HDC dc = GetDC(edit);
        const bool seen = GetPixel(dc, 2, 30) == GetSysColor(COLOR_WINDOWTEXT);
        ReleaseDC(edit, dc);
        return seen;
    };
    EXPECT_FALSE(caretSeen());
    SetFocus(edit);
    EXPECT_TRUE(caretSeen());
    Advance(600);
    EXPECT_FALSE(caretSeen());
    Advance(600);
    EXPECT_TRUE(caretSeen());
    SetFocus(nullptr);
    // The caret was visible when the focus left. Two blinks' time would bring a caret that still
    // blinks back to visible, so this also shows that the blinking has stopped.
    Advance(1200);
    EXPECT_FALSE(caretSeen());
}

TEST_F(EditTest, AHandlerOfAChangeMayDestroyTheEdit) {
    const TestWindow parent({.parent = dialog},
                            [](UINT message, WPARAM, LPARAM lParam) -> std::optional<LRESULT> {
                                // For a control's notification lParam is its window, so the edit
                                // is destroyed while it is still sending, and must not rely on its
                                // own state once the call returns.
                                if (message == WM_COMMAND) DestroyWindow(reinterpret_cast<HWND>(lParam));
                                return {};
                            });
    const TestWindow edit({.parent = parent, .className = L"EDIT"});
    SetFocus(edit);
    Type(L"ab");
    EXPECT_FALSE(IsWindow(edit));
}

TEST_F(EditTest, KeysSelectAllAndWorkWithTheClipboard) {
    const TestWindow edit = Make();
    SetFocus(edit);
    const struct {
        const char* what;
        const wchar_t* before;
        const wchar_t* clipboard;
        std::function<void()> act;
        const wchar_t* after;
    } cases[] = {
        {"replaced", L"40", L"", [] { Press('A', VK_CONTROL), Type(L"33"); }, L"33"},
        {"copied", L"40", L"x",
         [] {
             // Ctrl+Insert replaces the "x" on the clipboard with "40". End drops the selection,
             // so that Shift+Insert appends.
             Press('A', VK_CONTROL), Press(VK_INSERT, VK_CONTROL), Press(VK_END), Press(VK_INSERT, VK_SHIFT);
         },
         L"4040"},
        {"cut", L"40", L"x",
         [] { Press(VK_END, VK_SHIFT), Press(VK_DELETE, VK_SHIFT), Type(L"1"), Press('V', VK_CONTROL); },
         L"140"},
        {"menu key", L"40", L"7", [] { KeyDown(VK_APPS), KeyDown(VK_UP), KeyDown(VK_RETURN), Type(L"5"); },
         L"5"},
        {"Shift and F10", L"40", L"7",
         [] {
             // Shift is released before the menu is used, so that Up and Return arrive plain. Up
             // in the fresh menu goes to its last line, which selects everything; the typed digit
             // then replaces "40".
             KeyDown(VK_SHIFT), KeyDown(VK_F10), KeyUp(VK_SHIFT);
             KeyDown(VK_UP), KeyDown(VK_RETURN), Type(L"6");
         },
         L"6"},
    };
    for (const auto& item : cases) {
        SetWindowTextW(edit, item.before);
        FillClipboard(item.clipboard);
        item.act();
        EXPECT_EQ(TextOf(edit), item.after) << item.what;
    }
}

}  // namespace
