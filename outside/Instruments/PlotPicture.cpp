#include "outside/Instruments/PlotPicture.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "platform/system/FormatText.h"
#include "platform/window/Rect.h"

namespace {

constexpr COLORREF ink = RGB(40, 40, 40);
constexpr int gap = 4;
constexpr int tickDistance = 25;  // of a value axis, at least
constexpr double secondsADay = 24.0 * 60 * 60;

// Steps of a clock; the last one for all longer spans.
double TimeStep(double days, int count) {
    constexpr int seconds[] = {1, 2, 5, 10, 15, 30, 60, 120, 300, 600, 900, 1800, 3600, 7200, 21600, 43200};
    const auto* const step =
        std::ranges::find_if(seconds, [&](int candidate) { return days * secondsADay / candidate <= count; });
    return step == std::end(seconds) ? std::ceil(days / count) : *step / secondsADay;
}

std::wstring Label(double value, const std::wstring& format) {
    if (format.empty()) return FormatText(L"%g", value);
    const auto second = static_cast<int>(std::lround((value - std::floor(value)) * secondsADay));
    std::wstring text = format;
    const std::pair<LPCWSTR, int> parts[] = {
        {L"hh", second / 3600 % 24}, {L"nn", second / 60 % 60}, {L"ss", second % 60}};
    for (const auto& [name, number] : parts) {
        const std::size_t place = text.find(name);
        if (place != std::wstring::npos) text.replace(place, 2, FormatText(L"%02d", number));
    }
    return text;
}

COLORREF GridColor(COLORREF background) {
    return Mix(ink, background, 12);
}

}  // namespace

class PlotPicture::AxisFont {
public:
    AxisFont(HDC dc, const CPlotAxis::Settings& axis, LONG direction = 0) : dc_(dc) {
        constexpr double unitsAPoint = 10000;
        const double points =
            std::clamp(static_cast<double>(axis.fontPoints.int64) / unitsAPoint, 1.0, 100.0);
        LOGFONTW description;
        description.lfHeight = -static_cast<LONG>(std::lround(points * GetDeviceCaps(dc, LOGPIXELSY) / 72));
        description.lfWeight = axis.bold ? FW_BOLD : FW_NORMAL;
        description.lfEscapement = direction;
        description.lfFaceName = L"Tahoma";
        font_.reset(CreateFontIndirectW(&description));
        before_ = SelectObject(dc, font_.get());
    }
    ~AxisFont() { SelectObject(dc_, before_); }
    AxisFont(const AxisFont&) = delete;
    AxisFont& operator=(const AxisFont&) = delete;

    SIZE Measure(const std::wstring& text) const {
        SIZE size;
        GetTextExtentPoint32W(dc_, text.c_str(), static_cast<int>(text.size()), &size);
        return size;
    }
    void Write(int x, int y, const std::wstring& text) const {
        TextOutW(dc_, x, y, text.c_str(), static_cast<int>(text.size()));
    }

private:
    const HDC dc_;
    GdiObjectPtr font_;
    HGDIOBJ before_;
};

void PlotPicture::Draw(const RECT& area) {
    Fill(dc_, area, content_.backColor);
    SetBkMode(dc_, TRANSPARENT);
    SetTextColor(dc_, ink);
    plot_ = area;
    InflateRect(&plot_, -gap, -gap);
    DrawLegend();
    {
        const AxisFont font(dc_, content_.timeAxis);
        const int line = font.Measure(L"0").cy;
        plot_.bottom -= line + 2 * gap + (content_.timeAxis.title.empty() ? 0 : line);
    }
    Side side = Side::Left;
    for (const CPlotAxis::Settings* axis : content_.valueAxes) {
        DrawValueAxis(*axis, side);
        side = side == Side::Left ? Side::Right : Side::Left;
    }
    if (content_.valueAxes.size() < 2) plot_.right -= 5 * gap;  // for half of the last time label
    if (IsRectEmpty(&plot_)) return;
    DrawTimeAxis();
    DrawValueGrid();

    const GdiObjectPtr frame(CreateSolidBrush(content_.frameColor));
    FrameRect(dc_, &plot_, frame.get());
    SaveDC(dc_);
    IntersectClipRect(dc_, plot_.left, plot_.top, plot_.right, plot_.bottom);
    for (const CPlotChannel* channel : content_.channels) {
        if (channel->GetSettings().visible) DrawLine(*channel);
    }
    RestoreDC(dc_, -1);
}

void PlotPicture::DrawLegend() {
    constexpr int sample = 16;
    SelectObject(dc_, GetStockObject(DEFAULT_GUI_FONT));
    int x = plot_.left + gap;
    int height = 0;
    for (const CPlotChannel* channel : content_.channels) {
        const CPlotChannel::Settings& settings = channel->GetSettings();
        if (!settings.visibleInLegend) continue;
        const std::wstring& text = settings.title.empty() ? settings.name : settings.title;
        SIZE size;
        GetTextExtentPoint32W(dc_, text.c_str(), static_cast<int>(text.size()), &size);
        const int middle = plot_.top + size.cy / 2;
        Fill(dc_, {x, middle - 1, x + sample, middle + 2}, settings.color);
        TextOutW(dc_, x + sample + gap, plot_.top, text.c_str(), static_cast<int>(text.size()));
        x += sample + gap + size.cx + 4 * gap;
        height = size.cy + gap;
    }
    plot_.top += std::max(height, 2 * gap);  // for half of the highest value label
}

void PlotPicture::DrawValueAxis(const CPlotAxis::Settings& axis, Side side) {
    const bool isLeft = side == Side::Left;
    const Scale scale = ValueScale(axis.name);
    const int length = plot_.bottom - plot_.top - 1;
    int& edge = isLeft ? plot_.left : plot_.right;
    const int outwards = isLeft ? -1 : 1;

    if (!axis.title.empty()) {
        const AxisFont font(dc_, axis, isLeft ? 900 : 2700);
        const SIZE size = font.Measure(axis.title);
        const int half = size.cx / 2 * outwards;
        font.Write(edge, (plot_.top + plot_.bottom) / 2 - half, axis.title);
        edge -= outwards * (size.cy + gap);
    }
    const AxisFont font(dc_, axis);
    const int line = font.Measure(L"0").cy;
    const std::vector<double> ticks = scale.Ticks(length / tickDistance);
    int width = 0;
    for (const double tick : ticks)
        width = std::max<int>(width, font.Measure(Label(tick, axis.labelFormat)).cx);
    edge -= outwards * (width + 2 * gap);
    for (const double tick : ticks) {
        const int y = plot_.bottom - 1 - scale.ToPixels(tick, length);
        const std::wstring text = Label(tick, axis.labelFormat);
        const int x = isLeft ? edge - 2 * gap + 2 - font.Measure(text).cx : edge + 2 * gap - 2;
        font.Write(x, y - line / 2, text);
        Fill(dc_, {isLeft ? edge - gap : edge, y, isLeft ? edge : edge + gap, y + 1}, ink);
    }
}

void PlotPicture::DrawTimeAxis() {
    const CPlotAxis::Settings& axis = content_.timeAxis;
    const COLORREF grid = GridColor(content_.backColor);
    const Scale scale = TimeScale();
    const int length = plot_.right - plot_.left - 1;
    const AxisFont font(dc_, axis);
    const int labelWidth = font.Measure(Label(0, axis.labelFormat)).cx;
    const double step = TimeStep(axis.span, std::max(length / (labelWidth * 3 / 2 + 1), 1));
    const double first = std::ceil(scale.minimum / step - 1e-6);
    for (int i = 0; (first + i) * step <= scale.maximum + step * 1e-6 && i < length; ++i) {
        const double tick = (first + i) * step;
        const int x = plot_.left + scale.ToPixels(tick, length);
        Fill(dc_, {x, plot_.top, x + 1, plot_.bottom}, grid);
        Fill(dc_, {x, plot_.bottom, x + 1, plot_.bottom + gap}, ink);
        const std::wstring text = Label(tick, axis.labelFormat);
        font.Write(x - font.Measure(text).cx / 2, plot_.bottom + gap, text);
    }
    if (axis.title.empty()) return;
    const SIZE title = font.Measure(axis.title);
    font.Write((plot_.left + plot_.right - title.cx) / 2, plot_.bottom + gap + title.cy, axis.title);
}

// Lines at the ticks of the first value axis.
void PlotPicture::DrawValueGrid() const {
    if (content_.valueAxes.empty()) return;
    const Scale scale = ValueScale(content_.valueAxes.front()->name);
    const int length = plot_.bottom - plot_.top - 1;
    for (const double tick : scale.Ticks(length / tickDistance)) {
        const int y = plot_.bottom - 1 - scale.ToPixels(tick, length);
        Fill(dc_, {plot_.left, y, plot_.right, y + 1}, GridColor(content_.backColor));
    }
}

void PlotPicture::DrawLine(const CPlotChannel& channel) const {
    const Scale times = TimeScale();
    const Scale values = ValueScale(channel.GetSettings().valueAxis);
    const int width = plot_.right - plot_.left - 1;
    const int height = plot_.bottom - plot_.top - 1;
    const COLORREF color = channel.GetSettings().color;
    const PenAndBrush tools(dc_, color, color, std::clamp<int>(channel.GetSettings().lineWidth, 1, 20));
    std::vector<POINT> points;
    const auto draw = [&] {
        if (points.size() == 1) points.push_back({points[0].x - 1, points[0].y});  // one sample is a dot
        Polyline(dc_, points.data(), static_cast<int>(points.size()));
        points.clear();
    };
    // Of the time in which nobody has measured, the line tells nothing.
    const double longestStep = (times.maximum - times.minimum) / 30;
    DATE last = 0;
    for (const auto& [time, value] : channel.GetSamples()) {
        if (time < times.minimum) continue;
        if (!points.empty() && time - last > longestStep) draw();
        last = time;
        points.push_back(
            {plot_.left + times.ToPixels(time, width), plot_.bottom - 1 - values.ToPixels(value, height)});
    }
    if (!points.empty()) draw();
}

// Ends with the newest sample as soon as the set span is full.
Scale PlotPicture::TimeScale() const {
    const CPlotAxis::Settings& axis = content_.timeAxis;
    double end = axis.minimum + axis.span;
    for (const CPlotChannel* channel : content_.channels) {
        if (!channel->GetSamples().empty()) end = std::max(end, channel->GetSamples().back().time);
    }
    return {end - axis.span, end};
}

Scale PlotPicture::ValueScale(const std::wstring& axisName) const {
    const auto found = std::ranges::find(content_.valueAxes, axisName, &CPlotAxis::Settings::name);
    const CPlotAxis::Settings& axis =
        found == content_.valueAxes.end() ? *content_.valueAxes.front() : **found;
    return {axis.minimum, axis.minimum + axis.span};
}
