#include "platform/system/Text.h"

#include <algorithm>
#include <array>
#include <locale.h>
#include <wctype.h>

namespace {

constexpr char32_t replacement = 0xFFFD;

bool IsSurrogate(char32_t c) {
    return c >= 0xD800 && c <= 0xDFFF;
}
bool IsCharacter(char32_t c) {
    return c <= 0x10FFFF && !IsSurrogate(c);
}

// What Windows-1252 has at 0x80 to 0x9F; the five places without a character stand for themselves.
constexpr std::array<wchar_t, 32> windows1252 = {
    0x20AC, 0x0081, 0x201A, 0x0192, 0x201E, 0x2026, 0x2020, 0x2021, 0x02C6, 0x2030, 0x0160,
    0x2039, 0x0152, 0x008D, 0x017D, 0x008F, 0x0090, 0x2018, 0x2019, 0x201C, 0x201D, 0x2022,
    0x2013, 0x2014, 0x02DC, 0x2122, 0x0161, 0x203A, 0x0153, 0x009D, 0x017E, 0x0178};

// Knows the case of all letters and no language's exceptions.
locale_t CaseLocale() {
    static const locale_t locale = [] {
        const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
        return unicode ? unicode : newlocale(LC_CTYPE_MASK, "C", nullptr);
    }();
    return locale;
}

wchar_t Lower(wchar_t c) {
    if (c < 0x80) return c >= L'A' && c <= L'Z' ? c + (L'a' - L'A') : c;
    return static_cast<wchar_t>(towlower_l(static_cast<wint_t>(c), CaseLocale()));
}

wchar_t Upper(wchar_t c) {
    if (c < 0x80) return c >= L'a' && c <= L'z' ? c - (L'a' - L'A') : c;
    return static_cast<wchar_t>(towupper_l(static_cast<wint_t>(c), CaseLocale()));
}

// Reads one character at `position` and moves behind it. A byte that begins no character counts alone, a
// character that is cut short counts as far as it goes.
char32_t NextUtf8(std::string_view bytes, std::size_t& position) {
    const auto first = static_cast<unsigned char>(bytes[position++]);
    if (first < 0x80) return first;
    const int more = first >= 0xC2 && first <= 0xDF   ? 1
                     : (first & 0xF0) == 0xE0         ? 2
                     : first >= 0xF0 && first <= 0xF4 ? 3
                                                      : 0;
    if (more == 0) return replacement;
    char32_t c = first & (0x3F >> more);
    for (int i = 0; i < more; ++i) {
        if (position == bytes.size()) return replacement;
        const auto next = static_cast<unsigned char>(bytes[position]);
        // The second byte also rules out long forms, surrogates and what lies beyond the last character.
        const unsigned char low = i > 0 ? 0x80 : first == 0xE0 ? 0xA0 : first == 0xF0 ? 0x90 : 0x80;
        const unsigned char high = i > 0 ? 0xBF : first == 0xED ? 0x9F : first == 0xF4 ? 0x8F : 0xBF;
        if (next < low || next > high) return replacement;
        c = c << 6 | (next & 0x3F);
        ++position;
    }
    return c;
}

}  // namespace

std::string ToUtf8(std::wstring_view text) {
    std::string bytes;
    bytes.reserve(text.size());
    for (const wchar_t wide : text) {
        const char32_t c = IsCharacter(static_cast<char32_t>(wide)) ? static_cast<char32_t>(wide) : U'?';
        if (c < 0x80) {
            bytes += static_cast<char>(c);
        } else if (c < 0x800) {
            bytes += static_cast<char>(0xC0 | c >> 6);
            bytes += static_cast<char>(0x80 | (c & 0x3F));
        } else if (c < 0x10000) {
            bytes += static_cast<char>(0xE0 | c >> 12);
            bytes += static_cast<char>(0x80 | (c >> 6 & 0x3F));
            bytes += static_cast<char>(0x80 | (c & 0x3F));
        } else {
            bytes += static_cast<char>(0xF0 | c >> 18);
            bytes += static_cast<char>(0x80 | (c >> 12 & 0x3F));
            bytes += static_cast<char>(0x80 | (c >> 6 & 0x3F));
            bytes += static_cast<char>(0x80 | (c & 0x3F));
        }
    }
    return bytes;
}

std::wstring FromUtf8(std::string_view bytes) {
    std::wstring text;
    text.reserve(bytes.size());
    for (std::size_t position = 0; position < bytes.size();) {
        text += static_cast<wchar_t>(NextUtf8(bytes, position));
    }
    return text;
}

std::string ToWindows1252(std::wstring_view text) {
    std::string bytes;
    bytes.reserve(text.size());
    for (const wchar_t c : text) {
        if ((c >= 0 && c < 0x80) || (c >= 0xA0 && c <= 0xFF)) {
            bytes += static_cast<char>(c);
            continue;
        }
        const auto* found = std::find(windows1252.begin(), windows1252.end(), c);
        bytes += found == windows1252.end() ? '?' : static_cast<char>(0x80 + (found - windows1252.begin()));
    }
    return bytes;
}

std::wstring FromWindows1252(std::string_view bytes) {
    std::wstring text;
    text.reserve(bytes.size());
    for (const char byte : bytes) {
        const auto value = static_cast<unsigned char>(byte);
        text += value >= 0x80 && value < 0xA0 ? windows1252[value - 0x80] : static_cast<wchar_t>(value);
    }
    return text;
}

std::u16string ToUtf16(std::wstring_view text) {
    std::u16string units;
    units.reserve(text.size());
    for (const wchar_t wide : text) {
        const auto c = static_cast<char32_t>(wide);
        if (!IsCharacter(c)) {
            units += u'?';
        } else if (c < 0x10000) {
            units += static_cast<char16_t>(c);
        } else {
            units += static_cast<char16_t>(0xD7C0 + (c >> 10));
            units += static_cast<char16_t>(0xDC00 | (c & 0x3FF));
        }
    }
    return units;
}

std::wstring FromUtf16(std::u16string_view units) {
    std::wstring text;
    text.reserve(units.size());
    for (std::size_t i = 0; i < units.size(); ++i) {
        const char32_t c = units[i];
        if (!IsSurrogate(c)) {
            text += static_cast<wchar_t>(c);
        } else if (c < 0xDC00 && i + 1 < units.size() && units[i + 1] >= 0xDC00 && units[i + 1] <= 0xDFFF) {
            text += static_cast<wchar_t>(0x10000 + ((c & 0x3FF) << 10 | (units[++i] & 0x3FF)));
        } else {
            text += static_cast<wchar_t>(replacement);
        }
    }
    return text;
}

std::string ToUtf16Le(std::wstring_view text) {
    std::string bytes;
    for (const char16_t unit : ToUtf16(text)) {
        bytes += static_cast<char>(unit & 0xFF);
        bytes += static_cast<char>(unit >> 8);
    }
    return bytes;
}

std::wstring FromUtf16Le(std::string_view bytes) {
    std::u16string units;
    units.reserve(bytes.size() / 2);
    for (std::size_t i = 0; i + 1 < bytes.size(); i += 2) {
        units += static_cast<char16_t>(static_cast<unsigned char>(bytes[i]) |
                                       static_cast<unsigned char>(bytes[i + 1]) << 8);
    }
    return FromUtf16(units);
}

int _wcsicmp(LPCWSTR a, LPCWSTR b) {
    for (;; ++a, ++b) {
        const wchar_t left = Lower(*a);
        const wchar_t right = Lower(*b);
        if (left != right) return left < right ? -1 : 1;
        if (left == 0) return 0;
    }
}

std::wstring ToLower(std::wstring_view text) {
    std::wstring lower(text);
    std::transform(lower.begin(), lower.end(), lower.begin(), Lower);
    return lower;
}

std::wstring ToUpper(std::wstring_view text) {
    std::wstring upper(text);
    std::transform(upper.begin(), upper.end(), upper.begin(), Upper);
    return upper;
}
