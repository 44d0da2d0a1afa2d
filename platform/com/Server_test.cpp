/*
 * Runs a real module, CounterModule.dll, through its life: registered by its entry point, loaded
 * to create a class, kept while in use, and unloaded. CallOnce loads the module only for one entry
 * point, so creating a class afterwards depends on what was written to the registry. Whether the
 * module is loaded is read from the proxy registration of ICounter, which is expected to come and
 * go with it.
 */
#include "platform/com/Server.h"

#include <gtest/gtest.h>

#include "platform/com/Apartment.h"
#include "platform/com/MarshalledInterface.h"
#include "platform/com/ProxyRegistry.h"
#include "platform/com/Registry.h"
#include "platform/com/TestApartment.h"
#include "platform/com/testmodule/Counter.h"

namespace {

using EntryPoint = HRESULT (*)();

// What a host or a DTM does with a module that is not registered yet.
HRESULT CallOnce(const char* entryPoint) {
    const HMODULE module = LoadLibraryW(L"CounterModule.dll");
    if (!module) return CO_E_DLLNOTFOUND;
    // The name must be that of an exported function without parameters, since the cast is not
    // checked.
    const auto function = reinterpret_cast<EntryPoint>(GetProcAddress(module, entryPoint));
    const HRESULT result = function ? function() : CO_E_ERRORINDLL;
    FreeLibrary(module);
    return result;
}

class ServerTest : public testing::Test {
protected:
    ServerTest() {
        CoInitialize(nullptr);
        // The tests start from an empty registry, which the first one relies on when it expects
        // the class to be unknown.
        com::RegistryTree::Shared().Clear();
    }
    ~ServerTest() override { CoUninitialize(); }
};

TEST_F(ServerTest, AClassCanBeCreatedOnceItsModuleIsRegistered) {
    ICounterPtr counter;
    CLSID classId;
    EXPECT_EQ(counter.CreateInstance(CLSID_Counter), REGDB_E_CLASSNOTREG);
    EXPECT_EQ(CLSIDFromProgID(L"Test.Counter", &classId), CO_E_CLASSSTRING);

    ASSERT_EQ(CallOnce("DllRegisterServer"), S_OK);
    // Lower case on purpose: the name was registered as "Test.Counter".
    ASSERT_EQ(CLSIDFromProgID(L"test.counter", &classId), S_OK);
    ASSERT_EQ(counter.CreateInstance(classId), S_OK);
    LONG number = 0;
    EXPECT_EQ(counter->Next(&number), S_OK);
    EXPECT_EQ(number, 1);

    ASSERT_EQ(CallOnce("DllUnregisterServer"), S_OK);
    EXPECT_EQ(counter.CreateInstance(classId), REGDB_E_CLASSNOTREG);
    EXPECT_FALSE(com::RegistryTree::Shared().HasKey(L"HKEY_CLASSES_ROOT\\Test.Counter"));
    // The class's own keys go, but CLSID is shared with other classes and has to stay.
    EXPECT_TRUE(com::RegistryTree::Shared().HasKey(L"HKEY_CLASSES_ROOT\\CLSID"));
}

TEST_F(ServerTest, AModuleStaysAsLongAsItsObjectsAndProxies) {
    ASSERT_EQ(CallOnce("DllRegisterServer"), S_OK);
    ICounterPtr counter;
    {
        TestApartment other;
        // Declared after the apartment and so destroyed before it at the end of the block.
        com::MarshalledInterface sent;
        other.Run([&] {
            ICounterPtr created;
            ASSERT_EQ(created.CreateInstance(CLSID_Counter), S_OK);
            sent = com::MarshalledInterface(created, ICounter::iid);
        });
        // Opened on the test's thread, not on the one that created the object, so the counter is a
        // proxy and the call below is served by the other apartment.
        counter = sent.Open<ICounter>();
        LONG number = 0;
        EXPECT_EQ(counter->Next(&number), S_OK);
        EXPECT_EQ(number, 1);
    }
    // The object ended with its apartment; the proxy is left.
    LONG number = 0;
    EXPECT_EQ(counter->Next(&number), RPC_E_DISCONNECTED);
    // The object is gone, but the proxy's code is in the module, so unloading it now would leave
    // the counter pointing at nothing.
    CoFreeUnusedLibraries();
    EXPECT_TRUE(com::HasProxy(ICounter::iid));

    // Gives up the last proxy; the next call may then unload the module.
    counter.Release();
    CoFreeUnusedLibraries();
    EXPECT_FALSE(com::HasProxy(ICounter::iid)) << "the module is still loaded";
    // The registry entries were not removed, so creating the class finds the module once more.
    EXPECT_EQ(counter.CreateInstance(CLSID_Counter), S_OK) << "it can be loaded again";
}

}  // namespace
