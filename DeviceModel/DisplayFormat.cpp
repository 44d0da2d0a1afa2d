#include "DeviceModel/DisplayFormat.h"

#include <string_view>

#include "platform/system/FormatText.h"
#include "platform/system/Text.h"

wchar_t GetNumberConversion(const std::wstring& displayFormat) {
    const std::wstring letter = ToLower(std::wstring(1, GetFirstConversion(displayFormat)));
    return std::wstring_view(L"diuoxefg").find(letter) != std::wstring_view::npos ? letter[0] : L'\0';
}
