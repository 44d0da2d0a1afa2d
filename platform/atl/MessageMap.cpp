#include "platform/atl/MessageMap.h"

namespace {

// The child that a notification comes from; null for what is no notification.
HWND SenderOf(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_COMMAND:
        case WM_HSCROLL:
        case WM_VSCROLL:
        case WM_VKEYTOITEM:
        case WM_CHARTOITEM:
        case WM_CTLCOLOREDIT:
        case WM_CTLCOLORLISTBOX:
        case WM_CTLCOLORBTN:
        case WM_CTLCOLORDLG:
        case WM_CTLCOLORSCROLLBAR:
        case WM_CTLCOLORSTATIC: return reinterpret_cast<HWND>(lParam);
        case WM_NOTIFY: return reinterpret_cast<const NMHDR*>(lParam)->hwndFrom;
        case WM_DRAWITEM:
        case WM_MEASUREITEM:
        case WM_COMPAREITEM:
        case WM_DELETEITEM: return wParam ? GetDlgItem(window, static_cast<int>(wParam)) : nullptr;
        default: return nullptr;
    }
}

}  // namespace

bool ReflectNotification(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result) {
    const HWND sender = SenderOf(window, message, wParam, lParam);
    if (!sender) return false;
    result = SendMessageW(sender, OCM__BASE + message, wParam, lParam);
    return true;
}

bool ForwardNotification(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result) {
    if (message != WM_COMMAND && !SenderOf(window, message, wParam, lParam)) return false;
    result = SendMessageW(GetParent(window), message, wParam, lParam);
    return true;
}
