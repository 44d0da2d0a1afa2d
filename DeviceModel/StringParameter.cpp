#include "DeviceModel/StringParameter.h"

#include <algorithm>
#include <stdexcept>

#include "DeviceModel/StringValueWrapper.h"
#include "DeviceModel/ValueTypes.h"
#include "dtm/runtime/LanguageSupport.h"
#include "platform/system/FormatText.h"
#include "platform/system/Text.h"

namespace {

bool IsByte(wchar_t c) {
    return c >= 0 && c <= 255;
}
bool IsBit(wchar_t c) {
    return c == L'0' || c == L'1';
}
bool IsHexDigit(wchar_t c) {
    return (c >= L'0' && c <= L'9') || (c >= L'A' && c <= L'F');
}
bool IsPackedAscii(wchar_t c) {
    return c >= 0x20 && c <= 0x5F;
}

std::wstring ToUpper(std::wstring text) {
    for (wchar_t& c : text) {
        if (c >= L'a' && c <= L'z') c -= L'a' - L'A';
    }
    return text;
}

std::wstring Repeat(const wchar_t* text, ULONG count) {
    std::wstring repeated;
    while (count-- > 0) repeated += text;
    return repeated;
}

ULONG GetPackedSize(ULONG characters) {
    if (characters % 4 != 0) {
        throw std::range_error(ToUtf8(TranslateText(L"EDMERROR_INVALID_PACKED_ASCII_STRING_LENGTH")));
    }
    return characters / 4 * 3;
}

}  // namespace

bool CStringParameter::SetFromEngineeringValue(const std::wstring& text, std::wstring& error) {
    const std::wstring completed = Complete(text);
    if (!Check(completed, error)) return false;
    GetValueWrapper()->SetString(completed);
    return true;
}

void CStringParameter::ApplyDefaultValue() {
    std::wstring error;
    if (!initialText_.empty()) SetFromEngineeringValue(initialText_, error);
}

bool CStringParameter::CheckLength(bool fits, std::wstring& error) const {
    if (!fits) {
        error =
            FormatText(TranslateText(L"EDMERROR_ENGINEERING_VALUE_STRING_LENGTH_EXCEEDED"), maximumLength_);
    }
    return fits;
}

bool CStringParameter::CheckCharacters(const std::wstring& text, bool (*allows)(wchar_t),
                                       const wchar_t* errorKey, std::wstring& error) {
    if (std::ranges::all_of(text, allows)) return true;
    error = TranslateText(errorKey);
    return false;
}

void CStringParameter::SetCheckedInitialValue(const std::wstring& text, const char* failure) {
    std::wstring error;
    if (!Check(text, error)) throw std::invalid_argument(failure);
    initialText_ = text;
}

// --- ASCII ---

CStringAsciiParameter::CStringAsciiParameter(const std::wstring& name, IVirtualMemory& memory,
                                             ULONG characters, LONG id)
    : CStringParameter(ValueType::Ascii,
                       std::make_unique<CStringAsciiValueWrapper>(ValueType::Ascii, characters, id, memory),
                       name, memory, characters, id) {}

bool CStringAsciiParameter::Check(const std::wstring& text, std::wstring& error) const {
    return CheckLength(text.size() <= GetStringLength(), error) &&
           CheckCharacters(text, IsByte, L"EDMERROR_INVALID_ASCII_STRING", error);
}

// --- Bit strings ---

CStringBitStringParameter::CStringBitStringParameter(const std::wstring& name, IVirtualMemory& memory,
                                                     ULONG bits, LONG id)
    : CStringParameter(ValueType::BitString,
                       std::make_unique<CStringBitStringValueWrapper>(ValueType::BitString, bits, id, memory),
                       name, memory, bits, id) {
    initialText_ = Repeat(L"0", bits);
}

bool CStringBitStringParameter::Check(const std::wstring& text, std::wstring& error) const {
    return CheckLength(text.size() == GetStringLength(), error) &&
           CheckCharacters(text, IsBit, L"EDMERROR_INVALID_BIT_STRING_FORMAT", error);
}

void CStringBitStringParameter::SetInitialValue(const std::wstring& text) {
    SetCheckedInitialValue(text, "not a valid string for ff bit string");
}

// --- Octet strings ---

COctetStringParameter::COctetStringParameter(const std::wstring& name, IVirtualMemory& memory, ULONG bytes,
                                             LONG id)
    : CStringParameter(
          ValueType::OctetString,
          std::make_unique<CStringFFOctetValueWrapper>(ValueType::OctetString, bytes, id, memory), name,
          memory, bytes, id) {
    initialText_ = Repeat(L"00", bytes);
    SetUnit(L"hex");
}

std::wstring COctetStringParameter::Complete(const std::wstring& text) const {
    return ToUpper(text);
}

bool COctetStringParameter::Check(const std::wstring& text, std::wstring& error) const {
    return CheckLength(text.size() == std::size_t{GetStringLength()} * 2, error) &&
           CheckCharacters(text, IsHexDigit, L"FF_OCTET_PARAMETER_INVALID_FORMAT", error);
}

void COctetStringParameter::SetInitialValue(const std::wstring& text) {
    SetCheckedInitialValue(text, "not a valid ff octet string");
}

// --- Packed ASCII ---

CStringPackedAsciiParameter::CStringPackedAsciiParameter(const std::wstring& name, IVirtualMemory& memory,
                                                         ULONG characters, LONG id)
    : CStringParameter(ValueType::PackedAscii,
                       std::make_unique<CStringPackedAsciiValueWrapper>(
                           ValueType::PackedAscii, GetPackedSize(characters), id, memory),
                       name, memory, characters, id) {}

std::wstring CStringPackedAsciiParameter::Complete(const std::wstring& text) const {
    std::wstring completed = ToUpper(text);
    completed.resize((completed.size() + 3) / 4 * 4, L' ');
    return completed;
}

bool CStringPackedAsciiParameter::Check(const std::wstring& text, std::wstring& error) const {
    return CheckLength(text.size() <= GetStringLength(), error) &&
           CheckCharacters(text, IsPackedAscii, L"EDMERROR_INVALID_PACKED_ASCII_STRING", error);
}

void CStringPackedAsciiParameter::SetInitialValue(const std::wstring& text) {
    SetCheckedInitialValue(text, "Not a valid packed ascii string");
}
