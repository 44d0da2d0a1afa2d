#pragma once

#include <concepts>
#include <string>
#include <type_traits>
#include <vector>

#include "platform/system/Types.h"

// printf that knows the types of its arguments, so that no format can do harm: "%d" of a text or "%s" of a
// number gives what the argument is, and a directive without an argument stays as written. Sizes ("l", "I64")
// are accepted and not needed: a number has the size of its type. Decimal point and digits are those of the
// C locale. "%s" takes const wchar_t*, std::wstring, or narrow text in UTF-8.
//
//     FormatText(L"Parameter %u: %s (0x%08X)", id, name, result)

class FormatArgument {
public:
    template <std::integral T>
    FormatArgument(T value)
        : kind_(Kind::Integer), integer_(static_cast<LONGLONG>(value)), is64Bit_(sizeof(T) > 4) {}
    template <std::floating_point T>
    FormatArgument(T value) : kind_(Kind::Real), real_(static_cast<double>(value)) {}
    template <class T>
    requires std::is_enum_v<T> FormatArgument(T value)
        : FormatArgument(static_cast<std::underlying_type_t<T>>(value)) {}
    FormatArgument(const wchar_t* text) : text_(text ? text : L"(null)") {}
    FormatArgument(const std::wstring& text) : text_(text) {}
    FormatArgument(const char* utf8);
    FormatArgument(const std::string& utf8) : FormatArgument(utf8.c_str()) {}
    FormatArgument(const void* address)
        : kind_(Kind::Integer), integer_(reinterpret_cast<std::intptr_t>(address)), is64Bit_(true) {}

    bool IsText() const { return kind_ == Kind::Text; }
    std::wstring Text() const;
    double Real() const { return kind_ == Kind::Real ? real_ : static_cast<double>(integer_); }
    LONGLONG Integer() const;
    ULONGLONG Unsigned() const;

private:
    enum class Kind { Text, Integer, Real };

    Kind kind_ = Kind::Text;
    LONGLONG integer_ = 0;
    double real_ = 0;
    bool is64Bit_ = false;
    std::wstring text_;
};

std::wstring FormatArguments(const std::wstring& format, const std::vector<FormatArgument>& arguments);

template <class... Arguments>
std::wstring FormatText(const std::wstring& format, const Arguments&... arguments) {
    return FormatArguments(format, {FormatArgument(arguments)...});
}

// The letter of the format's first directive, which decides what a value is formatted as; 0 when it has none.
wchar_t GetFirstConversion(const std::wstring& format);
