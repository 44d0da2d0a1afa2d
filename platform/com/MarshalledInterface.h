#pragma once

#include <memory>

#include "platform/com/ComPtr.h"

namespace com {

class ExportedObject;

// An interface pointer on its way to another apartment: made where it is valid, opened where it is to be
// used. Holds the object.
class MarshalledInterface {
public:
    MarshalledInterface() = default;  // a null pointer
    // Raises E_NOINTERFACE when the object does not have that interface, CO_E_NOTINITIALIZED outside
    // apartments.
    MarshalledInterface(IUnknown* object, REFIID iid);

    // The very object in its own apartment, a proxy elsewhere. Never calls the owner.
    HRESULT Open(REFIID iid, void** object) const;

    template <class Interface>
    _com_ptr_t<Interface> Open() const {
        _com_ptr_t<Interface> object;
        const HRESULT result = Open(Interface::iid, reinterpret_cast<void**>(&object));
        if (FAILED(result)) _com_raise_error(result);
        return object;
    }

    // Null for a null pointer.
    const ExportedObject* Object() const { return object_.get(); }

private:
    std::shared_ptr<ExportedObject> object_;
};

}  // namespace com
