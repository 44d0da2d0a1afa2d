#include "dtm/runtime/WorkerQueue.h"

#include <atomic>
#include <gtest/gtest.h>
#include <thread>
#include <vector>

#include "dtm/runtime/TestWindow.h"
#include "platform/system/Clock.h"

namespace {

using Queue = Threading::CWorkerQueue<int>;

// A queue whose handler notes the items and, at the item 0, waits until it may go on.
class WorkerQueueTest : public testing::Test {
protected:
    ~WorkerQueueTest() {
        goOn_.Set();
        queue_.Stop(false);
    }

    void Start() {
        queue_.Start([this](int& item) {
            if (item == 0) {
                busy_.Set();
                WaitForSingleObject(goOn_.Get(), INFINITE);
            }
            handled_.push_back(item);
        });
    }
    void StartBusy() {
        Start();
        Push(0);
        WaitForSingleObject(busy_.Get(), INFINITE);
    }
    void Push(int item) { EXPECT_TRUE(queue_.PushBack(std::make_unique<int>(item))); }

    const EventHandle busy_{EventHandle::AutoReset};
    const EventHandle goOn_{EventHandle::AutoReset};
    std::vector<int> handled_;  // read when the queue has stopped
    Queue queue_;
};

}  // namespace

TEST_F(WorkerQueueTest, TakesItemsOnlyWhileItRuns) {
    auto item = std::make_unique<int>(1);
    EXPECT_FALSE(queue_.PushBack(std::move(item)));
    EXPECT_TRUE(item) << "refused, so it stays here";
    queue_.Stop(true);

    Start();
    EXPECT_TRUE(queue_.IsStarted());
    queue_.Start([](int&) { FAIL() << "the first handler stays"; });
    Push(1);
    queue_.Stop(false);
    EXPECT_FALSE(queue_.IsStarted());
    EXPECT_FALSE(queue_.PushFront(std::move(item), {}));

    queue_.Pause(true);  // of a stopped queue does nothing
    Start();
    Push(2);
    queue_.Stop(false);
    EXPECT_EQ(handled_, (std::vector<int>{1, 2}));
}

TEST_F(WorkerQueueTest, HandlesEverythingInOrderWhenStoppedAlthoughItCallsTheStoppingThread) {
    std::vector<WPARAM> received;
    TestWindow window([&](UINT, WPARAM item) {
        received.push_back(item);
        queue_.Stop(true);  // from inside the wait of the outer one
    });
    queue_.Start([&](int& item) { window.SendMessage(WM_APP, item); });
    for (const int item : {1, 2, 3, 4}) Push(item);
    queue_.Stop(true);
    EXPECT_EQ(received, (std::vector<WPARAM>{1, 2, 3, 4}));
}

TEST_F(WorkerQueueTest, StopsOnceForEveryoneWhoAsks) {
    for (int round = 0; round < 20; ++round) {
        StartBusy();
        std::vector<std::thread> others;
        for (const bool pumping : {false, true, false}) {
            others.emplace_back([this, pumping] {
                queue_.Stop(pumping);
                EXPECT_FALSE(queue_.IsStarted());
            });
        }
        goOn_.Set();
        queue_.Stop(false);
        EXPECT_FALSE(queue_.IsStarted());
        for (std::thread& other : others) other.join();
    }
    EXPECT_EQ(handled_.size(), 20u);
}

TEST_F(WorkerQueueTest, AStopDoesNotWaitForTheRunThatAnotherThreadStartsNext) {
    for (int round = 0; round < 50; ++round) {
        Start();
        std::atomic<int> stopping = 4;
        const EventHandle stopped(EventHandle::ManualReset);
        std::vector<std::thread> others;
        for (int i = 0; i < 4; ++i) {
            others.emplace_back([&] {
                queue_.Stop(false);
                if (--stopping == 0) stopped.Set();
            });
        }
        queue_.Stop(false);
        Start();
        const bool ended = WaitForSingleObject(stopped.Get(), 2000) == WAIT_OBJECT_0;
        queue_.Stop(false);
        for (std::thread& other : others) other.join();
        ASSERT_TRUE(ended) << "round " << round;
    }
}

TEST_F(WorkerQueueTest, DoesNotPauseWhileItStops) {
    StartBusy();
    std::thread stopping([this] { queue_.Stop(false); });
    while (queue_.PushBack(std::make_unique<int>(1))) Sleep(1);
    queue_.Pause(false);
    goOn_.Set();
    stopping.join();
    EXPECT_FALSE(queue_.IsStarted());
}

TEST_F(WorkerQueueTest, PausesBetweenItems) {
    StartBusy();
    for (const int item : {1, 2, 3, 4}) Push(item);
    EXPECT_TRUE(queue_.PushFront(std::make_unique<int>(5), [](int item) { return item == 1; }));
    const DWORD start = GetTickCount();
    queue_.Pause(true);
    EXPECT_GE(GetTickCount() - start, 90u) << "the handler is busy";

    goOn_.Set();
    queue_.Pause(true);
    EXPECT_EQ(handled_, std::vector<int>{0});
    const auto isEven = [](const int& item) { return item % 2 == 0; };
    EXPECT_TRUE(queue_.Contains(isEven));
    EXPECT_EQ(queue_.RemoveIf(isEven), 2u);
    EXPECT_FALSE(queue_.Contains(isEven));
    queue_.Resume();
    queue_.Stop(false);
    EXPECT_EQ(handled_, (std::vector<int>{0, 1, 5, 3}));
}

TEST_F(WorkerQueueTest, PausesAgainAtOnce) {
    Start();
    const DWORD start = GetTickCount();
    for (int i = 0; i < 20; ++i) {
        queue_.Pause(true);
        queue_.Resume();
    }
    EXPECT_LT(GetTickCount() - start, 1000u) << "each has waited for its end";
    queue_.Stop(false);
}

TEST_F(WorkerQueueTest, GoesOnAfterAPauseWhenAnItemComesIntoTheEmptyQueue) {
    Start();
    queue_.Pause(true);
    Push(0);
    EXPECT_EQ(WaitForSingleObject(busy_.Get(), 5000), WAIT_OBJECT_0);
}
