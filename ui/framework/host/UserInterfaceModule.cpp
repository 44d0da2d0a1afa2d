#include "ui/framework/host/UserInterfaceModule.h"

namespace {

constexpr const wchar_t* appIdScript =
    LR"(
HKCR
{
    NoRemove AppID
    {
        %APPID% = s '%NAME%'
        %NAME%.DLL
        {
            val AppID = s '%APPID%'
        }
    }
}
)";

// MiscStatus: draws itself anew in a new size, is no link source, and is active whenever it is visible, after
// it has got its site.
constexpr const wchar_t* controlScript =
    LR"(
HKCR
{
    %NAME%.UICtrl.1 = s '%NAME%.UICtrl Class'
    {
        CLSID = s '%CLSID%'
    }
    %NAME%.UICtrl = s '%NAME%.UICtrl Class'
    {
        CLSID = s '%CLSID%'
        CurVer = s '%NAME%.UICtrl.1'
    }
    NoRemove CLSID
    {
        ForceRemove %CLSID% = s '%NAME%.UICtrl Class'
        {
            ProgID = s '%NAME%.UICtrl.1'
            VersionIndependentProgID = s '%NAME%.UICtrl'
            Programmable
            InprocServer32 = s '%MODULE%'
            {
                val ThreadingModel = s 'Apartment'
            }
            val AppID = s '%APPID%'
            Control
            ToolboxBitmap32 = s '%MODULE%, 102'
            MiscStatus = s '0'
            {
                1 = s '131473'
            }
            TypeLib = s '%TYPELIB%'
            Version = s '1.0'
        }
    }
}
)";

// The entry points of this module serve it.
const com::Server* server = nullptr;

std::wstring NameOf(std::wstring_view progId) {
    return std::wstring(progId.substr(0, progId.find(L'.')));
}

}  // namespace

UserInterfaceModule::UserInterfaceModule(const UserInterface& identity,
                                         HRESULT (*createClassObject)(REFIID iid, void** object))
    : server_({{identity.classId, createClassObject}}, {appIdScript, controlScript},
              {{L"NAME", NameOf(identity.progId)},
               {L"CLSID", GuidToText(identity.classId)},
               {L"TYPELIB", GuidToText(identity.typeLibraryId)},
               {L"APPID", GuidToText(identity.appId)}}) {
    server = &server_;
}

STDAPI DllGetClassObject(REFCLSID classId, REFIID iid, void** object) {
    return server->GetClassObject(classId, iid, object);
}
STDAPI DllCanUnloadNow() {
    return server->CanUnloadNow();
}
STDAPI DllRegisterServer() {
    return server->RegisterServer();
}
STDAPI DllUnregisterServer() {
    return server->UnregisterServer();
}
