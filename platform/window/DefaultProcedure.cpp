/*
 * Handles what window procedures pass on: text, icons, size limits, hit tests, cursors and help.
 * Some messages lead to others, as a new position does to WM_MOVE and WM_SIZE, and some climb to
 * the parent. Painting and anything else goes to DefaultPainting. The helpers here hold the window
 * lock just while they touch a record and release it before they send messages or call the screen.
 */
#include <algorithm>
#include <utility>

#include "platform/window/DefaultPainting.h"
#include "platform/window/Input.h"
#include "platform/window/Rect.h"
#include "platform/window/Screen.h"
#include "platform/window/ScrollBar.h"
#include "platform/window/WindowCall.h"

namespace {

void SetText(HWND window, LPCWSTR text) {
    {
        const LockedWindows windows;
        WindowRecord* record = windows.Find(window);
        if (!record) return;
        record->text = text ? text : L"";
        // The screen is told of new text only for windows without a parent.
        if (record->parent) return;
    }
    TheScreen().WindowChanged(window);
}

HICON SetIcon(HWND window, WPARAM kind, HICON icon) {
    HICON before = nullptr;
    {
        const LockedWindows windows;
        WindowRecord* record = windows.Find(window);
        // The kind is unsigned, so this one comparison keeps each bad index out of the array.
        if (!record || kind >= record->icons.size()) return nullptr;
        before = std::exchange(record->icons[kind], icon);
        if (record->parent) return before;
    }
    TheScreen().WindowChanged(window);
    return before;
}

void KeepSmallestSize(WINDOWPOS& position) {
    constexpr DWORD sized = WS_THICKFRAME | WS_CHILD;
    const auto style = static_cast<DWORD>(GetWindowLongPtrW(position.hwnd, GWL_STYLE));
    const bool counts = !(position.flags & SWP_NOSIZE) || position.flags & SWP_SHOWWINDOW;
    // Applies to windows with a sizing frame that are no children. Showing such a window counts
    // even when its size is to stay.
    if (!counts || (style & sized) != WS_THICKFRAME) return;
    MINMAXINFO limits;
    SendMessageW(position.hwnd, WM_GETMINMAXINFO, 0, reinterpret_cast<LPARAM>(&limits));
    const POINT& smallest = limits.ptMinTrackSize;
    // A requested width of 300 with a smallest width of 400 becomes 400. The structure belongs to
    // the sender, who sees the change.
    position.cx = std::max(position.cx, smallest.x);
    position.cy = std::max(position.cy, smallest.y);
    const LockedWindows windows;
    if (WindowRecord* record = windows.Find(position.hwnd)) record->smallest = {smallest.x, smallest.y};
}

// WM_MOVE and WM_SIZE come from here, so a procedure that keeps WM_WINDOWPOSCHANGED to itself does
// not get them this way. Both speak of the client area, not of the whole window.
void TellNewPlace(HWND window, const WINDOWPOS& position) {
    RECT client;
    GetClientRect(window, &client);
    if (!(position.flags & SWP_NOCLIENTMOVE)) {
        POINT origin;
        MapWindowPoints(window, GetAncestor(window, GA_PARENT), &origin, 1);
        CallWindow(window, WM_MOVE, 0, MAKELPARAM(origin.x, origin.y));
    }
    if (!(position.flags & SWP_NOCLIENTSIZE)) {
        CallWindow(window, WM_SIZE, 0, MAKELPARAM(client.right, client.bottom));
    }
}

LRESULT PartAt(HWND window, LPARAM place) {
    POINT point{GET_X_LPARAM(place), GET_Y_LPARAM(place)};
    ScreenToClient(window, &point);
    RECT client;
    GetClientRect(window, &client);
    if (PtInRect(&client, point)) return HTCLIENT;
    const auto style = GetWindowLongPtrW(window, GWL_STYLE);
    // The bars lie outside the client area, alongside it. With both bars and a client area of 100
    // by 80, (105, 40) is on the vertical one, while (105, 85) is in the corner and counts as
    // border.
    if (style & WS_VSCROLL && point.x >= client.right && point.y >= 0 && point.y < client.bottom)
        return HTVSCROLL;
    if (style & WS_HSCROLL && point.y >= client.bottom && point.x >= 0 && point.x < client.right)
        return HTHSCROLL;
    return HTBORDER;
}

// The parents decide first; then the window's class.
LRESULT ChooseCursor(HWND window, WPARAM wParam, LPARAM lParam) {
    const HWND parent = GetAncestor(window, GA_PARENT);
    // A parent with default handling asks its own parent in turn, so the outermost window decides
    // first. The sent wParam still names the window under the pointer, so such a parent answers
    // FALSE on the next line and leaves the choice to the child.
    if (parent && SendMessageW(parent, WM_SETCURSOR, wParam, lParam)) return TRUE;
    if (reinterpret_cast<HWND>(wParam) != window) return FALSE;
    HCURSOR cursor = nullptr;
    if (LOWORD(static_cast<WPARAM>(lParam)) == HTCLIENT) {
        const LockedWindows windows;
        if (const WindowRecord* record = windows.Find(window))
            cursor = record->windowClass->description.hCursor;
    }
    // Outside the client area, or without a class cursor, the arrow is shown.
    SetCursor(cursor ? cursor : LoadCursorW(nullptr, IDC_ARROW));
    return TRUE;
}

void AskForHelp(HWND window) {
    HELPINFO help;
    help.iCtrlId = GetDlgCtrlID(window);
    help.hItemHandle = window;
    help.dwContextId = GetWindowContextHelpId(window);
    GetCursorPos(&help.MousePos);
    // Goes to the window itself first. If its procedure leaves WM_HELP to the default, TellParent
    // carries it upwards, with the structure still naming this window.
    SendMessageW(window, WM_HELP, 0, reinterpret_cast<LPARAM>(&help));
}

LRESULT TellParent(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    // The parent's default handling repeats this, so the message climbs until a window handles it
    // or no parent is left, which gives 0.
    const HWND parent = GetAncestor(window, GA_PARENT);
    return parent ? SendMessageW(parent, message, wParam, lParam) : 0;
}

}  // namespace

LRESULT DefWindowProcW(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_NCCREATE:
            // The text given at creation is stored here, so a procedure that handles WM_NCCREATE
            // without passing it on skips this step.
            SetText(window, reinterpret_cast<const CREATESTRUCTW*>(lParam)->lpszName);
            return TRUE;
        case WM_CLOSE: DestroyWindow(window); return 0;
        case WM_SETTEXT: SetText(window, reinterpret_cast<LPCWSTR>(lParam)); return TRUE;
        case WM_GETTEXTLENGTH: return static_cast<LRESULT>(TextOf(window).size());
        case WM_GETTEXT: return CopyText(TextOf(window), wParam, reinterpret_cast<LPWSTR>(lParam));
        case WM_GETICON:
            return wParam > ICON_BIG ? 0
                                     : reinterpret_cast<LRESULT>(IconOf(window, static_cast<int>(wParam)));
        case WM_SETICON:
            return reinterpret_cast<LRESULT>(SetIcon(window, wParam, reinterpret_cast<HICON>(lParam)));
        case WM_WINDOWPOSCHANGING: KeepSmallestSize(*reinterpret_cast<WINDOWPOS*>(lParam)); return 0;
        case WM_WINDOWPOSCHANGED: TellNewPlace(window, *reinterpret_cast<const WINDOWPOS*>(lParam)); return 0;
        case WM_NCHITTEST: return PartAt(window, lParam);
        case WM_SETCURSOR: return ChooseCursor(window, wParam, lParam);
        case WM_KEYDOWN:
            if (wParam == VK_F1) AskForHelp(window);
            return 0;
        case WM_HELP:
        case WM_MOUSEWHEEL:
        case WM_MOUSEHWHEEL: return TellParent(window, message, wParam, lParam);
        case WM_NCLBUTTONDOWN:
        case WM_NCLBUTTONDBLCLK:
            TrackScrollBar(window, {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)});
            return 0;
        // A message that is unknown here too is answered with 0.
        default: return DefaultPainting(window, message, wParam, lParam).value_or(0);
    }
}
