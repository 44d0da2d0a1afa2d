/*
 * Makes the channel dictionary available as a COM class from this DLL. The four exported functions
 * pass their calls on to one shared com::Server, which holds the class factory and the
 * registration script.
 */
#include "outside/NorvixSatellite_01/ChannelDictionary.h"
#include "platform/com/Server.h"

namespace {

// NoRemove protects the CLSID key, which all classes on the machine share, when this one is
// unregistered. With the threading model Both, objects may be created in any kind of apartment, so
// the class has to do its own locking.
constexpr wchar_t registration[] =
    LR"(
HKCR
{
    Norvix.ChannelDictionary = s 'ChannelDictionary Class'
    {
        CLSID = s '%CLASS%'
    }
    NoRemove CLSID
    {
        ForceRemove %CLASS% = s 'ChannelDictionary Class'
        {
            ProgID = s 'Norvix.ChannelDictionary'
            InprocServer32 = s '%MODULE%'
            {
                val ThreadingModel = s 'Both'
            }
        }
    }
}
)";

// Built at the first call and not while the DLL is being loaded.
const com::Server& TheServer() {
    static const com::Server server({{CLSID_ChannelDictionary, com::CreateClassObject<CChannelDictionary>}},
                                    {registration}, {{L"CLASS", GuidToText(CLSID_ChannelDictionary)}});
    return server;
}

}  // namespace

STDAPI DllGetClassObject(REFCLSID classId, REFIID iid, void** object) {
    return TheServer().GetClassObject(classId, iid, object);
}
STDAPI DllCanUnloadNow() {
    return TheServer().CanUnloadNow();
}
STDAPI DllRegisterServer() {
    return TheServer().RegisterServer();
}
STDAPI DllUnregisterServer() {
    return TheServer().UnregisterServer();
}
