#include "dtm/DtmSpecific/MethodInitializer.h"

#include "DeviceModel/IVirtualMemory.h"
#include "DeviceModel/MethodEnvironment.h"
#include "DeviceModel/MethodStore.h"
#include "DeviceModel/PrimitiveParameter.h"
#include "DeviceModel/Profibus/ProfibusMethodBase.h"
#include "dtm/runtime/CatchLadder.h"
#include "interfaces/ActuatorParameters.h"

namespace {

using namespace ActuatorParameter;

constexpr LONG writeAnalogueInputMax = 30054;  // a command

CValueWrapper& Get(IVirtualMemory& memory, LONG id) {
    return *memory.GetPrimitiveParameter(id)->GetValueWrapper();
}

// Above 100 percent a torque setting is 100 and "boost".
void SplitTorque(IVirtualMemory& memory, LONG source, LONG setting, LONG boost) {
    const USHORT torque = Get(memory, source).GetUInt16();
    const bool isBoost = torque > 100;
    Get(memory, setting).SetUInt16(isBoost ? 100 : torque);
    Get(memory, boost).SetUInt8(isBoost);
}

void SplitCloseTorque(IVirtualMemory& memory, CPROFIBUSBuiltInLibrary&) {
    SplitTorque(memory, closeTorqueSet, closeTorqueSetLocal, closeTorqueBoostLocal);
}

void SplitOpenTorque(IVirtualMemory& memory, CPROFIBUSBuiltInLibrary&) {
    SplitTorque(memory, openTorqueSet, openTorqueSetLocal, openTorqueBoostLocal);
}

void CountTurns(IVirtualMemory& memory, CPROFIBUSBuiltInLibrary&) {
    constexpr ULONG closedPosition = 0x1A0000;
    constexpr ULONG stepsOfTurn = 48;
    const ULONG position = Get(memory, openLimitPosition).GetUInt32();
    Get(memory, turns).SetUInt32(position < closedPosition ? 0 : (position - closedPosition) / stepsOfTurn);
    memory.GetPrimitiveParameter(turns)->SetValueValid(true);
    memory.Notify(UI_NOTIFY_VALUE_STORED, turns);
}

void Calibrate(IVirtualMemory&, CPROFIBUSBuiltInLibrary& library) {
    library.SendCommand({writeAnalogueInputMax, 0});
}

struct MethodRow {
    LONG id;
    const wchar_t* name;
    const wchar_t* label;
    const wchar_t* help;
    void (*body)(IVirtualMemory& memory, CPROFIBUSBuiltInLibrary& library);
};

constexpr MethodRow methods[] = {
    {20000, L"method_var_Close_Torque_Set", L"method_var_Close_Torque_Set_Label", L"", SplitCloseTorque},
    {20001, L"method_var_Open_Torque_Set", L"method_var_Open_Torque_Set_Label", L"", SplitOpenTorque},
    {20002, L"method_var_KX_turns_Set", L"method_var_KX_turns_Set_Label", L"", CountTurns},
    {20003, L"method_set_calibrate", L"method_set_calibrate_Label", L"method_set_calibrate_Help", Calibrate},
};

class ActuatorMethod : public CPROFIBUSMethodBase {
public:
    ActuatorMethod(CMethodEnvironment& environment, const MethodRow& row)
        : CPROFIBUSMethodBase(environment, row.id, row.name, row.label, row.help, false), body_(row.body) {}

protected:
    std::wstring Run(const std::wstring&, IMethod*) override {
        body_(GetMemory(), GetLibrary());
        return {};
    }

private:
    void (*const body_)(IVirtualMemory&, CPROFIBUSBuiltInLibrary&);
};

}  // namespace

void CMethodInitializer::Initialize() {
    LogFailures({}, [&] {
        for (const MethodRow& row : methods) {
            environment_->GetMethodStore().AddMethod(row.id,
                                                     std::make_unique<ActuatorMethod>(*environment_, row));
        }
    });
}
