/*
 * Runs the audit service against a frame that notes what it receives, and compares the notes with
 * the expected order. The cases cover the need for a start and a transaction, the fate of cached
 * events by data set, the loss of events that cannot be sent, and use from several threads.
 */
#include "DeviceModel/AuditService.h"

#include <thread>

#include "DeviceModel/ServiceTest.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class AuditServiceTest : public testing::Test {
protected:
    CCommonServices services;
    NotedFrame frame;
    CAuditService audit{services, frame};
};

}  // namespace

TEST_F(AuditServiceTest, SendsEventsInsideATransactionOnly) {
    EXPECT_FALSE(audit.BeginTransaction());  // not started yet
    audit.LogEvent(L"early");
    audit.Start();
    audit.LogEvent(L"outside");
    audit.CacheEvent(L"first", 0);
    audit.CacheEvent(L"second", 0);
    EXPECT_THAT(frame.events, IsEmpty());

    EXPECT_TRUE(audit.BeginTransaction());
    audit.LogStandardEvent(L"now");
    audit.CommitCachedEvents();
    // The second commit finds an empty cache, so first and second appear once each below.
    audit.CommitCachedEvents();
    EXPECT_TRUE(audit.EndTransaction());
    EXPECT_THAT(frame.events, ElementsAre(L"begin", L"now", L"first", L"second", L"end"));
}

TEST_F(AuditServiceTest, TellsOnlyEditsThatHold) {
    constexpr LONG offline = 1;
    constexpr LONG userParameters = 10;
    audit.Start();
    EXPECT_TRUE(audit.BeginTransaction());
    audit.CacheEvent(L"valve command", 0);
    audit.CacheEvent(L"applied", offline);
    audit.AcceptCachedEvents(offline);
    // Cached after the accept, so it still has number 1 and the discard removes it, while applied
    // has number 0 by now.
    audit.CacheEvent(L"dropped", offline);
    audit.CacheEvent(L"applied later", userParameters);
    audit.DiscardCachedEvents(offline);
    // Sends the two events numbered 0; applied later waits under 10 for its own accept.
    audit.CommitCachedEvents();
    audit.AcceptCachedEvents(userParameters);
    audit.CommitCachedEvents();
    EXPECT_THAT(frame.events, ElementsAre(L"begin", L"valve command", L"applied", L"applied later"));
}

TEST_F(AuditServiceTest, DropsTheCacheWhenItCannotBeSent) {
    audit.CacheEvent(L"event", 0);
    audit.CommitCachedEvents();  // not started
    audit.Start();
    audit.CacheEvent(L"event", 0);
    audit.CommitCachedEvents();  // no transaction
    frame.keepsAuditTrail = false;
    EXPECT_FALSE(audit.BeginTransaction());
    EXPECT_THAT(frame.events, IsEmpty());
}

TEST_F(AuditServiceTest, TakesEventsOfSeveralThreads) {
    constexpr LONG offline = 1;
    audit.Start();
    // The threads join when this vector goes out of scope, before the fixture destroys the service
    // they use.
    std::vector<std::jthread> threads;
    for (int i = 0; i < 3; ++i) {
        threads.emplace_back([&] {
            for (int n = 0; n < 200; ++n) audit.CacheEvent(L"event", offline);
        });
    }
    for (int n = 0; n < 50; ++n) audit.DiscardCachedEvents(offline);
}
