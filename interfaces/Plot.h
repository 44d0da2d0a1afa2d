#pragma once

#include "interfaces/Instruments.h"

// A strip chart from another maker: channels of samples over a time axis. It begins with one time axis, one
// value axis and no channel. Axes count from 0, and every object is found again by its name.

struct IPlotChannel : IDispatch {
    static constexpr GUID iid = "8753DFF3-B539-4255-B4D9-14259C214010"_guid;
    using Parent = IDispatch;

    virtual HRESULT GetName(BSTR* name) = 0;
    virtual HRESULT SetName(BSTR name) = 0;
    virtual HRESULT GetTitle(BSTR* title) = 0;
    virtual HRESULT SetTitle(BSTR title) = 0;  // for the legend, which shows the name without one
    virtual HRESULT GetColor(OLE_COLOR* color) = 0;
    virtual HRESULT SetColor(OLE_COLOR color) = 0;
    virtual HRESULT GetVisible(VARIANT_BOOL* visible) = 0;
    virtual HRESULT SetVisible(VARIANT_BOOL visible) = 0;
    virtual HRESULT GetVisibleInLegend(VARIANT_BOOL* visible) = 0;
    virtual HRESULT SetVisibleInLegend(VARIANT_BOOL visible) = 0;
    virtual HRESULT GetLineWidth(LONG* pixels) = 0;
    virtual HRESULT SetLineWidth(LONG pixels) = 0;
    virtual HRESULT GetTimeAxisName(BSTR* name) = 0;
    virtual HRESULT SetTimeAxisName(BSTR name) = 0;
    virtual HRESULT GetValueAxisName(BSTR* name) = 0;
    virtual HRESULT SetValueAxisName(BSTR name) = 0;

    // Samples come in the order of their times; those that the time axis can no longer show are forgotten.
    // Both methods are also reached by their names.
    virtual HRESULT AddYNow(double value) = 0;
    virtual HRESULT AddXY(DATE time, double value) = 0;
    virtual HRESULT GetSampleCount(LONG* count) = 0;
    virtual HRESULT GetSample(LONG index, DATE* time, double* value) = 0;  // from the oldest one, 0
};

struct IPlotAxis : IDispatch {
    static constexpr GUID iid = "0F22E19C-119E-42E3-8099-EBB5766D5DD3"_guid;
    using Parent = IDispatch;

    virtual HRESULT GetName(BSTR* name) = 0;
    virtual HRESULT SetName(BSTR name) = 0;
    virtual HRESULT GetTitle(BSTR* title) = 0;
    virtual HRESULT SetTitle(BSTR title) = 0;
    // The time axis counts in days, and moves on with the newest sample.
    virtual HRESULT GetMinimum(double* value) = 0;
    virtual HRESULT SetMinimum(double value) = 0;
    virtual HRESULT GetSpan(double* value) = 0;
    virtual HRESULT SetSpan(double value) = 0;  // E_INVALIDARG unless it is positive
    // "hh:nn:ss" shows hours, minutes and seconds; empty shows numbers.
    virtual HRESULT GetLabelFormat(BSTR* format) = 0;
    virtual HRESULT SetLabelFormat(BSTR format) = 0;
    virtual HRESULT GetFont(CY* points, VARIANT_BOOL* bold) = 0;
    virtual HRESULT SetFont(CY points, VARIANT_BOOL bold) = 0;
};

struct IPlot : IInstrument {
    static constexpr GUID iid = "E6C88E7E-98F3-4704-BA39-DFD4BABFE75D"_guid;
    using Parent = IInstrument;

    virtual HRESULT GetBackColor(OLE_COLOR* color) = 0;
    virtual HRESULT SetBackColor(OLE_COLOR color) = 0;
    virtual HRESULT GetFrameColor(OLE_COLOR* color) = 0;
    virtual HRESULT SetFrameColor(OLE_COLOR color) = 0;
    // New ones are named "Channel 1", "Channel 2" and so on, and use the first axes.
    virtual HRESULT AddChannel() = 0;
    // E_INVALIDARG when there is none. These two are also reached by their names.
    virtual HRESULT GetChannelByName(BSTR name, IPlotChannel** channel) = 0;
    virtual HRESULT AddValueAxis() = 0;
    virtual HRESULT GetTimeAxis(LONG index, IPlotAxis** axis) = 0;
    virtual HRESULT GetValueAxis(LONG index, IPlotAxis** axis) = 0;
};

inline constexpr CLSID CLSID_Plot = "02BDF150-7BD7-4C18-9E23-0F73558C8E2A"_guid;
inline constexpr wchar_t plotProgId[] = L"iPlotLibrary.iPlotX";

using IPlotChannelPtr = _com_ptr_t<IPlotChannel>;
using IPlotAxisPtr = _com_ptr_t<IPlotAxis>;
using IPlotPtr = _com_ptr_t<IPlot>;
