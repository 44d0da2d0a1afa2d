#include "platform/system/ThreadState.h"

#include <cxxabi.h>
#include <utility>

#include "platform/system/Thread.h"

extern "C" __attribute__((visibility("hidden"))) void* __dso_handle;

namespace {

// Plain pointers and numbers, since other thread-local objects may still need them in their destructors.
thread_local ThreadState* current = nullptr;
thread_local DWORD currentId = 0;

void RunLastWork(ThreadState& state) {
    const auto work = std::move(state.atEnd.back());
    state.atEnd.pop_back();
    work();
}

// Calls `function` in the thread's end, in order with the destructors of its thread-local objects.
void AtDestruction(void (*function)(void*)) {
    abi::__cxa_thread_atexit(function, nullptr, &__dso_handle);
}

}  // namespace

ThreadState& ThreadState::Current() {
    if (current) return *current;
    const bool ended = currentId != 0;  // a late destructor: the queue of this thread stays closed
    return Begin(ended ? std::make_shared<ThreadQueue>(currentId) : ThreadQueue::Open());
}

ThreadState& ThreadState::Begin(std::shared_ptr<ThreadQueue> queue) {
    currentId = queue->ThreadId();
    current = std::make_unique<ThreadState>(std::move(queue)).release();
    AtDestruction([](void*) { End(); });
    return *current;
}

void ThreadState::End() {
    if (!current) return;
    while (!current->atEnd.empty()) RunLastWork(*current);
    current->queue->Close();
    for (const auto& mutex : std::exchange(current->ownedMutexes, {})) mutex->Abandon();
    std::unique_ptr<ThreadState>(std::exchange(current, nullptr));
}

void AtThreadEnd(std::function<void()> work) {
    ThreadState::Current().atEnd.push_back(std::move(work));
    AtDestruction([](void*) {
        if (current && !current->atEnd.empty()) RunLastWork(*current);
    });
}

DWORD GetCurrentThreadId() {
    return currentId ? currentId : ThreadState::Current().queue->ThreadId();
}
