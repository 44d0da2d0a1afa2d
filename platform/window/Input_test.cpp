/*
 * Tests which window gets mouse and keyboard input, with overlapping windows, double clicks,
 * capture, modal windows, menus and the wheel. Most windows use the handler that Note makes, which
 * writes what arrives into one shared log. Taken hands over the log and empties it, so each check
 * sees only what came since the last one. Where a test queues input by hand, it pumps the messages
 * before it compares.
 */
#include "platform/window/Input.h"

#include "platform/window/WindowTest.h"

namespace {

class InputTest : public WindowTest {
protected:
    // Mouse kinds count from WM_MOUSEMOVE: 1 is a press, 2 a release, 3 a double click. Key kinds
    // count from WM_KEYDOWN: 0 is down, 1 up, 4 down with Alt. WM_SYSKEYUP is not logged.
    TestWindow::Handler Note(const std::string& name, LRESULT hit = HTCLIENT) {
        return [this, name, hit](UINT message, WPARAM wParam, LPARAM lParam) -> std::optional<LRESULT> {
            const bool click = message >= WM_LBUTTONDOWN && message <= WM_LBUTTONDBLCLK;
            const bool key = message == WM_KEYDOWN || message == WM_KEYUP || message == WM_SYSKEYDOWN;
            if (click) {
                log.push_back(name + " " + std::to_string(message - WM_MOUSEMOVE) + " at " +
                              std::to_string(GET_X_LPARAM(lParam)) + " held " + std::to_string(wParam));
            }
            if (key) log.push_back(name + " key " + std::to_string(message - WM_KEYDOWN));
            if (message == WM_NCHITTEST) return hit;
            return message == WM_SETFOCUS ? std::optional<LRESULT>(0) : std::nullopt;
        };
    }
    std::vector<std::string> Taken() { return std::exchange(log, {}); }

    std::vector<std::string> log;
};

TEST_F(InputTest, AClickFindsTheHighestWindowThatWantsIt) {
    TestWindow frame({.rect = {50, 50, 250, 250}}, Note("frame"));
    TestWindow control({.parent = frame, .rect = {10, 10, 60, 60}}, Note("control"));
    TestWindow over({.parent = frame, .rect = {40, 10, 90, 60}}, Note("over"));
    TestWindow groupBox({.parent = frame, .rect = {0, 0, 200, 200}}, Note("group", HTTRANSPARENT));
    TestWindow disabled({.parent = frame, .style = WS_VISIBLE | WS_DISABLED, .rect = {100, 0, 150, 50}},
                        Note("off"));
    struct Case {
        int x;
        const char* first;
    };
    // At 15 the click lands in `control`, 15 - 10 = 5. At 45 `over` covers it, 45 - 40 = 5. At 120
    // the disabled child lets it through to the frame. The group box spans all three points, but
    // answers HTTRANSPARENT.
    for (const Case& test : {Case{15, "control 1 at 5 held 1"}, Case{45, "over 1 at 5 held 1"},
                             Case{120, "frame 1 at 120 held 1"}}) {
        Click(frame, test.x, 20);
        const auto taken = Taken();
        ASSERT_EQ(taken.size(), 2U);
        EXPECT_EQ(taken.front(), test.first);
    }
    EnableWindow(frame, FALSE);
    Click(frame, 15, 20);
    EXPECT_TRUE(log.empty());
}

TEST_F(InputTest, ASecondPressInTimeIsADoubleClickWhereTheClassWantsIt) {
    TestWindow window({}, Note("w"));
    // The third press is a plain one again, since a double click does not begin another. Later,
    // 600 ms exceed the limit of 500, and the last click is 45 pixels away where 4 are allowed.
    for (int i = 0; i < 3; ++i) Click(window, 5, 5);
    Advance(600);
    Click(window, 5, 5);
    Click(window, 50, 5);
    std::string kinds;
    // The name is a single letter, so the kind is the third character.
    for (const auto& line : log) kinds += line[2];
    EXPECT_EQ(kinds,
              "1232"
              "12"
              "12"
              "12");
}

TEST_F(InputTest, TheCaptureGetsTheMouseUntilItsWindowGoes) {
    std::vector<LPARAM> lost;
    TestWindow frame({}, Note("frame"));
    TestWindow bar({.parent = frame, .rect = {50, 0, 60, 100}},
                   [&](UINT message, WPARAM wParam, LPARAM lParam) {
                       if (message == WM_CAPTURECHANGED) lost.push_back(lParam);
                       return Note("bar")(message, wParam, lParam);
                   });
    SetCapture(bar);
    // The point lies left of the bar, which begins at 50, so the bar sees x as 10 - 50 = -40.
    Mouse(frame, 10, 10, WM_LBUTTONUP);
    PumpMessages();
    EXPECT_EQ(Taken(), std::vector<std::string>{"bar 2 at -40 held 0"});
    // No other window takes over the capture, so lParam is 0.
    ShowWindow(bar, SW_HIDE);
    EXPECT_EQ(GetCapture(), nullptr);
    EXPECT_EQ(lost, std::vector<LPARAM>{0});
}

// The key that closes a question box is still held when the button underneath has the focus again.
TEST_F(InputTest, AReleaseIsLostWithTheModalWindowThatGotItsPress) {
    TestWindow frame({}, Note("frame"));
    TestWindow button({.parent = frame}, Note("button"));
    SetFocus(button);
    {
        // The box is destroyed at the end of this block, with Enter and the left button still
        // held.
        TestWindow box({.style = WS_POPUP | WS_VISIBLE}, Note("box"));
        KeyDown(VK_RETURN);
        Mouse(box, 5, 5, WM_LBUTTONDOWN);
        PumpMessages();
        EXPECT_EQ(Taken(), (std::vector<std::string>{"box key 0", "box 1 at 5 held 1"}));
    }
    SetActiveWindow(frame);
    KeyDown(VK_RETURN);  // it repeats, since it is held long
    KeyUp(VK_RETURN);
    Mouse(button, 5, 5, WM_LBUTTONUP);
    PumpMessages();
    EXPECT_EQ(Taken(), std::vector<std::string>{"button key 0"});
    // A release that no window gets must still end the held state.
    EXPECT_EQ(GetKeyState(VK_RETURN), 0);

    KeyDown(VK_RETURN);  // to the button, and its release to whatever has the focus then
    PumpMessages();
    SetFocus(frame);
    KeyUp(VK_RETURN);
    PumpMessages();
    EXPECT_EQ(Taken(), (std::vector<std::string>{"button key 0", "frame key 1"}));
}

TEST_F(InputTest, AMenuGetsTheKeysWithoutTheFocus) {
    TestWindow frame({}, Note("frame"));
    TestWindow menu({.style = WS_POPUP | WS_VISIBLE, .exStyle = WS_EX_NOACTIVATE}, Note("menu"));
    EXPECT_EQ(GetFocus(), frame);
    {
        const KeyboardCapture keys(menu);
        KeyDown(VK_RETURN);
        PumpMessages();
    }
    ShowWindow(menu, SW_HIDE);
    // Dropped, as the menu that got the press is hidden. After it, Alt and Down both arrive as
    // WM_SYSKEYDOWN, hence 4 twice.
    KeyUp(VK_RETURN);
    Press(VK_DOWN, VK_MENU);
    EXPECT_EQ(Taken(), (std::vector<std::string>{"menu key 0", "frame key 4", "frame key 4"}));
}

TEST_F(InputTest, TheWheelGoesUpFromTheWindowUnderTheMouse) {
    std::vector<std::pair<std::string, int>> turned;
    const auto take = [&](const std::string& name) {
        return [&turned, name](UINT message, WPARAM wParam, LPARAM) -> std::optional<LRESULT> {
            if (message != WM_MOUSEWHEEL) return {};
            turned.emplace_back(name, static_cast<SHORT>(HIWORD(wParam)));
            return 0;
        };
    };
    TestWindow page({.rect = {0, 0, 200, 200}}, take("page"));
    TestWindow control({.parent = page, .rect = {0, 0, 50, 50}}, Note("control"));
    TestWindow focused({.parent = page, .rect = {100, 100, 150, 150}}, take("focused"));
    SetFocus(focused);
    // A positive turn arrives as a negative delta. `control` does not take the wheel, so it
    // reaches the page.
    TurnWheel(control, 10, 10, 1);
    TurnWheel(page, 70, 70, -1);
    SetCapture(focused);  // as an opened list has it
    TurnWheel(page, 70, 70, 1);
    ReleaseCapture();
    // Outside the page and without a capture, this turn adds no entry.
    TurnWheel(page, 500, 500, 1);
    EXPECT_EQ(turned, (std::vector<std::pair<std::string, int>>{
                          {"page", -WHEEL_DELTA}, {"page", WHEEL_DELTA}, {"focused", -WHEEL_DELTA}}));
}

}  // namespace
