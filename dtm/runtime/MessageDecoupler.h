#pragma once

#include <deque>
#include <functional>
#include <mutex>

#include "platform/window/Message.h"

// A hidden window through which any thread has work done later on the thread that created it, outside of
// whatever call asked for it.
class CMessageDecoupler {
public:
    CMessageDecoupler() = default;
    ~CMessageDecoupler();  // on the creating thread; ends the window without calling `released`
    CMessageDecoupler(const CMessageDecoupler&) = delete;
    CMessageDecoupler& operator=(const CMessageDecoupler&) = delete;

    // `released` is called once, on this thread, when the window has gone. It may destroy the decoupler, and
    // so may posted work.
    bool CreateHiddenWindow(std::function<void()> released);

    // From any thread; false when there is no window. Work is done in the order of posting; what is left when
    // the window goes is dropped.
    bool PostMessage(std::function<void()> work);
    // Ends the window as a message of its thread.
    bool PostReleaseMessage();

private:
    class HiddenWindow;

    void RunNext();
    void WindowClosed();

    HiddenWindow* hiddenWindow_ = nullptr;  // destroys itself; used on the creating thread only
    std::function<void()> released_;

    std::mutex lock_;  // for the members below; messages are posted inside it, and nothing is called
    HWND window_ = nullptr;
    std::deque<std::function<void()>> work_;
};
