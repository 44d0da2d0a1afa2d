#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <vector>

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
    POINT pt = {};
};

inline constexpr UINT WM_QUIT = 0x0012;

// Which messages a caller wants. A null window means every window and the thread's own messages. WM_QUIT
// passes every filter.
struct MessageFilter {
    HWND window = nullptr;
    UINT first = 0;
    UINT last = 0;  // first and last 0: every message
    // True when `window` is `wanted` or inside it.
    std::function<bool(HWND wanted, HWND window)> includes = {};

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

class Waiter;

class ThreadQueue {
public:
    // The calling thread's queue.
    static ThreadQueue& Current();
    // Null when that thread has ended. A thread has its queue before it runs.
    static std::shared_ptr<ThreadQueue> Of(DWORD threadId);

    explicit ThreadQueue(DWORD threadId) : threadId_(threadId) {}
    ThreadQueue(const ThreadQueue&) = delete;
    ThreadQueue& operator=(const ThreadQueue&) = delete;

    // --- from any thread; false when the owner has ended ---
    DWORD ThreadId() const { return threadId_; }
    // The poster fills in time and place.
    bool Post(const MSG& message);
    // Runs `work` on the owner's thread while that takes messages or waits in a serving wait. When the thread
    // ends first, `abandoned` is called instead, on the thread that ends.
    bool Submit(std::function<void()> work, std::function<void()> abandoned);
    // A source has something new, or its time has changed.
    void Wake();

    // --- on the owner's thread ---
    // Runs all submitted work; it may nest.
    void ServeCalls();
    // Serves calls, then gives the next message: posted ones in order, then WM_QUIT, then the sources.
    bool Take(MSG& message, const MessageFilter& filter, bool remove);
    bool HasWork();
    // Waits until HasWork, then returns true; false after the time-out.
    bool WaitForWork(DWORD milliseconds);
    void PostQuit(int exitCode);
    void DropMessagesOf(HWND window);

    void AddSource(MessageSource& source);
    // Asked before all others.
    void AddFirstSource(MessageSource& source);
    void RemoveSource(MessageSource& source);
    // Milliseconds until a source will have a message by itself.
    DWORD SourcesDue();
    // Every sleep of this thread, in whatever wait, also ends for the descriptor and then calls `readable`,
    // which reads all there is. -1 ends it. Taking messages does not look at the descriptor: that is a
    // source's work.
    void WatchDescriptor(int descriptor, std::function<void()> readable);
    // Called with each message that Take removes; it may change the message.
    void SetRemovalHook(std::function<void(MSG&)> hook);

    // Time and place of the message taken last.
    DWORD LastTime() const { return lastTime_; }
    POINT LastPoint() const { return lastPoint_; }

    // --- for the layer's threads and waits ---
    // A new thread's queue, with a new thread id.
    static std::shared_ptr<ThreadQueue> Open();
    // The owner has ended: abandons submitted work and refuses new.
    void Close();
    // Decides the owner's wait when there are calls, or any work; see Waitable.
    enum class Work { Calls, Any };
    bool Await(Waiter& waiter, DWORD index, Work wanted);
    void Forget();

private:
    struct Call {
        std::function<void()> work;
        std::function<void()> abandoned;
    };

    void WakeOwner(Work arrived);
    void CollectPosted();

    const DWORD threadId_;

    // Guards the members up to the blank line. The owner's Waiter may be locked inside it.
    std::mutex lock_;
    bool closed_ = true;  // until Open
    bool sourcesChanged_ = false;
    std::deque<Call> calls_;
    std::vector<MSG> arrived_;  // posted and not yet collected
    Waiter* waiter_ = nullptr;  // the owner, while it waits for work
    DWORD waiterIndex_ = 0;
    Work waiterWants_ = Work::Any;

    // The owner's thread only.
    std::deque<MSG> posted_;
    std::optional<int> quit_;
    std::vector<MessageSource*> sources_;
    std::function<void(MSG&)> removalHook_;
    DWORD lastTime_ = 0;
    POINT lastPoint_;
};
