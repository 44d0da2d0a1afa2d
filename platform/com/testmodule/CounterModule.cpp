/*
 * Builds a small COM server around a counter, to be loaded as a module. The exported functions
 * pass their calls to one static server object, which holds the class table, the registry script
 * and the text that replaces %CLSID% in it.
 */
#include "platform/com/Object.h"
#include "platform/com/Proxy.h"
#include "platform/com/Server.h"
#include "platform/com/testmodule/Counter.h"

namespace {

class CCounter : public CComObjectRoot<ICounter> {
public:
    // Counts before it stores, so the first call on a new object gives 1. Each object has its own
    // count.
    HRESULT Next(LONG* number) override {
        *number = ++number_;
        return S_OK;
    }

private:
    LONG number_ = 0;
};

class CounterProxy : public com::Proxy<ICounter> {
public:
    using Proxy::Proxy;
    // Forwards by member pointer; a method added to ICounter needs such a line here too.
    HRESULT Next(LONG* number) override { return Call(&ICounter::Next, number); }
};

const com::ProxyRegistration<ICounter, CounterProxy> counterProxy;

// In registrar scripts NoRemove protects the CLSID key, which other classes share, when this one
// is unregistered.
constexpr const wchar_t* script =
    LR"(
HKCR
{
    Test.Counter.1 = s 'Counter Class'
    {
        CLSID = s '%CLSID%'
    }
    Test.Counter = s 'Counter Class'
    {
        CLSID = s '%CLSID%'
        CurVer = s 'Test.Counter.1'
    }
    NoRemove CLSID
    {
        ForceRemove %CLSID% = s 'Counter Class'
        {
            ProgID = s 'Test.Counter.1'
            VersionIndependentProgID = s 'Test.Counter'
            InprocServer32 = s '%MODULE%'
            {
                val ThreadingModel = s 'Apartment'
            }
        }
    }
}
)";

const com::Server server({{CLSID_Counter, com::CreateClassObject<CCounter>}}, {script},
                         {{L"CLSID", GuidToText(CLSID_Counter)}});

}  // namespace

STDAPI DllGetClassObject(REFCLSID classId, REFIID iid, void** object) {
    return server.GetClassObject(classId, iid, object);
}
STDAPI DllCanUnloadNow() {
    return server.CanUnloadNow();
}
STDAPI DllRegisterServer() {
    return server.RegisterServer();
}
STDAPI DllUnregisterServer() {
    return server.UnregisterServer();
}
