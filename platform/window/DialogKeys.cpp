#include "platform/window/DialogKeys.h"

#include <algorithm>

#include "platform/window/EditMessages.h"
#include "platform/window/Input.h"
#include "platform/window/WindowRecord.h"

namespace {

struct Stop {
    HWND window;
    bool reachable;  // a tab stop that is visible and enabled
};

// The windows in the order of Tab, also those that it skips, since the focus may stand there.
void CollectStops(const LockedWindows& windows, const WindowRecord& parent, bool usable,
                  std::vector<Stop>& stops) {
    for (const HWND child : parent.children) {
        const WindowRecord& record = *windows.Find(child);
        const bool childUsable =
            usable && record.style & WS_VISIBLE && !(record.style & WS_DISABLED) && record.leaving == 0;
        const bool holdsControls = record.exStyle & WS_EX_CONTROLPARENT;
        stops.push_back({child, childUsable && !holdsControls && record.style & WS_TABSTOP});
        if (holdsControls) CollectStops(windows, record, childUsable, stops);
    }
}

// Where `control` stands: itself, or the window in the list that it is in.
std::size_t PlaceOf(const LockedWindows& windows, const std::vector<Stop>& stops, HWND control) {
    while (control) {
        const auto found = std::find_if(stops.begin(), stops.end(),
                                        [&](const Stop& stop) { return stop.window == control; });
        if (found != stops.end()) return static_cast<std::size_t>(found - stops.begin());
        const WindowRecord* record = windows.Find(control);
        control = record ? record->parent : nullptr;
    }
    return stops.size();
}

// Walks round the list once, beginning beside `from`; a place behind the list stands for its outside.
HWND NextReachable(const std::vector<Stop>& stops, std::size_t from, bool previous) {
    const std::size_t places = stops.size() + 1;
    for (std::size_t step = 1; step <= places; ++step) {
        const std::size_t place = (from + (previous ? places - step : step)) % places;
        if (place < stops.size() && stops[place].reachable) return stops[place].window;
    }
    return nullptr;
}

void MoveFocusTo(HWND window) {
    if (!window) return;
    SetFocus(window);
    if (SendMessageW(window, WM_GETDLGCODE, 0, 0) & DLGC_HASSETSEL) SendMessageW(window, EM_SETSEL, 0, -1);
}

void SendCommand(HWND target, int id, HWND control) {
    SendMessageW(target, WM_COMMAND, MAKEWPARAM(id, 0), reinterpret_cast<LPARAM>(control));
}

void PressDefaultButton(HWND dialog, HWND focus, LRESULT code) {
    if (code & DLGC_DEFPUSHBUTTON) {
        SendCommand(GetParent(focus), GetDlgCtrlID(focus), focus);
        return;
    }
    const auto answer = static_cast<WPARAM>(SendMessageW(dialog, DM_GETDEFID, 0, 0));
    const HWND button = HIWORD(answer) == DC_HASDEFID ? GetDlgItem(dialog, LOWORD(answer)) : nullptr;
    if (!button) {
        SendCommand(dialog, IDOK, nullptr);
    } else if (IsWindowEnabled(button)) {
        SendCommand(dialog, LOWORD(answer), button);
    }
}

void Cancel(HWND dialog) {
    const HWND button = GetDlgItem(dialog, IDCANCEL);
    if (!button || IsWindowEnabled(button)) SendCommand(dialog, IDCANCEL, button);
}

// Whether the key means something to the dialog; the target has been asked for those that it wants.
bool HandleKey(HWND dialog, const MSG& message) {
    const LRESULT code =
        SendMessageW(message.hwnd, WM_GETDLGCODE, message.wParam, reinterpret_cast<LPARAM>(&message));
    if (code & DLGC_WANTALLKEYS) return false;
    switch (message.wParam) {
        case VK_TAB:
            if (code & DLGC_WANTTAB) return false;
            MoveFocusTo(GetNextDlgTabItem(dialog, message.hwnd, GetKeyState(VK_SHIFT) < 0));
            return true;
        case VK_LEFT:
        case VK_UP:
        case VK_RIGHT:
        case VK_DOWN:
            if (code & DLGC_WANTARROWS) return false;
            MoveFocusTo(GetNextDlgGroupItem(dialog, message.hwnd,
                                            message.wParam == VK_LEFT || message.wParam == VK_UP));
            return true;
        case VK_RETURN: PressDefaultButton(dialog, message.hwnd, code); return true;
        case VK_ESCAPE: Cancel(dialog); return true;
        default: return false;
    }
}

}  // namespace

HWND GetNextDlgTabItem(HWND dialog, HWND control, BOOL previous) {
    const LockedWindows windows;
    const WindowRecord* record = windows.Find(dialog);
    if (!record) return nullptr;
    std::vector<Stop> stops;
    CollectStops(windows, *record, true, stops);
    if (stops.empty() && record->style & WS_TABSTOP) return dialog;
    return NextReachable(stops, PlaceOf(windows, stops, control), previous);
}

std::vector<HWND> TabStopsAfter(HWND dialog, HWND control) {
    const LockedWindows windows;
    const WindowRecord* record = windows.Find(dialog);
    if (!record) return {};
    std::vector<Stop> stops;
    CollectStops(windows, *record, true, stops);
    if (const std::size_t place = PlaceOf(windows, stops, control); place < stops.size())
        std::ranges::rotate(stops, stops.begin() + static_cast<std::ptrdiff_t>(place) + 1);
    std::vector<HWND> reachable;
    for (const Stop& stop : stops) {
        if (stop.reachable) reachable.push_back(stop.window);
    }
    return reachable;
}

HWND GetNextDlgGroupItem(HWND dialog, HWND control, BOOL previous) {
    std::vector<HWND> group;
    {
        const LockedWindows windows;
        const WindowRecord* record = windows.Find(control);
        if (!record || !record->parent) return nullptr;
        bool found = false;
        for (const HWND sibling : windows.Find(record->parent)->children) {
            if (windows.Find(sibling)->style & WS_GROUP) {
                if (found) break;
                group.clear();
            }
            found |= sibling == control;
            group.push_back(sibling);
        }
    }
    std::vector<Stop> stops;
    for (const HWND window : group) {
        const bool passed = SendMessageW(window, WM_GETDLGCODE, 0, 0) & DLGC_STATIC;
        stops.push_back({window, !passed && IsWindowVisible(window) && IsWindowEnabled(window)});
    }
    const auto place = std::find(group.begin(), group.end(), control) - group.begin();
    return NextReachable(stops, static_cast<std::size_t>(place), previous);
}

BOOL IsDialogMessageW(HWND dialog, MSG* message) {
    if (!message->hwnd || (message->hwnd != dialog && !IsChild(dialog, message->hwnd))) return FALSE;
    if (message->message == WM_KEYDOWN && HandleKey(dialog, *message)) return TRUE;
    TranslateMessage(message);
    DispatchMessageW(message);
    return TRUE;
}
