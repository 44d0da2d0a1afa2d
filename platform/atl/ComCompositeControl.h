#pragma once

#include "platform/atl/ComControl.h"
#include "platform/atl/DialogImpl.h"
#include "platform/atl/OwnedHandles.h"

// A control whose window is a dialog of its module, T::IDD, created when it is activated. Its message map
// chains to this one, for the background in the colour of the control's surroundings.
template <class T, class... Interfaces>
class CComCompositeControl
    : public CComControl<T, CAxDialogImpl<T>, Interfaces..., IOleInPlaceActiveObject, IViewObjectEx,
                         ISupportErrorInfo, IPersistStorage, ISpecifyPropertyPages, IQuickActivate,
                         IDataObject, IProvideClassInfo2> {
public:
    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM, LPARAM lParam, LRESULT& result,
                              DWORD) override {
        if (message != WM_CTLCOLORDLG || reinterpret_cast<HWND>(lParam) != window) return FALSE;
        background_.reset(CreateSolidBrush(this->BackColor()));
        result = reinterpret_cast<LRESULT>(background_.get());
        return TRUE;
    }

private:
    GdiObjectPtr background_;
};
