#include "platform/xml/Utf8.h"

#include <algorithm>
#include <cstdint>
#include <new>

namespace xml {

namespace {

constexpr std::size_t step = 16;  // characters looked at together while they are plain ASCII

std::uint32_t CodeOf(wchar_t character) {
    const auto code = static_cast<std::uint32_t>(character);
    return code > 0x10FFFF || (code >= 0xD800 && code < 0xE000) ? '?' : code;
}

// Decodes one character of well-formed UTF-8 that is not ASCII.
wchar_t Decode(const char*& next) {
    const auto lead = static_cast<unsigned char>(*next++);
    std::uint32_t code = lead >= 0xF0 ? lead & 0x07 : lead >= 0xE0 ? lead & 0x0F : lead & 0x1F;
    for (int more = lead >= 0xF0 ? 3 : lead >= 0xE0 ? 2 : 1; more > 0; --more)
        code = code << 6 | (*next++ & 0x3F);
    return static_cast<wchar_t>(code);
}

}  // namespace

std::size_t Utf8Length(std::wstring_view text) {
    std::size_t length = text.size();
    for (const wchar_t character : text) {
        const auto code = static_cast<std::uint32_t>(character);
        if (code < 0x80) continue;
        const std::uint32_t valid = CodeOf(character);
        length += (valid >= 0x80) + (valid >= 0x800) + (valid >= 0x10000);
    }
    return length;
}

char* WriteUtf8(std::wstring_view text, char* out) {
    const wchar_t* next = text.data();
    const wchar_t* end = next + text.size();
    while (next != end) {
        while (static_cast<std::size_t>(end - next) >= step) {
            std::uint32_t all = 0;
            for (std::size_t i = 0; i < step; ++i) all |= static_cast<std::uint32_t>(next[i]);
            if (all >= 0x80) break;
            for (std::size_t i = 0; i < step; ++i) out[i] = static_cast<char>(next[i]);
            next += step;
            out += step;
        }
        for (const wchar_t* stop = next + std::min<std::size_t>(end - next, step); next != stop; ++next) {
            const std::uint32_t code = CodeOf(*next);
            if (code < 0x80) {
                *out++ = static_cast<char>(code);
                continue;
            }
            if (code < 0x800) {
                *out++ = static_cast<char>(0xC0 | code >> 6);
            } else {
                if (code < 0x10000) {
                    *out++ = static_cast<char>(0xE0 | code >> 12);
                } else {
                    *out++ = static_cast<char>(0xF0 | code >> 18);
                    *out++ = static_cast<char>(0x80 | (code >> 12 & 0x3F));
                }
                *out++ = static_cast<char>(0x80 | (code >> 6 & 0x3F));
            }
            *out++ = static_cast<char>(0x80 | (code & 0x3F));
        }
    }
    return out;
}

std::size_t CharacterCount(std::string_view utf8) {
    return utf8.size() - std::count_if(utf8.begin(), utf8.end(), IsContinuation);
}

BSTR ToBstr(std::string_view utf8) {
    if (utf8.empty()) return nullptr;
    BSTR text = SysAllocStringLen(nullptr, static_cast<UINT>(CharacterCount(utf8)));
    if (!text) throw std::bad_alloc();
    wchar_t* out = text;
    const char* next = utf8.data();
    const char* end = next + utf8.size();
    while (next != end) {
        while (static_cast<std::size_t>(end - next) >= step) {
            unsigned char all = 0;
            for (std::size_t i = 0; i < step; ++i) all |= static_cast<unsigned char>(next[i]);
            if (all >= 0x80) break;
            for (std::size_t i = 0; i < step; ++i) out[i] = static_cast<unsigned char>(next[i]);
            next += step;
            out += step;
        }
        for (const char* stop = next + std::min<std::size_t>(end - next, step); next < stop;) {
            if (static_cast<unsigned char>(*next) < 0x80)
                *out++ = *next++;
            else
                *out++ = Decode(next);
        }
    }
    return text;
}

}  // namespace xml
