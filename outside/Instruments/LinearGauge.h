#pragma once

#include "interfaces/Instruments.h"
#include "outside/Instruments/Instrument.h"

class CLinearGauge : public CInstrument<CLinearGauge, IDispatchImpl<ILinearGauge>> {
public:
    static constexpr CLSID classId = CLSID_TiLinearGauge;

    HRESULT GetPosition(double* position) override { return Get(position_, position); }
    HRESULT SetPosition(double position) override { return Set(position_, position); }
    HRESULT GetPositionMaximum(double* position) override { return Get(maximum_, position); }
    HRESULT SetPositionMaximum(double position) override { return Set(maximum_, position); }
    HRESULT GetLowerLimit(double* position) override { return Get(lowerLimit_, position); }
    HRESULT SetLowerLimit(double position) override { return Set(lowerLimit_, position); }
    HRESULT GetColor(OLE_COLOR* color) override { return Get(color_, color); }
    HRESULT SetColor(OLE_COLOR color) override { return Set(color_, color); }
    HRESULT GetActive(LONG* active) override { return Get(active_, active); }
    HRESULT SetActive(LONG active) override { return Set(active_, active); }

private:
    void Paint(HDC dc, const RECT& area) const override;
    std::vector<StoredSetting> StoredSettings() override {
        return {{L"Position", &position_},
                {L"PositionMaximum", &maximum_},
                {L"LowerLimit", &lowerLimit_},
                {L"Color", &color_},
                {L"Active", &active_}};
    }

    double position_ = 0;
    double maximum_ = 100;
    double lowerLimit_ = 0;
    OLE_COLOR color_ = RGB(0, 255, 0);
    LONG active_ = 1;
};
