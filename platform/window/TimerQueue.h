#pragma once

#include <functional>
#include <vector>

#include "platform/window/Timer.h"

// The timers of one thread: a message for each that is due, when it is asked for.
class TimerQueue final : public MessageSource {
public:
    // Without a window: a timer of the layer, whose id is made here.
    std::uintptr_t Set(HWND window, std::uintptr_t id, UINT milliseconds,
                       std::function<void()> work = nullptr);
    bool Kill(HWND window, std::uintptr_t id);
    void RemoveOf(HWND window);
    void RunLayerTimer(std::uintptr_t id);

    bool Next(MSG& message, const MessageFilter& filter, bool remove) override;
    bool HasAny() override { return Due() == 0; }
    DWORD Due() override;

private:
    struct Timer {
        HWND window;
        std::uintptr_t id;
        UINT period;
        std::uint64_t due;
        std::function<void()> work;
    };

    std::vector<Timer> timers_;
    std::uintptr_t lastId_ = 0;
};
