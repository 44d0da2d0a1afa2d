#include "platform/com/Apartment.h"

#include <array>
#include <gtest/gtest.h>
#include <mutex>

#include "platform/com/MarshalledInterface.h"
#include "platform/com/TestApartment.h"
#include "platform/com/TestObject.h"

namespace {

class ApartmentTest : public testing::Test {
protected:
    ApartmentTest() { CoInitialize(nullptr); }
    ~ApartmentTest() override { CoUninitialize(); }

    // An object of another apartment.
    static ITestObjectPtr MakeIn(TestApartment& apartment, DWORD* endedOn = nullptr) {
        com::MarshalledInterface sent;
        apartment.Run([&] { sent = com::MarshalledInterface(CTestObject::Make(endedOn), ITestObject::iid); });
        return sent.Open<ITestObject>();
    }
};

TEST_F(ApartmentTest, EachEntryNeedsItsExit) {
    EXPECT_EQ(CoInitialize(nullptr), S_FALSE);
    CoUninitialize();
    void* object = nullptr;
    EXPECT_EQ(CoCreateInstance(CLSID_StdGlobalInterfaceTable, nullptr, 23, IUnknown::iid, &object), S_OK);
    static_cast<IUnknown*>(object)->Release();
    std::thread([&] {
        EXPECT_EQ(CoCreateInstance(CLSID_StdGlobalInterfaceTable, nullptr, 23, IUnknown::iid, &object),
                  CO_E_NOTINITIALIZED);
    }).join();
}

TEST_F(ApartmentTest, CallsGoBackAndForthAsOneLogicalThread) {
    TestApartment left;
    TestApartment right;
    const ITestObjectPtr mine = CTestObject::Make();
    const ITestObjectPtr object = MakeIn(left);
    GUID logicalThread;
    CoGetCurrentLogicalThreadId(&logicalThread);
    EXPECT_EQ(object->CountDown(mine, 9, logicalThread), S_OK);
    EXPECT_EQ(object->CountDown(MakeIn(right), 9, logicalThread), S_OK) << "two others for this one";

    GUID after;
    CoGetCurrentLogicalThreadId(&after);
    EXPECT_EQ(after, logicalThread);
    left.Run([&] {
        GUID theirs;
        CoGetCurrentLogicalThreadId(&theirs);
        EXPECT_NE(theirs, logicalThread);
        EXPECT_NE(theirs, GUID_NULL);
    });
}

TEST_F(ApartmentTest, EndFailsWaitingAndLaterCalls) {
    DWORD endedOn = 0;
    DWORD thread = 0;
    com::MarshalledInterface sent;
    const HANDLE ready = CreateEventW(nullptr, TRUE, FALSE, nullptr);
    const HANDLE leave = CreateEventW(nullptr, TRUE, FALSE, nullptr);
    const HANDLE left = CreateEventW(nullptr, TRUE, FALSE, nullptr);
    const HANDLE stop = CreateEventW(nullptr, TRUE, FALSE, nullptr);
    std::thread owner([&] {
        CoInitialize(nullptr);
        thread = GetCurrentThreadId();
        sent = com::MarshalledInterface(CTestObject::Make(&endedOn), ITestObject::iid);
        SetEvent(ready);
        WaitForSingleObject(leave, INFINITE);  // serves nobody
        Sleep(20);                             // most likely the call is waiting by now
        CoUninitialize();
        SetEvent(left);
        WaitServing(1, &stop, INFINITE);  // the thread goes on
    });
    WaitForSingleObject(ready, INFINITE);
    ITestObjectPtr object = sent.Open<ITestObject>();
    SetEvent(leave);
    EXPECT_EQ(object->DoNothing(), RPC_E_DISCONNECTED);
    WaitForSingleObject(left, INFINITE);
    EXPECT_EQ(object->DoNothing(), RPC_E_DISCONNECTED);
    EXPECT_EQ(endedOn, thread);
    object.Release();
    sent = com::MarshalledInterface();
    SetEvent(stop);
    owner.join();
    for (const HANDLE event : {ready, leave, left, stop}) CloseHandle(event);
}

TEST_F(ApartmentTest, AThreadThatEndsLeavesItsApartment) {
    DWORD endedOn = 0;
    DWORD thread = 0;
    com::MarshalledInterface sent;
    std::thread([&] {
        CoInitialize(nullptr);
        CoInitialize(nullptr);
        thread = GetCurrentThreadId();
        sent = com::MarshalledInterface(CTestObject::Make(&endedOn), ITestObject::iid);
    }).join();
    EXPECT_EQ(endedOn, thread);
    void* object = nullptr;
    EXPECT_EQ(sent.Open(ITestObject::iid, &object), RPC_E_DISCONNECTED);
}

TEST_F(ApartmentTest, AWaitServesCalls) {
    TestApartment other;
    const com::MarshalledInterface mine(CTestObject::Make(), ITestObject::iid);
    const HANDLE never = CreateEventW(nullptr, FALSE, FALSE, nullptr);
    const HANDLE served = CreateEventW(nullptr, FALSE, FALSE, nullptr);
    const HANDLE handles[] = {never, served};
    std::thread caller([&] {
        CoInitialize(nullptr);
        EXPECT_EQ(mine.Open<ITestObject>()->DoNothing(), S_OK);
        CoUninitialize();
        SetEvent(served);
    });
    DWORD index = 0;
    EXPECT_EQ(CoWaitForMultipleHandles(0, INFINITE, 2, handles, &index), S_OK);
    EXPECT_EQ(index, 1u);
    EXPECT_EQ(CoWaitForMultipleHandles(0, 1, 2, handles, &index), RPC_S_CALLPENDING);
    caller.join();
    CloseHandle(never);
    CloseHandle(served);
}

// Two apartments call each other and hand the same objects over again and again, while their last references
// come and go.
TEST_F(ApartmentTest, ServesManyThreadsAtOnce) {
    TestApartment owner;
    const ITestObjectPtr object = MakeIn(owner);
    const com::MarshalledInterface sent(object, ITestObject::iid);
    std::vector<std::thread> callers;
    for (int i = 0; i < 4; ++i) {
        callers.emplace_back([&] {
            CoInitialize(nullptr);
            GUID logicalThread;
            CoGetCurrentLogicalThreadId(&logicalThread);
            for (int round = 0; round < 200; ++round) {
                const ITestObjectPtr target = sent.Open<ITestObject>();
                EXPECT_EQ(target->CountDown(CTestObject::Make(), 3, logicalThread), S_OK);
            }
            CoUninitialize();
        });
    }
    for (std::thread& caller : callers) caller.join();
    EXPECT_EQ(object->DoNothing(), S_OK);
}

TEST_F(ApartmentTest, EndsWhileOthersGetAndCallItsObjects) {
    std::mutex lock;  // guards the objects
    std::array<com::MarshalledInterface, 4> objects;
    std::vector<std::thread> threads;
    for (std::size_t own = 0; own < objects.size(); ++own) {
        threads.emplace_back([&, own] {
            for (std::size_t round = 0; round < 500; ++round) {
                CoInitialize(nullptr);
                com::MarshalledInterface mine(CTestObject::Make(), ITestObject::iid);
                com::MarshalledInterface other;
                {
                    const std::lock_guard guard(lock);
                    std::swap(objects[own], mine);
                    other = objects[(own + round) % objects.size()];
                }
                ITestObjectPtr object;
                HRESULT result = other.Open(ITestObject::iid, reinterpret_cast<void**>(&object));
                if (object) result = object->DoNothing();
                EXPECT_TRUE(result == S_OK || result == RPC_E_DISCONNECTED) << result;
                CoUninitialize();
            }
        });
    }
    for (std::thread& thread : threads) thread.join();
}

}  // namespace
