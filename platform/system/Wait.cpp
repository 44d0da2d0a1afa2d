/*
 * Turns handles into objects and puts the calling thread to sleep until one of them, its queue,
 * its watched descriptor or a deadline wakes it. The public waits look up their objects once and
 * go through Wait, which calls Sleep again when only the descriptor was ready. They differ in the
 * queue work they ask for: none, calls or any. A code equal to the number of objects stands for
 * the queue.
 */
#include "platform/system/Wait.h"

#include <algorithm>
#include <optional>
#include <vector>

#include "platform/system/ThreadState.h"

namespace {

using Objects = std::vector<std::shared_ptr<Waitable>>;

// What the handles stand for; nothing, with the last error, when one is no waitable object.
std::optional<Objects> ObjectsOf(DWORD count, const HANDLE* handles) {
    // The limit also keeps the result codes apart: indexes end at 63, the queue's code is at most
    // 64, and abandoned ones start at 0x80, which is 128.
    if (count > MAXIMUM_WAIT_OBJECTS) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return {};
    }
    Objects objects(count);
    for (DWORD i = 0; i < count; ++i) {
        objects[i] = ObjectOf<Waitable>(handles[i]);
        if (!objects[i]) return {};
    }
    return objects;
}

// Sleeps until an object is signalled, the queue has the wanted work (then the result is the number of
// objects) or something else ends the sleep. Afterwards nothing is owed to this thread any more, so that it
// may do other work, and wait for the same objects there, before it comes back.
DWORD Sleep(const Objects& objects, std::optional<ThreadQueue::Work> wanted, const Deadline& deadline) {
    ThreadState& thread = ThreadState::Current();
    Waiter& waiter = thread.waiter;
    waiter.Begin();
    // Objects are asked in order and the first that answers false ends the asking, so the lowest
    // index wins. The queue comes last, and only if none did, under the index that equals the
    // count.
    DWORD awaited = 0;
    while (awaited < objects.size() && objects[awaited]->Await(waiter, awaited)) ++awaited;
    const bool all = awaited == objects.size();
    const bool queue = all && wanted && thread.queue->Await(waiter, awaited, *wanted);

    const DWORD code = waiter.Sleep(deadline);

    if (queue) thread.queue->Forget();
    for (DWORD i = 0; i < awaited; ++i) objects[i]->Forget(waiter);
    // Code 0x81 becomes index 1. A time-out, 258, becomes 130, which is above any possible count,
    // so no object is told that it was obtained.
    const DWORD index = code >= WAIT_ABANDONED_0 ? code - WAIT_ABANDONED_0 : code;
    if (index < objects.size()) objects[index]->Obtained();
    return code;
}

// Like Sleep, but serves the thread's watched descriptor. That may bring any work, so a wait for any reports
// it.
DWORD Wait(const Objects& objects, std::optional<ThreadQueue::Work> wanted, const Deadline& deadline) {
    for (;;) {
        const DWORD code = Sleep(objects, wanted, deadline);
        if (code != Waiter::descriptorReady) return code;
        ThreadState::Current().waiter.ServeDescriptor();
        // The descriptor may have brought no work after all, so the caller has to look at the
        // queue itself.
        if (wanted == ThreadQueue::Work::Any) return static_cast<DWORD>(objects.size());
    }
}

DWORD Fail(DWORD error) {
    SetLastError(error);
    return WAIT_FAILED;
}

}  // namespace

HANDLE CreateEventW(void*, BOOL manualReset, BOOL initialState, LPCWSTR name) {
    if (name) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return nullptr;
    }
    return NewHandle(std::make_shared<Event>(manualReset != FALSE, initialState != FALSE));
}

BOOL SetEvent(HANDLE event) {
    const auto object = ObjectOf<Event>(event);
    if (object) object->Set();
    return object != nullptr;
}

BOOL ResetEvent(HANDLE event) {
    const auto object = ObjectOf<Event>(event);
    if (object) object->Reset();
    return object != nullptr;
}

HANDLE CreateMutexW(void*, BOOL initiallyOwned, LPCWSTR name) {
    if (name) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return nullptr;
    }
    const auto mutex = std::make_shared<Mutex>();
    // Nobody else has the new mutex yet, so a wait without time obtains it at once, along the same
    // path as any other wait.
    if (initiallyOwned) Wait({mutex}, {}, Deadline(0));
    return NewHandle(mutex);
}

BOOL ReleaseMutex(HANDLE mutex) {
    const auto object = ObjectOf<Mutex>(mutex);
    if (!object) return FALSE;
    if (object->ReleaseBy(ThreadState::Current().waiter.ThreadId())) return TRUE;
    SetLastError(ERROR_NOT_OWNER);
    return FALSE;
}

DWORD WaitForSingleObject(HANDLE handle, DWORD milliseconds) {
    return WaitForMultipleObjects(1, &handle, FALSE, milliseconds);
}

DWORD WaitForMultipleObjects(DWORD count, const HANDLE* handles, BOOL waitAll, DWORD milliseconds) {
    if (count == 0 || waitAll) return Fail(ERROR_INVALID_PARAMETER);
    const auto objects = ObjectsOf(count, handles);
    return objects ? Wait(*objects, {}, Deadline(milliseconds)) : WAIT_FAILED;
}

DWORD MsgWaitForMultipleObjects(DWORD count, const HANDLE* handles, BOOL waitAll, DWORD milliseconds,
                                DWORD wakeMask) {
    if (waitAll || wakeMask != QS_ALLINPUT) return Fail(ERROR_INVALID_PARAMETER);
    const auto objects = ObjectsOf(count, handles);
    if (!objects) return WAIT_FAILED;
    const Deadline deadline(milliseconds);
    ThreadQueue& queue = ThreadQueue::Current();
    for (;;) {
        // Read before the queue is looked at, so a time-out in Wait is followed by one more look
        // before it is reported.
        const bool over = deadline.HasPassed();
        if (queue.HasWork()) {
            const DWORD code = Wait(*objects, {}, Deadline(0));
            return code == WAIT_TIMEOUT ? WAIT_OBJECT_0 + count : code;
        }
        // A source due in 20 ms cuts a wait of 100 ms to 20, and the time-out then leads back to
        // HasWork. The minimum of 1 ms keeps the loop from spinning when a source is due but has
        // nothing to give.
        const DWORD due = std::max<DWORD>(queue.SourcesDue(), 1);
        const DWORD code = Wait(*objects, ThreadQueue::Work::Any, std::min(deadline, Deadline(due)));
        if (code != WAIT_OBJECT_0 + count && (code != WAIT_TIMEOUT || over)) return code;
    }
}

DWORD WaitServing(DWORD count, const HANDLE* handles, DWORD milliseconds) {
    const auto objects = ObjectsOf(count, handles);
    if (!objects) return WAIT_FAILED;
    const Deadline deadline(milliseconds);
    for (;;) {
        const DWORD code = Wait(*objects, ThreadQueue::Work::Calls, deadline);
        if (code != WAIT_OBJECT_0 + count) return code;
        ThreadQueue::Current().ServeCalls();
        // A served call may have set one of the events, so the handles get a last look. Calls no
        // longer count here, or a steady stream of them could hold the thread past its deadline.
        if (deadline.HasPassed()) return Wait(*objects, {}, deadline);
    }
}
