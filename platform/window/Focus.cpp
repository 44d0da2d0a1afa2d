#include "platform/window/Focus.h"

#include <algorithm>

#include "platform/system/Thread.h"
#include "platform/window/DialogKeys.h"
#include "platform/window/Screen.h"
#include "platform/window/WindowCall.h"
#include "platform/window/WindowThread.h"

namespace {

void GiveFocusTo(HWND window) {
    HWND& focus = WindowThread::Current().focus;
    const HWND before = std::exchange(focus, window);
    if (before == window) return;
    {
        const LockedWindows windows;
        WindowRecord* record = window ? windows.Find(window) : nullptr;
        if (record && before && windows.RootOf(before) == windows.RootOf(window))
            record->focusBefore = before;
        while (record && record->parent) {
            WindowRecord* parent = windows.Find(record->parent);
            parent->lastFocus = window;
            record = parent;
        }
    }
    if (before) CallWindow(before, WM_KILLFOCUS, reinterpret_cast<WPARAM>(window), 0);
    // The handler may have given the focus to another window.
    if (window && focus == window) CallWindow(window, WM_SETFOCUS, reinterpret_cast<WPARAM>(before), 0);
    if (focus == window) TheScreen().FocusChanged(GetAncestor(window, GA_ROOT));
}

// The dialog whose Tab reaches the window.
HWND DialogAround(HWND window) {
    const LockedWindows windows;
    const WindowRecord* record = windows.Find(window);
    while (record && record->parent) {
        record = windows.Find(record->parent);
        if (!(record->exStyle & WS_EX_CONTROLPARENT)) break;
    }
    return record && record->handle != window ? record->handle : nullptr;
}

HWND FocusBefore(HWND window) {
    const LockedWindows windows;
    const WindowRecord* record = windows.Find(window);
    return record ? record->focusBefore : nullptr;
}

bool CanBeUsed(HWND window) {
    return window && LockedWindows().IsUsable(window);
}

bool IsPushButton(HWND window) {
    return SendMessageW(window, WM_GETDLGCODE, 0, 0) & (DLGC_DEFPUSHBUTTON | DLGC_UNDEFPUSHBUTTON);
}

// The control that goes on with what a person was doing in `focus`, which is about to go with `window`. A
// second Return must not press another button than the first one, so these come last.
HWND NextControl(HWND window, HWND focus) {
    const HWND dialog = DialogAround(window);
    if (!dialog) return nullptr;
    if (IsPushButton(focus)) {
        const HWND before = FocusBefore(focus);
        if (CanBeUsed(before) && !IsPushButton(before)) return before;
    }
    const std::vector<HWND> stops = TabStopsAfter(dialog, focus);
    const auto other = std::ranges::find_if_not(stops, &IsPushButton);
    const HWND next = other != stops.end() ? *other : stops.empty() ? nullptr : stops.front();
    return CanBeUsed(next) ? next : nullptr;
}

// Where no control is left, the nearest parent that can take the focus; for a top-level window the window
// that owns it.
HWND HeirOf(HWND window) {
    const LockedWindows windows;
    const WindowRecord* record = windows.Find(window);
    while (record && record->parent) {
        if (windows.IsUsable(record->parent)) return record->parent;
        record = windows.Find(record->parent);
    }
    const HWND owner = record ? record->owner : nullptr;
    const bool usable = owner && windows.Find(owner) &&
                        windows.Find(owner)->threadId == GetCurrentThreadId() && windows.IsUsable(owner);
    if (!usable) return nullptr;
    const HWND last = windows.LastFocusIn(owner);
    return last ? last : owner;
}

bool IsIn(HWND window, HWND inner) {
    return inner && (inner == window || IsChild(window, inner));
}

void CountLeaving(HWND window, int change) {
    const LockedWindows windows;
    if (WindowRecord* record = windows.Find(window)) record->leaving += change;
}

}  // namespace

LeavingWindow::LeavingWindow(HWND window) : window_(window) {
    CountLeaving(window, 1);
    if (const HWND focus = GetFocus(); IsIn(window, focus)) {
        const HWND next = NextControl(window, focus);
        GiveFocusTo(next ? next : HeirOf(window));
    }
    if (IsIn(window, GetCapture())) ReleaseCapture();
}

LeavingWindow::~LeavingWindow() {
    CountLeaving(window_, -1);
}

HWND SetFocus(HWND window) {
    if (window) {
        const LockedWindows windows;
        const WindowRecord* record = windows.Find(window);
        if (!record || record->threadId != GetCurrentThreadId() || !windows.IsUsable(window)) return nullptr;
    }
    const HWND before = GetFocus();
    GiveFocusTo(window);
    return before;
}

HWND GetFocus() {
    return WindowThread::Current().focus;
}

HWND SetActiveWindow(HWND topLevel) {
    const HWND before = GetActiveWindow();
    if (before == topLevel) return before;
    SetWindowPos(topLevel, HWND_TOP, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
    const HWND last = LockedWindows().LastFocusIn(topLevel);
    SetFocus(last ? last : topLevel);
    return before;
}

HWND GetActiveWindow() {
    return GetAncestor(GetFocus(), GA_ROOT);
}
