#pragma once

#include "platform/window/Message.h"

// What a program and a tree ("SysTreeView32") say to each other.

inline constexpr DWORD TVS_HASBUTTONS = 0x0001;     // items with others below them have a button
inline constexpr DWORD TVS_HASLINES = 0x0002;       // lines join them
inline constexpr DWORD TVS_LINESATROOT = 0x0004;    // also the topmost ones
inline constexpr DWORD TVS_SHOWSELALWAYS = 0x0020;  // the selected item is marked without the focus, too

// Handles are checked: a call with a deleted item fails quietly.
using HTREEITEM = struct TreeItemHandle*;
inline const HTREEITEM TVI_ROOT = reinterpret_cast<HTREEITEM>(std::uintptr_t{0xFFFF0000});
inline const HTREEITEM TVI_FIRST = reinterpret_cast<HTREEITEM>(std::uintptr_t{0xFFFF0001});
inline const HTREEITEM TVI_LAST = reinterpret_cast<HTREEITEM>(std::uintptr_t{0xFFFF0002});

inline constexpr UINT TVIF_TEXT = 0x0001;
inline constexpr UINT TVIF_IMAGE = 0x0002;
inline constexpr UINT TVIF_PARAM = 0x0004;
inline constexpr UINT TVIF_SELECTEDIMAGE = 0x0020;
struct TVITEMW {
    UINT mask = 0;
    HTREEITEM hItem = nullptr;
    LPWSTR pszText = nullptr;  // of TVM_GETITEMW: room for cchTextMax characters
    int cchTextMax = 0;
    int iImage = 0;
    int iSelectedImage = 0;
    LPARAM lParam = 0;
};

inline constexpr UINT TVM_INSERTITEMW = 0x1132;  // TVINSERTSTRUCTW*; the new item
struct TVINSERTSTRUCTW {
    HTREEITEM hParent = nullptr;  // null, too: the root
    HTREEITEM hInsertAfter = nullptr;
    TVITEMW item;
};
inline constexpr UINT TVM_DELETEITEM = 0x1101;  // with all below it; TVI_ROOT: every item
inline constexpr UINT TVM_GETITEMW = 0x113E;
inline constexpr UINT TVM_SETITEMW = 0x113F;
inline constexpr UINT TVM_SETIMAGELIST = 0x1109;  // stays the program's; answers the one before

inline constexpr UINT TVM_GETNEXTITEM = 0x110A;  // what, and of which item
inline constexpr UINT TVGN_ROOT = 0;
inline constexpr UINT TVGN_NEXT = 1;
inline constexpr UINT TVGN_PREVIOUS = 2;
inline constexpr UINT TVGN_PARENT = 3;
inline constexpr UINT TVGN_CHILD = 4;
inline constexpr UINT TVGN_CARET = 9;           // the selected one
inline constexpr UINT TVM_SELECTITEM = 0x110B;  // TVGN_CARET; notifies as a user's choice does

inline constexpr UINT TVM_EXPAND = 0x1102;
inline constexpr UINT TVE_COLLAPSE = 1;
inline constexpr UINT TVE_EXPAND = 2;
inline constexpr UINT TVE_TOGGLE = 3;
inline constexpr UINT TVM_ENSUREVISIBLE = 0x1114;

inline constexpr UINT TVM_HITTEST = 0x1111;  // the item; null where there is none
struct TVHITTESTINFO {
    POINT pt;
    UINT flags = 0;
    HTREEITEM hItem = nullptr;
};
inline constexpr UINT TVHT_NOWHERE = 0x0001;
inline constexpr UINT TVHT_ONITEM = 0x0046;  // on its image or text
inline constexpr UINT TVHT_ONITEMBUTTON = 0x0010;
inline constexpr UINT TVHT_ONITEMRIGHT = 0x0020;  // behind the text
inline constexpr UINT TVHT_ONITEMINDENT = 0x0008;

inline constexpr UINT NM_RCLICK = static_cast<UINT>(-5);
inline constexpr UINT TVN_SELCHANGEDW = static_cast<UINT>(-451);  // with an NMTREEVIEWW
struct NMTREEVIEWW {
    NMHDR hdr;
    UINT action = 0;
    TVITEMW itemOld;  // item and parameter; null where there was none
    TVITEMW itemNew;
};
