#include "platform/window/Hook.h"

#include <algorithm>
#include <atomic>

#include "platform/system/Thread.h"
#include "platform/system/Wait.h"
#include "platform/window/WindowThread.h"

HHOOK HookChain::Add(HOOKPROC procedure) {
    static std::atomic<std::uint32_t> last{0};
    hooks_.push_back({++last, procedure});
    return reinterpret_cast<HHOOK>(hooks_.back().number);
}

bool HookChain::Remove(HHOOK hook) {
    return std::erase_if(hooks_, [hook](const Hook& other) {
               return other.number == reinterpret_cast<std::uintptr_t>(hook);
           }) != 0;
}

LRESULT HookChain::CallOlderThan(std::uintptr_t number, int code, WPARAM wParam, LPARAM lParam) {
    const auto next = std::find_if(hooks_.rbegin(), hooks_.rend(),
                                   [number](const Hook& hook) { return hook.number < number; });
    if (next == hooks_.rend()) return 0;
    struct Running {
        Running(std::uintptr_t& running, std::uintptr_t number) : running(running), outer(running) {
            running = number;
        }
        ~Running() { running = outer; }
        std::uintptr_t& running;
        const std::uintptr_t outer;
    } const running(running_, next->number);
    return next->procedure(code, wParam, lParam);
}

HHOOK SetWindowsHookExW(int kind, HOOKPROC procedure, HINSTANCE, DWORD threadId) {
    if (kind == WH_GETMESSAGE && procedure && threadId == GetCurrentThreadId()) {
        return WindowThread::Current().hooks.Add(procedure);
    }
    SetLastError(ERROR_INVALID_PARAMETER);
    return nullptr;
}

BOOL UnhookWindowsHookEx(HHOOK hook) {
    return WindowThread::Current().hooks.Remove(hook);
}

LRESULT CallNextHookEx(HHOOK, int code, WPARAM wParam, LPARAM lParam) {
    return WindowThread::Current().hooks.CallNext(code, wParam, lParam);
}
