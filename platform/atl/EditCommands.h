#pragma once

#include "platform/window/Window.h"

inline constexpr WORD ID_EDIT_CLEAR = 0xE120;
inline constexpr WORD ID_EDIT_CLEAR_ALL = 0xE121;
inline constexpr WORD ID_EDIT_COPY = 0xE122;
inline constexpr WORD ID_EDIT_CUT = 0xE123;
inline constexpr WORD ID_EDIT_PASTE = 0xE125;
inline constexpr WORD ID_EDIT_SELECT_ALL = 0xE12A;
inline constexpr WORD ID_EDIT_UNDO = 0xE12B;

// The usual commands of an edit menu, for the message map of an object that is an edit.
class CEditCommands {
protected:
    static BOOL ProcessWindowMessage(HWND edit, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                                     DWORD map);
};
