/*
 * Decides whether a text is a value of the type that a schema names. The constructor looks the
 * name up in a table, takes over its kind and integer range, and splits the list of enumeration
 * values. LimitLength may add bounds later; Accepts tests the length first and then the rules of
 * the kind. Description words the same fields for messages.
 */
#include "platform/xml/DataType.h"

#include <algorithm>
#include <charconv>
#include <chrono>
#include <limits>

namespace xml {

// A row without bounds keeps the whole 64-bit range, so for it parsing is the limit.
struct DataType::Known {
    std::string_view name;
    Kind kind;
    std::int64_t smallest = std::numeric_limits<std::int64_t>::min();
    std::int64_t greatest = std::numeric_limits<std::int64_t>::max();
};

// A name without a row leaves kind_ at Text, as "uri" does.
const DataType::Known DataType::known[] = {
    {"enumeration", Kind::Enumeration},
    {"boolean", Kind::Boolean},
    {"int", Kind::Integer},
    {"i1", Kind::Integer, -128, 127},
    {"i2", Kind::Integer, -32768, 32767},
    {"i4", Kind::Integer, -2147483648LL, 2147483647},
    {"i8", Kind::Integer},
    {"ui1", Kind::Integer, 0, 255},
    {"ui2", Kind::Integer, 0, 65535},
    {"ui4", Kind::Integer, 0, 4294967295},
    {"number", Kind::Number},
    {"float", Kind::Number},
    {"r4", Kind::Number},
    {"r8", Kind::Number},
    {"fixed.14.4", Kind::Number},
    {"date", Kind::Date},
    {"bin.hex", Kind::Hex},
};

namespace {

constexpr std::string_view blanks = " \t\r\n";

bool IsDigit(char c) {
    return c >= '0' && c <= '9';
}
bool IsHexDigit(char c) {
    return IsDigit(c) || (c >= 'A' && c <= 'F') || (c >= 'a' && c <= 'f');
}

// The whole text as a number of type T.
template <class T>
bool Read(std::string_view text, T& number) {
    // from_chars takes no plus sign, so "+1" is read as "1". In "+-1" the plus stays and makes the
    // parse fail.
    if (text.starts_with('+') && text.size() > 1 && text[1] != '-') text.remove_prefix(1);
    const char* end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, number);
    // "1.0" read as an integer stops at the point and fails here; a number too large for T comes
    // back as an error.
    return error == std::errc() && stop == end;
}

bool IsNumber(std::string_view text) {
    double number = 0;
    return text.find_first_not_of("0123456789.+-eE") == text.npos &&
           Read(text, number);  // no "inf", no "nan"
}

bool IsDate(std::string_view text) {
    int year = 0;
    unsigned month = 0;
    unsigned day = 0;
    // The size is tested first because fixed positions are read next. Counting the dashes refuses
    // a negative year such as "-202-02-01"; ok() refuses days like 2023-02-29.
    return text.size() == 10 && text[4] == '-' && text[7] == '-' &&
           std::count(text.begin(), text.end(), '-') == 2 && Read(text.substr(0, 4), year) &&
           Read(text.substr(5, 2), month) && Read(text.substr(8), day) &&
           std::chrono::year_month_day(std::chrono::year(year), std::chrono::month(month),
                                       std::chrono::day(day))
               .ok();
}

std::size_t CountCharacters(std::string_view utf8) {
    // Continuation bytes have the form 10xxxxxx and are skipped: "ä" has two bytes and counts
    // once.
    return std::count_if(utf8.begin(), utf8.end(), [](char c) { return (c & 0xC0) != 0x80; });
}

}  // namespace

DataType::DataType(std::string_view type, std::string_view values) : name_(type) {
    for (const Known& candidate : known) {
        if (candidate.name != type) continue;
        kind_ = candidate.kind;
        smallest_ = candidate.smallest;
        greatest_ = candidate.greatest;
    }
    while (true) {
        // min turns npos into the remaining size, so trailing blanks leave an empty rest. " input
        // \n output" gives "input" and "output".
        values.remove_prefix(std::min(values.find_first_not_of(blanks), values.size()));
        if (values.empty()) break;
        const std::size_t length = std::min(values.find_first_of(blanks), values.size());
        values_.emplace_back(values.substr(0, length));
        values.remove_prefix(length);
    }
}

void DataType::LimitLength(std::size_t shortest, std::size_t longest) {
    shortest_ = shortest;
    longest_ = longest;
}

bool DataType::Accepts(std::string_view value) const {
    // A text has no more characters than bytes, so without a minimum a text whose bytes fit needs
    // no counting.
    if (shortest_ > 0 || longest_ < value.size()) {
        const std::size_t length = CountCharacters(value);
        if (length < shortest_ || length > longest_) return false;
    }
    std::int64_t number = 0;
    switch (kind_) {
        case Kind::Text: return true;
        case Kind::Enumeration: return std::find(values_.begin(), values_.end(), value) != values_.end();
        case Kind::Boolean: return value == "0" || value == "1" || value == "true" || value == "false";
        case Kind::Integer: return Read(value, number) && number >= smallest_ && number <= greatest_;
        case Kind::Number: return IsNumber(value);
        case Kind::Date: return IsDate(value);
        // Two digits make a byte; the empty text passes too.
        case Kind::Hex: return value.size() % 2 == 0 && std::all_of(value.begin(), value.end(), IsHexDigit);
    }
    return false;
}

std::string DataType::Description() const {
    std::string text = name_;
    if (kind_ == Kind::Enumeration) {
        text = "one of:";
        for (const std::string& value : values_) text += " " + value;
    }
    if (shortest_ > 0) text += ", at least " + std::to_string(shortest_) + " characters";
    if (longest_ < SIZE_MAX) text += ", at most " + std::to_string(longest_) + " characters";
    return text;
}

}  // namespace xml
