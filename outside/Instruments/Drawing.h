#pragma once

#include <vector>

#include "platform/atl/OwnedHandles.h"

// What the instruments share when they draw.

// A pen of one colour and a brush of another one, selected for as long as this lives.
class PenAndBrush {
public:
    PenAndBrush(HDC dc, COLORREF line, COLORREF inside, int lineWidth = 1)
        : dc_(dc), pen_(CreatePen(PS_SOLID, lineWidth, line)), brush_(CreateSolidBrush(inside)) {
        penBefore_ = SelectObject(dc, pen_.get());
        brushBefore_ = SelectObject(dc, brush_.get());
    }
    ~PenAndBrush() {
        SelectObject(dc_, penBefore_);
        SelectObject(dc_, brushBefore_);
    }
    PenAndBrush(const PenAndBrush&) = delete;
    PenAndBrush& operator=(const PenAndBrush&) = delete;

private:
    const HDC dc_;
    const GdiObjectPtr pen_;
    const GdiObjectPtr brush_;
    HGDIOBJ penBefore_;
    HGDIOBJ brushBefore_;
};

void Fill(HDC dc, const RECT& rect, COLORREF color);

// `part` of 100 of the first colour, the rest of the second one.
COLORREF Mix(COLORREF first, COLORREF second, int part);

// Values along a line of pixels. What lies beyond an end is drawn at the end.
struct Scale {
    double minimum = 0;
    double maximum = 0;

    int ToPixels(double value, int length) const;
    // Round values in the scale with the same step between them, at most `count` steps.
    std::vector<double> Ticks(int count) const;
};
