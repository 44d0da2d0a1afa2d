#include "ui/framework/controls/NumericControl.h"

#include <algorithm>

#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/StringUtilities.h"
#include "platform/window/EditMessages.h"
#include "ui/framework/GlobalUtilities.h"
#include "ui/framework/controls/NumberText.h"

struct CFdtNumericControl::ValueType {
    std::wstring_view name;
    Kind kind;
    std::size_t lengthLimit;
};

void CFdtNumericControl::SetValueType(const std::wstring& name) {
    static constexpr ValueType types[] = {
        {L"EUInt8", Kind::Unsigned, 3},   {L"EUInt16", Kind::Unsigned, 5}, {L"EUInt24", Kind::Unsigned, 8},
        {L"EUInt32", Kind::Unsigned, 10}, {L"EInt8", Kind::Signed, 4},     {L"EInt16", Kind::Signed, 6},
        {L"EInt24", Kind::Signed, 8},     {L"EInt32", Kind::Signed, 11},   {L"EFloat", Kind::Float, 40},
        {L"EDouble", Kind::Float, 310},
    };
    const auto* type = std::ranges::find(types, name, &ValueType::name);
    if (type == std::end(types)) return;
    numberKind_ = type->kind;
    lengthLimit_ = type->lengthLimit;
}

void CFdtNumericControl::SetEditFormat(const std::wstring& format) {
    if (format.size() < 2 || format.front() != L'%') return;
    const std::wstring size = format.substr(1, format.size() - 2);
    const NumberText digits = ReadNumberText(size);
    if (digits.isNegative || digits.hasExponent || digits.rest > 0) return;
    const bool isPrecise = digits.hasPoint;
    if (isPrecise && digits.fractionDigits == 0) return;

    switch (format.back()) {
        case L'f': format_ = Format::Float; break;
        case L'd':
            if (isPrecise) return;
            format_ = Format::Decimal;
            break;
        case L'x':
        case L'X':
            if (isPrecise) return;
            format_ = Format::Hexadecimal;
            break;
        default: return;
    }
    if (digits.wholeDigits > 0) {
        wholeDigits_ = CConversions::to_unsigned(size.substr(0, digits.wholeDigits));
    }
    if (isPrecise) fractionDigits_ = CConversions::to_unsigned(size.substr(digits.wholeDigits + 1));
}

void CFdtNumericControl::ApplyValue(IXMLDOMNode* controlData) {
    SetValueType(CGlobalUtilities::GetNodeValue(controlData, L"./@valueType"));
    SetEditFormat(CGlobalUtilities::GetNodeValue(controlData, L"./@editFormat"));
    // A number that is missing empties the field.
    const std::wstring text =
        CStringUtilities::Trim(CGlobalUtilities::GetNodeValue(controlData, L"./@value"));
    CGlobalUtilities::SetNodeAttribute(controlData, L"", L"value", text);
    CFdtTextControl::ApplyValue(controlData);
}

// --- what can be typed ---

BOOL CFdtNumericControl::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                              LRESULT& result, DWORD map) {
    const MessageRouter route(this, window, message, wParam, lParam, result);
    return route.Message(WM_CHAR, &CFdtNumericControl::OnChar) ||
           CFdtTextControl::ProcessWindowMessage(window, message, wParam, lParam, result, map);
}

// What belongs to a number is never swallowed, though it may not fit here: without its comma "1,5" is 15. The
// whole text is seen with its mark.
LRESULT CFdtNumericControl::OnChar(UINT, WPARAM code, LPARAM, BOOL& handled) {
    constexpr std::wstring_view digits = L"0123456789abcdefABCDEF";
    handled = FALSE;
    const auto character = static_cast<wchar_t>(code);
    if (character < L' ') return 0;  // Backspace and the clipboard's keys
    DWORD start = 0;
    DWORD end = 0;
    SendMessage(EM_GETSEL, reinterpret_cast<WPARAM>(&start), reinterpret_cast<LPARAM>(&end));
    std::wstring text = GetWindowText();
    text.erase(start, end - start);

    const bool isHexadecimal = format_ == Format::Hexadecimal;
    const bool isDigit = digits.substr(0, isHexadecimal ? digits.npos : 10).find(character) != digits.npos;
    const bool beginsExponent = !isHexadecimal && (character == L'e' || character == L'E') &&
                                text.substr(0, start).find_first_of(digits.substr(0, 10)) != text.npos;
    if (beginsExponent || std::wstring_view(L",.-+").find(character) != std::wstring_view::npos) return 0;
    if (isDigit && !text.empty() && !CheckInput(text)) return 0;
    text.insert(start, 1, character);
    handled = !CheckInput(text);
    return 0;
}

bool CFdtNumericControl::CheckInput(const std::wstring& text) const {
    const auto fits = [](std::size_t digits, std::size_t most) { return most == 0 || digits <= most; };
    const NumberText number = ReadNumberText(text);
    switch (format_) {
        case Format::Float:
            return number.rest == 0 && fits(number.wholeDigits, wholeDigits_) &&
                   fits(number.fractionDigits, fractionDigits_);
        case Format::Decimal: return number.IsWholeNumber() && fits(number.wholeDigits, wholeDigits_);
        case Format::Hexadecimal:
            return !text.empty() && text.find_first_not_of(L"0123456789abcdefABCDEF") == text.npos &&
                   fits(text.size(), wholeDigits_);
        case Format::None: break;
    }
    if (text.size() > lengthLimit_) return false;
    switch (numberKind_) {
        case Kind::Unsigned: return number.IsWholeNumber() && !number.isNegative;
        case Kind::Signed: return number.IsWholeNumber();
        case Kind::Float:
            return text.find_first_of(L"0123456789") != text.npos;  // the validator does the rest
        case Kind::None: break;
    }
    return true;
}

// --- the whole text ---

std::optional<std::wstring> CFdtNumericControl::Validate() {
    if (auto reason = CFdtTextControl::Validate()) return reason;
    if (CheckInput(GetWindowText()) && TextToSend()) return std::nullopt;
    ITextResource* const texts = controller_ ? controller_->GetTextResource() : nullptr;
    return texts ? texts->Translate(L"VALIDATION_ERROR_NOTMATCH_EDITFORMAT") : L"";
}

std::optional<std::wstring> CFdtNumericControl::TextToSend() {
    const std::wstring text = GetWindowText();
    if (format_ != Format::Hexadecimal) return text;
    try {
        return CConversions::to_string(CConversions::to_unsigned(text, 16));
    } catch (const std::exception&) {
        return std::nullopt;
    }
}
