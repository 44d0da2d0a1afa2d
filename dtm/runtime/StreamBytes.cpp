/*
 * Turns short transfers on a COM stream into E_FAIL and builds the reading of UTF-16LE text on
 * that. Other results pass through unchanged, so S_OK alone means that everything arrived.
 */
#include "dtm/runtime/StreamBytes.h"

#include <algorithm>

#include "platform/system/Text.h"

HRESULT ReadBytes(IStream* stream, void* data, ULONG size) {
    ULONG read = 0;
    const HRESULT result = stream->Read(data, size, &read);
    return result == S_OK && read != size ? E_FAIL : result;
}

HRESULT WriteBytes(IStream* stream, const void* data, ULONG size) {
    ULONG written = 0;
    const HRESULT result = stream->Write(data, size, &written);
    return result == S_OK && written != size ? E_FAIL : result;
}

HRESULT ReadCharacters(IStream* stream, ULONG size, std::wstring& text) {
    constexpr ULONG pieceSize = 0x10000;
    if (size % 2 != 0) return E_FAIL;
    std::string bytes;
    while (bytes.size() < size) {
        const std::size_t end = bytes.size();
        // A size of 0x18000 is read as 0x10000 and then 0x8000 bytes. The buffer grows just before
        // each piece, so a size far too large fails at the first short one.
        const auto piece = static_cast<ULONG>(std::min<std::size_t>(size - end, pieceSize));
        bytes.resize(end + piece);
        const HRESULT result = ReadBytes(stream, bytes.data() + end, piece);
        if (result != S_OK) return result;
    }
    // Assigned only after the last piece, so a failure leaves the caller's text as it was.
    text = FromUtf16Le(bytes);
    return S_OK;
}
