#include "dtm/DtmSpecific/ProfibusCommandInitializerCustom.h"

#include "dtm/runtime/CatchLadder.h"

namespace {

// clang-format off
constexpr RecordRow processData[] = {
    //index bytes read  write   parameter
    {26, 2, 35000, 35001, {{1028}}},
    {27, 2, 35002, 35003, {{1020}}},
    {29, 2, 35004, 35005, {{1021}}},
    {30, 2, 35006,     0, {{1022}}},
    {31, 2, 35007,     0, {{1023}}},
    {32, 2, 35008,     0, {{1024}}},
    {33, 2, 35009,     0, {{1025}}},
    {34, 2, 35010,     0, {{1026}}},
    {36, 2, 35011,     0, {{1027}}},
};
// clang-format on

}  // namespace

void CProfibusCommandInitializerCustom::Initialize() {
    CProfibusCommandInitializer::Initialize();
    LogFailures({}, [&] {
        for (const RecordRow& record : processData) {
            AddCommand(record, CProfibusCommand::Read, std::to_wstring(record.read));
            AddCommand(record, CProfibusCommand::Write, std::to_wstring(record.write));
        }
    });
}
