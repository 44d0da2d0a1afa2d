#pragma once

#include "platform/atl/OwnedHandles.h"
#include "ui/framework/controls/ButtonControl.h"

// A button with a label on its left, and an icon if it has one.
class CFdtLabelButtonControl : public CFdtButtonControl {
public:
    CFdtLabelButtonControl(ULONG controlId, IApplicationView* view, IUIController* controller)
        : CFdtButtonControl(L"FdtLabelButtonControl", controlId, view, controller) {}
    ~CFdtLabelButtonControl() override = default;

    void Create() override;
    void SetLabel(const std::wstring& text) override { CFdtControlBase::SetLabel(text); }
    void SetButtonText(const std::wstring& text);  // beside the icon
    void SetButtonIcon(const std::wstring& path);  // none when it cannot be loaded

private:
    void ApplyValue(IXMLDOMNode* controlData) override;

    GdiObjectPtr icon_;
};
