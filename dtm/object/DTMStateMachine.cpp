#include "dtm/object/DTMStateMachine.h"

#include <algorithm>
#include <iterator>

#include "dtm/object/DtmStateSet.h"
#include "dtm/runtime/BaseException.h"

namespace {

using enum DtmState;

struct StateRow {
    const wchar_t* name;
    unsigned next;  // the states that may follow
};

// In the order of DtmState.
constexpr StateRow stateTable[] = {
    {L"Up", In(NewCreated, ExistingCreated)},
    {L"NewCreated", In(NewEnabled)},
    {L"NewEnabled", In(Running, Zombie)},
    {L"ExistingCreated", In(Running)},
    {L"Running", In(Configured)},
    {L"Configured", In(Destroyed, CommunicationSet, Zombie)},
    {L"GoingOffline", In(Online, CommunicationSet)},
    {L"Online", In(GoingOffline, CommunicationSet)},
    {L"GoingOnline", In(Online, CommunicationSet)},
    {L"Destroyed", In(Zombie)},
    {L"CommunicationSet", In(Configured, GoingOnline)},
    {L"Zombie", In(NewCreated, ExistingCreated)},
};

constexpr unsigned reachable = In(Online, GoingOnline, CommunicationSet);
constexpr unsigned communicating = reachable | In(GoingOffline);
constexpr unsigned configured = communicating | In(Configured);
constexpr unsigned running = configured | In(Running);
constexpr unsigned enabled = running | In(NewEnabled);

struct OperationRow {
    const wchar_t* name;
    unsigned allowedIn;
};

// In the order of DtmOperation.
constexpr OperationRow operationTable[] = {
    {L"IPersistXXX::InitNew", In(Up, Zombie)},
    {L"IPersistXXX::Load", In(Up, Zombie)},
    {L"IPersistXXX::Save", configured},
    {L"IDtm::Environment", In(NewCreated, ExistingCreated)},
    {L"IDtm::InitNew", In(NewEnabled)},
    {L"IDtm::Config", In(Running)},
    {L"IDtm::SetCommunication", In(Configured)},
    {L"IDtm::ReleaseCommunication", In(CommunicationSet)},
    {L"IDtm::PreparedToDelete", In(Configured)},
    {L"IDtm::PrepareToRelease", In(NewEnabled, Configured, Destroyed)},
    {L"IDtm::SetLanguage", In(NewEnabled, Running, Configured, CommunicationSet)},
    {L"IDtm::InvokeFunctionRequest", configured},
    {L"IDtm::PrepareToReleaseCommunication", communicating},
    {L"IDtm::PrivateDialogEnabled", configured},
    {L"IDtm::GetFunctions", running},
    {L"IDtmActiveXInformation", running},
    {L"IDtmApplication", configured},
    {L"IDtmChannel", running},
    {L"IDtmDocumentation", configured},
    {L"IDtmDiagnosis", configured},
    {L"IDtmInformation", enabled},
    {L"IDtmImportExport", In(Configured)},
    {L"IDtmOnlineDiagnosis", reachable},
    {L"IDtmOnlineParameter", reachable},
    {L"IDtmParameter", configured},
    {L"IFdtCommunicationEvents", communicating},
    {L"IFdtEvents", running},
    {L"IFdtChannel", running},
    {L"IFdtChannelActiveXInformation", running},
    {L"IFdtChannelSubTopology::OnAddChild", running},
    {L"IFdtChannelSubTopology::OnRemoveChild", running},
    {L"IFdtChannelSubTopology::ScanRequest", reachable},
    {L"IFdtChannelSubTopology::ValidateAddChild", running},
    {L"IFdtChannelSubTopology::ValidateRemoveChild", running},
    {L"IFdtCommunication::Abort", communicating},
    {L"IFdtCommunication::ConnectRequest", communicating},
    {L"IFdtCommunication::DisconnectRequest", communicating},
    {L"IFdtCommunication::TransactionRequest", communicating},
    {L"IFdtCommunication::GetSupportedProtocols", configured},
    {L"IFdtCommunication::SequenceBegin", communicating},
    {L"IFdtCommunication::SequenceStart", communicating},
    {L"IFdtCommunication::SequenceEnd", communicating},
    {L"IFdtFunctionBlockData", configured},
    {L"IDtm2::Environment2", In(NewCreated, ExistingCreated)},
    {L"IDtm2::SetSystemGuiLabel", enabled},
    {L"IDtmInformation2", enabled},
    {L"IDtmHardwareIdentification", communicating},
    {L"IFdtCommunicationEvents2", communicating},
    {L"IFdtChannelSubTopology2::SetChildrenAddresses", running},
    {L"IFdtChannelScan::ScanRequest", reachable},
    {L"IFdtChannelScan::CancelAction", reachable},
    {L"IDtmSingleInstanceDataAccess::GetItemList", configured},
    {L"IDtmSingleInstanceDataAccess::Read", configured},
    {L"IDtmSingleInstanceDataAccess::Write", configured},
    {L"IDtmSingleDeviceDataAccess::CancelRequest", communicating},
    {L"IDtmSingleDeviceDataAccess::ItemListRequest", configured},
    {L"IDtmSingleDeviceDataAccess::ReadRequest", reachable},
    {L"IDtmSingleDeviceDataAccess::WriteRequest", reachable},
};

constexpr DtmOperation refusedDuringRelease[] = {
    DtmOperation::SetCommunication,      DtmOperation::PreparedToDelete,      DtmOperation::PrepareToRelease,
    DtmOperation::InvokeFunctionRequest, DtmOperation::DtmActiveXInformation, DtmOperation::DtmDocumentation,
};

template <class Row, std::size_t size, class Index>
const Row* Find(const Row (&table)[size], Index index) {
    const auto position = static_cast<std::size_t>(index);
    return position < size ? &table[position] : nullptr;
}

}  // namespace

bool CDTMStateMachine::IsConditionAllowed(DtmOperation operation) const {
    const OperationRow* row = Find(operationTable, operation);
    return row && Contains(row->allowedIn, state_);
}

bool CDTMStateMachine::IsTransitionAllowed(DtmState newState) const {
    const StateRow* row = Find(stateTable, state_.load());
    return row && Find(stateTable, newState) && Contains(row->next, newState);
}

void CDTMStateMachine::SetState(DtmState newState, StateChange change, const std::wstring& info) {
    {
        std::lock_guard lock(lock_);
        const DtmState oldState = state_;
        if (change == StateChange::Checked && !IsTransitionAllowed(newState)) {
            throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidStateTransition,
                                 GetStateName(oldState) + L" -> " + GetStateName(newState));
        }
        if (newState == oldState) return;
        state_ = newState;
        tracker_.Add(oldState, newState, info);
    }
    tracker_.Notify();
}

bool CDTMStateMachine::IsAllowedDuringRelease(DtmOperation operation) {
    return std::ranges::find(refusedDuringRelease, operation) == std::end(refusedDuringRelease);
}

bool CDTMStateMachine::IsCommunicatingState(DtmState state) {
    return Contains(communicating, state);
}

std::wstring CDTMStateMachine::GetStateName(DtmState state) {
    const StateRow* row = Find(stateTable, state);
    return row ? row->name : L"?Unknown State?";
}

std::wstring CDTMStateMachine::GetConditionName(DtmOperation operation) {
    const OperationRow* row = Find(operationTable, operation);
    return row ? row->name : L"? Unknown Condition ?";
}
