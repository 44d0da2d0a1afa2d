#pragma once

#include <functional>

#include "platform/atl/WindowImplSafe.h"

// A hidden window of a test that hands the application's messages to a function.
class TestWindow : public CWindowImplSafe<TestWindow> {
public:
    using Handler = std::function<void(UINT message, WPARAM wParam)>;

    explicit TestWindow(Handler handler) : handler_(std::move(handler)) { Create(nullptr); }
    ~TestWindow() { DestroyWindow(); }

    BOOL ProcessWindowMessage(HWND, UINT message, WPARAM wParam, LPARAM, LRESULT&, DWORD) override {
        if (message < WM_KEYFIRST) return FALSE;
        handler_(message, wParam);
        return TRUE;
    }

private:
    const Handler handler_;
};
