#pragma once

#include "platform/window/Window.h"

// What a program and a combo box ("COMBOBOX") say to each other. Its choices are counted from 0; -1 is none.
// The window is always the closed field.

inline constexpr DWORD CBS_DROPDOWNLIST = 0x0003;  // the only kind: nothing can be typed

inline constexpr UINT CB_ADDSTRING = 0x0143;  // the text; gives its index
inline constexpr UINT CB_GETCURSEL = 0x0147;
inline constexpr UINT CB_RESETCONTENT = 0x014B;
inline constexpr UINT CB_SETCURSEL = 0x014E;      // sends nothing
inline constexpr UINT CB_SHOWDROPDOWN = 0x014F;   // whether the list is open; the focus stays where it is
inline constexpr UINT CB_GETITEMHEIGHT = 0x0154;  // -1: of the closed field, without its frame

// What the user does. A new choice is there before any of them comes. Choosing in the open list sends
// SELENDOK, CLOSEUP and, when the choice is another one, SELCHANGE; changing it while the list is closed
// sends SELENDOK and SELCHANGE. Escape brings the old choice back before CLOSEUP.
inline constexpr WORD CBN_SELCHANGE = 1;
inline constexpr WORD CBN_KILLFOCUS = 4;
inline constexpr WORD CBN_DROPDOWN = 7;  // a height that is set meanwhile is that of field and list together
inline constexpr WORD CBN_CLOSEUP = 8;
inline constexpr WORD CBN_SELENDOK = 9;
