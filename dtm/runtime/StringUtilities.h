#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/com/Stream.h"

class CStringUtilities {
public:
    static bool IsEqual(std::wstring_view a, std::wstring_view b, bool ignoreCase);
    static std::wstring ToLower(std::wstring_view text);
    static std::wstring ToUpper(std::wstring_view text);

    // White space is tab, line feed, carriage return and blank.
    static std::wstring TrimLeft(std::wstring_view text);
    static std::wstring TrimRight(std::wstring_view text);
    static std::wstring Trim(std::wstring_view text);

    // The whole text when it has none of the separators.
    static std::wstring GetAfterLast(std::wstring_view text, std::wstring_view separators);
    static std::wstring GetBeforeFirst(std::wstring_view text, std::wstring_view separators);

    // The pieces between the separators, also empty ones; the whole text when it has none of them.
    static std::vector<std::wstring> Split(std::wstring_view text, std::wstring_view separators);
    // With exactly one separator between them.
    static std::wstring JoinWithSeparator(std::wstring_view first, std::wstring_view second,
                                          std::wstring_view separator);

    // Empty when the text ends before start + count.
    static std::wstring Mid(std::wstring_view text, std::size_t start, std::size_t count);
    // The first occurrence only. Callers fill "{0}", "{1}" with it.
    static std::wstring Replace(std::wstring_view text, std::wstring_view search,
                                std::wstring_view replacement);

    static bool Contains(std::wstring_view text, std::wstring_view part);
    static bool StartsWith(std::wstring_view text, std::wstring_view part);
    static bool EndsWith(std::wstring_view text, std::wstring_view part);

    // The form of every text in the data set: the number of bytes (32 bits, little-endian), then the
    // characters in UTF-16LE without terminator. Failures are standard exceptions.
    static void WriteToStream(std::wstring_view text, IStream* stream);
    // A stream that is at its end gives the empty text.
    static std::wstring ReadFromStream(IStream* stream);
};

// False for an empty text.
bool HasOnlyDigits(std::wstring_view text);
// Whether any character is not "0".
bool HasNonZeroCharacter(std::wstring_view text);
