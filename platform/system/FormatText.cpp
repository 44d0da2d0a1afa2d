#include "platform/system/FormatText.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <limits>

#include "platform/system/CLocale.h"
#include "platform/system/Text.h"

namespace {

// Widths and precisions beyond this are cut: no number needs them, and a format may come from a file.
constexpr int widest = 400;

// One "%..." of a format.
struct Directive {
    std::wstring flags;
    int width = 0;
    int precision = -1;
    wchar_t conversion = 0;
};

// The thread's locale is the C locale for as long as this lives.
class InCLocale {
public:
    InCLocale() : before_(uselocale(CLocale())) {}
    ~InCLocale() { uselocale(before_); }
    InCLocale(const InCLocale&) = delete;
    InCLocale& operator=(const InCLocale&) = delete;

private:
    const locale_t before_;
};

template <class T>
std::wstring FormatNumber(const Directive& directive, const char* size, T value) {
    const std::string format =
        "%" + ToUtf8(directive.flags) + "*.*" + size + static_cast<char>(directive.conversion);
    const InCLocale inCLocale;
    const int length = std::snprintf(nullptr, 0, format.c_str(), directive.width, directive.precision, value);
    std::string text(static_cast<std::size_t>(length) + 1, '\0');
    std::snprintf(text.data(), text.size(), format.c_str(), directive.width, directive.precision, value);
    text.pop_back();
    return FromUtf8(text);
}

std::wstring FormatString(const Directive& directive, std::wstring text) {
    if (directive.precision >= 0) text = text.substr(0, static_cast<std::size_t>(directive.precision));
    const auto width = static_cast<std::size_t>(directive.width);
    if (text.size() < width) {
        const bool left = directive.flags.find(L'-') != std::wstring::npos;
        text.insert(left ? text.size() : 0, width - text.size(), L' ');
    }
    return text;
}

std::wstring Format(const Directive& directive, const FormatArgument& argument) {
    if (argument.IsText()) return FormatString(directive, argument.Text());
    switch (directive.conversion) {
        case L'd':
        case L'i': return FormatNumber(directive, "ll", argument.Integer());
        case L'u':
        case L'o':
        case L'x':
        case L'X': return FormatNumber(directive, "ll", argument.Unsigned());
        case L'c':
        case L'C': return FormatString(directive, std::wstring(1, static_cast<wchar_t>(argument.Integer())));
        case L'p': return FormatString(directive, FormatText(L"%016X", argument.Unsigned()));
        case L's':
        case L'S': return FormatString(directive, argument.Text());
        default: return FormatNumber(directive, "", argument.Real());
    }
}

// Reads what follows a "%" and moves behind it. False when it is no directive.
bool ReadDirective(const std::wstring& format, std::size_t& position, Directive& directive) {
    const auto readNumber = [&] {
        int number = 0;
        for (; position < format.size() && format[position] >= L'0' && format[position] <= L'9'; ++position) {
            number = std::min(number * 10 + static_cast<int>(format[position] - L'0'), widest);
        }
        return number;
    };
    while (position < format.size() &&
           std::wstring_view(L"-+ #0").find(format[position]) != std::wstring::npos) {
        directive.flags += format[position++];
    }
    directive.width = readNumber();
    if (position < format.size() && format[position] == L'.') {
        ++position;
        directive.precision = readNumber();
    }
    for (const std::wstring_view size : {L"I64", L"I32", L"ll", L"hh", L"l", L"h", L"w", L"z", L"L"}) {
        if (format.compare(position, size.size(), size) == 0) {
            position += size.size();
            break;
        }
    }
    if (position == format.size()) return false;
    directive.conversion = format[position++];
    return std::wstring_view(L"diuoxXcCsSpeEfFgGaA").find(directive.conversion) != std::wstring::npos;
}

}  // namespace

FormatArgument::FormatArgument(const char* utf8) : text_(utf8 ? FromUtf8(utf8) : L"(null)") {}

std::wstring FormatArgument::Text() const {
    if (kind_ == Kind::Integer) return std::to_wstring(integer_);
    return kind_ == Kind::Real ? FormatText(L"%g", real_) : text_;
}

LONGLONG FormatArgument::Integer() const {
    if (kind_ != Kind::Real) return integer_;
    // What no 64-bit number can hold becomes the lowest one.
    return std::abs(real_) < 9.2e18 ? static_cast<LONGLONG>(real_) : std::numeric_limits<LONGLONG>::min();
}

ULONGLONG FormatArgument::Unsigned() const {
    const auto bits = static_cast<ULONGLONG>(Integer());
    return kind_ == Kind::Integer && !is64Bit_ ? static_cast<ULONG>(bits) : bits;
}

std::wstring FormatArguments(const std::wstring& format, const std::vector<FormatArgument>& arguments) {
    std::wstring text;
    std::size_t used = 0;
    for (std::size_t position = 0; position < format.size();) {
        const std::size_t start = position;
        if (format[position++] != L'%') {
            text += format[start];
            continue;
        }
        if (position < format.size() && format[position] == L'%') {
            text += format[position++];
            continue;
        }
        Directive directive;
        if (ReadDirective(format, position, directive) && used < arguments.size()) {
            text += Format(directive, arguments[used++]);
        } else {
            text += format.substr(start, position - start);
        }
    }
    return text;
}

wchar_t GetFirstConversion(const std::wstring& format) {
    std::size_t position = format.find(L'%');
    while (position != std::wstring::npos && format.compare(position, 2, L"%%") == 0) {
        position = format.find(L'%', position + 2);
    }
    Directive directive;
    if (position == std::wstring::npos || !ReadDirective(format, ++position, directive)) return 0;
    return directive.conversion;
}
