#pragma once

#include <map>
#include <memory>
#include <mutex>
#include <optional>

#include "platform/com/ComPtr.h"

namespace com {

class ApartmentState;

// An object that other apartments hold. It is asked for its interfaces on its own thread when it is handed
// out, so that nobody has to call it for them later. The references to it are taken and released on that
// thread only.
class ExportedObject {
public:
    // `identity` is the object's IUnknown.
    ExportedObject(std::shared_ptr<ApartmentState> owner, IUnknown* identity);

    ApartmentState& Owner() const { return *owner_; }

    // --- on the object's thread ---
    // Asks for this interface and for every one that has a proxy by now.
    void AskFor(REFIID iid);
    void ReleaseInterfaces();

    // --- from any thread ---
    // Null when the object does not have the interface, nothing when it has not been asked.
    std::optional<IUnknown*> Find(REFIID iid) const;

private:
    const std::shared_ptr<ApartmentState> owner_;
    DWORD asked_ = 0;  // the proxy generation whose interfaces are known

    mutable std::mutex lock_;  // guards the map only; nothing is called inside it
    std::map<IID, IUnknownPtr> interfaces_;
};

}  // namespace com
