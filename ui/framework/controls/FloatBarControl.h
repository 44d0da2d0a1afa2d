#pragma once

#include "platform/atl/OwnedHandles.h"
#include "ui/framework/controls/ControlBase.h"

// A value as a bar between its minimum and its maximum, whose texts stand at its ends. Beside its label
// stands the value itself. It only shows.
class CFdtFloatBarControl : public CFdtControlBase {
public:
    CFdtFloatBarControl(ULONG controlId, IApplicationView* view, IUIController* controller,
                        bool stateToolTips)
        : CFdtControlBase(L"FdtFloatBarControl", controlId, view, controller, stateToolTips) {}

    void SetVertical(bool vertical) { vertical_ = vertical; }  // before Create
    void Create() override;

private:
    void ApplyValue(IXMLDOMNode* controlData) override;
    void ApplyEditable(bool) override {}
    std::optional<std::wstring> Validate() override;

    // Where the value stands between minimum and maximum; below 0 or above 1 when it is outside. Nothing when
    // a text is no number.
    std::optional<double> GetShare() const;

    bool vertical_ = false;
    GdiObjectPtr boldFont_;
    HWND valueText_ = nullptr;
    HWND minimumText_ = nullptr;
    HWND maximumText_ = nullptr;
    std::wstring value_;  // as the DTM writes them, without unit
    std::wstring minimum_;
    std::wstring maximum_;
};
