/*
 * Makes random GUIDs and turns them into text and back. The text form has 32 hexadecimal digits in
 * groups of 8, 4, 4, 4 and 12, with the last two groups both taken from Data4.
 */
#include "platform/com/Guid.h"

#include <random>

#include "platform/com/Unknown.h"

HRESULT CoCreateGuid(GUID* guid) {
    if (!guid) return E_INVALIDARG;
    std::random_device random;
    guid->Data1 = random();
    const DWORD middle = random();
    guid->Data2 = static_cast<WORD>(middle);
    // Keeps 12 random bits and sets the top digit to 4, the version for random GUIDs: an upper
    // half of 0xABCD gives 0x4BCD.
    guid->Data3 = static_cast<WORD>((middle >> 16 & 0x0FFF) | 0x4000);  // a random id
    for (int i = 0; i < 8; i += 4) {
        const DWORD part = random();
        for (int k = 0; k < 4; ++k) guid->Data4[i + k] = static_cast<BYTE>(part >> 8 * k);
    }
    // Sets the top two bits to 10, the standard variant, so 0xFF becomes 0xBF.
    guid->Data4[0] = static_cast<BYTE>((guid->Data4[0] & 0x3F) | 0x80);
    return S_OK;
}

std::wstring GuidToText(const GUID& guid) {
    std::wstring text = L"{";
    auto append = [&text](ULONGLONG value, int digits) {
        // Highest digit first, with leading zeros: 0x2F in 4 digits gives 002F.
        for (int i = digits - 1; i >= 0; --i) text += L"0123456789ABCDEF"[value >> 4 * i & 15];
    };
    append(guid.Data1, 8);
    text += L'-';
    append(guid.Data2, 4);
    text += L'-';
    append(guid.Data3, 4);
    text += L'-';
    for (int i = 0; i < 8; ++i) {
        if (i == 2) text += L'-';
        append(guid.Data4[i], 2);
    }
    return text + L'}';
}

bool GuidFromText(const wchar_t* text, GUID& guid) {
    std::wstring_view digits = text ? text : L"";
    // 38 is 36 plus both braces. Text with a single brace keeps it and fails the length check, as
    // does null, which counts as empty.
    if (digits.size() == 38 && digits.front() == L'{' && digits.back() == L'}') digits = digits.substr(1, 36);
    if (digits.size() != 36) return false;

    BYTE bytes[16] = {};
    int nibble = 0;
    for (std::size_t i = 0; i < digits.size(); ++i) {
        const wchar_t c = digits[i];
        if (i == 8 || i == 13 || i == 18 || i == 23) {
            if (c != L'-') return false;
            continue;
        }
        int value = 0;
        if (c >= L'0' && c <= L'9')
            value = c - L'0';
        else if (c >= L'A' && c <= L'F')
            value = c - L'A' + 10;
        else if (c >= L'a' && c <= L'f')
            value = c - L'a' + 10;
        else
            return false;
        // Two digits fill one byte, the high one first: C and then 0 give 0x0C and then 0xC0.
        bytes[nibble / 2] = static_cast<BYTE>(bytes[nibble / 2] << 4 | value);
        ++nibble;
    }
    // Written only after the whole text has passed, so `guid` keeps its value when the result is
    // false.
    guid.Data1 = static_cast<DWORD>(bytes[0]) << 24 | bytes[1] << 16 | bytes[2] << 8 | bytes[3];
    guid.Data2 = static_cast<WORD>(bytes[4] << 8 | bytes[5]);
    guid.Data3 = static_cast<WORD>(bytes[6] << 8 | bytes[7]);
    for (int i = 0; i < 8; ++i) guid.Data4[i] = bytes[8 + i];
    return true;
}
