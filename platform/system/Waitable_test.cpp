/*
 * Drives Event and Waiter directly on one thread, so the order of Await and Set is fixed by the
 * test body. Sleep with a zero deadline then only reads the decision already made. No test calls
 * Forget; the waiters are fixture members and outlive each test's events, whose queues hold plain
 * pointers to them.
 */
#include "platform/system/Waitable.h"

#include <gtest/gtest.h>

#include "platform/system/Wait.h"

// Signals meet waiters here without any thread, so that each case is certain of who waits when.

namespace {

const Deadline now(0);

class WaitableTest : public testing::Test {
protected:
    // A new Waiter counts as decided and would refuse every signal until Begin.
    void SetUp() override {
        first.Begin();
        second.Begin();
    }

    Waiter first{1001};
    Waiter second{1002};
};

TEST_F(WaitableTest, AutoResetEventReleasesOneWaiterForEachSignal) {
    const auto event = std::make_shared<Event>(false, false);
    event->Await(first, 3);
    event->Await(second, 0);
    event->Set();
    // The first waiter is still queued but refuses this second signal, which therefore passes on
    // to the other.
    event->Set();
    EXPECT_EQ(3U, first.Sleep(now));
    EXPECT_EQ(0U, second.Sleep(now));

    first.Begin();
    EXPECT_TRUE(event->Await(first, 0)) << "both signals are used up";
}

TEST_F(WaitableTest, EventKeepsTheSignalThatADecidedWaiterCannotTake) {
    const auto other = std::make_shared<Event>(false, false);
    const auto event = std::make_shared<Event>(false, false);
    other->Await(first, 0);
    event->Await(first, 1);
    other->Set();
    event->Set();
    EXPECT_EQ(0U, first.Sleep(now));
    EXPECT_FALSE(event->Await(second, 0));
    EXPECT_EQ(0U, second.Sleep(now));
}

TEST_F(WaitableTest, EventDoesNotReachAWaiterWhoseTimeIsOver) {
    const auto event = std::make_shared<Event>(false, false);
    event->Await(first, 0);
    // Running out of time is itself a decision, so the later Set finds nobody to take its signal.
    EXPECT_EQ(WAIT_TIMEOUT, first.Sleep(now));
    event->Set();
    EXPECT_FALSE(event->Await(second, 0));
    EXPECT_EQ(0U, second.Sleep(now));
}

TEST_F(WaitableTest, ManualResetEventReleasesAllWhoWaitWhenItIsSet) {
    const auto event = std::make_shared<Event>(true, false);
    event->Await(first, 0);
    event->Await(second, 0);
    event->Set();
    event->Reset();
    EXPECT_EQ(0U, first.Sleep(now));
    EXPECT_EQ(0U, second.Sleep(now));
}

}  // namespace
