#pragma once

#include <vector>

#include "outside/Instruments/Drawing.h"
#include "outside/Instruments/PlotAxis.h"
#include "outside/Instruments/PlotChannel.h"

// The chart as it is drawn: the legend above, the time axis below, the value axes in turn on the left and on
// the right, and the channels' lines in between.
class PlotPicture {
public:
    struct Content {
        COLORREF backColor;
        COLORREF frameColor;
        const CPlotAxis::Settings& timeAxis;
        std::vector<const CPlotAxis::Settings*> valueAxes = {};
        std::vector<const CPlotChannel*> channels = {};
    };

    // The content must outlive this object.
    PlotPicture(const Content& content, HDC dc) : content_(content), dc_(dc) {}
    void Draw(const RECT& area);

private:
    // An axis' font, selected for as long as this lives.
    class AxisFont;
    enum class Side { Left, Right };

    void DrawLegend();
    void DrawValueAxis(const CPlotAxis::Settings& axis, Side side);
    void DrawTimeAxis();
    void DrawValueGrid() const;
    void DrawLine(const CPlotChannel& channel) const;
    Scale TimeScale() const;
    Scale ValueScale(const std::wstring& axisName) const;

    const Content& content_;
    const HDC dc_;
    RECT plot_;  // what the axes have left
};
