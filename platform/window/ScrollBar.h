#pragma once

#include "platform/window/Window.h"

// The scroll bars in a window's frame (WS_HSCROLL, WS_VSCROLL). They are drawn and tracked by DefWindowProcW
// and tell their window WM_HSCROLL or WM_VSCROLL; the window scrolls and sets the new position.

inline constexpr int SB_HORZ = 0;
inline constexpr int SB_VERT = 1;
inline constexpr int SB_BOTH = 3;

// In the low word of WM_HSCROLL and WM_VSCROLL; the last parameter is 0.
inline constexpr int SB_LINEUP = 0;
inline constexpr int SB_LINELEFT = 0;
inline constexpr int SB_LINEDOWN = 1;
inline constexpr int SB_LINERIGHT = 1;
inline constexpr int SB_PAGEUP = 2;
inline constexpr int SB_PAGELEFT = 2;
inline constexpr int SB_PAGEDOWN = 3;
inline constexpr int SB_PAGERIGHT = 3;
inline constexpr int SB_THUMBPOSITION = 4;  // the position in the high word, whole in nTrackPos
inline constexpr int SB_THUMBTRACK = 5;
inline constexpr int SB_TOP = 6;
inline constexpr int SB_LEFT = 6;
inline constexpr int SB_BOTTOM = 7;
inline constexpr int SB_RIGHT = 7;
inline constexpr int SB_ENDSCROLL = 8;

inline constexpr UINT SIF_RANGE = 0x0001;
inline constexpr UINT SIF_PAGE = 0x0002;
inline constexpr UINT SIF_POS = 0x0004;
inline constexpr UINT SIF_DISABLENOSCROLL = 0x0008;  // a bar without need is disabled, not hidden
inline constexpr UINT SIF_TRACKPOS = 0x0010;
inline constexpr UINT SIF_ALL = SIF_RANGE | SIF_PAGE | SIF_POS | SIF_TRACKPOS;

struct SCROLLINFO {
    UINT cbSize = sizeof(SCROLLINFO);
    UINT fMask = 0;
    int nMin = 0;
    int nMax = 100;
    UINT nPage = 0;
    int nPos = 0;
    int nTrackPos = 0;  // while the thumb is dragged
};

// The position as it is now, inside its limits. The bar is shown when there is something to scroll, and
// hidden when not, which changes the client area (WM_SIZE).
int SetScrollInfo(HWND window, int bar, const SCROLLINFO* info, BOOL redraw);
// The same for a content of this length, of which the window shows `visible` from `position` on.
void FitScrollBar(HWND window, int bar, int length, int visible, int position, UINT moreFlags = 0);
BOOL GetScrollInfo(HWND window, int bar, SCROLLINFO* info);
int SetScrollPos(HWND window, int bar, int position, BOOL redraw);  // the position before
int GetScrollPos(HWND window, int bar);
BOOL ShowScrollBar(HWND window, int bar, BOOL show);

// Where WM_HSCROLL or WM_VSCROLL with this code leads; an arrow scrolls by `line`. It may lie outside the
// range.
int PositionAfterScroll(HWND window, int bar, int code, int line = 1);
// How many lines WM_MOUSEWHEEL with this first parameter scrolls down.
int LinesOfWheel(WPARAM wParam);

// Follows the mouse from a press at this point of the screen, until its release; FALSE when no scroll bar of
// the window is there. For windows that have the capture already, as opened lists do: they have it again
// afterwards.
BOOL TrackScrollBar(HWND window, POINT point);
