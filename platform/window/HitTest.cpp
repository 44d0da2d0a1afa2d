#include "platform/window/HitTest.h"

#include <ranges>

#include "platform/system/Thread.h"
#include "platform/window/Rect.h"
#include "platform/window/WindowCall.h"

namespace {

// Whether the point is in the window, and in its client area, where the windows in it are.
struct Inside {
    bool window = false;
    bool client = false;
};

Inside Contains(HWND window, POINT point) {
    const LockedWindows windows;
    const WindowRecord* record = windows.Find(window);
    if (!record || !(record->style & WS_VISIBLE) || record->style & WS_DISABLED) return {};
    const POINT origin = windows.ClientOrigin(window);
    const RECT frame = FrameOf(*record);
    RECT client = ClientRectOf(*record);
    OffsetRect(&client, origin.x, origin.y);
    const RECT whole{client.left - frame.left, client.top - frame.top, client.right + frame.right,
                     client.bottom + frame.bottom};
    return {PtInRect(&whole, point) != FALSE, PtInRect(&client, point) != FALSE};
}

Hit HitTestIn(HWND window, POINT point) {
    const Inside inside = Contains(window, point);
    if (!inside.window) return {};
    if (inside.client) {
        const auto children = ChildrenOf(window);
        for (const HWND child : std::views::reverse(children)) {
            if (const Hit hit = HitTestIn(child, point); hit.window) return hit;
        }
    }
    const LRESULT code = CallWindow(window, WM_NCHITTEST, 0, MAKELPARAM(point.x, point.y));
    return code == HTTRANSPARENT ? Hit() : Hit{window, code};
}

}  // namespace

Hit HitTest(HWND topLevel, POINT point) {
    if (topLevel) return HitTestIn(topLevel, point);
    std::vector<HWND> own;
    {
        const LockedWindows windows;
        for (const HWND window : windows.TopLevel()) {
            if (windows.Find(window)->threadId == GetCurrentThreadId()) own.push_back(window);
        }
    }
    for (const HWND window : std::views::reverse(own)) {
        if (const Hit hit = HitTestIn(window, point); hit.window) return hit;
    }
    return {};
}
