#include "platform/system/FormatText.h"

#include <gtest/gtest.h>
#include <limits>

namespace {

TEST(FormatText, PutsArgumentsIn) {
    EXPECT_EQ(L"Parameter 7: Öl (0x80004005) 100%", FormatText(L"Parameter %u: %s (0x%08X) %d%%", 7U, L"Öl",
                                                               static_cast<HRESULT>(0x80004005), 100));
    EXPECT_EQ(L"-1 4294967295 4294967295 ffffffffffffffff",
              FormatText(L"%ld %lu %u %I64x", LONG{-1}, LONG{-1}, ULONG{0xFFFFFFFF}, LONGLONG{-1}));
    EXPECT_EQ(L"-9223372036854775808 18446744073709551615",
              FormatText(L"%I64d %llu", std::numeric_limits<LONGLONG>::min(),
                         std::numeric_limits<ULONGLONG>::max()));
    EXPECT_EQ(L"[  ab|ab  |a| 3.1|+2|x]", FormatText(L"[%4s|%-4ls|%.1s|%4.1f|%+d|%c]", L"ab",
                                                     std::wstring(L"ab"), "ab", 3.14159, 2, L'x'));
    EXPECT_EQ(L"1.5e+10 0.1 (null)",
              FormatText(L"%g %G %s", 1.5e10, 0.1, static_cast<const wchar_t*>(nullptr)));
}

TEST(FormatText, NoFormatDoesHarm) {
    EXPECT_EQ(L"text 5 5.000000 3", FormatText(L"%d %s %f %u", L"text", 5, 5, 3.9));
    EXPECT_EQ(L"1 %s %n % d %", FormatText(L"%d %s %n % d %", 1));
    EXPECT_EQ(L"%5.3", FormatText(L"%5.3", 1));
    EXPECT_EQ(400U, FormatText(L"%99999999999d", 1).size());
    EXPECT_EQ(L"-9223372036854775808", FormatText(L"%d", 1e300));
    EXPECT_EQ(L"P%n (7)", FormatText(L"%s (%d)", L"P%n", 7));
    EXPECT_EQ(309U + 7U, FormatText(L"%f", std::numeric_limits<double>::max()).size());
}

}  // namespace
