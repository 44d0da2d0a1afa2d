#pragma once

#include "platform/window/Window.h"

// What a program and an edit control ("EDIT") say to each other. Lines end with "\r\n".

inline constexpr DWORD ES_MULTILINE = 0x0004;
inline constexpr DWORD ES_UPPERCASE = 0x0008;    // holds for what is typed and pasted from now on
inline constexpr DWORD ES_AUTOVSCROLL = 0x0040;  // an edit always scrolls to its caret
inline constexpr DWORD ES_AUTOHSCROLL = 0x0080;  // several lines: they do not wrap at words
inline constexpr DWORD ES_READONLY = 0x0800;
inline constexpr DWORD ES_WANTRETURN = 0x1000;  // several lines: Return starts a new one, also in a dialog

inline constexpr UINT EM_GETSEL = 0x00B0;  // pointers to DWORDs for start and end, which may be null
inline constexpr UINT EM_SETSEL = 0x00B1;  // start, end, where the caret is; (0, -1) all, (-1, any) none
inline constexpr UINT EM_SCROLLCARET = 0x00B7;
inline constexpr UINT EM_GETMODIFY = 0x00B8;  // whether the user has changed the text since it was cleared
inline constexpr UINT EM_SETMODIFY = 0x00B9;  // WM_SETTEXT leaves it as it is
inline constexpr UINT EM_LIMITTEXT = 0x00C5;  // characters, for typing and pasting only; 0: as many as can be
inline constexpr UINT EM_UNDO = 0x00C7;       // again: undoes the undoing
// How far tab stops are apart: 1 and a pointer to an int in dialog units, or 0 for as far as at first. A list
// of single stops is not taken.
inline constexpr UINT EM_SETTABSTOPS = 0x00CB;
inline constexpr UINT EM_SETREADONLY = 0x00CF;

// The text has changed: by the user, or in an edit of one line by WM_SETTEXT.
inline constexpr WORD EN_CHANGE = 0x0300;
