#include "platform/window/DialogKeys.h"
#include "platform/window/WindowTest.h"

namespace {

class FocusTest : public WindowTest {
protected:
    static constexpr DWORD stop = WS_VISIBLE | WS_TABSTOP;

    // A plain control: nothing of a dialog's own mind about the focus.
    TestWindow::Handler Plain(std::string name = "") {
        return [this, name](UINT message, WPARAM, LPARAM) -> std::optional<LRESULT> {
            if (message == WM_SETFOCUS) {
                if (!name.empty()) log.push_back(name + " has it");
                return 0;
            }
            if (message == WM_KILLFOCUS && !name.empty()) {
                log.push_back(name +
                              (IsWindowVisible(GetFocus()) ? " lost it to a visible one" : " lost it"));
            }
            return {};
        };
    }

    std::vector<std::string> log;
};

TEST_F(FocusTest, AWindowThatGoesLosesTheFocusFirst) {
    enum class Way { Hide, Disable, Destroy };
    for (const Way way : {Way::Hide, Way::Disable, Way::Destroy}) {
        log.clear();
        TestWindow frame({}, Plain());
        TestWindow pane({.parent = frame}, Plain());
        bool whole = false;
        TestWindow edit({.parent = pane}, [&](UINT message, WPARAM, LPARAM) -> std::optional<LRESULT> {
            if (message == WM_KILLFOCUS) whole = IsWindowVisible(edit) && IsWindowEnabled(pane);
            return message == WM_SETFOCUS ? std::optional<LRESULT>(0) : std::nullopt;
        });
        SetFocus(edit);
        ASSERT_EQ(GetFocus(), edit);
        if (way == Way::Hide) ShowWindow(pane, SW_HIDE);
        if (way == Way::Disable) EnableWindow(pane, FALSE);
        if (way == Way::Destroy) DestroyWindow(pane);
        EXPECT_TRUE(whole);
        EXPECT_EQ(GetFocus(), frame);
        EXPECT_EQ(SetFocus(edit), nullptr);
        EXPECT_EQ(GetFocus(), frame);
    }
}

TEST_F(FocusTest, ADialogGivesTheFocusToTheControlThatHadItLast) {
    TestWindow frame({}, Plain());
    TestWindow dialog({.parent = frame});
    TestWindow first({.parent = dialog, .style = stop}, Plain());
    TestWindow second({.parent = dialog, .style = stop}, Plain());
    SetFocus(dialog);
    EXPECT_EQ(GetFocus(), first);
    SetFocus(second);
    SetFocus(frame);
    SetFocus(dialog);
    EXPECT_EQ(GetFocus(), second);
    ShowWindow(second, SW_HIDE);  // to the dialog, which cannot give it back
    EXPECT_EQ(GetFocus(), first);
}

TEST_F(FocusTest, AHandlerMayTakeTheFocusElsewhere) {
    TestWindow frame({}, Plain());
    TestWindow third({.parent = frame}, Plain("third"));
    TestWindow second({.parent = frame}, Plain("second"));
    TestWindow first({.parent = frame}, [&](UINT message, WPARAM, LPARAM) -> std::optional<LRESULT> {
        if (message == WM_KILLFOCUS) SetFocus(third);
        return message == WM_SETFOCUS ? std::optional<LRESULT>(0) : std::nullopt;
    });
    SetFocus(first);
    SetFocus(second);
    EXPECT_EQ(GetFocus(), third);
    EXPECT_EQ(log, (std::vector<std::string>{"second lost it to a visible one", "third has it"}));
}

// A modal window comes and goes: the focus returns to the control that had it.
TEST_F(FocusTest, TheOwnerGetsTheFocusBack) {
    TestWindow frame({}, Plain());
    TestWindow edit({.parent = frame, .style = stop}, Plain());
    SetFocus(edit);
    TestWindow box({.style = WS_POPUP | WS_VISIBLE}, Plain());
    EXPECT_EQ(GetFocus(), box);
    SetActiveWindow(frame);
    EXPECT_EQ(GetFocus(), edit);
    const HWND modal = CreateWindowExW(0, L"#32770", nullptr, WS_POPUP | WS_VISIBLE, 0, 0, 50, 50, frame,
                                       nullptr, nullptr, nullptr);
    EnableWindow(frame, FALSE);
    EXPECT_EQ(GetFocus(), modal);
    EnableWindow(frame, TRUE);
    DestroyWindow(modal);
    EXPECT_EQ(GetFocus(), edit);
}

class DialogKeysTest : public FocusTest {
protected:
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
    TestWindow a({.parent = dialog, .style = stop}, Plain());
    TestWindow pane({.parent = dialog, .style = stop, .exStyle = WS_EX_CONTROLPARENT}, Plain());
    TestWindow hidden({.parent = pane, .style = WS_TABSTOP}, Plain());
    TestWindow b({.parent = pane, .style = stop}, Plain());
    TestWindow disabledPane(
        {.parent = dialog, .style = WS_VISIBLE | WS_DISABLED, .exStyle = WS_EX_CONTROLPARENT});
    TestWindow unreachable({.parent = disabledPane, .style = stop}, Plain());
    TestWindow label({.parent = dialog}, Plain());
    TestWindow c({.parent = dialog, .style = stop}, Plain());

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
    TestWindow pane({.parent = dialog}, Plain());
    TestWindow control({.parent = pane, .style = stop}, Plain());
    SetWindowContextHelpId(control, 77);
    SetFocus(control);
    PressIn(dialog, VK_F1);
    EXPECT_EQ(asked, 77);
}

}  // namespace
