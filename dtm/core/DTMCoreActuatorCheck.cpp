// Whether the connected actuator is the one that the data set describes, and what the online data set has of
// it. Another one may stand at the end of each new connection, and a check that has failed may succeed a
// moment later. So both are made again as long as somebody asks the actuator for something: silently, since
// the pages show that they are disconnected until then.

#include "DeviceModel/ICommunication.h"
#include "DeviceModel/IOnlineConsistencyService.h"
#include "DeviceModel/IParameters.h"
#include "DeviceModel/PrimitiveParameter.h"
#include "DeviceModel/Profibus/AutoProfibusAccessRelease.h"
#include "dtm/actuator/DeviceRecords.h"
#include "dtm/actuator/TalvexIdentificationService.h"
#include "dtm/core/DTMCoreImpl.h"
#include "dtm/object/UserDialog.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/LanguageSupport.h"
#include "interfaces/ActuatorParameters.h"
#include "platform/system/Clock.h"

namespace {

// Of a check that has failed. SignalError passes over its failures, which are no news.
class Repetition {
public:
    Repetition(std::atomic<DWORD>& thread, bool isOne) : thread_(thread) {
        if (isOne) thread_ = GetCurrentThreadId();
    }
    ~Repetition() { thread_ = 0; }
    Repetition(const Repetition&) = delete;
    Repetition& operator=(const Repetition&) = delete;

private:
    std::atomic<DWORD>& thread_;
};

}  // namespace

void CDTMCoreImpl::ForgetActuator() {
    identity_ = Identity::NotChecked;
    ForgetValues();
}

void CDTMCoreImpl::ForgetValues() {
    deviceModel_->GetOnlineConsistencyService()->SetNotConsistent();
    IVirtualMemory& online = *deviceModel_->GetParameters()->GetVirtualMemory(DATASET_ONLINE);
    for (const LONG id : online.GetParameterIds()) {
        online.GetPrimitiveParameter(id)->SetValueValid(false);
    }
}

// Whoever asks after a failed check is about to have the actuator checked anew.
bool CDTMCoreImpl::IsIdentityCheckNeeded() {
    Identity failed = Identity::Failed;
    identity_.compare_exchange_strong(failed, Identity::NotChecked);
    return identity_ != Identity::Confirmed;
}

// --- On the worker ---

bool CDTMCoreImpl::IsChecked() {
    return identity_ == Identity::Confirmed && device_.IsConnected() &&
           device_.GetConnectionNumber() == checkedConnection_;
}

bool CDTMCoreImpl::IsCheckOutstanding() {
    return !IsChecked() || !deviceModel_->GetOnlineConsistencyService()->IsConsistent();
}

void CDTMCoreImpl::SignalError(const std::wstring& message) {
    if (repeatingThread_ != GetCurrentThreadId()) CDTMBase::SignalError(message);
}

bool CDTMCoreImpl::EnsureIdentityAndConsistency(bool silent) {
    const Repetition repetition(repeatingThread_, silent && identity_ == Identity::Failed);
    if (!IsRightActuator(silent)) return false;
    IOnlineConsistencyService& service = *deviceModel_->GetOnlineConsistencyService();
    if (service.IsConsistent()) return true;
    if (service.CreateConsistentOnlineDataSet(silent)) {
        SignalFunctionChanged();  // they depend on the actuator's type
        return true;
    }
    if (service.WasCanceled()) {
        identity_ = Identity::NotChecked;
    } else {
        RefuseActuator();
    }
    return false;
}

bool CDTMCoreImpl::IsRightActuator(bool silent) {
    if (IsChecked()) return true;
    if (identity_ == Identity::Confirmed) ForgetValues();  // the connection was lost
    if (silent) {
        // One attempt, of which nobody hears: the identification would make several, and tell each.
        constexpr DWORD pause = 2000;
        if (identity_ != Identity::NotChecked && GetTickCount() - lastFailure_ < pause) return false;
        const bool isConnected = LogFailures(GetTag(), [&] {
            const CAutoProfibusAccessRelease access(device_);
            if (!access.IsOwned()) throw CBaseException(FormatSourceLocation(), ErrorCode::DtmBusy);
            RequireConnection(device_);
        });
        if (!isConnected) {
            lastFailure_ = GetTickCount();
            return false;
        }
    }
    return CheckDeviceIdentity(silent);
}

bool CDTMCoreImpl::CheckDeviceIdentity(bool silent) {
    if (!silent) NotifyUserInterfaces(UI_NOTIFY_IDENTITY_CHECK_START, L"");
    CTalvexIdentificationService& identification = *deviceModel_->GetTalvexIdentification();
    if (identification.IdentifyDevice()) {
        checkedConnection_ = device_.GetConnectionNumber();
        UpdateDeviceGeneration();
        identity_ = Identity::Confirmed;
        if (!silent) NotifyUserInterfaces(UI_NOTIFY_IDENTITY_CHECK_END, L"1");
        return true;
    }
    const bool isNews = identity_ != Identity::Failed;
    RefuseActuator();
    if (!silent) NotifyUserInterfaces(UI_NOTIFY_IDENTITY_CHECK_END, L"2");
    // Nobody needs to hear of the actuator at an old address; and a release would wait for the user.
    if (drainsQueue_ || HasOtherAddress()) return false;
    if (!silent) {
        LogFailures(GetTag(), [&] {
            CUserDialog(this).ShowDialog(MessageType::Stop,
                                         TranslateText(L"DTMCOREIMPL_DEVICE_IDENTITY_DLG_TITLE"),
                                         identification.GetErrorText());
        });
    } else if (isNews) {
        SignalError(identification.GetErrorText());
    }
    return false;
}

void CDTMCoreImpl::RefuseActuator() {
    identity_ = Identity::Failed;
    lastFailure_ = GetTickCount();
    ForgetValues();
    CloseConnection();  // so pages show that they are disconnected
}

void CDTMCoreImpl::CheckActuatorTypeForFunctionXML() {
    const bool isRepeated = identity_ == Identity::Confirmed;  // after a transfer
    if (!CheckDeviceIdentity(isRepeated)) return;
    const bool isRead = LogFailures(GetTag(), [&] {
        deviceModel_->GetCommunicationService()->HandleCommunicationRequest(
            {CommunicationRequest::Read, ActuatorParameter::actuatorType});
    });
    if (isRead) {
        SignalFunctionChanged();
    } else if (!HasOtherAddress()) {
        SignalError(TranslateText(L"Actuator_Type_Cannot_Be_Read"));
    }
}

// It may have found another actuator than the check before, or the right one where that had failed.
void CDTMCoreImpl::CheckAfterTransfer() {
    if (HasOtherAddress()) return;  // where it will be checked anyway
    ForgetValues();
    Enqueue(MakeRequest(CommandKind::CheckActuatorType), false);
}
