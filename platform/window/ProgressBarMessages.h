#pragma once

#include "platform/window/Message.h"

// What a program and a progress bar ("msctls_progress32") say to each other.

inline constexpr UINT PBM_SETRANGE = 0x0401;  // from the low word to the high word; 0 to 100 at first
inline constexpr UINT PBM_SETPOS = 0x0402;    // clamped to the range; answers the position before
inline constexpr UINT PBM_GETPOS = 0x0408;

inline constexpr DWORD PBS_SMOOTH = 0x01;    // every bar is
inline constexpr DWORD PBS_VERTICAL = 0x04;  // fills from the bottom
