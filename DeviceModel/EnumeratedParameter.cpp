#include "DeviceModel/EnumeratedParameter.h"

#include "DeviceModel/NumericValueWrapper.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/StringUtilities.h"

CEnumeratedParameter::CEnumeratedParameter(LONG valueType, LONG numericType, const std::wstring& name,
                                           IVirtualMemory& memory, LONG id)
    : CPrimitiveParameter(valueType, std::make_unique<CNumericValueWrapper>(numericType, id, memory), name,
                          memory, id),
      possibleValues_(memory) {
    ReverseOnTheWire();
}

ULONG CEnumeratedParameter::Cut(ULONG value) {
    switch (GetSize()) {
        case 1: return static_cast<BYTE>(value);
        case 2: return static_cast<USHORT>(value);
        default: return value;
    }
}

void CEnumeratedParameter::SetValue(ULONG value) {
    if (GetSize() == 2) {
        GetValueWrapper()->SetUInt16(static_cast<USHORT>(value));
    } else {
        GetValueWrapper()->SetUInt32(Cut(value));
    }
}

bool CEnumeratedParameter::SetFromEngineeringValue(const std::wstring& text, std::wstring& error) {
    if (text.empty()) {
        error = TranslateText(L"ENUMPARAMETER_EMPTY_STRING");
        return false;
    }
    std::optional<ULONG> number;
    try {
        number = CConversions::to_unsigned_long(text);  // which takes blanks and a sign, too
    } catch (...) {
        // No number of 32 bits.
    }
    if (number && HasOnlyDigits(text) && *number == Cut(*number)) {
        if (!AcceptsNumber(*number, error)) return false;
        if (LogFailures({}, [&] { SetValue(*number); })) return true;  // else an updater refuses it
    }
    error = TranslateText(L"ENUMPARAMETER_INVALID_VALUE");
    return false;
}

void CEnumeratedParameter::SetPossibleValues(std::vector<CPossibleEnumValue> values) {
    for (CPossibleEnumValue& entry : values) entry.value = Cut(entry.value);
    if (possibleValues_.Replace(std::move(values))) NotifyAttributeChanged();
}

bool CEnumeratedParameter::TryGetPossibleValueAt(ULONG position, ULONG& value) {
    const std::optional<CPossibleEnumValue> entry = possibleValues_.GetAt(position);
    if (entry) value = entry->value;
    return entry.has_value();
}

std::wstring CEnumeratedParameter::GetValueDescription(ULONG value) {
    const std::optional<CPossibleEnumValue> entry = possibleValues_.Find(value);
    return entry ? entry->description : CPossibleValues::unknown;
}

std::wstring CEnumeratedParameter::GetValueHelp(ULONG value) {
    const std::optional<CPossibleEnumValue> entry = possibleValues_.Find(value);
    return entry ? entry->help : CPossibleValues::unknown;
}
