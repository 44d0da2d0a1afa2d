/*
 * Answers a module's four entry points from a table of classes and a list of registry scripts. The
 * scripts are kept as text and read anew for each registration or removal. Errors raised on the
 * way are caught as _com_error and returned as HRESULTs, so they do not cross the entry point as
 * exceptions.
 */
#include "platform/com/Server.h"

#include <ranges>
#include <utility>

#include "platform/com/ComError.h"

namespace com {

Server::Server(const std::atomic<LONG>& locks, std::vector<Class> classes,
               std::vector<const wchar_t*> scripts, RegistryScript::Replacements replacements)
    : locks_(locks),
      classes_(std::move(classes)),
      scripts_(std::move(scripts)),
      replacements_(std::move(replacements)) {
    // The lock counter lies inside the module it belongs to, so its address leads to that module's
    // path. A MODULE entry passed in by the caller is overwritten.
    replacements_[L"MODULE"] = GetModuleFileNameW(ModuleOfAddress(&locks));
}

HRESULT Server::GetClassObject(REFCLSID classId, REFIID iid, void** object) const {
    if (!object) return E_POINTER;
    *object = nullptr;
    for (const Class& offered : classes_) {
        if (offered.classId == classId) return offered.createClassObject(iid, object);
    }
    return CLASS_E_CLASSNOTAVAILABLE;
}

HRESULT Server::CanUnloadNow() const {
    return locks_ == 0 ? S_OK : S_FALSE;
}

HRESULT Server::RegisterServer() const {
    try {
        // All scripts are read before the first one is registered, so a malformed one fails the
        // call while the registry is still unchanged.
        for (const RegistryScript& script : ReadScripts()) script.Register();
        return S_OK;
    } catch (const _com_error& error) {
        return error.Error();
    }
}

HRESULT Server::UnregisterServer() const {
    try {
        // The last script goes first, so keys it put below those of an earlier script are gone
        // when that one is removed.
        for (const RegistryScript& script : std::views::reverse(ReadScripts())) script.Unregister();
        return S_OK;
    } catch (const _com_error& error) {
        return error.Error();
    }
}

std::vector<RegistryScript> Server::ReadScripts() const {
    std::vector<RegistryScript> scripts;
    for (const wchar_t* text : scripts_) scripts.emplace_back(text, replacements_);
    return scripts;
}

}  // namespace com
