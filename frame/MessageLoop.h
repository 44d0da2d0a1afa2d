#pragma once

#include <deque>
#include <functional>
#include <map>
#include <mutex>

#include "platform/system/Types.h"

// The frame's message loop, and work that waits for it. Posted work runs wherever the thread dispatches
// messages, so also while a DTM pumps them in the middle of a call.
class MessageLoop {
public:
    MessageLoop();
    ~MessageLoop();
    MessageLoop(const MessageLoop&) = delete;
    MessageLoop& operator=(const MessageLoop&) = delete;

    // From any thread; the work waits for so many milliseconds.
    void Post(std::function<void()> work, DWORD delay = 0);

    // Dispatches messages until `done` answers true; false when the time is up or a quit message came.
    bool RunUntil(const std::function<bool()>& done, DWORD milliseconds);

private:
    static LRESULT Dispatch(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
    void RunNext();
    void RunDelayed(std::uintptr_t timer);

    HWND window_ = nullptr;
    std::map<std::uintptr_t, std::function<void()>> delayed_;  // by timer; the loop's thread only
    std::uintptr_t lastTimer_ = 0;
    std::mutex lock_;  // guards work_; nothing is called while it is held
    std::deque<std::function<void()>> work_;
};
