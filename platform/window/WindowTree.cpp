/*
 * Answers questions about the window tree: parents, owners, siblings, children and dialog items.
 * Each function locks the windows for its own length, so the tree may have changed by the time the
 * caller uses the answer.
 */
#include <algorithm>

#include "platform/window/Window.h"
#include "platform/window/WindowRecord.h"

HWND GetParent(HWND window) {
    const LockedWindows windows;
    const WindowRecord* record = windows.Find(window);
    if (!record) return nullptr;
    // The owner counts only for a window without a parent.
    return record->parent ? record->parent : record->owner;
}

HWND GetAncestor(HWND window, UINT kind) {
    const LockedWindows windows;
    const WindowRecord* record = windows.Find(window);
    if (!record) return nullptr;
    // Any kind but GA_PARENT gives the root, found through parents alone; owners are not followed.
    return kind == GA_PARENT ? record->parent : windows.RootOf(window);
}

HWND GetWindow(HWND window, UINT relation) {
    const LockedWindows windows;
    const WindowRecord* record = windows.Find(window);
    if (!record) return nullptr;
    if (relation == GW_OWNER) return record->owner;
    if (relation == GW_CHILD) return record->children.empty() ? nullptr : record->children.front();

    const auto& siblings = record->parent ? windows.Find(record->parent)->children : windows.TopLevel();
    // The window must be in this list, where Add has put it: `self` is used below without a test
    // for the end.
    const auto self = std::find(siblings.begin(), siblings.end(), window);
    switch (relation) {
        case GW_HWNDFIRST: return siblings.front();
        case GW_HWNDLAST: return siblings.back();
        case GW_HWNDNEXT: return self + 1 == siblings.end() ? nullptr : *(self + 1);
        case GW_HWNDPREV: return self == siblings.begin() ? nullptr : *(self - 1);
        default: return nullptr;
    }
}

BOOL IsChild(HWND parent, HWND window) {
    const LockedWindows windows;
    const WindowRecord* record = parent ? windows.Find(window) : nullptr;
    while (record && record->parent) {
        // The comparison starts with the parent, so a window is not its own child.
        if (record->parent == parent) return TRUE;
        record = windows.Find(record->parent);
    }
    return FALSE;
}

HWND GetDlgItem(HWND parent, int id) {
    const LockedWindows windows;
    const WindowRecord* record = windows.Find(parent);
    if (!record) return nullptr;
    for (const HWND child : record->children) {
        // Direct children only; of two with the same id the first in tab order wins.
        if (static_cast<int>(windows.Find(child)->id) == id) return child;
    }
    return nullptr;
}

int GetDlgCtrlID(HWND window) {
    const LockedWindows windows;
    const WindowRecord* record = windows.Find(window);
    return record ? static_cast<int>(record->id) : 0;
}
