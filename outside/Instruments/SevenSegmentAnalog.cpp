#include "outside/Instruments/SevenSegmentAnalog.h"

#include <algorithm>
#include <cmath>

#include "outside/Instruments/Drawing.h"
#include "platform/system/FormatText.h"

namespace {

constexpr COLORREF glass = RGB(16, 16, 16);

// Clockwise from the top one, the middle one last.
constexpr unsigned digitSegments[] = {0x3F, 0x06, 0x5B, 0x4F, 0x66, 0x6D, 0x7D, 0x07, 0x7F, 0x6F};
constexpr unsigned dash = 0x40;

struct Digit {
    RECT place;
    int thickness;

    RECT Segment(int index) const {
        const auto& [left, top, right, bottom] = place;
        const int middle = (top + bottom - thickness) / 2;
        const int underTop = top + thickness;
        const int underMiddle = middle + thickness;
        const int overBottom = bottom - thickness;
        switch (index) {
            case 0: return {left + 1, top, right - 1, underTop};
            case 1: return {right - thickness, underTop, right, middle};
            case 2: return {right - thickness, underMiddle, right, overBottom};
            case 3: return {left + 1, overBottom, right - 1, bottom};
            case 4: return {left, underMiddle, left + thickness, overBottom};
            case 5: return {left, underTop, left + thickness, middle};
            default: return {left + 1, middle, right - 1, underMiddle};
        }
    }
    RECT Point() const {
        return {place.right + 1, place.bottom - thickness, place.right + 1 + thickness, place.bottom};
    }
};

// With a decimal where there is room, else rounded, else dashes.
std::wstring ToText(double value, int digits) {
    for (const wchar_t* format : {L"%.1f", L"%.0f"}) {
        const std::wstring text = FormatText(format, value);
        const auto needed =
            static_cast<int>(std::ranges::count_if(text, [](wchar_t c) { return c != L'.'; }));
        if (std::isfinite(value) && needed <= digits) return text == L"-0.0" ? L"0.0" : text;
    }
    return std::wstring(static_cast<std::size_t>(std::max(digits, 0)), L'-');
}

}  // namespace

void CSevenSegmentAnalog::Paint(HDC dc, const RECT& area) const {
    constexpr int margin = 3;
    Fill(dc, area, glass);
    const int height = area.bottom - 2 * margin;
    const int thickness = std::max(height / 7, 2);
    const int gap = thickness + 2;  // the point stands in it
    const int digits = (area.right - 2 * margin) / std::max(height * 9 / 20 + gap, 8);
    if (height <= 0 || digits <= 0) return;
    const int pitch = (area.right - 2 * margin) / digits;

    const GdiObjectPtr lit(CreateSolidBrush(Mix(color_, RGB(255, 255, 255), 80)));  // they glow
    const GdiObjectPtr dark(CreateSolidBrush(Mix(RGB(255, 255, 255), glass, 8)));
    const std::wstring text = color_ == 0 ? L"" : ToText(value_, digits);
    int left = area.right - margin - pitch + 1;
    auto character = text.rbegin();
    for (int i = 0; i < digits; ++i, left -= pitch) {
        const Digit digit{{left, margin, left + pitch - gap, margin + height}, thickness};
        if (character != text.rend() && *character == L'.') {
            const RECT point = digit.Point();
            FillRect(dc, &point, lit.get());
            ++character;
        }
        const bool shown = character != text.rend();
        const unsigned segments = !shown ? 0 : *character == L'-' ? dash : digitSegments[*character - L'0'];
        for (int segment = 0; segment < 7; ++segment) {
            const RECT place = digit.Segment(segment);
            FillRect(dc, &place, (segments >> segment & 1 ? lit : dark).get());
        }
        if (shown) ++character;
    }
}
