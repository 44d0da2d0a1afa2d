/*
 * Holds what fields with an opening window share: the keys they claim from the dialog, the place
 * of the opened window, and the field's background and button. The derived class says whether it
 * is open and paints its text after PaintField.
 */
#include "platform/window/DropDownField.h"

#include "platform/window/DialogKeys.h"
#include "platform/window/Input.h"
#include "platform/window/SystemValues.h"

LRESULT DropDownField::KeysItWants(const MSG* message, bool isOpen) {
    const bool closes = message && message->message == WM_KEYDOWN &&
                        (message->wParam == VK_RETURN || message->wParam == VK_ESCAPE);
    return DLGC_WANTARROWS | DLGC_WANTCHARS | (isOpen && closes ? DLGC_WANTALLKEYS : 0);
}

int DropDownField::TopOfOpened(int height) const {
    RECT field;
    RECT screen;
    GetWindowRect(window_, &field);
    SystemParametersInfoW(SPI_GETWORKAREA, 0, &screen, 0);
    // Goes above only if it overlaps the bottom and fits on top. With a work area from 0 to 1000,
    // a field from 900 to 920 and a height of 150, the top is 750.
    const bool above = field.bottom + height > screen.bottom && field.top - height >= screen.top;
    return above ? field.top - height : field.bottom;
}

ControlState DropDownField::PaintField(HDC dc, bool isOpen) const {
    ControlState state = StateOf(window_);
    state.pressed = isOpen;
    const RECT client = ClientRect();
    FillRect(dc, &client, AskColors(state.enabled ? WM_CTLCOLOREDIT : WM_CTLCOLORSTATIC, dc));
    // Comes after AskColors, so that the disabled colour wins.
    if (!state.enabled) SetTextColor(dc, TextColor(state));
    SetBkMode(dc, TRANSPARENT);
    DrawDropDownButton(dc, {client.right - GetSystemMetrics(SM_CXVSCROLL), 0, client.right, client.bottom},
                       state);
    return state;
}
