/*
 * Tests the table through its public interface, from one thread, from a second apartment and from
 * several threads at once. The fixture enters an apartment and creates the table; the tests
 * register an object, fetch it by cookie and revoke it, and check who holds the object in between.
 */
#include <gtest/gtest.h>

#include "platform/com/Apartment.h"
#include "platform/com/TestApartment.h"
#include "platform/com/TestObject.h"

namespace {

using IGlobalInterfaceTablePtr = _com_ptr_t<IGlobalInterfaceTable>;

class GlobalInterfaceTableTest : public testing::Test {
protected:
    GlobalInterfaceTableTest() {
        CoInitialize(nullptr);
        table_.CreateInstance(CLSID_StdGlobalInterfaceTable);
    }
    ~GlobalInterfaceTableTest() override {
        // Released by hand, since members are destroyed after this body and so after
        // CoUninitialize.
        table_.Release();
        CoUninitialize();
    }

    ITestObjectPtr Get(DWORD cookie) {
        ITestObjectPtr object;
        // The result is dropped: for an unknown cookie the table writes null, and the tests look
        // at that.
        table_->GetInterfaceFromGlobal(cookie, ITestObject::iid, reinterpret_cast<void**>(&object));
        return object;
    }

    IGlobalInterfaceTablePtr table_;
};

TEST_F(GlobalInterfaceTableTest, HoldsTheObjectUntilItIsRevoked) {
    DWORD endedOn = 0;
    ITestObjectPtr object = CTestObject::Make(&endedOn);
    DWORD cookie = 0;
    ASSERT_EQ(table_->RegisterInterfaceInGlobal(object, ITestObject::iid, &cookie), S_OK);
    EXPECT_NE(cookie, 0u);
    EXPECT_EQ(Get(cookie), object);
    // From here the table holds the last reference, so the object must end inside the revoking
    // call.
    object.Release();
    EXPECT_EQ(endedOn, 0u);

    EXPECT_EQ(table_->RevokeInterfaceFromGlobal(cookie), S_OK);
    EXPECT_EQ(endedOn, GetCurrentThreadId());
    // Starts as something other than null, to show that the failing call clears it.
    void* gone = this;
    EXPECT_EQ(table_->GetInterfaceFromGlobal(cookie, ITestObject::iid, &gone), E_INVALIDARG);
    EXPECT_EQ(gone, nullptr);
    EXPECT_EQ(table_->RevokeInterfaceFromGlobal(cookie), E_INVALIDARG);
}

TEST_F(GlobalInterfaceTableTest, RefusesAnInterfaceThatTheObjectLacks) {
    DWORD cookie = 0;
    EXPECT_EQ(table_->RegisterInterfaceInGlobal(CTestObject::Make(), IDispatch::iid, &cookie), E_NOINTERFACE);
    EXPECT_EQ(cookie, 0u);
}

TEST_F(GlobalInterfaceTableTest, NeverCallsTheOwner) {
    const ITestObjectPtr object = CTestObject::Make();
    DWORD cookie = 0;
    ASSERT_EQ(table_->RegisterInterfaceInGlobal(object, ITestObject::iid, &cookie), S_OK);
    // This thread serves nobody until the other one has its proxy, has queried and released it.
    std::thread([&] {
        // The new thread needs an apartment of its own; Open then imports the object and gives a
        // proxy instead of the object itself.
        CoInitialize(nullptr);
        ITestObjectPtr proxy = Get(cookie);
        EXPECT_TRUE(proxy);
        EXPECT_NE(proxy, object);
        // Goes from the proxy to IUnknown and back. The owner is blocked in join, so a query that
        // had to reach it would hang the test.
        EXPECT_TRUE(ITestObjectPtr(IUnknownPtr(proxy)));
        proxy.Release();
        CoUninitialize();
    }).join();
    table_->RevokeInterfaceFromGlobal(cookie);
}

TEST_F(GlobalInterfaceTableTest, ForgetsTheObjectsOfAnApartmentThatEnds) {
    DWORD cookie = 0;
    {
        TestApartment other;
        other.Run([&] {
            // Registered inside the other apartment, which makes that one the owner of the object.
            EXPECT_EQ(table_->RegisterInterfaceInGlobal(CTestObject::Make(), ITestObject::iid, &cookie),
                      S_OK);
        });
        // While the owner lives, the cookie gives this thread a working proxy.
        EXPECT_EQ(Get(cookie)->DoNothing(), S_OK);
    }
    EXPECT_FALSE(Get(cookie));
}

TEST_F(GlobalInterfaceTableTest, ServesManyThreadsAtOnce) {
    // Declared before the threads and still alive when they are joined, since they run work in it.
    TestApartment owner;
    std::vector<std::thread> users;
    for (int i = 0; i < 4; ++i) {
        users.emplace_back([&] {
            CoInitialize(nullptr);
            // Four threads with 100 rounds make 400 registrations, with at most four entries in
            // the table at a time.
            for (int round = 0; round < 100; ++round) {
                DWORD cookie = 0;
                owner.Run([&] {
                    table_->RegisterInterfaceInGlobal(CTestObject::Make(), ITestObject::iid, &cookie);
                });
                const ITestObjectPtr object = Get(cookie);
                // Revoked before the object is used, so the call below shows that the proxy keeps
                // it alive without the table.
                EXPECT_EQ(table_->RevokeInterfaceFromGlobal(cookie), S_OK);
                EXPECT_EQ(object->DoNothing(), S_OK);
            }
            CoUninitialize();
        });
    }
    for (std::thread& user : users) user.join();
}

}  // namespace
