/*
 * Moves values between a COM stream and the program and turns failing results into exceptions. The
 * methods reach the stream through GetStream, which refuses a missing one, and the results of
 * numbers, VARIANTs and seeks go through CheckResult. The position belongs to the stream, so
 * wrappers of the same stream share it, while the stored position belongs to one wrapper.
 */
#include "dtm/runtime/StreamWrapper.h"

#include <algorithm>
#include <vector>

#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/Logger.h"
#include "dtm/runtime/StreamBytes.h"
#include "dtm/runtime/StringUtilities.h"
#include "dtm/runtime/VariantStream.h"

namespace {

// The default argument is evaluated where CheckResult is called, so the exception names that
// place. Success codes other than S_OK throw as well.
void CheckResult(HRESULT result, const std::source_location& place = std::source_location::current()) {
    if (result == S_OK) return;
    throw CBaseException(FormatSourceLocation(place), ErrorCode::StreamError,
                         CConversions::to_string(result));
}

}  // namespace

void CStreamWrapper::WriteDWORD(DWORD value) {
    CheckResult(WriteBytes(GetStream(), &value, sizeof(value)));
}

DWORD CStreamWrapper::ReadDWORD() {
    DWORD value = 0;
    CheckResult(ReadBytes(GetStream(), &value, sizeof(value)));
    return value;
}

void CStreamWrapper::WriteString(std::wstring_view text) {
    CStringUtilities::WriteToStream(text, GetStream());
}

std::wstring CStreamWrapper::ReadString() {
    return CStringUtilities::ReadFromStream(GetStream());
}

void CStreamWrapper::WriteVariant(const VARIANT& value) {
    CheckResult(WriteVariantToStream(value, GetStream()));
}

_variant_t CStreamWrapper::ReadVariant() {
    _variant_t value;
    CheckResult(ReadVariantFromStream(value, GetStream()));
    return value;
}

ULONG CStreamWrapper::StoreSeekPointer() {
    // Kept in full 64 bits for RestoreSeekPointer; only the returned value is shortened.
    storedPosition_ = GetSize();
    return static_cast<ULONG>(storedPosition_);
}

void CStreamWrapper::RestoreSeekPointer() {
    Seek(static_cast<LONGLONG>(storedPosition_), STREAM_SEEK_SET);
}

void CStreamWrapper::ResetSeekPointer() {
    Seek(0, STREAM_SEEK_SET);
}

ULONGLONG CStreamWrapper::GetSize() {
    // A move by 0 from the current place reports the position without changing it.
    return Seek(0, STREAM_SEEK_CUR);
}

void CStreamWrapper::FindInitialReadPosition() {
    const ULONGLONG position = GetSize();
    if (position == 0) return;
    GetLogger().Log(LogLevel::Warning, L"", FormatSourceLocation(), L"Stream pointer is not 0!");
    // The comparison itself moves the stream to its end, so both branches have to set the position
    // again. With 10 bytes, position 4 is restored to 4 and position 10 becomes 0.
    if (position == Seek(0, STREAM_SEEK_END)) {
        GetLogger().Log(LogLevel::Warning, L"", FormatSourceLocation(),
                        L"Stream pointer was at the end of the stream. Set pointer to 0!");
        ResetSeekPointer();
    } else {
        storedPosition_ = position;
        RestoreSeekPointer();
    }
}

IStreamPtr CStreamWrapper::CreateMemoryStream() {
    IStreamPtr stream;
    // TRUE makes the stream free its memory when its last reference is released.
    if (FAILED(CreateStreamOnHGlobal(nullptr, TRUE, &stream))) {
        throw CBaseException(FormatSourceLocation(), ErrorCode::ComObjectNotCreated, L"IStream");
    }
    return stream;
}

IStream* CStreamWrapper::GetStream() {
    if (!stream_) throw CBaseException(FormatSourceLocation(), ErrorCode::NotInitialized);
    return stream_;
}

ULONGLONG CStreamWrapper::Seek(LONGLONG distance, DWORD origin) {
    ULONGLONG position = 0;
    CheckResult(GetStream()->Seek(distance, origin, &position));
    return position;
}

void CopyStreamData(IStream* source, IStream* target, ULONG n) {
    if (!source || !target) _com_raise_error(E_POINTER);
    // A copy of 0x18000 bytes goes in pieces of 0x10000 and 0x8000. For n = 0 the buffer is empty,
    // and the loop does not run.
    std::vector<BYTE> piece(std::min<ULONG>(n, 0x10000));
    while (n > 0) {
        const ULONG size = std::min(n, static_cast<ULONG>(piece.size()));
        // Both streams advance from where they stand. After a failure the earlier pieces remain in
        // the target.
        CheckResult(ReadBytes(source, piece.data(), size));
        CheckResult(WriteBytes(target, piece.data(), size));
        n -= size;
    }
}
