#pragma once

#include "platform/window/Window.h"

// What a program and a list box ("LISTBOX") say to each other. Its lines are counted from 0; -1 is none.

inline constexpr UINT LB_ADDSTRING = 0x0180;  // the text; gives its index
inline constexpr UINT LB_RESETCONTENT = 0x0184;
inline constexpr UINT LB_SETCURSEL = 0x0186;  // sends nothing
inline constexpr UINT LB_GETCURSEL = 0x0188;
inline constexpr UINT LB_GETITEMHEIGHT = 0x01A1;  // the same for all

// From the user only.
inline constexpr WORD LBN_SELCHANGE = 1;
inline constexpr WORD LBN_DBLCLK = 2;
