/*
 * Answers the messages of a tree control and keeps its items. Each node is owned by its parent's
 * child list, below a root that is not shown, and a map from handles finds the same nodes for
 * callers. Edits only note that the layout is old; painting, scrolling and hit testing settle it
 * before they use the scroll position. Selecting, by message, key or mouse, goes through one
 * method, which unfolds, scrolls and then notifies the owner. The owner's handler may delete items
 * during that notice, so a pointer to an item must be looked up again after it.
 */
#include "platform/window/TreeView.h"

#include <algorithm>
#include <utility>

#include "platform/system/Text.h"
#include "platform/window/DialogKeys.h"
#include "platform/window/Input.h"
#include "platform/window/ListBox.h"
#include "platform/window/Rect.h"
#include "platform/window/ScrollBar.h"
#include "platform/window/WindowRecord.h"

TreeView::TreeView(HWND window) : FieldControl(window, GetStockObject(DEFAULT_GUI_FONT)) {
    // Lines() stops at a parent that is not expanded, so with a folded root no item would have a
    // line. The root is not in items_, so no TVM_EXPAND can fold it.
    root_.expanded = true;
}
TreeView::~TreeView() = default;

LRESULT TreeView::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    // lParam is read both as a handle and as a point before the message is known; each case uses
    // the reading that fits it.
    const auto item = reinterpret_cast<HTREEITEM>(lParam);
    const POINT point{GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
    const auto answer = [](const Item* found) {
        return reinterpret_cast<LRESULT>(found ? found->handle : nullptr);
    };
    switch (message) {
        case TVM_INSERTITEMW:
            return reinterpret_cast<LRESULT>(Insert(*reinterpret_cast<const TVINSERTSTRUCTW*>(lParam)));
        case TVM_DELETEITEM: return Delete(item);
        case TVM_GETNEXTITEM: return answer(GetNext(static_cast<UINT>(wParam), item));
        case TVM_SETIMAGELIST: {
            const HIMAGELIST before = std::exchange(images_, reinterpret_cast<HIMAGELIST>(lParam));
            // The width of the images is part of where each text starts, so another list moves the
            // texts and may change the horizontal range.
            ChangeLayout();
            return reinterpret_cast<LRESULT>(before);
        }
        case TVM_HITTEST: return answer(HitTest(*reinterpret_cast<TVHITTESTINFO*>(lParam)));
        case TVM_SETITEMW:
        case TVM_GETITEMW: {
            auto& values = *reinterpret_cast<TVITEMW*>(lParam);
            Item* found = Find(values.hItem);
            if (!found) return FALSE;
            if (message == TVM_GETITEMW) {
                Read(*found, values);
            } else {
                Change(*found, values);
                ChangeLayout();
            }
            return TRUE;
        }
        case TVM_SELECTITEM:
        case TVM_EXPAND:
        case TVM_ENSUREVISIBLE: {
            Item* found = Find(item);
            // Null passes for TVM_SELECTITEM alone, where it clears the selection. A handle that
            // is not null but finds nothing fails for all three messages, and so the two lines
            // below may dereference found.
            if (!found && !(message == TVM_SELECTITEM && !item)) return FALSE;
            if (message == TVM_SELECTITEM) Select(found);
            if (message == TVM_ENSUREVISIBLE) Show(*found);
            // A wParam that is neither TVE_TOGGLE nor TVE_EXPAND folds the item.
            if (message == TVM_EXPAND)
                Expand(*found, wParam == TVE_TOGGLE ? !found->expanded : wParam == TVE_EXPAND);
            return TRUE;
        }

        case WM_GETDLGCODE: return DLGC_WANTARROWS | DLGC_WANTCHARS;
        case WM_KEYDOWN:
            // A key that the tree has no use for goes on to the base class.
            if (OnKey(wParam)) return 0;
            break;
        case WM_CHAR: OnCharacter(static_cast<wchar_t>(wParam)); return 0;
        case WM_LBUTTONDOWN:
        case WM_LBUTTONDBLCLK: Press(point, message == WM_LBUTTONDBLCLK); return 0;
        case WM_RBUTTONDOWN: SetFocus(window_); return 0;
        case WM_RBUTTONUP: {
            NMHDR header;
            // The right button takes the focus but leaves the selection alone; the owner gets no
            // item with the notice and has to ask with TVM_HITTEST.
            Notify(header, NM_RCLICK);
            return 0;
        }
        case WM_PAINT:
        // Deleting may have left first_ behind the last item, so the position is corrected before
        // the base class has the tree painted.
        case WM_PRINTCLIENT: SettleLayout(); break;
        case WM_VSCROLL:
            SettleLayout();
            ScrollTo(PositionAfterScroll(window_, SB_VERT, LOWORD(wParam)), left_);
            return 0;
        case WM_HSCROLL:
            SettleLayout();
            ScrollTo(first_, PositionAfterScroll(window_, SB_HORZ, LOWORD(wParam), 10));
            return 0;
        case WM_MOUSEWHEEL:
            SettleLayout();
            // When every line fits there is nothing to scroll, and the base class gets the wheel.
            if (static_cast<int>(Lines().size()) <= VisibleLines()) break;
            ScrollTo(first_ + LinesOfWheel(wParam), left_);
            return 0;

        case WM_SIZE:
        case WM_SETFONT: {
            const LRESULT result = FieldControl::OnMessage(message, wParam, lParam);
            // A new size or font does not set layoutIsOld_, so SettleLayout() would do nothing
            // here. The base class goes first, for the measuring needs the new font.
            UpdateScrollBars();
            return result;
        }
        default: break;
    }
    return FieldControl::OnMessage(message, wParam, lParam);
}

// --- the items ---

TreeView::Item* TreeView::Find(HTREEITEM handle) {
    // A handle is a key of the map and is not dereferenced, so a deleted one, TVI_ROOT or
    // TVI_FIRST gives null.
    const auto found = items_.find(handle);
    return found == items_.end() ? nullptr : found->second;
}

// The item must have a parent, which the root has not. With siblings a and c, a distance of 1 from
// a gives place 1, which is c; 1 from c gives 2, the size, and -1 from a gives -1, both null.
TreeView::Item* TreeView::Neighbour(Item& item, int distance) const {
    const auto& siblings = item.parent->children;
    const auto place =
        std::ranges::find(siblings, &item, &std::unique_ptr<Item>::get) - siblings.begin() + distance;
    return place >= 0 && place < std::ssize(siblings) ? siblings[static_cast<std::size_t>(place)].get()
                                                      : nullptr;
}

TreeView::Item* TreeView::GetNext(UINT what, HTREEITEM of) {
    if (what == TVGN_CARET) return selected_;
    // Null and TVI_ROOT both stand for the root, which has no handle in items_, so this comes
    // before the lookup.
    if (what == TVGN_ROOT || (what == TVGN_CHILD && (of == TVI_ROOT || !of))) {
        return root_.children.empty() ? nullptr : root_.children.front().get();
    }
    Item* item = Find(of);
    if (!item) return nullptr;
    switch (what) {
        case TVGN_NEXT: return Neighbour(*item, 1);
        case TVGN_PREVIOUS: return Neighbour(*item, -1);
        // The root is kept from callers: a topmost item answers that it has no parent.
        case TVGN_PARENT: return item->parent == &root_ ? nullptr : item->parent;
        case TVGN_CHILD: return item->children.empty() ? nullptr : item->children.front().get();
        default: return nullptr;
    }
}

HTREEITEM TreeView::Insert(const TVINSERTSTRUCTW& insertion) {
    const bool atRoot = !insertion.hParent || insertion.hParent == TVI_ROOT;
    Item* parent = atRoot ? &root_ : Find(insertion.hParent);
    if (!parent) return nullptr;
    auto& siblings = parent->children;
    // The end is the place for TVI_LAST, and also for a null handle, an unknown one or one whose
    // item has another parent.
    auto place = siblings.end();
    if (insertion.hInsertAfter == TVI_FIRST) place = siblings.begin();
    if (const Item* before = Find(insertion.hInsertAfter); before && before->parent == parent) {
        place = std::ranges::find(siblings, before, &std::unique_ptr<Item>::get) + 1;
    }

    // The list holds pointers, so the nodes stay at their addresses when it grows; items_,
    // selected_ and the children's parent pointers rely on that.
    const auto& item = *siblings.insert(place, std::make_unique<Item>());
    // Numbers are counted on even after everything is deleted, so an old handle does not come to
    // mean a newer item.
    item->handle = reinterpret_cast<HTREEITEM>(++lastHandle_);
    item->parent = parent;
    Change(*item, insertion.item);
    items_[item->handle] = item.get();
    ChangeLayout();
    return item->handle;
}

void TreeView::Change(Item& item, const TVITEMW& values) {
    // Just the fields named in the mask change; a null text with TVIF_TEXT empties the item's
    // text.
    if (values.mask & TVIF_TEXT) item.text = values.pszText ? values.pszText : L"";
    if (values.mask & TVIF_IMAGE) item.image = values.iImage;
    if (values.mask & TVIF_SELECTEDIMAGE) item.selectedImage = values.iSelectedImage;
    if (values.mask & TVIF_PARAM) item.parameter = values.lParam;
}

void TreeView::Read(const Item& item, TVITEMW& values) {
    if (values.mask & TVIF_TEXT && values.cchTextMax > 0)
        CopyText(item.text, static_cast<std::size_t>(values.cchTextMax), values.pszText);
    // The text depends on the mask and on room for it, but these three are filled whatever the
    // mask says.
    values.iImage = item.image;
    values.iSelectedImage = item.selectedImage;
    values.lParam = item.parameter;
}

// The selection leaves the item first, while everything is still there.
bool TreeView::Delete(HTREEITEM handle) {
    if (!handle || handle == TVI_ROOT) {
        DeleteAll();
        return true;
    }
    Item* item = Find(handle);
    if (!item) return false;
    // Climbs from the selection to see whether it is the item or lies below it. If so, the
    // selection goes to the next sibling, else the previous one, else the parent; a topmost item
    // without siblings leaves none. If a holds b and c, deleting the selected c selects b.
    for (const Item* above = selected_; above; above = above->parent) {
        if (above != item) continue;
        Item* next = Neighbour(*item, 1);
        if (!next) next = Neighbour(*item, -1);
        if (!next && item->parent != &root_) next = item->parent;
        Select(next);
        break;
    }
    item = Find(handle);  // whoever heard of the selection may have deleted it
    if (!item) return true;
    // The handles of the item and of all below it must go while the nodes exist, since erasing the
    // item from its parent frees the whole branch.
    Forget(*item);
    std::erase_if(item->parent->children, [&](const auto& child) { return child.get() == item; });
    ChangeLayout();
    return true;
}

void TreeView::DeleteAll() {
    // The nodes live on in this local until the end of the method, so before can still be read for
    // the notice. The members are already empty by then, and a handler that clears the tree again
    // finds nothing selected and causes no second notice.
    const auto removed = std::exchange(root_.children, {});
    items_.clear();
    const Item* before = std::exchange(selected_, nullptr);
    ChangeLayout();
    if (!before) return;
    NMTREEVIEWW change;
    change.itemOld = {.hItem = before->handle, .lParam = before->parameter};
    Notify(change.hdr, TVN_SELCHANGEDW);
}

void TreeView::Forget(const Item& item) {
    // A handler of the notice in Delete() may have selected something in this branch again; that
    // is dropped without another notice.
    if (selected_ == &item) selected_ = nullptr;
    items_.erase(item.handle);
    for (const auto& child : item.children) Forget(*child);
}

// --- selecting and folding ---

void TreeView::Select(Item* item) {
    // Selecting the same item again sends no notice.
    if (item == selected_) return;
    NMTREEVIEWW change;
    if (selected_) change.itemOld = {.hItem = selected_->handle, .lParam = selected_->parameter};
    if (item) change.itemNew = {.hItem = item->handle, .lParam = item->parameter};
    selected_ = item;
    if (item) Show(*item);
    Repaint();
    // Comes last, since the handler may delete the item or destroy the window; nothing here is
    // touched after it.
    Notify(change.hdr, TVN_SELCHANGEDW);
}

// An item that is folded away is never the selected one.
void TreeView::Expand(Item& item, bool expand) {
    // An item without children keeps its state, so it cannot be unfolded in advance.
    if (item.expanded == expand || item.children.empty()) return;
    item.expanded = expand;
    ChangeLayout();
    // LineOf() gives -1 when the selection lay somewhere below the item, and then the folded item
    // takes it over.
    if (!expand && selected_ && LineOf(*selected_) < 0) Select(&item);
}

bool TreeView::OnKey(WPARAM key) {
    const std::vector<Item*> lines = Lines();
    if (!selected_) {
        // With nothing selected, a key for which IndexAfterKey gives an index selects the topmost
        // item, whichever index that is; End, too, needs a second press to reach the last.
        if (lines.empty() || IndexAfterKey(key, -1, static_cast<int>(lines.size()), 1) < 0) return false;
        Select(lines.front());
        return true;
    }
    Item& item = *selected_;
    // The flag alone is not enough, for it stays set when the last child is deleted.
    const bool isOpen = item.expanded && !item.children.empty();
    // Left folds an open item, else goes to the parent. A closed topmost item stays as it is, yet
    // the key counts as used.
    if (key == VK_LEFT) {
        if (isOpen) {
            Expand(item, false);
        } else if (item.parent != &root_) {
            Select(item.parent);
        }
        return true;
    }
    if (key == VK_RIGHT) {
        // The first press unfolds, the next one goes to the first child; without children Expand()
        // does nothing.
        isOpen ? Select(item.children.front().get()) : Expand(item, true);
        return true;
    }
    const int line = LineOf(item);
    const int next = IndexAfterKey(key, line, static_cast<int>(lines.size()), VisibleLines());
    if (next == line) return false;
    Select(lines[static_cast<std::size_t>(next)]);
    return true;
}

void TreeView::OnCharacter(wchar_t character) {
    if (selected_ && (character == L'+' || character == L'-')) return Expand(*selected_, character == L'+');
    const std::vector<Item*> lines = Lines();
    std::vector<std::wstring> texts;
    // The texts have the order of lines, so the index found among them is also that of the item.
    for (const Item* item : lines) texts.push_back(item->text);
    const int index = IndexAfterCharacter(character, selected_ ? LineOf(*selected_) : -1, texts);
    if (index >= 0) Select(lines[static_cast<std::size_t>(index)]);
}

// The focus moves first: a field that it leaves commits its text while its view is still the shown one.
void TreeView::Press(POINT point, bool isDoubleClick) {
    SetFocus(window_);
    TVHITTESTINFO hit{.pt = point};
    // Asked after the focus has moved, as handlers of that may have changed the items.
    Item* item = HitTest(hit);
    if (!item) return;
    const bool onItem = hit.flags & TVHT_ONITEM;
    // The button folds at each press, text and image at a double click, whose first press has
    // already selected the item. A press in the indent or behind the text does nothing but move
    // the focus.
    if (hit.flags & TVHT_ONITEMBUTTON || (onItem && isDoubleClick)) {
        Expand(*item, !item->expanded);
    } else if (onItem) {
        Select(item);
    }
}
