#include "platform/window/Focus.h"

#include "platform/system/Thread.h"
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
        const WindowRecord* record = window ? windows.Find(window) : nullptr;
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

// The nearest parent that can take the focus; for a top-level window the window that owns it.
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
    if (IsIn(window, GetFocus())) GiveFocusTo(HeirOf(window));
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
