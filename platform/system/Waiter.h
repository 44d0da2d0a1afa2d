#pragma once

#include <functional>
#include <mutex>

#include "platform/system/Condition.h"
#include "platform/system/Types.h"

// The place where one thread sleeps. What it waits for decides its wait once, with a result code; whoever
// comes later is refused and keeps the signal.
class Waiter {
public:
    explicit Waiter(DWORD threadId) : threadId_(threadId) {}
    ~Waiter();
    Waiter(const Waiter&) = delete;
    Waiter& operator=(const Waiter&) = delete;

    DWORD ThreadId() const { return threadId_; }

    // --- from any thread ---
    // False when the wait has been decided already.
    bool Decide(DWORD code);

    // --- on the thread itself ---
    void Begin();
    // The decision; WAIT_TIMEOUT at the deadline; `descriptorReady` when the watched descriptor is readable.
    DWORD Sleep(const Deadline& deadline);
    static constexpr DWORD descriptorReady = 0xFFFFFFFE;

    void Watch(int descriptor, std::function<void()> readable);
    void ServeDescriptor();

private:
    void Poll(std::unique_lock<std::mutex>& lock, const Deadline& deadline);

    const DWORD threadId_;

    // Guards the four members below; no other lock is taken inside it.
    std::mutex lock_;
    Condition decision_;
    bool decided_ = true;
    bool polling_ = false;
    DWORD code_ = 0;

    // Used by the thread itself, except that a decision wakes a polling thread through `wakeUp_`.
    int descriptor_ = -1;
    int wakeUp_ = -1;
    bool serving_ = false;
    std::function<void()> readable_;
};
