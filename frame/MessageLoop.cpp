#include "frame/MessageLoop.h"

#include <algorithm>

#include "platform/com/ComError.h"
#include "platform/system/Clock.h"
#include "platform/system/Wait.h"
#include "platform/window/Timer.h"
#include "platform/window/Window.h"

namespace {

constexpr UINT workIsPosted = WM_APP;
constexpr wchar_t className[] = L"FrameMessageLoop";

}  // namespace

MessageLoop::MessageLoop() {
    WNDCLASSEXW windowClass;
    windowClass.cbSize = sizeof(windowClass);
    windowClass.lpfnWndProc = &MessageLoop::Dispatch;
    windowClass.lpszClassName = className;
    RegisterClassExW(&windowClass);  // fails for the second loop, which uses the first one's class
    window_ = CreateWindowExW(0, className, L"", 0, 0, 0, 0, 0, nullptr, nullptr, nullptr, nullptr);
    if (!window_) _com_raise_error(E_FAIL);
    SetWindowLongPtrW(window_, GWLP_USERDATA, reinterpret_cast<std::intptr_t>(this));
}

MessageLoop::~MessageLoop() {
    DestroyWindow(window_);
}

void MessageLoop::Post(std::function<void()> work, DWORD delay) {
    if (delay > 0) {
        work = [this, work = std::move(work), delay] {
            delayed_[++lastTimer_] = work;
            SetTimer(window_, lastTimer_, delay, nullptr);
        };
    }
    {
        const std::lock_guard guard(lock_);
        work_.push_back(std::move(work));
    }
    PostMessageW(window_, workIsPosted, 0, 0);
}

bool MessageLoop::RunUntil(const std::function<bool()>& done, DWORD milliseconds) {
    constexpr DWORD step = 10;  // `done` may come true without a message
    const DWORD start = GetTickCount();
    while (true) {
        MSG message;
        while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) {
            if (message.message == WM_QUIT) return false;
            TranslateMessage(&message);
            DispatchMessageW(&message);
            if (done()) return true;
        }
        if (done()) return true;
        const DWORD passed = GetTickCount() - start;
        if (passed >= milliseconds) return false;
        MsgWaitForMultipleObjects(0, nullptr, FALSE, std::min(step, milliseconds - passed), QS_ALLINPUT);
    }
}

LRESULT MessageLoop::Dispatch(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    auto* loop = reinterpret_cast<MessageLoop*>(GetWindowLongPtrW(window, GWLP_USERDATA));
    switch (message) {
        case workIsPosted: loop->RunNext(); return 0;
        case WM_TIMER: loop->RunDelayed(wParam); return 0;
        default: return DefWindowProcW(window, message, wParam, lParam);
    }
}

void MessageLoop::RunNext() {
    std::function<void()> work;
    {
        const std::lock_guard guard(lock_);
        work = std::move(work_.front());
        work_.pop_front();
    }
    work();
}

void MessageLoop::RunDelayed(std::uintptr_t timer) {
    KillTimer(window_, timer);
    if (const auto work = delayed_.extract(timer)) work.mapped()();
}
