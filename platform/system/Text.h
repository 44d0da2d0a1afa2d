#pragma once

#include <string>
#include <string_view>

#include "platform/system/Types.h"

// The only places where text becomes bytes and bytes become text. In memory text is wchar_t, one element per
// character. What a target cannot hold becomes "?", what a source cannot mean becomes U+FFFD.

std::string ToUtf8(std::wstring_view text);
std::wstring FromUtf8(std::string_view bytes);

std::string ToWindows1252(std::wstring_view text);
std::wstring FromWindows1252(std::string_view bytes);

std::u16string ToUtf16(std::wstring_view text);
std::wstring FromUtf16(std::u16string_view units);

// Little-endian, without terminator or byte-order mark. An odd last byte is left out.
std::string ToUtf16Le(std::wstring_view text);
std::wstring FromUtf16Le(std::string_view bytes);

// Comparison and case of the system's own names, whatever the locale.
int _wcsicmp(LPCWSTR a, LPCWSTR b);
std::wstring ToLower(std::wstring_view text);
std::wstring ToUpper(std::wstring_view text);
