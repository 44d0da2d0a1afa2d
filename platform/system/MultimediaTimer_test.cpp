#include "platform/system/MultimediaTimer.h"

#include <atomic>
#include <gtest/gtest.h>

#include "platform/system/Thread.h"
#include "platform/system/Wait.h"

namespace {

struct Ticks {
    std::atomic<int> count = 0;
    std::atomic<bool> running = false;
    int last = 0;  // the timer is killed by its own callback then
    HANDLE enough = CreateEventW(nullptr, TRUE, FALSE, nullptr);
    ~Ticks() { CloseHandle(enough); }

    UINT Start(UINT kind) { return timeSetEvent(2, 0, Tick, reinterpret_cast<std::uintptr_t>(this), kind); }

    static void Tick(UINT timer, UINT, std::uintptr_t user, std::uintptr_t, std::uintptr_t) {
        Ticks& ticks = *reinterpret_cast<Ticks*>(user);
        ticks.running = true;
        if (++ticks.count == ticks.last) timeKillEvent(timer);
        if (ticks.count >= 3) SetEvent(ticks.enough);
        Sleep(3);
        ticks.running = false;
    }
};

TEST(MultimediaTimer, TicksUntilItIsKilledAndNeverAfter) {
    Ticks ticks;
    const UINT timer = ticks.Start(TIME_PERIODIC);
    ASSERT_NE(0U, timer);
    WaitForSingleObject(ticks.enough, INFINITE);
    EXPECT_EQ(TIMERR_NOERROR, timeKillEvent(timer));
    EXPECT_FALSE(ticks.running);
    const int count = ticks.count;
    Sleep(10);
    EXPECT_EQ(count, ticks.count);
    EXPECT_EQ(TIMERR_NOCANDO, timeKillEvent(timer));
}

TEST(MultimediaTimer, MayBeKilledByItsOwnCallback) {
    Ticks ticks;
    ticks.last = 3;
    const UINT timer = ticks.Start(TIME_PERIODIC);
    WaitForSingleObject(ticks.enough, INFINITE);
    timeKillEvent(timer);  // waits for the callback that is still running
    EXPECT_FALSE(ticks.running);
    EXPECT_EQ(3, ticks.count);
}

TEST(MultimediaTimer, OneShotTicksOnce) {
    Ticks ticks;
    const UINT timer = ticks.Start(TIME_ONESHOT);
    while (ticks.count == 0) Sleep(1);
    Sleep(10);
    timeKillEvent(timer);
    EXPECT_EQ(1, ticks.count);
    EXPECT_EQ(0U, timeSetEvent(1, 0, nullptr, 0, TIME_ONESHOT));
}

}  // namespace
