#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <mutex>

#include "platform/com/ComPtr.h"
#include "platform/system/ThreadQueue.h"

namespace com {

class ExportedObject;
class RemoteObject;

// What one apartment serves and uses: the calls that wait for its thread, its own objects that others hold,
// and the objects of others that it holds.
class ApartmentState : public std::enable_shared_from_this<ApartmentState> {
public:
    // The calling thread's; null when it is in none.
    static ApartmentState* Current();
    static HRESULT Enter();
    static void Leave();

    explicit ApartmentState(std::shared_ptr<ThreadQueue> queue) : queue_(std::move(queue)) {}

    // --- from other threads ---
    // Runs `work` on this apartment's thread and waits for its result, serving calls to the caller meanwhile.
    // The logical thread goes there, error info comes back.
    HRESULT Call(const std::function<HRESULT()>& work);
    // The last holder of an exported object has gone. Does not wait for the release.
    void OnUnheld(IUnknown* identity);

    // --- on the apartment's thread ---
    // The same for each interface of an object, as long as somebody holds it; null once the apartment has
    // ended.
    std::shared_ptr<ExportedObject> Export(IUnknown* identity);
    _com_ptr_t<RemoteObject> Import(const std::shared_ptr<ExportedObject>& object);

    // The last reference to a remote object has gone; from any thread.
    void Forget(const RemoteObject& object);

private:
    struct IncomingCall;
    struct ExportEntry {
        std::shared_ptr<ExportedObject> object;
        std::weak_ptr<ExportedObject> holders;
    };

    void RunNextCall();
    void FailCalls();
    void ReleaseIfUnheld(IUnknown* identity);
    void End();

    const std::shared_ptr<ThreadQueue> queue_;
    std::shared_ptr<ApartmentState> self_;  // until the end

    // Guards everything below. No object is called or released while it is held.
    std::mutex lock_;
    bool ended_ = false;
    std::deque<IncomingCall*> calls_;
    std::map<IUnknown*, ExportEntry> exports_;
    std::map<const ExportedObject*, RemoteObject*> remotes_;
};

}  // namespace com
