#pragma once

#include "interfaces/Plot.h"
#include "outside/Instruments/Instrument.h"
#include "outside/Instruments/MethodsByName.h"
#include "outside/Instruments/PlotAxis.h"
#include "outside/Instruments/PlotChannel.h"

// The strip chart. Its channels and axes are objects of their own, which it draws.
class CPlot : public CInstrument<CPlot, MethodsByName<IPlot>> {
public:
    static constexpr CLSID classId = CLSID_Plot;

    HRESULT FinalConstruct();
    void FinalRelease();

    HRESULT GetBackColor(OLE_COLOR* color) override { return Get(backColor_, color); }
    HRESULT SetBackColor(OLE_COLOR color) override { return Set(backColor_, color); }
    HRESULT GetFrameColor(OLE_COLOR* color) override { return Get(frameColor_, color); }
    HRESULT SetFrameColor(OLE_COLOR color) override { return Set(frameColor_, color); }
    HRESULT AddChannel() override;
    HRESULT GetChannelByName(BSTR name, IPlotChannel** channel) override;
    HRESULT AddValueAxis() override;
    HRESULT GetTimeAxis(LONG index, IPlotAxis** axis) override;
    HRESULT GetValueAxis(LONG index, IPlotAxis** axis) override;

private:
    using ChannelPtr = _com_ptr_t<CComObject<CPlotChannel>>;
    using AxisPtr = _com_ptr_t<CComObject<CPlotAxis>>;

    void Paint(HDC dc, const RECT& area) const override;
    std::vector<Method> Methods() override;
    void PartChanged();

    OLE_COLOR backColor_ = RGB(255, 255, 255);
    OLE_COLOR frameColor_ = RGB(0, 0, 0);
    AxisPtr timeAxis_;
    std::vector<AxisPtr> valueAxes_;
    std::vector<ChannelPtr> channels_;
};
