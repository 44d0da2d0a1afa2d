#pragma once

#include <string>
#include <string_view>

#include "platform/com/Bstr.h"

// The texts that enter and leave a tree. Unlike the general conversions of platform/system/Text.h these write
// into memory that is already there, since every name and value of every document passes here.

namespace xml {

inline constexpr std::size_t largestCharacter = 4;  // in bytes

// The bytes that `text` needs. What is no character counts as "?".
std::size_t Utf8Length(std::wstring_view text);
// Writes them and returns the end.
char* WriteUtf8(std::wstring_view text, char* out);

inline bool IsContinuation(char byte) {
    return (byte & 0xC0) == 0x80;
}
// Of well-formed UTF-8.
std::size_t CharacterCount(std::string_view utf8);
BSTR ToBstr(std::string_view utf8);

// The UTF-8 of an argument, for the length of a call.
class Utf8Text {
public:
    explicit Utf8Text(std::wstring_view text) {
        char* begin = near_;
        if (text.size() * largestCharacter > sizeof near_) {
            far_.resize(Utf8Length(text));
            begin = far_.data();
        }
        view_ = {begin, static_cast<std::size_t>(WriteUtf8(text, begin) - begin)};
    }
    Utf8Text(const Utf8Text&) = delete;
    Utf8Text& operator=(const Utf8Text&) = delete;

    operator std::string_view() const { return view_; }

private:
    char near_[160];
    std::string far_;
    std::string_view view_;
};

}  // namespace xml
