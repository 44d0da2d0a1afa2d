#include "DeviceModel/CalendarDay.h"

#include <cwchar>

#include "platform/system/FormatText.h"

bool ReadDate(const std::wstring& text, int& year, int& month, int& day) {
    // Wide enough to take a number whole: cut to two digits, 257 would be the 25th.
    return std::swscanf(text.c_str(), L"%9d-%9d-%9d", &year, &month, &day) == 3;
}

std::optional<std::chrono::sys_days> FindDay(int year, int month, int day) {
    if (year < 0 || year > 9999 || month < 1 || month > 12 || day < 1 || day > 31) return std::nullopt;
    const std::chrono::year_month_day date(std::chrono::year(year),
                                           std::chrono::month(static_cast<unsigned>(month)),
                                           std::chrono::day(static_cast<unsigned>(day)));
    if (!date.ok()) return std::nullopt;
    return date;
}

std::wstring FormatDay(std::chrono::sys_days day) {
    const std::chrono::year_month_day date = day;
    return FormatText(L"%04d-%02d-%02d", static_cast<int>(date.year()), static_cast<unsigned>(date.month()),
                      static_cast<unsigned>(date.day()));
}
