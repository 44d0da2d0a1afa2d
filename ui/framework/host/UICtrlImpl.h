#pragma once

#include "interfaces/NorvixSatellite.h"
#include "interfaces/UserInterface.h"
#include "platform/atl/ComCompositeControl.h"
#include "ui/framework/UIMessages.h"
#include "ui/framework/host/FdtActiveXImpl.h"

// The control of a user interface, which a frame hosts and a DTM notifies, with its edit model in it. All
// that a module has of its own is
//
//     class CUICtrl : public CUICtrlImpl<CUICtrl, CEditModel, dravikUI> {};
//     const UserInterfaceModule module(dravikUI, com::CreateClassObject<CUICtrl>);
template <class T, class EditModel, const UserInterface& identity>
class CUICtrlImpl : public CFdtActiveXImpl,
                    public CComCompositeControl<T, IDispatchImpl<IUICtrl>, IDispatchImpl<IUpdateUI>,
                                                IDispatchImpl<IDtmActiveXControl>> {
    using Control = CComCompositeControl<T, IDispatchImpl<IUICtrl>, IDispatchImpl<IUpdateUI>,
                                         IDispatchImpl<IDtmActiveXControl>>;

public:
    static constexpr CLSID classId = identity.classId;
    static constexpr int IDD = 104;  // an empty dialog of the framework

    HRESULT FinalConstruct() {
        EnableNotificationQueue(true);
        SetProgId(identity.progId);
        SetEditModel(&editModel_);
        return S_OK;
    }

    HRESULT InterfaceSupportsErrorInfo(REFIID iid) override { return iid == IUICtrl::iid ? S_OK : S_FALSE; }

    HRESULT Init(BSTR invokeId, BSTR functionCall, IDtm* dtm, VARIANT_BOOL* result) override {
        return CFdtActiveXImpl::Init(invokeId, functionCall, dtm, result);
    }
    HRESULT PrepareToRelease(VARIANT_BOOL* result) override {
        return CFdtActiveXImpl::PrepareToRelease(result);
    }
    HRESULT UpdateUI(LONG kind, VARIANT payload) override { return CFdtActiveXImpl::UpdateUI(kind, payload); }

    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override {
        if (CFdtActiveXImpl::ProcessWindowMessage(window, message, wParam, lParam, result) ||
            Control::ProcessWindowMessage(window, message, wParam, lParam, result, map)) {
            return TRUE;
        }
        // A model that prints posts this message, so that its event ends before.
        if constexpr (requires(EditModel & model) { model.RequestPrint(); }) {
            if (message == WM_PRINT_REQUEST) {
                controller_.Try([this] { editModel_.RequestPrint(); });
                result = 1;
                return TRUE;
            }
        }
        return ReflectNotification(window, message, wParam, lParam, result);
    }

protected:
    IDtmActiveXControl* GetControl() override { return this; }
    HWND GetControlWindow() override { return this->m_hWnd; }

private:
    EditModel editModel_;
};
