#pragma once

#include <deque>
#include <functional>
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

    void Post(std::function<void()> work);  // from any thread

    // Dispatches messages until `done` answers true; false when the time is up or a quit message came.
    bool RunUntil(const std::function<bool()>& done, DWORD milliseconds);

private:
    static LRESULT Dispatch(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
    void RunNext();

    HWND window_ = nullptr;
    std::mutex lock_;  // guards work_; nothing is called while it is held
    std::deque<std::function<void()>> work_;
};
