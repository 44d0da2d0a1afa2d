#include "DeviceModel/CommunicationService.h"

#include <map>
#include <set>

#include "DeviceModel/AutoFlag.h"
#include "DeviceModel/CommandAssembler.h"
#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/IOperations.h"
#include "DeviceModel/IParameters.h"
#include "DeviceModel/PrimitiveParameter.h"
#include "dtm/object/IDTMStatus.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/IDTMNotification.h"
#include "dtm/runtime/LanguageSupport.h"
#include "platform/system/FormatText.h"

CCommunicationService::CCommunicationService(IParameters& parameters, IDTMNotification& notification,
                                             IDTMStatus& dtmStatus, ICommonServices& commonServices)
    : parameters_(parameters),
      notification_(notification),
      commonServices_(commonServices),
      selector_(&commonServices),
      dtmStatus_(dtmStatus) {}

CCommunicationService::~CCommunicationService() = default;

void CCommunicationService::LogError(const std::wstring& message, const std::wstring& details) {
    commonServices_.GetLogger()->Log(0, message, details);
}

// --- One parameter ---

// Does the work; a failure is logged, told to the frame and thrown on.
template <class Work>
void CCommunicationService::ReportFailure(LONG parameterId, const wchar_t* message, const wchar_t* textKey,
                                          Work work, const std::source_location& place) {
    try {
        ConvertFailures(work, place);
    } catch (const CBaseException&) {
        IVirtualMemory* memory = parameters_.GetSelectedVirtualMemory();
        CParameterBase* parameter = memory ? memory->FindParameter(parameterId) : nullptr;
        const std::wstring text =
            parameter ? FormatText(TranslateText(textKey), TranslateText(parameter->GetLabel()))
                      : FormatText(TranslateText(L"COMMUNICATION_SERVICE_PARAM_NOT_EXIST"), parameterId);
        LogError(message, text);
        notification_.SignalError(text);
        ClearOptimizer();
        throw;
    }
}

void CCommunicationService::ReadParameter(LONG parameterId) {
    ReportFailure(parameterId, L"Error reading parameter", L"COMMUNICATION_SERVICE_ERROR_READING_PARAM", [&] {
        IVirtualMemory& memory = *parameters_.GetSelectedVirtualMemory();
        const bool hasCommand = selector_.HasReadCommand(parameterId);
        if (hasCommand && !memory.HasParameter(parameterId)) {
            ExecuteReadCommand(GetReadCommandIdentifier(parameterId));
        } else if (memory.GetPrimitiveParameter(parameterId)->CanBeRead() && hasCommand) {
            ExecuteReadCommand(GetReadCommandIdentifier(parameterId));
        }
        ForgetInOptimizer(parameterId);
    });
}

void CCommunicationService::WriteParameter(LONG parameterId, bool readDependents) {
    ReportFailure(parameterId, L"Error writing parameter", L"ERROR_WRITING_PARAM", [&] {
        IVirtualMemory& memory = *parameters_.GetSelectedVirtualMemory();
        if (selector_.HasWriteCommand(parameterId) && !memory.HasParameter(parameterId)) {
            ExecuteWriteCommand(GetWriteCommandIdentifier(parameterId));
            return;
        }
        if (!memory.GetPrimitiveParameter(parameterId)->CanBeWritten()) return;
        const CCommandIdentifier command = GetWriteCommandIdentifier(parameterId);
        // A stored data set goes to the device as a whole.
        if (memory.IsOnline() && CarriesSeveral(command)) {
            WriteBesideOthers(memory, parameterId, command);
        } else {
            ExecuteWriteCommand(command);
        }
        if (readDependents) ReadDependentParameters(parameterId);
    });
}

bool CCommunicationService::CarriesSeveral(const CCommandIdentifier& identifier) const {
    const CCommand* command = assembler_->FindCommand(identifier.command);
    const CTransaction* transaction = command ? command->GetTransaction(identifier.transaction) : nullptr;
    return transaction && transaction->GetRequestItems().size() > 1;
}

// The device keeps its other values, whatever the memory has in their place: nobody may have read them, or
// somebody may have changed them in the device.
void CCommunicationService::WriteBesideOthers(IVirtualMemory& memory, LONG parameterId,
                                              const CCommandIdentifier& command) {
    CPrimitiveParameter& parameter = *memory.GetPrimitiveParameter(parameterId);
    std::vector<BYTE> value;
    {
        const CParametersLock lock(memory);
        value.assign(parameter.GetRawData(), parameter.GetRawData() + parameter.GetSize());
    }
    const CCommandIdentifier read = GetReadCommandIdentifier(parameterId);
    parameter.SetValueValid(false);
    ExecuteReadCommand(read);
    if (!parameter.IsValueValid()) {
        throw CBaseException(FormatSourceLocation(), L"The device has answered without a value", L"");
    }
    memory.SetParameterRawData(parameterId, value.data());
    ExecuteWriteCommand(command);
    // A value that makes the device do something once is gone by now.
    LogFailures({}, [&] { ExecuteReadCommand(read); });
}

void CCommunicationService::HandleCommunicationRequest(const CommunicationRequest& request) {
    switch (request.kind) {
        case CommunicationRequest::Read: ReadParameter(request.parameterId); break;
        case CommunicationRequest::Write: WriteParameter(request.parameterId, true); break;
        default: LogError(L"Unknown request", L"CCommunicationService::HandleCommunicationRequest");
    }
}

CCommandIdentifier CCommunicationService::GetReadCommandIdentifier(LONG parameterId) {
    return selector_.GetCommandIdentifierForParameter(parameterId, false);
}

CCommandIdentifier CCommunicationService::GetWriteCommandIdentifier(LONG parameterId) {
    return selector_.GetCommandIdentifierForParameter(parameterId, true);
}

// What a written parameter changes in the device.
void CCommunicationService::ReadDependentParameters(LONG parameterId) {
    const CAutoFlag reading(readingDependents_);
    const std::vector<CPrimitiveParameter*> dependents =
        parameters_.GetSelectedVirtualMemory()->GetPrimitiveParameter(parameterId)->GetDependentParameters();
    std::set<LONG> marked;
    for (const CPrimitiveParameter* dependent : dependents) {
        if (!dependent || !IsReadNeeded(*dependent)) continue;
        if (optimizer_) {
            marked.insert(dependent->GetID());
        } else {
            ReadParameter(dependent->GetID());
        }
    }
    for (const LONG id : marked) ReadParameter(id);
}

// False when a read that is under way brings the value, too. What would not be read may not mark anything.
bool CCommunicationService::IsReadNeeded(const CPrimitiveParameter& parameter) {
    if (!optimizer_) return true;
    const LONG id = parameter.GetID();
    if (!parameter.CanBeRead() || !optimizer_->MarkReadCommandParameters(id)) return false;
    optimizer_->AddParameter(id);
    return true;
}

// --- The parameters' actions ---

// True also when there is none.
bool CCommunicationService::ExecuteAction(LONG parameterId, ActionOf actionOf) {
    if (!operations_) return true;
    auto* parameter =
        dynamic_cast<IParameterAction*>(parameters_.GetSelectedVirtualMemory()->GetParameter(parameterId));
    const LONG method = parameter ? (parameter->*actionOf)() : 0;
    if (method == 0) return true;
    try {
        return operations_->StartMethod(method, {});
    } catch (...) {
        LogError(L"Error executing action", GetCaughtException().GetErrorText());
        return false;
    }
}

void CCommunicationService::ExecuteActions(const CTransaction::Items& items, ActionOf actionOf) {
    for (const CTransactionItem& item : items) {
        if (item.kind == CTransactionItem::Parameter && !ExecuteAction(item.parameterId, actionOf)) {
            throw CBaseException(FormatSourceLocation(), L"Error executing action", L"");
        }
    }
}

void CCommunicationService::ExecutePossiblePreReadActions(const CCommand& command, LONG transaction) {
    const CTransaction::Items items = command.GetTransaction(transaction)->GetResponseItems();
    ExecuteActions(items, &IParameterAction::GetPreReadAction);
    if (!readingDependents_) ReadAssociatedParameters(items);
}

void CCommunicationService::ExecutePossiblePostReadActions(const CCommand& command, LONG transaction) {
    ExecuteActions(command.GetTransaction(transaction)->GetResponseItems(),
                   &IParameterAction::GetPostReadAction);
}

void CCommunicationService::ExecutePossiblePreWriteActions(const CCommand& command, LONG transaction) {
    ExecuteActions(command.GetTransaction(transaction)->GetRequestItems(),
                   &IParameterAction::GetPreWriteAction);
}

void CCommunicationService::ExecutePossiblePostWriteActions(const CCommand& command, LONG transaction) {
    ExecuteActions(command.GetTransaction(transaction)->GetRequestItems(),
                   &IParameterAction::GetPostWriteAction);
}

// The units of the values that a command brings, unless the same command brings them, too.
void CCommunicationService::ReadAssociatedParameters(const CTransaction::Items& items) {
    std::set<LONG> read;
    std::map<LONG, CPrimitiveParameter*> associated;
    for (const CTransactionItem& item : items) {
        if (item.kind != CTransactionItem::Parameter) continue;
        read.insert(item.parameterId);
        const auto* parameter = dynamic_cast<CPrimitiveParameter*>(
            parameters_.GetSelectedVirtualMemory()->FindParameter(item.parameterId));
        if (parameter && parameter->HasAssociatedParameter()) {
            CPrimitiveParameter* unit = parameter->GetAssociatedParameter();
            associated.emplace(unit->GetID(), unit);
        }
    }
    for (const auto& [id, parameter] : associated) {
        if (!read.contains(id) && IsReadNeeded(*parameter)) ReadParameter(id);
    }
}

// --- For the command execution ---

void CCommunicationService::SetCommunicationOptimizer(std::unique_ptr<ICommunicationOptimizer> optimizer) {
    optimizer_ = std::move(optimizer);
}

void CCommunicationService::ForgetInOptimizer(LONG parameterId) {
    if (optimizer_) optimizer_->RemoveParameter(parameterId);
}

void CCommunicationService::ClearOptimizer() {
    if (optimizer_) optimizer_->Clear();
}

void CCommunicationService::SetIsCommunicating(bool communicating) {
    LogFailures({}, [&] { dtmStatus_.SetIsCommunicating(communicating); });
}

void CCommunicationService::SignalSyncronizerCommunicationError(const CBaseException& error) {
    constexpr wchar_t message[] = L"Error during communication with synchronizer!";
    LogError(message, error.FormatMessage(L"%s %m %d"));
    notification_.SignalError(TranslateText(L"DEVICE_COMMUNICATION_ERROR"));
    ClearOptimizer();
    SetIsCommunicating(false);
    throw CBaseException(FormatSourceLocation(), message, L"");
}
