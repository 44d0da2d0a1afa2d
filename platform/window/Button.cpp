/*
 * Runs push buttons, check boxes and group boxes as one control whose behaviour follows the type
 * in its style. Mouse and keyboard messages move a single press state, and a press that ends
 * properly leads to Click, which reports BN_CLICKED. A mouse press depends on the capture: losing
 * it, for whatever reason, ends the press through WM_CAPTURECHANGED. Painting reads the press
 * state, the check mark, the image and the focus anew each time, so changes to them are followed
 * by a repaint.
 */
#include "platform/window/Button.h"

#include <algorithm>

#include "platform/system/Thread.h"
#include "platform/window/ButtonMessages.h"
#include "platform/window/DialogKeys.h"
#include "platform/window/Input.h"
#include "platform/window/Rect.h"
#include "platform/window/WindowRecord.h"

LRESULT Button::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    const POINT point{GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
    switch (message) {
        case BM_GETCHECK: return checked_ ? BST_CHECKED : BST_UNCHECKED;
        case BM_SETCHECK:
            // Any nonzero value sets the mark, but on other types the result is always unchecked.
            checked_ = Type() == BS_AUTOCHECKBOX && wParam != 0;
            Repaint();
            return 0;
        case BM_SETSTYLE: SetStyle(LOWORD(wParam), lParam != FALSE); return 0;
        case BM_SETIMAGE: {
            const HANDLE before = image_.Set(static_cast<UINT>(wParam), reinterpret_cast<HANDLE>(lParam));
            Repaint();
            return reinterpret_cast<LRESULT>(before);
        }
        case WM_GETDLGCODE: return KeysItWants();
        case WM_NCHITTEST:
            if (Type() == BS_GROUPBOX) return HTTRANSPARENT;
            break;

        case WM_LBUTTONDOWN: StartMousePress(); return 0;
        case WM_MOUSEMOVE: FollowMouse(wParam, point); return 0;
        case WM_LBUTTONUP: EndMousePress(point); return 0;
        case WM_CAPTURECHANGED:
            // ReleaseCapture in FollowMouse and EndMousePress counts on this to clear the press. A
            // press by the space bar holds no capture and goes on.
            if (press_ != Press::Space) SetPress(Press::None);
            return 0;
        case WM_KEYDOWN:
            if (wParam != VK_SPACE) break;
            // Repeated key-downs while the key is held change nothing, and the key cannot take
            // over a press by the mouse.
            if (press_ == Press::None) SetPress(Press::Space);
            return 0;
        case WM_KEYUP:
            // Only a space bar that went down on this button clicks it, not one pressed elsewhere
            // before the focus came.
            if (wParam != VK_SPACE || press_ != Press::Space) break;
            // The button is up again before the program hears of the click.
            SetPress(Press::None);
            Click();
            return 0;
        case WM_KILLFOCUS:
            // Losing the focus cancels the press without a click, as the key-up will go to another
            // window.
            if (press_ == Press::Space) SetPress(Press::None);
            RepaintForFocus();
            return 0;

        case WM_SETFOCUS: RepaintForFocus(); return 0;
        case WM_SETTEXT:
        case WM_ENABLE:
        case WM_STYLECHANGED: Repaint(); break;
        default: break;
    }
    return Control::OnMessage(message, wParam, lParam);
}

DWORD Button::Type() const {
    // The other low bits are options: 0x23 is a check box (0x03) with BS_LEFTTEXT (0x20).
    return Style() & BS_TYPEMASK;
}

// While a push button has the focus, Return presses it instead of the dialog's default button.
LRESULT Button::KeysItWants() const {
    switch (Type()) {
        case BS_GROUPBOX: return DLGC_STATIC;
        case BS_AUTOCHECKBOX: return DLGC_BUTTON;
        case BS_DEFPUSHBUTTON: return DLGC_BUTTON | DLGC_DEFPUSHBUTTON;
        default: return DLGC_BUTTON | (GetFocus() == window_ ? DLGC_DEFPUSHBUTTON : DLGC_UNDEFPUSHBUTTON);
    }
}

bool Button::IsPushButton() const {
    // Any type that is neither of these two counts as a push button, in line with the default
    // branch in Paint.
    return Type() != BS_GROUPBOX && Type() != BS_AUTOCHECKBOX;
}

// The default button gives way to a push button that has the focus, so only one is marked.
bool Button::IsPressedByReturn() const {
    const HWND focus = GetFocus();
    if (focus == window_) return true;
    const auto other = std::dynamic_pointer_cast<Button>(ControlOf(focus));
    const bool givesWay =
        other && other->IsPushButton() && GetAncestor(focus, GA_ROOT) == GetAncestor(window_, GA_ROOT);
    return Type() == BS_DEFPUSHBUTTON && !givesWay;
}

void Button::RepaintForFocus() const {
    Repaint();
    if (!IsPushButton()) return;
    // Moving the focus to or from a push button can change what IsPressedByReturn says for a
    // default button, so those of this thread are repainted too.
    const std::vector<HWND> windows = LockedWindows().OfThread(GetCurrentThreadId());
    for (const HWND window : windows) {
        const auto other = std::dynamic_pointer_cast<Button>(ControlOf(window));
        if (other && other->Type() == BS_DEFPUSHBUTTON) other->Repaint();
    }
}

void Button::SetStyle(WORD style, bool redraw) {
    // Only the low 16 bits are replaced: 0x50010001 with a new style of 0 becomes 0x50010000, so
    // the general window style survives.
    SetWindowLongPtrW(window_, GWL_STYLE, static_cast<std::intptr_t>((Style() & 0xFFFF0000) | style));
    if (redraw) Repaint();
}

void Button::SetPress(Press press) {
    // Mouse moves call this again and again, and only a real change should repaint.
    if (press_ == press) return;
    press_ = press;
    Repaint();
}

void Button::StartMousePress() {
    SetFocus(window_);
    // Whoever has lost the focus may have changed this button.
    if (!IsWindowEnabled(window_) || !IsWindowVisible(window_)) return;
    // With the capture, moves and the release still arrive when the pointer has left the button.
    SetCapture(window_);
    SetPress(Press::Mouse);
}

// A modal loop or a pump may have taken the release.
void Button::FollowMouse(WPARAM buttons, POINT point) {
    if (press_ != Press::Mouse && press_ != Press::MouseOutside) return;
    if (!(buttons & MK_LBUTTON)) {
        ReleaseCapture();
        return;
    }
    const RECT client = ClientRect();
    // Dragging out lifts the button without ending the press, and dragging back pushes it down
    // again.
    SetPress(PtInRect(&client, point) ? Press::Mouse : Press::MouseOutside);
}

void Button::EndMousePress(POINT point) {
    if (press_ != Press::Mouse && press_ != Press::MouseOutside) return;
    ReleaseCapture();
    const RECT client = ClientRect();
    // The capture is gone by now and the press state with it, so the point decides: letting go
    // outside is no click.
    if (PtInRect(&client, point)) Click();
}

void Button::Click() {
    if (Type() == BS_AUTOCHECKBOX) {
        checked_ = !checked_;
        Repaint();
    }
    NotifyCommand(BN_CLICKED);
}

void Button::Paint(HDC dc) {
    ControlState state = StateOf(window_);
    // MouseOutside is missing here on purpose: the press goes on, but the button is drawn as up.
    state.pressed = press_ == Press::Mouse || press_ == Press::Space;
    SetBkMode(dc, TRANSPARENT);
    SetTextColor(dc, TextColor(state));
    switch (Type()) {
        case BS_GROUPBOX: return PaintGroupBox(dc);
        case BS_AUTOCHECKBOX: return PaintCheckBox(dc, state);
        default: return PaintPushButton(dc, state);
    }
}

void Button::PaintPushButton(HDC dc, const ControlState& state) const {
    RECT rect = ClientRect();
    DrawButtonFace(dc, rect, state, IsPressedByReturn());
    InflateRect(&rect, -3, -3);
    if (state.focused) DrawFocusRect(dc, &rect);
    PaintFace(dc, rect, state);
}

// The image, the text, or both beside each other, in the middle.
void Button::PaintFace(HDC dc, const RECT& rect, const ControlState& state) const {
    constexpr int gap = 4;
    const SIZE image = image_.Size();
    // BS_BITMAP hides the text only when there is an image to show instead.
    const std::wstring text = image.cx > 0 && Style() & BS_BITMAP ? L"" : Text();
    RECT place;
    if (!text.empty()) DrawTextW(dc, text.c_str(), -1, &place, DT_SINGLELINE | DT_CALCRECT);
    const int between = image.cx > 0 && !text.empty() ? gap : 0;
    const int width = image.cx + between + place.right;
    // In a rectangle from 0 to 100, an image of 16 and a text of 40 need 16 + 4 + 40 = 60, so the
    // image starts at 20 and the text at 40. Content that is too wide starts at the left edge, and
    // the text ends in an ellipsis.
    int left = rect.left + std::max((rect.right - rect.left - width) / 2, 0);
    if (image.cx > 0) {
        image_.Draw(dc, left, (rect.top + rect.bottom - image.cy) / 2, state);
        left += image.cx + between;
    }
    place = {left, rect.top, rect.right, rect.bottom};
    DrawTextW(dc, text.c_str(), -1, &place, DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS);
}

void Button::PaintCheckBox(HDC dc, const ControlState& state) const {
    constexpr int gap = 4;
    const RECT client = ClientRect();
    const bool textLeft = Style() & BS_LEFTTEXT;
    const int top = (client.bottom - checkBoxSize) / 2;
    const int left = textLeft ? client.right - checkBoxSize : 0;
    DrawCheckBox(dc, {left, top, client.right, client.bottom}, checked_, state);

    const std::wstring text = Text();
    if (text.empty()) return;
    RECT place = client;
    (textLeft ? place.right : place.left) += textLeft ? -checkBoxSize - gap : checkBoxSize + gap;
    DrawTextW(dc, text.c_str(), -1, &place, DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS);
    if (!state.focused) return;
    RECT around;
    DrawTextW(dc, text.c_str(), -1, &around, DT_SINGLELINE | DT_CALCRECT);
    // Text that was cut off is wider when measured than when drawn, so the frame is held to the
    // room it had.
    around.right = std::min(around.right, place.right - place.left);
    OffsetRect(&around, place.left, (client.bottom - around.bottom) / 2);
    InflateRect(&around, 1, 1);
    DrawFocusRect(dc, &around);
}

// Only lines and text: what stands in the group shows through, whichever is drawn later.
void Button::PaintGroupBox(HDC dc) const {
    constexpr int captionLeft = 9;
    constexpr int gap = 3;
    const RECT client = ClientRect();
    const std::wstring text = Text();
    RECT caption;
    // An empty caption is measured as a space, so the frame keeps the height of a text line to
    // place its upper edge by.
    DrawTextW(dc, text.empty() ? L" " : text.c_str(), -1, &caption, DT_SINGLELINE | DT_CALCRECT);
    const RECT frame{0, caption.bottom / 2, client.right, client.bottom};
    const bool hasCaption = !text.empty();
    // Keeps a long caption as far from the right edge as it starts from the left; the ellipsis
    // shows the cut.
    const int captionRight = std::min<int>(captionLeft + caption.right, client.right - captionLeft);

    const COLORREF color = quietFrameColor;
    FillWith(dc, {frame.left, frame.top, frame.left + 1, frame.bottom}, color);
    FillWith(dc, {frame.right - 1, frame.top, frame.right, frame.bottom}, color);
    FillWith(dc, {frame.left, frame.bottom - 1, frame.right, frame.bottom}, color);
    // The upper line leaves room for the caption. With a caption 50 wide in a client 200 wide, it
    // runs from 0 to 6 and again from 62 to 200, with the text between 9 and 59.
    FillWith(dc, {frame.left, frame.top, hasCaption ? captionLeft - gap : frame.right, frame.top + 1}, color);
    if (!hasCaption) return;
    FillWith(dc, {captionRight + gap, frame.top, frame.right, frame.top + 1}, color);
    caption = {captionLeft, 0, captionRight, caption.bottom};
    DrawTextW(dc, text.c_str(), -1, &caption, DT_SINGLELINE | DT_END_ELLIPSIS);
}
