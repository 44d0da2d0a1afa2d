/*
 * Defines the 128-bit identifier by which interfaces and classes are named, and its conversions.
 * Literals are parsed while compiling, text that arrives at run time by GuidFromText.
 */
#pragma once

#include <compare>
#include <cstddef>
#include <functional>
#include <string>

#include "platform/system/Types.h"

// The members start at zero, so a GUID without a value equals GUID_NULL.
struct GUID {
    DWORD Data1 = 0;
    WORD Data2 = 0;
    WORD Data3 = 0;
    BYTE Data4[8] = {};

    // Compares member by member in order of declaration and brings == with it, so a GUID can be
    // the key of a std::map.
    friend constexpr auto operator<=>(const GUID&, const GUID&) = default;
};

using IID = GUID;
using CLSID = GUID;
using REFIID = const GUID&;
using REFCLSID = const GUID&;

inline constexpr GUID GUID_NULL{};

// A GUID from its text without braces, at compile time: "00000000-0000-0000-C000-000000000046"_guid.
consteval GUID operator""_guid(const char* text, std::size_t length) {
    // A throw that is reached in a consteval function stops the compilation, so a bad literal
    // cannot get into the program.
    if (length != 36) throw "a GUID has 36 characters";
    auto digits = [text](int position, int count) {
        ULONGLONG value = 0;
        for (int i = position; i < position + count; ++i) {
            const char c = text[i];
            if (c >= '0' && c <= '9')
                value = value * 16 + (c - '0');
            else if (c >= 'A' && c <= 'F')
                value = value * 16 + (c - 'A' + 10);
            else if (c >= 'a' && c <= 'f')
                value = value * 16 + (c - 'a' + 10);
            else
                throw "not a hexadecimal digit";
        }
        return value;
    };
    GUID guid{static_cast<DWORD>(digits(0, 8)),
              static_cast<WORD>(digits(9, 4)),
              static_cast<WORD>(digits(14, 4)),
              {}};
    // The start skips the dash at 23: bytes 0 and 1 are read at 19 and 21, bytes 2 to 7 at 24 to
    // 34.
    for (int i = 0; i < 8; ++i) guid.Data4[i] = static_cast<BYTE>(digits(i < 2 ? 19 + 2 * i : 20 + 2 * i, 2));
    return guid;
}

HRESULT CoCreateGuid(GUID* guid);
// With braces and upper-case digits.
std::wstring GuidToText(const GUID& guid);
// With or without braces, digits of any case; false when the text is no GUID.
bool GuidFromText(const wchar_t* text, GUID& guid);
