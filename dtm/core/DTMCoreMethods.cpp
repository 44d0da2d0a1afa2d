#include "DeviceModel/ICommunication.h"
#include "DeviceModel/IOperations.h"
#include "dtm/actuator/TalvexIdentificationService.h"
#include "dtm/core/DTMCoreImpl.h"
#include "dtm/object/UserDialog.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/LanguageSupport.h"
#include "interfaces/ActuatorParameters.h"

// --- What user interfaces ask ---

HRESULT CDTMCoreImpl::QueueMethodRequest(BSTR requester, BSTR method, VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] {
        std::unique_ptr<CommandRequest> request = MakeRequest(CommandKind::Method);
        request->requesterId = ToText(requester);
        request->text = ToText(method);
        return Enqueue(std::move(request), false);
    });
}

HRESULT CDTMCoreImpl::CancelMethod(BSTR, VARIANT_BOOL* result) {
    return AnswerMethodLayer(result, [](IOperations& operations) {
        if (operations.IsMethodRunning()) operations.CancelMethod();
    });
}

HRESULT CDTMCoreImpl::SendMethodAnswer(BSTR page, VARIANT_BOOL* result) {
    return AnswerMethodLayer(result, [&](IOperations& operations) { operations.SetResponse(ToText(page)); });
}

HRESULT CDTMCoreImpl::AnswerMethodLayer(VARIANT_BOOL* result, const std::function<void(IOperations&)>& work,
                                        const Place& place) {
    IOperations* operations = deviceModel_->GetOperations();
    const HRESULT answer = AnswerFlag(
        result,
        [&] {
            if (operations) work(*operations);
            return operations != nullptr;
        },
        place);
    return operations ? answer : E_FAIL;
}

// --- On the worker ---

void CDTMCoreImpl::RunDeviceModelRequest(CommandRequest& request) {
    IOperations& operations = *deviceModel_->GetOperations();
    if (!operations.GetMethodByName(request.text)) return;
    if (IsCommunicating() && !IsRightActuator()) {  // it may write
        SignalError(TranslateText(L"ERROR_CONNECTED_DEVICE"));
        return;
    }
    operations.StartMethodByName(request.text, request.requesterId);
    request.unserved = nullptr;  // the method itself has told its end
}

bool CDTMCoreImpl::IsRightActuator() {
    if (identity_ == Identity::NotChecked) CheckDeviceIdentity();
    return identity_ == Identity::Confirmed;
}

bool CDTMCoreImpl::CheckDeviceIdentity() {
    NotifyUserInterfaces(UI_NOTIFY_IDENTITY_CHECK_START, L"");
    CTalvexIdentificationService& identification = *deviceModel_->GetTalvexIdentification();
    if (identification.IdentifyDevice()) {
        UpdateDeviceGeneration();
        identity_ = Identity::Confirmed;
        NotifyUserInterfaces(UI_NOTIFY_IDENTITY_CHECK_END, L"1");
        return true;
    }
    identity_ = Identity::Failed;
    NotifyUserInterfaces(UI_NOTIFY_IDENTITY_CHECK_END, L"2");
    // Nobody needs to hear of the actuator at an old address; and a release would wait for the user.
    if (!drainsQueue_ && !HasOtherAddress()) {
        LogFailures(GetTag(), [&] {
            CUserDialog(this).ShowDialog(MessageType::Stop,
                                         TranslateText(L"DTMCOREIMPL_DEVICE_IDENTITY_DLG_TITLE"),
                                         identification.GetErrorText());
        });
    }
    CloseConnection();
    return false;
}

void CDTMCoreImpl::CheckActuatorTypeForFunctionXML() {
    if (!CheckDeviceIdentity()) return;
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
