/*
 * Implements the window class that hosts an ActiveX control and the site object behind each such
 * window. HostProcedure creates the host with the window, stores it in the user data and turns
 * window messages into calls on it. CreateControl makes a control, gives it its site and
 * properties and activates it in place; ReleaseControl undoes this when the window is destroyed or
 * another control follows. Other code reaches the host through HostOfWindow, which asks the window
 * by message.
 */
#include "platform/atl/AxHostWindow.h"

#include <string_view>

#include "platform/atl/WindowClassInfo.h"
#include "platform/com/ComError.h"
#include "platform/com/Registry.h"
#include "platform/window/DialogTemplate.h"
#include "platform/window/Input.h"
#include "platform/window/SystemValues.h"

namespace {

constexpr UINT WM_ATLGETHOST = 0xC0A0;  // above the programs' own messages

IStreamPtr StreamOf(std::string_view data) {
    IStreamPtr stream;
    _com_util_CheckError(CreateStreamOnHGlobal(nullptr, TRUE, &stream));
    _com_util_CheckError(stream->Write(data.data(), static_cast<ULONG>(data.size()), nullptr));
    // Writing has left the position at the end, where the control would find nothing to read.
    _com_util_CheckError(stream->Seek(0, STREAM_SEEK_SET, nullptr));
    return stream;
}

// The window's text names its control; a template may bring that one's stored properties.
LRESULT OnCreate(CAxHostWindow& host, const CREATESTRUCTW& create) {
    // A window without text starts empty and can get its control later through CreateControl.
    if (!create.lpszName || !*create.lpszName) return 0;
    const auto* fromTemplate = static_cast<const DialogControl*>(create.lpCreateParams);
    const IStreamPtr properties =
        fromTemplate && !fromTemplate->properties.empty() ? StreamOf(fromTemplate->properties) : nullptr;
    const HRESULT result = host.CreateControl(create.lpszName, properties);
    if (SUCCEEDED(result)) return 0;
    SetLastError(static_cast<DWORD>(result));
    // Makes the creation of the window fail; the caller finds the control's error in GetLastError.
    return -1;
}

// The window holds one reference to its host, in its user data.
CComObject<CAxHostWindow>* StoredHost(HWND window) {
    return reinterpret_cast<CComObject<CAxHostWindow>*>(GetWindowLongPtrW(window, GWLP_USERDATA));
}

LRESULT HostProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_NCCREATE) {
        CAxHostWindowPtr created;
        if (FAILED(CComObject<CAxHostWindow>::CreateInstance(created, window))) return FALSE;
        // Detach hands the reference over to the window, which gives it back at WM_NCDESTROY.
        SetWindowLongPtrW(window, GWLP_USERDATA, reinterpret_cast<std::intptr_t>(created.Detach()));
        return DefWindowProcW(window, message, wParam, lParam);
    }
    // Holds a reference of its own during the message, so the host outlives a handler that
    // destroys the window.
    const CAxHostWindowPtr host(StoredHost(window));
    if (!host) return DefWindowProcW(window, message, wParam, lParam);
    switch (message) {
        case WM_CREATE: {
            const auto& create = *reinterpret_cast<const CREATESTRUCTW*>(lParam);
            // Tab goes on into the control.
            SetWindowLongPtrW(window, GWL_EXSTYLE, create.dwExStyle | WS_EX_CONTROLPARENT);
            return OnCreate(*host, create);
        }
        case WM_SIZE: host->FitControl(); return 0;
        case WM_SETFOCUS:
            if (const HWND control = WindowOfControl(host->Control())) SetFocus(control);
            return 0;
        // The child windows still exist at this point, so the control can close its own in good
        // order.
        case WM_DESTROY: host->ReleaseControl(); return 0;
        case WM_NCDESTROY:
            // Cleared before the release, so that no later message finds a host that is gone.
            SetWindowLongPtrW(window, GWLP_USERDATA, 0);
            host->Release();
            return 0;
        case WM_ATLGETHOST: return reinterpret_cast<LRESULT>(host.GetInterfacePtr());
        default: return DefWindowProcW(window, message, wParam, lParam);
    }
}

}  // namespace

HINSTANCE AtlAxWinInit() {
    // Both are static: the class is set up at the first call, and later calls only return the
    // instance.
    static constexpr CWndClassInfo info{.name = axHostClassName, .procedure = &HostProcedure};
    static const RegisteredWindowClass windowClass(info, &info);
    return windowClass.Instance();
}

CAxHostWindowPtr HostOfWindow(HWND window) {
    // The message gives a borrowed pointer, to which the returned smart pointer adds its own
    // reference. Other windows normally answer 0, which gives an empty one.
    return reinterpret_cast<CComObject<CAxHostWindow>*>(SendMessageW(window, WM_ATLGETHOST, 0, 0));
}

HWND WindowOfControl(IUnknown* control) {
    const IOleInPlaceObjectPtr object(control);
    HWND window = nullptr;
    return object && SUCCEEDED(object->GetWindow(&window)) ? window : nullptr;
}

HRESULT CAxHostWindow::CreateControl(LPCWSTR name, IStream* properties) {
    ReleaseControl();
    CLSID classId;
    // Text that is no class id is looked up as a ProgID.
    if (!GuidFromText(name, classId)) {
        const HRESULT result = CLSIDFromProgID(name, &classId);
        if (FAILED(result)) return result;
    }
    HRESULT result = control_.CreateInstance(classId);
    if (SUCCEEDED(result)) result = Activate(properties);
    if (SUCCEEDED(result) && !control_) result = E_ABORT;  // a handler has destroyed the window
    if (FAILED(result)) ReleaseControl();
    return result;
}

HRESULT CAxHostWindow::Activate(IStream* properties) {
    // Keeps the control alive to the end of this method, even if a handler releases it from the
    // host meanwhile.
    const IOleObjectPtr object(control_);
    if (!object) return E_NOINTERFACE;
    // The site comes first, so that the control can already ask for ambient properties while it
    // loads. Properties come before activation, so that its window starts with them.
    HRESULT result = object->SetClientSite(this);
    if (FAILED(result)) return result;
    if (const IPersistStreamInitPtr stored(object); stored) {
        result = properties ? stored->Load(properties) : stored->InitNew();
        if (FAILED(result)) return result;
    }
    RECT client;
    ::GetClientRect(window_, &client);
    SIZE extent = PixelsToHimetric({client.right, client.bottom});
    object->SetExtent(DVASPECT_CONTENT, &extent);  // a control may keep its own
    return object->DoVerb(OLEIVERB_INPLACEACTIVATE, nullptr, this, 0, window_, &client);
}

void CAxHostWindow::ReleaseControl() {
    // Empties control_ before anything is called, so a nested call finds nothing left to release.
    const IOleObjectPtr object(IUnknownPtr(std::move(control_)));
    if (!object) return;
    // Closing comes before the site is taken away, because a control may report its deactivation
    // to the site. Taking the site away then ends the circle in which host and control hold each
    // other.
    object->Close(OLECLOSE_NOSAVE);
    object->SetClientSite(nullptr);
}

void CAxHostWindow::SetBackColor(OLE_COLOR color) {
    // Stored first, since the control may ask for the new colour through Invoke during the
    // notification.
    backColor_ = color;
    if (const IOleControlPtr control(control_); control) {
        control->OnAmbientPropertyChange(DISPID_AMBIENT_BACKCOLOR);
    }
}

void CAxHostWindow::FitControl() const {
    const IOleInPlaceObjectPtr object(control_);
    // WM_SIZE also arrives while there is no control yet.
    if (!object) return;
    RECT client;
    ::GetClientRect(window_, &client);
    object->SetObjectRects(&client, &client);
}

HRESULT CAxHostWindow::GetWindow(HWND* window) {
    if (!window) return E_POINTER;
    *window = window_;
    return S_OK;
}

HRESULT CAxHostWindow::Invoke(DISPID member, REFIID, LCID, WORD flags, DISPPARAMS*, VARIANT* result, void*,
                              UINT*) {
    // The background colour is the one ambient property offered, and it can only be read; controls
    // must use their own defaults for others.
    if (member != DISPID_AMBIENT_BACKCOLOR || !(flags & DISPATCH_PROPERTYGET)) return DISP_E_MEMBERNOTFOUND;
    if (!result) return E_POINTER;
    *result = _variant_t(static_cast<LONG>(backColor_)).Detach();
    return S_OK;
}
