#pragma once

#include <memory>
#include <vector>

#include "platform/com/Unknown.h"

namespace com {

class ProxyBase;
class RemoteObject;

// Makes the proxy through which one thread calls `target`, which lives on another.
using MakeProxy = std::unique_ptr<ProxyBase> (*)(RemoteObject& object, IUnknown* target);

// Several modules may bring a proxy for the same interface; the first one is used for as long as it is there.
void AddProxy(REFIID iid, MakeProxy make);
void RemoveProxy(REFIID iid, MakeProxy make);

bool HasProxy(REFIID iid);
std::vector<IID> InterfacesWithProxy();
// Grows whenever an interface gets a proxy.
DWORD ProxyGeneration();
// Null when the interface has no proxy.
std::unique_ptr<ProxyBase> CreateProxy(REFIID iid, RemoteObject& object, IUnknown* target);

}  // namespace com
