/*
 * Makes a thread's window state on first use, connects its queues and hooks to the thread's
 * message queue, and takes them off again when the thread ends.
 */
#include "platform/window/WindowThread.h"

#include "platform/system/Thread.h"
#include "platform/window/WindowRecord.h"

WindowThread& WindowThread::Current() {
    thread_local WindowThread* current = nullptr;  // a plain pointer: other thread-local objects may ask late
    if (!current) {
        current = std::make_unique<WindowThread>().release();
        AtThreadEnd([] { std::unique_ptr<WindowThread>(std::exchange(current, nullptr)); });
    }
    return *current;
}

WindowThread::WindowThread() {
    ThreadQueue& queue = ThreadQueue::Current();
    queue.AddSource(input);
    queue.AddSource(painting);
    queue.AddSource(timers);
    queue.SetRemovalHook([this](MSG& message) { hooks.Run(message); });
}

WindowThread::~WindowThread() {
    ThreadQueue& queue = ThreadQueue::Current();
    queue.SetRemovalHook(nullptr);
    queue.RemoveSource(timers);
    queue.RemoveSource(painting);
    queue.RemoveSource(input);
    // Declared before `windows` and therefore destroyed after it: the mutex is free by the time
    // the last references held here let the records go.
    std::vector<std::shared_ptr<WindowRecord>> left;  // let go without the lock
    LockedWindows windows;
    for (const HWND window : windows.OfThread(GetCurrentThreadId())) left.push_back(windows.Remove(window));
}
