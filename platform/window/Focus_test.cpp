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

// Keys go on working when a part of a page goes.
TEST_F(FocusTest, TheNextControlOfTheWholeDialogTakesOver) {
    TestWindow dialog({});
    TestWindow first({.parent = dialog, .style = stop}, Plain());
    TestWindow pane({.parent = dialog, .exStyle = WS_EX_CONTROLPARENT}, Plain());
    TestWindow field({.parent = pane, .style = stop}, Plain());
    TestWindow second({.parent = pane, .style = stop}, Plain());
    TestWindow after({.parent = dialog, .style = stop}, Plain());
    SetFocus(field);
    ShowWindow(pane, SW_HIDE);
    EXPECT_EQ(GetFocus(), after);

    ShowWindow(pane, SW_SHOW);
    SetFocus(field);
    DestroyWindow(field);
    EXPECT_EQ(GetFocus(), second);
    EnableWindow(second, FALSE);  // the last one in the pane
    EXPECT_EQ(GetFocus(), after);
    ShowWindow(after, SW_HIDE);
    EXPECT_EQ(GetFocus(), first);
}

// "Apply" disables itself. Who presses Return once more does not mean "OK".
TEST_F(FocusTest, AButtonThatGoesGivesTheFocusBackAndNeverToAnotherButtonFirst) {
    TestWindow dialog({});
    const auto make = [&](LPCWSTR className) {
        return TestWindow({.parent = dialog, .style = stop, .className = className});
    };
    TestWindow ok = make(L"BUTTON");
    TestWindow edit = make(L"EDIT");
    TestWindow apply = make(L"BUTTON");
    TestWindow close = make(L"BUTTON");
    TestWindow last = make(L"EDIT");
    const auto press = [&](HWND before) {
        EnableWindow(apply, TRUE);
        SetFocus(before);
        SetFocus(apply);
        EnableWindow(apply, FALSE);
        return GetFocus();
    };
    EXPECT_EQ(press(edit), edit);
    EXPECT_EQ(press(ok), last);
    EnableWindow(last, FALSE);
    EXPECT_EQ(press(ok), edit);
    EnableWindow(edit, FALSE);
    EXPECT_EQ(press(ok), close);

    // A question that the button has asked meanwhile changes nothing.
    EnableWindow(edit, TRUE);
    EnableWindow(apply, TRUE);
    SetFocus(edit);
    SetFocus(apply);
    { const TestWindow box({.style = WS_POPUP | WS_VISIBLE}, Plain()); }
    SetFocus(apply);
    EnableWindow(apply, FALSE);
    EXPECT_EQ(GetFocus(), edit);
}

}  // namespace
