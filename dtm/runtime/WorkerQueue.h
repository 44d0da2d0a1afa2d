#pragma once

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <stdexcept>
#include <vector>

#include "dtm/runtime/ComApartment.h"
#include "dtm/runtime/Handles.h"
#include "dtm/runtime/PumpingWait.h"
#include "platform/system/Thread.h"

namespace Threading {

// One thread that hands queued items, one at a time and in order, to a handler. The thread has a
// single-threaded apartment of its own. The owner calls Stop before the queue ends.
template <class Item>
class CWorkerQueue {
public:
    using Handler = std::function<void(Item&)>;  // catches everything itself

    CWorkerQueue() = default;
    CWorkerQueue(const CWorkerQueue&) = delete;
    CWorkerQueue& operator=(const CWorkerQueue&) = delete;

    // Does nothing when the thread exists. Throws when it cannot start.
    void Start(Handler handler);
    // Refuses further items, has the queued ones handled and returns when the thread has ended, whoever
    // starts another one meanwhile. A handler that waits for a call into the calling thread needs
    // `pumpMessages`. A call that such a wait dispatches and that stops the queue again returns at once.
    void Stop(bool pumpMessages);
    bool IsStarted() const;
    std::size_t GetCount() const;  // of the items that wait

    // False leaves the item with the caller: the queue is not running. A push into an empty queue ends a
    // pause.
    bool PushBack(std::unique_ptr<Item>&& item);
    // Behind those at the front that nothing may overtake.
    bool PushFront(std::unique_ptr<Item>&& item, const std::function<bool(const Item&)>& staysFirst);
    bool Contains(const std::function<bool(const Item&)>& matches) const;  // asks inside the lock
    // Drops the queued items that match and returns their number. `matches` is called inside the lock, the
    // items end outside.
    std::size_t RemoveIf(const std::function<bool(Item&)>& matches);

    // The thread pauses when it is done with its present item. With `wait` the caller pumps its messages
    // until then, for 100 ms at most.
    void Pause(bool wait);
    void Resume();

private:
    void Run();
    template <class Insert>
    bool Push(Insert insert);
    void EndPause();  // under the lock

    // For the members below. No other lock is taken inside it, and the handler runs outside.
    mutable std::mutex lock_;
    std::condition_variable changed_;
    std::deque<std::unique_ptr<Item>> items_;
    Handler handler_;
    ThreadHandle thread_;
    bool running_ = false;  // from Start until Stop
    bool pausing_ = false;
    DWORD stoppingThread_ = 0;            // who waits in Stop for the thread to end
    std::shared_ptr<EventHandle> ended_;  // for the others who do; of this thread alone, empty without one

    EventHandle paused_{EventHandle::ManualReset};
};

template <class Item>
bool CWorkerQueue<Item>::IsStarted() const {
    std::lock_guard lock(lock_);
    return ended_ != nullptr;
}

template <class Item>
std::size_t CWorkerQueue<Item>::GetCount() const {
    std::lock_guard lock(lock_);
    return items_.size();
}

template <class Item>
void CWorkerQueue<Item>::Start(Handler handler) {
    std::lock_guard lock(lock_);
    if (ended_) return;
    auto ended = std::make_shared<EventHandle>(EventHandle::ManualReset);
    handler_ = std::move(handler);
    if (!thread_.Begin([this] { return Run(), 0u; })) {
        throw std::runtime_error("CWorkerQueue: Thread creation failed!");
    }
    ended_ = std::move(ended);
    running_ = true;
}

template <class Item>
void CWorkerQueue<Item>::Run() {
    const ComApartment apartment;
    std::unique_lock lock(lock_);
    for (;;) {
        changed_.wait(lock, [this] { return pausing_ || !items_.empty() || !running_; });
        if (pausing_) {
            paused_.Set();  // after each wake-up: the next pause may have begun already
            changed_.wait(lock);
        } else if (!items_.empty()) {
            std::unique_ptr<Item> item = std::move(items_.front());
            items_.pop_front();
            lock.unlock();
            handler_(*item);
            item.reset();
            lock.lock();
        } else {
            return;
        }
    }
}

template <class Item>
void CWorkerQueue<Item>::Stop(bool pumpMessages) {
    const auto wait = [pumpMessages](HANDLE handle) {
        pumpMessages ? WaitForSingleObjectPumping(handle, INFINITE) : WaitForSingleObject(handle, INFINITE);
    };
    std::shared_ptr<EventHandle> ended;
    {
        std::unique_lock lock(lock_);
        ended = ended_;
        if (!running_) {
            const bool nested = stoppingThread_ == GetCurrentThreadId();
            lock.unlock();
            if (ended && !nested) wait(ended->Get());
            return;
        }
        running_ = false;
        stoppingThread_ = GetCurrentThreadId();
        EndPause();
    }
    wait(thread_.Get());
    {
        std::lock_guard lock(lock_);
        thread_.Close();
        handler_ = nullptr;
        stoppingThread_ = 0;
        ended_ = nullptr;
    }
    ended->Set();  // whoever waits for it may have destroyed the queue
}

template <class Item>
template <class Insert>
bool CWorkerQueue<Item>::Push(Insert insert) {
    std::lock_guard lock(lock_);
    if (!running_) return false;
    insert();
    if (items_.size() == 1) EndPause();
    return true;
}

template <class Item>
bool CWorkerQueue<Item>::PushBack(std::unique_ptr<Item>&& item) {
    return Push([&] { items_.push_back(std::move(item)); });
}

template <class Item>
bool CWorkerQueue<Item>::PushFront(std::unique_ptr<Item>&& item,
                                   const std::function<bool(const Item&)>& staysFirst) {
    return Push([&] {
        const auto place =
            std::ranges::find_if_not(items_, [&](const auto& waiting) { return staysFirst(*waiting); });
        items_.insert(place, std::move(item));
    });
}

template <class Item>
bool CWorkerQueue<Item>::Contains(const std::function<bool(const Item&)>& matches) const {
    std::lock_guard lock(lock_);
    return std::ranges::any_of(items_, [&](const auto& item) { return matches(*item); });
}

template <class Item>
std::size_t CWorkerQueue<Item>::RemoveIf(const std::function<bool(Item&)>& matches) {
    std::vector<std::unique_ptr<Item>> removed;  // destroyed after the lock is left
    std::lock_guard lock(lock_);
    std::deque<std::unique_ptr<Item>> kept;
    for (auto& item : items_) {
        if (matches(*item))
            removed.push_back(std::move(item));
        else
            kept.push_back(std::move(item));
    }
    items_ = std::move(kept);
    return removed.size();
}

template <class Item>
void CWorkerQueue<Item>::Pause(bool wait) {
    {
        std::lock_guard lock(lock_);
        if (!running_) return;
        pausing_ = true;
        changed_.notify_all();
    }
    if (wait) WaitForSingleObjectPumping(paused_.Get(), 100);
}

template <class Item>
void CWorkerQueue<Item>::Resume() {
    std::lock_guard lock(lock_);
    EndPause();
}

template <class Item>
void CWorkerQueue<Item>::EndPause() {
    pausing_ = false;
    paused_.Reset();
    changed_.notify_all();
}

}  // namespace Threading
