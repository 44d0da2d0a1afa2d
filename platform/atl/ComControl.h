#pragma once

#include "platform/atl/WindowImpl.h"
#include "platform/com/ControlInterfaces.h"
#include "platform/com/Object.h"
#include "platform/system/LastError.h"
#include "platform/window/SystemValues.h"

// The base of controls that other modules show in their windows (see Embedding.h). A control is a COM object
// and its own window, which it has from its activation until it is closed:
//
//     class CLamp : public CComControl<CLamp, CWindowImpl<CLamp>, ILamp> {
//     public:
//         static constexpr CLSID classId = "0A362353-2E5E-11D3-85BF-00105AC8B715"_guid;
//         BOOL ProcessWindowMessage(...) override;  // see MessageMap.h
//     };
//
// It has no stored properties unless it overrides Load. The window keeps the object: it ends when neither its
// last reference nor a message of its window is left.
template <class T, class TWindow, class... Interfaces>
class CComControl : public CComObjectRoot<Interfaces..., IOleObject, IOleInPlaceObjectWindowless, IOleControl,
                                          IPersistStreamInit>,
                    public TWindow {
public:
    HRESULT SetClientSite(IOleClientSite* site) override {
        site_ = site;
        if (site_) TakeBackColor();
        return S_OK;
    }
    HRESULT GetClientSite(IOleClientSite** site) override {
        if (!site) return E_POINTER;
        *site = IOleClientSitePtr(site_).Detach();
        return S_OK;
    }
    HRESULT Close(DWORD) override { return InPlaceDeactivate(); }
    HRESULT DoVerb(LONG verb, MSG*, IOleClientSite*, LONG, HWND, const RECT* position) override {
        if (verb != OLEIVERB_INPLACEACTIVATE) return E_NOTIMPL;
        return position ? Activate(*position) : E_POINTER;
    }
    HRESULT SetExtent(DWORD, SIZE* size) override {
        if (!size) return E_POINTER;
        extent_ = *size;
        return S_OK;
    }
    HRESULT GetExtent(DWORD, SIZE* size) override {
        if (!size) return E_POINTER;
        *size = extent_;
        return S_OK;
    }

    HRESULT GetWindow(HWND* window) override {
        if (!window) return E_POINTER;
        *window = this->m_hWnd;
        return *window ? S_OK : E_FAIL;
    }
    HRESULT InPlaceDeactivate() override {
        if (!this->DestroyWindow()) return S_OK;
        if (const IOleInPlaceSitePtr site(site_); site) site->OnInPlaceDeactivate();
        return S_OK;
    }
    HRESULT SetObjectRects(const RECT* position, const RECT*) override {
        if (!position) return E_POINTER;
        this->MoveWindow(*position);
        return S_OK;
    }

    HRESULT OnAmbientPropertyChange(DISPID property) override {
        if (property != DISPID_AMBIENT_BACKCOLOR && property != DISPID_UNKNOWN) return S_OK;
        TakeBackColor();
        this->Invalidate();
        return S_OK;
    }

    HRESULT GetClassID(CLSID* classId) override {
        if (!classId) return E_POINTER;
        *classId = T::classId;
        return S_OK;
    }
    HRESULT IsDirty() override { return S_FALSE; }
    HRESULT Load(IStream*) override { return S_OK; }
    HRESULT Save(IStream*, BOOL) override { return S_OK; }
    HRESULT GetSizeMax(ULONGLONG* size) override {
        if (!size) return E_POINTER;
        *size = 0;
        return S_OK;
    }
    HRESULT InitNew() override { return S_OK; }

    void OnFinalMessage(HWND) override { windowsReference_.Release(); }

protected:
    OLE_COLOR BackColor() const { return backColor_; }  // on which the control stands

private:
    HRESULT Activate(const RECT& position) {
        if (this->IsWindow()) return SetObjectRects(&position, &position);
        const IOleInPlaceSitePtr site(site_);
        if (!site || site->CanInPlaceActivate() != S_OK) return E_UNEXPECTED;
        HWND parent = nullptr;
        HRESULT result = site->GetWindow(&parent);
        if (SUCCEEDED(result)) result = site->OnInPlaceActivate();
        if (FAILED(result)) return result;

        windowsReference_ = IUnknownPtr(this->GetUnknown());
        SetLastError(ERROR_SUCCESS);
        if (!this->Create(parent, position)) {
            const auto reason = static_cast<HRESULT>(GetLastError());
            windowsReference_.Release();  // there may have been no window at all
            site->OnInPlaceDeactivate();
            return FAILED(reason) ? reason : E_FAIL;
        }
        this->ShowWindow(SW_SHOW);
        return site_ ? site_->ShowObject() : E_ABORT;
    }

    void TakeBackColor() { backColor_ = AmbientBackColor(site_).value_or(GetSysColor(COLOR_BTNFACE)); }

    IOleClientSitePtr site_;
    SIZE extent_;
    OLE_COLOR backColor_ = GetSysColor(COLOR_BTNFACE);
    IUnknownPtr windowsReference_;
};
