/*
 * Turns mouse messages into choices in an opened list and reports to the combo box. Moving chooses
 * the line under the mouse, releasing the button on a line reports a click, and a press elsewhere
 * or the loss of the capture reports that the list is abandoned. The remaining messages go to
 * ListBox.
 */
#include "platform/window/DropDownList.h"

#include "platform/window/Input.h"
#include "platform/window/Rect.h"
#include "platform/window/ScrollBar.h"

LRESULT DropDownList::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    const POINT point{GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
    switch (message) {
        case WM_NCCREATE:
            comboBox_ = static_cast<HWND>(reinterpret_cast<const CREATESTRUCTW*>(lParam)->lpCreateParams);
            break;
        case WM_MOUSEMOVE:
            if (const int index = IndexAt(point); index >= 0 && index != Chosen()) Choose(index);
            return 0;
        case WM_LBUTTONDOWN: Press(point); return 0;
        case WM_LBUTTONUP:  // the one of the click that opened the list is outside
            if (IndexAt(point) >= 0) NotifyCommand(clicked);
            return 0;
        case WM_CAPTURECHANGED: NotifyCommand(abandoned); return 0;
        default: break;
    }
    return ListBox::OnMessage(message, wParam, lParam);
}

void DropDownList::Press(POINT point) {
    const RECT client = ClientRect();
    // Inside, the release decides.
    if (PtInRect(&client, point)) return;
    ClientToScreen(window_, &point);
    // The scroll bar lies outside the client area and is tracked in screen coordinates.
    if (!TrackScrollBar(window_, point)) NotifyCommand(abandoned);
}
