/*
 * Shows a text, an icon or a bitmap, as the type bits of the style say. OnMessage passes new
 * images to SetImage, which swaps them and asks for a repaint, and leaves the rest to Control.
 * Paint first gets the background brush from AskColors and then draws the image or the text.
 */
#include "platform/window/StaticControl.h"

#include "platform/window/DialogKeys.h"
#include "platform/window/Input.h"
#include "platform/window/StaticMessages.h"

LRESULT StaticControl::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case STM_SETICON:
            return reinterpret_cast<LRESULT>(SetImage(IMAGE_ICON, reinterpret_cast<HANDLE>(wParam)));
        case STM_SETIMAGE:
            return reinterpret_cast<LRESULT>(
                SetImage(static_cast<UINT>(wParam), reinterpret_cast<HANDLE>(lParam)));
        case WM_NCHITTEST:
            // The mouse then goes to what lies beneath, unless the program wants to be notified.
            if (!(Style() & SS_NOTIFY)) return HTTRANSPARENT;
            break;
        case WM_GETDLGCODE: return DLGC_STATIC;
        case WM_SETTEXT:
        case WM_ENABLE:
        // Leaves the switch without returning, as the base class has to handle these three
        // messages too.
        case WM_STYLECHANGED: Repaint(); break;
        default: break;
    }
    return Control::OnMessage(message, wParam, lParam);
}

// An image of another kind than the control shows is refused.
HANDLE StaticControl::SetImage(UINT type, HANDLE image) {
    const DWORD shown = Style() & SS_TYPEMASK;
    // The null of a refusal looks the same as that of a control which had no image.
    if (shown != (type == IMAGE_ICON ? SS_ICON : SS_BITMAP)) return nullptr;
    const HANDLE before = image_.Set(type, image);
    if (shown == SS_BITMAP) TakeSizeOfImage();
    Repaint();
    return before;
}

void StaticControl::TakeSizeOfImage() {
    const SIZE size = image_.Size();
    // Without an image the control keeps its size.
    if (size.cx == 0) return;
    RECT whole;
    GetWindowRect(window_, &whole);
    const RECT client = ClientRect();
    // The borders are added to the image: 44 outside and 40 inside make 4, so a bitmap of 10 needs
    // 14.
    SetWindowPos(window_, nullptr, 0, 0, size.cx + whole.right - whole.left - client.right,
                 size.cy + whole.bottom - whole.top - client.bottom,
                 SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
}

void StaticControl::Paint(HDC dc) {
    const ControlState state = StateOf(window_);
    const DWORD style = Style();
    const DWORD shown = style & SS_TYPEMASK;
    RECT client = ClientRect();
    FillRect(dc, &client, AskColors(WM_CTLCOLORSTATIC, dc));
    if (shown == SS_ICON || shown == SS_BITMAP) {
        image_.Draw(dc, 0, 0, state);
        return;
    }
    // After AskColors, in which the parent may set its own text colour on the same DC.
    if (!state.enabled) SetTextColor(dc, TextColor(state));
    SetBkMode(dc, TRANSPARENT);
    const UINT place = shown == SS_CENTER ? DT_CENTER : shown == SS_RIGHT ? DT_RIGHT : DT_LEFT;
    const UINT lines = style & SS_ENDELLIPSIS ? DT_SINGLELINE : DT_WORDBREAK;
    DrawTextW(dc, Text().c_str(), -1, &client,
              place | lines | DT_END_ELLIPSIS | (style & SS_NOPREFIX ? DT_NOPREFIX : 0));
}
