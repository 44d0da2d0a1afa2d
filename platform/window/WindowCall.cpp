/*
 * Delivers a message to a window's procedures behind a border that stops exceptions, and carries
 * work to the thread that owns a window. Work for a window of the calling thread runs at once;
 * other work goes through the owner's queue while the caller waits.
 */
#include "platform/window/WindowCall.h"

#include "platform/system/Thread.h"
#include "platform/system/ThreadQueue.h"
#include "platform/system/Wait.h"
#include "platform/window/ExceptionSink.h"
#include "platform/window/PaintQueue.h"

LRESULT CallWindow(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    const PaintingWindow painting(message == WM_PAINT ? window : nullptr);
    try {
        return CallProcedures(window, message, wParam, lParam);
    } catch (...) {
        ReportException(window, message);
    }
    // After an exception WM_CREATE answers -1, so that creation fails.
    return message == WM_CREATE ? -1 : 0;
}

bool RunOnThreadOf(HWND window, const std::function<void()>& work) {
    const DWORD owner = GetWindowThreadProcessId(window, nullptr);
    if (owner == 0) return false;
    if (owner == GetCurrentThreadId()) {
        work();
        return true;
    }
    const auto queue = ThreadQueue::Of(owner);
    if (!queue) return false;
    // The caller waits until the work has ended or never will, so it may use what the caller has on its
    // stack.
    const std::shared_ptr<void> ended(CreateEventW(nullptr, TRUE, FALSE, nullptr), &CloseHandle);
    bool done = false;
    // Each callback holds a share of the event, so the handle is still open when SetEvent is
    // called on it.
    const bool submitted = queue->Submit(
        [&, ended] {
            work();
            done = true;
            SetEvent(ended.get());
        },
        [ended] { SetEvent(ended.get()); });
    const HANDLE handle = ended.get();
    if (submitted) WaitServing(1, &handle, INFINITE);
    return done;
}
