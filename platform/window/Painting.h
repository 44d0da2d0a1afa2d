#pragma once

#include "platform/window/Gdi.h"

// Painting on demand. What is invalid is painted by WM_PAINT when no other message but timers is waiting, and
// a window that has been asked once counts as painted, whatever its handler does. Every window has a picture
// of its own; the pictures of a top-level window and of those in it are put together over each other, so
// nothing needs painting only because a window above it moved or went.

// Null stands for the whole client area. A window that is not visible has nothing to paint until it is shown.
BOOL InvalidateRect(HWND window, const RECT* rect, BOOL erase);
// Paints what is invalid in the window and those in it now.
BOOL UpdateWindow(HWND window);

inline constexpr UINT RDW_INVALIDATE = 0x0001;
inline constexpr UINT RDW_ERASE = 0x0004;
inline constexpr UINT RDW_ALLCHILDREN = 0x0080;
inline constexpr UINT RDW_UPDATENOW = 0x0100;
inline constexpr UINT RDW_FRAME = 0x0400;
BOOL RedrawWindow(HWND window, const RECT* rect, void* region, UINT flags);

// --- in WM_PAINT ---

struct PAINTSTRUCT {
    HDC hdc = nullptr;
    BOOL fErase = FALSE;  // the background is still to be painted: WM_ERASEBKGND has answered 0
    RECT rcPaint;
};

// Paints frame and background as far as they are invalid, and gives a context that draws inside the invalid
// area only. What was painted there before is gone when the background is invalid: a window that fills
// nothing shows its parent.
HDC BeginPaint(HWND window, PAINTSTRUCT* paint);
BOOL EndPaint(HWND window, const PAINTSTRUCT* paint);
