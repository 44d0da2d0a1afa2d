/*
 * Keeps range, page and position of a window's two scroll bars in its record and the window's
 * style in step with them. Setting goes through SetScrollInfo to the window's thread, where
 * SetInfo merges the values under the lock, then shows or hides the bar and paints it. Reading
 * takes the same lock on the caller's thread. PositionAfterScroll and LinesOfWheel only calculate;
 * the window has to set the result itself.
 */
#include "platform/window/ScrollBar.h"

#include <algorithm>

#include "platform/window/Input.h"
#include "platform/window/ScrollBarView.h"
#include "platform/window/WindowCall.h"

namespace {

// Calls `work` with the bar's values. False for a dead window or another kind of bar.
template <class Work>
bool WithBar(HWND window, int bar, Work work) {
    const LockedWindows windows;
    WindowRecord* record = windows.Find(window);
    // SB_BOTH is refused too: its value 3 is no index of a single bar.
    if (!record || (bar != SB_HORZ && bar != SB_VERT)) return false;
    work(record->scrollBars[static_cast<std::size_t>(bar)]);
    return true;
}

// Takes over the fields named in the mask and then restores the limits, in this order: the page
// depends on the range, and the position on both.
void Take(SCROLLINFO& bar, const SCROLLINFO& values) {
    if (values.fMask & SIF_RANGE) {
        bar.nMin = values.nMin;
        bar.nMax = std::max(values.nMin, values.nMax);
    }
    if (values.fMask & SIF_PAGE) bar.nPage = values.nPage;
    if (values.fMask & SIF_POS) bar.nPos = values.nPos;
    // In 64 bits, since the full range of int has more values than an int can count. For 0 to 99
    // it is 100, and a page of 150 is cut to that.
    const std::int64_t range = std::int64_t{bar.nMax} - bar.nMin + 1;
    bar.nPage = static_cast<UINT>(std::min(std::int64_t{bar.nPage}, range));
    bar.nPos = std::clamp(bar.nPos, bar.nMin, bar.nMin + ScrollWay(bar));
}

int SetInfo(HWND window, int bar, const SCROLLINFO& values, bool redraw) {
    int position = 0;
    bool needed = false;
    const bool found = WithBar(window, bar, [&](SCROLLINFO& info) {
        Take(info, values);
        position = info.nPos;
        needed = ScrollWay(info) > 0;
    });
    if (!found) return 0;
    // Done after WithBar has returned and given up the lock, because a new style can send the
    // window messages whose handlers ask for the bars again. A change of position alone neither
    // shows nor hides the bar.
    if (values.fMask & (SIF_RANGE | SIF_PAGE))
        ShowScrollBar(window, bar, needed || values.fMask & SIF_DISABLENOSCROLL);
    if (redraw) PaintScrollBar(window, bar);
    return position;
}

}  // namespace

int SetScrollInfo(HWND window, int bar, const SCROLLINFO* info, BOOL redraw) {
    int position = 0;
    RunOnThreadOf(window, [&] { position = SetInfo(window, bar, *info, redraw); });
    return position;
}

void FitScrollBar(HWND window, int bar, int length, int visible, int position, UINT moreFlags) {
    // The maximum is the last unit itself: a length of 100 gives 0 to 99. No content gives 0 to 0.
    const SCROLLINFO info{.fMask = SIF_RANGE | SIF_PAGE | SIF_POS | moreFlags,
                          .nMin = 0,
                          .nMax = std::max(length - 1, 0),
                          .nPage = static_cast<UINT>(std::max(visible, 0)),
                          .nPos = position};
    SetScrollInfo(window, bar, &info, TRUE);
}

BOOL GetScrollInfo(HWND window, int bar, SCROLLINFO* info) {
    return WithBar(window, bar, [&](const SCROLLINFO& values) {
        if (info->fMask & SIF_RANGE) {
            info->nMin = values.nMin;
            info->nMax = values.nMax;
        }
        if (info->fMask & SIF_PAGE) info->nPage = values.nPage;
        if (info->fMask & SIF_POS) info->nPos = values.nPos;
        if (info->fMask & SIF_TRACKPOS) {
            // In the stored values SIF_TRACKPOS marks that nTrackPos counts; without it the plain
            // position is the answer. Take leaves the stored mask alone, so setting values does
            // not remove the mark.
            info->nTrackPos = values.fMask & SIF_TRACKPOS ? values.nTrackPos : values.nPos;
        }
    });
}

int SetScrollPos(HWND window, int bar, int position, BOOL redraw) {
    const int before = GetScrollPos(window, bar);
    const SCROLLINFO info{.fMask = SIF_POS, .nPos = position};
    SetScrollInfo(window, bar, &info, redraw);
    return before;
}

int GetScrollPos(HWND window, int bar) {
    SCROLLINFO info{.fMask = SIF_POS};
    return GetScrollInfo(window, bar, &info) ? info.nPos : 0;
}

BOOL ShowScrollBar(HWND window, int bar, BOOL show) {
    // Each bit is left out only for the other bar, so SB_BOTH gets both.
    const std::intptr_t bits = (bar != SB_VERT ? WS_HSCROLL : 0) | (bar != SB_HORZ ? WS_VSCROLL : 0);
    const std::intptr_t style = GetWindowLongPtrW(window, GWL_STYLE);
    const std::intptr_t wanted = show ? style | bits : style & ~bits;
    if (wanted != style) SetWindowLongPtrW(window, GWL_STYLE, wanted);
    return IsWindow(window);
}

int PositionAfterScroll(HWND window, int bar, int code, int line) {
    SCROLLINFO info{.fMask = SIF_ALL};
    // For a dead window the defaults of SCROLLINFO remain, and the calculation starts from 0.
    GetScrollInfo(window, bar, &info);
    switch (code) {
        case SB_LINEUP: return info.nPos - line;
        case SB_LINEDOWN: return info.nPos + line;
        case SB_PAGEUP: return info.nPos - static_cast<int>(info.nPage);
        case SB_PAGEDOWN: return info.nPos + static_cast<int>(info.nPage);
        case SB_THUMBPOSITION:
        case SB_THUMBTRACK: return info.nTrackPos;
        case SB_TOP: return info.nMin;
        case SB_BOTTOM: return info.nMax;
        // SB_ENDSCROLL arrives here and moves nothing.
        default: return info.nPos;
    }
}

int LinesOfWheel(WPARAM wParam) {
    UINT lines = 0;
    SystemParametersInfoW(SPI_GETWHEELSCROLLLINES, 0, &lines, 0);
    // The cast brings back the sign, and turning the wheel away from the user gives a negative
    // result: 120 with 3 lines is -3. Multiplying first keeps small turns: -40 with 3 lines is 1,
    // where dividing first would give 0.
    return -static_cast<SHORT>(HIWORD(wParam)) * static_cast<int>(lines) / WHEEL_DELTA;
}
