#pragma once

#include <functional>

#include "platform/com/Module.h"
#include "platform/com/Unknown.h"

namespace com {

class RemoteObject;

// What every proxy has: the object that it stands for. A proxy keeps the module that brought it loaded.
class ProxyBase {
public:
    virtual ~ProxyBase() = default;
    ProxyBase(const ProxyBase&) = delete;
    ProxyBase& operator=(const ProxyBase&) = delete;

    // The pointer to hand out.
    virtual void* InterfacePointer() = 0;

protected:
    explicit ProxyBase(RemoteObject& object) : object_(object) {}

    // The object's identity for this thread, which also counts the references.
    IUnknown& Object() const;
    // Runs `work` on the object's thread and returns its result, or what kept it from running.
    HRESULT CallOwner(const std::function<HRESULT()>& work);

private:
    RemoteObject& object_;
    ModuleLock moduleLock_;
};

}  // namespace com
