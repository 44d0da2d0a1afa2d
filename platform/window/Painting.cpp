/*
 * Turns calls for repainting into entries of the paint queue and, on demand, works them off at
 * once. InvalidateRect and UpdateWindow are both RedrawWindow with certain flags. RedrawWindow
 * does its work on the window's own thread, since WindowThread::Current() has to be the one whose
 * queue serves that window.
 */
#include "platform/window/Painting.h"

#include "platform/window/PaintQueue.h"
#include "platform/window/Rect.h"
#include "platform/window/Screen.h"
#include "platform/window/WindowCall.h"
#include "platform/window/WindowThread.h"

namespace {

// What an invalidation asks of the window; nothing for one that nobody sees.
std::optional<PaintRequest> RequestFor(HWND window, const RECT* rect, UINT flags) {
    // The lock lasts until the request is returned, so adding to the queue happens without it.
    const LockedWindows windows;
    const WindowRecord* record = windows.Find(window);
    if (!record || !windows.IsVisible(window)) return {};
    PaintRequest request{
        .area = ClientRectOf(*record), .erase = (flags & RDW_ERASE) != 0, .frame = (flags & RDW_FRAME) != 0};
    if (rect) IntersectRect(&request.area, &request.area, rect);
    // A rectangle outside the client area still counts when the frame is to be painted.
    if (IsRectEmpty(&request.area) && !request.frame) return {};
    return request;
}

void Invalidate(HWND window, const RECT* rect, UINT flags) {
    if (const auto request = RequestFor(window, rect, flags))
        WindowThread::Current().painting.Add(window, *request);
    if (!(flags & RDW_ALLCHILDREN)) return;
    // The rectangle is in the parent's coordinates, so children are invalidated whole.
    for (const HWND child : ChildrenOf(window)) Invalidate(child, nullptr, flags);
}

void PaintNow(HWND window) {
    // Parents paint before their children, and children are visited even if the parent has nothing
    // to paint.
    if (WindowThread::Current().painting.Find(window)) CallWindow(window, WM_PAINT, 0, 0);
    for (const HWND child : ChildrenOf(window)) PaintNow(child);
}

}  // namespace

BOOL RedrawWindow(HWND window, const RECT* rect, void*, UINT flags) {
    return RunOnThreadOf(window, [&] {
        // Comes first, so that one call with both flags paints the new area too.
        if (flags & RDW_INVALIDATE) Invalidate(window, rect, flags);
        if (flags & RDW_UPDATENOW) {
            PaintNow(window);
            TheScreen().ShowPictures();
        }
    });
}

BOOL InvalidateRect(HWND window, const RECT* rect, BOOL erase) {
    return RedrawWindow(window, rect, nullptr, RDW_INVALIDATE | (erase ? RDW_ERASE : 0));
}

BOOL UpdateWindow(HWND window) {
    return RedrawWindow(window, nullptr, nullptr, RDW_UPDATENOW);
}
