#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace xml {

// The values that a schema allows for an attribute or a text, told by dt:type, dt:values, dt:minLength and
// dt:maxLength. Texts are UTF-8.
class DataType {
public:
    DataType() = default;  // any text
    // The types that are checked are enumeration, boolean (0, 1, true, false), the integers, the numbers,
    // date and bin.hex; every other type takes any text.
    DataType(std::string_view type, std::string_view values);
    void LimitLength(std::size_t shortest, std::size_t longest);  // in characters

    bool Accepts(std::string_view value) const;
    // For messages: "ui1", "one of: input output".
    std::string Description() const;

private:
    enum class Kind { Text, Enumeration, Boolean, Integer, Number, Date, Hex };
    struct Known;
    static const Known known[];

    Kind kind_ = Kind::Text;
    std::string name_ = "string";
    std::vector<std::string> values_;
    std::int64_t smallest_ = 0;
    std::int64_t greatest_ = 0;
    std::size_t shortest_ = 0;
    std::size_t longest_ = SIZE_MAX;
};

}  // namespace xml
