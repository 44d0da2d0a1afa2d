#include "platform/window/Dialog.h"

#include "platform/system/Thread.h"
#include "platform/window/DialogKeys.h"
#include "platform/window/Input.h"
#include "platform/window/WindowRecord.h"

namespace {

// Lets a modal loop look up when a sent message or a call has ended its dialog.
void WakeThread() {
    PostThreadMessageW(GetCurrentThreadId(), WM_NULL, 0, 0);
}

}  // namespace

LRESULT Dialog::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_SETFOCUS: GiveFocusOn(); return 0;
        case WM_ERASEBKGND: return Erase(reinterpret_cast<HDC>(wParam));
        case WM_CLOSE: SendMessageW(window_, WM_COMMAND, IDCANCEL, 0); return 0;
        case WM_NCDESTROY: WakeThread(); break;
        case DM_SETDEFID: defaultId_ = LOWORD(wParam); return TRUE;
        case DM_GETDEFID: return defaultId_ ? MAKELPARAM(defaultId_, DC_HASDEFID) : 0;
        default: break;
    }
    return Control::OnMessage(message, wParam, lParam);
}

void Dialog::End(std::intptr_t result) {
    result_ = result;
    WakeThread();
}

// In the colour that the dialog's own handlers choose.
LRESULT Dialog::Erase(HDC dc) {
    const LRESULT chosen = SendMessageW(window_, WM_CTLCOLORDLG, reinterpret_cast<WPARAM>(dc),
                                        reinterpret_cast<LPARAM>(window_));
    RECT area;
    GetClipBox(dc, &area);
    return FillRect(dc, &area, chosen ? reinterpret_cast<HBRUSH>(chosen) : GetSysColorBrush(COLOR_BTNFACE));
}

// To the control that had it last, else to the first tab stop.
void Dialog::GiveFocusOn() {
    const HWND last = LockedWindows().LastFocusIn(window_);
    if (const HWND control = last ? last : GetNextDlgTabItem(window_, nullptr, FALSE)) SetFocus(control);
}
