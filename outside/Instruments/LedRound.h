#pragma once

#include "interfaces/Instruments.h"
#include "outside/Instruments/Instrument.h"

class CLedRound : public CInstrument<CLedRound, IDispatchImpl<ILedRound>> {
public:
    static constexpr CLSID classId = CLSID_TiLedRound;

    HRESULT GetOn(VARIANT_BOOL* on) override { return Get(on_, on); }
    HRESULT SetOn(VARIANT_BOOL on) override { return Set(on_, ToVariantBool(on == VARIANT_TRUE)); }
    HRESULT GetOnColor(OLE_COLOR* color) override { return Get(onColor_, color); }
    HRESULT SetOnColor(OLE_COLOR color) override { return Set(onColor_, color); }
    HRESULT GetGlossy(VARIANT_BOOL* glossy) override { return Get(glossy_, glossy); }
    HRESULT SetGlossy(VARIANT_BOOL glossy) override {
        return Set(glossy_, ToVariantBool(glossy == VARIANT_TRUE));
    }

private:
    void Paint(HDC dc, const RECT& area) const override;
    std::vector<StoredSetting> StoredSettings() override {
        return {{L"On", &on_}, {L"OnColor", &onColor_}, {L"Glossy", &glossy_}};
    }

    VARIANT_BOOL on_ = VARIANT_FALSE;
    VARIANT_BOOL glossy_ = VARIANT_FALSE;
    OLE_COLOR onColor_ = RGB(0, 255, 0);
};
