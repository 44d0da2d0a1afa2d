// The DTM's functions, each with its user interface, and which of them the connected actuator has.

#include <algorithm>

#include "DeviceModel/IParameters.h"
#include "DeviceModel/PrimitiveParameter.h"
#include "dtm/DtmSpecific/CardVersion.h"
#include "dtm/DtmSpecific/DeviceTypes.h"
#include "dtm/core/DTMCoreImpl.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "interfaces/ActuatorParameters.h"

namespace {

struct Function {
    LONG id;
    LONG applicationId;       // of a standard function, else 0
    const wchar_t* labelKey;  // of any other
    const wchar_t* progId;
    FunctionAvailability availability;
    bool printable;
};

using enum FunctionAvailability;

// In the order of the frame's menu.
constexpr Function functions[] = {
    {2, ApplicationId::OfflineParameterize, nullptr, L"Dravik.UICtrl", Always, true},
    {3, ApplicationId::OnlineParameterize, nullptr, L"TalvexOnline.UICtrl", WhileCommunicating, true},
    {1000, ApplicationId::Observe, nullptr, L"Vintrel.UICtrl", WhileCommunicating, false},
    {1001, 0, L"ACTUATOR_CONTROL_FUNCTION_NAME", L"Harnoth.UICtrl", WhileCommunicating, false},
    {1002, 0, L"DATALOGGER_EXTRACTION_FUNCTION_NAME", L"PemrithExtract.UICtrl", WhileCommunicating, false},
    {1005, 0, L"DATALOGGER_VIEW_FUNCTION_NAME", L"PemrithExtract.UICtrl", Always, false},
    {1003, 0, L"ACTUATOR_TORQUE_DATA_NAME", L"Pemrith.UICtrl", WhileCommunicating, false},
    {1004, 0, L"EEPROM_EXTRACTION_FUNCTION_NAME", L"Simbrel.UICtrl", WhileCommunicating, false},
    {1006, 0, L"EEPROM_VIEW_FUNCTION_NAME", L"Simbrel.UICtrl", Always, false},
    {10, 0, L"DTMCOREIMPL_ABOUTDTM_FUNCTION_LABEL", L"Ostrelle.UICtrl", Always, false},
    {50, ApplicationId::Configuration, nullptr, L"TalvexDPV0Config.UICtrl", WhileNotCommunicating, false},
};

// Functions that need an actuator of one of these types, and one of the newer generation.
struct ActuatorFunction {
    LONG id;
    const wchar_t* controlId;
    std::initializer_list<ULONG> actuatorTypes;
};
constexpr ActuatorFunction actuatorFunctions[] = {
    {1003, L"Pemrith.UICtrl", {6, 8, 17, 18}},     {1002, L"PemrithExtract.UICtrl.Upload", {6, 8, 17, 18}},
    {1005, L"PemrithExtract.UICtrl.View", {6, 8}}, {1004, L"Simbrel.UICtrl.Upload", {6, 8}},
    {1006, L"Simbrel.UICtrl.View", {6, 8}},
};

constexpr const wchar_t* onlineUserInterfaces[] = {
    L"TalvexOnline.UICtrl",
    L"Harnoth.UICtrl",
    L"Vintrel.UICtrl",
    L"Pemrith.UICtrl",
    L"Simbrel.UICtrl",
    L"PemrithExtract.UICtrl",
    L"PemrithExtract.UICtrl.View",
    L"PemrithExtract.UICtrl.Upload",
};

}  // namespace

void CDTMCoreImpl::RegisterFunctions() {
    CFunctionManager& manager = *GetFunctionManager();
    for (const Function& function : functions) {
        if (function.applicationId != 0) {
            manager.AddStandardFunction(function.id, function.applicationId, function.progId,
                                        function.availability, function.printable);
        } else {
            manager.AddFunction(function.id, function.labelKey, function.progId, function.availability,
                                function.printable);
        }
    }
}

void CDTMCoreImpl::Callback_UpdateFunctionStatus(IXMLDOMDocument2* document, LONG) {
    if (!deviceModel_->GetUIService()) return;  // no device type yet, and no function
    const ULONG actuatorType = deviceModel_->GetParameters()
                                   ->GetVirtualMemory(DATASET_ONLINE)
                                   ->GetPrimitiveParameter(ActuatorParameter::actuatorType)
                                   ->GetValueWrapper()
                                   ->GetUInt32() &
                               0xFF;
    const bool isAvailable = IsCommunicating() && !isOldDevice_;
    for (const ActuatorFunction& function : actuatorFunctions) {
        const bool isEnabled = isAvailable && std::ranges::count(function.actuatorTypes, actuatorType) != 0 &&
                               !GetUIManager()->IsFunctionOpen(function.controlId, -1);
        const IXMLDOMElementPtr status = document->selectSingleNode(
            _bstr_t(L"//Function[@functionId='" + std::to_wstring(function.id) + L"']/Status"));
        status->setAttribute(L"enabled", isEnabled ? L"1" : L"0");
    }
}

void CDTMCoreImpl::NotifyUserInterfaces(LONG kind, const std::wstring& payload) {
    for (const wchar_t* controlId : onlineUserInterfaces) {
        GetUIManager()->NotifyControl(controlId, kind, payload);
    }
}

void CDTMCoreImpl::UpdateDeviceGeneration() {
    LogFailures(GetTag(), [&] {
        IVirtualMemory& online = *deviceModel_->GetParameters()->GetVirtualMemory(DATASET_ONLINE);
        const bool isSingle = IsSingleDevice(
            online.GetPrimitiveParameter(ActuatorParameter::deviceType)->GetValueWrapper()->GetUInt32());
        isOldDevice_ = IsOldDevice(
            isSingle, online.GetPrimitiveParameter(ActuatorParameter::cardVersion)->GetEngineeringValue());
    });
    SignalFunctionChanged();
}
