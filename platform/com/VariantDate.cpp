/*
 * Writes a date number as text and reads it back, by way of a SYSTEMTIME that the clock functions
 * convert and check. Reading tries the three separators in turn, and the one that fits decides the
 * order of day, month and year. Both functions return false for a date they cannot represent.
 */
#include "platform/com/VariantDate.h"

#include <array>

#include "platform/system/Clock.h"
#include "platform/system/Number.h"

namespace {

// Reads three numbers with the same separator between them, and leaves the rest in `text`.
bool TakeThree(std::wstring_view& text, wchar_t separator, std::array<WORD, 3>& numbers) {
    // Works on a copy, so a failed attempt leaves `text` whole for the next separator.
    std::wstring_view rest = text;
    for (std::size_t i = 0; i < numbers.size(); ++i) {
        if (i > 0) {
            if (rest.empty() || rest.front() != separator) return false;
            rest.remove_prefix(1);
        }
        std::size_t digits = 0;
        numbers[i] = 0;
        // Four digits at most keep the number within a WORD; a fifth digit is then found where a
        // separator or the end belongs.
        while (digits < rest.size() && digits < 4 && rest[digits] >= L'0' && rest[digits] <= L'9') {
            numbers[i] = static_cast<WORD>(numbers[i] * 10 + (rest[digits++] - L'0'));
        }
        if (digits == 0) return false;
        rest.remove_prefix(digits);
    }
    text = rest;
    return true;
}

}  // namespace

bool DateToText(DATE date, std::wstring& text) {
    SYSTEMTIME time;
    if (!VariantTimeToSystemTime(date, &time)) return false;
    text = FormatText(L"%04d-%02d-%02d", time.wYear, time.wMonth, time.wDay);
    // Midnight is written as the bare date: 2.0 gives 1900-01-01, and 1.5 gives 1899-12-31
    // 12:00:00.
    if (time.wHour || time.wMinute || time.wSecond) {
        text += FormatText(L" %02d:%02d:%02d", time.wHour, time.wMinute, time.wSecond);
    }
    return true;
}

bool TextToDate(std::wstring_view text, DATE& date) {
    SYSTEMTIME time;
    std::array<WORD, 3> parts;
    // The separator settles what would be ambiguous: 01/02/2024 is 2 January, 01.02.2024 is 1
    // February.
    if (TakeThree(text, L'-', parts)) {
        time.wYear = parts[0], time.wMonth = parts[1], time.wDay = parts[2];
    } else if (TakeThree(text, L'/', parts)) {
        time.wMonth = parts[0], time.wDay = parts[1], time.wYear = parts[2];
    } else if (TakeThree(text, L'.', parts)) {
        time.wDay = parts[0], time.wMonth = parts[1], time.wYear = parts[2];
    } else {
        return false;
    }
    if (!text.empty()) {
        if (text.front() != L' ' && text.front() != L'T') return false;
        text.remove_prefix(1);
        // A time needs all three parts and nothing after them, so 14:05 alone is refused.
        if (!TakeThree(text, L':', parts) || !text.empty()) return false;
        time.wHour = parts[0], time.wMinute = parts[1], time.wSecond = parts[2];
    }
    return SystemTimeToVariantTime(&time, &date);
}
