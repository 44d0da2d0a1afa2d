#include "dtm/communication/PendingRequestQueue.h"

#include <algorithm>

#include "dtm/runtime/PumpingWait.h"
#include "platform/system/Wait.h"

void CPendingRequestQueue::SetActive(bool active) {
    const std::lock_guard guard(lock_);
    active_ = active;
    active ? stopped_.Reset() : stopped_.Set();
    if (active || !awaited_) return;
    awaited_->MarkFailed();
    awaited_ = nullptr;
    answered_.Set();
}

void CPendingRequestQueue::SetMessagePumping(bool pumping) {
    const std::lock_guard guard(lock_);
    pumping_ = pumping;
}

WaitResult CPendingRequestQueue::Wait(PendingRequest& record, DWORD milliseconds) {
    const std::optional<WaitResult> result = BeginWait(record);
    return result ? *result : FinishWait(milliseconds);
}

std::optional<WaitResult> CPendingRequestQueue::BeginWait(PendingRequest& record) {
    const std::lock_guard guard(lock_);
    if (Take(record)) return WaitResult::Answered;
    if (waiting_) return WaitResult::Busy;
    waiting_ = true;
    awaited_ = &record;
    answered_.Reset();
    return std::nullopt;
}

WaitResult CPendingRequestQueue::FinishWait(DWORD milliseconds) {
    bool pumping = false;
    {
        const std::lock_guard guard(lock_);
        pumping = pumping_;
    }
    try {
        const HANDLE handles[] = {stopped_.Get(), answered_.Get()};
        return EndWait(pumping ? WaitForMultipleObjectsPumping(2, handles, milliseconds)
                               : WaitForMultipleObjects(2, handles, FALSE, milliseconds));
    } catch (...) {  // of a message that was dispatched meanwhile
        EndWait(WAIT_FAILED);
        throw;
    }
}

WaitResult CPendingRequestQueue::EndWait(DWORD result) {
    const std::lock_guard guard(lock_);
    waiting_ = false;
    const bool isAnswered = !awaited_;  // maybe just when the time was over
    awaited_ = nullptr;
    if (!active_) return WaitResult::Stopped;
    if (isAnswered) return WaitResult::Answered;
    return result == WAIT_TIMEOUT ? WaitResult::Timeout : WaitResult::Stopped;
}

bool CPendingRequestQueue::Signal(const PendingRequest& answer) {
    const std::lock_guard guard(lock_);
    if (!active_) return false;
    if (awaited_ && answer.Matches(*awaited_)) {
        *awaited_ = answer;
        awaited_ = nullptr;
        answered_.Set();
    } else {
        responses_.push_back(answer);
    }
    return true;
}

bool CPendingRequestQueue::TakeQueuedResponse(PendingRequest& record) {
    const std::lock_guard guard(lock_);
    return Take(record);
}

bool CPendingRequestQueue::Take(PendingRequest& record) {
    const auto found = std::ranges::find_if(
        responses_, [&](const PendingRequest& answer) { return answer.Matches(record); });
    if (found == responses_.end()) return false;
    record = *found;
    responses_.erase(found);
    return true;
}

void CPendingRequestQueue::DiscardQueuedResponse(const _bstr_t& invokeId) {
    PendingRequest discarded{.invokeId = invokeId};
    TakeQueuedResponse(discarded);
}

void CPendingRequestQueue::ClearResponses() {
    const std::lock_guard guard(lock_);
    responses_.clear();
}
