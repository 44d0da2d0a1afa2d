#pragma once

#include <initializer_list>
#include <vector>

#include "interfaces/Plot.h"
#include "platform/atl/AxWindow.h"

// The chart of a page that shows live values: the last five minutes, as they come in. Every failure is a
// _com_error.
class CTrendChart {
public:
    struct Channel {
        const wchar_t* name;
        OLE_COLOR color;
        bool visible;
        LONG valueAxis;
    };
    struct ValueAxis {
        double minimum;
        double span;
    };

    // Over the place of a group box, in the pixels of the page, which becomes its parent.
    void Create(HWND page, UINT groupBox, POINT place, LONG margin, std::initializer_list<ValueAxis> axes,
                std::initializer_list<Channel> channels);

    // These count as the lists above.
    void SetTimeAxisTitle(const _bstr_t& title);
    void SetValueAxisTitle(std::size_t axis, const _bstr_t& title);
    void SetChannelTitle(std::size_t channel, const _bstr_t& title);
    void ShowChannel(std::size_t channel, bool visible);  // in the legend, too
    void Add(std::size_t channel, double value);          // at the current time

    IPlotChannel* GetChannel(std::size_t channel) { return channels_.at(channel); }

private:
    CAxWindow host_;
    IPlotPtr plot_;
    IPlotAxisPtr timeAxis_;
    std::vector<IPlotAxisPtr> valueAxes_;
    std::vector<IPlotChannelPtr> channels_;
};
