#include "dtm/runtime/VariantStream.h"

#include "dtm/runtime/StreamBytes.h"
#include "platform/system/Text.h"

namespace {

// The bytes of a value that stands in the stream as it stands in memory; 0 for any other type.
ULONG GetFixedSize(VARTYPE type) {
    switch (type) {
        case VT_I1:
        case VT_UI1: return 1;
        case VT_I2:
        case VT_UI2:
        case VT_BOOL: return 2;
        case VT_I4:
        case VT_UI4:
        case VT_INT:
        case VT_UINT:
        case VT_R4:
        case VT_ERROR: return 4;
        case VT_I8:
        case VT_UI8:
        case VT_R8:
        case VT_CY:
        case VT_DATE: return 8;
        default: return 0;
    }
}

bool IsObject(VARTYPE type) {
    return type == VT_DISPATCH || type == VT_UNKNOWN;
}

template <class T>
void Append(std::string& bytes, const T& value, std::size_t size = sizeof(T)) {
    bytes.append(reinterpret_cast<const char*>(&value), size);
}

HRESULT AppendText(std::string& bytes, const VARIANT& value) {
    _variant_t text;
    const HRESULT result = VariantChangeType(&text, &value, 0, VT_BSTR);
    if (FAILED(result)) return result;

    const bool isAbsent = value.vt == VT_BSTR && !value.bstrVal;
    const std::string characters = isAbsent ? "" : ToUtf16Le(BstrView(text.bstrVal)) + std::string(2, '\0');
    Append(bytes, static_cast<ULONG>(characters.size()));
    bytes += characters;
    return S_OK;
}

HRESULT ReadText(_variant_t& value, VARTYPE type, IStream* stream) {
    ULONG size = 0;
    HRESULT result = ReadBytes(stream, &size, sizeof(size));
    if (result != S_OK) return result;

    std::wstring text;
    if (size != 0) {
        if (size < 2) return E_FAIL;
        result = ReadCharacters(stream, size - 2, text);
        WORD terminator = 0;
        if (result == S_OK) result = ReadBytes(stream, &terminator, sizeof(terminator));
        if (result != S_OK) return result;
    }
    value = _variant_t(_bstr_t(text));
    return type == VT_BSTR ? S_OK : VariantChangeType(&value, &value, 0, type);
}

HRESULT ReadValue(_variant_t& value, IStream* stream) {
    VARTYPE type = VT_EMPTY;
    HRESULT result = ReadBytes(stream, &type, sizeof(type));
    if (result != S_OK) return result;
    if (type & (VT_ARRAY | VT_BYREF)) return E_FAIL;

    if (const ULONG size = GetFixedSize(type)) {
        result = ReadBytes(stream, &value.llVal, size);
    } else if (IsObject(type)) {
        CLSID classId;
        result = ReadBytes(stream, &classId, sizeof(classId));
        if (result == S_OK && classId != GUID_NULL) return E_FAIL;
    } else {
        return ReadText(value, type, stream);
    }
    if (result == S_OK) value.vt = type;
    return result;
}

}  // namespace

HRESULT WriteVariantToStream(const VARIANT& value, IStream* stream) {
    if (value.vt & (VT_ARRAY | VT_BYREF)) return E_FAIL;
    if (IsObject(value.vt) && value.punkVal) return E_FAIL;

    std::string bytes;
    Append(bytes, value.vt);
    if (const ULONG size = GetFixedSize(value.vt)) {
        Append(bytes, value.llVal, size);
    } else if (IsObject(value.vt)) {
        Append(bytes, GUID_NULL);
    } else if (const HRESULT result = AppendText(bytes, value); FAILED(result)) {
        return result;
    }
    return WriteBytes(stream, bytes.data(), static_cast<ULONG>(bytes.size()));
}

HRESULT ReadVariantFromStream(_variant_t& value, IStream* stream) {
    value.Clear();
    ULONGLONG start = 0;
    HRESULT result = stream->Seek(0, STREAM_SEEK_CUR, &start);
    if (result != S_OK) return result;

    result = ReadValue(value, stream);
    if (result != S_OK) {
        value.Clear();
        stream->Seek(static_cast<LONGLONG>(start), STREAM_SEEK_SET, nullptr);
    }
    return result;
}
