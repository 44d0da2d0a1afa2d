#pragma once

#include "ui/framework/controls/AtlButtonBase.h"
#include "ui/framework/controls/ControlBase.h"

// A button that starts an action.
class CFdtButtonControl : public CAtlButtonBase, public CFdtControlBase {
public:
    CFdtButtonControl(ULONG controlId, IApplicationView* view, IUIController* controller)
        : CFdtControlBase(L"FdtButtonControl", controlId, view, controller) {}

    void Create() override;
    void SetLabel(const std::wstring& text) override { SetCaption(text); }
    void SetActionId(LONG id) { actionId_ = id; }  // -1: none, which is sent too

protected:
    CFdtButtonControl(LPCWSTR typeName, ULONG controlId, IApplicationView* view, IUIController* controller)
        : CFdtControlBase(typeName, controlId, view, controller) {}

    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;
    HWND GetToolTipWindow() const override { return control_; }

private:
    LRESULT OnClick(WORD code, WORD id, HWND control, BOOL& handled);

    LONG actionId_ = -1;
};
