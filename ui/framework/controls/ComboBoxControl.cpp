#include "ui/framework/controls/ComboBoxControl.h"

BOOL CFdtComboBoxControl::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                               LRESULT& result, DWORD map) {
    const MessageRouter route(this, window, message, wParam, lParam, result);
    return route.ReflectedCommandCode(CBN_SELCHANGE, &CFdtComboBoxControl::OnChoice) ||
           CFdtChoiceControl::ProcessWindowMessage(window, message, wParam, lParam, result, map);
}

LRESULT CFdtComboBoxControl::OnChoice(WORD, WORD, HWND, BOOL&) {
    if (controller_ && !AreEventsBlocked()) static_cast<void>(SendChoice());
    return 0;
}
