#pragma once

#include <vector>

#include "platform/window/Control.h"
#include "platform/window/Timer.h"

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
