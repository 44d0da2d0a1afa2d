/*
 * Turns numbers, truth values, dates, IP addresses and bytes into text and back. The number
 * readers let a parser report value, error and length, and RequireWholeText makes a value or an
 * exception of that report. Narrower integers are read with 32 bits first and then pass
 * RequireRange. No state is kept between calls.
 */
#include "dtm/runtime/Conversions.h"

#include <algorithm>
#include <stdexcept>

#include "dtm/runtime/StringUtilities.h"
#include "platform/system/Number.h"

namespace {

// The value of a text that is a number from its first to its last character.
template <class T>
T RequireWholeText(std::wstring_view text, const ParsedNumber<T>& number) {
    // The order decides the message: a range error is told only for a text that is a number to its
    // end, so "99999999999999999999999x" has an invalid format instead.
    if (text.empty()) throw std::invalid_argument("Input is empty");
    if (number.error == NumberError::NoNumber || number.length != text.size()) {
        throw std::runtime_error("Input format is not valid");
    }
    if (number.error == NumberError::OutOfRange) throw std::runtime_error("Value is out of range");
    return number.value;
}

template <class T, class Wide>
T RequireRange(Wide value) {
    // The value must survive the cast to T: 256 becomes 0 as a BYTE and is refused, 255 stays 255.
    if (value != static_cast<T>(value)) throw std::runtime_error("Value is out of range");
    return static_cast<T>(value);
}

// Not the number parser, which also takes a sign or a blank in front of a single digit.
int ToDigit(wchar_t c) {
    if (c >= L'0' && c <= L'9') return c - L'0';
    if (c >= L'A' && c <= L'F') return c - L'A' + 10;
    if (c >= L'a' && c <= L'f') return c - L'a' + 10;
    throw std::runtime_error("Input format is not valid");
}

}  // namespace

std::wstring CConversions::to_string(bool value) {
    return value ? L"1" : L"0";
}

std::wstring CConversions::to_string(VARIANT_BOOL value) {
    // VARIANT_TRUE is -1, so every other value, 1 included, is written as "VARIANT_FALSE".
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
    // A double needs up to 17 significant digits to be read back unchanged, so 18 lose nothing; %g
    // drops trailing zeros, and 12.0 gives "12".
    return FormatText(L"%.18g", value);
}

std::wstring CConversions::to_string(char value) {
    // Whether a plain char is signed depends on the platform; the cast settles it, so 0xFF gives
    // "-1" everywhere.
    return to_string(int{static_cast<signed char>(value)});
}

std::wstring CConversions::to_string(unsigned char value) {
    return to_string(int{value});
}

std::wstring CConversions::to_fixed_string(double value, int decimals) {
    // The format is put together first: 2 decimals make "%.2f", and 2.5 becomes "2.50".
    return FormatText((L"%." + to_string(decimals) + L"f").c_str(), value);
}

std::wstring CConversions::to_date_time_string(const SYSTEMTIME& time, bool withTime) {
    const std::wstring date = FormatText(L"%04d-%02d-%02d", time.wYear, time.wMonth, time.wDay);
    if (!withTime) return date;
    return date +
           FormatText(L"T%02d:%02d:%02d.%03d", time.wHour, time.wMinute, time.wSecond, time.wMilliseconds);
}

bool CConversions::to_bool(std::wstring_view text) {
    if (text.empty() || text == L"0" || text == L"false") return false;
    if (text == L"1" || text == L"true") return true;
    throw std::runtime_error("Input format is not valid");
}

bool CConversions::ParseFlag(std::wstring_view text) {
    if (text.empty() || text == L"0" || text == L"FALSE") return false;
    if (text == L"1" || text == L"TRUE") return true;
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

SHORT CConversions::to_short(std::wstring_view text, int base) {
    return RequireRange<SHORT>(to_long(text, base));
}

signed char CConversions::to_char(std::wstring_view text, int base) {
    return RequireRange<signed char>(to_long(text, base));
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
    // A sign alone counts as 0 and never reaches the parser.
    if (number == L"+" || number == L"-") return 0;
    const auto parsed = ParseInt64(number);
    // Has to come before RequireWholeText, which would tell of a value out of range; here
    // 9223372036854775808 is an invalid format.
    if (parsed.error == NumberError::OutOfRange) throw std::runtime_error("Input format is not valid");
    return RequireWholeText(number, parsed);
}

ULONGLONG CConversions::to_uint64(std::wstring_view text) {
    if (text.find(L'-') != text.npos) throw std::runtime_error("Input format is not valid");
    // With no minus in the text the signed result cannot be negative, so the cast keeps the value.
    return static_cast<ULONGLONG>(to_int64(text));
}

std::wstring CConversions::to_ip_address_string(ULONG address) {
    return FormatText(L"%u.%u.%u.%u", address >> 24, address >> 16 & 0xFF, address >> 8 & 0xFF,
                      address & 0xFF);
}

ULONG CConversions::to_ip_address(std::wstring_view text) {
    if (text.empty()) return 0;
    ULONG address = 0;
    for (int i = 0; i < 4; ++i) {
        if (i > 0 && !text.empty()) text.remove_prefix(1);  // the point
        const auto number = ParseLong(text);
        // At least one character is handed on, so that a part without a number has an invalid
        // format. At the end of the text nothing is left to hand on, and "1.2.3" fails with "Input
        // is empty".
        const LONG part = RequireWholeText(text.substr(0, std::max<std::size_t>(number.length, 1)), number);
        // Each part pushes the earlier ones up by a byte: after "192.168" the address is 0xC0A8. A
        // part such as 300 does not fit a BYTE and throws.
        address = address << 8 | RequireRange<BYTE>(part);
        text.remove_prefix(number.length);
    }
    if (!text.empty()) throw std::invalid_argument("Invalid IP address");
    return address;
}

std::wstring CConversions::to_hex_string(const BYTE* bytes, ULONG n) {
    // Pointer and length must agree: null goes with 0 bytes only, and a pointer with 0 bytes
    // throws too.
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
    // Checked once the blanks are gone, because the loop below takes two digits at a time and
    // would read past the end of an odd text.
    if (digits.size() % 2 != 0)
        throw std::invalid_argument("Invalid argument at CConversions::to_byte_array");

    std::vector<BYTE> bytes;
    bytes.reserve(digits.size() / 2);
    for (std::size_t i = 0; i < digits.size(); i += 2) {
        bytes.push_back(static_cast<BYTE>(ToDigit(digits[i]) << 4 | ToDigit(digits[i + 1])));
    }
    return bytes;
}
