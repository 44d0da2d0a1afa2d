#pragma once

#include <functional>
#include <string>

#include "dtm/runtime/Handles.h"
#include "platform/system/Thread.h"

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

    // Starts the thread unless it runs. `finished`, which may be empty, is called when a timed run has
    // reached its duration. A change of these values takes effect with the next run.
    bool Initialize(IDTMNotification* sink, std::function<void()> finished, bool show);
    void Terminate();

    // Both answer false while a run is on, throw 528 before Initialize, and take milliseconds.
    // Adds `step` percent in each interval and begins again after 100; throws 551 for a step above 100.
    bool RunProgress(DWORD interval, LONG step, const std::wstring& title);
    // Reaches 100 percent after `duration`.
    bool RunProgressFor(DWORD interval, DWORD duration, const std::wstring& title);

    // Ends the run and returns when it has ended.
    State Stop(bool pumpMessages);
    State GetState();
};
