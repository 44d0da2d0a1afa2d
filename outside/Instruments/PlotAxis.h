#pragma once

#include "interfaces/Plot.h"
#include "outside/Instruments/PlotPart.h"

class CPlotAxis : public CPlotPart<IDispatchImpl<IPlotAxis>> {
public:
    struct Settings {
        std::wstring name;
        std::wstring title = {};
        double minimum = 0;
        double span = 100;
        std::wstring labelFormat = {};
        CY fontPoints{80000};
        VARIANT_BOOL bold = VARIANT_FALSE;
    };

    CPlotAxis(std::function<void()> changed, Settings settings)
        : CPlotPart(std::move(changed)), settings_(std::move(settings)) {}

    const Settings& GetSettings() const { return settings_; }

    HRESULT GetName(BSTR* name) override { return Get(settings_.name, name); }
    HRESULT SetName(BSTR name) override { return Set(settings_.name, name); }
    HRESULT GetTitle(BSTR* title) override { return Get(settings_.title, title); }
    HRESULT SetTitle(BSTR title) override { return Set(settings_.title, title); }
    HRESULT GetMinimum(double* value) override { return Get(settings_.minimum, value); }
    HRESULT SetMinimum(double value) override { return Set(settings_.minimum, value); }
    HRESULT GetSpan(double* value) override { return Get(settings_.span, value); }
    HRESULT SetSpan(double value) override { return value > 0 ? Set(settings_.span, value) : E_INVALIDARG; }
    HRESULT GetLabelFormat(BSTR* format) override { return Get(settings_.labelFormat, format); }
    HRESULT SetLabelFormat(BSTR format) override { return Set(settings_.labelFormat, format); }
    HRESULT GetFont(CY* points, VARIANT_BOOL* bold) override {
        const HRESULT result = Get(settings_.fontPoints, points);
        return FAILED(result) ? result : Get(settings_.bold, bold);
    }
    HRESULT SetFont(CY points, VARIANT_BOOL bold) override {
        settings_.fontPoints = points;
        return Set(settings_.bold, ToVariantBool(bold == VARIANT_TRUE));
    }

private:
    Settings settings_;
};
