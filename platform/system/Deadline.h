#pragma once

#include <algorithm>
#include <chrono>

#include "platform/system/Types.h"

// The end of a time-out in milliseconds; INFINITE never passes.
class Deadline {
public:
    explicit Deadline(DWORD milliseconds)
        : time_(milliseconds == INFINITE
                    ? Time::max()
                    : std::chrono::steady_clock::now() + std::chrono::milliseconds(milliseconds)) {}

    bool IsInfinite() const { return time_ == Time::max(); }
    bool HasPassed() const { return !IsInfinite() && std::chrono::steady_clock::now() >= time_; }

    // What is left, rounded up.
    DWORD Remaining() const {
        if (IsInfinite()) return INFINITE;
        const auto left =
            std::chrono::ceil<std::chrono::milliseconds>(time_ - std::chrono::steady_clock::now());
        return static_cast<DWORD>(std::max<std::int64_t>(left.count(), 0));
    }

    std::chrono::nanoseconds SinceStartOfClock() const { return time_.time_since_epoch(); }

    friend auto operator<=>(const Deadline&, const Deadline&) = default;

private:
    using Time = std::chrono::steady_clock::time_point;
    Time time_;
};
