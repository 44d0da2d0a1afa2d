#include "dtm/object/DTMStateMachine.h"

#include <functional>
#include <gtest/gtest.h>
#include <thread>
#include <utility>
#include <vector>

#include "dtm/runtime/BaseException.h"

namespace {

using enum DtmState;

struct Observer : IStateObserver {
    void OnStateChanged(DtmState oldState, DtmState newState, const std::wstring&) override {
        changes.emplace_back(oldState, newState);
        if (reaction) std::exchange(reaction, nullptr)();
    }
    std::vector<std::pair<DtmState, DtmState>> changes;
    std::function<void()> reaction;
};

}  // namespace

TEST(DTMStateMachine, RefusesWhatMayNotFollow) {
    CDTMStateMachine machine;
    EXPECT_THROW(machine.SetState(Running), CBaseException);
    EXPECT_EQ(machine.GetState(), Up);
    EXPECT_FALSE(machine.IsConditionAllowed(DtmOperation::DtmParameter));
    machine.SetState(Configured, StateChange::Forced);
    EXPECT_TRUE(machine.IsConditionAllowed(DtmOperation::DtmParameter));
    EXPECT_FALSE(machine.IsConditionAllowed(static_cast<DtmOperation>(999)));
}

TEST(DTMStateMachine, TellsChangesInTheirOrderWhenAnObserverChangesTheState) {
    CDTMStateMachine machine;
    machine.SetState(CommunicationSet, StateChange::Forced);
    Observer first;
    Observer second;
    first.reaction = [&] { machine.SetState(CommunicationSet); };
    for (Observer* observer : {&first, &second}) {
        machine.GetTracker().SubscribeState(GoingOnline, observer);
        machine.GetTracker().SubscribeTransition(GoingOnline, CommunicationSet, observer);
    }
    machine.SetState(GoingOnline);
    const std::vector<std::pair<DtmState, DtmState>> changes = {{CommunicationSet, GoingOnline},
                                                                {GoingOnline, CommunicationSet}};
    EXPECT_EQ(first.changes, changes);
    EXPECT_EQ(second.changes, changes);
}

TEST(DTMStateMachine, TellsNobodyWhoHasLeftInTheMeantime) {
    CDTMStateMachine machine;
    Observer first;
    Observer second;
    machine.GetTracker().SubscribeState(NewCreated, &first);
    const ULONG cookie = machine.GetTracker().SubscribeState(NewCreated, &second);
    first.reaction = [&] { machine.GetTracker().Unsubscribe(cookie); };
    machine.SetState(NewCreated);
    EXPECT_EQ(first.changes.size(), 1u);
    EXPECT_TRUE(second.changes.empty());
}

// Every change that is told begins where the one before it has ended.
TEST(DTMStateMachine, KeepsTheOrderOfChangesFromSeveralThreads) {
    CDTMStateMachine machine;
    machine.SetState(Online, StateChange::Forced);
    Observer observer;
    for (const DtmState state : {Online, GoingOffline}) machine.GetTracker().SubscribeState(state, &observer);
    std::vector<std::jthread> threads;
    for (int i = 0; i < 4; ++i) {
        threads.emplace_back([&] {
            for (int turn = 0; turn < 500; ++turn)
                machine.SetState(turn % 2 ? Online : GoingOffline, StateChange::Forced);
        });
    }
    threads.clear();
    machine.GetTracker().Notify();
    DtmState state = Online;
    for (const auto& [oldState, newState] : observer.changes) {
        ASSERT_EQ(oldState, state);
        state = newState;
    }
    EXPECT_EQ(state, machine.GetState());
}
