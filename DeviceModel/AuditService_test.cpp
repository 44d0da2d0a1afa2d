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
    audit.LogEvent(L"early", false);
    audit.Start();
    audit.LogEvent(L"outside", false);
    audit.LogEvent(L"first", true);
    audit.LogEvent(L"second", true);
    EXPECT_THAT(frame.events, IsEmpty());

    EXPECT_TRUE(audit.BeginTransaction());
    audit.LogStandardEvent(L"now");
    audit.CommitCachedEvents();
    audit.CommitCachedEvents();
    EXPECT_TRUE(audit.EndTransaction());
    EXPECT_THAT(frame.events, ElementsAre(L"begin", L"now", L"first", L"second", L"end"));
}

TEST_F(AuditServiceTest, DropsTheCacheWhenItCannotBeSent) {
    audit.LogEvent(L"event", true);
    audit.CommitCachedEvents();  // not started
    audit.Start();
    audit.LogEvent(L"event", true);
    audit.DiscardCachedEvents();
    audit.LogEvent(L"event", true);
    audit.CommitCachedEvents();  // no transaction
    frame.keepsAuditTrail = false;
    EXPECT_FALSE(audit.BeginTransaction());
    EXPECT_THAT(frame.events, IsEmpty());
}

TEST_F(AuditServiceTest, TakesEventsOfSeveralThreads) {
    audit.Start();
    std::vector<std::jthread> threads;
    for (int i = 0; i < 3; ++i) {
        threads.emplace_back([&] {
            for (int n = 0; n < 200; ++n) audit.LogEvent(L"event", true);
        });
    }
    for (int n = 0; n < 50; ++n) audit.DiscardCachedEvents();
    threads.clear();
    audit.DiscardCachedEvents();
}
