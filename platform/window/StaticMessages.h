#pragma once

#include "platform/window/Window.h"

// What a program and a static control ("STATIC") say to each other.

// What it shows, in the low bits of the style. Text begins at the top and wraps at words.
inline constexpr DWORD SS_LEFT = 0x00;
inline constexpr DWORD SS_CENTER = 0x01;
inline constexpr DWORD SS_RIGHT = 0x02;
inline constexpr DWORD SS_ICON = 0x03;
inline constexpr DWORD SS_BITMAP = 0x0E;
inline constexpr DWORD SS_TYPEMASK = 0x1F;

inline constexpr DWORD SS_NOPREFIX = 0x0080;     // "&" is shown and underlines nothing
inline constexpr DWORD SS_NOTIFY = 0x0100;       // takes the mouse, which else goes to the parent
inline constexpr DWORD SS_ENDELLIPSIS = 0x4000;  // one line, cut with "..." when it is too long

// Both give back the image before, which stays the program's like the new one. A bitmap gives the control its
// size at once.
inline constexpr UINT STM_SETICON = 0x0170;   // the icon
inline constexpr UINT STM_SETIMAGE = 0x0172;  // IMAGE_..., the image
