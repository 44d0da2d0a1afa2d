/*
 * Drives the pumping waits through a TestWindow whose callback records or counts what is
 * dispatched to it. The tests post messages and then pump on the same thread, so the callback runs
 * inside the call under test and may signal an event or start a nested wait there.
 */
#include "dtm/runtime/PumpingWait.h"

#include <gtest/gtest.h>
#include <thread>
#include <vector>

#include "dtm/runtime/Handles.h"
#include "dtm/runtime/TestWindow.h"

TEST(PumpMessages, DropsTheUsersInputAndDispatchesTheRest) {
    std::vector<UINT> received;
    TestWindow window([&](UINT message, WPARAM) { received.push_back(message); });
    // The values stand at the edges of two dropped ranges: 0x100 and 0x108 go while 0x109 stays,
    // 0x200 and 0x20D go while 0x1FF and 0x20E stay.
    for (const UINT message : {0x100, 0x108, 0x109, 0x113, 0x1FF, 0x200, 0x20D, 0x20E, 0x8001}) {
        window.PostMessage(message);
    }
    PumpMessages();
    EXPECT_EQ(received, (std::vector<UINT>{0x109, 0x113, 0x1FF, 0x20E, 0x8001}));
}

TEST(PumpMessages, KeepsTheEndOfTheProgramForTheMessageLoop) {
    const EventHandle never(EventHandle::AutoReset);
    std::vector<WPARAM> received;
    TestWindow window([&](UINT, WPARAM number) {
        // Recorded before the nested wait below, because message 2 is still queued then and may be
        // dispatched from inside that wait.
        received.push_back(number);
        if (number == 1) {
            PostQuitMessage(7);
            EXPECT_FALSE(WaitForSingleObjectPumping(never.Get(), 20));  // sees the WM_QUIT
        }
    });
    for (const WPARAM number : {1, 2}) window.PostMessage(WM_APP, number);
    PumpMessages();
    EXPECT_EQ(received, (std::vector<WPARAM>{1, 2}));

    MSG message;
    ASSERT_TRUE(PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE));
    EXPECT_EQ(message.message, WM_QUIT);
    EXPECT_EQ(message.wParam, 7u);
    // A second WM_QUIT here would mean that the nested wait and the outer call had both put it
    // back.
    EXPECT_FALSE(PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE));
}

TEST(PumpingWait, TellsWhatEndedIt) {
    const EventHandle event(EventHandle::AutoReset);
    const EventHandle never(EventHandle::AutoReset);
    const HANDLE handles[] = {never.Get(), event.Get()};
    int messages = 0;
    TestWindow window([&](UINT message, WPARAM) {
        ++messages;
        if (message == WM_APP + 1) event.Set();
    });

    window.PostMessage(WM_APP);
    // A timeout of 0 still dispatches what is pending, so the count becomes 1 although nothing is
    // signalled.
    EXPECT_EQ(WaitForMultipleObjectsPumping(2, handles, 0), WAIT_TIMEOUT);
    EXPECT_EQ(messages, 1);
    window.PostMessage(WM_APP + 1);
    EXPECT_EQ(WaitForMultipleObjectsPumping(2, handles, 0), WAIT_OBJECT_0 + 1) << "set by the last message";

    window.PostMessage(WM_APP);
    EXPECT_EQ(WaitForMultipleObjectsPumping(0, nullptr, 20), WAIT_TIMEOUT);
    EXPECT_EQ(messages, 3);

    // The wait above used up the signal of the auto-reset event, so the next one ends only through
    // this message.
    std::thread([&] { window.PostMessage(WM_APP + 1); }).detach();
    EXPECT_TRUE(WaitForSingleObjectPumping(event.Get(), INFINITE));

    const MutexHandle mutex;
    // The thread ends while it owns the mutex, and join makes sure of that before the wait begins.
    std::thread([&] { mutex.Wait(INFINITE); }).join();
    EXPECT_FALSE(WaitForSingleObjectPumping(mutex.Get(), 0)) << "abandoned";
}
