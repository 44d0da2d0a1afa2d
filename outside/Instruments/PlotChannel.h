#pragma once

#include <deque>

#include "interfaces/Plot.h"
#include "outside/Instruments/MethodsByName.h"
#include "outside/Instruments/PlotPart.h"

class CPlotChannel : public CPlotPart<MethodsByName<IPlotChannel>> {
public:
    struct Sample {
        DATE time;
        double value;
    };
    struct Settings {
        std::wstring name;
        std::wstring title = {};
        OLE_COLOR color = 0;
        VARIANT_BOOL visible = VARIANT_TRUE;
        VARIANT_BOOL visibleInLegend = VARIANT_TRUE;
        LONG lineWidth = 1;
        std::wstring timeAxis;
        std::wstring valueAxis;
    };

    CPlotChannel(std::function<void()> changed, Settings settings)
        : CPlotPart(std::move(changed)), settings_(std::move(settings)) {}

    const Settings& GetSettings() const { return settings_; }
    const std::deque<Sample>& GetSamples() const { return samples_; }
    // Forgets the samples outside a span that ends with the newest one.
    void KeepLast(double days);

    HRESULT GetName(BSTR* name) override { return Get(settings_.name, name); }
    HRESULT SetName(BSTR name) override { return Set(settings_.name, name); }
    HRESULT GetTitle(BSTR* title) override { return Get(settings_.title, title); }
    HRESULT SetTitle(BSTR title) override { return Set(settings_.title, title); }
    HRESULT GetColor(OLE_COLOR* color) override { return Get(settings_.color, color); }
    HRESULT SetColor(OLE_COLOR color) override { return Set(settings_.color, color); }
    HRESULT GetVisible(VARIANT_BOOL* visible) override { return Get(settings_.visible, visible); }
    HRESULT SetVisible(VARIANT_BOOL visible) override {
        return Set(settings_.visible, ToVariantBool(visible == VARIANT_TRUE));
    }
    HRESULT GetVisibleInLegend(VARIANT_BOOL* visible) override {
        return Get(settings_.visibleInLegend, visible);
    }
    HRESULT SetVisibleInLegend(VARIANT_BOOL visible) override {
        return Set(settings_.visibleInLegend, ToVariantBool(visible == VARIANT_TRUE));
    }
    HRESULT GetLineWidth(LONG* pixels) override { return Get(settings_.lineWidth, pixels); }
    HRESULT SetLineWidth(LONG pixels) override { return Set(settings_.lineWidth, pixels); }
    HRESULT GetTimeAxisName(BSTR* name) override { return Get(settings_.timeAxis, name); }
    HRESULT SetTimeAxisName(BSTR name) override { return Set(settings_.timeAxis, name); }
    HRESULT GetValueAxisName(BSTR* name) override { return Get(settings_.valueAxis, name); }
    HRESULT SetValueAxisName(BSTR name) override { return Set(settings_.valueAxis, name); }
    HRESULT AddYNow(double value) override;
    HRESULT AddXY(DATE time, double value) override;
    HRESULT GetSampleCount(LONG* count) override { return Get(static_cast<LONG>(samples_.size()), count); }
    HRESULT GetSample(LONG index, DATE* time, double* value) override;

private:
    std::vector<Method> Methods() override;

    Settings settings_;
    std::deque<Sample> samples_;
};
