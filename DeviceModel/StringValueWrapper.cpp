#include "DeviceModel/StringValueWrapper.h"

#include <algorithm>
#include <stdexcept>

#include "DeviceModel/BinaryBuffer.h"
#include "DeviceModel/IVirtualMemory.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/LanguageSupport.h"
#include "platform/system/Text.h"

CStringValueWrapper::CStringValueWrapper(LONG typeCode, ULONG size, LONG parameterId, IVirtualMemory& memory)
    : CValueWrapper(typeCode, parameterId, memory), size_(size) {
    Claim(size);
}

std::vector<BYTE> CStringValueWrapper::ReadBytes() {
    std::vector<BYTE> bytes(size_);
    const CParametersLock lock(memory_);
    if (size_ > 0) memory_.GetBuffer(true)->Read(bytes.data(), size_, offset_);
    return bytes;
}

std::wstring CStringValueWrapper::GetString(USHORT) {
    return Decode(ReadBytes());
}

void CStringValueWrapper::SetString(const std::wstring& text, USHORT) {
    {
        const CParametersLock lock(memory_);
        const std::vector<BYTE> present = ReadBytes();
        if (Decode(present) == text) return;
        std::vector<BYTE> bytes = Encode(text);
        bytes.resize(size_);
        if (bytes == present) return;
        memory_.GetBuffer(true)->WriteAt(bytes.data(), size_, offset_);
    }
    if (ReportsChanges()) NotifyChanged();
}

// --- ASCII ---

std::wstring CStringAsciiValueWrapper::Decode(const std::vector<BYTE>& bytes) const {
    std::wstring text;
    for (const BYTE byte : bytes) {
        if (byte == 0) break;
        if (byte != 0xFF) text += static_cast<wchar_t>(byte);
    }
    return text;
}

std::vector<BYTE> CStringAsciiValueWrapper::Encode(const std::wstring& text) const {
    return {text.begin(), text.end()};
}

// --- Bit strings ---

std::wstring CStringBitStringValueWrapper::Decode(const std::vector<BYTE>& bytes) const {
    std::wstring text;
    for (const BYTE byte : bytes) {
        for (int bit = 7; bit >= 0; --bit) text += byte >> bit & 1 ? L'1' : L'0';
    }
    return text;
}

std::vector<BYTE> CStringBitStringValueWrapper::Encode(const std::wstring& text) const {
    if (text.size() != bits_) {
        throw std::runtime_error(ToUtf8(TranslateText(L"EDMERROR_ENGINEERING_VALUE_STRING_LENGTH_MISMATCH")));
    }
    std::vector<BYTE> bytes(bits_ / 8);
    for (std::size_t i = 0; i < bytes.size() * 8; ++i) {
        if (text[i] != L'0') bytes[i / 8] |= static_cast<BYTE>(0x80 >> i % 8);
    }
    return bytes;
}

// --- Octet strings ---

std::wstring CStringFFOctetValueWrapper::Decode(const std::vector<BYTE>& bytes) const {
    return bytes.empty() ? std::wstring()
                         : CConversions::to_hex_string(bytes.data(), static_cast<ULONG>(bytes.size()));
}

std::vector<BYTE> CStringFFOctetValueWrapper::Encode(const std::wstring& text) const {
    if (text.size() != std::size_t{size_} * 2) {
        throw std::runtime_error("Length of strings does not match.");
    }
    return CConversions::to_byte_array(text);
}

// --- Packed ASCII ---

std::wstring CStringPackedAsciiValueWrapper::Decode(const std::vector<BYTE>& bytes) const {
    const bool isEmpty = std::ranges::all_of(bytes, [](BYTE byte) { return byte == 0; });
    std::wstring text;
    for (std::size_t i = 0; i + 3 <= bytes.size(); i += 3) {
        const ULONG group =
            isEmpty ? 0xFFFFFF : ULONG{bytes[i]} << 16 | ULONG{bytes[i + 1]} << 8 | bytes[i + 2];
        for (int shift = 18; shift >= 0; shift -= 6) {
            const ULONG code = group >> shift & 0x3F;
            text += static_cast<wchar_t>(code & 0x20 ? code : code | 0x40);
        }
    }
    while (text.size() > 1 && text.back() == L' ') text.pop_back();
    return text;
}

std::vector<BYTE> CStringPackedAsciiValueWrapper::Encode(const std::wstring& text) const {
    std::wstring padded = text;
    padded.resize(size_ / 3 * 4, L' ');
    std::vector<BYTE> bytes;
    for (std::size_t i = 0; i < padded.size(); i += 4) {
        ULONG group = 0;
        for (std::size_t k = i; k < i + 4; ++k) group = group << 6 | (static_cast<ULONG>(padded[k]) & 0x3F);
        for (int shift = 16; shift >= 0; shift -= 8) bytes.push_back(static_cast<BYTE>(group >> shift));
    }
    return bytes;
}
