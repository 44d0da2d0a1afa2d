/*
 * Creates and destroys windows and gives access to what their records hold. The records are shared
 * between threads and are read and changed under a lock, which is let go before a window's
 * procedure is called, since handlers call back into these functions. Creation adds the record,
 * then sends the creation messages, either of which can refuse. Destruction tells the window and
 * then its children that they end, and removes the records from the innermost window outwards.
 * After each call to a handler the window may be gone, so it is looked up again by its handle.
 */
#include "platform/window/Window.h"

#include <algorithm>
#include <unistd.h>

#include "platform/system/Thread.h"
#include "platform/system/Wait.h"
#include "platform/window/Focus.h"
#include "platform/window/Screen.h"
#include "platform/window/WindowCall.h"
#include "platform/window/WindowThread.h"

namespace {

constexpr DWORD ERROR_CANNOT_FIND_WND_CLASS = 1407;
constexpr DWORD ERROR_TLW_WITH_WSCHILD = 1406;

int OrZero(int position) {
    // Applies to sizes as well, so a width or height left to the system becomes 0.
    return position == CW_USEDEFAULT ? 0 : position;
}

// Where a window that a caller names as parent puts a new one: into itself, or into its top-level window's
// care.
bool PlaceInTree(const LockedWindows& windows, WindowRecord& added, HWND parent) {
    if (!parent) {
        // A child window needs a parent; without one it is refused, while any other window stands
        // alone.
        if (added.style & WS_CHILD) SetLastError(ERROR_TLW_WITH_WSCHILD);
        return !(added.style & WS_CHILD);
    }
    const WindowRecord* record = windows.Find(parent);
    // A window that has been sent its WM_DESTROY accepts no new child or owned window.
    if (!record || record->destroySent) return false;
    if (added.style & WS_CHILD) {
        added.parent = parent;
        return true;
    }
    // The owner is a top-level window even if the caller names a child in it.
    added.owner = windows.RootOf(parent);
    return true;
}

// What a message of the window's end finds out first: whether it is still due.
bool MarkSent(HWND window, bool WindowRecord::*sent) {
    const LockedWindows windows;
    WindowRecord* record = windows.Find(window);
    // Testing and setting happen under one lock, so each message goes out once even if a handler
    // destroys the window again. A window already gone counts as not due.
    return record && !std::exchange(record->*sent, true);
}

void SendDestroy(HWND window) {
    if (!MarkSent(window, &WindowRecord::destroySent)) return;
    CallWindow(window, WM_DESTROY, 0, 0);
    // The children are listed after the window's own handler has run, so those it has destroyed
    // are left out. The parent hears of its end before they do.
    for (const HWND child : ChildrenOf(window)) SendDestroy(child);
}

// Ends the window when those in it have ended, also those that its handlers still create.
void EndWindow(HWND window) {
    // The list is fetched anew in each round, because the handlers of one child may end its
    // siblings or add windows.
    for (auto children = ChildrenOf(window); !children.empty(); children = ChildrenOf(window)) {
        EndWindow(children.front());
    }
    if (MarkSent(window, &WindowRecord::ncDestroySent)) CallWindow(window, WM_NCDESTROY, 0, 0);
    std::shared_ptr<WindowRecord> ended;  // let go without the lock
    {
        LockedWindows windows;
        ended = windows.Remove(window);
    }
    // A handler of WM_NCDESTROY may already have ended the window; the rest is then done.
    if (!ended) return;
    // Queue and timers are those of the current thread, so this has to run on the thread that owns
    // the window.
    ThreadQueue::Current().DropMessagesOf(window);
    WindowThread::Current().timers.RemoveOf(window);
    if (!ended->parent) {
        TheScreen().WindowDestroyed(window);
    } else if (ended->style & WS_VISIBLE) {
        // The parent still has its record here, since windows end from the inside outwards, and so
        // its root can be found.
        TheScreen().WindowChanged(GetAncestor(ended->parent, GA_ROOT));  // without its picture
    }
}

void DestroyOwned(HWND owner) {
    // The handles are gathered under the lock and the windows destroyed after it, as destroying
    // calls handlers and takes the lock itself.
    std::vector<HWND> owned;
    {
        const LockedWindows windows;
        for (const HWND window : windows.TopLevel()) {
            if (windows.Find(window)->owner == owner) owned.push_back(window);
        }
    }
    for (const HWND window : owned) {
        if (!DestroyWindow(window))
            PostMessageW(window, WM_CLOSE, 0, 0);  // another thread's: it ends it itself
    }
}

void ChangeStyle(HWND window, int index, DWORD style) {
    STYLESTRUCT change{.styleNew = style};
    {
        const LockedWindows windows;
        WindowRecord* record = windows.Find(window);
        if (!record) return;
        // Exchanged under the lock; the window hears of it afterwards, and not at all if the value
        // is the same.
        change.styleOld = std::exchange(index == GWL_STYLE ? record->style : record->exStyle, style);
    }
    if (change.styleOld == change.styleNew) return;
    CallWindow(window, WM_STYLECHANGED, static_cast<WPARAM>(index), reinterpret_cast<LPARAM>(&change));
    // Nothing moves or changes its order; the call just has the frame worked out again for the new
    // style.
    SetWindowPos(window, nullptr, 0, 0, 0, 0,
                 SWP_NOMOVE | SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE | SWP_FRAMECHANGED);
}

}  // namespace

HWND CreateWindowExW(DWORD exStyle, LPCWSTR className, LPCWSTR text, DWORD style, int x, int y, int width,
                     int height, HWND parent, HMENU menuOrId, HINSTANCE instance, LPVOID parameter) {
    WindowThread::Current();  // it ends the window if the thread does not
    auto record = std::make_shared<WindowRecord>();
    record->subclasses = TakeSubclassOfNextWindow();
    record->windowClass = FindWindowClass(instance, className);
    if (!record->windowClass) {
        SetLastError(ERROR_CANNOT_FIND_WND_CLASS);
        return nullptr;
    }
    x = OrZero(x);
    y = OrZero(y);
    // A negative size becomes 0, so that the rectangle does not turn inside out.
    width = std::max(OrZero(width), 0);
    height = std::max(OrZero(height), 0);
    record->threadId = GetCurrentThreadId();
    record->instance = instance;
    record->procedure = record->windowClass->description.lpfnWndProc;
    // The window stays hidden until its handlers have accepted it, and ShowWindow() below makes it
    // visible. The handlers still see the full style in the CREATESTRUCTW.
    record->style = style & ~WS_VISIBLE;
    record->exStyle = exStyle;
    record->rectangle = {x, y, x + width, y + height};
    record->id = reinterpret_cast<std::uintptr_t>(menuOrId);

    HWND window = nullptr;
    {
        LockedWindows windows;
        // The parent is checked and the window added under the same lock, so the parent cannot
        // vanish in between.
        if (!PlaceInTree(windows, *record, parent)) return nullptr;
        window = windows.Add(std::move(record));
        if (!window) return nullptr;
    }
    const CREATESTRUCTW create{.lpCreateParams = parameter,
                               .hInstance = instance,
                               .hMenu = menuOrId,
                               .hwndParent = parent,
                               .cy = height,
                               .cx = width,
                               .y = y,
                               .x = x,
                               .style = static_cast<LONG>(style),
                               .lpszName = text,
                               .lpszClass = className,
                               .dwExStyle = exStyle};
    const auto createParameter = reinterpret_cast<LPARAM>(&create);
    if (!CallWindow(window, WM_NCCREATE, 0, createParameter)) {
        // A window that refuses WM_NCCREATE gets no WM_DESTROY, just WM_NCDESTROY.
        EndWindow(window);
        return nullptr;
    }
    if (CallWindow(window, WM_CREATE, 0, createParameter) == -1) {
        // The handlers that run while the window is destroyed may set another error, so the one
        // from WM_CREATE is kept for the caller.
        const DWORD reason = GetLastError();
        DestroyWindow(window);
        SetLastError(reason);
        return nullptr;
    }
    SetWindowPos(window, nullptr, 0, 0, 0, 0,
                 SWP_NOMOVE | SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE | SWP_FRAMECHANGED);
    if (style & WS_VISIBLE) ShowWindow(window, SW_SHOW);
    // Any of the handlers called since may have destroyed the window, so the handle is given out
    // just if it still exists.
    return IsWindow(window) ? window : nullptr;
}

BOOL DestroyWindow(HWND window) {
    {
        const LockedWindows windows;
        const WindowRecord* record = windows.Find(window);
        // A handler that destroys a window already being destroyed gets FALSE and starts nothing
        // anew.
        if (!record || record->destroySent) return FALSE;
        if (record->threadId != GetCurrentThreadId()) {
            SetLastError(ERROR_ACCESS_DENIED);
            return FALSE;
        }
    }
    const LeavingWindow leaving(window);
    if (!IsWindow(window)) return TRUE;  // a handler of the focus has done it
    // Owned windows go first, while their owner still exists; then WM_DESTROY runs from the window
    // down to its children, and last the records go, children before parents.
    DestroyOwned(window);
    SendDestroy(window);
    EndWindow(window);
    return TRUE;
}

BOOL IsWindow(HWND window) {
    const LockedWindows windows;
    return windows.Find(window) != nullptr;
}

DWORD GetWindowThreadProcessId(HWND window, DWORD* processId) {
    const LockedWindows windows;
    const WindowRecord* record = windows.Find(window);
    if (!record) return 0;
    if (processId) *processId = static_cast<DWORD>(getpid());
    return record->threadId;
}

std::intptr_t GetWindowLongPtrW(HWND window, int index) {
    const LockedWindows windows;
    const WindowRecord* record = windows.Find(window);
    if (!record) return 0;
    switch (index) {
        case GWLP_WNDPROC: return reinterpret_cast<std::intptr_t>(record->procedure);
        case GWLP_HINSTANCE: return reinterpret_cast<std::intptr_t>(record->instance);
        case GWLP_ID: return static_cast<std::intptr_t>(record->id);
        case GWL_STYLE: return record->style;
        case GWL_EXSTYLE: return record->exStyle;
        case GWLP_USERDATA: return record->userData;
        // An unknown index sets an error; a window that does not exist gives 0 without one here.
        default: SetLastError(ERROR_INVALID_PARAMETER); return 0;
    }
}

std::intptr_t SetWindowLongPtrW(HWND window, int index, std::intptr_t value) {
    // Read before the lock below is taken, since this call takes it itself.
    const std::intptr_t old = GetWindowLongPtrW(window, index);
    if (index == GWL_STYLE || index == GWL_EXSTYLE) {
        // A style change calls the window's procedure, so it runs on the window's own thread and
        // without the lock. The other values are just stored.
        RunOnThreadOf(window, [&] { ChangeStyle(window, index, static_cast<DWORD>(value)); });
        return old;
    }
    const LockedWindows windows;
    WindowRecord* record = windows.Find(window);
    if (!record) return 0;
    switch (index) {
        case GWLP_WNDPROC: record->procedure = reinterpret_cast<WNDPROC>(value); break;
        case GWLP_ID: record->id = static_cast<std::uintptr_t>(value); break;
        case GWLP_USERDATA: record->userData = value; break;
        // GWLP_HINSTANCE ends here, too: it can be read but not set.
        default: SetLastError(ERROR_INVALID_PARAMETER); return 0;
    }
    return old;
}

BOOL SetWindowTextW(HWND window, LPCWSTR text) {
    return SendMessageW(window, WM_SETTEXT, 0, reinterpret_cast<LPARAM>(text)) > 0;
}

int GetWindowTextLengthW(HWND window) {
    return static_cast<int>(SendMessageW(window, WM_GETTEXTLENGTH, 0, 0));
}

int GetWindowTextW(HWND window, LPWSTR text, int size) {
    // The text is ended before the window is asked, so the caller can read it even if nothing is
    // written.
    if (size > 0) *text = 0;
    // A negative size is sent as 0, as the unsigned WPARAM would turn it into a huge one.
    return static_cast<int>(SendMessageW(window, WM_GETTEXT, static_cast<WPARAM>(std::max(size, 0)),
                                         reinterpret_cast<LPARAM>(text)));
}

BOOL SetWindowContextHelpId(HWND window, DWORD id) {
    const LockedWindows windows;
    WindowRecord* record = windows.Find(window);
    if (record) record->helpId = id;
    return record != nullptr;
}

DWORD GetWindowContextHelpId(HWND window) {
    const LockedWindows windows;
    const WindowRecord* record = windows.Find(window);
    // 0 means that the window does not exist as well as that its id is 0.
    return record ? record->helpId : 0;
}
