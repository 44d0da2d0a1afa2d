#pragma once

#include <vector>

#include "platform/window/Control.h"
#include "platform/window/Timer.h"

inline constexpr UINT TBM_GETPOS = 0x0400;
inline constexpr UINT TBM_SETTIC = 0x0404;  // adds a tick to the two at the ends
inline constexpr UINT TBM_SETPOS = 0x0405;  // clamped to the range; tells nobody

// What WM_HSCROLL to the parent says in its low word; a thumb's position is in the high word, and the last
// parameter is the track bar.
inline constexpr int TB_LINEUP = 0;
inline constexpr int TB_LINEDOWN = 1;
inline constexpr int TB_PAGEUP = 2;
inline constexpr int TB_PAGEDOWN = 3;
inline constexpr int TB_THUMBPOSITION = 4;  // the thumb was let go
inline constexpr int TB_THUMBTRACK = 5;     // it moves
inline constexpr int TB_TOP = 6;
inline constexpr int TB_BOTTOM = 7;
inline constexpr int TB_ENDTRACK = 8;  // key or mouse button were let go

// The class "msctls_trackbar32": a thumb that the user moves between 0 and 100, with the mouse or the keys.
// The wheel scrolls the view, not the value.
class TrackBar : public Control {
public:
    using Control::Control;

    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

protected:
    void Paint(HDC dc) override;

private:
    enum class Press { None, Key, Channel, Thumb };

    int SetPosition(int position);
    void Move(int code, int position);
    void Tell(int code, int position = 0);
    bool OnKey(WPARAM key);

    void StartPress(int x);
    void Step();  // by a page, towards the mouse
    void FollowMouse(WPARAM buttons, int x);
    void EndPress();

    int XOf(int position) const;
    int PositionAt(int x) const;

    int position_ = 0;
    std::vector<int> ticks_;
    Press press_ = Press::None;
    int mouse_ = 0;
    int grip_ = 0;  // from the thumb's middle to the mouse
    LayerTimer repeat_;
};
