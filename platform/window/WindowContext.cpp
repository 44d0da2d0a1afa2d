/*
 * Makes the device contexts that draw on windows, for drawing at any time and for painting. A
 * context carries a clip counted from the window's outer corner, frame included. BeginPaint takes
 * the pending request, has the frame painted, then the background, and hands out the context that
 * EndPaint releases.
 */
#include "platform/window/DeviceContext.h"
#include "platform/window/PaintQueue.h"
#include "platform/window/Rect.h"
#include "platform/window/WindowCall.h"
#include "platform/window/WindowSurface.h"

// The contexts that draw on windows.

namespace {

HDC ContextOn(HWND window, const RECT* area, bool whole) {
    POINT origin;
    RECT clip;
    {
        const LockedWindows windows;
        const WindowRecord* record = windows.Find(window);
        if (!record) return nullptr;
        const RECT frame = FrameOf(*record);
        clip = ClientRectOf(*record);
        if (whole) {
            // With a frame of 3 on each side and a client area of 100 by 50, the whole window
            // gives (0, 0, 106, 56); the client area alone gives (3, 3, 103, 53) below.
            clip = {0, 0, clip.right + frame.left + frame.right, clip.bottom + frame.top + frame.bottom};
        } else {
            // The area counts from the client corner, so it has to be cut before the clip is
            // shifted by the frame.
            if (area) IntersectRect(&clip, &clip, area);
            origin = {frame.left, frame.top};
            OffsetRect(&clip, origin.x, origin.y);
        }
    }
    return AddContext(std::make_shared<DeviceContext>(window, origin, clip));
}

// What was there before would shine through a background that is not filled.
void ClearBehind(HDC dc, HWND window) {
    const auto context = FindContext(dc);
    const auto surface = context ? SurfaceOf(window) : nullptr;
    if (surface) surface->Fill(context->state.clip, 0);
}

// What the frame leaves transparent would show what the window had there when it was larger.
void ClearFrame(HWND window) {
    RECT whole;
    RECT client;
    {
        const LockedWindows windows;
        const WindowRecord* record = windows.Find(window);
        if (!record) return;
        const RECT frame = FrameOf(*record);
        client = ClientRectOf(*record);
        whole = {0, 0, client.right + frame.left + frame.right, client.bottom + frame.top + frame.bottom};
        OffsetRect(&client, frame.left, frame.top);
    }
    if (EqualRect(&whole, &client)) return;
    const auto surface = SurfaceForDrawing(window);
    if (!surface) return;
    // Four strips that do not overlap: above and below over the full width, then left and right
    // between them. The client area keeps its picture.
    surface->Fill({0, 0, whole.right, client.top}, 0);
    surface->Fill({0, client.bottom, whole.right, whole.bottom}, 0);
    surface->Fill({0, client.top, client.left, client.bottom}, 0);
    surface->Fill({client.right, client.top, whole.right, client.bottom}, 0);
}

}  // namespace

HDC GetDC(HWND window) {
    return window ? ContextOn(window, nullptr, false) : CreateCompatibleDC(nullptr);
}

HDC GetWindowDC(HWND window) {
    return window ? ContextOn(window, nullptr, true) : CreateCompatibleDC(nullptr);
}

HDC BeginPaint(HWND window, PAINTSTRUCT* paint) {
    const PaintRequest request = TakePaintRequest(window).value_or(PaintRequest());
    if (request.frame) {
        // Has to come before WM_NCPAINT, or it would wipe out the frame just drawn.
        ClearFrame(window);
        CallWindow(window, WM_NCPAINT, 1, 0);
    }
    *paint = {.hdc = ContextOn(window, &request.area, false), .fErase = FALSE, .rcPaint = request.area};
    if (request.erase) {
        ClearBehind(paint->hdc, window);
        // An answer of 0 means the background was not filled; fErase then tells the painting code
        // to do it.
        paint->fErase = !CallWindow(window, WM_ERASEBKGND, reinterpret_cast<WPARAM>(paint->hdc), 0);
    }
    return paint->hdc;
}

BOOL EndPaint(HWND window, const PAINTSTRUCT* paint) {
    return ReleaseDC(window, paint->hdc);
}
