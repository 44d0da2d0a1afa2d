#include "dtm/communication/PendingRequestQueue.h"

#include <chrono>
#include <gtest/gtest.h>
#include <stdexcept>
#include <thread>

#include "platform/system/Thread.h"
#include "platform/system/ThreadQueue.h"

namespace {

PendingRequest Answer(const wchar_t* invokeId) {
    return {.kind = PendingKind::Transaction, .invokeId = invokeId, .response = invokeId};
}

class PendingRequestQueue : public testing::Test {
protected:
    // The answer that came, or the number of another result.
    std::wstring Wait(const wchar_t* invokeId, DWORD milliseconds = 5000) {
        PendingRequest record{.invokeId = invokeId};
        const WaitResult result = queue.Wait(record, milliseconds);
        return result == WaitResult::Answered ? record.response.str()
                                              : std::to_wstring(static_cast<int>(result));
    }

    CPendingRequestQueue queue;
};

TEST_F(PendingRequestQueue, BringsEachAnswerToWhoeverAskedForIt) {
    EXPECT_TRUE(queue.Signal(Answer(L"early")));
    std::thread parent([&] {
        Sleep(5);
        queue.Signal(Answer(L"other"));
        queue.Signal(Answer(L"mine"));
    });
    EXPECT_EQ(Wait(L"mine"), L"mine");
    parent.join();
    EXPECT_EQ(Wait(L"other"), L"other");
    EXPECT_EQ(Wait(L"early"), L"early");
    EXPECT_EQ(Wait(L"early", 1), L"0");

    queue.Signal(Answer(L"unwanted"));
    queue.DiscardQueuedResponse(L"unwanted");
    EXPECT_EQ(Wait(L"unwanted", 1), L"0");

    PendingRequest transaction{.kind = PendingKind::Transaction};
    PendingRequest connect{.kind = PendingKind::Connect};
    PendingRequest any;
    queue.Signal(Answer(L"a"));
    EXPECT_FALSE(queue.TakeQueuedResponse(connect));
    EXPECT_TRUE(queue.TakeQueuedResponse(transaction));
    queue.Signal(Answer(L"b"));
    EXPECT_TRUE(queue.TakeQueuedResponse(any));
}

TEST_F(PendingRequestQueue, ServesOneThreadUntilItStops) {
    for (const bool pumping : {false, true}) {
        queue.SetMessagePumping(pumping);
        std::wstring result;
        std::thread waiting([&] {
            do result = Wait(L"a", INFINITE);
            while (result == L"2");
        });
        while (Wait(L"b", 1) != L"2") Sleep(1);
        queue.SetActive(false);
        waiting.join();
        EXPECT_EQ(result, L"1");
        EXPECT_EQ(Wait(L"a", INFINITE), L"1");
        EXPECT_FALSE(queue.Signal(Answer(L"a")));
        queue.SetActive(true);
        EXPECT_EQ(Wait(L"a", 1), L"0");
    }
}

// The answer is either in the record or still in the queue.
TEST_F(PendingRequestQueue, LosesNoAnswerThatComesWhenTheTimeIsOver) {
    using Clock = std::chrono::steady_clock;
    std::chrono::microseconds delay(1000);
    for (int i = 0; i < 150; ++i) {
        const Clock::time_point end = Clock::now() + delay;
        std::thread parent([&] {
            while (Clock::now() < end) {
            }
            queue.Signal(Answer(L"a"));
        });
        const bool isAnswered = Wait(L"a", 1) == L"a";
        parent.join();
        EXPECT_EQ(Wait(L"a", 0), isAnswered ? L"0" : L"a");
        delay += std::chrono::microseconds(isAnswered ? 2 : -2);  // towards the end of the wait
    }
}

// The record is gone then, and an answer that comes later must not be written into it.
TEST_F(PendingRequestQueue, ForgetsAWaitThatAnExceptionHasEnded) {
    queue.SetMessagePumping(true);
    ThreadQueue::Current().Submit([] { throw std::runtime_error("of a message"); }, nullptr);
    EXPECT_THROW(Wait(L"a"), std::runtime_error);
    EXPECT_EQ(Wait(L"b", 1), L"0");  // nobody else is waiting
    EXPECT_TRUE(queue.Signal(Answer(L"a")));
    EXPECT_EQ(Wait(L"a", 1), L"a");
}

}  // namespace
