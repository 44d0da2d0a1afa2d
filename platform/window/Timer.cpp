#include "platform/window/Timer.h"

#include <algorithm>
#include <atomic>
#include <chrono>

#include "platform/system/Thread.h"
#include "platform/window/WindowCall.h"
#include "platform/window/WindowThread.h"

namespace {

constexpr std::int64_t noTestTime = -1;
std::atomic<std::int64_t> testTime{noTestTime};

std::uint64_t Now() {
    const std::int64_t set = testTime;
    if (set != noTestTime) return static_cast<std::uint64_t>(set);
    const auto time = std::chrono::steady_clock::now().time_since_epoch();
    return static_cast<std::uint64_t>(std::chrono::duration_cast<std::chrono::milliseconds>(time).count());
}

constexpr UINT shortestPeriod = 10;
constexpr UINT longestPeriod = 0x7FFFFFFF;

}  // namespace

DWORD WindowTime() {
    return static_cast<DWORD>(Now());
}

TestClock::TestClock() {
    testTime = static_cast<std::int64_t>(Now());
}

TestClock::~TestClock() {
    testTime = noTestTime;
}

void TestClock::Advance(DWORD milliseconds) {
    testTime += milliseconds;
    ThreadQueue::Current().Wake();
}

std::uintptr_t TimerQueue::Set(HWND window, std::uintptr_t id, UINT milliseconds,
                               std::function<void()> work) {
    if (!window) id = ++lastId_;
    Kill(window, id);
    const UINT period = std::clamp(milliseconds, shortestPeriod, longestPeriod);
    timers_.push_back({window, id, period, Now() + period, std::move(work)});
    return id;
}

bool TimerQueue::Kill(HWND window, std::uintptr_t id) {
    return std::erase_if(timers_,
                         [&](const Timer& timer) { return timer.window == window && timer.id == id; }) != 0;
}

void TimerQueue::RemoveOf(HWND window) {
    std::erase_if(timers_, [window](const Timer& timer) { return timer.window == window; });
}

void TimerQueue::RunLayerTimer(std::uintptr_t id) {
    const auto timer = std::find_if(timers_.begin(), timers_.end(),
                                    [id](const Timer& timer) { return !timer.window && timer.id == id; });
    if (timer == timers_.end()) return;
    const auto work = timer->work;  // a copy: the timer may end itself
    work();
}

bool TimerQueue::Next(MSG& message, const MessageFilter& filter, bool remove) {
    const std::uint64_t now = Now();
    Timer* next = nullptr;
    for (Timer& timer : timers_) {
        const MSG tick{.hwnd = timer.window,
                       .message = WM_TIMER,
                       .wParam = timer.id,
                       .lParam = 0,
                       .time = static_cast<DWORD>(now),
                       .pt = CursorPosition()};
        if (timer.due > now || (next && next->due <= timer.due) || !filter.Matches(tick)) continue;
        next = &timer;
        message = tick;
    }
    if (!next) return false;
    if (remove) next->due = now + next->period;
    return true;
}

DWORD TimerQueue::Due() {
    const std::uint64_t now = Now();
    DWORD due = INFINITE;
    for (const Timer& timer : timers_) {
        if (timer.due <= now) return 0;
        due = std::min(due, static_cast<DWORD>(timer.due - now));
    }
    return testTime == noTestTime ? due : INFINITE;
}

std::uintptr_t SetTimer(HWND window, std::uintptr_t id, UINT milliseconds, TIMERPROC procedure) {
    if (procedure || GetWindowThreadProcessId(window, nullptr) != GetCurrentThreadId()) return 0;
    WindowThread::Current().timers.Set(window, id, milliseconds);
    return id ? id : 1;  // also the id 0 is a success
}

BOOL KillTimer(HWND window, std::uintptr_t id) {
    return window && WindowThread::Current().timers.Kill(window, id);
}

void LayerTimer::Start(UINT milliseconds, std::function<void()> work) {
    Stop();
    id_ = WindowThread::Current().timers.Set(nullptr, 0, milliseconds, std::move(work));
}

void LayerTimer::Stop() {
    if (id_ != 0) WindowThread::Current().timers.Kill(nullptr, std::exchange(id_, 0));
}
