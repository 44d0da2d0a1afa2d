#pragma once

#include "ui/framework/controls/ChoiceControl.h"

// Sends the choice when the list closes, on Return and when it loses the focus, as long as it differs from
// the DTM's value. While nobody may edit, the list still opens to be read, and a change is put back.
class CFdtCustomComboBoxControl : public CFdtChoiceControl {
public:
    CFdtCustomComboBoxControl(ULONG controlId, IApplicationView* view, IUIController* controller,
                              bool stateToolTips)
        : CFdtChoiceControl(L"FdtCustomComboBoxControl", controlId, view, controller, stateToolTips) {}

private:
    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;
    void ApplyValue(IXMLDOMNode* controlData) override;
    void ApplyEditable(bool editable) override;
    bool IsModified() const override;

    LRESULT OnColor(UINT message, WPARAM dc, LPARAM, BOOL& handled);
    LRESULT OnKeyUp(UINT message, WPARAM key, LPARAM, BOOL& handled);
    LRESULT OnCommit(WORD code, WORD id, HWND control, BOOL& handled);
    LRESULT OnChosen(WORD code, WORD id, HWND control, BOOL& handled);

    void Commit();  // afterwards the control may have ended

    std::optional<int>
        reference_;  // the choice that is the DTM's value, -1 for none; nothing without a value
};
