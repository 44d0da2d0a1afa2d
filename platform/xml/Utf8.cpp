/*
 * Converts between wide text and the UTF-8 of a tree, with counting functions that tell how much
 * memory the writing ones need. Each pair must agree on every character, or the memory would not
 * fit: Utf8Length and WriteUtf8 share CodeOf, while CharacterCount and ToBstr both rely on
 * well-formed input. The writers copy ASCII in whole steps and handle other text character by
 * character, for about one step before they test again.
 */
#include "platform/xml/Utf8.h"

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <new>

namespace xml {

namespace {

// Most text is plain ASCII and goes through in steps of 16 characters. The copies in between let the compiler
// use vector instructions: it then knows that source and target are not the same memory.
constexpr std::size_t step = 16;

// Copies 64 bytes, so 16 characters must be left and wchar_t must have four bytes. A bit above the
// lowest seven in one character shows up in the union of them all.
bool IsAscii(const wchar_t* text) {
    std::uint32_t characters[step];
    std::memcpy(characters, text, sizeof characters);
    std::uint32_t all = 0;
    for (const std::uint32_t character : characters) all |= character;
    return all < 0x80;
}

bool IsAscii(const char* text) {
    std::uint64_t halves[2];
    std::memcpy(halves, text, sizeof halves);
    return ((halves[0] | halves[1]) & 0x8080808080808080) == 0;
}

template <class From, class To>
void CopyStep(const From* from, To* to) {
    From characters[step];
    To converted[step];
    std::memcpy(characters, from, sizeof characters);
    for (std::size_t i = 0; i < step; ++i) converted[i] = static_cast<To>(characters[i]);
    std::memcpy(to, converted, sizeof converted);
}

// Surrogates and values past 0x10FFFF become '?', which takes one byte in the count and in the
// output. A negative wchar_t turns into a large number and ends here too.
std::uint32_t CodeOf(wchar_t character) {
    const auto code = static_cast<std::uint32_t>(character);
    return code > 0x10FFFF || (code >= 0xD800 && code < 0xE000) ? '?' : code;
}

// Decodes one character of well-formed UTF-8 that is not ASCII.
wchar_t Decode(const char*& next) {
    const auto lead = static_cast<unsigned char>(*next++);
    // The lead byte tells how many bytes follow and holds the highest bits. The bytes E2 82 AC
    // give 2, then 0x82, then 0x20AC.
    std::uint32_t code = lead >= 0xF0 ? lead & 0x07 : lead >= 0xE0 ? lead & 0x0F : lead & 0x1F;
    for (int more = lead >= 0xF0 ? 3 : lead >= 0xE0 ? 2 : 1; more > 0; --more)
        code = code << 6 | (*next++ & 0x3F);
    return static_cast<wchar_t>(code);
}

}  // namespace

std::size_t Utf8Length(std::wstring_view text) {
    std::size_t length = text.size();
    const wchar_t* next = text.data();
    const wchar_t* end = next + text.size();
    while (next != end) {
        if (static_cast<std::size_t>(end - next) >= step && IsAscii(next)) {
            next += step;
            continue;
        }
        for (const wchar_t* stop = next + std::min<std::size_t>(end - next, step); next != stop; ++next) {
            const std::uint32_t code = CodeOf(*next);
            // One byte per character is counted already, so 0x20AC adds two and takes three.
            length += (code >= 0x80) + (code >= 0x800) + (code >= 0x10000);
        }
    }
    return length;
}

char* WriteUtf8(std::wstring_view text, char* out) {
    const wchar_t* next = text.data();
    const wchar_t* end = next + text.size();
    while (next != end) {
        for (; static_cast<std::size_t>(end - next) >= step && IsAscii(next); next += step, out += step) {
            CopyStep(next, out);
        }
        for (const wchar_t* stop = next + std::min<std::size_t>(end - next, step); next != stop; ++next) {
            const std::uint32_t code = CodeOf(*next);
            if (code < 0x80) {
                *out++ = static_cast<char>(code);
                continue;
            }
            // 0xE9 becomes C3 here and A9 in the last line, which the longer forms share.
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
    std::size_t count = 0;
    while (!utf8.empty()) {
        const std::string_view some = utf8.substr(0, step);
        count += some.size();
        if (some.size() < step || !IsAscii(some.data())) {
            // A step may cut a character in two, since just the bytes that continue one are
            // subtracted: "a" followed by C3 A9 counts 3 - 1 = 2.
            count -= std::count_if(some.begin(), some.end(), IsContinuation);
        }
        utf8.remove_prefix(some.size());
    }
    return count;
}

BSTR ToBstr(std::string_view utf8) {
    // A null BSTR stands for the empty string.
    if (utf8.empty()) return nullptr;
    BSTR text = SysAllocStringLen(nullptr, static_cast<UINT>(CharacterCount(utf8)));
    if (!text) throw std::bad_alloc();
    wchar_t* out = text;
    const char* next = utf8.data();
    const char* end = next + utf8.size();
    while (next != end) {
        for (; static_cast<std::size_t>(end - next) >= step && IsAscii(next); next += step, out += step) {
            CopyStep(reinterpret_cast<const unsigned char*>(next), out);
        }
        // The last character of this stretch may reach past stop, hence < instead of !=.
        // Well-formed input keeps it within end.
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
