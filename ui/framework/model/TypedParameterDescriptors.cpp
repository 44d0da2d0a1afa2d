#include "ui/framework/model/TypedParameterDescriptors.h"

#include <algorithm>
#include <cwchar>
#include <ranges>

#include "dtm/runtime/Conversions.h"
#include "platform/system/Number.h"
#include "ui/framework/GlobalUtilities.h"

namespace {

// Of the value types that descriptors look at.
enum : LONG {
    UInt8 = 10,
    UInt16 = 11,
    UInt24 = 12,
    UInt32 = 13,
    Int8 = 18,
    Int16 = 19,
    Int24 = 20,
    Int32 = 21,
    Float = 50,
    Double = 51,
    PackedAscii = 80,
    Date = 90,
    Time = 91,
    FFTimeValue = 101,
    FFDateAndTime = 102,
    FFDuration = 103,
};

}  // namespace

// --- numbers and texts ---

void CNumericParameterDescriptor::ReadOwnPart(IXMLDOMNode* controlData) {
    max_ = CGlobalUtilities::GetNodeValue(controlData, L"./@max");
    min_ = CGlobalUtilities::GetNodeValue(controlData, L"./@min");
}

int CNumericParameterDescriptor::GetValueSize() const {
    switch (GetValueType()) {
        case UInt8:
        case Int8: return 1;
        case UInt16:
        case Int16: return 2;
        case UInt24:
        case Int24: return 3;
        case UInt32:
        case Int32:
        case Float: return 4;
        case Double: return 8;
        default: return -1;
    }
}

void CStringParameterDescriptor::ReadOwnPart(IXMLDOMNode* controlData) {
    try {
        stringLength_ =
            CConversions::to_long(CGlobalUtilities::GetNodeValue(controlData, L"./@stringLength"));
    } catch (const std::exception&) {
        stringLength_ = -1;
    }
}

bool CStringParameterDescriptor::IsPackedAscii() const {
    return GetValueType() == PackedAscii;
}

// --- choices and bits ---

void CChoicesParameterDescriptor::ReadChoices(IXMLDOMNode* controlData, LPCWSTR entries, LPCWSTR caption,
                                              LPCWSTR tag) {
    choices_.clear();
    const IXMLDOMNodeListPtr nodes = controlData->selectNodes(entries);
    while (const IXMLDOMNodePtr node = nodes->nextNode()) {
        const ULONG value = CConversions::to_unsigned_long(CGlobalUtilities::GetNodeValue(node, tag));
        choices_.push_back({.caption = CGlobalUtilities::GetNodeValue(node, caption),
                            .tooltip = CGlobalUtilities::GetNodeValue(node, L"./@tooltip"),
                            .tag = value});
    }
}

ULONG CChoicesParameterDescriptor::GetCurrentTag() const {
    return CConversions::to_unsigned_long(GetValue());
}

ChoiceEntry CChoicesParameterDescriptor::Find(ULONG tag) const {
    const auto fromTheEnd = std::views::reverse(choices_);
    const auto found = std::ranges::find(fromTheEnd, tag, &ChoiceEntry::tag);
    return found == fromTheEnd.end() ? ChoiceEntry() : *found;
}

void CEnumParameterDescriptor::ReadOwnPart(IXMLDOMNode* controlData) {
    try {
        ReadChoices(controlData, L"./ChoiceCollection/Choice", L"./@caption", L"./@tag");
    } catch (const std::exception&) {
    }
}

int CEnumParameterDescriptor::GetCurrentIndex() const {
    const auto found = std::ranges::find(GetChoices(), GetCurrentTag(), &ChoiceEntry::tag);
    return found == GetChoices().end() ? 0 : static_cast<int>(found - GetChoices().begin());
}

void CBitEnumParameterDescriptor::ReadOwnPart(IXMLDOMNode* controlData) {
    ReadChoices(controlData, L"./BitEnumeratorList/BitEnumerator", L"./@label", L"./@value");
}

// --- dates and times ---

bool CDateOrTimeParameterDescriptor::IsDateOrTime(LONG valueType) {
    return valueType == Date || valueType == Time || valueType == FFTimeValue || valueType == FFDateAndTime ||
           valueType == FFDuration;
}

void CDateOrTimeParameterDescriptor::ReadOwnPart(IXMLDOMNode*) {
    const wchar_t* const text = GetValue().c_str();
    Parts read = parts_;
    bool isComplete = false;
    switch (GetValueType()) {
        case Date:
            isComplete = std::swscanf(text, L"%4d-%2d-%2d", &read.year, &read.month, &read.day) == 3;
            break;
        case Time:
        case FFDuration: isComplete = std::swscanf(text, L"%9d-%9d", &read.part1, &read.part2) == 2; break;
        case FFTimeValue:
            read.timeValue = ParseInt64(GetValue()).value;
            isComplete = true;
            break;
        case FFDateAndTime:
            isComplete = std::swscanf(text, L"%4d-%2d-%2d %2d:%2d:%2d.%3d %1d %1d", &read.year, &read.month,
                                      &read.day, &read.hour, &read.minute, &read.second, &read.part1,
                                      &read.flag1, &read.flag2) == 9;
            break;
    }
    if (isComplete) parts_ = read;
}
