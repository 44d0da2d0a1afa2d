#pragma once

#include <string>

// What a display format of the device description ("%3.1f", "%02X") makes of a number: d, i, u, o or x for a
// whole one, e, f or g for a floating one. 0: the format has no placeholder for a number first and counts as
// an empty one.
wchar_t GetNumberConversion(const std::wstring& displayFormat);
