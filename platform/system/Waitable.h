#pragma once

#include <memory>
#include <mutex>
#include <vector>

#include "platform/system/Handle.h"
#include "platform/system/Waiter.h"

// Something that a thread can wait for. A signal goes straight to those who wait at that moment, in the order
// in which they came, and what nobody claims stays.
class Waitable : public HandleObject, public std::enable_shared_from_this<Waitable> {
public:
    // Decides the wait when this is signalled, else remembers the waiter until Forget. False when the wait
    // has been decided, by this or by another object.
    bool Await(Waiter& waiter, DWORD index);
    void Forget(const Waiter& waiter);

    // Called on the thread whose wait this object has decided, before the wait returns.
    virtual void Obtained() {}

protected:
    // All of these are called with the lock held.
    virtual bool IsSignalledFor(const Waiter& waiter) const = 0;
    virtual DWORD Code() const { return 0; }  // added to the index
    virtual void Claim(const Waiter& waiter) = 0;
    // Hands the signal to those who wait for as long as it lasts.
    void Release();

    // Guards the object's state and those who wait. A waiter's own lock may be taken inside it.
    mutable std::mutex lock_;

private:
    bool Decide(Waiter& waiter, DWORD index);

    struct Waiting {
        Waiter* waiter;
        DWORD index;
    };
    std::vector<Waiting> waiting_;
};

// An event that is signalled for good or until it has been claimed once.
class Event : public Waitable {
public:
    Event(bool manualReset, bool signalled) : manualReset_(manualReset), signalled_(signalled) {}

    void Set();
    void Reset();

protected:
    bool IsSignalledFor(const Waiter&) const override { return signalled_; }
    void Claim(const Waiter&) override { signalled_ = manualReset_; }

private:
    const bool manualReset_;
    bool signalled_;
};

// A mutex owned by a thread, re-entrant for it.
class Mutex : public Waitable {
public:
    void Obtained() override;
    bool ReleaseBy(DWORD threadId);  // false when that thread does not own it
    void Abandon();                  // its owner ends

protected:
    bool IsSignalledFor(const Waiter& waiter) const override {
        return depth_ == 0 || owner_ == waiter.ThreadId();
    }
    DWORD Code() const override;
    void Claim(const Waiter& waiter) override;

private:
    DWORD owner_ = 0;
    DWORD depth_ = 0;
    bool abandoned_ = false;
};
