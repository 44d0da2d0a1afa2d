#include "outside/Instruments/LinearGauge.h"

#include <algorithm>

#include "outside/Instruments/Drawing.h"
#include "platform/system/FormatText.h"

// The bar, and below it the ticks and their numbers as far as there is room.
void CLinearGauge::Paint(HDC dc, const RECT& area) const {
    constexpr int tickLength = 3;
    constexpr int minimumBar = 8;
    constexpr int numberWidth = 26;
    const COLORREF ink = active_ ? GetSysColor(COLOR_WINDOWTEXT) : GetSysColor(COLOR_GRAYTEXT);
    SelectObject(dc, GetStockObject(DEFAULT_GUI_FONT));
    TEXTMETRICW metrics;
    GetTextMetricsW(dc, &metrics);
    const bool hasNumbers = area.bottom >= minimumBar + tickLength + metrics.tmHeight;
    const int margin = hasNumbers ? numberWidth / 2 : 0;
    const int length = std::max<int>(area.right - 2 * margin, 2);
    const int bottom =
        std::max<int>(area.bottom - tickLength - (hasNumbers ? metrics.tmHeight : 0), minimumBar);

    {
        const PenAndBrush tools(dc, RGB(122, 122, 122), RGB(255, 255, 255));
        Rectangle(dc, margin, 0, margin + length, bottom);
    }
    const Scale scale{0, maximum_};
    const int inside = margin + 1;
    const int limit = scale.ToPixels(lowerLimit_, length - 2);
    Fill(dc, {inside, 1, inside + limit, bottom - 1}, RGB(225, 225, 225));
    if (active_) {
        Fill(dc, {inside, 3, inside + scale.ToPixels(position_, length - 2), bottom - 3}, color_);
    }
    if (limit > 0) Fill(dc, {inside + limit, 1, inside + limit + 1, bottom - 1}, ink);

    SetTextColor(dc, ink);
    SetBkMode(dc, TRANSPARENT);
    for (const double tick : scale.Ticks(length / (2 * numberWidth))) {
        const int x = margin + scale.ToPixels(tick, length - 1);
        Fill(dc, {x, bottom, x + 1, bottom + tickLength}, ink);
        if (!hasNumbers) continue;
        RECT number{x - numberWidth / 2, bottom + tickLength, x + numberWidth / 2 + 1, area.bottom};
        const std::wstring text = FormatText(L"%g", tick);
        DrawTextW(dc, text.c_str(), -1, &number, DT_CENTER | DT_SINGLELINE | DT_NOCLIP);
    }
}
