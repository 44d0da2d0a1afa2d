#pragma once

#include <vector>

#include "platform/window/Window.h"

// Keyboard navigation in dialogs and in any other window that holds controls.

// What a control answers to WM_GETDLGCODE: the keys that it wants for itself.
inline constexpr LRESULT DLGC_WANTARROWS = 0x0001;
inline constexpr LRESULT DLGC_WANTTAB = 0x0002;
inline constexpr LRESULT DLGC_WANTALLKEYS = 0x0004;
inline constexpr LRESULT DLGC_HASSETSEL = 0x0008;      // an edit: Tab into it selects its text
inline constexpr LRESULT DLGC_DEFPUSHBUTTON = 0x0010;  // Return presses it
inline constexpr LRESULT DLGC_UNDEFPUSHBUTTON = 0x0020;
inline constexpr LRESULT DLGC_WANTCHARS = 0x0080;
inline constexpr LRESULT DLGC_STATIC = 0x0100;  // arrows pass it by
inline constexpr LRESULT DLGC_BUTTON = 0x2000;

inline constexpr int IDOK = 1;
inline constexpr int IDCANCEL = 2;

// A dialog's default button: its id in the low word and the mark in the high word; any other answer means
// none.
inline constexpr UINT DM_GETDEFID = WM_USER;
inline constexpr UINT DM_SETDEFID = WM_USER + 1;
inline constexpr WORD DC_HASDEFID = 0x534B;

// The tab stop after `control`, or before it; the first or the last one for null. It wraps, skips what is
// hidden or disabled and enters windows with WS_EX_CONTROLPARENT. A window that is a tab stop itself and
// holds no others is its own only one. Null when there is none.
HWND GetNextDlgTabItem(HWND dialog, HWND control, BOOL previous);
// The same for arrow keys, among the siblings from one WS_GROUP to the next.
HWND GetNextDlgGroupItem(HWND dialog, HWND control, BOOL previous);

// All tab stops of the dialog, from the one after `control` round to it. For the files of this folder.
std::vector<HWND> TabStopsAfter(HWND dialog, HWND control);

// Handles a message for `dialog` or a window in it, and then answers TRUE: Tab and the arrows move the focus,
// Return presses the default button or else sends the command IDOK, Escape IDCANCEL. What the target wants
// for itself and every other message is translated and dispatched.
BOOL IsDialogMessageW(HWND dialog, MSG* message);
