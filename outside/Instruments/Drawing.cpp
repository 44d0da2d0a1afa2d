#include "outside/Instruments/Drawing.h"

#include <cmath>

void Fill(HDC dc, const RECT& rect, COLORREF color) {
    const GdiObjectPtr brush(CreateSolidBrush(color));
    FillRect(dc, &rect, brush.get());
}

COLORREF Mix(COLORREF first, COLORREF second, int part) {
    const auto mixed = [&](int shift) {
        const int a = static_cast<int>(first >> shift & 0xFF);
        const int b = static_cast<int>(second >> shift & 0xFF);
        return (a * part + b * (100 - part)) / 100;
    };
    return RGB(mixed(0), mixed(8), mixed(16));
}

int Scale::ToPixels(double value, int length) const {
    const double part = (value - minimum) / (maximum - minimum);
    if (!(part > 0)) return 0;  // also what is no number
    return static_cast<int>(std::lround(std::min(part, 1.0) * length));
}

std::vector<double> Scale::Ticks(int count) const {
    const double span = maximum - minimum;
    if (!(span > 0) || !std::isfinite(span) || count < 1) return {};
    double step = std::pow(10, std::floor(std::log10(span / count)));
    for (const double factor : {2.0, 2.5, 2.0}) {  // 1, 2, 5, 10
        if (span / step <= count) break;
        step *= factor;
    }
    std::vector<double> ticks;
    const double first = std::ceil(minimum / step);
    for (int i = 0; i <= count; ++i) {
        const double tick = (first + i) * step;
        if (tick > maximum + step / 1000) break;
        ticks.push_back(tick);
    }
    return ticks;
}
