#pragma once

#include "platform/com/HeldLocks.h"
#include "platform/system/Thread.h"

// Holds a critical section until the end of the scope or an earlier Unlock. Whoever signals events or calls
// other objects after the bookkeeping unlocks first.
class CAutoLock {
public:
    explicit CAutoLock(CRITICAL_SECTION& section) : section_(&section) {
        EnterCriticalSection(section_);
        CountHeldLock(1);
    }
    ~CAutoLock() { Unlock(); }
    CAutoLock(const CAutoLock&) = delete;
    CAutoLock& operator=(const CAutoLock&) = delete;

    void Unlock() {
        if (!section_) return;
        CountHeldLock(-1);
        LeaveCriticalSection(section_);
        section_ = nullptr;
    }

private:
    CRITICAL_SECTION* section_;
};
