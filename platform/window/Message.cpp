/*
 * Puts the message calls on top of the per-thread queue. Posting finds the queue of the target's
 * thread and stamps the message with time and cursor position; taking works on the calling
 * thread's own queue through a filter. Sending bypasses the posted messages and runs the window's
 * procedure on its own thread.
 */
#include "platform/window/Message.h"

#include "platform/system/Thread.h"
#include "platform/system/Wait.h"
#include "platform/window/WindowCall.h"
#include "platform/window/WindowThread.h"

namespace {

MessageFilter FilterFor(HWND window, UINT first, UINT last) {
    // Lets a filter for a window match the windows inside it as well. The lambda captures nothing
    // and gets the wanted window as an argument.
    return {.window = window, .first = first, .last = last, .includes = [](HWND wanted, HWND window) {
                return IsChild(wanted, window) != FALSE;
            }};
}

}  // namespace

LRESULT SendMessageW(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    // Stays 0 if the call is never run. The lambda writes to this local, so RunOnThreadOf must not
    // return before it has finished.
    LRESULT result = 0;
    RunOnThreadOf(window, [&] { result = CallWindow(window, message, wParam, lParam); });
    return result;
}

BOOL PostMessageW(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    const auto queue = ThreadQueue::Of(GetWindowThreadProcessId(window, nullptr));
    return queue && queue->Post({.hwnd = window,
                                 .message = message,
                                 .wParam = wParam,
                                 .lParam = lParam,
                                 .time = WindowTime(),
                                 .pt = CursorPosition()});
}

BOOL PostThreadMessageW(DWORD threadId, UINT message, WPARAM wParam, LPARAM lParam) {
    const auto queue = ThreadQueue::Of(threadId);
    if (queue && queue->Post({.message = message,
                              .wParam = wParam,
                              .lParam = lParam,
                              .time = WindowTime(),
                              .pt = CursorPosition()}))
        return TRUE;
    // The same error stands for a thread without a queue and for a queue that refuses the message.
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
    while (!queue.Take(*message, filter, true)) {
        queue.WaitForWork(INFINITE);
        if (window || last != 0) Sleep(1);  // what the filter leaves in the queue ends each wait at once
    }
    return message->message != WM_QUIT;
}

BOOL TranslateMessage(const MSG* message) {
    if (message->message != WM_KEYDOWN && message->message != WM_SYSKEYDOWN) return FALSE;
    const wchar_t character = CharacterOfKey(message->lParam);
    if (character == 0) return FALSE;
    // The character message gets just the low 32 bits of the key's lParam.
    return PostMessageW(message->hwnd, message->message == WM_KEYDOWN ? WM_CHAR : WM_SYSCHAR, character,
                        static_cast<DWORD>(message->lParam));
}

LRESULT DispatchMessageW(const MSG* message) {
    // A timer without a window has no procedure to call; its id in wParam finds it among this
    // thread's timers.
    if (!message->hwnd && message->message == WM_TIMER) {
        WindowThread::Current().timers.RunLayerTimer(message->wParam);
        return 0;
    }
    return CallWindow(message->hwnd, message->message, message->wParam, message->lParam);
}

DWORD GetMessagePos() {
    const POINT point = ThreadQueue::Current().LastPoint();
    // Each coordinate is cut to 16 bits: x = -5 becomes 0xFFFB, which GET_X_LPARAM turns back into
    // -5.
    return static_cast<DWORD>(MAKELPARAM(point.x, point.y));
}
