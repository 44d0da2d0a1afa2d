#include "outside/Instruments/SwitchToggle.h"

#include <algorithm>

#include "outside/Instruments/Drawing.h"

// Both positions look alike but for the knob's side, since either text may be the good news.
void CSwitchToggle::Paint(HDC dc, const RECT& area) const {
    constexpr COLORREF white = RGB(255, 255, 255);
    const COLORREF accent = GetSysColor(COLOR_HIGHLIGHT);
    {
        const PenAndBrush tools(dc, RGB(122, 122, 122), Mix(RGB(122, 122, 122), white, 25));
        RoundRect(dc, 0, 0, area.right, area.bottom, 6, 6);
    }
    const int width = std::clamp<int>(knobWidth_, 0, area.right);
    const int left = on_ ? area.right - width : 0;
    {
        const PenAndBrush tools(dc, accent, accent);
        RoundRect(dc, left, 0, left + width, area.bottom, 6, 6);
    }
    // An arrow towards the text that holds.
    const int middle = left + width / 2;
    const int half = std::min<int>(width, area.bottom) / 4;
    const int tip = on_ ? half : -half;
    const POINT arrow[] = {{middle - tip / 2, area.bottom / 2 - half},
                           {middle - tip / 2 + tip, area.bottom / 2},
                           {middle - tip / 2, area.bottom / 2 + half}};
    const PenAndBrush tools(dc, white, white);
    Polygon(dc, arrow, 3);
}
