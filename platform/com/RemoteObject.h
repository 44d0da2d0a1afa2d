#pragma once

#include <atomic>
#include <functional>
#include <map>
#include <memory>
#include <mutex>

#include "platform/com/ProxyBase.h"
#include "platform/com/Unknown.h"

namespace com {

class ApartmentState;
class ExportedObject;

// An object of another apartment as one apartment sees it: its identity, which all its proxies share, and the
// proxies themselves. Its calls belong to its apartment's thread; references may be given back on any.
class RemoteObject final : public IUnknown {
public:
    // Answered by nothing else, so it tells a proxy from an object.
    static constexpr GUID iid = "6C0A8D0E-51F4-4C60-9D1B-6B0E3C1A9F27"_guid;
    using Parent = IUnknown;

    RemoteObject(std::shared_ptr<ApartmentState> user, std::shared_ptr<ExportedObject> object);
    ~RemoteObject();

    const std::shared_ptr<ExportedObject>& Exported() const { return object_; }

    // May call the owner for an interface whose proxy was not there yet when the object was handed out.
    HRESULT QueryInterface(REFIID iid, void** object) override;
    ULONG AddRef() override { return ++references_; }
    ULONG Release() override;

    // As QueryInterface, but never calls the owner.
    HRESULT Find(REFIID iid, void** object);
    // Runs `work` on the object's thread.
    HRESULT Call(const std::function<HRESULT()>& work);

    // False when the last reference has gone already.
    bool TryAddRef();

private:
    const std::shared_ptr<ApartmentState> user_;
    const std::shared_ptr<ExportedObject> object_;
    std::atomic<ULONG> references_{0};

    std::mutex lock_;  // guards the map only; the proxy registry's lock is taken inside it
    std::map<IID, std::unique_ptr<ProxyBase>> proxies_;
};

}  // namespace com
