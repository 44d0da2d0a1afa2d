/*
 * Keeps lines of text, one of them chosen, and shows as many as fit from `first_` on. Messages
 * from the program change the choice through Choose, which is silent; keys, characters and clicks
 * go through ChooseAsUser, which also notifies when the choice changes. Both lead to ScrollTo, the
 * one place that sets `first_`, repaints and fits the scroll bar, so code that changes the lines,
 * the font or the size must call it, too.
 */
#include "platform/window/ListBox.h"

#include <algorithm>

#include "platform/system/Text.h"
#include "platform/window/DialogKeys.h"
#include "platform/window/Input.h"
#include "platform/window/ListBoxMessages.h"
#include "platform/window/Rect.h"
#include "platform/window/ScrollBar.h"
#include "platform/window/Theme.h"

int IndexAfterKey(WPARAM key, int index, int count, int page) {
    // For an empty list both limits are -1, so the result is -1. With 20 lines and a page of 5,
    // Page Down from 18 wants 23 and gets 19.
    const auto inside = [count](int wanted) { return std::clamp(wanted, count > 0 ? 0 : -1, count - 1); };
    switch (key) {
        case VK_UP:
        case VK_LEFT: return inside(index - 1);
        case VK_DOWN:
        case VK_RIGHT: return inside(index + 1);
        case VK_PRIOR: return inside(index - page);
        case VK_NEXT: return inside(index + page);
        case VK_HOME: return inside(0);
        case VK_END: return inside(count - 1);
        default: return index;
    }
}

int IndexAfterCharacter(wchar_t character, int index, const std::vector<std::wstring>& lines) {
    const std::wstring wanted = ToLower(std::wstring(1, character));
    const int count = static_cast<int>(lines.size());
    for (int step = 1; step <= count; ++step) {
        const int next = (std::max(index, -1) + step) % count;
        if (ToLower(lines[static_cast<std::size_t>(next)].substr(0, 1)) == wanted) return next;
    }
    return index;
}

LRESULT ListBox::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case LB_ADDSTRING:
            lines_.emplace_back(reinterpret_cast<LPCWSTR>(lParam));
            ScrollTo(first_);
            return static_cast<LRESULT>(lines_.size()) - 1;
        case LB_RESETCONTENT:
            lines_.clear();
            // Comes after the clearing, so that ScrollTo counts no lines and goes back to 0.
            Choose(-1);
            return 0;
        case LB_SETCURSEL: Choose(static_cast<int>(wParam)); return chosen_;
        case LB_GETCURSEL: return chosen_;
        case LB_GETITEMHEIGHT: return LineHeight();

        case WM_GETDLGCODE: return DLGC_WANTARROWS | DLGC_WANTCHARS;
        case WM_KEYDOWN: {
            const int index = IndexAfterKey(wParam, chosen_, static_cast<int>(lines_.size()), VisibleLines());
            // A key that does not change the choice goes on to the base class.
            if (index == chosen_) break;
            ChooseAsUser(index);
            return 0;
        }
        case WM_CHAR:
            ChooseAsUser(IndexAfterCharacter(static_cast<wchar_t>(wParam), chosen_, lines_));
            return 0;
        case WM_LBUTTONDOWN: {
            SetFocus(window_);
            const int index = IndexAt({GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)});
            if (index >= 0) ChooseAsUser(index);
            return 0;
        }
        case WM_LBUTTONDBLCLK:
            if (chosen_ >= 0) NotifyCommand(LBN_DBLCLK);
            return 0;
        case WM_VSCROLL: ScrollTo(PositionAfterScroll(window_, SB_VERT, LOWORD(wParam))); return 0;
        case WM_MOUSEWHEEL:
            if (static_cast<int>(lines_.size()) <= VisibleLines()) break;
            ScrollTo(first_ + LinesOfWheel(wParam));
            return 0;

        case WM_SIZE:
        case WM_SETFONT: {
            // The base class goes first, since ScrollTo then measures the lines and the client
            // area anew.
            const LRESULT result = FieldControl::OnMessage(message, wParam, lParam);
            ScrollTo(first_);
            return result;
        }
        default: break;
    }
    return FieldControl::OnMessage(message, wParam, lParam);
}

void ListBox::Choose(int index) {
    chosen_ = index >= 0 && index < static_cast<int>(lines_.size()) ? index : -1;
    const int visible = VisibleLines();
    // Scrolls no further than needed: with 5 visible lines from 0 on, choosing 10 gives clamp(0,
    // 6, 10) = 6. A negative lower limit does no harm, as ScrollTo stops at 0.
    ScrollTo(chosen_ < 0 ? first_ : std::clamp(first_, chosen_ - visible + 1, chosen_));
}

void ListBox::ChooseAsUser(int index) {
    if (index == chosen_) return;
    // The choice must be stored before the notification, since its receiver may ask for it with
    // LB_GETCURSEL at once.
    Choose(index);
    NotifyCommand(LBN_SELCHANGE);
}

int ListBox::LineHeight() const {
    // At least 1, because VisibleLines and IndexAt divide by it.
    return std::max(Measure(L"").cy + 2, 1);
}

int ListBox::VisibleLines() const {
    return std::max(ClientRect().bottom / LineHeight(), 1);
}

int ListBox::EndOfSeen() const {
    return std::min(first_ + VisibleLines(), static_cast<int>(lines_.size()));
}

int ListBox::IndexAt(POINT point) const {
    const RECT client = ClientRect();
    // With lines of 18 pixels, 5 visible and `first_` at 15, y 85 gives 15 + 4 = 19, while 95
    // gives 20, which is past the end. PtInRect has to reject points just above the list, as -5 /
    // 18 is 0, too.
    const int index = first_ + point.y / LineHeight();
    return PtInRect(&client, point) && index < EndOfSeen() ? index : -1;
}

void ListBox::ScrollTo(int first) {
    const int count = static_cast<int>(lines_.size());
    const int visible = VisibleLines();
    // Keeps the last page full: 20 lines with 5 visible start at 15 at most, and a list that fits
    // starts at 0.
    first_ = std::clamp(first, 0, std::max(count - visible, 0));
    Repaint();
    FitScrollBar(window_, SB_VERT, count, visible, first_);
}

void ListBox::Paint(HDC dc) {
    constexpr int margin = 3;
    const RECT client = ClientRect();
    FillRect(dc, &client, AskColors(WM_CTLCOLORLISTBOX, dc));
    SetBkMode(dc, TRANSPARENT);
    const ControlState state = StateOf(window_);
    // Read after AskColors, which can set the text colour of `dc`; a disabled list uses the
    // theme's colour instead.
    const COLORREF usual = state.enabled ? GetTextColor(dc) : TextColor(state);
    const int height = LineHeight();
    const int end = EndOfSeen();
    RECT line{0, 0, client.right, height};
    for (int index = first_; index < end; ++index, OffsetRect(&line, 0, height)) {
        const bool marked = index == chosen_;
        if (marked) FillRect(dc, &line, GetSysColorBrush(COLOR_HIGHLIGHT));
        SetTextColor(dc, marked ? GetSysColor(COLOR_HIGHLIGHTTEXT) : usual);
        RECT place{margin, line.top, line.right, line.bottom};
        DrawTextW(dc, lines_[static_cast<std::size_t>(index)].c_str(), -1, &place,
                  DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
    }
}
