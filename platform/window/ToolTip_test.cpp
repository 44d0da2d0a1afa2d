/*
 * Drives a tip through visits of the mouse to one tool, with time moved on by Advance, and checks
 * after each step whether the tip is visible. The tip learns of the mouse from the relay lambda,
 * which feeds it the messages taken from the queue. The steps build on each other: whether a tip
 * may appear depends on where the mouse was before.
 */
#include "platform/window/HoverTipTest.h"

using ToolTipTest = HoverTipTest;

TEST_F(ToolTipTest, AppearsWhereTheMouseRests) {
    const TestWindow tool({.parent = parent, .rect = {10, 10, 60, 30}, .className = L"BUTTON"});
    const TestWindow tip({.parent = nullptr, .style = TTS_BALLOON, .className = L"tooltips_class32"});
    TTTOOLINFOW info;
    info.uFlags = TTF_IDISHWND;
    info.uId = reinterpret_cast<std::uintptr_t>(HWND{tool});
    info.lpszText = L"A tip of several words";
    SendMessageW(tip, TTM_ADDTOOLW, 0, reinterpret_cast<LPARAM>(&info));
    SendMessageW(tip, TTM_SETMAXTIPWIDTH, 0, 60);
    const auto relay = [&](HWND window, UINT message) {
        // The message passes through the queue and reaches the tip before the tool gets it, as in
        // a program's own message loop.
        Mouse(window, 5, 5, message);
        MSG taken;
        while (PeekMessageW(&taken, nullptr, 0, 0, PM_REMOVE)) {
            SendMessageW(tip, TTM_RELAYEVENT, 0, reinterpret_cast<LPARAM>(&taken));
            DispatchMessageW(&taken);
        }
    };
    relay(tool, WM_MOUSEMOVE);
    EXPECT_FALSE(IsWindowVisible(tip));
    Advance(600);
    EXPECT_TRUE(IsWindowVisible(tip));
    RECT place;
    GetWindowRect(tip, &place);
    // Wrapped at 60, the text makes the window narrow but higher than one line.
    EXPECT_LE(place.right - place.left, 80);
    EXPECT_GT(place.bottom - place.top, 30);

    relay(tool, WM_LBUTTONDOWN);
    relay(tool, WM_LBUTTONUP);
    relay(tool, WM_MOUSEMOVE);
    // After a click, moving on the same tool is no new visit, however long the mouse stays.
    Advance(2000);
    EXPECT_FALSE(IsWindowVisible(tip));
    // The parent is no tool, so this move ends the visit and the next one starts the wait afresh.
    relay(parent, WM_MOUSEMOVE);
    relay(tool, WM_MOUSEMOVE);
    Advance(600);
    EXPECT_TRUE(IsWindowVisible(tip));
    MoveMouse(parent, 300, 200);  // which nobody relays
    Advance(200);
    EXPECT_FALSE(IsWindowVisible(tip));
    // The next visit shows it again, also when it had gone by itself.
    relay(tool, WM_MOUSEMOVE);
    Advance(11000);
    EXPECT_FALSE(IsWindowVisible(tip));
    MoveMouse(parent, 300, 200);
    Advance(200);
    relay(tool, WM_MOUSEMOVE);
    Advance(600);
    EXPECT_TRUE(IsWindowVisible(tip));
    // While inactive, a full visit shows nothing; activating again needs no new TTM_ADDTOOLW.
    for (const bool active : {false, true}) {
        SendMessageW(tip, TTM_ACTIVATE, active, 0);
        relay(parent, WM_MOUSEMOVE);
        relay(tool, WM_MOUSEMOVE);
        Advance(600);
        EXPECT_EQ(IsWindowVisible(tip), active);
    }
    SendMessageW(tip, TTM_DELTOOLW, 0, reinterpret_cast<LPARAM>(&info));
    relay(tool, WM_MOUSEMOVE);
    Advance(600);
    EXPECT_FALSE(IsWindowVisible(tip));
}
