/*
 * Keeps the answers of an object to interface queries, so that other threads can look them up
 * without calling it. AskFor fills the map, Find reads it and ReleaseInterfaces empties it.
 */
#include "platform/com/ExportedObject.h"

#include <utility>

#include "platform/com/ApartmentState.h"
#include "platform/com/ProxyRegistry.h"

namespace com {

ExportedObject::ExportedObject(std::shared_ptr<ApartmentState> owner, IUnknown* identity)
    : owner_(std::move(owner)), interfaces_{{IUnknown::iid, identity}} {}

void ExportedObject::AskFor(REFIID iid) {
    // Read before the list of interfaces, so that a generation that begins in between makes the
    // next call ask again.
    const DWORD generation = ProxyGeneration();
    if (asked_ == generation && Find(iid)) return;
    asked_ = generation;
    std::vector<IID> interfaces = InterfacesWithProxy();
    interfaces.push_back(iid);
    IUnknown* identity = *Find(IUnknown::iid);
    for (const IID& wanted : interfaces) {
        if (Find(wanted)) continue;
        void* found = nullptr;
        // A refusal is stored as null, which Find tells apart from an interface that was not asked
        // for.
        if (FAILED(identity->QueryInterface(wanted, &found))) found = nullptr;
        IUnknownPtr pointer(static_cast<IUnknown*>(found), false);
        const std::lock_guard guard(lock_);
        interfaces_.emplace(wanted, std::move(pointer));
    }
}

void ExportedObject::ReleaseInterfaces() {
    // Declared before the guard, so the references are released after the lock is free.
    std::map<IID, IUnknownPtr> released;
    const std::lock_guard guard(lock_);
    released.swap(interfaces_);
}

std::optional<IUnknown*> ExportedObject::Find(REFIID iid) const {
    const std::lock_guard guard(lock_);
    const auto found = interfaces_.find(iid);
    if (found == interfaces_.end()) return std::nullopt;
    return found->second.GetInterfacePtr();
}

}  // namespace com
