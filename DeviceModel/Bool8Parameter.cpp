/*
 * Keeps a truth value in a one-byte numeric wrapper and turns each input, be it raw, text or bool,
 * into 0xFF or 0x00 when it writes.
 */
#include "DeviceModel/Bool8Parameter.h"

#include "DeviceModel/NumericValueWrapper.h"
#include "DeviceModel/ValueTypes.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/StringUtilities.h"

namespace {

constexpr BYTE ToByte(bool value) {
    return value ? 0xFF : 0x00;
}

}  // namespace

CBool8Parameter::CBool8Parameter(const std::wstring& name, IVirtualMemory& memory, LONG id)
    : CPrimitiveParameter(ValueType::Boolean,
                          std::make_unique<CNumericValueWrapper>(ValueType::UInt8, id, memory), name, memory,
                          id) {}

void CBool8Parameter::SetRawData(const BYTE* bytes) {
    // A raw byte of 0x01 differs from a stored 0xFF, is seen as true and written as 0xFF again;
    // the refresh below follows even when nothing was written.
    if (!GetValueWrapper()->IsEqualToBytes(bytes)) {
        const BYTE value = ToByte(*bytes != 0);
        GetValueWrapper()->SetRawData(&value);
    }
    OnValueRefreshed();
}

std::wstring CBool8Parameter::GetEngineeringValue() {
    return GetValueWrapper()->GetUInt8() != 0 ? L"true" : L"false";
}

bool CBool8Parameter::SetFromEngineeringValue(const std::wstring& text, std::wstring& error) {
    // Lower case makes TRUE as good as true; a text that fits neither value sets the error and
    // leaves the parameter alone.
    const std::wstring value = CStringUtilities::ToLower(text);
    const bool isTrue = value == L"true" || value == L"1";
    if (!isTrue && value != L"false" && value != L"0") {
        error = TranslateText(L"EDMERROR_INVALID_NUMBER_FORMAT");
        return false;
    }
    SetValue(isTrue);
    return true;
}

void CBool8Parameter::SetValue(bool value) {
    GetValueWrapper()->SetUInt8(ToByte(value));
}
