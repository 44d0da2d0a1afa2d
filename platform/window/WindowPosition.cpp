/*
 * Moves, sizes, orders, shows, enables and scrolls windows, and converts points between them.
 * Changes of place and visibility run on the window's own thread through Place:
 * WM_WINDOWPOSCHANGING may alter the request, Apply writes it into the record and turns the flags
 * into a report of what changed, and repainting, WM_WINDOWPOSCHANGED and the screen follow from
 * that. The window lock is held while records are read or written, not while messages are sent. A
 * child's rectangle counts from its parent's client area.
 */
#include <algorithm>

#include "platform/window/Focus.h"
#include "platform/window/Painting.h"
#include "platform/window/Rect.h"
#include "platform/window/Screen.h"
#include "platform/window/Surface.h"
#include "platform/window/WindowCall.h"

namespace {

void PutInOrder(const LockedWindows& windows, const WindowRecord& record, HWND insertAfter) {
    std::vector<HWND>& siblings = record.parent ? windows.Find(record.parent)->children : windows.TopLevel();
    // Taken out before the place is sought, since erasing invalidates iterators. A window told to
    // stand after itself is therefore not found and goes to the end.
    std::erase(siblings, record.handle);
    auto place = siblings.end();
    // The list runs from bottom to top. With A, B, C, putting A after B gives B, A, C. HWND_TOP is
    // null and matches no sibling, so it leaves the place at the end, over all the others.
    if (insertAfter == HWND_BOTTOM) {
        place = siblings.begin();
    } else if (const auto after = std::find(siblings.begin(), siblings.end(), insertAfter);
               after != siblings.end()) {
        place = after + 1;
    }
    siblings.insert(place, record.handle);
}

// Puts a position into effect; its flags then tell what has changed.
bool Apply(WINDOWPOS& position) {
    const LockedWindows windows;
    WindowRecord* record = windows.Find(position.hwnd);
    if (!record) return false;
    const RECT before = record->rectangle;
    // What the caller wants kept is filled in from the record, so the handlers of
    // WM_WINDOWPOSCHANGED read real values in every field.
    if (position.flags & SWP_NOMOVE) {
        position.x = before.left;
        position.y = before.top;
    }
    if (position.flags & SWP_NOSIZE) {
        position.cx = before.right - before.left;
        position.cy = before.bottom - before.top;
    }
    position.cx = std::max(position.cx, 0);
    position.cy = std::max(position.cy, 0);
    RECT& after = record->rectangle;
    after = {position.x, position.y, position.x + position.cx, position.y + position.cy};
    if (!(position.flags & SWP_NOZORDER)) PutInOrder(windows, *record, position.hwndInsertAfter);
    if (position.flags & SWP_SHOWWINDOW) record->style |= WS_VISIBLE;
    if (position.flags & SWP_HIDEWINDOW) record->style &= ~WS_VISIBLE;

    const RECT client = ClientRectOf(*record);
    // The client size is compared on its own, because a changed frame can alter it while the outer
    // size stays the same.
    const SIZE told = std::exchange(record->clientSize, SIZE{client.right, client.bottom});
    const bool moved = before.left != after.left || before.top != after.top;
    const bool sized = before.right - before.left != position.cx || before.bottom - before.top != position.cy;
    // Flags are only added here. A window at (10, 10, 110, 60) that is put at 10, 10 with size 120
    // by 50 has only been sized: it gains SWP_NOMOVE and SWP_NOCLIENTMOVE, but not SWP_NOSIZE.
    position.flags |= (moved ? 0 : SWP_NOMOVE | SWP_NOCLIENTMOVE) | (sized ? 0 : SWP_NOSIZE) |
                      (told.cx == client.right && told.cy == client.bottom ? SWP_NOCLIENTSIZE : 0);
    return true;
}

// A list, calendar or menu that is open over the window would stay behind; it closes when it loses the
// capture.
void ClosePopupOver(HWND topLevel) {
    const HWND capture = GetCapture();
    if (capture && GetWindow(capture, GW_OWNER) == topLevel) ReleaseCapture();
}

// Whatever is shown again is painted anew.
void DropPictures(const LockedWindows& windows, WindowRecord& record,
                  std::vector<std::shared_ptr<Surface>>& dropped) {
    // Moved to the caller's list instead of being reset, so that no surface is destroyed under the
    // lock.
    dropped.push_back(std::move(record.surface));
    for (const HWND child : record.children) DropPictures(windows, *windows.Find(child), dropped);
}

void DropPictures(HWND window) {
    // Locals are destroyed in reverse order, so this must be declared before the lock to outlive
    // it.
    std::vector<std::shared_ptr<Surface>> dropped;  // let go without the lock
    const LockedWindows windows;
    if (WindowRecord* record = windows.Find(window)) DropPictures(windows, *record, dropped);
}

void Place(WINDOWPOS position) {
    constexpr UINT nothing = SWP_NOMOVE | SWP_NOSIZE | SWP_NOZORDER | SWP_NOCLIENTSIZE;
    constexpr UINT always = SWP_SHOWWINDOW | SWP_HIDEWINDOW | SWP_FRAMECHANGED;
    if (!(position.flags & SWP_NOSENDCHANGING)) {
        // The handler gets a pointer to this function's own copy, and what it writes there is what
        // Apply uses.
        CallWindow(position.hwnd, WM_WINDOWPOSCHANGING, 0, reinterpret_cast<LPARAM>(&position));
    }
    if (!Apply(position)) return;
    // Putting a window where it already stands ends here, without a message. Order is not
    // compared, so a call without SWP_NOZORDER goes on even if the order stays the same.
    if ((position.flags & nothing) == nothing && !(position.flags & always)) return;

    const bool shown = position.flags & SWP_SHOWWINDOW;
    // A move or a new order alone does not ask for painting.
    if (shown || !(position.flags & SWP_NOSIZE) || position.flags & SWP_FRAMECHANGED) {
        RedrawWindow(position.hwnd, nullptr, nullptr,
                     RDW_INVALIDATE | RDW_ERASE | RDW_FRAME | (shown ? RDW_ALLCHILDREN : 0));
    }
    constexpr UINT stays = SWP_NOMOVE | SWP_NOSIZE;
    if ((position.flags & stays) != stays) ClosePopupOver(position.hwnd);
    CallWindow(position.hwnd, WM_WINDOWPOSCHANGED, 0, reinterpret_cast<LPARAM>(&position));
    if (position.flags & SWP_HIDEWINDOW) DropPictures(position.hwnd);
    // The screen hears of the top-level window, even when it was a child that changed.
    TheScreen().WindowChanged(GetAncestor(position.hwnd, GA_ROOT));
}

BOOL Show(HWND window, int command) {
    const bool show = command != SW_HIDE;
    const bool before = GetWindowLongPtrW(window, GWL_STYLE) & WS_VISIBLE;
    if (show != before) {
        std::optional<LeavingWindow> leaving;
        // Made before WM_SHOWWINDOW is sent and kept until the block ends, so it spans the whole
        // hiding.
        if (!show) leaving.emplace(window);
        CallWindow(window, WM_SHOWWINDOW, show, 0);
        Place({.hwnd = window,
               .flags = SWP_NOMOVE | SWP_NOSIZE | SWP_NOZORDER | (show ? SWP_SHOWWINDOW : SWP_HIDEWINDOW)});
    }
    const bool activates = show && command != SW_SHOWNA && command != SW_SHOWNOACTIVATE &&
                           !(GetWindowLongPtrW(window, GWL_EXSTYLE) & WS_EX_NOACTIVATE);
    // The handlers may have destroyed the window by now. This also runs for a window that was
    // visible already, so showing it again can still activate it.
    if (activates && IsWindow(window) && !GetAncestor(window, GA_PARENT)) SetActiveWindow(window);
    return before;
}

BOOL Enable(HWND window, BOOL enable) {
    const bool disabled = GetWindowLongPtrW(window, GWL_STYLE) & WS_DISABLED;
    if (disabled != !enable) {
        std::optional<LeavingWindow> leaving;
        if (!enable) leaving.emplace(window);
        {
            const LockedWindows windows;
            // The test above found the opposite of the wanted state, so flipping the bit sets it
            // right.
            if (WindowRecord* record = windows.Find(window)) record->style ^= WS_DISABLED;
        }
        CallWindow(window, WM_ENABLE, enable != FALSE, 0);
    }
    return disabled;
}

}  // namespace

BOOL SetWindowPos(HWND window, HWND insertAfter, int x, int y, int width, int height, UINT flags) {
    return RunOnThreadOf(window, [&] {
        // ShowWindow makes the focus leave and sends WM_SHOWWINDOW, which Place does not do. The
        // flag is then taken out so that Place does not hide the window a second time.
        if (flags & SWP_HIDEWINDOW) ShowWindow(window, SW_HIDE);
        Place({window, insertAfter, x, y, width, height, flags & ~SWP_HIDEWINDOW});
    });
}

BOOL MoveWindow(HWND window, int x, int y, int width, int height, BOOL repaint) {
    return SetWindowPos(window, nullptr, x, y, width, height,
                        SWP_NOZORDER | SWP_NOACTIVATE | (repaint ? 0 : SWP_NOREDRAW));
}

BOOL ShowWindow(HWND window, int command) {
    // Stays FALSE for a dead window, as the work never runs then.
    BOOL before = FALSE;
    RunOnThreadOf(window, [&] { before = Show(window, command); });
    return before;
}

BOOL EnableWindow(HWND window, BOOL enable) {
    BOOL before = FALSE;
    RunOnThreadOf(window, [&] { before = Enable(window, enable); });
    return before;
}

BOOL IsWindowVisible(HWND window) {
    return LockedWindows().IsVisible(window);
}

BOOL IsWindowEnabled(HWND window) {
    return IsWindow(window) && !(GetWindowLongPtrW(window, GWL_STYLE) & WS_DISABLED);
}

BOOL GetWindowRect(HWND window, RECT* rect) {
    const LockedWindows windows;
    const WindowRecord* record = windows.Find(window);
    if (!record) return FALSE;
    // A child at (10, 5) in a parent whose client area starts at (100, 80) on the screen is
    // reported at (110, 85).
    const POINT origin = record->parent ? windows.ClientOrigin(record->parent) : POINT();
    *rect = record->rectangle;
    return OffsetRect(rect, origin.x, origin.y);
}

BOOL GetClientRect(HWND window, RECT* rect) {
    const LockedWindows windows;
    const WindowRecord* record = windows.Find(window);
    if (!record) return FALSE;
    *rect = ClientRectOf(*record);
    return TRUE;
}

BOOL ClientToScreen(HWND window, POINT* point) {
    MapWindowPoints(window, nullptr, point, 1);
    return IsWindow(window);
}

BOOL ScreenToClient(HWND window, POINT* point) {
    MapWindowPoints(nullptr, window, point, 1);
    return IsWindow(window);
}

int MapWindowPoints(HWND from, HWND to, POINT* points, UINT count) {
    // One lock covers both origins, so no window can move between the two readings.
    const LockedWindows windows;
    const POINT start = from ? windows.ClientOrigin(from) : POINT();
    const POINT end = to ? windows.ClientOrigin(to) : POINT();
    // From an origin of (100, 100) to one of (30, 40) the way is (70, 60), and the point (5, 5)
    // becomes (75, 65).
    const POINT way{start.x - end.x, start.y - end.y};
    for (UINT i = 0; i < count; ++i) points[i] = {points[i].x + way.x, points[i].y + way.y};
    return static_cast<int>(MAKELPARAM(way.x, way.y));
}

int ScrollWindowEx(HWND window, int x, int y, const RECT*, const RECT*, void*, RECT* update, UINT flags) {
    if (flags & SW_SCROLLCHILDREN) {
        for (const HWND child : ChildrenOf(window)) {
            RECT rect;
            GetWindowRect(child, &rect);
            // A rectangle is mapped as its two corners. SetWindowPos wants a child's place in
            // client coordinates: with y of -16, a child at (10, 40) goes to (10, 24).
            MapWindowPoints(nullptr, window, reinterpret_cast<POINT*>(&rect), 2);
            SetWindowPos(child, nullptr, rect.left + x, rect.top + y, 0, 0,
                         SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
        }
    }
    // No pixels are shifted; the whole client area is painted again, which is why the scroll and
    // clip rectangles go unused and the update rectangle is the full client area.
    InvalidateRect(window, nullptr, TRUE);
    if (update) GetClientRect(window, update);
    return 1;
}
