#include "platform/system/Number.h"

#include <cmath>
#include <gtest/gtest.h>
#include <limits>

namespace {

using enum NumberError;

template <class T>
struct Case {
    const wchar_t* text;
    int base;
    T value;
    std::size_t length;
    NumberError error = None;
};

template <class T, std::size_t Count>
void Check(const Case<T> (&cases)[Count], ParsedNumber<T> (*parse)(std::wstring_view, int)) {
    for (const auto& [text, base, value, length, error] : cases) {
        const ParsedNumber<T> parsed = parse(text, base);
        EXPECT_EQ(value, parsed.value) << std::string(text, text + wcslen(text));
        EXPECT_EQ(length, parsed.length) << std::string(text, text + wcslen(text));
        EXPECT_EQ(error, parsed.error) << std::string(text, text + wcslen(text));
    }
}

TEST(Number, SignedWith32Bits) {
    const Case<LONG> cases[] = {
        {L" \t-12abc", 10, -12, 5},
        {L"+7", 10, 7, 2},
        {L"2147483647", 10, 2147483647, 10},
        {L"-2147483648", 10, std::numeric_limits<LONG>::min(), 11},
        {L"2147483648", 10, 2147483647, 10, OutOfRange},
        {L"-2147483649", 10, std::numeric_limits<LONG>::min(), 11, OutOfRange},
        {L"99999999999999999999999", 10, 2147483647, 23, OutOfRange},
        {L"0x1F", 16, 31, 4},
        {L"ff", 16, 255, 2},
        {L"0x", 16, 0, 1},
        {L"0x1F", 10, 0, 1},
        {L"0x1F", 0, 31, 4},
        {L"017", 0, 15, 3},
        {L"19", 0, 19, 2},
        {L"", 10, 0, 0, NoNumber},
        {L" -", 10, 0, 0, NoNumber},
        {L"- 1", 10, 0, 0, NoNumber},
        {L"\u0661", 10, 0, 0, NoNumber},
    };
    Check(cases, ParseLong);
}

TEST(Number, Unsigned) {
    const Case<ULONG> cases[] = {
        {L"4294967295", 10, 4294967295, 10}, {L"4294967296", 10, 4294967295, 10, OutOfRange},
        {L"-1", 10, 4294967295, 2},          {L"-4294967296", 10, 4294967295, 11, OutOfRange},
        {L"FFFFFFFF", 16, 4294967295, 8},
    };
    Check(cases, ParseUnsignedLong);
}

TEST(Number, With64Bits) {
    const Case<LONGLONG> cases[] = {
        {L"-9223372036854775808", 10, std::numeric_limits<LONGLONG>::min(), 20},
        {L"9223372036854775808", 10, std::numeric_limits<LONGLONG>::max(), 19, OutOfRange},
    };
    Check(cases, ParseInt64);
    const Case<ULONGLONG> unsignedCases[] = {
        {L"18446744073709551615", 10, std::numeric_limits<ULONGLONG>::max(), 20},
        {L"18446744073709551616", 10, std::numeric_limits<ULONGLONG>::max(), 20, OutOfRange},
    };
    Check(unsignedCases, ParseUnsignedInt64);
}

TEST(Number, DecimalFractionsWhateverTheLocale) {
    const Case<double> cases[] = {
        {L" -1.25e2x", 10, -125, 8},
        {L"+.5", 10, 0.5, 3},
        {L"5.", 10, 5, 2},
        {L"1,5", 10, 1, 1},
        {L"3e", 10, 3, 1},
        {L"3e+", 10, 3, 1},
        {L"0x10", 10, 0, 1},
        {L"4.9e-324", 10, 4.9e-324, 8},
        {L"-1e999", 10, -HUGE_VAL, 6, OutOfRange},
        {L"1e-999", 10, 0, 6, OutOfRange},
        {L"inf", 10, 0, 0, NoNumber},
        {L"nan", 10, 0, 0, NoNumber},
        {L".", 10, 0, 0, NoNumber},
        {L"-.e1", 10, 0, 0, NoNumber},
    };
    Check<double>(cases, [](std::wstring_view text, int) { return ParseDouble(text); });
}

}  // namespace
