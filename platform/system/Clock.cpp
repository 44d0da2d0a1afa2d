/*
 * Reads the system clocks and converts between calendar dates, date numbers and text. A date
 * number counts days from 30 December 1899, with the time of day as its fraction. Conversions in
 * both directions go through the same calendar helpers and accept the years 100 to 9999. Failing
 * conversions leave their output argument unchanged.
 */
#include "platform/system/Clock.h"

#include <array>
#include <chrono>
#include <cmath>
#include <langinfo.h>
#include <locale.h>
#include <time.h>

#include "platform/system/FormatText.h"
#include "platform/system/Text.h"

namespace {

using Days = std::chrono::sys_days;

// Day 0 of the date numbers; 31 December 1899 is 1 and 29 December is -1.
constexpr Days firstDay = std::chrono::year(1899) / 12 / 30;
constexpr int secondsOfDay = 24 * 60 * 60;

void FillDate(Days day, SYSTEMTIME& time) {
    const std::chrono::year_month_day date(day);
    time.wYear = static_cast<WORD>(static_cast<int>(date.year()));
    time.wMonth = static_cast<WORD>(static_cast<unsigned>(date.month()));
    time.wDay = static_cast<WORD>(static_cast<unsigned>(date.day()));
    time.wDayOfWeek = static_cast<WORD>(std::chrono::weekday(day).c_encoding());
}

// The result may be a date that does not exist, such as 30 February, so IsDate has to be asked
// before it is turned into a day count.
std::chrono::year_month_day DateOf(const SYSTEMTIME& time) {
    return std::chrono::year(time.wYear) / time.wMonth / time.wDay;
}

bool IsDate(const SYSTEMTIME& time) {
    return DateOf(time).ok() && time.wYear >= 100 && time.wYear <= 9999;
}

// `convert` is localtime_r or gmtime_r, the one difference between local and system time. Seconds
// and milliseconds come from a single reading, so they belong to the same instant.
void GetTime(SYSTEMTIME& time, tm* (*convert)(const time_t*, tm*)) {
    timespec now{};
    clock_gettime(CLOCK_REALTIME, &now);
    tm parts{};
    convert(&now.tv_sec, &parts);
    // tm counts years from 1900 and months from 0.
    time.wYear = static_cast<WORD>(parts.tm_year + 1900);
    time.wMonth = static_cast<WORD>(parts.tm_mon + 1);
    time.wDayOfWeek = static_cast<WORD>(parts.tm_wday);
    time.wDay = static_cast<WORD>(parts.tm_mday);
    time.wHour = static_cast<WORD>(parts.tm_hour);
    time.wMinute = static_cast<WORD>(parts.tm_min);
    time.wSecond = static_cast<WORD>(parts.tm_sec);
    time.wMilliseconds = static_cast<WORD>(now.tv_nsec / 1'000'000);
}

}  // namespace

DWORD GetTickCount() {
    const auto now = std::chrono::steady_clock::now().time_since_epoch();
    // The cast keeps the low 32 bits, so the count wraps to 0 after about 49.7 days. Intervals
    // should be taken as a DWORD difference, which stays right across one wrap.
    return static_cast<DWORD>(std::chrono::duration_cast<std::chrono::milliseconds>(now).count());
}

void GetLocalTime(SYSTEMTIME* time) {
    tzset();  // localtime_r alone keeps the time zone that the process has begun with
    GetTime(*time, localtime_r);
}

void GetSystemTime(SYSTEMTIME* time) {
    GetTime(*time, gmtime_r);
}

BOOL VariantTimeToSystemTime(double date, SYSTEMTIME* time) {
    // The limit also keeps the cast to int in range; the last day of the year 9999 is 2958465,
    // well below it.
    if (!(std::abs(date) < 3'000'000)) return FALSE;  // also no number
    // The fraction counts forward from midnight before 1899, too: -1.25 is 29 December, 06:00.
    int days = static_cast<int>(date);
    int seconds = static_cast<int>(std::lround(std::abs(date - days) * secondsOfDay));
    // Rounding can reach a full day: 1.999999 gives 86400 seconds and becomes day 2 at midnight.
    // Adding a day is right for negative dates too, as their time also runs forward.
    if (seconds == secondsOfDay) {
        ++days;
        seconds = 0;
    }
    SYSTEMTIME result;
    FillDate(firstDay + std::chrono::days(days), result);
    // A year below 0 wraps in the WORD to a number above 9999, so this check refuses it as well.
    if (!IsDate(result)) return FALSE;
    result.wHour = static_cast<WORD>(seconds / 3600);
    result.wMinute = static_cast<WORD>(seconds / 60 % 60);
    result.wSecond = static_cast<WORD>(seconds % 60);
    *time = result;
    return TRUE;
}

BOOL SystemTimeToVariantTime(const SYSTEMTIME* time, double* date) {
    if (!IsDate(*time) || time->wHour > 23 || time->wMinute > 59 || time->wSecond > 59) return FALSE;
    const int days = (Days(DateOf(*time)) - firstDay).count();
    // Milliseconds are not counted. Before day 0 the fraction is subtracted, as its size is the
    // time of day: 29 December 1899, 06:00 is -1 - 0.25 = -1.25.
    const double fraction = (time->wHour * 3600 + time->wMinute * 60 + time->wSecond) / double{secondsOfDay};
    *date = days < 0 ? days - fraction : days + fraction;
    return TRUE;
}

std::wstring GetDateFormatW(const SYSTEMTIME& date) {
    if (!IsDate(date)) return {};
    const locale_t user = newlocale(LC_ALL_MASK, "", nullptr);
    // newlocale returns null if it cannot build the locale; the plain C locale serves then.
    const locale_t locale = user ? user : newlocale(LC_ALL_MASK, "C", nullptr);
    // Copied into a string, because the text belongs to the locale and is changed below.
    std::string format = nl_langinfo_l(D_FMT, locale);
    // Makes the year four digits long: %m/%d/%y becomes %m/%d/%Y. The changed place no longer
    // matches, so the search moves on.
    for (std::size_t at = 0; (at = format.find("%y", at)) != std::string::npos;) format[at + 1] = 'Y';

    tm parts{};
    parts.tm_year = date.wYear - 1900;
    parts.tm_mon = date.wMonth - 1;
    parts.tm_mday = date.wDay;
    // Computed from the date, not taken from wDayOfWeek, which a caller may have left unset; a
    // locale's format can name the weekday.
    parts.tm_wday = static_cast<int>(std::chrono::weekday(Days(DateOf(date))).c_encoding());
    std::array<char, 256> text{};
    // The length is 0 if the text does not fit, and the result is then empty.
    const std::size_t length = strftime_l(text.data(), text.size(), format.c_str(), &parts, locale);
    freelocale(locale);
    return FromUtf8({text.data(), length});
}

// Names of days and months are English whatever the locale is, unlike in GetDateFormatW.
std::wstring FormatDate(const wchar_t* format, const SYSTEMTIME& date) {
    constexpr const wchar_t* days[] = {L"Sun", L"Mon", L"Tue", L"Wed", L"Thu", L"Fri", L"Sat"};
    constexpr const wchar_t* months[] = {L"Jan", L"Feb", L"Mar", L"Apr", L"May", L"Jun",
                                         L"Jul", L"Aug", L"Sep", L"Oct", L"Nov", L"Dec"};
    std::wstring text;
    for (const wchar_t* c = format; *c; ++c) {
        // A percent sign at the very end has no letter after it and is copied as it is.
        if (*c != L'%' || !c[1]) {
            text += *c;
            continue;
        }
        switch (*++c) {
            case L'a': text += days[date.wDayOfWeek % 7]; break;
            // Maps 1 to 12 onto 0 to 11; the remainder keeps the index inside the array for other
            // values too.
            case L'b': text += months[(date.wMonth + 11) % 12]; break;
            case L'd': text += FormatText(L"%02d", date.wDay); break;
            case L'Y': text += FormatText(L"%04d", date.wYear); break;
            case L'H': text += FormatText(L"%02d", date.wHour); break;
            // Hours 0 and 12 both give 12, and 13 gives (13 + 11) % 12 + 1 = 1.
            case L'I': text += FormatText(L"%02d", (date.wHour + 11) % 12 + 1); break;
            case L'p': text += date.wHour < 12 ? L"AM" : L"PM"; break;
            case L'M': text += FormatText(L"%02d", date.wMinute); break;
            case L'S': text += FormatText(L"%02d", date.wSecond); break;
            // An unknown letter is written without its percent sign, which also makes %% a single
            // one.
            default: text += *c;
        }
    }
    return text;
}

LONGLONG GetUnixTime() {
    return std::chrono::duration_cast<std::chrono::seconds>(
               std::chrono::system_clock::now().time_since_epoch())
        .count();
}
