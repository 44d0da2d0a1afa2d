// The status of the DTM object: what the frame and the user interfaces may see of it.

#include "dtm/object/DTMBaseImpl.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/FdtEnumerations.h"

void CDTMBaseImpl::NotifyDtmInfo(const wchar_t* attribute, const std::wstring& value) {
    uiManager_.NotifyAll(UI_NOTIFY_DTMINFO, L"<DTMInfo " + std::wstring(attribute) + L"='" + value + L"' />");
}

void CDTMBaseImpl::SetState(DtmState state, StateChange change, const std::wstring& info) {
    if (state == GetState()) return;
    ConvertFailures([&] { stateMachine_.SetState(state, change, info); });
}

void CDTMBaseImpl::SetDataSetEdited() {
    if (GetDataSetState() != DataSetState::InvalidModified) SetDataSetState(DataSetState::ValidModified);
}

void CDTMBaseImpl::SetDataSetState(LONG state) {
    if (dataSetState_.exchange(state) == state) return;
    ConvertFailures([&] {
        NotifyDtmInfo(L"dataSetState", DataSetStateToText(GetDataSetState()));
        persistenceAdapter_.SetModified();
    });
}

void CDTMBaseImpl::SetIsModifiedInDevice(bool modified) {
    if (modifiedInDevice_.exchange(modified) == modified) return;
    ConvertFailures([&] {
        NotifyDtmInfo(L"modifiedInDevice", CConversions::to_string(modified));
        persistenceAdapter_.SetModified();
    });
}

void CDTMBaseImpl::SetIsCommunicating(bool communicating) {
    if (communicating_.exchange(communicating) == communicating) return;
    ConvertFailures([&] { NotifyDtmInfo(L"isCommunicating", CConversions::to_string(communicating)); });
}

void CDTMBaseImpl::CanOpenPrivateDialog(bool enabled) {
    if (privateDialogEnabled_.exchange(enabled) == enabled) return;
    ConvertFailures([&] {
        NotifyDtmInfo(L"isPrivateDialogEnabled", CConversions::to_string(enabled));
        SignalFunctionChanged();
    });
}

bool CDTMBaseImpl::VerifyCondition(DtmOperation operation) {
    const bool isHindered = releasing_ && !CDTMStateMachine::IsAllowedDuringRelease(operation);
    if (!terminated_ && !isHindered && stateMachine_.IsConditionAllowed(operation)) return true;
    throw CBaseException(FormatSourceLocation(), ErrorCode::OperationRejected,
                         CDTMStateMachine::GetConditionName(operation) + L" [State:" +
                             CDTMStateMachine::GetStateName(GetState()) + L"]");
}

bool CDTMBaseImpl::VerifyOutgoingCondition(OutgoingCall call) {
    const std::shared_ptr<CFdtVersionExtenderBase> extender = GetVersionExtender();
    if (!extender || extender->IsOutgoingCallAllowed(call)) return true;
    throw CBaseException(
        L"CDTMBaseImpl::VerifyCondition (outgoing)", ErrorCode::OperationRejected,
        extender->GetConditionName(call) + L" [State:" + CDTMStateMachine::GetStateName(GetState()) + L"]");
}

std::wstring CDTMBaseImpl::GetSystemTag() {
    std::lock_guard lock(lock_);
    return systemTag_;
}

std::wstring CDTMBaseImpl::GetStatusText() {
    std::lock_guard lock(lock_);
    return statusText_;
}

void CDTMBaseImpl::SetStatusText(const std::wstring& text) {
    std::lock_guard lock(lock_);
    statusText_ = text;
}

std::wstring CDTMBaseImpl::GetLanguage() {
    std::lock_guard lock(lock_);
    return language_;
}

LONG CDTMBaseImpl::GetFdtVersion() {
    const std::shared_ptr<CFdtVersionExtenderBase> extender = GetVersionExtender();
    return extender ? extender->GetFdtVersion() : LONG{FdtVersion::Fdt_1_2};
}
