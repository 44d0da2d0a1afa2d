/*
 * Hands work to a new thread and returns at once; what the work throws ends in LogFailures there.
 */
#include "dtm/runtime/InvokeDecoupler.h"

#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/ComApartment.h"
#include "dtm/runtime/Handles.h"
#include "platform/com/Module.h"

namespace {

// Members are destroyed in reverse order, so the module stays locked until any work still held
// here is gone.
struct Job {
    ModuleLock moduleLock;
    std::unique_ptr<IDecoupledFunctionObject> work;
};

}  // namespace

bool CInvokeDecoupler::Invoke(std::unique_ptr<IDecoupledFunctionObject> work) {
    if (!work) return false;
    // Shared because a std::function must be copyable, which a unique_ptr is not.
    const auto job = std::make_shared<Job>();
    job->work = std::move(work);
    ThreadHandle thread;
    return thread.Begin([job] {
        LogFailures(L"", [&] {
            const ComApartment apartment;
            const auto work = std::move(job->work);  // ends inside the apartment, whatever Execute does
            work->Execute();
        });
        return 0u;
    });
}
