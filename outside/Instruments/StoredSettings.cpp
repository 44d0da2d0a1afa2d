/*
 * Fills an instrument's variables from the settings text in a stream. ReadStoredSettings takes in
 * the whole stream, splits it into lines, looks up the name before the equals sign and lets
 * ValueReader parse the rest by the type of the target pointer. The first error ends the reading.
 */
#include "outside/Instruments/StoredSettings.h"

#include <algorithm>
#include <string>

#include "platform/system/Number.h"
#include "platform/system/Text.h"

namespace {

HRESULT ReadAll(IStream* stream, std::wstring& text) {
    if (!stream) return E_POINTER;
    std::string bytes;
    for (;;) {
        char part[1024];
        ULONG read = 0;
        if (const HRESULT result = stream->Read(part, sizeof part, &read); FAILED(result)) return result;
        if (read == 0) break;
        bytes.append(part, read);
    }
    // Decoded only when complete, since a character of several bytes may lie across two parts.
    text = FromUtf8(bytes);
    return S_OK;
}

// False when the text is not wholly one number.
template <class T>
bool Take(const ParsedNumber<T>& number, std::wstring_view text, auto& value) {
    // In "12px" the number ends after 2 of 4 characters, so it is refused and the target keeps its
    // value.
    if (number.error != NumberError::None || number.length != text.size()) return false;
    value = static_cast<std::remove_reference_t<decltype(value)>>(number.value);
    return true;
}

struct ValueReader {
    std::wstring_view text;

    bool operator()(double* value) const { return Take(ParseDouble(text), text, *value); }
    bool operator()(LONG* value) const { return Take(ParseLong(text), text, *value); }
    bool operator()(OLE_COLOR* value) const { return Take(ParseUnsignedLong(text, 0), text, *value); }
    bool operator()(VARIANT_BOOL* value) const {
        *value = ToVariantBool(text == L"1");
        return text == L"0" || text == L"1";
    }
};

}  // namespace

HRESULT ReadStoredSettings(IStream* stream, std::span<const StoredSetting> settings) {
    std::wstring text;
    if (const HRESULT result = ReadAll(stream, text); FAILED(result)) return result;
    for (std::wstring_view rest = text; !rest.empty();) {
        const std::wstring_view line = rest.substr(0, rest.find(L'\n'));
        // The last line may lack a line break; size() + 1 would then reach beyond the rest.
        rest.remove_prefix(std::min(line.size() + 1, rest.size()));
        if (line.empty()) continue;

        // 8 for "BarCount=11", so the value starts at 9. Without an equals sign it is the line's
        // length, which is refused below.
        const std::size_t equals = std::min(line.find(L'='), line.size());
        const auto setting = std::ranges::find(settings, line.substr(0, equals), &StoredSetting::name);
        if (setting == settings.end() || equals == line.size()) return E_INVALIDARG;
        if (!std::visit(ValueReader{line.substr(equals + 1)}, setting->value)) return E_INVALIDARG;
    }
    return S_OK;
}
