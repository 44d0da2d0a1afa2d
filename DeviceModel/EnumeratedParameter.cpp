#include "DeviceModel/EnumeratedParameter.h"

#include <algorithm>

#include "DeviceModel/NumericValueWrapper.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/LanguageSupport.h"

namespace {

// No blanks and no sign, which the conversion would take.
bool HasOnlyDigits(const std::wstring& text) {
    return std::ranges::all_of(text, [](wchar_t c) { return c >= L'0' && c <= L'9'; });
}

}  // namespace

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
    try {
        const ULONG number = HasOnlyDigits(text) ? CConversions::to_unsigned_long(text) : 0;
        if (HasOnlyDigits(text) && number == Cut(number)) {
            if (!AcceptsNumber(number, error)) return false;
            SetValue(number);
            return true;
        }
    } catch (...) {
        // A number beyond 32 bits, or a failure of whoever was told of the change.
    }
    error = TranslateText(L"ENUMPARAMETER_INVALID_VALUE");
    return false;
}

std::wstring CEnumeratedParameter::GetValueDescription(ULONG value) {
    const std::optional<CPossibleEnumValue> entry = possibleValues_.Find(value);
    return entry ? entry->description : CPossibleValues::unknown;
}

std::wstring CEnumeratedParameter::GetValueHelp(ULONG value) {
    const std::optional<CPossibleEnumValue> entry = possibleValues_.Find(value);
    return entry ? entry->help : CPossibleValues::unknown;
}
