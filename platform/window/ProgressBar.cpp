/*
 * Keeps a range and a position and paints the share of the bar that has been reached. Range and
 * position messages both end in SetPosition, which clamps and repaints, so Paint can rely on a
 * position inside the range.
 */
#include "platform/window/ProgressBar.h"

#include <algorithm>
#include <utility>

#include "platform/window/Painting.h"
#include "platform/window/ProgressBarMessages.h"
#include "platform/window/Rect.h"
#include "platform/window/Theme.h"

LRESULT ProgressBar::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case PBM_SETRANGE:
            minimum_ = LOWORD(lParam);
            // At least one above the minimum, since Paint divides by the difference: 5 to 5
            // becomes 5 to 6.
            maximum_ = std::max<int>(HIWORD(lParam), minimum_ + 1);
            // Brings the old position into the new range: 100 becomes 20 in 10 to 20.
            SetPosition(position_);
            return 0;
        case PBM_SETPOS: return SetPosition(static_cast<int>(wParam));
        case PBM_GETPOS: return position_;
        default: return Control::OnMessage(message, wParam, lParam);
    }
}

int ProgressBar::SetPosition(int position) {
    Repaint();
    return std::exchange(position_, std::clamp(position, minimum_, maximum_));
}

void ProgressBar::Paint(HDC dc) {
    constexpr COLORREF barColor = RGB(6, 176, 37);
    RECT bar = ClientRect();
    FillWith(dc, bar, GetSysColor(COLOR_BTNFACE));
    FrameWith(dc, bar, quietFrameColor);
    InflateRect(&bar, -1, -1);
    const bool vertical = Style() & PBS_VERTICAL;
    const int length = vertical ? bar.bottom - bar.top : bar.right - bar.left;
    // Multiplied in 64 bits before dividing, which keeps the precision: 198 pixels at 50 of 100
    // fill 99.
    const int filled = static_cast<int>(LONGLONG{length} * (position_ - minimum_) / (maximum_ - minimum_));
    if (vertical) {
        bar.top = bar.bottom - filled;
    } else {
        bar.right = bar.left + filled;
    }
    FillWith(dc, bar, barColor);
}
