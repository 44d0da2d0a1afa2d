/*
 * Lets a thread sleep until one decision is made for it, by a signal, a readable descriptor or the
 * deadline. Begin opens a wait, the first decision closes it, and Sleep returns its code. Without
 * a descriptor to watch, or while one is being served, the thread sleeps on a condition; otherwise
 * it polls, and Decide wakes it through an eventfd.
 */
#include "platform/system/Waiter.h"

#include <climits>
#include <poll.h>
#include <sys/eventfd.h>
#include <system_error>
#include <unistd.h>

#include "platform/system/Wait.h"

Waiter::~Waiter() {
    if (wakeUp_ >= 0) close(wakeUp_);
}

void Waiter::Begin() {
    std::lock_guard guard(lock_);
    decided_ = false;
}

bool Waiter::Decide(DWORD code) {
    std::lock_guard guard(lock_);
    if (decided_) return false;
    decided_ = true;
    code_ = code;
    if (polling_) {
        eventfd_write(wakeUp_, 1);
    } else {
        decision_.NotifyAll();
    }
    return true;
}

DWORD Waiter::Sleep(const Deadline& deadline) {
    std::unique_lock lock(lock_);
    if (descriptor_ >= 0 && !serving_) {
        if (!decided_ && !deadline.HasPassed()) Poll(lock, deadline);
    } else {
        decision_.WaitUntil(lock, deadline, [this] { return decided_; });
    }
    if (!decided_) {
        // Closes the wait under the same lock, so a signal that comes later is refused and stays
        // with its object.
        decided_ = true;
        code_ = WAIT_TIMEOUT;
    }
    return code_;
}

// Sleeps until there is a decision, which may be that the descriptor is readable, or the time is over.
void Waiter::Poll(std::unique_lock<std::mutex>& lock, const Deadline& deadline) {
    polling_ = true;
    while (!decided_ && !deadline.HasPassed()) {
        lock.unlock();
        pollfd watched[] = {{descriptor_, POLLIN, 0}, {wakeUp_, POLLIN, 0}};
        const DWORD milliseconds = deadline.Remaining();
        // A remainder above INT_MAX, such as INFINITE, becomes -1, which means no limit to poll.
        const int ready = poll(watched, 2, milliseconds > INT_MAX ? -1 : static_cast<int>(milliseconds));
        eventfd_t count;
        // Empties the counter, or the next poll would return at once.
        if (ready > 0 && watched[1].revents) eventfd_read(wakeUp_, &count);
        lock.lock();
        // A decision made meanwhile wins over the descriptor.
        if (ready > 0 && watched[0].revents && !decided_) {
            decided_ = true;
            code_ = descriptorReady;
        }
    }
    polling_ = false;
}

void Waiter::Watch(int descriptor, std::function<void()> readable) {
    if (descriptor >= 0 && wakeUp_ < 0) {
        wakeUp_ = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
        if (wakeUp_ < 0) throw std::system_error(errno, std::generic_category(), "eventfd");
    }
    descriptor_ = descriptor;
    readable_ = std::move(readable);
}

void Waiter::ServeDescriptor() {
    struct Serving {
        explicit Serving(bool& flag) : flag(flag) { flag = true; }
        ~Serving() { flag = false; }
        bool& flag;
    } serving(serving_);
    const auto readable = readable_;  // it may end the watch
    if (readable) readable();
}
