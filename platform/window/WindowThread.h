#pragma once

#include "platform/window/HookChain.h"
#include "platform/window/InputQueue.h"
#include "platform/window/PaintQueue.h"
#include "platform/window/TimerQueue.h"

// What the layer keeps for each thread with windows; only that thread touches it. For the files of this
// folder.
struct WindowThread {
    // Made on first use. With the thread go the windows that it has left behind, without a message.
    static WindowThread& Current();

    WindowThread();
    ~WindowThread();
    WindowThread(const WindowThread&) = delete;
    WindowThread& operator=(const WindowThread&) = delete;

    HWND focus = nullptr;
    HCURSOR cursor = nullptr;
    HookChain hooks;
    // Asked for messages in this order.
    InputQueue input;
    PaintQueue painting;
    TimerQueue timers;
};
