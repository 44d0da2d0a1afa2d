/*
 * Keeps a row or column of tabs, one of them chosen, and paints them beside the area for their
 * page. Places works out the tabs' rectangles from the texts and the client area each time, and
 * painting, mouse hits and TCM_GETITEMRECT share it. Clicks and arrow keys go through
 * ChooseAsUser, which tells the parent; TCM_SETCURSEL calls Choose directly and sends no
 * notification.
 */
#include "platform/window/TabControl.h"

#include <algorithm>
#include <utility>

#include "platform/window/DialogKeys.h"
#include "platform/window/Input.h"
#include "platform/window/Rect.h"
#include "platform/window/Theme.h"

namespace {

constexpr int padding = 6;  // around a tab's text, along the strip

}  // namespace

LRESULT TabControl::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    const int index = static_cast<int>(wParam);
    switch (message) {
        case TCM_GETITEMCOUNT: return static_cast<LRESULT>(tabs_.size());
        case TCM_GETROWCOUNT: return 1;
        case TCM_INSERTITEMW: return Insert(index, *reinterpret_cast<const TCITEMW*>(lParam));
        case TCM_GETCURSEL: return chosen_;
        case TCM_SETCURSEL: return Choose(index);
        case TCM_GETITEMRECT: {
            const std::vector<RECT> places = Places();
            if (index < 0 || index >= static_cast<int>(places.size())) return FALSE;
            *reinterpret_cast<RECT*>(lParam) = places[static_cast<std::size_t>(index)];
            return TRUE;
        }

        // Asks the dialog to leave the arrow keys to this control instead of moving the focus with
        // them.
        case WM_GETDLGCODE: return DLGC_WANTARROWS;
        case WM_KEYDOWN:
            if (OnKey(wParam)) return 0;
            break;
        case WM_LBUTTONDOWN: {
            const POINT point{GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
            const std::vector<RECT> places = Places();
            const auto hit =
                std::ranges::find_if(places, [&](const RECT& tab) { return PtInRect(&tab, point); });
            // The position in Places is the tab's index; a click beside the tabs changes nothing.
            if (hit != places.end()) ChooseAsUser(static_cast<int>(hit - places.begin()));
            return 0;
        }
        case WM_SETFOCUS:
        case WM_KILLFOCUS:
        case WM_SIZE: Repaint(); break;
        default: break;
    }
    return Control::OnMessage(message, wParam, lParam);
}

int TabControl::Insert(int index, const TCITEMW& item) {
    // An index past the end appends, a negative one inserts in front.
    index = std::clamp(index, 0, static_cast<int>(tabs_.size()));
    tabs_.insert(tabs_.begin() + index, item.mask & TCIF_TEXT && item.pszText ? item.pszText : L"");
    // Keeps the same tab chosen when one is inserted at or before it: with 1 chosen, an insertion
    // at 0 makes it 2. If none was chosen, -1 becomes 0.
    if (chosen_ >= index || chosen_ < 0) ++chosen_;
    Repaint();
    return index;
}

// Returns the tab chosen before, or -1 when there is no such index.
int TabControl::Choose(int index) {
    if (index < 0 || index >= static_cast<int>(tabs_.size())) return -1;
    Repaint();
    return std::exchange(chosen_, index);
}

// The focus leaves the page first, while it is still the shown one.
void TabControl::ChooseAsUser(int index) {
    SetFocus(window_);
    // A click on the chosen tab only takes the focus. Otherwise the notification follows the
    // change, so a parent that asks for TCM_GETCURSEL gets the new tab.
    if (index == chosen_ || Choose(index) == -1) return;
    NMHDR header;
    Notify(header, TCN_SELCHANGE);
}

bool TabControl::OnKey(WPARAM key) {
    // Both pairs of arrows work in either direction of the strip.
    const int step = key == VK_LEFT || key == VK_UP ? -1 : key == VK_RIGHT || key == VK_DOWN ? 1 : 0;
    const int index = chosen_ + step;
    if (step != 0 && index >= 0 && index < static_cast<int>(tabs_.size())) ChooseAsUser(index);
    // An arrow at the first or last tab counts as handled too, although there is no wrapping
    // round.
    return step != 0;
}

// Measures first, then places: the depth of the tallest text is shared by all tabs, and the total
// length must be known before shrinking.
std::vector<RECT> TabControl::Places() const {
    const RECT client = ClientRect();
    const bool vertical = IsVertical();
    const int strip = vertical ? client.bottom : client.right;
    int depth = 0;
    int total = 0;
    std::vector<int> lengths;
    for (const std::wstring& tab : tabs_) {
        const SIZE size = Measure(tab);
        depth = std::max<int>(depth, size.cy + 6);
        lengths.push_back(size.cx + 2 * padding);
        total += lengths.back();
    }

    // TCS_BOTTOM and TCS_RIGHT are the same bit, so this covers a vertical strip on the right as
    // well.
    const bool farSide = Style() & TCS_BOTTOM;
    const int edge = farSide ? (vertical ? client.right : client.bottom) - depth : 0;
    std::vector<RECT> places;
    int start = 0;
    for (int length : lengths) {
        // Shrinks in proportion, rounding down: 60, 90 and 150 in a strip of 200 become 40, 60 and
        // 100.
        if (total > strip) length = length * strip / total;
        places.push_back(vertical ? RECT{edge, start, edge + depth, start + length}
                                  : RECT{start, edge, start + length, edge + depth});
        start += length;
    }
    return places;
}

// A vertical strip's font has the direction of the strip.
void TabControl::Paint(HDC dc) {
    const ControlState state = StateOf(window_);
    const std::vector<RECT> places = Places();
    RECT pages = ClientRect();
    if (!places.empty()) {
        const RECT& first = places[0];
        const bool farSide = Style() & TCS_BOTTOM;
        LONG& edge =
            IsVertical() ? (farSide ? pages.right : pages.left) : (farSide ? pages.bottom : pages.top);
        // The page overlaps the tabs by one pixel, so that both frames share a line: tabs ending
        // at 22 let the page begin at 21. Without tabs it fills the client area.
        edge = IsVertical() ? (farSide ? first.left + 1 : first.right - 1)
                            : (farSide ? first.top + 1 : first.bottom - 1);
    }
    // Painted before the tabs, which then draw over the shared line.
    FillWith(dc, pages, GetSysColor(COLOR_WINDOW));
    FrameWith(dc, pages, quietFrameColor);

    SetBkMode(dc, TRANSPARENT);
    SetTextColor(dc, TextColor(state));
    for (std::size_t i = 0; i < places.size(); ++i) {
        RECT tab = places[i];
        const bool isChosen = static_cast<int>(i) == chosen_;
        FillWith(dc, tab, GetSysColor(isChosen ? COLOR_WINDOW : COLOR_BTNFACE));
        FrameWith(dc, tab, quietFrameColor);
        if (isChosen) {  // open towards its page
            RECT opening = tab;
            IsVertical() ? InflateRect(&opening, 0, -1) : InflateRect(&opening, -1, 0);
            // What remains is the shared line without the tab's side frames: for a tab {0, 0, 60,
            // 22}, the strip {1, 21, 59, 22}.
            if (IntersectRect(&opening, &opening, &pages)) FillWith(dc, opening, GetSysColor(COLOR_WINDOW));
        }
        if (IsVertical()) {
            const bool upwards = !(Style() & TCS_RIGHT);
            // On the left the text runs upwards and starts at the tab's lower end, on the right it
            // runs downwards from the upper end.
            TextOutW(dc, upwards ? tab.left + 3 : tab.right - 3,
                     upwards ? tab.bottom - padding : tab.top + padding, tabs_[i].c_str(),
                     static_cast<int>(tabs_[i].size()));
        } else {
            DrawTextW(dc, tabs_[i].c_str(), -1, &tab,
                      DT_SINGLELINE | DT_CENTER | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
        }
        InflateRect(&tab, -2, -2);
        if (isChosen && state.focused) DrawFocusRect(dc, &tab);
    }
}
