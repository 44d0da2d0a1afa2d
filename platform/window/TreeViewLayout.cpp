// Where the items of a tree stand, and how they look.

#include <algorithm>

#include "platform/window/Rect.h"
#include "platform/window/ScrollBar.h"
#include "platform/window/SystemValues.h"
#include "platform/window/Theme.h"
#include "platform/window/TreeView.h"

namespace {

constexpr int indent = 19;  // of each level; in its middle stand lines and buttons
constexpr int buttonSize = 9;
// Stands between image and text, and again on both sides of the text.
constexpr int gap = 3;

}  // namespace

std::vector<TreeView::Item*> TreeView::Lines() const {
    std::vector<Item*> lines;
    // Goes depth first, so each item is followed by its open branch; a folded child gets its line,
    // but nothing below it does. The lambda is handed to itself because it cannot name itself. The
    // pointers hold until an item is deleted.
    const auto collect = [&](const auto& self, const Item& parent) -> void {
        if (!parent.expanded) return;
        for (const auto& child : parent.children) {
            lines.push_back(child.get());
            self(self, *child);
        }
    };
    collect(collect, root_);
    return lines;
}

int TreeView::LineOf(const Item& item) const {
    const std::vector<Item*> lines = Lines();
    const auto found = std::ranges::find(lines, &item);
    return found == lines.end() ? -1 : static_cast<int>(found - lines.begin());
}

int TreeView::LineHeight() const {
    // The line has room for the text or a small icon, whichever is higher: 16 for both gives
    // max(19, 18) = 19.
    return std::max<int>(Measure(L"").cy + 3, GetSystemMetrics(SM_CYSMICON) + 2);
}

int TreeView::VisibleLines() const {
    // Counts whole lines: 96 pixels at 19 a line are 5. The minimum of 1 keeps the range that
    // Show() clamps to from turning round in a very low window.
    return std::max<int>(ClientRect().bottom / LineHeight(), 1);
}

RECT TreeView::PlaceOfText(const Item& item, int line) const {
    RECT place = PlaceOf(item, line);
    int width = 0;
    int height = 0;
    // Without a size for the images the text starts where the item does.
    if (ImageList_GetIconSize(images_, &width, &height)) place.left += width + gap;
    return place;
}

RECT TreeView::PlaceOf(const Item& item, int line) const {
    // Each shown ancestor adds a level, and TVS_LINESATROOT one more for all. With that style and
    // left_ at 0, a topmost item starts at 19 and its child at 38. The walk ends at the root, so
    // the item must not be the root itself.
    int level = Style() & TVS_LINESATROOT ? 1 : 0;
    for (const Item* above = item.parent; above != &root_; above = above->parent) ++level;
    int width = 0;
    int height = 0;
    if (ImageList_GetIconSize(images_, &width, &height)) width += gap;
    const int left = level * indent - left_;
    const int top = (line - first_) * LineHeight();
    return {left, top, left + width + Measure(item.text).cx + 2 * gap, top + LineHeight()};
}

TreeView::Item* TreeView::HitTest(TVHITTESTINFO& hit) {
    SettleLayout();
    const std::vector<Item*> lines = Lines();
    const int line = first_ + hit.pt.y / LineHeight();
    const RECT client = ClientRect();
    hit.flags = TVHT_NOWHERE;
    hit.hItem = nullptr;
    // A point above the window may give a wrong or negative line, so it is ruled out before the
    // line is used as an index.
    if (!PtInRect(&client, hit.pt) || line >= static_cast<int>(lines.size())) return nullptr;
    Item* item = lines[static_cast<std::size_t>(line)];
    const RECT place = PlaceOf(*item, line);
    // The item is named for the whole width of its line; the flags tell which part was hit.
    hit.hItem = item->handle;
    if (hit.pt.x >= place.right) {
        hit.flags = TVHT_ONITEMRIGHT;
    } else if (hit.pt.x >= place.left) {
        hit.flags = TVHT_ONITEM;
    } else {
        // The whole column before the item counts as the button, which is drawn smaller. If the
        // item starts at 19, x from 0 to 18 hits it; further left in a deeper level is indent.
        const bool onButton =
            hit.pt.x >= place.left - indent && !item->children.empty() && Style() & TVS_HASBUTTONS;
        hit.flags = onButton ? TVHT_ONITEMBUTTON : TVHT_ONITEMINDENT;
    }
    return item;
}

// --- scrolling ---

void TreeView::ChangeLayout() {
    layoutIsOld_ = true;
    Repaint();
}

void TreeView::SettleLayout() {
    if (layoutIsOld_) UpdateScrollBars();
}

void TreeView::ScrollTo(int line, int left) {
    // Callers may pass a position out of range, as UpdateScrollBars() clamps both.
    first_ = line;
    left_ = left;
    UpdateScrollBars();
}

void TreeView::Show(const Item& item) {
    // Unfolds all above the item, so that LineOf() finds it and does not give -1.
    for (Item* above = item.parent; above; above = above->parent) above->expanded = true;
    SettleLayout();
    const int line = LineOf(item);
    ScrollTo(std::clamp(first_, std::max(line - VisibleLines() + 1, 0), line), left_);
}

void TreeView::UpdateScrollBars() {
    layoutIsOld_ = false;
    Repaint();
    const std::vector<Item*> lines = Lines();
    int width = 0;
    // PlaceOf() has taken left_ off, so it is added again and the width does not depend on the
    // scroll position. The line matters just for the height, hence 0.
    for (const Item* item : lines) width = std::max<int>(width, PlaceOf(*item, 0).right + left_);
    const int count = static_cast<int>(lines.size());
    const auto set = [&](int bar, int length, int page, int& position) {
        // Writes back into first_ or left_. With 26 items and 5 visible lines the highest position
        // is 21; with 3 items it is 0.
        position = std::clamp(position, 0, std::max(length - page, 0));
        FitScrollBar(window_, bar, length, page, position);
    };
    set(SB_VERT, count, VisibleLines(), first_);
    set(SB_HORZ, width, ClientRect().right, left_);
}

// --- the picture ---

void TreeView::Paint(HDC dc) {
    const ControlState state = StateOf(window_);
    const RECT client = ClientRect();
    FillWith(dc, client, GetSysColor(state.enabled ? COLOR_WINDOW : COLOR_BTNFACE));
    SetBkMode(dc, TRANSPARENT);
    const std::vector<Item*> lines = Lines();
    // One line more than fits whole, since the lowest may be cut off: 96 pixels show 5 lines of 19
    // and one pixel of a sixth.
    const int last = std::min(static_cast<int>(lines.size()), first_ + VisibleLines() + 1);
    for (int line = first_; line < last; ++line) {
        const Item& item = *lines[static_cast<std::size_t>(line)];
        PaintBranch(dc, item, line);
        const RECT place = PlaceOf(item, line);
        RECT text = PlaceOfText(item, line);
        const bool isSelected = &item == selected_;
        if (images_) {
            ImageList_Draw(images_, isSelected ? item.selectedImage : item.image, dc, place.left,
                           place.top + (LineHeight() - GetSystemMetrics(SM_CYSMICON)) / 2, ILD_TRANSPARENT);
        }
        // Without the focus the mark needs TVS_SHOWSELALWAYS, and then it is grey with the usual
        // text colour.
        const bool isMarked = isSelected && (state.focused || Style() & TVS_SHOWSELALWAYS);
        if (isMarked) FillWith(dc, text, GetSysColor(state.focused ? COLOR_HIGHLIGHT : COLOR_BTNFACE));
        SetTextColor(dc, isMarked && state.focused ? GetSysColor(COLOR_HIGHLIGHTTEXT) : TextColor(state));
        text.left += gap;
        DrawTextW(dc, item.text.c_str(), -1, &text, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
    }
}

// The lines that lead to an item, from the right to the left, and its button.
void TreeView::PaintBranch(HDC dc, const Item& item, int line) const {
    const DWORD style = Style();
    const int top = (line - first_) * LineHeight();
    const int middle = top + LineHeight() / 2;
    const int bottom = top + LineHeight();
    // A topmost item has a column of its own for lines and button just with TVS_LINESATROOT.
    const bool hasPlace = item.parent != &root_ || style & TVS_LINESATROOT;
    if (!hasPlace) return;
    // The middle of the column before the item: if that starts at 19, x is 19 - 9 - 1 = 9, with 9
    // pixels on either side.
    int x = PlaceOf(item, line).left - indent / 2 - 1;
    if (style & TVS_HASLINES) {
        const auto isLast = [](const Item& of) { return of.parent->children.back().get() == &of; };
        const bool isTop = item.parent == &root_ && root_.children.front().get() == &item;
        // The line joins the siblings above and below, so it starts at the middle for the very
        // first item and ends there for a last child.
        FillWith(dc, {x, isTop ? middle : top, x + 1, isLast(item) ? middle + 1 : bottom}, quietFrameColor);
        FillWith(dc, {x, middle, x + indent / 2, middle + 1}, quietFrameColor);
        int column = x;
        for (const Item* above = item.parent; above != &root_; above = above->parent) {
            column -= indent;
            const bool hasLine = above->parent != &root_ || style & TVS_LINESATROOT;
            // An ancestor with siblings further down has its line run past this item: if a holds b
            // and c follows a, the line from a to c passes b in the column of a.
            if (hasLine && !isLast(*above)) FillWith(dc, {column, top, column + 1, bottom}, quietFrameColor);
        }
    }
    if (item.children.empty() || !(style & TVS_HASBUTTONS)) return;
    const int half = buttonSize / 2;
    // Reaches 4 pixels to each side of the middle, 9 in all. It is filled after the lines are
    // drawn and so covers their crossing.
    const RECT button{x - half, middle - half, x + half + 1, middle + half + 1};
    const COLORREF sign = GetSysColor(COLOR_WINDOWTEXT);
    FillWith(dc, button, GetSysColor(COLOR_WINDOW));
    FrameWith(dc, button, frameColor);
    FillWith(dc, {button.left + 2, middle, button.right - 2, middle + 1}, sign);
    // The upright stroke makes the minus of an open item the plus of a folded one.
    if (!item.expanded) FillWith(dc, {x, button.top + 2, x + 1, button.bottom - 2}, sign);
}
