#pragma once

#include "platform/window/Message.h"

// What a program and a track bar ("msctls_trackbar32") say to each other.

inline constexpr UINT TBM_GETPOS = 0x0400;
inline constexpr UINT TBM_SETTIC = 0x0404;  // adds a tick to the two at the ends
inline constexpr UINT TBM_SETPOS = 0x0405;  // clamped to the range; tells nobody

// What WM_HSCROLL to the parent says in its low word; a thumb's position is in the high word, and the last
// parameter is the track bar.
inline constexpr int TB_LINEUP = 0;
inline constexpr int TB_LINEDOWN = 1;
inline constexpr int TB_PAGEUP = 2;
inline constexpr int TB_PAGEDOWN = 3;
inline constexpr int TB_THUMBPOSITION = 4;  // the thumb was let go
inline constexpr int TB_THUMBTRACK = 5;     // it moves
inline constexpr int TB_TOP = 6;
inline constexpr int TB_BOTTOM = 7;
inline constexpr int TB_ENDTRACK = 8;  // key or mouse button were let go
