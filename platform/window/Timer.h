#pragma once

#include <functional>

#include "platform/window/Window.h"

// Timers of windows: WM_TIMER with the timer's id, when nothing else is to do. Ticks that nobody took in time
// are one. A timer ends with its window.

using TIMERPROC = void (*)(HWND window, UINT message, std::uintptr_t id, DWORD time);

// On the window's thread. An id that runs already starts anew. `procedure` must be null.
std::uintptr_t SetTimer(HWND window, std::uintptr_t id, UINT milliseconds, TIMERPROC procedure);
// Drops a tick that is due but not taken yet.
BOOL KillTimer(HWND window, std::uintptr_t id);

// The layer's own timers (caret, tips, repeated scrolling). They tick through the thread's queue like the
// others, and no window's procedure sees them.
class LayerTimer {
public:
    LayerTimer() = default;
    ~LayerTimer() { Stop(); }
    LayerTimer(const LayerTimer&) = delete;
    LayerTimer& operator=(const LayerTimer&) = delete;

    // Calls `work` again and again; on the thread that starts it.
    void Start(UINT milliseconds, std::function<void()> work);
    void Stop();
    bool IsRunning() const { return id_ != 0; }

private:
    std::uintptr_t id_ = 0;
};

// The clock of timers, double clicks and messages, in milliseconds.
DWORD WindowTime();

// While it lives, time stands still until it is moved on. For tests.
class TestClock {
public:
    TestClock();
    ~TestClock();
    TestClock(const TestClock&) = delete;
    TestClock& operator=(const TestClock&) = delete;

    void Advance(DWORD milliseconds);
};
