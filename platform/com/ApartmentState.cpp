#include "platform/com/ApartmentState.h"

#include <exception>
#include <utility>

#include "platform/com/ErrorInfo.h"
#include "platform/com/ExportedObject.h"
#include "platform/com/GlobalInterfaceTable.h"
#include "platform/com/HeldLocks.h"
#include "platform/com/LogicalThread.h"
#include "platform/com/RemoteObject.h"
#include "platform/system/Thread.h"
#include "platform/system/Wait.h"

namespace com {

namespace {

// Without destructors, so that it can be used until the very end of the thread.
struct Membership {
    ApartmentState* apartment = nullptr;
    DWORD entries = 0;
    bool watchesThreadEnd = false;
};

thread_local Membership membership;

}  // namespace

// Stands on the stack of the caller, who waits until `finished` is signalled; nobody touches it after that.
struct ApartmentState::IncomingCall {
    const std::function<HRESULT()>& work;
    const GUID logicalThread;
    const LONG heldLocks;
    const HANDLE finished;
    HRESULT result = RPC_E_DISCONNECTED;
    IErrorInfoPtr errorInfo = nullptr;

    void Run() {
        const LogicalThreadScope scope(logicalThread);
        CountHeldLock(heldLocks);
        IErrorInfoPtr own;  // of the work that this call interrupts
        GetErrorInfo(0, &own);
        try {
            result = work();
        } catch (...) {
            result = RPC_E_SERVERFAULT;
        }
        CountHeldLock(-heldLocks);
        GetErrorInfo(0, &errorInfo);
        SetErrorInfo(0, own);
        SetEvent(finished);
    }
};

ApartmentState* ApartmentState::Current() {
    return membership.apartment;
}

HRESULT ApartmentState::Enter() {
    if (membership.entries++ > 0) return S_FALSE;
    ThreadQueue& queue = ThreadQueue::Current();
    if (!std::exchange(membership.watchesThreadEnd, true)) {
        AtThreadEnd([] {
            while (membership.entries > 0) Leave();
        });
    }
    auto apartment = std::make_shared<ApartmentState>(ThreadQueue::Of(queue.ThreadId()));
    apartment->self_ = apartment;
    membership.apartment = apartment.get();
    return S_OK;
}

void ApartmentState::Leave() {
    if (membership.entries == 1) {
        const std::shared_ptr<ApartmentState> apartment = std::move(membership.apartment->self_);
        apartment->End();  // the thread is still inside, for the calls that its objects make as they end
        membership.apartment = nullptr;
    }
    if (membership.entries > 0) --membership.entries;
}

HRESULT ApartmentState::Call(const std::function<HRESULT()>& work) {
    const HANDLE finished = CreateEventW(nullptr, TRUE, FALSE, nullptr);
    if (!finished) return E_OUTOFMEMORY;
    IncomingCall call{work, CurrentLogicalThread(), GetHeldLocks(), finished};
    bool queued = false;
    {
        const std::lock_guard guard(lock_);
        if (!ended_) {
            calls_.push_back(&call);
            queued = true;
        }
    }
    if (queued) {
        const auto self = shared_from_this();
        if (!queue_->Submit([self] { self->RunNextCall(); }, [self] { self->FailCalls(); })) FailCalls();
        // The callee works on this stack, so nothing may leave it before the end.
        [&]() noexcept {
            if (WaitServing(1, &finished, INFINITE) != WAIT_OBJECT_0) std::terminate();
        }();
    }
    CloseHandle(finished);
    if (FAILED(call.result)) SetErrorInfo(0, call.errorInfo);
    return call.result;
}

void ApartmentState::RunNextCall() {
    IncomingCall* call = nullptr;
    {
        const std::lock_guard guard(lock_);
        if (calls_.empty()) return;  // it has failed already
        call = calls_.front();
        calls_.pop_front();
    }
    call->Run();
}

void ApartmentState::FailCalls() {
    std::deque<IncomingCall*> calls;
    {
        const std::lock_guard guard(lock_);
        ended_ = true;
        calls.swap(calls_);
    }
    for (const IncomingCall* call : calls) SetEvent(call->finished);
}

std::shared_ptr<ExportedObject> ApartmentState::Export(IUnknown* identity) {
    const std::lock_guard guard(lock_);
    if (ended_) return nullptr;
    ExportEntry& entry = exports_[identity];
    if (auto held = entry.holders.lock()) return held;
    if (!entry.object) entry.object = std::make_shared<ExportedObject>(shared_from_this(), identity);
    std::shared_ptr<ExportedObject> holder(
        entry.object.get(),
        [object = entry.object, identity](ExportedObject*) { object->Owner().OnUnheld(identity); });
    entry.holders = holder;
    return holder;
}

void ApartmentState::OnUnheld(IUnknown* identity) {
    if (Current() == this)
        ReleaseIfUnheld(identity);
    else
        queue_->Submit([self = shared_from_this(), identity] { self->ReleaseIfUnheld(identity); }, nullptr);
}

void ApartmentState::ReleaseIfUnheld(IUnknown* identity) {
    std::shared_ptr<ExportedObject> released;
    {
        const std::lock_guard guard(lock_);
        const auto found = exports_.find(identity);
        if (found == exports_.end() || !found->second.holders.expired()) return;
        released = std::move(found->second.object);
        exports_.erase(found);
    }
    released->ReleaseInterfaces();
}

_com_ptr_t<RemoteObject> ApartmentState::Import(const std::shared_ptr<ExportedObject>& object) {
    const std::lock_guard guard(lock_);
    RemoteObject*& known = remotes_[object.get()];
    if (known && known->TryAddRef()) return _com_ptr_t<RemoteObject>(known, false);
    _com_ptr_t<RemoteObject> remote(new RemoteObject(shared_from_this(), object));
    known = remote;
    return remote;
}

void ApartmentState::Forget(const RemoteObject& object) {
    const std::lock_guard guard(lock_);
    const auto found = remotes_.find(object.Exported().get());
    if (found != remotes_.end() && found->second == &object) remotes_.erase(found);
}

void ApartmentState::End() {
    FailCalls();
    std::map<IUnknown*, ExportEntry> exports;
    {
        const std::lock_guard guard(lock_);
        exports.swap(exports_);
    }
    DropFromInterfaceTable(*this);
    for (const auto& [identity, entry] : exports) entry.object->ReleaseInterfaces();
}

}  // namespace com
