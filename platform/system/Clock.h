#pragma once

#include <string>

#include "platform/system/Types.h"

struct SYSTEMTIME {
    WORD wYear = 0;
    WORD wMonth = 0;
    WORD wDayOfWeek = 0;  // 0 is Sunday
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

// Days since 30 December 1899, with the time of day as fraction. Dates from the years 100 to 9999, to the
// second.
BOOL VariantTimeToSystemTime(double date, SYSTEMTIME* time);
BOOL SystemTimeToVariantTime(const SYSTEMTIME* time, double* date);

// The short form of a date in the user's locale; empty when there is no such date.
std::wstring GetDateFormatW(const SYSTEMTIME& date);

// A date by a format of strftime with %a %b %d %Y %H %I %p %M %S. Day and month have English names whatever
// the locale, since files depend on their length.
std::wstring FormatDate(const wchar_t* format, const SYSTEMTIME& date);
// Seconds since the beginning of 1970, UTC.
LONGLONG GetUnixTime();
