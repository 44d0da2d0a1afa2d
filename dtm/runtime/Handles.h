#pragma once

#include <functional>

#include "platform/system/Types.h"

// Owners of the platform's handles. Get gives the raw handle, for the wait functions.

class EventHandle {
public:
    enum Kind { AutoReset, ManualReset };

    explicit EventHandle(Kind kind, bool signalled = false);
    ~EventHandle();
    EventHandle(const EventHandle&) = delete;
    EventHandle& operator=(const EventHandle&) = delete;

    bool Set() const;
    bool Reset() const;
    bool IsSet() const;  // an auto-reset event loses its signal by this
    HANDLE Get() const { return handle_; }

private:
    const HANDLE handle_;
};

// Owned by the thread that waited for it, which may wait for it again.
class MutexHandle {
public:
    MutexHandle();
    ~MutexHandle();
    MutexHandle(const MutexHandle&) = delete;
    MutexHandle& operator=(const MutexHandle&) = delete;

    // True when the mutex was obtained, also from a thread that ended while it held it.
    bool Wait(DWORD milliseconds) const;
    bool Release() const;
    HANDLE Get() const { return handle_; }

private:
    const HANDLE handle_;
};

// A thread that was started here; it goes on when its handle is closed.
class ThreadHandle {
public:
    ThreadHandle() = default;
    ~ThreadHandle() { Close(); }
    ThreadHandle(const ThreadHandle&) = delete;
    ThreadHandle& operator=(const ThreadHandle&) = delete;

    // Runs `work` on a new thread, whose exit code is its result. False when the thread cannot start. Nothing
    // guards `work`: it catches its own exceptions.
    bool Begin(std::function<unsigned()> work);

    bool IsValid() const { return handle_ != nullptr; }
    bool Close();  // false when there is none
    HANDLE Get() const { return handle_; }
    DWORD GetId() const { return id_; }

private:
    HANDLE handle_ = nullptr;
    DWORD id_ = 0;
};
