/*
 * Finds the class object for a class id and creates instances through it. CoCreateInstance calls
 * CoGetClassObject, which looks among the offers registered in the process first and only then
 * loads the module that the registry names. Offers and loaded modules are two process-wide lists,
 * each with a lock of its own. A module that was asked for a class stays loaded until
 * CoFreeUnusedLibraries finds that it can go.
 */
#include "platform/com/ClassObject.h"

#include <algorithm>
#include <mutex>
#include <vector>

#include "platform/com/ApartmentState.h"
#include "platform/com/RegistryTree.h"
#include "platform/system/Module.h"
#include "platform/system/NeverDestroyed.h"

namespace {

struct Offer {
    DWORD cookie;
    CLSID classId;
    IUnknownPtr classObject;
};

struct Offers {
    std::mutex lock;  // guards the members below; only references are counted inside it
    std::vector<Offer> all;
    // Raised before use, so the first cookie is 1.
    DWORD lastCookie = 0;
};

Offers& AllOffers() {
    // Made on first use, so static objects of other files can offer classes during start-up.
    static NeverDestroyed<Offers> offers;
    return *offers;
}

IUnknownPtr FindOffer(REFCLSID classId) {
    Offers& offers = AllOffers();
    const std::lock_guard guard(offers.lock);
    // Searches from the back, so the latest offer wins: with cookies 1 and 2 for one class, 2 is
    // found, and once 2 is revoked, 1 is found again.
    const auto found = std::find_if(offers.all.rbegin(), offers.all.rend(),
                                    [&](const Offer& offer) { return offer.classId == classId; });
    // The result takes its reference while the lock is still held, so a revocation on another
    // thread cannot release the object in between.
    return found == offers.all.rend() ? nullptr : found->classObject;
}

using GetClassObject = HRESULT (*)(REFCLSID, REFIID, void**);
using CanUnloadNow = HRESULT (*)();

// The modules that classes have been asked of, each loaded once. The lock guards the list; a module's answer
// whether it can go is taken inside it.
struct ServerModules {
    std::mutex lock;
    std::vector<HMODULE> loaded;
};

ServerModules& AllServerModules() {
    static NeverDestroyed<ServerModules> modules;
    return *modules;
}

// Keeps this reference to the module, or gives it back when there is one already.
void KeepLoaded(HMODULE module) {
    ServerModules& modules = AllServerModules();
    {
        const std::lock_guard guard(modules.lock);
        // LoadLibraryW adds a reference at each call, but the list holds one per module: after
        // three requests for one module, two references have been given back.
        if (std::find(modules.loaded.begin(), modules.loaded.end(), module) == modules.loaded.end()) {
            modules.loaded.push_back(module);
            return;
        }
    }
    FreeLibrary(module);
}

HRESULT ClassObjectOfModule(REFCLSID classId, REFIID iid, void** object) {
    const std::wstring path = com::RegistryTree::Shared().FindText(L"HKEY_CLASSES_ROOT\\CLSID\\" +
                                                                   GuidToText(classId) + L"\\InprocServer32");
    if (path.empty()) return REGDB_E_CLASSNOTREG;
    const HMODULE module = LoadLibraryW(path.c_str());
    if (!module) return CO_E_DLLNOTFOUND;
    const auto getClassObject = reinterpret_cast<GetClassObject>(GetProcAddress(module, "DllGetClassObject"));
    // A module without this entry gives CO_E_ERRORINDLL, yet it is still kept in the list.
    const HRESULT result = getClassObject ? getClassObject(classId, iid, object) : CO_E_ERRORINDLL;
    KeepLoaded(module);  // after the call: from now on the class object keeps the module
    return result;
}

}  // namespace

HRESULT RegisterModule(LPCWSTR path) {
    const HMODULE module = LoadLibraryW(path);
    if (!module) return CO_E_DLLNOTFOUND;
    const auto registerServer = reinterpret_cast<HRESULT (*)()>(GetProcAddress(module, "DllRegisterServer"));
    const HRESULT result = registerServer ? registerServer() : E_FAIL;
    // Gives back the reference taken above; registering does not enter the module in the list.
    FreeLibrary(module);
    return result;
}

void CoFreeUnusedLibraries() {
    ServerModules& modules = AllServerModules();
    std::vector<HMODULE> unused;
    {
        const std::lock_guard guard(modules.lock);
        std::erase_if(modules.loaded, [&unused](HMODULE module) {
            // A module that lacks this entry, or answers anything but S_OK, stays in the list and
            // loaded.
            const auto canUnloadNow =
                reinterpret_cast<CanUnloadNow>(GetProcAddress(module, "DllCanUnloadNow"));
            if (!canUnloadNow || canUnloadNow() != S_OK) return false;
            unused.push_back(module);
            return true;
        });
    }
    // Freed after the lock is released, because unloading can run the module's own teardown code,
    // which might call back into these functions.
    for (const HMODULE module : unused) FreeLibrary(module);
}

HRESULT CoRegisterClassObject(REFCLSID classId, IUnknown* classObject, DWORD, DWORD, DWORD* cookie) {
    if (!classObject || !cookie) return E_INVALIDARG;
    Offers& offers = AllOffers();
    const std::lock_guard guard(offers.lock);
    *cookie = ++offers.lastCookie;
    offers.all.push_back({*cookie, classId, classObject});
    return S_OK;
}

HRESULT CoRevokeClassObject(DWORD cookie) {
    Offers& offers = AllOffers();
    // Declared before the guard, so it is destroyed after the unlock. The release may be the last
    // one and run the class object's destructor, which must not happen under the lock.
    IUnknownPtr revoked;
    const std::lock_guard guard(offers.lock);
    const auto found = std::find_if(offers.all.begin(), offers.all.end(),
                                    [&](const Offer& offer) { return offer.cookie == cookie; });
    // Also the answer for a cookie that was already revoked.
    if (found == offers.all.end()) return E_INVALIDARG;
    revoked = std::move(found->classObject);
    offers.all.erase(found);
    return S_OK;
}

HRESULT CoGetClassObject(REFCLSID classId, DWORD, void*, REFIID iid, void** object) {
    if (!object) return E_POINTER;
    *object = nullptr;
    // Checked before the offers, so even an offered class needs an apartment on the calling
    // thread.
    if (!com::ApartmentState::Current()) return CO_E_NOTINITIALIZED;
    // This reference keeps the class object alive during the query, even if its offer is revoked
    // meanwhile.
    const IUnknownPtr offered = FindOffer(classId);
    return offered ? offered->QueryInterface(iid, object) : ClassObjectOfModule(classId, iid, object);
}

HRESULT CoCreateInstance(REFCLSID classId, IUnknown* outer, DWORD context, REFIID iid, void** object) {
    if (!object) return E_POINTER;
    *object = nullptr;
    IClassFactoryPtr factory;
    const HRESULT result =
        CoGetClassObject(classId, context, nullptr, IClassFactory::iid, reinterpret_cast<void**>(&factory));
    // The factory decides about `outer`; com::ClassFactory, for one, refuses an outer object
    // unless IUnknown is asked for.
    return FAILED(result) ? result : factory->CreateInstance(outer, iid, object);
}
