/*
 * Stands in one apartment for an object that lives in another, and hands out one proxy for each
 * interface asked for. QueryInterface first tries Find, which works from what is known on this
 * side, and only then asks the owner through Call and tries again. Proxies are made on first use
 * and stay in the map until this object ends.
 */
#include "platform/com/RemoteObject.h"

#include "platform/com/ApartmentState.h"
#include "platform/com/ExportedObject.h"
#include "platform/com/ProxyRegistry.h"

namespace com {

RemoteObject::RemoteObject(std::shared_ptr<ApartmentState> user, std::shared_ptr<ExportedObject> object)
    : user_(std::move(user)), object_(std::move(object)) {}

RemoteObject::~RemoteObject() = default;

HRESULT RemoteObject::QueryInterface(REFIID iid, void** object) {
    if (!object) return E_POINTER;
    const HRESULT result = Find(iid, object);
    // The owner is asked only when that can change the answer: the exported object has no entry
    // for the interface yet, and a proxy for it is registered by now.
    if (result != E_NOINTERFACE || object_->Find(iid) || !HasProxy(iid)) return result;
    const HRESULT asked = Call([this, &iid] {
        object_->AskFor(iid);
        return S_OK;
    });
    return FAILED(asked) ? asked : Find(iid, object);
}

ULONG RemoteObject::Release() {
    const ULONG left = --references_;
    if (left == 0) {
        // The apartment has to drop its entry while this object still exists. From zero on,
        // TryAddRef refuses to revive it.
        user_->Forget(*this);
        delete this;
    }
    return left;
}

HRESULT RemoteObject::Find(REFIID iid, void** object) {
    *object = nullptr;
    if (iid == IUnknown::iid || iid == RemoteObject::iid) {
        *object = this;
    } else {
        // Held from the lookup to the insertion, so two threads cannot make two proxies for one
        // interface.
        const std::lock_guard guard(lock_);
        auto found = proxies_.find(iid);
        if (found == proxies_.end()) {
            IUnknown* target = object_->Find(iid).value_or(nullptr);
            std::unique_ptr<ProxyBase> proxy = target ? CreateProxy(iid, *this, target) : nullptr;
            // When not even IUnknown is found, the object itself is gone, which is told apart from
            // an interface it lacks.
            if (!proxy) return object_->Find(IUnknown::iid) ? E_NOINTERFACE : RPC_E_DISCONNECTED;
            found = proxies_.emplace(iid, std::move(proxy)).first;
        }
        *object = found->second->InterfacePointer();
    }
    // The reference is counted here whichever pointer was handed out.
    AddRef();
    return S_OK;
}

HRESULT RemoteObject::Call(const std::function<HRESULT()>& work) {
    if (ApartmentState::Current() != user_.get()) return RPC_E_WRONG_THREAD;
    const IUnknownPtr kept(this);  // a call that comes back meanwhile may give up the caller's reference
    return object_->Owner().Call(work);
}

bool RemoteObject::TryAddRef() {
    ULONG references = references_;
    // A plain increment could turn 0 into 1 on an object about to be deleted. A failed exchange
    // reloads the count, so the test for zero is made afresh.
    while (references != 0) {
        if (references_.compare_exchange_weak(references, references + 1)) return true;
    }
    return false;
}

}  // namespace com
