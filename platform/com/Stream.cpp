/*
 * Provides a stream over a growing byte vector with a single position that reading, writing and
 * seeking share. Each call holds the lock for its whole work, so calls from several threads do not
 * mix, but a Seek and the Read after it are two calls and another thread may come between. Bytes
 * and position stay within the largest ULONG.
 */
#include "platform/com/Stream.h"

#include <algorithm>
#include <cstring>
#include <limits>
#include <mutex>
#include <new>
#include <vector>

#include "platform/com/Object.h"

namespace {

class CMemoryStream : public CComObjectRoot<IStream> {
public:
    HRESULT Read(void* data, ULONG size, ULONG* read) override {
        if (read) *read = 0;
        if (!data && size) return E_POINTER;
        const std::lock_guard guard(lock_);
        // The position may lie past the end after a Seek. Leaving here also keeps the subtraction
        // below from wrapping.
        if (position_ >= bytes_.size()) return S_OK;
        // With 6 bytes, position 4 and size 10, this gives 2.
        const auto count = static_cast<ULONG>(std::min<ULONGLONG>(size, bytes_.size() - position_));
        if (count) std::memcpy(data, bytes_.data() + position_, count);
        position_ += count;
        if (read) *read = count;
        return S_OK;
    }

    HRESULT Write(const void* data, ULONG size, ULONG* written) override {
        if (written) *written = 0;
        if (!data && size) return E_POINTER;
        if (!size) return S_OK;
        const std::lock_guard guard(lock_);
        // Cannot overflow: the position is at most the largest ULONG, and so is the size.
        const ULONGLONG end = position_ + size;
        if (end > largest) return STG_E_MEDIUMFULL;
        try {
            // Fills a gap with zeros: 6 bytes, position 8 and one byte written make 9 bytes, of
            // which those at 6 and 7 are 0. Writing inside the stream never shortens it.
            if (end > bytes_.size()) bytes_.resize(end);
        } catch (const std::bad_alloc&) {
            return STG_E_MEDIUMFULL;
        }
        std::memcpy(bytes_.data() + position_, data, size);
        position_ = end;
        if (written) *written = size;
        return S_OK;
    }

    HRESULT Seek(LONGLONG distance, DWORD origin, ULONGLONG* position) override {
        const std::lock_guard guard(lock_);
        ULONGLONG start = 0;
        if (origin == STREAM_SEEK_CUR)
            start = position_;
        else if (origin == STREAM_SEEK_END)
            start = bytes_.size();
        else if (origin != STREAM_SEEK_SET)
            return STG_E_INVALIDFUNCTION;
        // Going back is done by unsigned wrapping. From 3 by -1 gives 2; from 3 by -4 wraps to a
        // huge number above the start, which marks a position before the beginning. Nothing is
        // changed when the target is refused.
        const ULONGLONG target = start + static_cast<ULONGLONG>(distance);
        const bool beforeBegin = distance < 0 && target > start;
        if (beforeBegin || target > largest) return STG_E_INVALIDFUNCTION;
        position_ = target;
        if (position) *position = target;
        return S_OK;
    }

private:
    static constexpr ULONGLONG largest = std::numeric_limits<ULONG>::max();

    std::mutex lock_;  // guards the members below; no other lock is taken inside
    std::vector<BYTE> bytes_;
    ULONGLONG position_ = 0;
};

}  // namespace

HRESULT CreateStreamOnHGlobal(HANDLE memory, BOOL, IStream** stream) {
    if (!stream) return E_INVALIDARG;
    *stream = nullptr;
    if (memory) return E_NOTIMPL;
    _com_ptr_t<CComObject<CMemoryStream>> created;
    const HRESULT result = CComObject<CMemoryStream>::CreateInstance(created);
    *stream = created.Detach();
    return result;
}
