#pragma once

#include <mutex>
#include <pthread.h>

#include "platform/system/Deadline.h"

// A condition variable whose timed wait the thread sanitizer understands, and which no change of the
// calendar clock disturbs. (std::condition_variable has either the one or the other.)
class Condition {
public:
    Condition() {
        pthread_condattr_t attributes;
        pthread_condattr_init(&attributes);
        pthread_condattr_setclock(&attributes, CLOCK_MONOTONIC);
        pthread_cond_init(&condition_, &attributes);
        pthread_condattr_destroy(&attributes);
    }
    ~Condition() { pthread_cond_destroy(&condition_); }
    Condition(const Condition&) = delete;
    Condition& operator=(const Condition&) = delete;

    void NotifyAll() { pthread_cond_broadcast(&condition_); }

    // Returns `ready()`, which is asked with the lock held; false when the time is over.
    template <class Ready>
    bool WaitUntil(std::unique_lock<std::mutex>& lock, const Deadline& deadline, Ready ready) {
        while (!ready()) {
            if (deadline.HasPassed()) return false;
            if (deadline.IsInfinite()) {
                pthread_cond_wait(&condition_, lock.mutex()->native_handle());
            } else {
                const auto time = deadline.SinceStartOfClock().count();
                const timespec until{time / 1'000'000'000, time % 1'000'000'000};
                pthread_cond_timedwait(&condition_, lock.mutex()->native_handle(), &until);
            }
        }
        return true;
    }

private:
    pthread_cond_t condition_;
};
