#pragma once

#include <mutex>

#include "dtm/runtime/Handles.h"
#include "platform/com/Guid.h"
#include "platform/com/HeldLocks.h"

// The id of the chain of calls that the calling thread works for: a thread that serves a call has the id of
// that call's first caller.
GUID GetCurrentLogicalThreadId();

namespace Threading {

class ILockable {
public:
    virtual ~ILockable() = default;
    virtual void Lock() = 0;
    virtual void Unlock() = 0;
};

// A lock that belongs to a logical thread, not to a thread: while its owner calls another apartment, a call
// back on behalf of the owner enters again, whatever thread it arrives on. Whoever waits for the lock serves
// the calls into its own apartment meanwhile.
class CLogicalThreadLock : public ILockable {
public:
    void Lock() override;
    void Unlock() override;  // the caller must hold the lock; nobody checks

private:
    void Take(const GUID& caller);

    std::mutex guard_;  // for the members below; never held during a wait, nothing is locked inside it
    EventHandle handOver_{EventHandle::AutoReset};  // set once for each hand-over to somebody who waits
    GUID owner_{};                                  // means something only while depth_ > 0
    LONG waiting_ = 0;                              // callers inside Lock that are not the owner yet
    LONG depth_ = 0;
};

// Holds a lock for the length of a scope; a null pointer holds nothing.
class CScopedLock {
public:
    explicit CScopedLock(ILockable* lock) : lock_(lock) {
        if (!lock_) return;
        lock_->Lock();
        CountHeldLock(1);
    }
    ~CScopedLock() {
        if (!lock_) return;
        CountHeldLock(-1);
        lock_->Unlock();
    }
    CScopedLock(const CScopedLock&) = delete;
    CScopedLock& operator=(const CScopedLock&) = delete;

private:
    ILockable* lock_;
};

}  // namespace Threading
