/*
 * Reads and writes draw on one common budget: with 10 bytes left, a write of 6 passes, a read of 6
 * then transfers 4 and answers `result_`, and seeking neither costs bytes nor gives them back.
 */
#include "frame/testing/FaultyStream.h"

#include <algorithm>

HRESULT FaultyStream::Read(void* data, ULONG size, ULONG* read) {
    const ULONG allowed = std::min(size, left_);
    left_ -= allowed;
    const HRESULT result = inner_->Read(data, allowed, read);
    return allowed == size ? result : result_;
}

HRESULT FaultyStream::Write(const void* data, ULONG size, ULONG* written) {
    const ULONG allowed = std::min(size, left_);
    left_ -= allowed;
    const HRESULT result = inner_->Write(data, allowed, written);
    return allowed == size ? result : result_;
}

HRESULT FaultyStream::Seek(LONGLONG distance, DWORD origin, ULONGLONG* position) {
    return inner_->Seek(distance, origin, position);
}
