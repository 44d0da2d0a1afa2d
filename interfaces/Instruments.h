#pragma once

#include "platform/com/Embedding.h"

// Displays that pages place in their dialogs, from another maker. They take no input. What a page's template
// stores for one is text, a line for each setting, in UTF-8: "BarCount=11", "BarColor=0x2222AC". The names
// are those of the methods below, without Get and Set.

// In pixels. A display fills its host's window until it is given another size.
struct IInstrument : IDispatch {
    static constexpr GUID iid = "5232274C-36C4-43D4-B2D5-B9CB63017C1A"_guid;
    using Parent = IDispatch;

    virtual HRESULT GetSize(LONG* width, LONG* height) = 0;
    virtual HRESULT SetSize(LONG width, LONG height) = 0;
};

// A number in seven-segment digits.
struct ISevenSegmentAnalog : IInstrument {
    static constexpr GUID iid = "C5412E2F-2E2F-11D3-85BF-00105AC8B715"_guid;
    using Parent = IInstrument;

    virtual HRESULT GetValue(double* value) = 0;
    virtual HRESULT SetValue(double value) = 0;
    virtual HRESULT GetSegmentColor(OLE_COLOR* color) = 0;
    virtual HRESULT SetSegmentColor(OLE_COLOR color) = 0;  // black shows no value
};

// A round lamp, lit or dark.
struct ILedRound : IInstrument {
    static constexpr GUID iid = "0A36234F-2E5E-11D3-85BF-00105AC8B715"_guid;
    using Parent = IInstrument;

    virtual HRESULT GetOn(VARIANT_BOOL* on) = 0;
    virtual HRESULT SetOn(VARIANT_BOOL on) = 0;
    virtual HRESULT GetOnColor(OLE_COLOR* color) = 0;
    virtual HRESULT SetOnColor(OLE_COLOR color) = 0;
    virtual HRESULT GetGlossy(VARIANT_BOOL* glossy) = 0;
    virtual HRESULT SetGlossy(VARIANT_BOOL glossy) = 0;  // with a reflection on the glass
};

// A switch between two texts that stand beside it: on points to the right one.
struct ISwitchToggle : IInstrument {
    static constexpr GUID iid = "0A362393-2E5E-11D3-85BF-00105AC8B715"_guid;
    using Parent = IInstrument;

    virtual HRESULT GetOn(VARIANT_BOOL* on) = 0;
    virtual HRESULT SetOn(VARIANT_BOOL on) = 0;
    virtual HRESULT GetKnobWidth(LONG* pixels) = 0;
    virtual HRESULT SetKnobWidth(LONG pixels) = 0;
};

// A horizontal bar from 0 to the maximum.
struct ILinearGauge : IInstrument {
    static constexpr GUID iid = "C5412DE3-2E2F-11D3-85BF-00105AC8B715"_guid;
    using Parent = IInstrument;

    virtual HRESULT GetPosition(double* position) = 0;
    virtual HRESULT SetPosition(double position) = 0;
    virtual HRESULT GetPositionMaximum(double* position) = 0;
    virtual HRESULT SetPositionMaximum(double position) = 0;
    // The lowest position that makes sense, marked on the scale; 0 is not marked.
    virtual HRESULT GetLowerLimit(double* position) = 0;
    virtual HRESULT SetLowerLimit(double position) = 0;
    virtual HRESULT GetColor(OLE_COLOR* color) = 0;
    virtual HRESULT SetColor(OLE_COLOR color) = 0;
    virtual HRESULT GetActive(LONG* active) = 0;
    virtual HRESULT SetActive(LONG active) = 0;  // 0 shows no position
};

// Upright bars beside each other.
struct ISpectrumDisplay : IInstrument {
    static constexpr GUID iid = "C96BECF5-72F6-44A0-95E4-BB8E65C85B57"_guid;
    using Parent = IInstrument;

    virtual HRESULT GetBarCount(LONG* count) = 0;
    virtual HRESULT SetBarCount(LONG count) = 0;  // 0 to 1000; the bars that stay keep their values
    virtual HRESULT GetBarWidth(LONG* pixels) = 0;
    virtual HRESULT SetBarWidth(LONG pixels) = 0;
    virtual HRESULT GetBarSpacing(LONG* pixels) = 0;
    virtual HRESULT SetBarSpacing(LONG pixels) = 0;
    virtual HRESULT GetBarColor(OLE_COLOR* color) = 0;
    virtual HRESULT SetBarColor(OLE_COLOR color) = 0;
    virtual HRESULT GetBackColor(OLE_COLOR* color) = 0;
    virtual HRESULT SetBackColor(OLE_COLOR color) = 0;
    virtual HRESULT GetScaleMinimum(double* value) = 0;
    virtual HRESULT SetScaleMinimum(double value) = 0;
    virtual HRESULT GetScaleMaximum(double* value) = 0;
    virtual HRESULT SetScaleMaximum(double value) = 0;
    // Bars count from 0; E_INVALIDARG when there is no such bar. SetBarValue is also reached by its name.
    virtual HRESULT GetBarValue(LONG bar, double* value) = 0;
    virtual HRESULT SetBarValue(LONG bar, double value) = 0;
    virtual HRESULT Refresh() = 0;  // paints what has changed at once
};

inline constexpr CLSID CLSID_TiSevenSegmentAnalog = "C5412E33-2E2F-11D3-85BF-00105AC8B715"_guid;
inline constexpr CLSID CLSID_TiLedRound = "0A362353-2E5E-11D3-85BF-00105AC8B715"_guid;
inline constexpr CLSID CLSID_TiSwitchToggle = "0A362397-2E5E-11D3-85BF-00105AC8B715"_guid;
inline constexpr CLSID CLSID_TiLinearGauge = "C5412DE7-2E2F-11D3-85BF-00105AC8B715"_guid;
inline constexpr CLSID CLSID_TiSpectrumDisplay = "62B89339-CB7D-4F5E-B22E-6D2CE7DE2791"_guid;

// The same as dialog templates name them.
inline constexpr wchar_t sevenSegmentAnalog[] = L"{C5412E33-2E2F-11D3-85BF-00105AC8B715}";
inline constexpr wchar_t ledRound[] = L"{0A362353-2E5E-11D3-85BF-00105AC8B715}";
inline constexpr wchar_t switchToggle[] = L"{0A362397-2E5E-11D3-85BF-00105AC8B715}";
inline constexpr wchar_t linearGauge[] = L"{C5412DE7-2E2F-11D3-85BF-00105AC8B715}";
inline constexpr wchar_t spectrumDisplay[] = L"{62B89339-CB7D-4F5E-B22E-6D2CE7DE2791}";

// The round lamp, for windows that create it themselves.
inline constexpr wchar_t ledRoundProgId[] = L"isDigitalLibrary.iLedRoundX";

using IInstrumentPtr = _com_ptr_t<IInstrument>;
using ISevenSegmentAnalogPtr = _com_ptr_t<ISevenSegmentAnalog>;
using ILedRoundPtr = _com_ptr_t<ILedRound>;
using ISwitchTogglePtr = _com_ptr_t<ISwitchToggle>;
using ILinearGaugePtr = _com_ptr_t<ILinearGauge>;
using ISpectrumDisplayPtr = _com_ptr_t<ISpectrumDisplay>;
