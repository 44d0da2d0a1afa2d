#include "platform/system/MultimediaTimer.h"

#include <algorithm>
#include <atomic>
#include <memory>
#include <mutex>
#include <unordered_map>

#include "platform/system/Clock.h"
#include "platform/system/Module.h"
#include "platform/system/NeverDestroyed.h"
#include "platform/system/Thread.h"
#include "platform/system/Wait.h"

namespace {

constexpr UINT longestDelay = 1'000'000'000;

struct Timer {
    UINT number;
    UINT delay;
    bool periodic;
    TimerCallback callback;
    std::uintptr_t user;
    ModuleReference module;
    HANDLE killed = CreateEventW(nullptr, TRUE, FALSE, nullptr);
    HANDLE ended = CreateEventW(nullptr, TRUE, FALSE, nullptr);

    ~Timer() {
        CloseHandle(killed);
        CloseHandle(ended);
    }
};

// The timers whose thread has not ended. The lock guards the members; no other lock is taken inside it.
struct Timers {
    std::mutex lock;
    std::unordered_map<UINT, std::shared_ptr<Timer>> running;
};

Timers& AllTimers() {
    static NeverDestroyed<Timers> timers;
    return *timers;
}

thread_local UINT timerOfThread = 0;

void RunTicks(const Timer& timer) {
    // Each tick is due one delay after the last one was, however long the callbacks take.
    DWORD due = GetTickCount();
    do {
        due += timer.delay;
        const auto rest = static_cast<LONG>(due - GetTickCount());
        if (WaitForSingleObject(timer.killed, static_cast<DWORD>(std::max(rest, 0))) != WAIT_TIMEOUT) return;
        timer.callback(timer.number, 0, timer.user, 0, 0);
    } while (timer.periodic);
}

void Forget(const Timer& timer) {
    std::shared_ptr<Timer> forgotten;  // ends after the lock has been left
    Timers& timers = AllTimers();
    std::lock_guard guard(timers.lock);
    forgotten = std::move(timers.running[timer.number]);
    timers.running.erase(timer.number);
}

unsigned Run(void* argument) {
    const std::unique_ptr<std::shared_ptr<Timer>> own(static_cast<std::shared_ptr<Timer>*>(argument));
    const Timer& timer = **own;
    timerOfThread = timer.number;
    RunTicks(timer);
    Forget(timer);
    SetEvent(timer.ended);
    return 0;
}

}  // namespace

UINT timeSetEvent(UINT delay, UINT, TimerCallback callback, std::uintptr_t user, UINT event) {
    if (!callback || delay > longestDelay || event > TIME_PERIODIC) return 0;
    static std::atomic<UINT> last{0};
    const std::shared_ptr<Timer> timer(new Timer{++last, std::max(delay, 1U), event == TIME_PERIODIC,
                                                 callback, user,
                                                 ModuleReference(reinterpret_cast<const void*>(callback))});
    {
        Timers& timers = AllTimers();
        std::lock_guard guard(timers.lock);
        timers.running.emplace(timer->number, timer);
    }
    auto own = std::make_unique<std::shared_ptr<Timer>>(timer);
    const auto thread = reinterpret_cast<HANDLE>(_beginthreadex(nullptr, 0, Run, own.get(), 0, nullptr));
    if (!thread) {
        Forget(*timer);
        return 0;
    }
    own.release();  // belongs to the timer's thread
    CloseHandle(thread);
    return timer->number;
}

UINT timeKillEvent(UINT number) {
    std::shared_ptr<Timer> timer;
    {
        Timers& timers = AllTimers();
        std::lock_guard guard(timers.lock);
        const auto found = timers.running.find(number);
        if (found == timers.running.end()) return TIMERR_NOCANDO;
        timer = found->second;
    }
    SetEvent(timer->killed);
    if (timerOfThread != number) WaitForSingleObject(timer->ended, INFINITE);
    return TIMERR_NOERROR;
}
