#include "platform/system/Thread.h"

#include <memory>
#include <optional>
#include <pthread.h>
#include <sched.h>

#include "platform/system/Module.h"
#include "platform/system/ThreadState.h"
#include "platform/system/Wait.h"

namespace {

// A started thread as an object to wait for.
class Thread : public Waitable {
public:
    void End(DWORD exitCode) {
        std::lock_guard guard(lock_);
        exitCode_ = exitCode;
        ended_ = true;
        Release();
    }
    DWORD ExitCode() const {
        std::lock_guard guard(lock_);
        return exitCode_;
    }

protected:
    bool IsSignalledFor(const Waiter&) const override { return ended_; }
    void Claim(const Waiter&) override {}

private:
    bool ended_ = false;
    DWORD exitCode_ = STILL_ACTIVE;
};

struct StartRecord {
    ThreadStart start;
    void* argument;
    std::shared_ptr<Thread> thread;
    std::shared_ptr<ThreadQueue> queue;
    std::optional<ModuleReference> module;
};

void* Run(void* record) noexcept {
    const std::unique_ptr<StartRecord> own(static_cast<StartRecord*>(record));
    ThreadState::Begin(std::move(own->queue));
    const unsigned exitCode = own->start(own->argument);
    ThreadState::End();
    own->module.reset();
    own->thread->End(exitCode);
    return nullptr;
}

}  // namespace

std::uintptr_t _beginthreadex(void*, unsigned stackSize, ThreadStart start, void* argument,
                              unsigned initFlags, unsigned* threadId) {
    if (!start || initFlags != 0) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return 0;
    }
    const auto thread = std::make_shared<Thread>();
    const auto queue = ThreadQueue::Open();
    auto record = std::make_unique<StartRecord>(
        StartRecord{start, argument, thread, queue, ModuleReference(reinterpret_cast<const void*>(start))});

    pthread_attr_t attributes;
    pthread_attr_init(&attributes);
    pthread_attr_setdetachstate(&attributes, PTHREAD_CREATE_DETACHED);
    if (stackSize >= static_cast<unsigned>(PTHREAD_STACK_MIN))
        pthread_attr_setstacksize(&attributes, stackSize);
    pthread_t created;
    const int error = pthread_create(&created, &attributes, Run, record.get());
    pthread_attr_destroy(&attributes);
    if (error) {
        queue->Close();
        SetLastError(ErrorFromErrno(error));
        return 0;
    }
    record.release();  // belongs to the new thread
    if (threadId) *threadId = queue->ThreadId();
    return reinterpret_cast<std::uintptr_t>(NewHandle(thread));
}

BOOL GetExitCodeThread(HANDLE thread, DWORD* exitCode) {
    const auto object = ObjectOf<Thread>(thread);
    if (object) *exitCode = object->ExitCode();
    return object != nullptr;
}

void Sleep(DWORD milliseconds) {
    if (milliseconds == 0) {
        sched_yield();
        return;
    }
    const Deadline deadline(milliseconds);
    Waiter& waiter = ThreadState::Current().waiter;
    for (waiter.Begin(); waiter.Sleep(deadline) == Waiter::descriptorReady; waiter.Begin())
        waiter.ServeDescriptor();
}
