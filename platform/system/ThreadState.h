#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "platform/system/ThreadQueue.h"
#include "platform/system/Waitable.h"
#include "platform/system/Waiter.h"

// What the layer keeps for each thread that uses it. Only that thread touches it.
struct ThreadState {
    explicit ThreadState(std::shared_ptr<ThreadQueue> queue)
        : waiter(queue->ThreadId()), queue(std::move(queue)) {}

    Waiter waiter;
    std::shared_ptr<ThreadQueue> queue;
    std::vector<std::shared_ptr<Mutex>> ownedMutexes;
    std::vector<std::function<void()>> atEnd;

    // Made on first use; ended with the thread.
    static ThreadState& Current();
    // For a new thread whose queue exists already.
    static ThreadState& Begin(std::shared_ptr<ThreadQueue> queue);
    // Runs what is registered for the thread's end, closes the queue and abandons the mutexes.
    static void End();
};
