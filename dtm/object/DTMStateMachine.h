#pragma once

#include <atomic>
#include <mutex>
#include <string>

#include "dtm/object/DtmState.h"
#include "dtm/object/StateTracker.h"

// Holds the state of one DTM object and knows which state may follow and which operation is allowed in it.
// Reached through IDTMStatus, which turns its refusals into exceptions.
class CDTMStateMachine {
public:
    DtmState GetState() const { return state_; }
    bool IsConditionAllowed(DtmOperation operation) const;
    bool IsTransitionAllowed(DtmState newState) const;
    bool IsCommunicating() const { return IsCommunicatingState(state_); }

    // Throws InvalidStateTransition when the state may not follow, unless forced. The observers are told on
    // the calling thread, after the change.
    void SetState(DtmState newState, StateChange change = StateChange::Checked,
                  const std::wstring& info = {});
    CStateTracker& GetTracker() { return tracker_; }

    // While a release or a deletion runs, nothing is started and no other state begun; reading goes on.
    static bool IsAllowedDuringRelease(DtmOperation operation);
    static bool IsCommunicatingState(DtmState state);
    static std::wstring GetStateName(DtmState state);
    static std::wstring GetConditionName(DtmOperation operation);

private:
    std::atomic<DtmState> state_ = DtmState::Up;
    std::mutex lock_;  // guards the change of state_; the tracker's lock may be taken inside it
    CStateTracker tracker_;
};
