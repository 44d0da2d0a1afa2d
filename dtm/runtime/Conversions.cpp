#include "dtm/runtime/Conversions.h"

#include <stdexcept>

#include "dtm/runtime/StringUtilities.h"
#include "platform/system/Number.h"

namespace {

// The value of a text that is a number from its first to its last character.
template <class T>
T RequireWholeText(std::wstring_view text, const ParsedNumber<T>& number) {
    if (text.empty()) throw std::invalid_argument("Input is empty");
    if (number.error == NumberError::NoNumber || number.length != text.size()) {
        throw std::runtime_error("Input format is not valid");
    }
    if (number.error == NumberError::OutOfRange) throw std::runtime_error("Value is out of range");
    return number.value;
}

template <class T>
T RequireRange(ULONG value) {
    if (value != static_cast<T>(value)) throw std::runtime_error("Value is out of range");
    return static_cast<T>(value);
}

}  // namespace

std::wstring CConversions::to_string(bool value) {
    return value ? L"1" : L"0";
}

std::wstring CConversions::to_string(VARIANT_BOOL value) {
    return IsVariantBoolTrue(value) ? L"VARIANT_TRUE" : L"VARIANT_FALSE";
}

std::wstring CConversions::to_string(int value) {
    return FormatText(L"%d", value);
}

std::wstring CConversions::to_string(unsigned value) {
    return FormatText(L"%u", value);
}

std::wstring CConversions::to_string(LONGLONG value) {
    return FormatText(L"%lld", static_cast<long long>(value));
}

std::wstring CConversions::to_string(ULONGLONG value) {
    return FormatText(L"%llu", value);
}

std::wstring CConversions::to_string(double value) {
    return FormatText(L"%.18g", value);
}

std::wstring CConversions::to_string(char value) {
    return to_string(int{static_cast<signed char>(value)});
}

std::wstring CConversions::to_string(unsigned char value) {
    return to_string(int{value});
}

bool CConversions::to_bool(std::wstring_view text) {
    if (text.empty() || text == L"0" || text == L"false") return false;
    if (text == L"1" || text == L"true") return true;
    throw std::runtime_error("Input format is not valid");
}

LONG CConversions::to_long(std::wstring_view text, int base) {
    return RequireWholeText(text, ParseLong(text, base));
}

ULONG CConversions::to_unsigned_long(std::wstring_view text, int base) {
    // The parser would take "-1" for the greatest number.
    if (text.find(L'-') != text.npos) throw std::runtime_error("Input format is not valid");
    return RequireWholeText(text, ParseUnsignedLong(text, base));
}

USHORT CConversions::to_unsigned_short(std::wstring_view text, int base) {
    return RequireRange<USHORT>(to_unsigned_long(text, base));
}

BYTE CConversions::to_unsigned_char(std::wstring_view text, int base) {
    return RequireRange<BYTE>(to_unsigned_long(text, base));
}

double CConversions::to_double(std::wstring_view text) {
    return RequireWholeText(text, ParseDouble(text));
}

LONGLONG CConversions::to_int64(std::wstring_view text) {
    const std::wstring number = CStringUtilities::Trim(text);
    if (number == L"+" || number == L"-") return 0;
    const auto parsed = ParseInt64(number);
    if (parsed.error == NumberError::OutOfRange) throw std::runtime_error("Input format is not valid");
    return RequireWholeText(number, parsed);
}

ULONGLONG CConversions::to_uint64(std::wstring_view text) {
    if (text.find(L'-') != text.npos) throw std::runtime_error("Input format is not valid");
    return static_cast<ULONGLONG>(to_int64(text));
}

std::wstring CConversions::to_hex_string(const BYTE* bytes, ULONG n) {
    if ((bytes == nullptr) != (n == 0)) throw std::invalid_argument("Input values are inconsistent");
    constexpr wchar_t digits[] = L"0123456789ABCDEF";
    std::wstring text;
    text.reserve(std::size_t{n} * 2);
    for (ULONG i = 0; i < n; ++i) {
        text += digits[bytes[i] >> 4];
        text += digits[bytes[i] & 0xF];
    }
    return text;
}

std::vector<BYTE> CConversions::to_byte_array(std::wstring_view text, bool ignoreBlanks) {
    std::wstring digits(text);
    if (ignoreBlanks) std::erase(digits, L' ');
    if (digits.size() % 2 != 0)
        throw std::invalid_argument("Invalid argument at CConversions::to_byte_array");

    std::vector<BYTE> bytes;
    bytes.reserve(digits.size() / 2);
    for (std::size_t i = 0; i < digits.size(); i += 2) {
        bytes.push_back(static_cast<BYTE>(to_long(std::wstring_view(digits).substr(i, 2), 16)));
    }
    return bytes;
}
