#include "dtm/runtime/ProgressTicker.h"

#include <algorithm>
#include <utility>

#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/ComApartment.h"
#include "dtm/runtime/IDTMNotification.h"
#include "dtm/runtime/PumpingWait.h"
#include "platform/system/Clock.h"

bool CProgressTicker::Initialize(IDTMNotification* sink, std::function<void()> finished, bool show) {
    std::lock_guard lock(lock_);
    run_.sink = sink;
    run_.finished = std::move(finished);
    run_.show = show;
    if (state_ != State::NotInitialized) return true;
    terminating_ = false;
    if (!thread_.Begin([this] { return RunThread(), 0u; })) return false;
    state_ = State::Idle;
    return true;
}

void CProgressTicker::Terminate() {
    {
        std::lock_guard lock(lock_);
        if (state_ == State::NotInitialized) return;
        terminating_ = true;
        changed_.NotifyAll();
    }
    WaitForSingleObjectPumping(thread_.Get(), INFINITE);
    thread_.Close();
    std::lock_guard lock(lock_);
    state_ = State::NotInitialized;
}

bool CProgressTicker::RunProgress(DWORD interval, LONG step, const std::wstring& title) {
    return Start(State::RunningInSteps, interval, step, 0, title);
}

bool CProgressTicker::RunProgressFor(DWORD interval, DWORD duration, const std::wstring& title) {
    return Start(State::RunningForTime, interval, 0, duration, title);
}

bool CProgressTicker::Start(State state, DWORD interval, LONG step, DWORD duration,
                            const std::wstring& title) {
    std::lock_guard lock(lock_);
    if (state_ == State::NotInitialized) {
        throw CBaseException(FormatSourceLocation(), ErrorCode::NotInitialized);
    }
    if (step > 100) {
        throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidArgument,
                             L"dwPercentStep=" + std::to_wstring(step));
    }
    if (IsRunning() || terminating_ || duration == INFINITE) return false;
    run_.interval = interval;
    run_.step = step;
    run_.duration = duration;
    run_.title = title;
    stopping_ = false;
    state_ = state;
    ended_ = std::make_shared<EventHandle>(EventHandle::ManualReset);
    changed_.NotifyAll();
    return true;
}

CProgressTicker::State CProgressTicker::Stop(bool pumpMessages) {
    std::shared_ptr<EventHandle> ended;
    {
        std::lock_guard lock(lock_);
        if (!IsRunning()) return state_;
        stopping_ = true;
        changed_.NotifyAll();
        ended = ended_;
    }
    if (pumpMessages)
        WaitForSingleObjectPumping(ended->Get(), INFINITE);
    else
        WaitForSingleObject(ended->Get(), INFINITE);
    return GetState();
}

CProgressTicker::State CProgressTicker::GetState() {
    std::lock_guard lock(lock_);
    return state_;
}

void CProgressTicker::RunThread() {
    const ComApartment apartment;
    std::unique_lock lock(lock_);
    for (;;) {
        changed_.WaitUntil(lock, Deadline(INFINITE), [this] { return terminating_ || IsRunning(); });
        if (!IsRunning()) return;
        const Run run = run_;
        const bool inSteps = state_ == State::RunningInSteps;
        lock.unlock();
        LogFailures(L"", [&] {
            run.sink->SignalProgress(run.title, 0, run.show);
            inSteps ? RunInSteps(run) : RunForTime(run);
        });
        LogFailures(L"", [&] { run.sink->SignalProgress(run.title, 100, false); });
        lock.lock();
        state_ = State::Idle;
        std::exchange(ended_, nullptr)->Set();
    }
}

bool CProgressTicker::WaitForEnd(DWORD milliseconds) {
    std::unique_lock lock(lock_);
    return changed_.WaitUntil(lock, Deadline(milliseconds), [this] { return stopping_ || terminating_; });
}

void CProgressTicker::RunInSteps(const Run& run) {
    LONG percentage = 0;
    while (!WaitForEnd(run.interval)) {
        if (percentage == 100) percentage = 0;
        percentage = std::min(percentage + run.step, LONG{100});
        run.sink->SignalProgress(run.title, static_cast<SHORT>(percentage), run.show);
    }
}

void CProgressTicker::RunForTime(const Run& run) {
    const DWORD start = GetTickCount();
    DWORD elapsed = 0;
    while (!WaitForEnd(std::min(run.interval, run.duration - elapsed))) {
        elapsed = GetTickCount() - start;
        if (elapsed >= run.duration) {
            if (run.finished) run.finished();
            return;
        }
        const ULONGLONG percentage = (ULONGLONG{elapsed} * 100 + run.duration / 2) / run.duration;
        run.sink->SignalProgress(run.title, static_cast<SHORT>(percentage), run.show);
    }
}
