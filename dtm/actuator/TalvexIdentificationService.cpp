#include "dtm/actuator/TalvexIdentificationService.h"

#include <vector>

#include "DeviceModel/IDeviceModel.h"
#include "DeviceModel/IMenuBuilder.h"
#include "DeviceModel/IParameters.h"
#include "DeviceModel/IUIService.h"
#include "DeviceModel/PrimitiveParameter.h"
#include "DeviceModel/Profibus/AutoProfibusAccessRelease.h"
#include "DeviceModel/Profibus/ProfibusCommunicationService.h"
#include "dtm/DtmSpecific/CardVersion.h"
#include "dtm/DtmSpecific/DeviceTypes.h"
#include "dtm/DtmSpecific/Updaters.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/IDTMNotification.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/Logger.h"
#include "dtm/runtime/StringUtilities.h"
#include "interfaces/ActuatorParameters.h"
#include "platform/system/FormatText.h"

namespace {

using namespace ActuatorParameter;

// The frame has taken the way to the device back, or never given it.
bool IsWithoutChannel(const CBaseException& failure) {
    const ErrorCode code = failure.GetErrorCode();
    return code == ErrorCode::NotInitialized || code == ErrorCode::OperationRejected ||
           code == ErrorCode::InvalidCommunicationPointer;
}

}  // namespace

CTalvexIdentificationService::CTalvexIdentificationService(IDeviceModel& deviceModel,
                                                           CProfibusCommunicationService& communication,
                                                           IDTMNotification& notification)
    : deviceModel_(deviceModel),
      communication_(communication),
      notification_(notification),
      online_(*deviceModel.GetParameters()->GetVirtualMemory(DATASET_ONLINE)),
      offline_(*deviceModel.GetParameters()->GetVirtualMemory(DATASET_OFFLINE)) {
    SetErrorText(L"ERROR_IDENTIFICATION");
}

std::wstring CTalvexIdentificationService::GetErrorText() {
    const std::lock_guard guard(lock_);
    return errorText_;
}

void CTalvexIdentificationService::SetErrorText(const wchar_t* textKey) {
    std::wstring text = TranslateText(textKey);
    const std::lock_guard guard(lock_);
    errorText_ = std::move(text);
}

bool CTalvexIdentificationService::IdentifyDevice() {
    canceled_ = false;
    SetErrorText(L"ERROR_IDENTIFICATION");
    if (!EnsureConnect()) {
        SetErrorText(L"CANNOT_CONNECT_TO_DEVICE");
        return false;
    }
    bool accepted = false;
    const bool success = LogFailures({}, [&] {
        CPrimitiveParameter& version = *online_.GetPrimitiveParameter(cardVersion);
        version.SetValueValid(false);  // until the device tells it
        communication_.ReadParameter(cardVersion);
        accepted = version.IsValueValid() && IsAccepted(version.GetEngineeringValue());
        if (accepted) TakeOverVersion();
    });
    return success && accepted;
}

// --- The connection ---

void CTalvexIdentificationService::Connect() {
    CProfibusPAUtilities* device = communication_.GetDeviceAccess();
    if (!device) throw CBaseException(FormatSourceLocation(), ErrorCode::NotInitialized);
    const CAutoProfibusAccessRelease access(*device);
    if (!access.IsOwned()) throw CBaseException(FormatSourceLocation(), ErrorCode::DtmBusy);
    if (!device->IsConnected()) device->QuickConnect();
}

bool CTalvexIdentificationService::EnsureConnect() {
    const LONG limit = maxRetries_;
    bool canRetry = true;
    const auto connect = [&] {
        try {
            Connect();
        } catch (const CBaseException& failure) {
            canRetry = !IsWithoutChannel(failure);
            throw;
        }
    };
    for (LONG remaining = limit; !LogFailures({}, connect); --remaining) {
        if (canceled_ || !canRetry || !mayRetry_()) return false;
        if (remaining <= 0) {
            notification_.SignalError(FormatText(TranslateText(L"ERROR_RETRY_EXCEEDED"), limit));
            GetLogger().Log(LogLevel::Warning, {}, FormatSourceLocation(), L"Retries limit exceeded.");
            return false;
        }
        GetLogger().Log(LogLevel::Warning, {}, FormatSourceLocation(),
                        L"Remaining Retries: " + std::to_wstring(remaining));
        notification_.SignalError(
            FormatText(TranslateText(L"ERROR_CONNECTING_TO_DEVICE_RETRYING"), remaining));
        Sleep(1000);
    }
    return true;
}

// --- The card ---

bool CTalvexIdentificationService::IsAccepted(const std::wstring& version) {
    const DeviceTypeRow* type =
        FindDeviceTypeRow(online_.GetPrimitiveParameter(deviceType)->GetValueWrapper()->GetUInt32());
    if (!type) {
        throw CBaseException(FormatSourceLocation(), L"Unexpected device type.",
                             L"Unexpected device type encountered.");
    }
    const bool isSingle = type->isSingle;
    const auto contains = [&](const wchar_t* part) { return CStringUtilities::Contains(version, part); };
    if (contains(isSingle ? L"VORT 1.2" : L"VORT 1.4") || contains(L"v")) {
        return IsOldDevice(isSingle, version) || acceptsNewDevices_;
    }
    if (contains(isSingle ? L"VORT 1.4" : L"VORT 1.2")) {
        SetErrorText(isSingle ? L"DUAL_CONNECTED_BUT_SINGLE_SELECTED"
                              : L"SINGLE_CONNECTED_BUT_DUAL_SELECTED");
    }
    return false;
}

void CTalvexIdentificationService::TakeOverVersion() {
    auto* menus = dynamic_cast<IMenuBuilder*>(deviceModel_.GetUIService());
    IOperations* operations = deviceModel_.GetOperations();
    CUpdater_var_ACTCON(&online_, operations, menus).UpdateOnChange();
    CUpdater_var_VORT_software_version(&online_, operations, menus).UpdateOnChange();

    CPrimitiveParameter& version = *online_.GetPrimitiveParameter(cardVersion);
    const std::wstring present = version.GetEngineeringValue();
    const std::wstring stored = offline_.GetPrimitiveParameter(cardVersion)->GetEngineeringValue();
    if (present == stored) return;  // the offline page would be built anew under whoever types there
    // The version of a newer card waits for the next upload: it shows values that nobody has read yet, and a
    // download would write them.
    const auto isNewer = [](const std::wstring& card) { return GetCardFeatures(card).isNewer; };
    if (isNewer(present) && !isNewer(stored)) return;

    std::vector<BYTE> bytes;
    {
        const CParametersLock lock(online_);
        bytes.assign(version.GetRawData(), version.GetRawData() + version.GetSize());
    }
    // Into the data set and its working copy alike: what the user has typed and not applied stays as it is.
    offline_.SetParameterRawData(cardVersion, bytes.data());
    CUpdater_var_VORT_software_version(&offline_, operations, menus).UpdateOnChange();
}
