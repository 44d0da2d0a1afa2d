#pragma once

#include "ui/framework/controls/TextControl.h"

// A text of the characters that packed ASCII knows. What is typed becomes capitals; other characters cannot
// be typed or pasted. The clipboard's keys do nothing here, its menu does.
class CFdtPackedAsciiControl : public CFdtTextControl {
public:
    CFdtPackedAsciiControl(ULONG controlId, IApplicationView* view, IUIController* controller,
                           bool stateToolTips)
        : CFdtTextControl(L"FdtPackedAsciiControl", controlId, view, controller, stateToolTips) {}

    void Create() override;

protected:
    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;

private:
    LRESULT OnChar(UINT message, WPARAM character, LPARAM, BOOL& handled);
    LRESULT OnPaste(UINT message, WPARAM, LPARAM, BOOL& handled);
};
