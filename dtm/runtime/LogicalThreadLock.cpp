#include "dtm/runtime/LogicalThreadLock.h"

#include <stdexcept>

#include "platform/com/Apartment.h"

GUID GetCurrentLogicalThreadId() {
    GUID id{};
    if (CoGetCurrentLogicalThreadId(&id) != S_OK) {
        throw std::runtime_error("::CoGetCurrentLogicalThreadId failed!");
    }
    return id;
}

namespace Threading {

void CLogicalThreadLock::Lock() {
    const GUID caller = GetCurrentLogicalThreadId();
    {
        std::lock_guard guard(guard_);
        ++waiting_;
        // While somebody waits for the hand-over of a free lock, newcomers queue behind.
        const bool isFree = depth_ == 0 && waiting_ == 1;
        const bool isOwner = depth_ > 0 && owner_ == caller;
        if (isFree || isOwner) return Take(caller);
    }

    const HANDLE handOver = handOver_.Get();
    DWORD index = 0;
    const HRESULT result = CoWaitForMultipleHandles(0, INFINITE, 1, &handOver, &index);

    std::lock_guard guard(guard_);
    if (result != S_OK) {
        // A hand-over that is on its way belongs to whoever still waits.
        if (--waiting_ == 0) handOver_.Reset();
        throw std::runtime_error("::WaitForEvent failed!");
    }
    Take(caller);
}

void CLogicalThreadLock::Take(const GUID& caller) {
    if (depth_ == 0) owner_ = caller;
    --waiting_;
    ++depth_;
}

void CLogicalThreadLock::Unlock() {
    std::lock_guard guard(guard_);
    if (--depth_ == 0 && waiting_ > 0) handOver_.Set();
}

}  // namespace Threading
