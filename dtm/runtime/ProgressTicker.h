#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <string>

#include "dtm/runtime/Handles.h"
#include "platform/system/Condition.h"

class IDTMNotification;

// Shows the frame progress for work whose real progress nobody knows: reports from a thread of its own, with
// an apartment of its own, until it is stopped. A run begins with a report of 0 and ends with one of 100 that
// takes the indication away.
class CProgressTicker {
public:
    enum class State { RunningForTime = 0, RunningInSteps = 1, NotInitialized = 2, Idle = 3 };

    CProgressTicker() = default;
    ~CProgressTicker() { Terminate(); }
    CProgressTicker(const CProgressTicker&) = delete;
    CProgressTicker& operator=(const CProgressTicker&) = delete;

    // Starts the thread unless it runs; false when it cannot start. The sink outlives the thread. `finished`,
    // which may be empty, is called on the thread when a timed run has reached its duration; it must not stop
    // or end this ticker, which would wait for itself. New values hold from the next run on.
    bool Initialize(IDTMNotification* sink, std::function<void()> finished, bool show);
    // Ends a run and the thread, and pumps the caller's messages meanwhile. From then on no run can start.
    void Terminate();

    // Both take milliseconds, answer false while a run is on or the ticker ends, and throw NotInitialized
    // before Initialize. Adds `step` percent in each interval and begins again after 100. Throws
    // InvalidArgument for a step above 100.
    bool RunProgress(DWORD interval, LONG step, const std::wstring& title);
    // Reaches 100 percent after `duration`; false also for INFINITE.
    bool RunProgressFor(DWORD interval, DWORD duration, const std::wstring& title);

    // Ends the present run and returns when it has ended, whoever starts another one meanwhile. The caller
    // holds nothing that the sink needs.
    State Stop(bool pumpMessages);
    State GetState();

private:
    struct Run {
        IDTMNotification* sink = nullptr;
        std::function<void()> finished;
        bool show = true;
        DWORD interval = 0;
        LONG step = 0;
        DWORD duration = 0;
        std::wstring title;
    };

    bool IsRunning() const { return state_ == State::RunningForTime || state_ == State::RunningInSteps; }
    bool Start(State state, DWORD interval, LONG step, DWORD duration, const std::wstring& title);
    void RunThread();
    void RunInSteps(const Run& run);
    void RunForTime(const Run& run);
    bool WaitForEnd(DWORD milliseconds);  // true when the run is to end

    // For the members below. No other lock is taken inside it, and reports are made outside.
    std::mutex lock_;
    Condition changed_;
    State state_ = State::NotInitialized;
    Run run_;  // the thread works on a copy
    bool stopping_ = false;
    bool terminating_ = false;

    std::shared_ptr<EventHandle> ended_;  // of the present run; empty while there is none
    ThreadHandle thread_;
};
