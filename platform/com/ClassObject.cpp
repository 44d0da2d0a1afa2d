#include "platform/com/ClassObject.h"

#include <mutex>
#include <vector>

#include "platform/com/ApartmentState.h"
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
    DWORD lastCookie = 0;
};

Offers& AllOffers() {
    static NeverDestroyed<Offers> offers;
    return *offers;
}

IUnknownPtr FindOffer(REFCLSID classId) {
    Offers& offers = AllOffers();
    const std::lock_guard guard(offers.lock);
    const auto found = std::find_if(offers.all.rbegin(), offers.all.rend(),
                                    [&](const Offer& offer) { return offer.classId == classId; });
    return found == offers.all.rend() ? nullptr : found->classObject;
}

}  // namespace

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
    IUnknownPtr revoked;
    const std::lock_guard guard(offers.lock);
    const auto found = std::find_if(offers.all.begin(), offers.all.end(),
                                    [&](const Offer& offer) { return offer.cookie == cookie; });
    if (found == offers.all.end()) return E_INVALIDARG;
    revoked = std::move(found->classObject);
    offers.all.erase(found);
    return S_OK;
}

HRESULT CoGetClassObject(REFCLSID classId, DWORD, void*, REFIID iid, void** object) {
    if (!object) return E_POINTER;
    *object = nullptr;
    if (!com::ApartmentState::Current()) return CO_E_NOTINITIALIZED;
    const IUnknownPtr offered = FindOffer(classId);
    return offered ? offered->QueryInterface(iid, object) : REGDB_E_CLASSNOTREG;
}

HRESULT CoCreateInstance(REFCLSID classId, IUnknown* outer, DWORD context, REFIID iid, void** object) {
    if (!object) return E_POINTER;
    *object = nullptr;
    IClassFactoryPtr factory;
    const HRESULT result =
        CoGetClassObject(classId, context, nullptr, IClassFactory::iid, reinterpret_cast<void**>(&factory));
    return FAILED(result) ? result : factory->CreateInstance(outer, iid, object);
}
