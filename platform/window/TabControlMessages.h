#pragma once

#include "platform/window/Message.h"

// What a program and a strip of tabs ("SysTabControl32") say to each other.

inline constexpr DWORD TCS_BOTTOM = 0x0002;  // tabs below the pages
inline constexpr DWORD TCS_RIGHT = 0x0002;   // with TCS_VERTICAL
inline constexpr DWORD TCS_VERTICAL = 0x0080;

inline constexpr UINT TCIF_TEXT = 0x0001;
inline constexpr UINT TCIF_IMAGE = 0x0002;  // not kept, as is the parameter
inline constexpr UINT TCIF_PARAM = 0x0008;
struct TCITEMW {
    UINT mask = 0;
    LPCWSTR pszText = nullptr;
    int iImage = -1;
    LPARAM lParam = 0;
};

inline constexpr UINT TCM_GETITEMCOUNT = 0x1304;
inline constexpr UINT TCM_GETITEMRECT = 0x130A;  // RECT*; FALSE for no such tab
inline constexpr UINT TCM_GETCURSEL = 0x130B;
inline constexpr UINT TCM_SETCURSEL = 0x130C;    // tells nobody; answers the tab before
inline constexpr UINT TCM_GETROWCOUNT = 0x132C;  // always one: tabs that need more room get narrower
inline constexpr UINT TCM_INSERTITEMW = 0x133E;  // the tab's index, or -1

inline constexpr UINT TCN_SELCHANGE = static_cast<UINT>(-551);  // the user has chosen another tab
