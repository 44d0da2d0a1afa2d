#pragma once

#include "platform/com/Embedding.h"
#include "platform/com/Object.h"
#include "platform/window/SystemValues.h"

// What stands behind a window of the class "AtlAxWin": the site of the control that lives in it. Programs use
// CAxWindow (AxWindow.h), dialog templates name the control's class id.
//
// The control comes with the window or later, and goes with it.
class CAxHostWindow : public CComObjectRoot<IOleClientSite, IOleInPlaceSite, IDispatchImpl<IDispatch>> {
public:
    explicit CAxHostWindow(HWND window) : window_(window) {}

    // By class id, with or without braces, or ProgID; it takes the place of the control before. A control
    // that fails on the way is let go again.
    HRESULT CreateControl(LPCWSTR name, IStream* properties);
    void ReleaseControl();
    IUnknownPtr Control() const { return control_; }

    void SetBackColor(OLE_COLOR color);  // and tells the control
    void FitControl() const;             // to the window's client area

    HRESULT ShowObject() override { return S_OK; }

    HRESULT GetWindow(HWND* window) override;
    HRESULT CanInPlaceActivate() override { return S_OK; }
    HRESULT OnInPlaceActivate() override { return S_OK; }
    HRESULT OnInPlaceDeactivate() override { return S_OK; }

    // The ambient properties.
    HRESULT Invoke(DISPID member, REFIID reserved, LCID locale, WORD flags, DISPPARAMS* arguments,
                   VARIANT* result, void* exception, UINT* badArgument) override;

private:
    HRESULT Activate(IStream* properties);

    const HWND window_;
    IUnknownPtr control_;
    OLE_COLOR backColor_ = GetSysColor(COLOR_BTNFACE);
};

using CAxHostWindowPtr = _com_ptr_t<CComObject<CAxHostWindow>>;

// Makes the class "AtlAxWin" known to this module; what creates dialogs and hosts here has done so.
HINSTANCE AtlAxWinInit();

CAxHostWindowPtr HostOfWindow(HWND window);  // empty for another class's window

// Of a control that has one.
HWND WindowOfControl(IUnknown* control);
