#include "dtm/actuator/ControlFlags.h"

#include <vector>

#include "DeviceModel/EnumeratedParameter.h"
#include "DeviceModel/ICommunication.h"
#include "DeviceModel/IVirtualMemory.h"
#include "dtm/runtime/CatchLadder.h"

namespace {

constexpr LONG clearFlags[] = {32, 33, 34};  // log, close starts, open starts
constexpr LONG relayOutputs[] = {35, 36, 37, 38};

bool IsClearFlag(LONG id) {
    return id >= clearFlags[0] && id <= clearFlags[2];
}

CEnumeratedParameter& Get(IVirtualMemory& memory, LONG id) {
    return dynamic_cast<CEnumeratedParameter&>(*memory.GetPrimitiveParameter(id));
}

// The flags but the one that is written stand at 0 for its lifetime: their own writes may still be waiting.
class OtherFlags {
public:
    OtherFlags(IVirtualMemory& memory, LONG id) : memory_(memory), id_(id) {
        for (const LONG flag : clearFlags) {
            if (flag == id || Get(memory, flag).GetValue() == 0) continue;
            set_.push_back(flag);
            Get(memory, flag).SetValue(0);
        }
    }
    ~OtherFlags() {
        LogFailures({}, [&] {
            if (IsClearFlag(id_)) Get(memory_, id_).SetValue(0);
            for (const LONG flag : set_) Get(memory_, flag).SetValue(1);
        });
    }
    OtherFlags(const OtherFlags&) = delete;
    OtherFlags& operator=(const OtherFlags&) = delete;

private:
    IVirtualMemory& memory_;
    const LONG id_;
    std::vector<LONG> set_;
};

// Brings the relay outputs as the actuator has them, except those that the user has set and that still wait
// for their own write.
void TakeOverRelays(IVirtualMemory& memory, ICommunication& communication) {
    std::vector<std::pair<LONG, ULONG>> waiting;
    for (const LONG id : relayOutputs) {
        if (Get(memory, id).GetValueStatus() == CPrimitiveParameter::Edited) {
            waiting.emplace_back(id, Get(memory, id).GetValue());
        }
    }
    communication.ReadParameter(relayOutputs[0]);
    std::wstring error;
    for (const auto& [id, value] : waiting) {
        Get(memory, id).SetFromEngineeringValue(std::to_wstring(value), error);
    }
}

}  // namespace

bool IsControlFlag(LONG parameterId) {
    return parameterId >= clearFlags[0] && parameterId <= relayOutputs[3];
}

void WriteControlFlag(IVirtualMemory& online, ICommunication& communication, LONG parameterId) {
    const ULONG asked = Get(online, parameterId).GetValue();
    const OtherFlags flags(online, parameterId);
    TakeOverRelays(online, communication);
    Get(online, parameterId).SetValue(asked);
    communication.WriteParameter(parameterId, true);
    // What has been written no longer waits.
    for (const LONG id : relayOutputs) {
        const auto value = static_cast<BYTE>(Get(online, id).GetValue());
        Get(online, id).SetRawData(&value);
    }
}
