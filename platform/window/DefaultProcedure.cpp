#include "platform/window/Window.h"
#include "platform/window/WindowRecord.h"

namespace {

void SetText(HWND window, LPCWSTR text) {
    const LockedWindows windows;
    if (WindowRecord* record = windows.Find(window)) record->text = text ? text : L"";
}

}  // namespace

LRESULT DefWindowProcW(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_NCCREATE:
            SetText(window, reinterpret_cast<const CREATESTRUCTW*>(lParam)->lpszName);
            return TRUE;
        case WM_CLOSE: DestroyWindow(window); return 0;
        default: return 0;
    }
}
