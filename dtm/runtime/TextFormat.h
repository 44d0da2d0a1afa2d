#pragma once

#include <string>

#include "platform/system/FormatText.h"

// Texts with printf placeholders that come from a file. FormatText takes language texts as they are: nothing
// that a translator writes can do harm.

// What a display format of the device description makes of a number: d, i, u, o or x for a whole one, e, f or
// g for a floating one. 0: the format has no placeholder for a number first and counts as an empty one.
wchar_t GetNumberConversion(const std::wstring& displayFormat);
