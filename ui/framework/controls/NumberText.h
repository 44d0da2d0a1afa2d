#pragma once

#include <cstddef>
#include <string_view>

// What a text that begins with a number is made of. Each part may be missing, as while it is typed.
struct NumberText {
    bool isNegative = false;  // "-"
    std::size_t wholeDigits = 0;
    bool hasPoint = false;
    std::size_t fractionDigits = 0;
    bool hasExponent = false;  // "e" or "E", "-" or not, and one to three digits
    std::size_t rest = 0;      // characters behind the number

    bool IsWholeNumber() const { return wholeDigits > 0 && !hasPoint && !hasExponent && rest == 0; }
};

NumberText ReadNumberText(std::wstring_view text);
