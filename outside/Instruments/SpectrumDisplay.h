#pragma once

#include "interfaces/Instruments.h"
#include "outside/Instruments/Instrument.h"
#include "outside/Instruments/MethodsByName.h"

class CSpectrumDisplay : public CInstrument<CSpectrumDisplay, MethodsByName<ISpectrumDisplay>> {
public:
    static constexpr CLSID classId = CLSID_TiSpectrumDisplay;

    HRESULT GetBarCount(LONG* count) override { return Get(static_cast<LONG>(bars_.size()), count); }
    HRESULT SetBarCount(LONG count) override;
    HRESULT GetBarWidth(LONG* pixels) override { return Get(width_, pixels); }
    HRESULT SetBarWidth(LONG pixels) override { return Set(width_, pixels); }
    HRESULT GetBarSpacing(LONG* pixels) override { return Get(spacing_, pixels); }
    HRESULT SetBarSpacing(LONG pixels) override { return Set(spacing_, pixels); }
    HRESULT GetBarColor(OLE_COLOR* color) override { return Get(barColor_, color); }
    HRESULT SetBarColor(OLE_COLOR color) override { return Set(barColor_, color); }
    HRESULT GetBackColor(OLE_COLOR* color) override { return Get(backColor_, color); }
    HRESULT SetBackColor(OLE_COLOR color) override { return Set(backColor_, color); }
    HRESULT GetScaleMinimum(double* value) override { return Get(minimum_, value); }
    HRESULT SetScaleMinimum(double value) override { return Set(minimum_, value); }
    HRESULT GetScaleMaximum(double* value) override { return Get(maximum_, value); }
    HRESULT SetScaleMaximum(double value) override { return Set(maximum_, value); }
    HRESULT GetBarValue(LONG bar, double* value) override;
    HRESULT SetBarValue(LONG bar, double value) override;
    HRESULT Refresh() override;

    HRESULT Load(IStream* stream) override;

private:
    void Paint(HDC dc, const RECT& area) const override;
    std::vector<Method> Methods() override;
    std::vector<StoredSetting> StoredSettings() override {
        return {{L"BarCount", &storedCount_}, {L"BarWidth", &width_},      {L"BarSpacing", &spacing_},
                {L"BarColor", &barColor_},    {L"BackColor", &backColor_}, {L"ScaleMinimum", &minimum_},
                {L"ScaleMaximum", &maximum_}};
    }

    LONG storedCount_ = 0;  // as the template has it
    LONG width_ = 6;
    LONG spacing_ = 1;
    OLE_COLOR barColor_ = RGB(0, 0, 255);
    OLE_COLOR backColor_ = RGB(255, 255, 255);
    double minimum_ = 0;
    double maximum_ = 100;
    std::vector<double> bars_;
};
