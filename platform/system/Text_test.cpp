#include "platform/system/Text.h"

#include <gtest/gtest.h>

namespace {

TEST(Text, Utf8) {
    const std::wstring text = L"a\u00FC\u20AC\U0001F600";
    const std::string bytes = "a\xC3\xBC\xE2\x82\xAC\xF0\x9F\x98\x80";
    EXPECT_EQ(bytes, ToUtf8(text));
    EXPECT_EQ(text, FromUtf8(bytes));
    EXPECT_EQ("??", ToUtf8(std::wstring{wchar_t(0xD800), wchar_t(0x110000)}));

    const struct {
        std::string_view bytes;
        std::wstring text;
    } broken[] = {
        {"\x80z", L"\uFFFDz"},
        {"\xC3", L"\uFFFD"},
        {"\xE2\x82z", L"\uFFFDz"},
        {"\xC0\xAF", L"\uFFFD\uFFFD"},                     // "/" in a longer form
        {"\xE0\x80\xAF", L"\uFFFD\uFFFD\uFFFD"},           // the same
        {"\xED\xA0\x80", L"\uFFFD\uFFFD\uFFFD"},           // half of a pair
        {"\xF4\x90\x80\x80", L"\uFFFD\uFFFD\uFFFD\uFFFD"}  // beyond the last character
    };
    for (const auto& [bytes, text] : broken) EXPECT_EQ(text, FromUtf8(bytes));
}

TEST(Text, Windows1252HoldsEveryByte) {
    std::string all;
    for (int byte = 0; byte < 256; ++byte) all += static_cast<char>(byte);
    const std::wstring text = FromWindows1252(all);
    EXPECT_EQ(L'\u20AC', text[0x80]);
    EXPECT_EQ(L'\u0178', text[0x9F]);
    EXPECT_EQ(L'\u00FC', text[0xFC]);
    EXPECT_EQ(all, ToWindows1252(text));
    EXPECT_EQ("?\xFC?", ToWindows1252(L"\u0416\u00FC\U0001F600"));
}

TEST(Text, Utf16CountsPairs) {
    const std::wstring text = std::wstring(L"\0a", 2) + L"\u20AC\U0001F600\U0010FFFF";
    EXPECT_EQ(std::string("\0\0a\0\xAC\x20\x3D\xD8\0\xDE\xFF\xDB\xFF\xDF", 14), ToUtf16Le(text));
    EXPECT_EQ(text, FromUtf16Le(ToUtf16Le(text) + "x"));
    EXPECT_EQ(L"\uFFFDa\uFFFD", FromUtf16(std::u16string{0xDC00, u'a', 0xD800}));
    EXPECT_EQ(u"?", ToUtf16(std::wstring{wchar_t(0xDC00)}));
}

TEST(Text, ComparesWithoutRegardToCase) {
    EXPECT_EQ(0, _wcsicmp(L"Schema\u00DC\u0416.XML", L"sCHEMA\u00FC\u0436.xml"));
    EXPECT_LT(_wcsicmp(L"a", L"B"), 0);
    EXPECT_GT(_wcsicmp(L"ab", L"A"), 0);
    EXPECT_EQ(L"\u00FCa1_\u0436", ToLower(L"\u00DCA1_\u0416"));
    EXPECT_EQ(L"\u00DCA1_\u0416", ToUpper(L"\u00FCa1_\u0436"));
}

}  // namespace
