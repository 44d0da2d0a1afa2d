#pragma once

#include <string>

#include "platform/atl/Window.h"
#include "platform/window/TreeViewMessages.h"

// The window below this one that shows the text, as a person finds it; null when there is none.
inline HWND FindText(HWND parent, const std::wstring& text) {
    for (HWND child = GetWindow(parent, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT)) {
        if (IsWindowVisible(child) && CWindow(child).GetWindowText() == text) return child;
        if (const HWND found = FindText(child, text)) return found;
    }
    return nullptr;
}

// The navigation tree below this window, once it has entries.
inline HWND FindTree(HWND parent) {
    for (HWND child = GetWindow(parent, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT)) {
        if (SendMessageW(child, TVM_GETNEXTITEM, TVGN_ROOT, 0)) return child;
        if (const HWND found = FindTree(child)) return found;
    }
    return nullptr;
}

inline std::wstring SelectedEntry(HWND tree) {
    wchar_t text[100] = {};
    TVITEMW item;
    item.mask = TVIF_TEXT;
    item.hItem = reinterpret_cast<HTREEITEM>(SendMessageW(tree, TVM_GETNEXTITEM, TVGN_CARET, 0));
    item.pszText = text;
    item.cchTextMax = std::size(text);
    SendMessageW(tree, TVM_GETITEMW, 0, reinterpret_cast<LPARAM>(&item));
    return text;
}
