#include <memory>
#include <utility>

#include "platform/window/Input.h"
#include "platform/window/Rect.h"
#include "platform/window/ScrollBarView.h"
#include "platform/window/Subclass.h"
#include "platform/window/Timer.h"
#include "platform/window/WindowRecord.h"

namespace {

// A scroll bar that the mouse holds. Until it lets go, its messages come here and the window sees none of
// them.
struct Drag {
    HWND window;
    int bar;
    ScrollBarPart pressed;
    int mouse;  // along the bar
    int grip;   // from the thumb's start
    HWND captureBefore = nullptr;
    int ticks = 0;
    LayerTimer timer;
};

// The thread's one. Each call to the window may end it, so whoever makes one holds it.
thread_local std::shared_ptr<Drag> current;

void Tell(const Drag& drag, int code, int position = 0) {
    SendMessageW(drag.window, drag.bar == SB_VERT ? WM_VSCROLL : WM_HSCROLL, MAKEWPARAM(code, position), 0);
}

// Without a position the thumb stands where the window has put it.
void SetTrackPosition(const Drag& drag, std::optional<int> position) {
    {
        const LockedWindows windows;
        WindowRecord* record = windows.Find(drag.window);
        if (!record) return;
        SCROLLINFO& info = record->scrollBars[static_cast<std::size_t>(drag.bar)];
        info.fMask = position ? SIF_TRACKPOS : 0;
        info.nTrackPos = position.value_or(0);
    }
    PaintScrollBar(drag.window, drag.bar, position ? drag.pressed : ScrollBarPart::None);
}

void MoveThumb(const Drag& drag) {
    SCROLLINFO info{.fMask = SIF_ALL};
    const auto view = ViewOfScrollBar(drag.window, drag.bar);
    if (!view || !GetScrollInfo(drag.window, drag.bar, &info)) return;
    const int position = view->PositionAt(drag.mouse - drag.grip, info);
    if (position == info.nTrackPos) return;
    SetTrackPosition(drag, position);
    Tell(drag, SB_THUMBTRACK, position);
}

// Scrolls by a line or a page, as long as the mouse is still over what it pressed.
void Step(const Drag& drag) {
    const auto view = ViewOfScrollBar(drag.window, drag.bar);
    if (!view || view->PartAt(drag.mouse) != drag.pressed) return;
    switch (drag.pressed) {
        case ScrollBarPart::LineBack: return Tell(drag, SB_LINEUP);
        case ScrollBarPart::LineOn: return Tell(drag, SB_LINEDOWN);
        case ScrollBarPart::PageBack: return Tell(drag, SB_PAGEUP);
        case ScrollBarPart::PageOn: return Tell(drag, SB_PAGEDOWN);
        default: return;
    }
}

LRESULT FollowMouse(HWND window, UINT message, WPARAM wParam, LPARAM lParam, std::uintptr_t, std::uintptr_t);

void End() {
    const std::shared_ptr<Drag> drag = std::exchange(current, nullptr);
    if (!drag) return;
    drag->timer.Stop();
    if (drag->captureBefore != drag->window && GetCapture() == drag->window) ReleaseCapture();
    RemoveWindowSubclass(drag->window, &FollowMouse, 0);
    if (drag->pressed == ScrollBarPart::Thumb) {
        SCROLLINFO info{.fMask = SIF_TRACKPOS};
        GetScrollInfo(drag->window, drag->bar, &info);
        Tell(*drag, SB_THUMBPOSITION, info.nTrackPos);
    }
    SetTrackPosition(*drag, std::nullopt);
    Tell(*drag, SB_ENDSCROLL);
}

LRESULT FollowMouse(HWND window, UINT message, WPARAM wParam, LPARAM lParam, std::uintptr_t, std::uintptr_t) {
    const std::shared_ptr<Drag> drag = current;
    if (message == WM_CAPTURECHANGED) {
        End();
        // The window hears of it only when it was its capture too.
        if (!drag || drag->captureBefore != window) return 0;
    }
    if (drag && message >= WM_MOUSEFIRST && message <= WM_MOUSELAST) {
        drag->mouse = drag->bar == SB_VERT ? GET_Y_LPARAM(lParam) : GET_X_LPARAM(lParam);
        if (drag->pressed == ScrollBarPart::Thumb) MoveThumb(*drag);
        if (!(wParam & MK_LBUTTON)) End();
        return 0;
    }
    return DefSubclassProc(window, message, wParam, lParam);
}

// Which bar a point of the screen is in, and how far from the bar's start.
struct BarHit {
    int bar;
    ScrollBarView view;
    int distance;
};

std::optional<BarHit> FindBar(HWND window, POINT point) {
    RECT whole;
    if (!GetWindowRect(window, &whole)) return {};
    const POINT inside{point.x - whole.left, point.y - whole.top};
    for (const int bar : {SB_HORZ, SB_VERT}) {
        const auto view = ViewOfScrollBar(window, bar);
        if (!view || !PtInRect(&view->place, inside)) continue;
        return BarHit{bar, *view, bar == SB_VERT ? inside.y - view->place.top : inside.x - view->place.left};
    }
    return {};
}

}  // namespace

BOOL TrackScrollBar(HWND window, POINT point) {
    const auto hit = FindBar(window, point);
    if (!hit) return FALSE;
    End();
    const ScrollBarPart pressed = hit->view.PartAt(hit->distance);
    if (pressed == ScrollBarPart::None) return TRUE;

    const auto drag = std::make_shared<Drag>(window, hit->bar, pressed, hit->distance,
                                             hit->distance - hit->view.thumbStart);
    current = drag;
    SetWindowSubclass(window, &FollowMouse, 0, 0);
    drag->captureBefore = SetCapture(window);
    if (pressed == ScrollBarPart::Thumb) {
        SetTrackPosition(*drag, GetScrollPos(window, hit->bar));
        return TRUE;
    }
    PaintScrollBar(window, hit->bar, pressed);
    drag->timer.Start(50, [] {
        constexpr int ticksBeforeRepeat = 8;
        const std::shared_ptr<Drag> held = current;
        if (held && ++held->ticks >= ticksBeforeRepeat) Step(*held);
    });
    Step(*drag);
    return TRUE;
}
