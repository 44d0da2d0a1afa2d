#pragma once

#include <deque>
#include <map>
#include <mutex>
#include <optional>
#include <string>

#include "dtm/object/IStateObserver.h"
#include "platform/system/Types.h"

// Tells observers of the changes of one state machine, in the order in which they happened, whatever thread
// made them. Observers are told in the order of their subscriptions.
class CStateTracker {
public:
    // The cookie ends the subscription; every one in the process is different.
    ULONG SubscribeTransition(DtmState from, DtmState to, IStateObserver* observer);
    ULONG SubscribeState(DtmState to, IStateObserver* observer);
    // An observer that another thread is telling at this moment still hears that change.
    void Unsubscribe(ULONG cookie);
    void Clear();

    // Queues a change; called while the state is still locked.
    void Add(DtmState oldState, DtmState newState, const std::wstring& info);
    // Tells the observers of everything queued, unless another call is doing so already.
    void Notify();

private:
    struct Subscription {
        std::optional<DtmState> from;
        DtmState to;
        IStateObserver* observer;
    };
    struct Change {
        DtmState oldState;
        DtmState newState;
        std::wstring info;
    };

    ULONG Subscribe(const Subscription& subscription);
    void Tell(const Change& change);

    std::mutex lock_;  // guards all below; nothing is called and no lock taken inside it
    std::map<ULONG, Subscription> subscriptions_;
    std::deque<Change> changes_;
    bool notifying_ = false;
};
