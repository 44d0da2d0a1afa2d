#pragma once

#include <optional>

#include "ui/framework/IFdtControl.h"
#include "ui/framework/IUIController.h"

// Gives a popup of the user interface a place in the view. The popup stays the controller's, and a top-level
// window: it comes to its place whenever the view is activated. Without such a popup nothing happens.
class CFdtCustomDialogControl : public IFdtControl {
public:
    CFdtCustomDialogControl(ULONG controlId, IApplicationView* view, IUIController* controller, LONG popupId);

    void Create() override;
    void Destroy() override;
    void SetLabel(const std::wstring&) override {}
    std::wstring GetTypeName() override { return L"FdtCustomDialogControl"; }
    ULONG GetControlId() override { return controlId_; }
    std::wstring GetTag() override { return {}; }
    void SetViewId(LONG) override {}
    void UpdateFromXml(IXMLDOMNode*) override {}
    LONG GetState() override { return ControlState::Normal; }
    void UpdateReadOnly() override {}

    bool NeedsViewBinding() override { return true; }
    void SetView(IApplicationView* view) override;
    void Initialize() override;
    void SetHostWindow(HWND window) override;

    SIZE GetSize() override;
    POINT GetPosition() override;
    void MoveTo(int x, int y) override;
    void OnMoved() override { place_ = GetPosition(); }
    void SetColumnWidth(int) override {}

private:
    IPopup* FindPopup() const { return controller_->FindPopup(popupId_); }

    const ULONG controlId_;
    IApplicationView* const view_;
    IUIController* const controller_;
    const LONG popupId_;
    std::optional<POINT> place_;  // in the view, once a layout manager has chosen it
};
