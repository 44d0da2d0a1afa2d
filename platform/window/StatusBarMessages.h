#pragma once

#include "platform/window/Message.h"

// What a program and a status bar ("msctls_statusbar32") say to each other.

inline constexpr DWORD SBARS_TOOLTIPS = 0x0800;

inline constexpr UINT SB_SETPARTS = 0x0404;  // how many, and int[] with their right edges; -1: up to the end
inline constexpr UINT SB_GETBORDERS = 0x0407;  // int[3]: at the sides, above and below, between the parts
inline constexpr UINT SB_SETTEXTW = 0x040B;    // of the part in the low byte
inline constexpr UINT SB_GETTEXTLENGTHW = 0x040C;
inline constexpr UINT SB_GETTEXTW = 0x040D;  // into a buffer with room for the terminating zero
inline constexpr UINT SB_SETICON = 0x040F;   // null: none
inline constexpr UINT SB_SETTIPTEXTW = 0x0411;
