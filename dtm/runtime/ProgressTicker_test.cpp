#include "dtm/runtime/ProgressTicker.h"

#include <condition_variable>
#include <gtest/gtest.h>
#include <mutex>
#include <thread>
#include <vector>

#include "dtm/runtime/FailureOf.h"
#include "dtm/runtime/IDTMNotification.h"
#include "dtm/runtime/PumpingWait.h"

namespace {

struct Report {
    std::wstring title;
    int percentage;
    bool show;
    bool operator==(const Report&) const = default;
    friend void PrintTo(const Report& report, std::ostream* out) {
        *out << report.percentage << (report.show ? " shown" : " hidden");
    }
};

// Hears of progress only.
class Frame : public IDTMNotification {
public:
    void SignalProgress(const std::wstring& title, SHORT percentage, bool show) override {
        std::lock_guard lock(lock_);
        reports_.push_back({title, percentage, show});
        changed_.notify_all();
    }
    // Waits until there are so many reports and takes them all.
    std::vector<Report> Take(std::size_t count) {
        std::unique_lock lock(lock_);
        changed_.wait(lock, [&] { return reports_.size() >= count; });
        return std::exchange(reports_, {});
    }

    void SignalParameterChanged() override {}
    bool SignalSaveRequest() override { return false; }
    void SignalFunctionChanged() override {}
    void SignalFunctionFinished(const std::wstring&, bool) override {}
    void SingalApplicationClosed(const std::wstring&) override {}
    void SignalPreparedToRelease() override {}
    void SignalScanResponse(const std::wstring&, const std::wstring&) override {}
    void SignalError(const std::wstring&) override {}
    void SignalOnlineStateChanged(bool) override {}
    void SignalPreparedToReleaseCommunication() override {}
    void SignalUploadFinished(const std::wstring&, bool) override {}
    void SignalDownloadFinished(const std::wstring&, bool) override {}
    void SignalPrint(LONG, bool) override {}
    bool SignalAuditTrailTransaction(bool) override { return false; }
    void SignalAuditTrailEvent(const std::wstring&) override {}
    void SignalExplorerView1(const std::wstring&, const std::wstring&) override {}
    void SignalExplorerView4(const std::wstring&, const std::wstring&) override {}
    void SignalExplorerView3(const std::wstring&, const std::wstring&) override {}

private:
    std::mutex lock_;
    std::condition_variable changed_;
    std::vector<Report> reports_;
};

}  // namespace

TEST(ProgressTicker, CyclesInStepsUntilItIsStopped) {
    Frame frame;
    CProgressTicker ticker;
    EXPECT_EQ(FailureOf([&] { ticker.RunProgress(1, 10, L""); }), L"528");
    ASSERT_TRUE(ticker.Initialize(&frame, {}, true));
    EXPECT_EQ(FailureOf([&] { ticker.RunProgress(1, 101, L""); }), L"551 dwPercentStep=101");
    EXPECT_EQ(ticker.Stop(false), CProgressTicker::State::Idle) << "nothing to stop";

    for (const wchar_t* title : {L"First", L"Second"}) {
        EXPECT_TRUE(ticker.RunProgress(1, 40, title));
        EXPECT_FALSE(ticker.RunProgress(1, 40, L"Refused"));
        std::vector<Report> reports = frame.Take(5);
        reports.resize(5);
        EXPECT_EQ(reports, (std::vector<Report>{{title, 0, true},
                                                {title, 40, true},
                                                {title, 80, true},
                                                {title, 100, true},
                                                {title, 40, true}}));
        EXPECT_EQ(ticker.Stop(true), CProgressTicker::State::Idle);
        EXPECT_EQ(frame.Take(1).back(), (Report{title, 100, false}));
    }
}

TEST(ProgressTicker, RunsForATime) {
    Frame frame;
    CProgressTicker ticker;
    const EventHandle finished(EventHandle::AutoReset);
    ASSERT_TRUE(ticker.Initialize(
        &frame, [&] { finished.Set(); }, true));
    EXPECT_FALSE(ticker.RunProgressFor(20, INFINITE, L"Upload"));

    ASSERT_TRUE(ticker.RunProgressFor(20, 50, L"Upload"));
    EXPECT_TRUE(WaitForSingleObjectPumping(finished.Get(), 10000));
    const std::vector<Report> reports = frame.Take(3);
    EXPECT_EQ(reports.front(), (Report{L"Upload", 0, true}));
    for (std::size_t i = 1; i + 1 < reports.size(); ++i) {
        EXPECT_GT(reports[i].percentage, reports[i - 1].percentage);
    }

    ASSERT_EQ(ticker.Stop(false), CProgressTicker::State::Idle);
    ASSERT_TRUE(ticker.RunProgressFor(1, 100000, L"Cut short"));
    ticker.Terminate();
    EXPECT_EQ(ticker.GetState(), CProgressTicker::State::NotInitialized);
    EXPECT_EQ(frame.Take(2).back(), (Report{L"Cut short", 100, false}));
    EXPECT_NE(WaitForSingleObject(finished.Get(), 0), WAIT_OBJECT_0);
    EXPECT_TRUE(ticker.Initialize(&frame, {}, true)) << "again";
}

TEST(ProgressTicker, AStopDoesNotWaitForTheRunThatAnotherThreadStartsNext) {
    Frame frame;
    CProgressTicker ticker;
    ASSERT_TRUE(ticker.Initialize(&frame, {}, true));
    for (int round = 0; round < 50; ++round) {
        ASSERT_TRUE(ticker.RunProgress(1000, 10, L""));
        const EventHandle stopped(EventHandle::ManualReset);
        std::thread other([&] {
            ticker.Stop(false);
            stopped.Set();
        });
        ticker.Stop(false);
        EXPECT_TRUE(ticker.RunProgress(1000, 10, L""));
        const bool ended = WaitForSingleObject(stopped.Get(), 2000) == WAIT_OBJECT_0;
        ticker.Stop(false);
        other.join();
        ASSERT_TRUE(ended) << "round " << round;
    }
}

TEST(ProgressTicker, TakesNoRunThatItCannotBeginAnyMore) {
    Frame frame;
    for (int round = 0; round < 50; ++round) {
        CProgressTicker ticker;
        ASSERT_TRUE(ticker.Initialize(&frame, {}, true));
        std::thread ending([&] { ticker.Terminate(); });
        const std::wstring failure = FailureOf([&] {
            for (;;) ticker.RunProgress(1000, 10, L"");
        });
        ending.join();
        EXPECT_EQ(failure, L"528");
        EXPECT_EQ(ticker.Stop(false), CProgressTicker::State::NotInitialized) << "without a wait";
    }
}
