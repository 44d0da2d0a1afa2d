#pragma once

#include "platform/com/Object.h"
#include "platform/com/Stream.h"

// A stream that breaks after a number of bytes: the call that would pass it transfers only the bytes before
// it and answers `result`, which is S_OK for a full disk that nobody reports.
class FaultyStream : public CComObjectRoot<IStream> {
public:
    FaultyStream(IStreamPtr inner, ULONG bytes, HRESULT result)
        : inner_(std::move(inner)), left_(bytes), result_(result) {}

    HRESULT Read(void* data, ULONG size, ULONG* read) override;
    HRESULT Write(const void* data, ULONG size, ULONG* written) override;
    HRESULT Seek(LONGLONG distance, DWORD origin, ULONGLONG* position) override;

private:
    IStreamPtr inner_;
    ULONG left_;
    HRESULT result_;
};
