#pragma once

#include "platform/atl/AxHostWindow.h"
#include "platform/atl/Window.h"
#include "platform/window/DialogTemplate.h"

// A window that shows another module's control:
//
//     CAxWindow host;
//     host.Create(page, {0, 0, 20, 20}, nullptr, WS_CHILD | WS_VISIBLE);
//     _com_util_CheckError(host.CreateControl(L"isDigitalLibrary.iLedRoundX"));
//     host.QueryControl(&led);
class CAxWindow : public CWindow {
public:
    using CWindow::CWindow;

    // With a text it creates the control of that name too; null when there is none.
    HWND Create(HWND parent, const RECT& rect = {}, LPCWSTR text = nullptr,
                DWORD style = WS_CHILD | WS_VISIBLE, DWORD exStyle = 0, std::uintptr_t id = 0) {
        m_hWnd = CreateWindowExW(exStyle, axHostClassName, text, style, rect.left, rect.top,
                                 rect.right - rect.left, rect.bottom - rect.top, parent,
                                 reinterpret_cast<HMENU>(id), AtlAxWinInit(), nullptr);
        return m_hWnd;
    }

    // By class id or ProgID; without stored properties it is new.
    HRESULT CreateControl(LPCWSTR name, IStream* properties = nullptr) {
        const CAxHostWindowPtr host = HostOfWindow(m_hWnd);
        return host ? host->CreateControl(name, properties) : E_FAIL;
    }

    template <class Interface>
    HRESULT QueryControl(Interface** object) const {
        *object = nullptr;
        const CAxHostWindowPtr host = HostOfWindow(m_hWnd);
        const IUnknownPtr control = host ? host->Control() : nullptr;
        return control ? control->QueryInterface(Interface::iid, reinterpret_cast<void**>(object)) : E_FAIL;
    }

    // The control's own window in this one.
    HWND GetControlWindow() const {
        const CAxHostWindowPtr host = HostOfWindow(m_hWnd);
        return host ? WindowOfControl(host->Control()) : nullptr;
    }

    // On which the control stands; at first that of dialogs.
    void SetBackColor(OLE_COLOR color) {
        if (const CAxHostWindowPtr host = HostOfWindow(m_hWnd)) host->SetBackColor(color);
    }
};
