#include "platform/system/ThreadQueue.h"

#include <algorithm>
#include <atomic>
#include <unordered_map>

#include "platform/system/NeverDestroyed.h"
#include "platform/system/ThreadState.h"
#include "platform/system/Wait.h"

namespace {

// The queues of all living threads. The lock guards the map only; no other lock is taken inside it.
struct Queues {
    std::mutex lock;
    std::unordered_map<DWORD, std::shared_ptr<ThreadQueue>> ofThread;
};

Queues& AllQueues() {
    static NeverDestroyed<Queues> queues;
    return *queues;
}

}  // namespace

bool MessageFilter::Matches(const MSG& message) const {
    if (message.message == WM_QUIT) return true;
    if ((first != 0 || last != 0) && (message.message < first || message.message > last)) return false;
    return !window || message.hwnd == window || (includes && includes(window, message.hwnd));
}

ThreadQueue& ThreadQueue::Current() {
    return *ThreadState::Current().queue;
}

std::shared_ptr<ThreadQueue> ThreadQueue::Of(DWORD threadId) {
    Queues& queues = AllQueues();
    std::lock_guard guard(queues.lock);
    const auto found = queues.ofThread.find(threadId);
    return found == queues.ofThread.end() ? nullptr : found->second;
}

std::shared_ptr<ThreadQueue> ThreadQueue::Open() {
    static std::atomic<DWORD> lastThreadId{0};
    const auto queue = std::make_shared<ThreadQueue>(++lastThreadId);
    queue->closed_ = false;
    Queues& queues = AllQueues();
    std::lock_guard guard(queues.lock);
    queues.ofThread.emplace(queue->threadId_, queue);
    return queue;
}

void ThreadQueue::Close() {
    {
        Queues& queues = AllQueues();
        std::lock_guard guard(queues.lock);
        queues.ofThread.erase(threadId_);
    }
    std::deque<Call> calls;
    {
        std::lock_guard guard(lock_);
        closed_ = true;
        calls.swap(calls_);
    }
    for (const Call& call : calls) {
        if (call.abandoned) call.abandoned();
    }
}

bool ThreadQueue::Post(const MSG& message) {
    std::lock_guard guard(lock_);
    if (closed_) return false;
    arrived_.push_back(message);
    WakeOwner(Work::Any);
    return true;
}

bool ThreadQueue::Submit(std::function<void()> work, std::function<void()> abandoned) {
    std::lock_guard guard(lock_);
    if (closed_) return false;
    calls_.push_back({std::move(work), std::move(abandoned)});
    WakeOwner(Work::Calls);
    return true;
}

void ThreadQueue::Wake() {
    std::lock_guard guard(lock_);
    sourcesChanged_ = true;
    WakeOwner(Work::Any);
}

// Called with the lock held.
void ThreadQueue::WakeOwner(Work arrived) {
    if (waiter_ && (arrived == Work::Calls || waiterWants_ == Work::Any)) waiter_->Decide(waiterIndex_);
}

bool ThreadQueue::Await(Waiter& waiter, DWORD index, Work wanted) {
    std::lock_guard guard(lock_);
    if (!calls_.empty() || (wanted == Work::Any && (!arrived_.empty() || sourcesChanged_))) {
        waiter.Decide(index);
        return false;
    }
    waiter_ = &waiter;
    waiterIndex_ = index;
    waiterWants_ = wanted;
    return true;
}

void ThreadQueue::Forget() {
    std::lock_guard guard(lock_);
    waiter_ = nullptr;
}

void ThreadQueue::ServeCalls() {
    for (;;) {
        Call call;
        {
            std::lock_guard guard(lock_);
            if (calls_.empty()) return;
            call = std::move(calls_.front());
            calls_.pop_front();
        }
        call.work();
    }
}

void ThreadQueue::CollectPosted() {
    std::lock_guard guard(lock_);
    posted_.insert(posted_.end(), arrived_.begin(), arrived_.end());
    arrived_.clear();
}

bool ThreadQueue::Take(MSG& message, const MessageFilter& filter, bool remove) {
    ServeCalls();
    CollectPosted();
    const auto next = [&] {
        const auto found = std::find_if(posted_.begin(), posted_.end(),
                                        [&](const MSG& posted) { return filter.Matches(posted); });
        if (found != posted_.end()) {
            message = *found;
            if (remove) posted_.erase(found);
            return true;
        }
        if (quit_) {
            message = {.message = WM_QUIT,
                       .wParam = static_cast<WPARAM>(*quit_),
                       .time = lastTime_,
                       .pt = lastPoint_};
            if (remove) quit_.reset();
            return true;
        }
        return std::any_of(sources_.begin(), sources_.end(),
                           [&](MessageSource* source) { return source->Next(message, filter, remove); });
    };
    if (!next()) return false;
    if (remove) {
        lastTime_ = message.time;
        lastPoint_ = message.pt;
        if (const auto hook = removalHook_) hook(message);  // a copy: it may replace itself
    }
    return true;
}

bool ThreadQueue::HasWork() {
    {
        std::lock_guard guard(lock_);
        sourcesChanged_ = false;
        if (!calls_.empty() || !arrived_.empty()) return true;
    }
    return !posted_.empty() || quit_ ||
           std::any_of(sources_.begin(), sources_.end(),
                       [](MessageSource* source) { return source->HasAny(); });
}

bool ThreadQueue::WaitForWork(DWORD milliseconds) {
    return MsgWaitForMultipleObjects(0, nullptr, FALSE, milliseconds, QS_ALLINPUT) == WAIT_OBJECT_0;
}

void ThreadQueue::PostQuit(int exitCode) {
    quit_ = exitCode;
}

void ThreadQueue::DropMessagesOf(HWND window) {
    CollectPosted();
    std::erase_if(posted_, [window](const MSG& message) { return message.hwnd == window; });
}

void ThreadQueue::AddSource(MessageSource& source) {
    sources_.push_back(&source);
}

void ThreadQueue::AddFirstSource(MessageSource& source) {
    sources_.insert(sources_.begin(), &source);
}

void ThreadQueue::RemoveSource(MessageSource& source) {
    std::erase(sources_, &source);
}

DWORD ThreadQueue::SourcesDue() {
    DWORD due = INFINITE;
    for (MessageSource* source : sources_) due = std::min(due, source->Due());
    return due;
}

void ThreadQueue::WatchDescriptor(int descriptor, std::function<void()> readable) {
    ThreadState::Current().waiter.Watch(descriptor, std::move(readable));
}

void ThreadQueue::SetRemovalHook(std::function<void(MSG&)> hook) {
    removalHook_ = std::move(hook);
}
