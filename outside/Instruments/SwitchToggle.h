/*
 * Keeps a switch's position and knob width as COM properties and paints the switch from them.
 */
#pragma once

#include "interfaces/Instruments.h"
#include "outside/Instruments/Instrument.h"

class CSwitchToggle : public CInstrument<CSwitchToggle, IDispatchImpl<ISwitchToggle>> {
public:
    static constexpr CLSID classId = CLSID_TiSwitchToggle;

    HRESULT GetOn(VARIANT_BOOL* on) override { return Get(on_, on); }
    HRESULT SetOn(VARIANT_BOOL on) override { return Set(on_, ToVariantBool(on == VARIANT_TRUE)); }
    HRESULT GetKnobWidth(LONG* pixels) override { return Get(knobWidth_, pixels); }
    HRESULT SetKnobWidth(LONG pixels) override { return Set(knobWidth_, pixels); }

private:
    void Paint(HDC dc, const RECT& area) const override;
    /* The pointers lead into this object and must not outlive it; what is written through them
       does not pass through SetOn or SetKnobWidth. */
    std::vector<StoredSetting> StoredSettings() override {
        return {{L"On", &on_}, {L"KnobWidth", &knobWidth_}};
    }

    VARIANT_BOOL on_ = VARIANT_FALSE;
    LONG knobWidth_ = 16;
};
