#pragma once

#include <memory>
#include <string>

#include "platform/window/Menu.h"
#include "platform/window/TreeViewMessages.h"
#include "ui/framework/IApplicationView.h"

class CPopupHandler;

struct NavigationEntry {
    LONG viewId = 0;  // the view that it opens
    HTREEITEM item = nullptr;
    LONG state = ViewState::Normal;
    std::wstring tag;
};

namespace StateIconMode {
enum : LONG { None, FromOutside, FromViews };
}

// The tree of views. Selecting an entry, by whomever, activates its view. Entries live until they are
// removed.
class INavigationArea {
public:
    virtual ~INavigationArea() = default;
    virtual HWND GetWindowHandle() = 0;  // the tree
    virtual void Enable(bool enable) = 0;

    // Below `parent` (TVI_ROOT) and behind `after` (TVI_LAST).
    virtual NavigationEntry* AddEntry(LONG viewId, const std::wstring& label, HTREEITEM parent,
                                      HTREEITEM after) = 0;
    virtual bool RemoveEntry(HTREEITEM item) = 0;  // false, and nothing removed, for one with children
    virtual void RemoveChildEntries(HTREEITEM item) = 0;
    virtual void RemoveAllEntries() = 0;

    // Null when there is none.
    virtual NavigationEntry* GetEntry(HTREEITEM item) = 0;
    virtual NavigationEntry* FindEntryByTag(const std::wstring& tag) = 0;
    virtual HTREEITEM FindItemByViewId(LONG viewId) = 0;

    virtual bool SelectView(LONG viewId) = 0;  // false when no entry opens it
    virtual void ExpandAll() = 0;              // and keeps the selected entry in sight
    virtual void CollapseAll() = 0;

    virtual void SetStateIconMode(LONG mode) = 0;  // a StateIconMode
    // Computes the states of the view's whole tree anew, in the mode FromViews. Selects nothing.
    virtual void RefreshViewState(LONG viewId) = 0;
    // The "viewID" and "state" of each ApplicationView in the text, in the mode FromOutside.
    virtual void ApplyViewStates(const std::wstring& document) = 0;
    virtual LONG GetOverallState() = 0;  // the worst of the root entries
    virtual void ResetStateIcons() = 0;
    virtual void SetStateIcon(LONG state, int iconId) = 0;  // one of the shared icons

    virtual void SetPopupHandler(std::unique_ptr<CPopupHandler> handler) = 0;  // null: no menu
};
