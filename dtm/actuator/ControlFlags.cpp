#include "dtm/actuator/ControlFlags.h"

#include <vector>

#include "DeviceModel/EnumeratedParameter.h"
#include "DeviceModel/ICommunication.h"
#include "DeviceModel/IVirtualMemory.h"
#include "dtm/runtime/CatchLadder.h"
#include "interfaces/ActuatorParameters.h"

namespace {

using namespace ActuatorParameter;

constexpr LONG clearFlags[] = {clearLog, clearCloseStarts, clearOpenStarts};
constexpr LONG relayOutputs[] = {relayOutput4, relayOutput3, relayOutput2, relayOutput1};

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

}  // namespace

bool IsControlFlag(LONG parameterId) {
    return parameterId >= clearFlags[0] && parameterId <= relayOutputs[3];
}

void WriteControlFlag(IVirtualMemory& online, ICommunication& communication, LONG parameterId) {
    const ULONG asked = Get(online, parameterId).GetValue();
    const OtherFlags flags(online, parameterId);
    communication.ReadParameter(relayOutputs[0]);  // the other relays, as the actuator has them
    Get(online, parameterId).SetValue(asked);
    communication.WriteParameter(parameterId, true);
    const auto written = static_cast<BYTE>(asked);
    online.SetParameterRawData(parameterId, &written);  // tells the pages, which have heard of the read
}
