/*
 * Wraps the creating, waiting and closing of events, mutexes and threads. Failures come back as
 * false, never as exceptions of their own.
 */
#include "dtm/runtime/Handles.h"

#include <memory>
#include <utility>

#include "platform/system/Thread.h"
#include "platform/system/Wait.h"

EventHandle::EventHandle(Kind kind, bool signalled)
    : handle_(CreateEventW(nullptr, kind == ManualReset, signalled, nullptr)) {}

EventHandle::~EventHandle() {
    CloseHandle(handle_);
}

bool EventHandle::Set() const {
    return SetEvent(handle_);
}

bool EventHandle::Reset() const {
    return ResetEvent(handle_);
}

bool EventHandle::IsSet() const {
    // A timeout of zero asks without waiting.
    return WaitForSingleObject(handle_, 0) == WAIT_OBJECT_0;
}

MutexHandle::MutexHandle() : handle_(CreateMutexW(nullptr, FALSE, nullptr)) {}

MutexHandle::~MutexHandle() {
    CloseHandle(handle_);
}

bool MutexHandle::Wait(DWORD milliseconds) const {
    const DWORD result = WaitForSingleObject(handle_, milliseconds);
    // An abandoned mutex belongs to the caller just the same and must be released, though the data
    // it guards may be half changed.
    return result == WAIT_OBJECT_0 || result == WAIT_ABANDONED_0;
}

bool MutexHandle::Release() const {
    return ReleaseMutex(handle_);
}

namespace {

using Work = std::function<unsigned()>;

unsigned RunThread(void* argument) {
    // Takes the work over, so it is destroyed on this thread when the function ends.
    const std::unique_ptr<Work> work(static_cast<Work*>(argument));
    return (*work)();
}

}  // namespace

bool ThreadHandle::Begin(std::function<unsigned()> work) {
    // Lets go of an earlier thread, which runs on without a handle here.
    Close();
    auto start = std::make_unique<Work>(std::move(work));
    unsigned id = 0;
    const std::uintptr_t thread = _beginthreadex(nullptr, 0, RunThread, start.get(), 0, &id);
    // `start` still owns the work and frees it.
    if (!thread) return false;
    start.release();  // the thread has it
    handle_ = reinterpret_cast<HANDLE>(thread);
    id_ = id;
    return true;
}

bool ThreadHandle::Close() {
    if (!IsValid()) return false;
    id_ = 0;
    // The handle is cleared first, so a second Close finds none.
    return CloseHandle(std::exchange(handle_, nullptr));
}
