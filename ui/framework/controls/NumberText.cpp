#include "ui/framework/controls/NumberText.h"

#include <algorithm>

namespace {

bool Skip(std::wstring_view& text, std::wstring_view characters) {
    if (text.empty() || characters.find(text.front()) == characters.npos) return false;
    text.remove_prefix(1);
    return true;
}

std::size_t SkipDigits(std::wstring_view& text, std::size_t most = std::wstring_view::npos) {
    const std::size_t count = std::min({text.find_first_not_of(L"0123456789"), text.size(), most});
    text.remove_prefix(count);
    return count;
}

}  // namespace

NumberText ReadNumberText(std::wstring_view text) {
    constexpr std::size_t mostExponentDigits = 3;
    NumberText number;
    number.isNegative = Skip(text, L"-");
    number.wholeDigits = SkipDigits(text);
    number.hasPoint = Skip(text, L".");
    if (number.hasPoint) number.fractionDigits = SkipDigits(text);

    std::wstring_view exponent = text;
    if (Skip(exponent, L"eE")) {
        Skip(exponent, L"-");
        number.hasExponent = SkipDigits(exponent, mostExponentDigits) > 0;
        if (number.hasExponent) text = exponent;
    }
    number.rest = text.size();
    return number;
}
