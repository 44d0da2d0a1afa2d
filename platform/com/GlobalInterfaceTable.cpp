/*
 * Maps cookies to marshalled interfaces for the whole process. Registering stores an entry under a
 * new cookie, getting opens a copy of it in the caller's apartment, and revoking takes it out. An
 * apartment that ends has its entries dropped. In all of these, calls that may reach an object are
 * kept outside the lock.
 */
#include "platform/com/GlobalInterfaceTable.h"

#include <map>
#include <mutex>
#include <vector>

#include "platform/com/Apartment.h"
#include "platform/com/ClassObject.h"
#include "platform/com/ComError.h"
#include "platform/com/ExportedObject.h"
#include "platform/com/MarshalledInterface.h"
#include "platform/system/NeverDestroyed.h"

namespace {

struct Entries {
    // Guards the members below. No entry ends while it is held, since that may end its object.
    std::mutex lock;
    std::map<DWORD, com::MarshalledInterface> ofCookie;
    DWORD lastCookie = 0;
};

Entries& AllEntries() {
    static NeverDestroyed<Entries> entries;
    return *entries;
}

// Every object of this class is the one table of the process.
class CGlobalInterfaceTable : public CComObjectRoot<IGlobalInterfaceTable> {
public:
    HRESULT RegisterInterfaceInGlobal(IUnknown* object, REFIID iid, DWORD* cookie) override {
        if (!object || !cookie) return E_INVALIDARG;
        *cookie = 0;
        try {
            // Made before the lock is taken, since it may query the object. A missing interface or
            // apartment raises here and becomes the result below.
            com::MarshalledInterface entry(object, iid);
            Entries& entries = AllEntries();
            const std::lock_guard guard(entries.lock);
            // Zero is never given out, as it stands for no cookie. After 0xFFFFFFFF the counter
            // wraps to 0, moves on to 1, and goes further while that number is still in use.
            do {
                ++entries.lastCookie;
            } while (entries.lastCookie == 0 || entries.ofCookie.contains(entries.lastCookie));
            entries.ofCookie.emplace(entries.lastCookie, std::move(entry));
            *cookie = entries.lastCookie;
            return S_OK;
        } catch (const _com_error& error) {
            return error.Error();
        }
    }

    HRESULT RevokeInterfaceFromGlobal(DWORD cookie) override {
        Entries& entries = AllEntries();
        // Declared before the guard, so the entry ends after the unlocking. An unknown cookie
        // leaves it empty.
        std::map<DWORD, com::MarshalledInterface>::node_type revoked;
        const std::lock_guard guard(entries.lock);
        revoked = entries.ofCookie.extract(cookie);
        return revoked ? S_OK : E_INVALIDARG;
    }

    HRESULT GetInterfaceFromGlobal(DWORD cookie, REFIID iid, void** object) override {
        if (!object) return E_POINTER;
        *object = nullptr;
        Entries& entries = AllEntries();
        com::MarshalledInterface entry;
        {
            const std::lock_guard guard(entries.lock);
            const auto found = entries.ofCookie.find(cookie);
            if (found == entries.ofCookie.end()) return E_INVALIDARG;
            // The copy shares the exported object, so it can be opened without the lock even if
            // another thread revokes the cookie meanwhile.
            entry = found->second;
        }
        return entry.Open(iid, object);
    }
};

const com::OfferedClass<CGlobalInterfaceTable> globalInterfaceTable(CLSID_StdGlobalInterfaceTable);

}  // namespace

void com::DropFromInterfaceTable(const ApartmentState& apartment) {
    Entries& entries = AllEntries();
    // Outlives the guard, so the dropped entries end after the unlocking.
    std::vector<com::MarshalledInterface> dropped;
    const std::lock_guard guard(entries.lock);
    std::erase_if(entries.ofCookie, [&](auto& entry) {
        // Object() is not null here, because registering refuses a null object.
        if (&entry.second.Object()->Owner() != &apartment) return false;
        dropped.push_back(std::move(entry.second));
        return true;
    });
}
