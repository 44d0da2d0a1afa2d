#pragma once

#include <string>
#include <string_view>

#include "platform/com/Stream.h"
#include "platform/com/Variant.h"

// Reads and writes the values of the data set. Numbers are little-endian; texts have the form of
// CStringUtilities::WriteToStream, VARIANTs that of dtm/runtime/VariantStream.h. A wrapper without a stream
// throws NotInitialized, a failing or a short stream StreamError with the HRESULT as description; texts fail
// as CStringUtilities tells.
class CStreamWrapper {
public:
    explicit CStreamWrapper(IStream* stream) : stream_(stream) {}

    void WriteDWORD(DWORD value);
    DWORD ReadDWORD();
    void WriteString(std::wstring_view text);
    std::wstring ReadString();
    void WriteVariant(const VARIANT& value);
    _variant_t ReadVariant();

    ULONG StoreSeekPointer();  // the low half of the position
    void RestoreSeekPointer();
    void ResetSeekPointer();  // to the beginning
    // The position, which is the size of what was written as long as the stream stands at its end.
    ULONGLONG GetSize();

    // Goes to where reading begins in a stream that the frame hands over: stays at its position, or goes back
    // to 0 when that is its end.
    void FindInitialReadPosition();

    static IStreamPtr CreateMemoryStream();

private:
    IStream* GetStream();
    ULONGLONG Seek(LONGLONG distance, DWORD origin);

    IStreamPtr stream_;
    ULONGLONG storedPosition_ = 0;
};

// Copies n bytes, or throws StreamError.
void CopyStreamData(IStream* source, IStream* target, ULONG n);
