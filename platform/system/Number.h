#pragma once

#include <string_view>

#include "platform/system/FormatText.h"
#include "platform/system/Types.h"

// Numbers as text, in the C locale whatever the process's is. Reading takes blanks in front, as the platform
// does, and reports where it stopped; a number beyond 32 bits is an error of its own.

enum class NumberError { None, NoNumber, OutOfRange };

template <class T>
struct ParsedNumber {
    T value = 0;             // when out of range the nearest limit, when no number 0
    std::size_t length = 0;  // characters used, blanks in front included; 0 when no number
    NumberError error = NumberError::None;
};

// Base 2 to 36; 16 accepts "0x" in front, and 0 chooses 16, 8 or 10 by "0x" or "0" in front.
ParsedNumber<LONG> ParseLong(std::wstring_view text, int base = 10);
ParsedNumber<ULONG> ParseUnsignedLong(std::wstring_view text, int base = 10);  // "-1" is 4294967295
ParsedNumber<LONGLONG> ParseInt64(std::wstring_view text, int base = 10);
ParsedNumber<ULONGLONG> ParseUnsignedInt64(std::wstring_view text, int base = 10);

// Decimal form only: "inf", "nan" and hexadecimal floats are no numbers.
ParsedNumber<double> ParseDouble(std::wstring_view text);
