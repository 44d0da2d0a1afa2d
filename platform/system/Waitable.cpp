/*
 * Keeps the list of waiters for an object and hands signals to them. Await settles a wait at once
 * or queues it, and a later Set, ReleaseBy or Abandon offers the signal to the queue through
 * Release. The waiter must accept the decision before the object's state is claimed, so a refused
 * signal is not consumed.
 */
#include "platform/system/Waitable.h"

#include "platform/system/ThreadState.h"
#include "platform/system/Wait.h"

bool Waitable::Await(Waiter& waiter, DWORD index) {
    std::lock_guard guard(lock_);
    if (IsSignalledFor(waiter)) {
        Decide(waiter, index);
        return false;
    }
    waiting_.push_back({&waiter, index});
    return true;
}

void Waitable::Forget(const Waiter& waiter) {
    std::lock_guard guard(lock_);
    std::erase_if(waiting_, [&](const Waiting& waiting) { return waiting.waiter == &waiter; });
}

bool Waitable::Decide(Waiter& waiter, DWORD index) {
    // Code is read before Claim clears the abandoned mark: index 1 on an abandoned mutex gives
    // WAIT_ABANDONED_0 + 1.
    if (!waiter.Decide(index + Code())) return false;
    Claim(waiter);
    return true;
}

void Waitable::Release() {
    for (const Waiting& waiting : waiting_) {
        // Tested anew for each waiter, because a successful claim may have used up the signal.
        if (IsSignalledFor(*waiting.waiter)) Decide(*waiting.waiter, waiting.index);
    }
}

void Event::Set() {
    std::lock_guard guard(lock_);
    signalled_ = true;
    Release();
}

void Event::Reset() {
    std::lock_guard guard(lock_);
    signalled_ = false;
}

DWORD Mutex::Code() const {
    return abandoned_ ? WAIT_ABANDONED_0 : WAIT_OBJECT_0;
}

void Mutex::Claim(const Waiter& waiter) {
    owner_ = waiter.ThreadId();
    ++depth_;
    abandoned_ = false;
}

void Mutex::Obtained() {
    std::lock_guard guard(lock_);
    // Re-entrant claims raise the depth beyond 1 and must not list the mutex twice.
    if (depth_ == 1)
        ThreadState::Current().ownedMutexes.push_back(std::static_pointer_cast<Mutex>(shared_from_this()));
}

bool Mutex::ReleaseBy(DWORD threadId) {
    auto& owned = ThreadState::Current().ownedMutexes;
    std::lock_guard guard(lock_);
    if (depth_ == 0 || owner_ != threadId) return false;
    if (--depth_ > 0) return true;
    std::erase_if(owned, [this](const auto& mutex) { return mutex.get() == this; });
    Release();
    return true;
}

void Mutex::Abandon() {
    std::lock_guard guard(lock_);
    depth_ = 0;
    abandoned_ = true;
    Release();
}
