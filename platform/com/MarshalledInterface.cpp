/*
 * Carries an interface pointer between apartments by sharing the exported object behind it. The
 * constructor finds or makes that export and checks the interface; Open then gives the object
 * itself in the owner's apartment and a proxy in others.
 */
#include "platform/com/MarshalledInterface.h"

#include "platform/com/ApartmentState.h"
#include "platform/com/ExportedObject.h"
#include "platform/com/RemoteObject.h"

namespace com {

MarshalledInterface::MarshalledInterface(IUnknown* object, REFIID iid) {
    if (!object) return;
    ApartmentState* apartment = ApartmentState::Current();
    if (!apartment) _com_raise_error(CO_E_NOTINITIALIZED);
    // A proxy passes on the export it stands for, so the receiver is tied to the real owner and
    // not to this apartment.
    if (const _com_ptr_t<RemoteObject> remote(object); remote) {
        object_ = remote->Exported();
    } else {
        const IUnknownPtr identity = [object] {
            void* found = nullptr;
            if (FAILED(object->QueryInterface(IUnknown::iid, &found))) _com_raise_error(E_NOINTERFACE);
            return IUnknownPtr(static_cast<IUnknown*>(found), false);
        }();
        object_ = apartment->Export(identity);
        if (!object_) _com_raise_error(RPC_E_DISCONNECTED);
        object_->AskFor(iid);
    }
    // A refused interface and one that was not asked for both end as E_NOINTERFACE.
    if (!object_->Find(iid).value_or(nullptr)) _com_raise_error(E_NOINTERFACE);
}

HRESULT MarshalledInterface::Open(REFIID iid, void** object) const {
    *object = nullptr;
    if (!object_) return S_OK;
    ApartmentState* apartment = ApartmentState::Current();
    if (!apartment) return CO_E_NOTINITIALIZED;
    if (apartment != &object_->Owner()) return apartment->Import(object_)->Find(iid, object);
    const auto identity = object_->Find(IUnknown::iid);
    // The identity is missing once the export has released its interfaces.
    return identity ? (*identity)->QueryInterface(iid, object) : RPC_E_DISCONNECTED;
}

}  // namespace com
