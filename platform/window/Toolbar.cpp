/*
 * Keeps a row of buttons in a vector and works out places, hits and painting from a button's index
 * in it. Programs name buttons by index or by command, and IndexOf leads from the second to the
 * first. A mouse message goes first to the tip and then to OnMouse, which captures the mouse on a
 * press and calls Click if the release comes over the same button. A press ends through
 * WM_CAPTURECHANGED, which resets pressed_, so code that wants to end one calls ReleaseCapture.
 */
#include "platform/window/Toolbar.h"

#include <algorithm>
#include <utility>

#include "platform/window/Input.h"
#include "platform/window/Rect.h"
#include "platform/window/Theme.h"
#include "platform/window/ToolTipMessages.h"
#include "platform/window/WindowRecord.h"

namespace {

constexpr int buttonWidth = 23;  // for images of 16 x 15
constexpr int buttonHeight = 22;
constexpr int separatorWidth = 8;
constexpr int margin = 2;

}  // namespace

LRESULT Toolbar::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    // Holds for the messages that pass an index; for those that pass a command, such as
    // TB_ENABLEBUTTON, neither value is used.
    const auto index = static_cast<std::size_t>(wParam);
    const bool exists = index < buttons_.size();
    switch (message) {
        case TB_BUTTONSTRUCTSIZE: return 0;
        case TB_SETIMAGELIST:
            Repaint();
            return reinterpret_cast<LRESULT>(std::exchange(images_, reinterpret_cast<HIMAGELIST>(lParam)));
        case TB_ADDBUTTONSW: {
            const auto* buttons = reinterpret_cast<const TBBUTTON*>(lParam);
            // The buttons are copied, so the caller's array is needed only during the call.
            buttons_.insert(buttons_.end(), buttons, buttons + wParam);
            Repaint();
            return TRUE;
        }
        case TB_DELETEBUTTON:
            if (pressed_ >= 0) ReleaseCapture();  // another button would take its place
            if (exists) buttons_.erase(buttons_.begin() + static_cast<std::ptrdiff_t>(index));
            Repaint();
            return exists;
        case TB_GETBUTTON:
            if (exists) *reinterpret_cast<TBBUTTON*>(lParam) = buttons_[index];
            return exists;
        case TB_GETITEMRECT:
            if (exists) *reinterpret_cast<RECT*>(lParam) = PlaceOf(index);
            return exists;
        case TB_COMMANDTOINDEX: return IndexOf(wParam);
        case TB_ENABLEBUTTON: {
            TBBUTTON* button = ButtonOf(wParam);
            if (!button) return FALSE;
            // Only the enabled bit changes, so a checked button stays checked while it is
            // disabled.
            const BYTE others = button->fsState & ~TBSTATE_ENABLED;
            button->fsState = LOWORD(lParam) ? others | TBSTATE_ENABLED : others;
            Repaint();
            return TRUE;
        }
        case TB_ISBUTTONENABLED: {
            const TBBUTTON* button = ButtonOf(wParam);
            return button && button->fsState & TBSTATE_ENABLED;
        }
        case TB_ADDSTRINGW: return AddStrings(reinterpret_cast<LPCWSTR>(lParam));
        case TB_GETSTRINGW:
            return GetString(HIWORD(wParam), LOWORD(wParam), reinterpret_cast<LPWSTR>(lParam));

        case WM_CREATE: {
            RECT parent;
            GetClientRect(GetParent(window_), &parent);
            // The width is that of the parent's client area at creation; the height is 22 + 2 * 2
            // = 26.
            SetWindowPos(window_, nullptr, 0, 0, parent.right, buttonHeight + 2 * margin,
                         SWP_NOMOVE | SWP_NOZORDER);
            return 0;
        }
        case WM_NOTIFY: return AskForTip(lParam);
        case WM_CAPTURECHANGED:
            // The one place where a press is forgotten, whether this toolbar released the capture
            // or another window took it.
            pressed_ = -1;
            Repaint();
            return 0;
        default: break;
    }
    if (message >= WM_MOUSEFIRST && message <= WM_MOUSELAST) {
        const POINT point{GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
        // The tip is told of the part before OnMouse runs, since a click there can call the
        // parent. The part is -1 between buttons and on separators.
        if (Style() & TBSTYLE_TOOLTIPS) tip_.OnMouse(message, wParam, lParam, IndexAt(point));
        OnMouse(message, wParam, point);
    }
    return Control::OnMessage(message, wParam, lParam);
}

// The first button wins if several share a command. Separators are searched too, so one with the
// default command 0 is found by 0.
int Toolbar::IndexOf(WPARAM command) const {
    const auto found = std::ranges::find(buttons_, static_cast<int>(command), &TBBUTTON::idCommand);
    return found == buttons_.end() ? -1 : static_cast<int>(found - buttons_.begin());
}

// The pointer leads into buttons_ and is void once a button is added or deleted.
TBBUTTON* Toolbar::ButtonOf(WPARAM command) {
    const int index = IndexOf(command);
    return index < 0 ? nullptr : &buttons_[static_cast<std::size_t>(index)];
}

LRESULT Toolbar::AddStrings(LPCWSTR texts) {
    const auto first = static_cast<LRESULT>(strings_.size());
    // Steps over each text and its zero until it meets an empty text. "One\0Two\0" with the
    // literal's own zero gives "One" and "Two"; an empty text cannot be stored, because it ends
    // the list.
    while (*texts) {
        strings_.emplace_back(texts);
        texts += strings_.back().size() + 1;
    }
    return first;
}

LRESULT Toolbar::GetString(std::size_t index, std::size_t room, LPWSTR text) const {
    if (index >= strings_.size()) return -1;
    CopyText(strings_[index], room, text);
    // The full length is returned even if the text was cut to the room, so a caller can tell how
    // much it needs.
    return static_cast<LRESULT>(strings_[index].size());
}

// The parent knows the texts, by the buttons' commands.
LRESULT Toolbar::AskForTip(LPARAM request) {
    auto& header = *reinterpret_cast<NMHDR*>(request);
    // A negative part becomes a huge number here and fails the bounds check below.
    const auto index = static_cast<std::size_t>(tip_.Part());
    if (header.code != TTN_GETDISPINFOW || index >= buttons_.size()) return 0;
    // The request is changed in place and passed on, so the text that the parent writes into it
    // reaches the one who asked.
    header.idFrom = static_cast<std::uintptr_t>(buttons_[index].idCommand);
    return SendMessageW(GetParent(window_), WM_NOTIFY, header.idFrom, request);
}

// --- the mouse ---

RECT Toolbar::PlaceOf(std::size_t index) const {
    // Adds up the widths before the button, which must exist. After a button and a separator the
    // third place starts at 2 + 23 + 8 = 33 and ends at 56.
    int left = margin;
    const auto widthOf = [](const TBBUTTON& button) {
        return button.fsStyle & BTNS_SEP ? separatorWidth : buttonWidth;
    };
    for (std::size_t i = 0; i < index; ++i) left += widthOf(buttons_[i]);
    return {left, margin, left + widthOf(buttons_[index]), margin + buttonHeight};
}

int Toolbar::IndexAt(POINT point) const {
    for (std::size_t index = 0; index < buttons_.size(); ++index) {
        const RECT place = PlaceOf(index);
        // PtInRect leaves out the right and bottom edges, so of two neighbours that meet at x = 25
        // the second one is hit. A separator counts as no button, which keeps it from clicks and
        // tips.
        if (PtInRect(&place, point) && !(buttons_[index].fsStyle & BTNS_SEP)) return static_cast<int>(index);
    }
    return -1;
}

bool Toolbar::CanBePressed(int index) const {
    return index >= 0 && buttons_[static_cast<std::size_t>(index)].fsState & TBSTATE_ENABLED;
}

// A modal loop or a pump may have taken the release.
void Toolbar::OnMouse(UINT message, WPARAM buttons, POINT point) {
    const int index = IndexAt(point);
    // Without the first test, a mouse beside the buttons would match the -1 of "nothing pressed".
    const bool isOver = index >= 0 && index == pressed_;
    // Repaints when the mouse enters or leaves the held button, not at every move.
    if (std::exchange(isOverPressed_, isOver) != isOver) Repaint();
    if (message == WM_LBUTTONDOWN || message == WM_LBUTTONDBLCLK) {
        // A press on a disabled button or beside the buttons takes no capture, so its release does
        // nothing.
        if (!CanBePressed(index)) return;
        SetCapture(window_);
        pressed_ = index;
        isOverPressed_ = true;
        Repaint();
    } else if (pressed_ >= 0 && !(buttons & MK_LBUTTON)) {
        // ReleaseCapture sends WM_CAPTURECHANGED at once, which sets pressed_ to -1; hence the
        // copy.
        const int pressed = pressed_;
        ReleaseCapture();
        // Asks again whether the button is enabled, as a program may have disabled it during the
        // press. A move without the left button also gets here and ends the press without a click.
        if (message == WM_LBUTTONUP && index == pressed && CanBePressed(index))
            Click(static_cast<std::size_t>(index));
    }
}

void Toolbar::Click(std::size_t index) {
    TBBUTTON& button = buttons_[index];
    if (button.fsStyle & BTNS_CHECK) button.fsState ^= TBSTATE_CHECKED;
    Repaint();
    // The parent may add or delete buttons while it handles the command, so the reference must not
    // be used after this call.
    SendMessageW(GetParent(window_), WM_COMMAND, MAKEWPARAM(button.idCommand, 0),
                 reinterpret_cast<LPARAM>(window_));
}

void Toolbar::Paint(HDC dc) {
    const RECT client = ClientRect();
    FillWith(dc, client, GetSysColor(COLOR_BTNFACE));
    for (std::size_t i = 0; i < buttons_.size(); ++i) {
        const TBBUTTON& button = buttons_[i];
        const RECT place = PlaceOf(i);
        if (button.fsStyle & BTNS_SEP) {
            // A line one pixel wide: for a separator from 25 to 33 it stands at 29.
            const int middle = (place.left + place.right) / 2;
            FillWith(dc, {middle, place.top + 2, middle + 1, place.bottom - 2}, quietFrameColor);
            continue;
        }
        // A disabled toolbar shows all its buttons as disabled, whatever their own state.
        ControlState state;
        state.enabled = button.fsState & TBSTATE_ENABLED && IsWindowEnabled(window_);
        // A held button looks released while the mouse is off it, which shows that letting go
        // there does nothing. A checked one stays down.
        state.pressed =
            button.fsState & TBSTATE_CHECKED || (isOverPressed_ && static_cast<int>(i) == pressed_);
        if (state.pressed) DrawButtonFace(dc, place, state);
        int width = 0;
        int height = 0;
        ImageList_GetIconSize(images_, &width, &height);
        // Centres the image: one of 16 x 15 in the first button, from 2 to 25 and from 2 to 24, is
        // drawn at (5, 5).
        ImageList_Draw(images_, button.iBitmap, dc, (place.left + place.right - width) / 2,
                       (place.top + place.bottom - height) / 2,
                       ILD_TRANSPARENT | (state.enabled ? 0 : ILD_BLEND50));
    }
}
