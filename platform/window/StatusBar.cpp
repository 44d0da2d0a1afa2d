/*
 * Shows a row of parts, with a text and perhaps an icon in each, along the bottom of the parent.
 * Programs fill `parts_` by messages. PlaceOf derives a part's rectangle from the stored right
 * edges, and both Paint and PartAt use it, so what is drawn and what the mouse finds agree. For
 * tooltips OnMessage tells `tip_` the part under the mouse, and the tip asks for its text later by
 * WM_NOTIFY.
 */
#include "platform/window/StatusBar.h"

#include <algorithm>

#include "platform/window/Rect.h"
#include "platform/window/StatusBarMessages.h"
#include "platform/window/SystemValues.h"
#include "platform/window/Theme.h"
#include "platform/window/ToolTipMessages.h"

namespace {

// Before the first part, above the parts, and between two parts. Programs get these numbers by
// SB_GETBORDERS, and PlaceOf must lay the parts out by them.
constexpr int borders[] = {0, 2, 2};
constexpr int margin = 3;

}  // namespace

LRESULT StatusBar::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    // A function, since lParam is a string in just some of the messages. A null one counts as
    // empty text.
    const auto textOf = [&] { return std::wstring(lParam ? reinterpret_cast<LPCWSTR>(lParam) : L""); };
    // The part is in the low byte alone. `part` is null when there is no such part, and each use
    // below has to check it.
    const std::size_t index = wParam & 0xFF;
    Part* part = index < parts_.size() ? &parts_[index] : nullptr;
    switch (message) {
        case SB_SETPARTS:
            SetParts(static_cast<int>(wParam), reinterpret_cast<const int*>(lParam));
            return TRUE;
        case SB_GETBORDERS: std::ranges::copy(borders, reinterpret_cast<int*>(lParam)); return TRUE;
        case SB_SETTEXTW:
            if (part) part->text = textOf();
            Repaint();
            return part != nullptr;
        case SB_GETTEXTLENGTHW: return part ? static_cast<LRESULT>(part->text.size()) : 0;
        // The message carries no size: the buffer needs room for the text and a null, one more
        // than SB_GETTEXTLENGTHW says.
        case SB_GETTEXTW: {
            const std::wstring text = part ? part->text : L"";
            *std::ranges::copy(text, reinterpret_cast<LPWSTR>(lParam)).out = L'\0';
            return static_cast<LRESULT>(text.size());
        }
        case SB_SETICON:
            if (part) part->icon = reinterpret_cast<HICON>(lParam);
            Repaint();
            return part != nullptr;
        case SB_SETTIPTEXTW:
            if (part) part->tip = textOf();
            return 0;

        case WM_CREATE:
        case WM_SETFONT: {
            // The base class goes first, so that TakePlace measures with the font that was just
            // set.
            const LRESULT result = Control::OnMessage(message, wParam, lParam);
            TakePlace();
            return result;
        }
        case WM_NOTIFY: {
            auto& request = *reinterpret_cast<NMTTDISPINFOW*>(lParam);
            // No part is -1, which turns into a huge number here and fails the comparison with the
            // size.
            const auto hovered = static_cast<std::size_t>(tip_.Part());
            if (request.hdr.code == TTN_GETDISPINFOW && hovered < parts_.size()) {
                // Points into the part's own string, so it holds until that tip or the parts
                // change.
                request.lpszText = parts_[hovered].tip.c_str();
            }
            return 0;
        }
        default: break;
    }
    if (message >= WM_MOUSEFIRST && message <= WM_MOUSELAST && Style() & SBARS_TOOLTIPS) {
        tip_.OnMouse(message, wParam, lParam, PartAt({GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)}));
    }
    return Control::OnMessage(message, wParam, lParam);
}

void StatusBar::SetParts(int count, const int* edges) {
    // At least one part remains. A count of 0 gives a single one that reaches to the end, and
    // parts that stay keep their text and icon.
    parts_.resize(static_cast<std::size_t>(std::max(count, 1)));
    for (std::size_t i = 0; i < parts_.size(); ++i) parts_[i].right = count > 0 ? edges[i] : -1;
    Repaint();
}

void StatusBar::TakePlace() {
    // With icons of 16 and a lower font the height is 16 + 4 + 2 = 22.
    const int height = std::max<int>(Measure(L"").cy, GetSystemMetrics(SM_CYSMICON)) + 2 * borders[1] + 2;
    RECT parent;
    GetClientRect(GetParent(window_), &parent);
    MoveWindow(window_, 0, parent.bottom - height, parent.right, height, TRUE);
}

RECT StatusBar::PlaceOf(std::size_t part) const {
    const RECT client = ClientRect();
    // Edges of 100, 200 and -1 in a bar of 300 give 0 to 100, 102 to 200 and 202 to 300, as a
    // negative edge means the end of the bar.
    const int left = part == 0 ? borders[0] : parts_[part - 1].right + borders[2];
    const int right = parts_[part].right < 0 ? client.right : parts_[part].right;
    return {left, borders[1], right, client.bottom};
}

int StatusBar::PartAt(POINT point) const {
    for (std::size_t part = 0; part < parts_.size(); ++part) {
        const RECT place = PlaceOf(part);
        if (PtInRect(&place, point)) return static_cast<int>(part);
    }
    // The gaps between parts and the rows above them belong to no part.
    return -1;
}

void StatusBar::Paint(HDC dc) {
    const RECT client = ClientRect();
    FillWith(dc, client, GetSysColor(COLOR_BTNFACE));
    FillWith(dc, {0, 0, client.right, 1}, quietFrameColor);
    SetBkMode(dc, TRANSPARENT);
    SetTextColor(dc, GetSysColor(COLOR_BTNTEXT));
    const int iconSize = GetSystemMetrics(SM_CXSMICON);
    for (std::size_t i = 0; i < parts_.size(); ++i) {
        const Part& part = parts_[i];
        RECT place = PlaceOf(i);
        if (i + 1 < parts_.size()) {
            // The line stands in the first column of the gap, so it covers neither part.
            FillWith(dc, {place.right, place.top + 2, place.right + 1, place.bottom - 2}, quietFrameColor);
        }
        place.left += margin;
        if (part.icon) {
            DrawIconEx(dc, place.left, (place.top + place.bottom - iconSize) / 2, part.icon, iconSize,
                       iconSize, 0, nullptr, DI_NORMAL);
            // The text begins after the icon and is cut at the part's right edge.
            place.left += iconSize + margin;
        }
        DrawTextW(dc, part.text.c_str(), -1, &place,
                  DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
    }
}
