#pragma once

#include <cstdint>

#include "platform/system/Types.h"

// Multimedia timers: `callback` runs on a thread of the timer's own, once or periodically, until it is
// killed.

using TimerCallback = void (*)(UINT timer, UINT message, std::uintptr_t user, std::uintptr_t, std::uintptr_t);
inline constexpr UINT TIME_ONESHOT = 0;
inline constexpr UINT TIME_PERIODIC = 1;
inline constexpr UINT TIMERR_NOERROR = 0;
inline constexpr UINT TIMERR_NOCANDO = 97;

// The timer's number; 0 when it cannot be made. The callback's module stays loaded while the timer lives.
UINT timeSetEvent(UINT delay, UINT resolution, TimerCallback callback, std::uintptr_t user, UINT event);

// Returns when no callback is running any more, unless it is called by the callback itself.
UINT timeKillEvent(UINT timer);
