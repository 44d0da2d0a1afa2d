#include "ui/framework/controls/CustomComboBoxControl.h"

BOOL CFdtCustomComboBoxControl::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                                     LRESULT& result, DWORD map) {
    using This = CFdtCustomComboBoxControl;
    // The base notes that the list has closed before the choice is sent.
    const bool isHandled =
        CFdtChoiceControl::ProcessWindowMessage(window, message, wParam, lParam, result, map);
    const MessageRouter route(this, window, message, wParam, lParam, result);
    return route.Message(OCM_CTLCOLOREDIT, &This::OnColor) ||
           route.Message(OCM_CTLCOLORSTATIC, &This::OnColor) ||
           route.Message(WM_CTLCOLORLISTBOX, &This::OnColor) || route.Message(WM_KEYUP, &This::OnKeyUp) ||
           route.ReflectedCommandCode(CBN_CLOSEUP, &This::OnCommit) ||
           route.ReflectedCommandCode(CBN_KILLFOCUS, &This::OnCommit) ||
           route.ReflectedCommandCode(CBN_SELENDOK, &This::OnChosen) || isHandled;
}

void CFdtCustomComboBoxControl::ApplyValue(IXMLDOMNode* controlData) {
    CFdtChoiceControl::ApplyValue(controlData);
    reference_.reset();
    if (controlData->selectSingleNode(L"./@value")) reference_ = GetSelection();
    if (!IsAvailable()) Select(-1);
}

void CFdtCustomComboBoxControl::ApplyEditable(bool) {
    SendMessage(CB_SHOWDROPDOWN, FALSE);
    Invalidate();  // in the other colour
}

LRESULT CFdtCustomComboBoxControl::OnColor(UINT, WPARAM dc, LPARAM, BOOL&) {
    const int color = IsEditable() ? COLOR_WINDOW : COLOR_BTNFACE;
    SetBkColor(reinterpret_cast<HDC>(dc), GetSysColor(color));
    return reinterpret_cast<LRESULT>(GetSysColorBrush(color));
}

// --- the user's choice ---

bool CFdtCustomComboBoxControl::IsModified() const {
    return CFdtChoiceControl::IsModified() || (reference_ && GetSelection() != *reference_);
}

LRESULT CFdtCustomComboBoxControl::OnKeyUp(UINT, WPARAM key, LPARAM, BOOL& handled) {
    handled = key == VK_RETURN && IsEditable();
    if (handled) Commit();
    return 0;
}

LRESULT CFdtCustomComboBoxControl::OnCommit(WORD, WORD, HWND, BOOL&) {
    Commit();
    return 0;
}

LRESULT CFdtCustomComboBoxControl::OnChosen(WORD, WORD, HWND, BOOL&) {
    if (!IsEditable()) Commit();
    return 0;
}

void CFdtCustomComboBoxControl::Commit() {
    if (!IsEditable()) {
        Select(IsAvailable() ? reference_.value_or(-1) : -1);
        return;
    }
    if (!controller_ || AreEventsBlocked()) return;
    if (IsModified()) {
        static_cast<void>(SendChoice());
    } else {
        UpdateState();
    }
}
