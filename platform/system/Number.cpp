#include "platform/system/Number.h"

#include <charconv>
#include <limits>
#include <stdlib.h>
#include <string>

#include "platform/system/CLocale.h"

namespace {

bool IsBlank(wchar_t c) {
    return c == L' ' || (c >= L'\t' && c <= L'\r');
}

// The digit's value; 36 for anything else.
int DigitOf(wchar_t c) {
    if (c >= L'0' && c <= L'9') return c - L'0';
    if (c >= L'a' && c <= L'z') return c - L'a' + 10;
    if (c >= L'A' && c <= L'Z') return c - L'A' + 10;
    return 36;
}

// Walks through a text; behind its end there are only zeros.
class Reader {
public:
    explicit Reader(std::wstring_view text) : text_(text) {
        while (IsBlank(Peek())) ++position_;
    }

    std::size_t Position() const { return position_; }
    wchar_t Peek(std::size_t ahead = 0) const {
        return position_ + ahead < text_.size() ? text_[position_ + ahead] : L'\0';
    }
    void Skip(std::size_t count = 1) { position_ += count; }

    // True for "-".
    bool TakeSign() {
        const bool negative = Peek() == L'-';
        if (negative || Peek() == L'+') Skip();
        return negative;
    }

    // Appends the decimal digits that follow; false when there are none.
    bool TakeDigits(std::string& digits) {
        const std::size_t before = position_;
        for (; DigitOf(Peek()) < 10; Skip()) digits += static_cast<char>(Peek());
        return position_ > before;
    }

private:
    std::wstring_view text_;
    std::size_t position_ = 0;
};

template <class T>
ParsedNumber<T> ParseInteger(std::wstring_view text, int base) {
    constexpr ULONGLONG maximum = std::numeric_limits<T>::max();
    Reader reader(text);
    const bool negative = reader.TakeSign();
    const bool hexadecimal = reader.Peek() == L'0' && (reader.Peek(1) == L'x' || reader.Peek(1) == L'X') &&
                             DigitOf(reader.Peek(2)) < 16;
    if (base == 0) base = hexadecimal ? 16 : reader.Peek() == L'0' ? 8 : 10;
    if (base == 16 && hexadecimal) reader.Skip(2);
    if (DigitOf(reader.Peek()) >= base) return {0, 0, NumberError::NoNumber};

    const ULONGLONG limit = std::is_signed_v<T> && negative ? maximum + 1 : maximum;
    ULONGLONG value = 0;
    bool fits = true;
    for (int digit; (digit = DigitOf(reader.Peek())) < base; reader.Skip()) {
        fits = fits && value <= (limit - digit) / base;
        if (fits) value = value * base + digit;
    }
    if (!fits) value = limit;
    // An unsigned number beyond its range is the highest one, whatever its sign.
    const bool negate = negative && (fits || std::is_signed_v<T>);
    return {static_cast<T>(negate ? 0 - value : value), reader.Position(),
            fits ? NumberError::None : NumberError::OutOfRange};
}

}  // namespace

ParsedNumber<LONG> ParseLong(std::wstring_view text, int base) {
    return ParseInteger<LONG>(text, base);
}

ParsedNumber<ULONG> ParseUnsignedLong(std::wstring_view text, int base) {
    return ParseInteger<ULONG>(text, base);
}

ParsedNumber<LONGLONG> ParseInt64(std::wstring_view text, int base) {
    return ParseInteger<LONGLONG>(text, base);
}

ParsedNumber<ULONGLONG> ParseUnsignedInt64(std::wstring_view text, int base) {
    return ParseInteger<ULONGLONG>(text, base);
}

ParsedNumber<double> ParseDouble(std::wstring_view text) {
    Reader reader(text);
    std::string number = reader.TakeSign() ? "-" : "";
    const bool whole = reader.TakeDigits(number);
    if (reader.Peek() == L'.' && (whole || DigitOf(reader.Peek(1)) < 10)) {
        reader.Skip();
        number += '.';
        reader.TakeDigits(number);
    } else if (!whole) {
        return {0, 0, NumberError::NoNumber};
    }
    if (reader.Peek() == L'e' || reader.Peek() == L'E') {
        Reader exponent = reader;
        exponent.Skip();
        std::string digits = exponent.TakeSign() ? "e-" : "e+";
        if (exponent.TakeDigits(digits)) {
            number += digits;
            reader = exponent;
        }
    }

    double value = 0;
    const auto result = std::from_chars(number.data(), number.data() + number.size(), value);
    if (result.ec != std::errc::result_out_of_range) return {value, reader.Position(), NumberError::None};
    return {strtod_l(number.c_str(), nullptr, CLocale()), reader.Position(), NumberError::OutOfRange};
}
