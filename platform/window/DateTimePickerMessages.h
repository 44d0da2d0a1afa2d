#pragma once

#include "platform/system/Clock.h"
#include "platform/window/Message.h"

// What a program and a date picker ("SysDateTimePick32") say to each other.

inline constexpr UINT DTM_GETSYSTEMTIME = 0x1001;  // SYSTEMTIME*; answers GDT_VALID
inline constexpr UINT DTM_SETSYSTEMTIME = 0x1002;  // GDT_VALID and const SYSTEMTIME*; tells nobody
inline constexpr DWORD GDT_VALID = 0;

inline constexpr UINT DTN_CLOSEUP = static_cast<UINT>(-753);
inline constexpr UINT DTN_DATETIMECHANGE = static_cast<UINT>(-759);  // with an NMDATETIMECHANGE
struct NMDATETIMECHANGE {
    NMHDR nmhdr;
    DWORD dwFlags = GDT_VALID;
    SYSTEMTIME st;
};
