#pragma once

#include <vector>

#include "platform/com/ClassObject.h"
#include "platform/com/Module.h"
#include "platform/com/RegistryScript.h"
#include "platform/system/Module.h"

// A module that serves classes has one Server and the four entry points:
//
//     static const com::Server server({{CLSID_Thing, com::CreateClassObject<CThing>}}, {script});
//
//     STDAPI DllGetClassObject(REFCLSID classId, REFIID iid, void** object) {
//         return server.GetClassObject(classId, iid, object);
//     }
//     STDAPI DllCanUnloadNow() { return server.CanUnloadNow(); }
//     STDAPI DllRegisterServer() { return server.RegisterServer(); }
//     STDAPI DllUnregisterServer() { return server.UnregisterServer(); }

// An exported entry point; everything else in a module is hidden.
#define STDAPI extern "C" [[gnu::visibility("default")]] HRESULT

namespace com {

class Server {
public:
    struct Class {
        CLSID classId;
        HRESULT (*createClassObject)(REFIID iid, void** object);
    };

    // The scripts are registered in this order and unregistered in the opposite one. "%MODULE%" in them is
    // the module's path.
    Server(std::vector<Class> classes, std::vector<const wchar_t*> scripts,
           RegistryScript::Replacements replacements = {})
        : Server(moduleLocks, std::move(classes), std::move(scripts), std::move(replacements)) {}

    HRESULT GetClassObject(REFCLSID classId, REFIID iid, void** object) const;
    HRESULT CanUnloadNow() const;  // S_FALSE while anything in the module is used
    HRESULT RegisterServer() const;
    HRESULT UnregisterServer() const;

private:
    Server(const std::atomic<LONG>& locks, std::vector<Class> classes, std::vector<const wchar_t*> scripts,
           RegistryScript::Replacements replacements);

    std::vector<RegistryScript> ReadScripts() const;

    const std::atomic<LONG>& locks_;  // of the module
    const std::vector<Class> classes_;
    const std::vector<const wchar_t*> scripts_;
    RegistryScript::Replacements replacements_;
};

}  // namespace com
