// A round trip of a command with ten values: its request out of a memory, and an answer into it.

#include <benchmark/benchmark.h>

#include "DeviceModel/CommandAssembler.h"
#include "DeviceModel/CommonServices.h"
#include "DeviceModel/ParameterFactory.h"
#include "DeviceModel/ValueTypes.h"
#include "DeviceModel/VirtualMemory.h"

static void RoundTrip(benchmark::State& state) {
    CCommonServices services;
    CVirtualMemory memory(nullptr, &services, L"OnlineParameters", true);
    CCommandAssembler assembler(&services, nullptr);
    auto command = std::make_unique<CCommand>(L"");
    command->AddTransaction(0);
    for (LONG id = 1; id <= 10; ++id) {
        CParameterFactory(&memory, nullptr).CreateNumericParameter(id, L"", ValueType::UInt16);
        command->AddRequestParameter(id, 0, 0, -1, 0);
        command->AddResponseParameter(id, 0, 0, -1, 0);
    }
    assembler.AddCommand(std::move(command), 1);
    const std::wstring answers[] = {std::wstring(40, L'1'), std::wstring(40, L'2')};
    std::size_t turn = 0;
    for (auto _ : state) {
        benchmark::DoNotOptimize(assembler.AssembleRequest(1, 0, memory));
        assembler.AnalyseHexStringByteArray(answers[++turn % 2], {1, 0}, memory);
    }
}
BENCHMARK(RoundTrip)->Iterations(100000)->Unit(benchmark::kMicrosecond);
