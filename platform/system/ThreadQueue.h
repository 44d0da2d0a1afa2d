#pragma once

#include <functional>
#include <memory>

#include "platform/system/Types.h"

// The queue of one thread: posted messages, calls that other threads submit, and on-demand sources of
// messages (input, painting, timers) that the window layer registers. The platform's own functions for
// messages (PeekMessageW, PostMessageW, ...) stand in platform/window/Message.h and rest on this class.

struct MSG {
    HWND hwnd = nullptr;
    UINT message = 0;
    WPARAM wParam = 0;
    LPARAM lParam = 0;
    DWORD time = 0;
    POINT pt;
};

// Which messages a caller wants. A null window means every window and the thread's own messages.
struct MessageFilter {
    HWND window = nullptr;
    UINT first = 0;
    UINT last = 0;  // first and last 0: every message
    std::function<bool(HWND wanted, HWND window)> includes;  // true when `window` is `wanted` or inside it

    bool Matches(const MSG& message) const;
};

// Makes messages when they are asked for: they come after the posted ones, in the order of registration.
class MessageSource {
public:
    virtual ~MessageSource() = default;
    // Fills `message` with the next one that passes the filter; it stays pending unless `remove`.
    virtual bool Next(MSG& message, const MessageFilter& filter, bool remove) = 0;
    virtual bool HasAny() = 0;
    // Milliseconds until this source will have a message by itself; INFINITE when it waits for others.
    virtual DWORD Due() { return INFINITE; }
};

class ThreadQueue {
public:
    // The calling thread's queue, made on first use. It is closed when its thread ends.
    static ThreadQueue& Current();
    // Null when that thread has no queue or has ended.
    static std::shared_ptr<ThreadQueue> Of(DWORD threadId);

    virtual ~ThreadQueue() = default;

    // --- from any thread; false when the owner has ended ---
    virtual bool Post(const MSG& message) = 0;
    // Runs `work` on the owner's thread while that takes messages or waits in a serving wait. When the thread
    // ends first, `abandoned` is called instead, on the thread that ends.
    virtual bool Submit(std::function<void()> work, std::function<void()> abandoned) = 0;
    // A source has something new, or its time has changed.
    virtual void Wake() = 0;

    // --- on the owner's thread ---
    // Runs all submitted work; it may nest.
    virtual void ServeCalls() = 0;
    // Serves calls, then gives the next message: posted ones in order, then WM_QUIT, then the sources.
    virtual bool Take(MSG& message, const MessageFilter& filter, bool remove) = 0;
    virtual bool HasWork() = 0;
    // Waits until HasWork, then returns true; false after the time-out.
    virtual bool WaitForWork(DWORD milliseconds) = 0;
    virtual void PostQuit(int exitCode) = 0;
    virtual void DropMessagesOf(HWND window) = 0;

    virtual void AddSource(MessageSource& source) = 0;
    virtual void RemoveSource(MessageSource& source) = 0;
    // Every wait of this thread also wakes for the descriptor and then calls `readable`. -1 ends it.
    virtual void WatchDescriptor(int descriptor, std::function<void()> readable) = 0;
    // Called with each message that Take removes; it may change the message.
    virtual void SetRemovalHook(std::function<void(MSG&)> hook) = 0;

    // Time and place of the message taken last.
    virtual DWORD LastTime() const = 0;
    virtual POINT LastPoint() const = 0;
};
