/*
 * Runs a combo box whose window stays the closed field, while the list is a popup window that
 * lives from Open to Close. In the closed field a user's new choice is reported at once; in an
 * open list it gathers in chosen_ until Close compares it with chosenBefore_ and sends the
 * notifications. The owner may choose, close or destroy from within a notification, so the state
 * is settled before one is sent.
 */
#include "platform/window/ComboBox.h"

#include <algorithm>
#include <utility>

#include "platform/window/ComboBoxMessages.h"
#include "platform/window/DropDownList.h"
#include "platform/window/Input.h"
#include "platform/window/ListBoxMessages.h"
#include "platform/window/Rect.h"

namespace {

constexpr int mostLines = 10;  // that an opened list shows of its own accord

}  // namespace

LRESULT ComboBox::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case CB_RESETCONTENT: Reset(); return 0;
        case CB_ADDSTRING: return Add(reinterpret_cast<LPCWSTR>(lParam));
        case CB_GETCURSEL: return chosen_;
        case CB_SETCURSEL: Choose(static_cast<int>(wParam)); return chosen_;
        case CB_GETITEMHEIGHT: return ClientRect().bottom;
        case CB_SHOWDROPDOWN: wParam ? Open() : Close(Ending::Left); return TRUE;

        case WM_NCCREATE:  // the scroll bar that the style asks for is the list's
            SetWindowLongPtrW(window_, GWL_STYLE,
                              static_cast<std::intptr_t>(Style() & ~(WS_VSCROLL | WS_HSCROLL)));
            break;
        case WM_WINDOWPOSCHANGING:
            // A height that the owner sets during CBN_DROPDOWN is meant for field and list
            // together and must not stretch the field.
            if (opening_) KeepClosedHeight(*reinterpret_cast<WINDOWPOS*>(lParam));
            return 0;
        // Clears list_ before the list goes, so messages that arrive during its destruction find
        // no open list.
        case WM_DESTROY: DestroyWindow(std::exchange(list_, nullptr)); break;
        case WM_COMMAND:
            // Without the second test, a command with no sender would match the null list_ of a
            // closed field.
            if (reinterpret_cast<HWND>(lParam) == list_ && list_) OnList(HIWORD(wParam));
            return 0;

        case WM_GETDLGCODE: return KeysItWants(reinterpret_cast<const MSG*>(lParam), list_);
        case WM_KEYDOWN:
            if (OnKey(wParam)) return 0;
            break;
        case WM_SYSKEYDOWN:  // with Alt
            if (wParam != VK_DOWN && wParam != VK_UP) break;
            list_ ? Close(Ending::Chosen) : Open();
            return 0;
        case WM_CHAR:
            // Return, Escape and Backspace also arrive as characters, below the space, and must
            // not search for a choice.
            if (wParam >= L' ')
                ChooseAsUser(IndexAfterCharacter(static_cast<wchar_t>(wParam), Marked(), choices_));
            return 0;
        case WM_LBUTTONDOWN:
            SetFocus(window_);
            Open();
            return 0;

        case WM_KILLFOCUS:
            // Closing comes first, so the list's notifications reach the owner before
            // CBN_KILLFOCUS.
            Close(Ending::Left);
            NotifyCommand(CBN_KILLFOCUS);
            break;
        case WM_ENABLE:
            if (!wParam) Close(Ending::Left);
            break;
        default: break;
    }
    return DropDownField::OnMessage(message, wParam, lParam);
}

// --- choices; an open list shows the same ones ---

void ComboBox::Reset() {
    choices_.clear();
    SendMessageW(list_, LB_RESETCONTENT, 0, 0);
    Choose(-1);
}

LRESULT ComboBox::Add(LPCWSTR text) {
    choices_.emplace_back(text ? text : L"");
    SendMessageW(list_, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(choices_.back().c_str()));
    return static_cast<LRESULT>(choices_.size()) - 1;
}

// What the program chooses is no change by the user, also while the list is open.
void ComboBox::Choose(int index) {
    // An index out of range means no choice: with one choice in the list, 1 becomes -1.
    chosen_ = index >= 0 && index < static_cast<int>(choices_.size()) ? index : -1;
    // Moves the point of comparison along. If the list opened at 0 and the program sets 3, Close
    // sees no difference and sends CBN_CLOSEUP alone.
    chosenBefore_ = chosen_;
    SendMessageW(list_, LB_SETCURSEL, static_cast<WPARAM>(chosen_), 0);
    Repaint();
}

void ComboBox::ChooseAsUser(int index) {
    // Comes before the test for equality, since the mouse may have marked another line although
    // chosen_ is already this index.
    SendMessageW(list_, LB_SETCURSEL, static_cast<WPARAM>(index), 0);
    if (index == chosen_) return;
    chosen_ = index;
    Repaint();
    // With an open list the report waits for Close, and Escape can still take the choice back.
    if (list_) return;
    NotifyCommand(CBN_SELENDOK);
    NotifyCommand(CBN_SELCHANGE);
}

int ComboBox::Marked() const {
    return list_ ? static_cast<int>(SendMessageW(list_, LB_GETCURSEL, 0, 0)) : chosen_;
}

// --- keys and mouse ---

bool ComboBox::OnKey(WPARAM key) {
    if (list_ && key == VK_RETURN) {
        chosen_ = Marked();
        Close(Ending::Chosen);
        return true;
    }
    if (list_ && key == VK_ESCAPE) {
        Close(Ending::Restored);
        return true;
    }
    const int marked = Marked();
    const int index = IndexAfterKey(key, marked, static_cast<int>(choices_.size()), mostLines - 1);
    // A key that moves nothing counts as not handled and goes on to the base class.
    if (index == marked) return false;
    ChooseAsUser(index);
    return true;
}

void ComboBox::OnList(WORD code) {
    if (code == DropDownList::clicked) {
        // A click takes the line under the mouse. An abandoned list does not, so passing over
        // lines chooses nothing.
        chosen_ = Marked();
        Close(Ending::Chosen);
    } else if (code == DropDownList::abandoned) {
        Close(Ending::Left);
    }
}

// --- the list ---

void ComboBox::Open() {
    // opening_ stops a second Open that the owner asks for while it handles CBN_DROPDOWN.
    if (list_ || opening_) return;
    openedHeight_ = 0;
    opening_ = true;
    NotifyCommand(CBN_DROPDOWN);
    opening_ = false;
    // The owner may have hidden, disabled or destroyed the window. It may also have changed the
    // choices, so the list is filled after this point.
    if (!IsWindowVisible(window_) || !IsWindowEnabled(window_)) return;

    chosenBefore_ = chosen_;
    list_ = CreateWindowExW(WS_EX_NOACTIVATE | WS_EX_TOOLWINDOW, dropDownListClass, nullptr,
                            WS_POPUP | WS_BORDER, 0, 0, 0, 0, window_, nullptr, nullptr, window_);
    // The font must be set before PlaceOfList asks for the height of a line.
    SendMessageW(list_, WM_SETFONT, reinterpret_cast<WPARAM>(font_), FALSE);
    for (const std::wstring& choice : choices_) {
        SendMessageW(list_, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(choice.c_str()));
    }
    const RECT place = PlaceOfList();
    SetWindowPos(list_, HWND_TOP, place.left, place.top, place.right - place.left, place.bottom - place.top,
                 SWP_NOACTIVATE);
    SendMessageW(list_, LB_SETCURSEL, static_cast<WPARAM>(chosen_), 0);
    ShowWindow(list_, SW_SHOWNOACTIVATE);
    SetCapture(list_);
    Repaint();
}

void ComboBox::Close(Ending ending) {
    // Clearing list_ first makes a nested Close return at once, such as when destroying the list
    // or a notification leads back here.
    const HWND list = std::exchange(list_, nullptr);
    if (!list) return;
    if (ending == Ending::Restored) chosen_ = chosenBefore_;
    // Worked out before the notifications: an owner that chooses in one of them makes both fields
    // equal, and CBN_SELCHANGE would be lost.
    const bool changed = chosen_ != chosenBefore_;
    DestroyWindow(list);
    Repaint();
    if (changed || ending == Ending::Chosen) NotifyCommand(CBN_SELENDOK);
    NotifyCommand(CBN_CLOSEUP);
    if (changed) NotifyCommand(CBN_SELCHANGE);
}

RECT ComboBox::PlaceOfList() const {
    RECT field;
    GetWindowRect(window_, &field);
    const int line = static_cast<int>(SendMessageW(list_, LB_GETITEMHEIGHT, 0, 0));
    const int frame = 2 * GetSystemMetrics(SM_CXBORDER);
    // An empty list is still one line high, and 14 choices give 10 lines.
    const int lines = std::clamp(static_cast<int>(choices_.size()), 1, mostLines);
    // An opened height of 140 with a field of 24 leaves 116 for the list, which is at least one
    // line with its frame.
    const int height = openedHeight_ > 0 ? std::max(openedHeight_ - (field.bottom - field.top), line + frame)
                                         : lines * line + frame;
    const int top = TopOfOpened(height);
    return {field.left, top, field.right, top + height};
}

void ComboBox::KeepClosedHeight(WINDOWPOS& position) {
    if (position.flags & SWP_NOSIZE) return;
    RECT field;
    GetWindowRect(window_, &field);
    openedHeight_ = position.cy;
    // The window keeps its present height, while a new width in the same call goes through.
    position.cy = field.bottom - field.top;
}

void ComboBox::Paint(HDC dc) {
    constexpr int margin = 3;
    const ControlState state = PaintField(dc, list_);
    const RECT client = ClientRect();
    const int buttonLeft = client.right - GetSystemMetrics(SM_CXVSCROLL);
    RECT text{margin, client.top, buttonLeft, client.bottom};
    if (chosen_ >= 0) {
        DrawTextW(dc, choices_[static_cast<std::size_t>(chosen_)].c_str(), -1, &text,
                  DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
    }
    text = {client.left + 1, client.top + 1, buttonLeft, client.bottom - 1};
    if (state.focused && !list_) DrawFocusRect(dc, &text);
}
