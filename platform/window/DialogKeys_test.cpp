#include "platform/window/DialogKeys.h"

#include "platform/window/WindowTest.h"

namespace {

class DialogKeysTest : public WindowTest {
protected:
    static constexpr DWORD stop = WS_VISIBLE | WS_TABSTOP;

    // A plain control: nothing of a dialog's own mind about the focus.
    static std::optional<LRESULT> Plain(UINT message, WPARAM, LPARAM) {
        return message == WM_SETFOCUS ? std::optional<LRESULT>(0) : std::nullopt;
    }

    // Runs a dialog's message loop until nothing is left.
    static void Pump(HWND dialog) {
        MSG message;
        while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) {
            if (!IsDialogMessageW(dialog, &message)) DispatchMessageW(&message);
        }
    }
    static void PressIn(HWND dialog, UINT key, bool shift = false) {
        if (shift) KeyDown(VK_SHIFT);
        KeyDown(key, static_cast<wchar_t>(key == VK_RETURN || key == VK_TAB ? key : 0));
        KeyUp(key);
        if (shift) KeyUp(VK_SHIFT);
        Pump(dialog);
    }
};

TEST_F(DialogKeysTest, TabWalksThroughNestedPanes) {
    TestWindow dialog({});
    TestWindow a({.parent = dialog, .style = stop}, &Plain);
    TestWindow pane({.parent = dialog, .style = stop, .exStyle = WS_EX_CONTROLPARENT}, &Plain);
    TestWindow hidden({.parent = pane, .style = WS_TABSTOP}, &Plain);
    TestWindow b({.parent = pane, .style = stop}, &Plain);
    TestWindow disabledPane(
        {.parent = dialog, .style = WS_VISIBLE | WS_DISABLED, .exStyle = WS_EX_CONTROLPARENT});
    TestWindow unreachable({.parent = disabledPane, .style = stop}, &Plain);
    TestWindow label({.parent = dialog}, &Plain);
    TestWindow c({.parent = dialog, .style = stop}, &Plain);

    EXPECT_EQ(GetNextDlgTabItem(dialog, nullptr, FALSE), a);
    EXPECT_EQ(GetNextDlgTabItem(dialog, a, TRUE), c);
    EXPECT_EQ(GetNextDlgTabItem(dialog, label, FALSE), c);
    SetFocus(a);
    std::vector<HWND> walked;
    for (int i = 0; i < 3; ++i) {
        PressIn(dialog, VK_TAB);
        walked.push_back(GetFocus());
    }
    for (int i = 0; i < 3; ++i) {
        PressIn(dialog, VK_TAB, true);
        walked.push_back(GetFocus());
    }
    EXPECT_EQ(walked, (std::vector<HWND>{b, c, a, c, b, a}));

    EXPECT_EQ(GetNextDlgTabItem(c, nullptr, FALSE), c);
    for (const HWND control : {HWND(a), HWND(b), HWND(c)}) EnableWindow(control, FALSE);
    EXPECT_EQ(GetNextDlgTabItem(dialog, nullptr, FALSE), nullptr);
    SetFocus(dialog);
    PressIn(dialog, VK_TAB);
    EXPECT_EQ(GetFocus(), dialog);
}

TEST_F(DialogKeysTest, ReturnAndEscapeBecomeCommandsUnlessTheControlWantsThem) {
    LRESULT wanted = 0;
    LRESULT defaultId = 0;
    std::vector<std::string> commands;
    TestWindow dialog({}, [&](UINT message, WPARAM wParam, LPARAM lParam) -> std::optional<LRESULT> {
        if (message == DM_GETDEFID) return defaultId;
        if (message != WM_COMMAND) return {};
        commands.push_back(std::to_string(wParam) + (lParam ? " of a control" : ""));
        return 0;
    });
    TestWindow control({.parent = dialog, .style = stop, .id = 40},
                       [&](UINT message, WPARAM wParam, LPARAM) -> std::optional<LRESULT> {
                           if (message == WM_GETDLGCODE) return wanted;
                           if (message == WM_CHAR) commands.push_back("char " + std::to_string(wParam));
                           return {};
                       });
    TestWindow button({.parent = dialog, .style = stop, .id = 50});
    SetFocus(control);

    struct Case {
        UINT key;
        LRESULT wanted;
        LRESULT defaultId;
        std::vector<std::string> commands;
    };
    const LRESULT marked = MAKELPARAM(50, DC_HASDEFID);
    for (const Case& test :
         {Case{VK_RETURN, 0, 0, {"1"}}, Case{VK_RETURN, 0, 1, {"1"}},
          Case{VK_RETURN, 0, marked, {"50 of a control"}},
          Case{VK_RETURN, DLGC_DEFPUSHBUTTON, marked, {"40 of a control"}},
          Case{VK_RETURN, DLGC_WANTALLKEYS, marked, {"char 13"}}, Case{VK_ESCAPE, 0, 0, {"2"}}}) {
        wanted = test.wanted;
        defaultId = test.defaultId;
        commands.clear();
        PressIn(dialog, test.key);
        EXPECT_EQ(commands, test.commands);
    }
}

TEST_F(DialogKeysTest, F1AsksUpwardsWithTheHelpIdOfTheFocus) {
    std::uintptr_t asked = 0;
    TestWindow dialog({}, [&](UINT message, WPARAM, LPARAM lParam) -> std::optional<LRESULT> {
        if (message != WM_HELP) return {};
        asked = reinterpret_cast<const HELPINFO*>(lParam)->dwContextId;
        return TRUE;
    });
    TestWindow pane({.parent = dialog}, &Plain);
    TestWindow control({.parent = pane, .style = stop}, &Plain);
    SetWindowContextHelpId(control, 77);
    SetFocus(control);
    PressIn(dialog, VK_F1);
    EXPECT_EQ(asked, 77);
}

}  // namespace
