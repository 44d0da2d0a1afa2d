#pragma once

#include "platform/system/Types.h"

struct SYSTEMTIME {
    WORD wYear = 0;
    WORD wMonth = 0;
    WORD wDayOfWeek = 0;
    WORD wDay = 0;
    WORD wHour = 0;
    WORD wMinute = 0;
    WORD wSecond = 0;
    WORD wMilliseconds = 0;
};

// Milliseconds; wraps after 49.7 days, so only unsigned differences mean something.
DWORD GetTickCount();

void GetLocalTime(SYSTEMTIME* time);
void GetSystemTime(SYSTEMTIME* time);  // UTC

// Days since 30 December 1899, with the time of day as fraction.
BOOL VariantTimeToSystemTime(double date, SYSTEMTIME* time);
BOOL SystemTimeToVariantTime(const SYSTEMTIME* time, double* date);

// Multimedia timer: `callback` runs on a thread of its own, once or periodically, until it is killed.
// timeKillEvent returns when no callback is running any more, unless it is called by the callback itself.
using TimerCallback = void (*)(UINT timer, UINT message, std::uintptr_t user, std::uintptr_t, std::uintptr_t);
inline constexpr UINT TIME_ONESHOT = 0;
inline constexpr UINT TIME_PERIODIC = 1;
UINT timeSetEvent(UINT delay, UINT resolution, TimerCallback callback, std::uintptr_t user, UINT event);
UINT timeKillEvent(UINT timer);
