/*
 * Pins down the order in which messages are taken, how filters choose, sending between threads,
 * hooks, exceptions in a window procedure and when painting happens. Most tests first empty the
 * queue of what creating the windows left there, then queue messages and compare what arrives.
 * Time comes from the fixture's clock, so the timer needs no real waiting.
 */
#include "platform/window/Message.h"

#include <atomic>
#include <thread>

#include "platform/system/Thread.h"
#include "platform/window/Hook.h"
#include "platform/window/Painting.h"
#include "platform/window/WindowTest.h"

namespace {

class MessageTest : public WindowTest {
protected:
    // Takes all messages without dispatching them.
    static std::vector<UINT> TakeAll() {
        std::vector<UINT> taken;
        MSG message;
        while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) {
            taken.push_back(message.message);
            // Posts the character of a key, which the next turn of the loop then takes ahead of
            // the input still waiting.
            TranslateMessage(&message);
            // A window that stays invalid would give WM_PAINT again and again, and the loop would
            // not end.
            if (message.message == WM_PAINT) UpdateWindow(message.hwnd);
        }
        return taken;
    }
};

TEST_F(MessageTest, PostedOnesComeBeforeInputThenPaintingAndTimersLast) {
    TestWindow window({});
    PumpMessages();
    SetTimer(window, 1, 10, nullptr);
    InvalidateRect(window, nullptr, TRUE);
    // The second call adds to the same invalid area, so a single WM_PAINT is expected below.
    InvalidateRect(window, nullptr, FALSE);
    clock.Advance(10);
    KeyDown('A', L'a');
    KeyDown('B', L'b');
    // The higher number is posted first, to show that the order of posting counts and not the
    // value.
    PostMessageW(window, WM_APP + 1, 0, 0);
    PostMessageW(window, WM_APP, 0, 0);
    EXPECT_EQ(TakeAll(), (std::vector<UINT>{WM_APP + 1, WM_APP, WM_KEYDOWN, WM_CHAR, WM_KEYDOWN, WM_CHAR,
                                            WM_PAINT, WM_TIMER}));
}

TEST_F(MessageTest, AFilterTakesOnlyWhatItNames) {
    TestWindow window({});
    TestWindow inner({.parent = window});
    TestWindow other({});
    PumpMessages();
    for (const HWND target : {HWND(other), HWND(inner), HWND(window)}) PostMessageW(target, WM_APP, 0, 0);
    PostMessageW(window, WM_APP + 5, 0, 0);
    MSG message;
    // Looks past the three messages ahead of it and leaves its find in place, so it turns up again
    // at the end.
    EXPECT_TRUE(PeekMessageW(&message, nullptr, WM_APP + 5, WM_APP + 5, PM_NOREMOVE));
    // The message for `other` came first but does not match; the one for `inner` does, since that
    // window lies in `window`.
    EXPECT_TRUE(PeekMessageW(&message, window, 0, 0, PM_REMOVE));
    EXPECT_EQ(message.hwnd, inner);
    EXPECT_EQ(TakeAll(), (std::vector<UINT>{WM_APP, WM_APP, WM_APP + 5}));
}

// Two threads that send to each other at the same moment, and answer while they wait.
TEST_F(MessageTest, ThreadsMaySendToEachOtherAtOnce) {
    // What one thread shows the other, hence the atomics.
    struct Side {
        std::atomic<HWND> window{nullptr};
        std::atomic<int> answered{0};
        std::atomic<bool> done{false};
    };
    Side sides[2];
    constexpr int rounds = 200;
    const auto play = [&](Side& mine, Side& other) {
        TestWindow window({.style = 0}, [&](UINT message, WPARAM wParam, LPARAM) -> std::optional<LRESULT> {
            if (message != WM_APP) return {};
            ++mine.answered;
            // Back and forth once more, while the first message is still on its way.
            return wParam == 0 ? 1 : 1 + SendMessageW(other.window, WM_APP, wParam - 1, 0);
        });
        // Made known only once the window exists, as the other side starts to send as soon as it
        // sees it.
        mine.window = window;
        while (!other.window) Sleep(0);
        // The count goes 3, 2, 1, 0 between the two windows, and each of the four calls adds 1.
        // Each window answers two of them, so 200 rounds from both sides make 800 answers per
        // window.
        for (int i = 0; i < rounds; ++i) EXPECT_EQ(SendMessageW(other.window, WM_APP, 3, 0), 4);
        mine.done = true;
        PostMessageW(other.window, WM_NULL, 0, 0);
        // Keeps serving until the other side has finished, too; leaving earlier would destroy a
        // window that is still being sent to.
        while (!other.done || mine.answered < 4 * rounds) {
            MSG message;
            if (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) DispatchMessageW(&message);
        }
    };
    std::thread thread([&] { play(sides[1], sides[0]); });
    play(sides[0], sides[1]);
    thread.join();
    EXPECT_EQ(sides[0].answered, 4 * rounds);
    EXPECT_EQ(sides[1].answered, 4 * rounds);
}

// Global because the hooks are plain functions that cannot capture. `swallowed` counts the WM_APP
// messages that do reach the window.
int swallowed = 0;
HHOOK first = nullptr;
std::string hookLog;

TEST_F(MessageTest, HooksRunNewestFirstAndMayRewriteTheMessageAndRemoveThemselves) {
    hookLog.clear();
    swallowed = 0;
    TestWindow window({}, [](UINT message, WPARAM, LPARAM) -> std::optional<LRESULT> {
        if (message == WM_APP) ++swallowed;
        return {};
    });
    PumpMessages();
    const DWORD thread = GetWindowThreadProcessId(window, nullptr);
    // No hook can be set for a thread id that has no such thread behind it.
    EXPECT_EQ(SetWindowsHookExW(
                  WH_GETMESSAGE, [](int, WPARAM, LPARAM) { return LRESULT{0}; }, nullptr, thread + 1),
              nullptr);
    first = SetWindowsHookExW(
        WH_GETMESSAGE,
        [](int code, WPARAM wParam, LPARAM lParam) {
            hookLog += "1";
            // Removes itself while it runs; the call to the next hook must still work after that.
            UnhookWindowsHookEx(first);
            return CallNextHookEx(nullptr, code, wParam, lParam);
        },
        nullptr, thread);
    const HHOOK second = SetWindowsHookExW(
        WH_GETMESSAGE,
        [](int code, WPARAM wParam, LPARAM lParam) {
            hookLog += "2";
            EXPECT_EQ(wParam, PM_REMOVE);
            // The blanked message has no window any more, so WM_APP does not arrive.
            if (auto* message = reinterpret_cast<MSG*>(lParam); message->message == WM_APP) *message = {};
            return CallNextHookEx(nullptr, code, wParam, lParam);
        },
        nullptr, thread);
    PostMessageW(window, WM_APP, 0, 0);
    PostMessageW(window, WM_APP + 1, 0, 0);
    MSG message;
    // Looking without removing must not run the hooks: the second one expects PM_REMOVE.
    PeekMessageW(&message, nullptr, 0, 0, PM_NOREMOVE);
    PumpMessages();
    // WM_APP runs the newer hook and then the older, which removes itself; WM_APP + 1 finds the
    // newer one alone.
    EXPECT_EQ(hookLog, "212");
    EXPECT_EQ(swallowed, 0);
    EXPECT_TRUE(UnhookWindowsHookEx(second));
    EXPECT_FALSE(UnhookWindowsHookEx(second));
}

TEST_F(MessageTest, AnExceptionEndsTheMessageOnly) {
    std::vector<UINT> reported;
    SetExceptionSink([&](HWND, UINT message, const std::string&) { reported.push_back(message); });
    TestWindow window({}, [](UINT message, WPARAM, LPARAM) -> std::optional<LRESULT> {
        if (message == WM_PAINT || message == WM_APP || message == WM_NCDESTROY) throw 1;
        return {};
    });
    PumpMessages();  // ends, since the window counts as painted
    // The procedure threw before it had a result, so the sender gets 0.
    EXPECT_EQ(SendMessageW(window, WM_APP, 0, 0), 0);
    DestroyWindow(window);
    // The window is gone although its last message threw.
    EXPECT_FALSE(IsWindow(window));
    EXPECT_EQ(reported, (std::vector<UINT>{WM_PAINT, WM_APP, WM_NCDESTROY}));
}

TEST_F(MessageTest, WhatNobodySeesIsNotPainted) {
    int painted = 0;
    // Created hidden, which keeps the pane inside it unseen as well.
    TestWindow frame({.style = 0});
    TestWindow pane({.parent = frame}, [&](UINT message, WPARAM, LPARAM) -> std::optional<LRESULT> {
        if (message == WM_PAINT) ++painted;
        return {};
    });
    InvalidateRect(pane, nullptr, TRUE);
    PumpMessages();
    EXPECT_EQ(painted, 0);
    ShowWindow(frame, SW_SHOW);
    // Updating the frame also paints the pane in it.
    UpdateWindow(frame);
    EXPECT_EQ(painted, 1);
    InvalidateRect(pane, nullptr, TRUE);
    const RECT part{10, 10, 20, 20};
    UpdateWindow(pane);
    EXPECT_EQ(painted, 2);
    InvalidateRect(pane, &part, TRUE);
    PAINTSTRUCT paint;
    // Painting outside WM_PAINT covers just the new part and validates it, so the count stays at
    // 2.
    BeginPaint(pane, &paint);
    EndPaint(pane, &paint);
    EXPECT_EQ(paint.rcPaint.right, 20);
    ShowWindow(frame, SW_HIDE);
    PumpMessages();
    EXPECT_EQ(painted, 2);
}

}  // namespace
