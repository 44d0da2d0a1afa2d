/*
 * Queues state changes and hands them to subscribed observers one at a time. Add stores a change
 * and Notify drains the queue, with Tell finding the matching subscriptions for each one. The lock
 * is left around every observer call, so an observer may subscribe, unsubscribe or add further
 * changes from inside it.
 */
#include "dtm/object/StateTracker.h"

#include <vector>

#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/IdGenerator.h"

ULONG CStateTracker::SubscribeTransition(DtmState from, DtmState to, IStateObserver* observer) {
    return Subscribe({from, to, observer});
}

ULONG CStateTracker::SubscribeState(DtmState to, IStateObserver* observer) {
    return Subscribe({std::nullopt, to, observer});
}

ULONG CStateTracker::Subscribe(const Subscription& subscription) {
    const ULONG cookie = CIdGenerator::GetId();
    std::lock_guard lock(lock_);
    subscriptions_[cookie] = subscription;
    return cookie;
}

void CStateTracker::Unsubscribe(ULONG cookie) {
    std::lock_guard lock(lock_);
    subscriptions_.erase(cookie);
}

void CStateTracker::Clear() {
    std::lock_guard lock(lock_);
    subscriptions_.clear();
}

void CStateTracker::Add(DtmState oldState, DtmState newState, const std::wstring& info) {
    std::lock_guard lock(lock_);
    changes_.push_back({oldState, newState, info});
}

void CStateTracker::Notify() {
    std::unique_lock lock(lock_);
    // Returning loses nothing: the draining call checks for an empty queue and resets notifying_
    // under one hold of the lock, so it still sees whatever was added before.
    if (notifying_) return;
    notifying_ = true;
    while (!changes_.empty()) {
        const Change change = std::move(changes_.front());
        changes_.pop_front();
        lock.unlock();
        LogFailures({}, [&] { Tell(change); });
        lock.lock();
    }
    notifying_ = false;
}

void CStateTracker::Tell(const Change& change) {
    std::vector<ULONG> cookies;
    {
        std::lock_guard lock(lock_);
        for (const auto& [cookie, subscription] : subscriptions_) {
            // Without a from state the old state is compared with itself, so only the new state
            // decides.
            const bool matches = subscription.to == change.newState &&
                                 subscription.from.value_or(change.oldState) == change.oldState;
            if (matches && subscription.observer) cookies.push_back(cookie);
        }
    }
    for (const ULONG cookie : cookies) {
        IStateObserver* observer = nullptr;
        {
            std::lock_guard lock(lock_);
            // Looked up again because an observer told earlier in this loop may have ended this
            // subscription.
            const auto found = subscriptions_.find(cookie);
            if (found != subscriptions_.end()) observer = found->second.observer;
        }
        if (observer) {
            LogFailures({}, [&] { observer->OnStateChanged(change.oldState, change.newState, change.info); });
        }
    }
}
