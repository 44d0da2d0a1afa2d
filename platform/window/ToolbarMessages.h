#pragma once

#include "platform/window/Message.h"

// What a program and a toolbar ("ToolbarWindow32") say to each other. A click is a WM_COMMAND with the
// button's command; a check button has changed before it.

// Asks the parent for tips with TTN_GETDISPINFOW, whose idFrom is the command.
inline constexpr DWORD TBSTYLE_TOOLTIPS = 0x0100;

inline constexpr BYTE TBSTATE_CHECKED = 0x01;
inline constexpr BYTE TBSTATE_ENABLED = 0x04;
inline constexpr BYTE BTNS_BUTTON = 0x00;
inline constexpr BYTE BTNS_SEP = 0x01;
inline constexpr BYTE BTNS_CHECK = 0x02;
struct TBBUTTON {
    int iBitmap = 0;  // in the image list
    int idCommand = 0;
    BYTE fsState = 0;
    BYTE fsStyle = 0;
    std::uintptr_t dwData = 0;
    std::intptr_t iString = -1;  // a label, which no button shows
};

inline constexpr UINT TB_ENABLEBUTTON = 0x0401;  // command, BOOL
inline constexpr UINT TB_ISBUTTONENABLED = 0x0409;
inline constexpr UINT TB_DELETEBUTTON = 0x0416;  // by index, as TB_GETBUTTON and TB_GETITEMRECT
inline constexpr UINT TB_GETBUTTON = 0x0417;
inline constexpr UINT TB_COMMANDTOINDEX = 0x0419;  // -1 for none
inline constexpr UINT TB_GETITEMRECT = 0x041D;
inline constexpr UINT TB_BUTTONSTRUCTSIZE = 0x041E;  // any size is taken
inline constexpr UINT TB_SETIMAGELIST = 0x0430;      // stays the program's; answers the one before
inline constexpr UINT TB_ADDBUTTONSW = 0x0444;       // how many, TBBUTTON[]
// Texts one behind the other, two zeros at the end; gives the index of the first.
inline constexpr UINT TB_ADDSTRINGW = 0x044D;
inline constexpr UINT TB_GETSTRINGW = 0x045B;  // MAKEWPARAM(room, index), text or null; the length, or -1
