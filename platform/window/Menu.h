#pragma once

#include "platform/window/Window.h"

// Popup menus.

HMENU CreatePopupMenu();
BOOL DestroyMenu(HMENU menu);

inline constexpr UINT MF_STRING = 0x0000;
inline constexpr UINT MF_GRAYED = 0x0001;
inline constexpr UINT MF_SEPARATOR = 0x0800;
BOOL AppendMenuW(HMENU menu, UINT flags, std::uintptr_t id, LPCWSTR text);

inline constexpr UINT TPM_RIGHTBUTTON = 0x0002;  // the right button chooses, too
inline constexpr UINT TPM_RETURNCMD = 0x0100;    // gives the chosen id, 0 for none, and sends nothing

// Shows the menu at this point of the screen, inside its work area, and runs a message loop until it closes.
// The focus stays where it is. The chosen id is posted to `owner` as WM_COMMAND.
BOOL TrackPopupMenu(HMENU menu, UINT flags, int x, int y, int reserved, HWND owner, const RECT* unused);
