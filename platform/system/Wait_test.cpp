/*
 * Checks waiting on events and mutexes through the Windows-style calls, from creating a handle to
 * closing it. The early cases need no second thread, since a signal set beforehand or a short
 * time-out settles each wait. The later ones start threads to show who owns a mutex, what an
 * ending owner leaves behind, and that a signal passes between threads exactly once. Where two
 * threads must meet, one sets an event just before the step that the other is waiting for.
 */
#include "platform/system/Wait.h"

#include <gtest/gtest.h>
#include <thread>
#include <vector>

#include "platform/system/Thread.h"

namespace {

HANDLE AutoEvent(bool signalled = false) {
    return CreateEventW(nullptr, FALSE, signalled, nullptr);
}
HANDLE ManualEvent(bool signalled = false) {
    return CreateEventW(nullptr, TRUE, signalled, nullptr);
}

TEST(Wait, LowestSignalledHandleWinsAndOnlyItIsClaimed) {
    const HANDLE handles[] = {AutoEvent(), ManualEvent(true), AutoEvent(true)};
    // The second handle is the lowest one signalled, so the result is WAIT_OBJECT_0 + 1 although
    // the third is signalled as well.
    EXPECT_EQ(WAIT_OBJECT_0 + 1, WaitForMultipleObjects(3, handles, FALSE, INFINITE));
    // A manual-reset event stays signalled after a wait, so it has to be reset before the third
    // handle can win. That one still has its signal, which shows that the first wait did not claim
    // it.
    ResetEvent(handles[1]);
    EXPECT_EQ(WAIT_OBJECT_0 + 2, WaitForMultipleObjects(3, handles, FALSE, 0));
    EXPECT_EQ(WAIT_TIMEOUT, WaitForMultipleObjects(3, handles, FALSE, 5));
    for (const HANDLE handle : handles) CloseHandle(handle);
}

TEST(Wait, RefusesWhatItCannotWaitFor) {
    const HANDLE event = AutoEvent(true);
    const std::vector<HANDLE> tooMany(MAXIMUM_WAIT_OBJECTS + 1, event);
    EXPECT_EQ(WAIT_FAILED, WaitForMultipleObjects(1, &event, TRUE, 0));
    EXPECT_EQ(WAIT_FAILED, WaitForMultipleObjects(MAXIMUM_WAIT_OBJECTS + 1, tooMany.data(), FALSE, 0));
    EXPECT_EQ(WAIT_OBJECT_0, WaitForSingleObject(event, 0)) << "no refused wait takes the signal";

    CloseHandle(event);
    // Clears the error, so that the code read below must come from the wait on the closed handle.
    SetLastError(0);
    EXPECT_EQ(WAIT_FAILED, WaitForSingleObject(event, 0));
    EXPECT_EQ(ERROR_INVALID_HANDLE, GetLastError());
    EXPECT_FALSE(SetEvent(event));
    EXPECT_FALSE(CloseHandle(event));
}

TEST(Wait, ClosingAHandleLeavesItsWaitersAlone) {
    const HANDLE event = AutoEvent();
    const HANDLE waits = AutoEvent();
    std::thread waiter([=] {
        SetEvent(waits);
        EXPECT_EQ(WAIT_TIMEOUT, WaitForSingleObject(event, 50));
    });
    WaitForSingleObject(waits, INFINITE);
    // The waiter announces itself before it waits, so this gives it time to get there. The close
    // then falls inside its 50 ms, and the wait must run out rather than fail.
    Sleep(10);
    CloseHandle(event);
    waiter.join();
    CloseHandle(waits);
}

TEST(Mutex, BelongsToAThreadUntilItsLastRelease) {
    // Created as owned, which counts as one hold. The wait below makes it two, so two releases are
    // needed before another thread can have it.
    const HANDLE mutex = CreateMutexW(nullptr, TRUE, nullptr);
    EXPECT_EQ(WAIT_OBJECT_0, WaitForSingleObject(mutex, 0));
    // Runs on a fresh thread that never owns the mutex at first, and joins it before returning.
    // When the wait succeeds the thread releases again, so that the mutex is free and not
    // abandoned.
    const auto elsewhere = [mutex](DWORD expected) {
        std::thread([=] {
            EXPECT_FALSE(ReleaseMutex(mutex));
            EXPECT_EQ(ERROR_NOT_OWNER, GetLastError());
            EXPECT_EQ(expected, WaitForSingleObject(mutex, 0));
            if (expected != WAIT_TIMEOUT) ReleaseMutex(mutex);
        }).join();
    };
    elsewhere(WAIT_TIMEOUT);
    EXPECT_TRUE(ReleaseMutex(mutex));
    elsewhere(WAIT_TIMEOUT);
    EXPECT_TRUE(ReleaseMutex(mutex));
    elsewhere(WAIT_OBJECT_0);
    EXPECT_FALSE(ReleaseMutex(mutex));
    CloseHandle(mutex);
}

TEST(Mutex, IsAbandonedByAnOwnerThatEnds) {
    const HANDLE handles[] = {AutoEvent(), CreateMutexW(nullptr, FALSE, nullptr)};
    const HANDLE owned = AutoEvent();
    std::thread owner([&] {
        WaitForSingleObject(handles[1], INFINITE);
        // A second hold, to show that ending gives up every level at once: the one release after
        // the join is enough.
        WaitForSingleObject(handles[1], INFINITE);
        SetEvent(owned);
        Sleep(20);  // the other thread waits by now, or finds the mutex abandoned
    });
    WaitForSingleObject(owned, INFINITE);
    EXPECT_EQ(WAIT_ABANDONED_0 + 1, WaitForMultipleObjects(2, handles, FALSE, INFINITE));
    owner.join();
    EXPECT_TRUE(ReleaseMutex(handles[1]));
    EXPECT_EQ(WAIT_OBJECT_0, WaitForSingleObject(handles[1], 0)) << "it is told once";
    ReleaseMutex(handles[1]);
    for (const HANDLE handle : {handles[0], handles[1], owned}) CloseHandle(handle);
}

// Threads hand one signal round and count under one mutex; a lost signal stops the test, a doubled one or a
// broken mutex gives a wrong sum or a race.
TEST(Wait, NoSignalIsLostOrDoubledBetweenThreads) {
    constexpr int rounds = 2000;
    const HANDLE token = AutoEvent(true);
    const HANDLE mutex = CreateMutexW(nullptr, FALSE, nullptr);
    const HANDLE never = AutoEvent();
    int underToken = 0;
    int underMutex = 0;
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i) {
        threads.emplace_back([&] {
            // The event that is never set comes first, so a successful wait must return the index
            // of the second handle.
            const HANDLE handles[] = {never, token};
            for (int round = 0; round < rounds; ++round) {
                // A short time-out meets signals that arrive just then.
                while (WaitForMultipleObjects(2, handles, FALSE, round % 2) == WAIT_TIMEOUT) {
                }
                // No mutex guards this counter; holding the token is the only protection.
                ++underToken;
                SetEvent(token);
                WaitForSingleObject(mutex, INFINITE);
                ++underMutex;
                ReleaseMutex(mutex);
            }
        });
    }
    for (std::thread& thread : threads) thread.join();
    EXPECT_EQ(4 * rounds, underToken);
    EXPECT_EQ(4 * rounds, underMutex);
    for (const HANDLE handle : {token, mutex, never}) CloseHandle(handle);
}

}  // namespace
