/*
 * Keeps a list of proxy makers for each interface id, in the order in which they were added.
 * Registrations add and remove their makers, and CreateProxy runs the first one of the list, all
 * under one mutex. A counter beside the map tells readers, without the lock, that makers have been
 * added since they last looked.
 */
#include "platform/com/ProxyRegistry.h"

#include <algorithm>
#include <atomic>
#include <map>
#include <mutex>

#include "platform/com/ProxyBase.h"
#include "platform/system/NeverDestroyed.h"

namespace com {

namespace {

struct Proxies {
    // Guards the map, also while a proxy is made: its module cannot take it out and go before that is done.
    // Only the module's lock count is changed inside it.
    std::mutex lock;
    std::map<IID, std::vector<MakeProxy>> makers;
    std::atomic<DWORD> generation{0};
};

Proxies& AllProxies() {
    static NeverDestroyed<Proxies> proxies;
    return *proxies;
}

}  // namespace

void AddProxy(REFIID iid, MakeProxy make) {
    Proxies& proxies = AllProxies();
    const std::lock_guard guard(proxies.lock);
    proxies.makers[iid].push_back(make);
    ++proxies.generation;
}

void RemoveProxy(REFIID iid, MakeProxy make) {
    Proxies& proxies = AllProxies();
    const std::lock_guard guard(proxies.lock);
    const auto found = proxies.makers.find(iid);
    if (found == proxies.makers.end()) return;
    std::vector<MakeProxy>& makers = found->second;
    // Takes out one entry only, so a maker that was added twice stays once.
    if (const auto maker = std::find(makers.begin(), makers.end(), make); maker != makers.end())
        makers.erase(maker);
    // No empty list may stay behind: HasProxy looks only for the id, and CreateProxy calls front()
    // without a check.
    if (makers.empty()) proxies.makers.erase(found);
}

bool HasProxy(REFIID iid) {
    Proxies& proxies = AllProxies();
    const std::lock_guard guard(proxies.lock);
    return proxies.makers.contains(iid);
}

std::vector<IID> InterfacesWithProxy() {
    Proxies& proxies = AllProxies();
    const std::lock_guard guard(proxies.lock);
    std::vector<IID> interfaces;
    for (const auto& [iid, makers] : proxies.makers) interfaces.push_back(iid);
    return interfaces;
}

DWORD ProxyGeneration() {
    // An atomic read without the mutex; RemoveProxy leaves the number as it is.
    return AllProxies().generation;
}

std::unique_ptr<ProxyBase> CreateProxy(REFIID iid, RemoteObject& object, IUnknown* target) {
    Proxies& proxies = AllProxies();
    const std::lock_guard guard(proxies.lock);
    const auto found = proxies.makers.find(iid);
    return found == proxies.makers.end() ? nullptr : found->second.front()(object, target);
}

}  // namespace com
