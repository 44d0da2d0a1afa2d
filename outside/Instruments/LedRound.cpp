#include "outside/Instruments/LedRound.h"

#include <algorithm>

#include "outside/Instruments/Drawing.h"

void CLedRound::Paint(HDC dc, const RECT& area) const {
    const int size = std::min(area.right, area.bottom);
    const int left = (area.right - size) / 2;
    const int top = (area.bottom - size) / 2;
    const COLORREF black = RGB(0, 0, 0);
    const COLORREF color = on_ ? onColor_ : Mix(onColor_, RGB(60, 60, 60), 25);
    {
        const PenAndBrush tools(dc, Mix(color, black, on_ ? 50 : 70), color);
        Ellipse(dc, left, top, left + size, top + size);
    }
    if (glossy_) {
        const COLORREF shine = Mix(RGB(255, 255, 255), color, on_ ? 60 : 25);
        const PenAndBrush tools(dc, shine, shine);
        Ellipse(dc, left + size / 4, top + size / 5, left + size / 2, top + size * 2 / 5);
    }
}
