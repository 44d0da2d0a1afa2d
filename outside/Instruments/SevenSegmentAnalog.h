#pragma once

#include "interfaces/Instruments.h"
#include "outside/Instruments/Instrument.h"

class CSevenSegmentAnalog : public CInstrument<CSevenSegmentAnalog, IDispatchImpl<ISevenSegmentAnalog>> {
public:
    static constexpr CLSID classId = CLSID_TiSevenSegmentAnalog;

    HRESULT GetValue(double* value) override { return Get(value_, value); }
    HRESULT SetValue(double value) override { return Set(value_, value); }
    HRESULT GetSegmentColor(OLE_COLOR* color) override { return Get(color_, color); }
    HRESULT SetSegmentColor(OLE_COLOR color) override { return Set(color_, color); }

private:
    void Paint(HDC dc, const RECT& area) const override;
    std::vector<StoredSetting> StoredSettings() override {
        return {{L"Value", &value_}, {L"SegmentColor", &color_}};
    }

    double value_ = 0;
    OLE_COLOR color_ = RGB(0, 255, 0);
};
