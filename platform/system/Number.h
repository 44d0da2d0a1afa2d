#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/system/Types.h"

// Numbers as text, in the C locale whatever the process's is. Reading takes blanks in front, as the platform
// does, and reports where it stopped; a number beyond 32 bits is an error of its own.

enum class NumberError { None, NoNumber, OutOfRange };

template <class T>
struct ParsedNumber {
    T value = 0;
    std::size_t length = 0;  // characters used, blanks in front included
    NumberError error = NumberError::None;
};

ParsedNumber<LONG> ParseLong(std::wstring_view text, int base = 10);
ParsedNumber<ULONG> ParseUnsignedLong(std::wstring_view text, int base = 10);  // "-1" is 4294967295
ParsedNumber<LONGLONG> ParseInt64(std::wstring_view text, int base = 10);
ParsedNumber<ULONGLONG> ParseUnsignedInt64(std::wstring_view text, int base = 10);

// Decimal form only: "inf", "nan" and hexadecimal floats are no numbers.
ParsedNumber<double> ParseDouble(std::wstring_view text);

// printf for formats that are written in the code: "%s" and "%ls" take const wchar_t*, "%lu" and "%ld" take
// 32-bit numbers. A format that comes from a file or a device never arrives here.
std::wstring FormatText(const wchar_t* format, ...);
