#include "dtm/core/DTMCore.h"
#include "dtm/runtime/Unload.h"
#include "platform/com/Server.h"

namespace {

constexpr wchar_t application[] =
    LR"(
HKCR
{
    NoRemove AppID
    {
        %APPID% = s 'Quorvane'
        Quorvane.DLL
        {
            val AppID = s '%APPID%'
        }
    }
}
)";

constexpr wchar_t registration[] =
    LR"(
HKCR
{
    Quorvane.DTMCore.1 = s 'DTMCore Class'
    {
        CLSID = s '%CLSID%'
    }
    Quorvane.DTMCore = s 'DTMCore Class'
    {
        CLSID = s '%CLSID%'
        CurVer = s 'Quorvane.DTMCore.1'
    }
    NoRemove CLSID
    {
        ForceRemove %CLSID% = s 'DTMCore Class'
        {
            val AppID = s '%APPID%'
            ProgID = s 'Quorvane.DTMCore.1'
            VersionIndependentProgID = s 'Quorvane.DTMCore'
            Programmable
            InprocServer32 = s '%MODULE%'
            {
                val ThreadingModel = s 'Apartment'
            }
            TypeLib = s '%LIBID%'
        }
    }
}
)";

// Its end is the module's: by then no DTM is left, and nobody logs or translates any more.
class CQuorvaneModule : public com::Server {
public:
    using Server::Server;
    ~CQuorvaneModule() { UnloadRuntime(); }
};

const CQuorvaneModule module({{CLSID_DTMCore, com::CreateClassObject<CDTMCore>}}, {application, registration},
                             {{L"CLSID", GuidToText(CLSID_DTMCore)},
                              {L"APPID", L"{D6563A2F-7BAD-4EF1-8B64-81A7C2F0586E}"},
                              {L"LIBID", L"{ECFCED5E-CA64-4E54-B983-D4CC88C25F33}"}});

}  // namespace

STDAPI DllGetClassObject(REFCLSID classId, REFIID iid, void** object) {
    return module.GetClassObject(classId, iid, object);
}
STDAPI DllCanUnloadNow() {
    return module.CanUnloadNow();
}
STDAPI DllRegisterServer() {
    return module.RegisterServer();
}
STDAPI DllUnregisterServer() {
    return module.UnregisterServer();
}
