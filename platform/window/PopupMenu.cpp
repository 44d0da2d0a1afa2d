/*
 * Lays menu items out as lines in a window, follows mouse and keys over them, and keeps the id of
 * the chosen one. Show measures, places and opens the window and takes the capture; OnMessage then
 * turns points into item indexes and moves the mark that Paint highlights. HeightOf serves layout,
 * hit test and painting alike, so the three agree on where a line lies. Choose stores the id
 * before Close clears open_, so whoever sees IsOpen turn false can read ChosenId at once.
 */
#include "platform/window/PopupMenu.h"

#include <algorithm>

#include "platform/system/Thread.h"
#include "platform/window/Input.h"
#include "platform/window/Menu.h"
#include "platform/window/Rect.h"
#include "platform/window/Theme.h"

namespace {

constexpr int textLeft = 16;
constexpr int separatorHeight = 7;

bool CanBeChosen(const MenuItem& item) {
    return !(item.flags & (MF_GRAYED | MF_SEPARATOR));
}

}  // namespace

// Beside the point, on the side where there is room.
void PopupMenu::Show(std::vector<MenuItem> items, POINT corner, bool rightButton) {
    items_ = std::move(items);
    rightButton_ = rightButton;
    font_ = GetStockObject(DEFAULT_GUI_FONT);

    SIZE size{0, 2 * GetSystemMetrics(SM_CXBORDER)};
    const HDC dc = GetDC(window_);
    SelectObject(dc, font_);
    for (const MenuItem& item : items_) {
        RECT text;
        DrawTextW(dc, item.text.c_str(), -1, &text, DT_SINGLELINE | DT_CALCRECT);
        size.cx = std::max(size.cx, text.right + 2 * textLeft);
        lineHeight_ = std::max<int>(lineHeight_, text.bottom + 6);
    }
    ReleaseDC(window_, dc);
    // Needs a loop of its own: the one before may raise lineHeight_ up to the last item, and the
    // sum must use the final value.
    for (const MenuItem& item : items_) size.cy += HeightOf(item);

    RECT area;
    SystemParametersInfoW(SPI_GETWORKAREA, 0, &area, 0);
    // Shifts the menu left when it would cross the right edge: in an area from 0 to 1920, a width
    // of 200 at x 1800 starts at 1720. The inner max keeps the upper limit from falling below the
    // lower one when the menu is wider than the area, which std::clamp does not allow.
    const int left = std::clamp(corner.x, area.left, std::max(area.right - size.cx, area.left));
    // Opens upwards when there is no room below: a height of 150 at y 1000 with the area ending at
    // 1040 gives a top of 850.
    const int below = corner.y + size.cy <= area.bottom ? corner.y : corner.y - size.cy;
    // Set before the calls below, because Close ignores a lost capture while open_ is false.
    open_ = true;
    SetWindowPos(window_, HWND_TOP, left, std::max(below, area.top), size.cx, size.cy, SWP_NOACTIVATE);
    ShowWindow(window_, SW_SHOWNOACTIVATE);
    SetCapture(window_);
}

LRESULT PopupMenu::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    // Signed coordinates, as the capture also brings mouse messages from left of and above the
    // client area.
    const POINT point{GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
    const RECT client = ClientRect();
    switch (message) {
        case WM_MOUSEMOVE: Mark(IndexAt(point)); return 0;
        case WM_LBUTTONDOWN:
        case WM_RBUTTONDOWN:
            // A press inside does nothing yet; the item is chosen when the button is released.
            if (!PtInRect(&client, point)) Close();
            return 0;
        case WM_RBUTTONUP:
            // Releasing the right button chooses only in a menu shown with rightButton.
            if (!rightButton_) return 0;
            [[fallthrough]];
        case WM_LBUTTONUP: Choose(IndexAt(point)); return 0;
        case WM_KEYDOWN:
            if (wParam == VK_UP) MarkNext(-1);
            if (wParam == VK_DOWN) MarkNext(1);
            if (wParam == VK_RETURN) Choose(marked_);
            if (wParam == VK_ESCAPE) Close();
            return 0;
        case WM_CAPTURECHANGED:
        case WM_DESTROY: Close(); return 0;
        default: return Control::OnMessage(message, wParam, lParam);
    }
}

int PopupMenu::HeightOf(const MenuItem& item) const {
    return item.flags & MF_SEPARATOR ? separatorHeight : lineHeight_;
}

int PopupMenu::IndexAt(POINT point) const {
    const RECT client = ClientRect();
    if (!PtInRect(&client, point)) return -1;
    int bottom = 0;
    for (std::size_t index = 0; index < items_.size(); ++index) {
        bottom += HeightOf(items_[index]);
        // The first item whose bottom lies below the point is the one hit. With lines of 20 and a
        // separator second, y 25 is in the separator (20 to 27) and gives -1.
        if (point.y < bottom) return CanBeChosen(items_[index]) ? static_cast<int>(index) : -1;
    }
    return -1;
}

void PopupMenu::Mark(int index) {
    if (index == marked_) return;
    marked_ = index;
    Repaint();
}

void PopupMenu::MarkNext(int step) {
    const int count = static_cast<int>(items_.size());
    // With nothing marked, going up starts behind the last item: of 3 items, (3 - 1 + 3) % 3 is 2.
    // Going down starts from -1 and reaches 0.
    int index = marked_ < 0 && step < 0 ? count : marked_;
    // At most one round, so a menu in which nothing can be chosen ends the loop with its mark
    // unchanged.
    for (int tried = 0; tried < count; ++tried) {
        index = (index + step + count) % count;
        if (CanBeChosen(items_[static_cast<std::size_t>(index)])) return Mark(index);
    }
}

void PopupMenu::Choose(int index) {
    if (index < 0) return;
    chosenId_ = items_[static_cast<std::size_t>(index)].id;
    Close();
}

// The loop may be waiting for a message, so it gets one.
void PopupMenu::Close() {
    // Choosing an item may be followed by a lost capture or WM_DESTROY; only the first of them
    // posts a message.
    if (!open_) return;
    open_ = false;
    PostThreadMessageW(GetCurrentThreadId(), WM_NULL, 0, 0);
}

void PopupMenu::Paint(HDC dc) {
    RECT line = ClientRect();
    FillWith(dc, line, GetSysColor(COLOR_WINDOW));
    SetBkMode(dc, TRANSPARENT);
    line.bottom = 0;
    for (std::size_t index = 0; index < items_.size(); ++index) {
        const MenuItem& item = items_[index];
        line.top = line.bottom;
        line.bottom += HeightOf(item);
        if (item.flags & MF_SEPARATOR) {
            const int middle = (line.top + line.bottom) / 2;
            FillWith(dc, {line.left + 4, middle, line.right - 4, middle + 1}, quietFrameColor);
            continue;
        }
        const bool marked = static_cast<int>(index) == marked_;
        if (marked) FillWith(dc, line, GetSysColor(COLOR_HIGHLIGHT));
        const COLORREF usual = TextColor({.enabled = !(item.flags & MF_GRAYED)});
        SetTextColor(dc, marked ? GetSysColor(COLOR_HIGHLIGHTTEXT) : usual);
        RECT place{line.left + textLeft, line.top, line.right, line.bottom};
        DrawTextW(dc, item.text.c_str(), -1, &place, DT_SINGLELINE | DT_VCENTER);
    }
}
