/*
 * Checks one thread's queue from the owner's side and from other threads: the order and filtering
 * of messages, submitted calls, the end of the thread and the waits that watch the queue. Work
 * that needs a queue runs on a short-lived thread, so nothing queued in one test reaches the next.
 * Two tests repeat their case fifty times, since each run may meet a different timing between
 * threads.
 */
#include "platform/system/ThreadQueue.h"

#include <algorithm>
#include <atomic>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <string>
#include <thread>
#include <unistd.h>
#include <vector>

#include "platform/system/Clock.h"
#include "platform/system/Thread.h"
#include "platform/system/Wait.h"

namespace {

using testing::ElementsAre;

const MessageFilter everything;

HWND Window(std::uintptr_t number) {
    return reinterpret_cast<HWND>(number);
}

MSG Message(UINT number, HWND window = nullptr) {
    return {.hwnd = window, .message = number};
}

// The numbers of all messages that the current thread's queue has for the filter.
std::vector<UINT> TakeAll(const MessageFilter& filter = everything) {
    // Only a false from Take ends the loop, so it goes on past WM_QUIT and lists what the sources
    // give after it. What the filter holds back stays queued.
    std::vector<UINT> numbers;
    MSG message;
    while (ThreadQueue::Current().Take(message, filter, true)) numbers.push_back(message.message);
    return numbers;
}

HANDLE AutoEvent() {
    return CreateEventW(nullptr, FALSE, FALSE, nullptr);
}

// A source that has one message, from a time on.
class OneMessage : public MessageSource {
public:
    explicit OneMessage(UINT number, DWORD delay = 0) : number_(number), due_(GetTickCount() + delay) {}

    bool Next(MSG& message, const MessageFilter& filter, bool remove) override {
        if (!HasAny() || !filter.Matches(Message(number_))) return false;
        message = Message(number_);
        // Reached only while the message is pending, so a look without removal leaves it to be
        // given again.
        taken_ = remove;
        return true;
    }
    bool HasAny() override { return !taken_ && Due() == 0; }
    DWORD Due() override {
        if (taken_) return INFINITE;
        // The signed difference survives a wrap of the tick count: due at 5 with the clock at
        // 0xFFFFFFFB gives 10 ms. Once the time is past, the difference is negative and is raised
        // to 0, which HasAny reads as ready.
        return static_cast<DWORD>(std::max(static_cast<LONG>(due_ - GetTickCount()), 0));
    }

private:
    const UINT number_;
    const DWORD due_;
    bool taken_ = false;
};

// Each test has a thread, and so a queue, of its own.
void OnNewThread(const std::function<void()>& work) {
    std::thread(work).join();
}

TEST(ThreadQueue, GivesPostedMessagesThenQuitThenSources) {
    OnNewThread([] {
        ThreadQueue& queue = ThreadQueue::Current();
        OneMessage input(0x200);
        OneMessage paint(0x0F);
        queue.AddSource(input);
        queue.AddSource(paint);
        // Sources, quit and posts are queued in the reverse of the expected order, so the result
        // must come from the kind of message and not from its time.
        queue.PostQuit(5);
        queue.Post(Message(0x401));
        queue.Post(Message(0x402));

        MSG message;
        ASSERT_TRUE(queue.Take(message, everything, false));
        EXPECT_EQ(0x401U, message.message) << "looking leaves it there";
        EXPECT_THAT(TakeAll(), ElementsAre(0x401, 0x402, WM_QUIT, 0x200, 0x0F));
        EXPECT_FALSE(queue.HasWork());
    });
}

TEST(ThreadQueue, FiltersByWindowAndRangeButNeverHoldsBackQuit) {
    OnNewThread([] {
        ThreadQueue& queue = ThreadQueue::Current();
        queue.Post(Message(0x401, Window(1)));
        queue.Post(Message(0x402, Window(2)));
        queue.Post(Message(0x403, Window(3)));
        queue.Post(Message(0x404));
        queue.Post(Message(0x500, Window(1)));

        // Window 3 counts as inside window 1. So 0x401 and 0x403 pass, while 0x402 belongs to
        // another window, 0x404 to none, and 0x500 lies above the range.
        MessageFilter filter{Window(1), 0x400, 0x4FF};
        filter.includes = [](HWND wanted, HWND window) { return wanted == Window(1) && window == Window(3); };
        EXPECT_THAT(TakeAll(filter), ElementsAre(0x401, 0x403));
        queue.PostQuit(0);
        EXPECT_THAT(TakeAll(filter), ElementsAre(WM_QUIT));
        queue.DropMessagesOf(Window(2));
        EXPECT_THAT(TakeAll(), ElementsAre(0x404, 0x500));
    });
}

TEST(ThreadQueue, RemovalHookSeesAndChangesWhatIsRemoved) {
    OnNewThread([] {
        ThreadQueue& queue = ThreadQueue::Current();
        // LastTime and LastPoint must be up to date before the hook runs. It turns 0x401 into 0
        // and takes itself off from inside its own call, so 0x402 comes out unchanged.
        queue.SetRemovalHook([&](MSG& message) {
            EXPECT_EQ(77U, queue.LastTime());
            EXPECT_EQ(3, queue.LastPoint().y);
            message.message = 0;
            queue.SetRemovalHook(nullptr);
        });
        queue.Post({.message = 0x401, .time = 77, .pt = {2, 3}});
        queue.Post(Message(0x402));
        MSG message;
        queue.Take(message, everything, false);
        EXPECT_EQ(0x401U, message.message);
        EXPECT_THAT(TakeAll(), ElementsAre(0, 0x402));
    });
}

TEST(ThreadQueue, AMessageToAThreadThatHasJustStartedArrives) {
    const auto run = [](void*) -> unsigned {
        unsigned taken = 0;
        for (MSG message; message.message != WM_QUIT; ++taken) {
            ThreadQueue::Current().WaitForWork(INFINITE);
            ThreadQueue::Current().Take(message, everything, true);
        }
        return taken;
    };
    for (int i = 0; i < 50; ++i) {
        unsigned id = 0;
        const auto thread = reinterpret_cast<HANDLE>(_beginthreadex(nullptr, 0, run, nullptr, 0, &id));
        // Looked up right after the start, perhaps before the thread has run at all. It cannot
        // have ended yet, since only the WM_QUIT posted below lets it leave its loop.
        const auto queue = ThreadQueue::Of(id);
        ASSERT_TRUE(queue);
        EXPECT_TRUE(queue->Post(Message(0x401)));
        EXPECT_TRUE(queue->Post(Message(WM_QUIT)));
        WaitForSingleObject(thread, INFINITE);
        DWORD taken = 0;
        GetExitCodeThread(thread, &taken);
        EXPECT_EQ(2U, taken);
        // The lookup no longer finds the thread, but the pointer held here keeps the queue object
        // alive, so a late Post can be refused.
        EXPECT_FALSE(ThreadQueue::Of(id));
        EXPECT_FALSE(queue->Post(Message(0x401))) << "the thread has ended";
        CloseHandle(thread);
    }
}

TEST(ThreadQueue, MessageWaitReturnsForWhatIsQueuedButForHandlesFirst) {
    OnNewThread([] {
        ThreadQueue& queue = ThreadQueue::Current();
        const HANDLE event = AutoEvent();
        const auto wait = [&](DWORD time) {
            return MsgWaitForMultipleObjects(1, &event, FALSE, time, QS_ALLINPUT);
        };
        EXPECT_EQ(WAIT_TIMEOUT, wait(0));
        queue.Post(Message(0x401));
        EXPECT_EQ(WAIT_OBJECT_0 + 1, wait(INFINITE));
        EXPECT_EQ(WAIT_OBJECT_0 + 1, wait(INFINITE)) << "also when it has been seen before";
        // Event and message are both ready now, and the lower index wins. This wait also uses up
        // the signal, which is why wait(5) can time out after TakeAll.
        SetEvent(event);
        EXPECT_EQ(WAIT_OBJECT_0, wait(INFINITE));
        TakeAll();
        EXPECT_EQ(WAIT_TIMEOUT, wait(5));

        std::thread poster([&] {
            Sleep(10);
            queue.Post(Message(0x401));
        });
        EXPECT_EQ(WAIT_OBJECT_0 + 1, wait(INFINITE));
        poster.join();
        TakeAll();

        OneMessage timer(0x113, 20);
        // Nobody wakes the thread for this message: the endless wait has to learn from Due when to
        // look again.
        queue.AddSource(timer);
        EXPECT_EQ(WAIT_TIMEOUT, wait(1));
        EXPECT_EQ(WAIT_OBJECT_0 + 1, wait(INFINITE)) << "when the source is due";
        CloseHandle(event);
    });
}

// The first call waits inside the owner's wait, and that inner wait serves the second call, which
// gives 1, 2, 3. The order is the same whether the second call is queued before or during the
// inner wait.
TEST(ThreadQueue, ServingWaitRunsCallsNestedAndLeavesMessages) {
    const HANDLE outer = AutoEvent();
    const HANDLE inner = AutoEvent();
    std::atomic<ThreadQueue*> queue = nullptr;
    std::thread owner([&] {
        queue = &ThreadQueue::Current();
        EXPECT_EQ(WAIT_OBJECT_0, WaitServing(1, &outer, INFINITE));
        EXPECT_THAT(TakeAll(), ElementsAre(0x401));
    });
    while (!queue) Sleep(1);
    std::vector<int> order;
    queue.load()->Post(Message(0x401));
    queue.load()->Submit(
        [&] {
            order.push_back(1);
            // A served call may wait for the very event that the wait below it is waiting for.
            const HANDLE handles[] = {inner, outer};
            EXPECT_EQ(WAIT_OBJECT_0 + 1, WaitServing(2, handles, INFINITE));
            order.push_back(3);
            // The inner wait has used up the second call's signal, so the wait below needs one of
            // its own.
            SetEvent(outer);
        },
        nullptr);
    queue.load()->Submit(
        [&] {
            order.push_back(2);
            SetEvent(outer);
        },
        nullptr);
    owner.join();
    EXPECT_THAT(order, ElementsAre(1, 2, 3));
    CloseHandle(outer);
    CloseHandle(inner);
}

TEST(ThreadQueue, PlainWaitServesNobody) {
    OnNewThread([] {
        const HANDLE event = AutoEvent();
        bool served = false;
        ThreadQueue::Current().Submit([&] { served = true; }, nullptr);
        EXPECT_EQ(WAIT_TIMEOUT, WaitForSingleObject(event, 30));
        EXPECT_FALSE(served);
        // Even with no time to wait, a serving wait runs what is already queued before it reports
        // the time-out.
        EXPECT_EQ(WAIT_TIMEOUT, WaitServing(1, &event, 0));
        EXPECT_TRUE(served);
        CloseHandle(event);
    });
}

TEST(ThreadQueue, CallsThatAThreadLeavesBehindAreAbandoned) {
    std::shared_ptr<ThreadQueue> queue;
    bool run = false;
    std::thread::id abandonedOn;
    std::thread owner([&] {
        queue = ThreadQueue::Of(GetCurrentThreadId());
        queue->Submit([&] { run = true; }, [&] { abandonedOn = std::this_thread::get_id(); });
    });
    // Read before join, after which the thread object no longer has an id.
    const auto ownerId = owner.get_id();
    owner.join();
    EXPECT_FALSE(run);
    EXPECT_EQ(ownerId, abandonedOn);
    EXPECT_FALSE(queue->Submit([] {}, [] { ADD_FAILURE() << "a refused call is not abandoned"; }));
}

// A call is either run or abandoned or refused, whenever its receiver ends.
TEST(ThreadQueue, NoCallIsLostWhenItsReceiverEnds) {
    // Each round has 3 callers with 20 calls each, so 60 answers are due. A lost call would leave
    // fewer, and one both run and abandoned would give more.
    for (int round = 0; round < 50; ++round) {
        std::atomic<int> answered = 0;
        const HANDLE stop = AutoEvent();
        std::atomic<DWORD> id = 0;
        std::thread owner([&] {
            id = GetCurrentThreadId();
            WaitServing(1, &stop, INFINITE);
        });
        while (!id) Sleep(0);
        std::vector<std::thread> callers;
        for (int i = 0; i < 3; ++i) {
            callers.emplace_back([&] {
                for (int call = 0; call < 20; ++call) {
                    const auto queue = ThreadQueue::Of(id);
                    // Without a queue, or after a false from Submit, neither function will run, so
                    // the caller counts the answer itself.
                    if (!queue || !queue->Submit([&] { ++answered; }, [&] { ++answered; })) ++answered;
                }
            });
        }
        SetEvent(stop);
        for (std::thread& caller : callers) caller.join();
        owner.join();
        EXPECT_EQ(60, answered);
        CloseHandle(stop);
    }
}

TEST(ThreadQueue, EverySleepServesTheWatchedDescriptor) {
    OnNewThread([] {
        int ends[2];
        ASSERT_EQ(0, pipe(ends));
        ThreadQueue& queue = ThreadQueue::Current();
        const HANDLE event = AutoEvent();
        std::string received;
        queue.WatchDescriptor(ends[0], [&] {
            char byte = 0;
            ASSERT_EQ(1, read(ends[0], &byte, 1));
            received += byte;
            if (byte == 'p') queue.Post(Message(0x401));
        });
        const auto feed = [&](char byte) { ASSERT_EQ(1, write(ends[1], &byte, 1)); };

        feed('a');
        EXPECT_EQ(WAIT_TIMEOUT, WaitForSingleObject(event, 30));
        feed('b');
        EXPECT_EQ(WAIT_TIMEOUT, WaitServing(1, &event, 30));
        feed('c');
        EXPECT_FALSE(queue.WaitForWork(30));
        feed('d');
        Sleep(30);
        EXPECT_EQ("abcd", received);
        feed('p');
        EXPECT_TRUE(queue.WaitForWork(INFINITE)) << "what it brings counts as work";

        std::thread setter([&] {
            Sleep(5);
            SetEvent(event);
        });
        // The posted 0x401 is still queued, but a plain wait ignores it and lasts until the event
        // is set.
        EXPECT_EQ(WAIT_OBJECT_0, WaitForSingleObject(event, INFINITE));
        setter.join();

        // From here on 'e' stays unread in the pipe. The watch ends before the descriptor is
        // closed, so no later sleep looks at a closed one.
        queue.WatchDescriptor(-1, nullptr);
        feed('e');
        EXPECT_EQ(WAIT_TIMEOUT, WaitForSingleObject(event, 30));
        EXPECT_EQ("abcdp", received);
        CloseHandle(event);
        close(ends[0]);
        close(ends[1]);
    });
}

}  // namespace
