#include "platform/window/Message.h"

#include "platform/system/Clock.h"
#include "platform/system/Thread.h"
#include "platform/system/Wait.h"
#include "platform/window/ExceptionSink.h"
#include "platform/window/WindowCall.h"
#include "platform/window/WindowRecord.h"

namespace {

// Keyboard input carries the character of its key above the 32 bits that the platform defines.
wchar_t CharacterOfKey(LPARAM lParam) {
    return static_cast<wchar_t>(lParam >> 32);
}

DWORD ThreadOf(HWND window) {
    const LockedWindows windows;
    const WindowRecord* record = windows.Find(window);
    return record ? record->threadId : 0;
}

// What a message whose window is on another thread brings back.
struct Reply {
    HANDLE arrived = CreateEventW(nullptr, TRUE, FALSE, nullptr);
    LRESULT result = 0;

    Reply() = default;
    Reply(const Reply&) = delete;
    Reply& operator=(const Reply&) = delete;
    ~Reply() { CloseHandle(arrived); }
};

LRESULT SendToThread(DWORD threadId, HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    const auto queue = ThreadQueue::Of(threadId);
    if (!queue) return 0;
    const auto reply = std::make_shared<Reply>();
    const bool submitted = queue->Submit(
        [=] {
            reply->result = CallWindow(window, message, wParam, lParam);
            SetEvent(reply->arrived);
        },
        [reply] { SetEvent(reply->arrived); });
    if (!submitted) return 0;
    WaitServing(1, &reply->arrived, INFINITE);
    return reply->result;
}

MessageFilter FilterFor(HWND window, UINT first, UINT last) {
    return {.window = window, .first = first, .last = last, .includes = [](HWND wanted, HWND window) {
                return IsChild(wanted, window) != FALSE;
            }};
}

}  // namespace

LRESULT CallWindow(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    try {
        return CallProcedures(window, message, wParam, lParam);
    } catch (...) {
        ReportException(window, message);
    }
    return message == WM_CREATE ? -1 : 0;
}

LRESULT SendMessageW(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    const DWORD owner = ThreadOf(window);
    if (owner == 0) return 0;
    if (owner == GetCurrentThreadId()) return CallWindow(window, message, wParam, lParam);
    return SendToThread(owner, window, message, wParam, lParam);
}

BOOL PostMessageW(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    const auto queue = ThreadQueue::Of(ThreadOf(window));
    return queue && queue->Post({.hwnd = window,
                                 .message = message,
                                 .wParam = wParam,
                                 .lParam = lParam,
                                 .time = GetTickCount(),
                                 .pt = {}});
}

BOOL PostThreadMessageW(DWORD threadId, UINT message, WPARAM wParam, LPARAM lParam) {
    const auto queue = ThreadQueue::Of(threadId);
    if (queue &&
        queue->Post(
            {.message = message, .wParam = wParam, .lParam = lParam, .time = GetTickCount(), .pt = {}}))
        return TRUE;
    SetLastError(ERROR_INVALID_THREAD_ID);
    return FALSE;
}

void PostQuitMessage(int exitCode) {
    ThreadQueue::Current().PostQuit(exitCode);
}

BOOL PeekMessageW(MSG* message, HWND window, UINT first, UINT last, UINT remove) {
    return ThreadQueue::Current().Take(*message, FilterFor(window, first, last), remove & PM_REMOVE);
}

BOOL GetMessageW(MSG* message, HWND window, UINT first, UINT last) {
    ThreadQueue& queue = ThreadQueue::Current();
    const MessageFilter filter = FilterFor(window, first, last);
    while (!queue.Take(*message, filter, true)) queue.WaitForWork(INFINITE);
    return message->message != WM_QUIT;
}

BOOL TranslateMessage(const MSG* message) {
    if (message->message != WM_KEYDOWN && message->message != WM_SYSKEYDOWN) return FALSE;
    const wchar_t character = CharacterOfKey(message->lParam);
    if (character == 0) return FALSE;
    return PostMessageW(message->hwnd, message->message == WM_KEYDOWN ? WM_CHAR : WM_SYSCHAR, character,
                        static_cast<DWORD>(message->lParam));
}

LRESULT DispatchMessageW(const MSG* message) {
    return CallWindow(message->hwnd, message->message, message->wParam, message->lParam);
}

LONG GetMessageTime() {
    return static_cast<LONG>(ThreadQueue::Current().LastTime());
}

DWORD GetMessagePos() {
    const POINT point = ThreadQueue::Current().LastPoint();
    return static_cast<DWORD>(MAKELPARAM(point.x, point.y));
}
