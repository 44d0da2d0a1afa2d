#pragma once

#include <mutex>

#include "platform/com/Apartment.h"
#include "platform/com/ComPtr.h"

// Interface pointers never go from one thread to another directly: the thread that has one registers it here,
// and others fetch it by its cookie. Usable from any thread.
class CGIT {
public:
    // The cookie, never 0. Throws InterfaceNotRegistered when the interface cannot be registered.
    DWORD RegisterInterface(IUnknown* object, REFIID iid);
    template <class Interface>
    DWORD RegisterInterface(Interface* object) {
        return RegisterInterface(object, Interface::iid);
    }
    template <class Interface>
    DWORD RegisterInterface(const _com_ptr_t<Interface>& object) {
        return RegisterInterface(object.GetInterfacePtr(), Interface::iid);
    }

    // A pointer for the calling thread; empty for the cookie 0 and for one that was revoked.
    template <class Interface>
    _com_ptr_t<Interface> GetInterface(DWORD cookie) {
        return {static_cast<Interface*>(Fetch(cookie, Interface::iid)), false};
    }

    void RevokeInterface(DWORD cookie);

private:
    using TablePtr = _com_ptr_t<IGlobalInterfaceTable>;

    void* Fetch(DWORD cookie, REFIID iid);
    TablePtr GetTable();

    std::mutex lock_;  // for table_; only the list of COM classes is locked inside it
    TablePtr table_;   // made when it is first needed
};

CGIT& GetGIT();
