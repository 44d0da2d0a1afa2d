/*
 * Works out where the parts of a window's scroll bar are and paints them. ViewOfScrollBar reads
 * the window's record under the lock and gives back a view of its own, so painting and hit tests
 * go on after the lock is gone. PartAt turns a distance along the bar into a part, PositionAt
 * turns a moved thumb into a scroll position. A view is not kept up to date: after a change of the
 * record a new one must be asked for.
 */
#include "platform/window/ScrollBarView.h"

#include <algorithm>

#include "platform/window/Theme.h"
#include "platform/window/WindowRecord.h"

namespace {

constexpr COLORREF trackColor = RGB(240, 240, 240);
constexpr COLORREF thumbColor = RGB(200, 200, 200);
constexpr COLORREF heldColor = RGB(140, 140, 140);
constexpr COLORREF arrowColor = RGB(80, 80, 80);
constexpr COLORREF disabledColor = RGB(190, 190, 190);
constexpr int shortestThumb = 12;

// A stretch of the bar, as a rectangle.
RECT Stretch(const ScrollBarView& view, int start, int length) {
    const RECT& place = view.place;
    return view.vertical ? RECT{place.left, place.top + start, place.right, place.top + start + length}
                         : RECT{place.left + start, place.top, place.left + start + length, place.bottom};
}

void PaintArrow(HDC dc, const ScrollBarView& view, const RECT& rect, Arrow arrow, bool pressed) {
    if (pressed) FillWith(dc, rect, heldColor);
    DrawArrow(dc, rect, arrow, view.enabled ? arrowColor : disabledColor);
}

}  // namespace

int ScrollWay(const SCROLLINFO& info) {
    // The last page already shows the end, so the way is shorter than the range: 0 to 99 with a
    // page of 20 ends at 80. A page of 0 counts like one of 1. In 64 bits neither subtraction can
    // overflow.
    const std::int64_t last =
        std::int64_t{info.nMax} - std::max(std::int64_t{info.nPage} - 1, std::int64_t{0});
    return static_cast<int>(std::clamp(last - info.nMin, std::int64_t{0}, std::int64_t{0x7FFFFFFF}));
}

// The arrows are tested before the thumb, and a disabled bar has no parts at all, so a press on it
// scrolls nothing.
ScrollBarPart ScrollBarView::PartAt(int distance) const {
    if (!enabled || distance < 0 || distance >= length) return ScrollBarPart::None;
    if (distance < arrow) return ScrollBarPart::LineBack;
    if (distance >= length - arrow) return ScrollBarPart::LineOn;
    if (distance < thumbStart) return ScrollBarPart::PageBack;
    return distance < thumbStart + thumbLength ? ScrollBarPart::Thumb : ScrollBarPart::PageOn;
}

// The reverse of how ViewOfScrollBar places the thumb, rounded to the nearest position by adding
// half of `free`. With a length of 117, arrows of 17, a thumb of 16 and a way of 80, `free` is 67.
// A start of 50 is 33 pixels along, and (33 * 80 + 33) / 67 gives 39.
int ScrollBarView::PositionAt(int start, const SCROLLINFO& info) const {
    const std::int64_t free = length - 2 * arrow - thumbLength;
    if (free <= 0) return info.nMin;
    const std::int64_t moved = std::clamp<std::int64_t>(start - arrow, 0, free);
    return static_cast<int>(info.nMin + (moved * ScrollWay(info) + free / 2) / free);
}

std::optional<ScrollBarView> ViewOfScrollBar(HWND window, int bar) {
    const LockedWindows windows;
    const WindowRecord* record = windows.Find(window);
    ScrollBarView view;
    view.vertical = bar == SB_VERT;
    if (!record || !(record->style & (view.vertical ? WS_VSCROLL : WS_HSCROLL))) return {};
    const RECT client = ClientRectOf(*record);
    const RECT frame = FrameOf(*record);
    // The bar lies just outside the client area, along its right or bottom edge. It ends where the
    // client area does, which leaves the corner between two bars to PaintScrollBars.
    const int right = frame.left + client.right;
    const int bottom = frame.top + client.bottom;
    view.place = view.vertical ? RECT{right, frame.top, right + GetSystemMetrics(SM_CXVSCROLL), bottom}
                               : RECT{frame.left, bottom, right, bottom + GetSystemMetrics(SM_CYHSCROLL)};
    view.length = view.vertical ? client.bottom : client.right;
    // In a bar shorter than two arrows they share the length: 20 pixels give two of 10.
    view.arrow = std::min(GetSystemMetrics(SM_CYHSCROLL), view.length / 2);

    const SCROLLINFO& info = record->scrollBars[static_cast<std::size_t>(bar)];
    const std::int64_t way = ScrollWay(info);
    const int track = view.length - 2 * view.arrow;
    view.enabled = way > 0;
    // Past this line `way` is above 0, so neither division below is by zero, and `track` is at
    // least the shortest thumb, which std::clamp needs for its bounds.
    if (!view.enabled || track < shortestThumb) return view;
    const std::int64_t range = std::int64_t{info.nMax} - info.nMin + 1;
    view.thumbLength =
        std::clamp(static_cast<int>(track * std::int64_t{info.nPage} / range), shortestThumb, track);
    // While the mouse drags the thumb, the record's mask has SIF_TRACKPOS, and the thumb is shown
    // at the dragged position even if the window has not scrolled yet.
    const int position = info.fMask & SIF_TRACKPOS ? info.nTrackPos : info.nPos;
    const std::int64_t moved = std::int64_t{position} - info.nMin;
    view.thumbStart = view.arrow + static_cast<int>((track - view.thumbLength) * moved / way);
    return view;
}

void PaintScrollBar(HWND window, int bar, ScrollBarPart pressed) {
    const auto view = ViewOfScrollBar(window, bar);
    if (!view || !IsWindowVisible(window)) return;
    // The DC of the whole window, as `place` is counted from the window's corner and lies outside
    // the client area.
    const HDC dc = GetWindowDC(window);
    FillWith(dc, view->place, trackColor);
    PaintArrow(dc, *view, Stretch(*view, 0, view->arrow), view->vertical ? Arrow::Up : Arrow::Left,
               pressed == ScrollBarPart::LineBack);
    PaintArrow(dc, *view, Stretch(*view, view->length - view->arrow, view->arrow),
               view->vertical ? Arrow::Down : Arrow::Right, pressed == ScrollBarPart::LineOn);
    if (view->thumbLength > 0) {
        RECT thumb = Stretch(*view, view->thumbStart, view->thumbLength);
        (view->vertical ? thumb.left : thumb.top) += 2;
        (view->vertical ? thumb.right : thumb.bottom) -= 2;
        FillWith(dc, thumb, pressed == ScrollBarPart::Thumb ? heldColor : thumbColor);
    }
    ReleaseDC(window, dc);
}

void PaintScrollBars(HWND window) {
    PaintScrollBar(window, SB_HORZ);
    PaintScrollBar(window, SB_VERT);
    // Where both bars are shown, neither covers the square at their ends.
    const auto across = ViewOfScrollBar(window, SB_HORZ);
    const auto down = ViewOfScrollBar(window, SB_VERT);
    if (!across || !down) return;
    const HDC dc = GetWindowDC(window);
    FillWith(dc, {down->place.left, across->place.top, down->place.right, across->place.bottom}, trackColor);
    ReleaseDC(window, dc);
}
