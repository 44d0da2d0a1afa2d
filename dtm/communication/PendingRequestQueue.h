#pragma once

#include <list>
#include <mutex>
#include <optional>

#include "dtm/communication/PendingRequest.h"
#include "dtm/runtime/Handles.h"

enum class WaitResult {
    Timeout = 0,
    Stopped = 1,  // the queue is not active, or the wait itself failed
    Busy = 2,     // another thread is waiting already
    Answered = 3,
};

// Where the thread that has sent a request meets the answer, which arrives on another thread. One thread
// waits at a time; answers that nobody waits for stay until somebody does. Usable from any thread.
class CPendingRequestQueue {
public:
    // A queue that is not active refuses answers and ends every wait.
    void SetActive(bool active);
    // During a wait the thread's messages go on.
    void SetMessagePumping(bool pumping);

    // The record says what is awaited; the answer is copied into it. What stops the queue ends the wait, also
    // when the queue is active again at once: the record has then failed.
    WaitResult Wait(PendingRequest& record, DWORD milliseconds);
    // The same in two steps: no answer is missed from the first one on. It answers when there is nothing to
    // wait for; else the second one must follow.
    std::optional<WaitResult> BeginWait(PendingRequest& record);
    WaitResult FinishWait(DWORD milliseconds);
    // False when the answer was refused.
    bool Signal(const PendingRequest& answer);

    // These are about the answers that found nobody waiting. The first takes the oldest that matches the
    // record.
    bool TakeQueuedResponse(PendingRequest& record);
    void DiscardQueuedResponse(const _bstr_t& invokeId);
    void ClearResponses();

private:
    WaitResult EndWait(DWORD result);
    bool Take(PendingRequest& record);  // with the lock held

    const EventHandle stopped_{EventHandle::ManualReset};
    const EventHandle answered_{EventHandle::ManualReset};

    std::mutex lock_;  // guards all below; nothing is locked or called inside it
    std::list<PendingRequest> responses_;
    bool active_ = true;
    bool pumping_ = false;
    bool waiting_ = false;
    PendingRequest* awaited_ = nullptr;  // of the thread that waits, until it is answered
};
