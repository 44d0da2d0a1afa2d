#pragma once

#include "ui/framework/controls/ChoiceControl.h"

// Sends each change of the choice at once. While nobody may edit it is disabled.
class CFdtComboBoxControl : public CFdtChoiceControl {
public:
    CFdtComboBoxControl(ULONG controlId, IApplicationView* view, IUIController* controller,
                        bool stateToolTips)
        : CFdtChoiceControl(L"FdtComboBoxControl", controlId, view, controller, stateToolTips) {}

private:
    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;
    LRESULT OnChoice(WORD code, WORD id, HWND control, BOOL& handled);
};
