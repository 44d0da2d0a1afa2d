#pragma once

#include "platform/atl/WindowImpl.h"
#include "platform/window/DateTimePickerMessages.h"
#include "ui/framework/controls/ControlBase.h"

// A date, which travels as "2024-03-05". It is sent when the calendar closes, on Return and when the control
// loses the focus, if it differs from the DTM's date and is valid.
class CFdtDatePickerControl : public CWindowImpl<CFdtDatePickerControl>, public CFdtControlBase {
public:
    static constexpr CWndClassInfo classInfo{.superclass = L"SysDateTimePick32"};

    CFdtDatePickerControl(ULONG controlId, IApplicationView* view, IUIController* controller,
                          bool stateToolTips)
        : CFdtControlBase(L"FdtDatePickerControl", controlId, view, controller, stateToolTips) {}

    void Create() override;

private:
    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;
    void ApplyValue(IXMLDOMNode* controlData) override;
    HWND GetToolTipWindow() const override { return control_; }
    std::optional<std::wstring> Validate() override { return Check(GetDateText().c_str()); }
    bool HasInput() const override { return GetDateText() != keptDate_; }

    LRESULT OnKeyUp(UINT message, WPARAM key, LPARAM, BOOL& handled);
    LRESULT OnKillFocus(UINT message, WPARAM, LPARAM, BOOL& handled);
    LRESULT OnCloseUp(int id, NMHDR* header, BOOL& handled);

    std::wstring GetDateText() const;
    void SendDate();  // afterwards the control may have ended

    std::wstring keptDate_;  // that of the last ControlData
};
