#include "DeviceModel/Profibus/GsdNumber.h"

#include <bit>
#include <sstream>

#include "dtm/runtime/StringUtilities.h"
#include "platform/system/Number.h"

LONG ParseWholeNumber(std::wstring_view text, int base) {
    const auto number = ParseLong(text, base);
    return number.length == text.size() ? number.value : 0;
}

std::wstring FormatNumber(LONG value, int width, int base, bool withPrefix) {
    std::wstring format = base == 16 && withPrefix ? L"0x%" : L"%";
    if (width > 0) format += L"." + std::to_wstring(width);
    const std::wstring text = FormatText(format + (base == 16 ? L"x" : L"d"), value);
    const std::size_t wanted = width > 0 ? width : 0;
    return withPrefix || text.size() <= wanted ? text : text.substr(text.size() - wanted);
}

std::wstring NormalizeConfiguration(std::wstring_view configuration) {
    std::wstring digits;
    const std::wstring text = CStringUtilities::Trim(configuration);
    std::wistringstream parts(text.empty() ? L"0" : text);
    for (std::wstring part; std::getline(parts, part, L',');) {
        part = CStringUtilities::Trim(part);
        if (!CStringUtilities::Contains(part, L"0x")) {
            const LONG value = ParseWholeNumber(part, 10);
            const int bytes = (std::bit_width(static_cast<ULONG>(value) | 1) + 7) / 8;
            part = FormatNumber(value, bytes * 2, 16, true);
        }
        digits += part.substr(2);
    }
    return digits;
}
