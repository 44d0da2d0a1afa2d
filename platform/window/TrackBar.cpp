/*
 * Turns keys and mouse into a position from 0 to 100 and tells the parent of each step with
 * WM_HSCROLL. press_ says what is held: a key, the thumb or the channel beside it; in the channel
 * a timer repeats Step until the press ends. Releases, a lost capture and a lost focus lead to
 * EndPress, which reports the end once. XOf and PositionAt convert between positions and pixels
 * for both mouse and painting.
 */
#include "platform/window/TrackBar.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "platform/window/DialogKeys.h"
#include "platform/window/Input.h"
#include "platform/window/Rect.h"
#include "platform/window/Theme.h"
#include "platform/window/TrackBarMessages.h"

namespace {

constexpr int lowest = 0;
constexpr int highest = 100;
constexpr int page = 20;

constexpr int thumbWidth = 11;
constexpr int thumbHeight = 19;
// 11 / 2 + 3 = 8, so the thumb stays inside the client area at both ends.
constexpr int margin = thumbWidth / 2 + 3;  // from the client area's edge to the middle of the thumb
constexpr int tickHeight = 4;

}  // namespace

LRESULT TrackBar::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case TBM_GETPOS: return position_;
        case TBM_SETPOS: return SetPosition(static_cast<int>(lParam));
        case TBM_SETTIC:
            ticks_.push_back(std::clamp(static_cast<int>(lParam), lowest, highest));
            Repaint();
            return TRUE;

        case WM_GETDLGCODE: return DLGC_WANTARROWS;
        case WM_KEYDOWN:
            if (OnKey(wParam)) return 0;
            break;
        case WM_KEYUP:
            if (press_ == Press::Key) EndPress();
            break;
        case WM_LBUTTONDOWN: StartPress(GET_X_LPARAM(lParam)); return 0;
        case WM_MOUSEMOVE: FollowMouse(wParam, GET_X_LPARAM(lParam)); return 0;
        // EndPress follows from the WM_CAPTURECHANGED that this causes.
        case WM_LBUTTONUP: ReleaseCapture(); return 0;
        case WM_CAPTURECHANGED: EndPress(); return 0;

        // The release of a held key would go to the window that has the focus next, so the press
        // ends here.
        case WM_KILLFOCUS: EndPress(); [[fallthrough]];
        case WM_SETFOCUS:
        case WM_ENABLE: Repaint(); break;
        default: break;
    }
    return Control::OnMessage(message, wParam, lParam);
}

int TrackBar::SetPosition(int position) {
    Repaint();
    return std::exchange(position_, std::clamp(position, lowest, highest));
}

void TrackBar::Tell(int code, int position) {
    SendMessageW(GetParent(window_), WM_HSCROLL, MAKEWPARAM(code, position),
                 reinterpret_cast<LPARAM>(window_));
}

// The position is set first, so a parent that asks for it while handling the message gets the new
// one. At an end of the range it is told as well, though nothing moves.
void TrackBar::Move(int code, int position) {
    SetPosition(position);
    Tell(code);
}

bool TrackBar::OnKey(WPARAM key) {
    // During a mouse press the keys are left to Control, so that two kinds of press never mix.
    if (press_ == Press::Thumb || press_ == Press::Channel) return false;
    // Set before Move, which calls the parent: if that takes the focus away, EndPress still has a
    // press to end.
    press_ = Press::Key;
    switch (key) {
        case VK_LEFT:
        case VK_UP: Move(TB_LINEUP, position_ - 1); return true;
        case VK_RIGHT:
        case VK_DOWN: Move(TB_LINEDOWN, position_ + 1); return true;
        case VK_PRIOR: Move(TB_PAGEUP, position_ - page); return true;
        case VK_NEXT: Move(TB_PAGEDOWN, position_ + page); return true;
        case VK_HOME: Move(TB_TOP, lowest); return true;
        case VK_END: Move(TB_BOTTOM, highest); return true;
        default: press_ = Press::None; return false;
    }
}

// --- the mouse ---

void TrackBar::StartPress(int x) {
    SetFocus(window_);
    // Checked after SetFocus, because handlers that it calls may disable or hide the window.
    if (!IsWindowEnabled(window_) || !IsWindowVisible(window_)) return;
    SetCapture(window_);
    mouse_ = x;
    grip_ = x - XOf(position_);
    // The thumb is hit up to 5 pixels from its middle; with the middle at 28 that is from 23 to
    // 33.
    press_ = std::abs(grip_) <= thumbWidth / 2 ? Press::Thumb : Press::Channel;
    Repaint();
    if (press_ == Press::Thumb) return;
    constexpr UINT repeatTime = 200;
    // Started before the first Step: the parent may end the press during Step, and a timer started
    // afterwards would go on without one.
    repeat_.Start(repeatTime, [this] { Step(); });
    Step();
}

void TrackBar::Step() {
    // Goes no further than the mouse: from 0 to a target of 50 the steps are 20, 40 and 50. After
    // that nothing is sent, but the timer runs on in case the mouse moves.
    const int target = PositionAt(mouse_);
    if (target < position_) {
        Move(TB_PAGEUP, std::max(position_ - page, target));
    } else if (target > position_) {
        Move(TB_PAGEDOWN, std::min(position_ + page, target));
    }
}

// A modal loop or a pump may have taken the release.
void TrackBar::FollowMouse(WPARAM buttons, int x) {
    if (press_ != Press::Thumb && press_ != Press::Channel) return;
    if (!(buttons & MK_LBUTTON)) {
        ReleaseCapture();
        return;
    }
    // Kept for a press in the channel too, whose next Step aims at it.
    mouse_ = x;
    // Taking off the grip keeps the thumb from jumping: gripped 3 pixels right of its middle, it
    // has its middle at 108 when the mouse is at 111.
    const int position = PositionAt(x - grip_);
    if (press_ != Press::Thumb || position == position_) return;
    SetPosition(position);
    Tell(TB_THUMBTRACK, position);
}

void TrackBar::EndPress() {
    // Cleared before anyone is told, so a second end that comes from the parent's handler or a
    // lost capture finds nothing to do.
    const Press press = std::exchange(press_, Press::None);
    if (press == Press::None) return;
    repeat_.Stop();
    Repaint();
    if (press == Press::Thumb) Tell(TB_THUMBPOSITION, position_);
    Tell(TB_ENDTRACK);
}

// --- places ---

int TrackBar::XOf(int position) const {
    return margin + (ClientRect().right - 2 * margin) * (position - lowest) / (highest - lowest);
}

int TrackBar::PositionAt(int x) const {
    // At least 1, or a window no wider than its margins would divide by zero.
    const int length = std::max<int>(ClientRect().right - 2 * margin, 1);
    const double part = static_cast<double>(x - margin) / length;
    // With 200 pixels between the margins, x = 108 gives 50. At x = 0 the result would be -4,
    // which is clamped to 0.
    return std::clamp(static_cast<int>(std::lround(lowest + part * (highest - lowest))), lowest, highest);
}

void TrackBar::Paint(HDC dc) {
    const ControlState state = StateOf(window_);
    const RECT client = ClientRect();
    FillRect(dc, &client, AskColors(WM_CTLCOLORSTATIC, dc));

    // At most 19 / 2 + 2 = 11 from the top, which leaves the space below the thumb to the ticks in
    // a higher window.
    const int middle = std::min<int>(client.bottom / 2, thumbHeight / 2 + 2);
    const RECT channel{margin - 2, middle - 2, client.right - margin + 2, middle + 2};
    FillWith(dc, channel, GetSysColor(COLOR_BTNFACE));
    FrameWith(dc, channel, quietFrameColor);

    const int tickTop = middle + thumbHeight / 2 + 2;
    // The ends are added to a copy, so ticks_ holds just what the program set.
    std::vector<int> ticks = ticks_;
    ticks.insert(ticks.end(), {lowest, highest});
    for (const int tick : ticks) {
        const int x = XOf(tick);
        FillWith(dc, {x, tickTop, x + 1, tickTop + tickHeight}, frameColor);
    }

    const int x = XOf(position_) - thumbWidth / 2;
    // The 1 makes up for the halves rounded down: 9 + 9 + 1 = 19.
    const RECT thumb{x, middle - thumbHeight / 2, x + thumbWidth, middle + thumbHeight / 2 + 1};
    ControlState thumbState = state;
    thumbState.pressed = press_ == Press::Thumb;
    DrawButtonFace(dc, thumb, thumbState, state.focused);
    if (state.focused) DrawFocusRect(dc, &client);
}
