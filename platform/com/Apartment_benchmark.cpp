#include <benchmark/benchmark.h>

#include "platform/com/MarshalledInterface.h"
#include "platform/com/TestApartment.h"
#include "platform/com/TestObject.h"

namespace {

// One empty call into another apartment, there and back.
void CallAnotherApartment(benchmark::State& state) {
    CoInitialize(nullptr);
    {
        TestApartment other;
        com::MarshalledInterface sent;
        other.Run([&] { sent = com::MarshalledInterface(CTestObject::Make(), ITestObject::iid); });
        const ITestObjectPtr object = sent.Open<ITestObject>();
        for (auto _ : state) object->DoNothing();
    }
    CoUninitialize();
}
BENCHMARK(CallAnotherApartment)->UseRealTime();

// The same with a new object that goes along.
void HandAnObjectOver(benchmark::State& state) {
    CoInitialize(nullptr);
    {
        TestApartment other;
        com::MarshalledInterface sent;
        other.Run([&] { sent = com::MarshalledInterface(CTestObject::Make(), ITestObject::iid); });
        const ITestObjectPtr object = sent.Open<ITestObject>();
        GUID logicalThread;
        CoGetCurrentLogicalThreadId(&logicalThread);
        for (auto _ : state) object->CountDown(CTestObject::Make(), 0, logicalThread);
    }
    CoUninitialize();
}
BENCHMARK(HandAnObjectOver)->UseRealTime();

}  // namespace
