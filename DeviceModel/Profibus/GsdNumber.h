#pragma once

#include <string>
#include <string_view>

#include "platform/system/Types.h"

// Numbers in the notations of GSD files and of the busmaster configuration part.

// 0 for a text that is no number to its end. Base 16 accepts "0x" in front.
LONG ParseWholeNumber(std::wstring_view text, int base);

// Decimal, or lower-case hexadecimal in base 16, with at least `width` digits. Without prefix ("0x", base 16
// only) also with no more than that: the last ones stay.
std::wstring FormatNumber(LONG value, int width, int base, bool withPrefix);

// The configuration bytes of a module as hexadecimal digits alone: " 0x11, 18" becomes "1112".
std::wstring NormalizeConfiguration(std::wstring_view configuration);
