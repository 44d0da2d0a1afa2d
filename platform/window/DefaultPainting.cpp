/*
 * Supplies the default reaction to painting messages, and DefaultPainting chooses among the
 * helpers. An empty result means that the message is not one of these. Helpers that read a
 * window's record copy what they need and release the lock before they draw.
 */
#include "platform/window/DefaultPainting.h"

#include "platform/window/Painting.h"
#include "platform/window/ScrollBarView.h"
#include "platform/window/Theme.h"
#include "platform/window/WindowRecord.h"

namespace {

// Draws nothing itself, but the pair marks the area as painted; without it WM_PAINT would come
// again and again.
void Paint(HWND window) {
    PAINTSTRUCT paint;
    BeginPaint(window, &paint);
    EndPaint(window, &paint);
}

// Answers nonzero only if the area was filled. A class without a brush gives 0, so the background
// counts as not erased.
LRESULT EraseBackground(HWND window, HDC dc) {
    HBRUSH brush = nullptr;
    {
        const LockedWindows windows;
        if (const WindowRecord* record = windows.Find(window))
            brush = record->windowClass->description.hbrBackground;
    }
    RECT area;
    return brush && GetClipBox(dc, &area) && FillRect(dc, &area, brush);
}

LRESULT Print(HWND window, WPARAM dc, LPARAM flags) {
    // Sent to the window, so its own handlers do the drawing; the background comes first, or it
    // would cover the content.
    if (flags & PRF_ERASEBKGND) SendMessageW(window, WM_ERASEBKGND, dc, 0);
    if (flags & PRF_CLIENT) SendMessageW(window, WM_PRINTCLIENT, dc, flags);
    return 0;
}

LRESULT UsualColors(HDC dc, int text, int back) {
    SetTextColor(dc, GetSysColor(text));
    SetBkColor(dc, GetSysColor(back));
    return reinterpret_cast<LRESULT>(GetSysColorBrush(back));
}

}  // namespace

// What else the frame takes stays transparent.
void DrawFrameLine(HWND window, COLORREF color) {
    RECT line;
    {
        const LockedWindows windows;
        const WindowRecord* record = windows.Find(window);
        const int edge = record ? FrameOf(*record).left : 0;
        if (edge == 0) return;
        const RECT& place = record->rectangle;
        // Runs along the innermost pixel of the frame: a window of 200 by 100 with an edge of 3
        // gives {2, 2, 198, 98}. The left edge's width stands for all four sides.
        line = {edge - 1, edge - 1, place.right - place.left - edge + 1, place.bottom - place.top - edge + 1};
    }
    const HDC dc = GetWindowDC(window);
    FrameWith(dc, line, color);
    ReleaseDC(window, dc);
}

std::optional<LRESULT> DefaultPainting(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    const auto dc = reinterpret_cast<HDC>(wParam);
    switch (message) {
        case WM_PAINT: Paint(window); return 0;
        case WM_NCPAINT:
            DrawFrameLine(window, GetSysColor(COLOR_BTNSHADOW));
            PaintScrollBars(window);
            return 0;
        case WM_ERASEBKGND: return EraseBackground(window, dc);
        case WM_PRINT: return Print(window, wParam, lParam);
        case WM_CTLCOLOREDIT:
        case WM_CTLCOLORLISTBOX: return UsualColors(dc, COLOR_WINDOWTEXT, COLOR_WINDOW);
        case WM_CTLCOLORBTN:
        case WM_CTLCOLORDLG:
        case WM_CTLCOLORSCROLLBAR:
        case WM_CTLCOLORSTATIC: return UsualColors(dc, COLOR_BTNTEXT, COLOR_BTNFACE);
        default: return {};
    }
}
