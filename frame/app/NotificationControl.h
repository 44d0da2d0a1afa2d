#pragma once

#include <functional>
#include <string>

#include "interfaces/NorvixSatellite.h"
#include "platform/com/Object.h"

// A control without a page, for a program that wants to hear what a DTM tells its user interfaces.
class NotificationControl
    : public CComObjectRoot<IDispatchImpl<IDtmActiveXControl>, IDispatchImpl<IUpdateUI>> {
public:
    // The kind (interfaces/UINotifications.h) and its text; on the thread that made the control.
    std::function<void(LONG kind, const std::wstring& text)> onUpdate;

    HRESULT Init(BSTR, BSTR, IDtm*, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT PrepareToRelease(VARIANT_BOOL* result) override {
        if (!result) return E_POINTER;
        *result = VARIANT_TRUE;
        return S_OK;
    }
    HRESULT UpdateUI(LONG kind, VARIANT payload) override {
        if (onUpdate) onUpdate(kind, static_cast<_bstr_t>(_variant_t(payload)).str());
        return S_OK;
    }

protected:
    ~NotificationControl() = default;
};
