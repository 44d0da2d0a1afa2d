// What pages ask of single parameters, and of lists of them: to be read from the actuator, or to be written
// with the value that the page has set, whatever is read before that. The frame's thread only queues it; the
// answer comes as the data set's own notifications.

#include <algorithm>

#include "DeviceModel/CommunicationOptimizer.h"
#include "DeviceModel/ICommunication.h"
#include "DeviceModel/IParameters.h"
#include "DeviceModel/IUIService.h"
#include "DeviceModel/PrimitiveParameter.h"
#include "dtm/core/DTMCoreImpl.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"
#include "interfaces/ActuatorParameters.h"
#include "interfaces/UINotifications.h"
#include "platform/system/FormatText.h"

namespace {

// What the valve shall do when the request has been carried out.
std::optional<ULONG> ReadCommand(const CommandRequest& request) {
    std::optional<ULONG> command;
    if (request.IsEdit(EditCode::WriteList)) {
        const IXMLDOMDocument2Ptr list =
            GetXMLLoader().LoadFromString(request.text, true, GetNullNamespaceManager());
        const IXMLDOMNodeListPtr values = list->selectNodes(
            FormatText(L"//Parameter[@id='%d']/@engineeringValue", ActuatorParameter::command));
        while (const IXMLDOMNodePtr value = values->nextNode()) {
            command = CConversions::to_unsigned(value->Gettext().str());
        }
    } else if (request.value && request.text == std::to_wstring(ActuatorParameter::command)) {
        command = CConversions::to_unsigned(*request.value);
    }
    return command;
}

}  // namespace

// --- Into the queue ---

HRESULT CDTMCoreImpl::QueueParameterRequest(LONG context, BSTR requester, LONG parameterId,
                                            VARIANT_BOOL front) {
    return Answer([&] { QueueRead(context, ToText(requester), parameterId, IsVariantBoolTrue(front)); });
}

HRESULT CDTMCoreImpl::QueueParameterRequestAlt(LONG context, BSTR requester, LONG parameterId,
                                               VARIANT_BOOL front) {
    return Answer([&] {
        if (ICommunicationOptimizer* optimizer = GetOptimizer())
            optimizer->UnmarkReadCommandParameters(parameterId);
        Enqueue(MakeEditRequest(context, EditCode::Write, std::to_wstring(parameterId), ToText(requester)),
                IsVariantBoolTrue(front));
    });
}

HRESULT CDTMCoreImpl::EnhancedAccessRequest(LONG context, BSTR requester, BSTR list, VARIANT_BOOL front) {
    return Answer([&] {
        Enqueue(MakeEditRequest(context, EditCode::WriteList, ToText(list), ToText(requester)), front != 0);
    });
}

std::unique_ptr<CommandRequest> CDTMCoreImpl::MakeEditRequest(LONG context, LONG code,
                                                              const std::wstring& text,
                                                              const std::wstring& requester) {
    auto request = MakeRequest(CommandKind::EditSession);
    request->context = context;
    request->code = code;
    request->text = text;
    request->requesterId = requester;
    if (code == EditCode::Write && request->IsOnline()) {
        if (auto edit = onlineEdits_.extract(text)) {
            // It may overtake the write of an edit before this one, which must not have the last word.
            WithdrawRequests([&](const CommandRequest& waiting) {
                return waiting.IsEdit(code) && waiting.IsOnline() && waiting.text == text;
            });
            request->value = std::move(edit.mapped());
        }
    }
    if (request->IsOnline()) LogFailures(GetTag(), [&] { request->command = ReadCommand(*request); });
    return request;
}

// Pages ask each second, whether or not the actuator keeps up.
bool CDTMCoreImpl::QueueRead(LONG context, const std::wstring& requester, LONG parameterId, bool front) {
    const std::wstring parameter = std::to_wstring(parameterId);
    const auto isSame = [&](const CommandRequest& waiting) {
        return waiting.IsEdit(EditCode::Read) && waiting.context == context &&
               waiting.requesterId == requester && waiting.text == parameter;
    };
    if (!front && worker_.Contains(isSame)) return true;

    ICommunicationOptimizer* optimizer = GetOptimizer();
    if (optimizer && !optimizer->MarkReadCommandParameters(parameterId)) return true;
    const bool accepted = Enqueue(MakeEditRequest(context, EditCode::Read, parameter, requester), front);
    if (optimizer) optimizer->AddParameter(parameterId);
    return accepted;
}

// --- Out of the queue ---

HRESULT CDTMCoreImpl::CancelParameterReadRequests(BSTR requester, VARIANT_BOOL all, VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] {
        RemoveRequests({EditCode::Read}, ToText(requester), IsVariantBoolTrue(all));
        return true;
    });
}

HRESULT CDTMCoreImpl::CancelParameterWriteRequests(BSTR requester, VARIANT_BOOL all, VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] {
        RemoveRequests({EditCode::Write, EditCode::WriteList}, ToText(requester), IsVariantBoolTrue(all));
        return true;
    });
}

void CDTMCoreImpl::RemoveRequests(std::initializer_list<LONG> codes, const std::wstring& requester,
                                  bool all) {
    const auto isMeant = [&](const CommandRequest& request) {
        return std::ranges::any_of(codes, [&](LONG code) { return request.IsEdit(code); });
    };
    WithdrawRequests(
        [&](const CommandRequest& request) { return request.requesterId == requester && isMeant(request); });
    if (all) {
        worker_.RemoveIf(
            [&](const CommandRequest& request) { return isMeant(request) && !request.StopsValve(); });
    }
    if (ICommunicationOptimizer* optimizer = GetOptimizer()) optimizer->Clear();
}

ICommunicationOptimizer* CDTMCoreImpl::GetOptimizer() {
    ICommunication* communication = deviceModel_->GetCommunicationService();
    return communication ? communication->GetCommunicationOptimizer() : nullptr;
}

// --- On the worker ---

void CDTMCoreImpl::HandleCommunicationRequest(LONG parameterId, bool write) {
    deviceModel_->GetCommunicationService()->HandleCommunicationRequest(
        {.kind = write ? CommunicationRequest::Write : CommunicationRequest::Read,
         .parameterId = parameterId});
}

void CDTMCoreImpl::WriteValue(const CommandRequest& request, LONG parameterId) {
    const auto refuse = [](const std::wstring& text) {
        throw CBaseException(FormatSourceLocation(), text, L"");
    };
    IVirtualMemory& online = *deviceModel_->GetParameters()->GetVirtualMemory(DATASET_ONLINE);
    CPrimitiveParameter& parameter = *online.GetPrimitiveParameter(parameterId);
    if (request.value) {
        const CParametersLock lock(online);
        std::wstring error;
        if (!parameter.SetFromEngineeringValue(*request.value, error)) refuse(error);
    }
    // The communication would pass over it, and the next one of a list may rely on it.
    if (!parameter.CanBeWritten()) refuse(L"The parameter cannot be written now");
    // An actuator that stands on positioning may follow a new position at once.
    const bool isMovement = parameterId == ActuatorParameter::demandedPosition ||
                            (parameterId == ActuatorParameter::command &&
                             ActuatorCommand::IsMovement(parameter.GetValueWrapper()->GetUInt32()));
    if (isMovement && GetTickCount() - request.askedAt >= ActuatorCommand::movementPatience) {
        refuse(L"The command is too late");
    }
    HandleCommunicationRequest(parameterId, true);
}

void CDTMCoreImpl::HandleWriteSeveralParameterToDevice(const CommandRequest& request) {
    const bool done = LogFailures(GetTag(), [&] {
        const IXMLDOMDocument2Ptr document =
            GetXMLLoader().LoadFromString(request.text, true, GetNullNamespaceManager());
        const IXMLDOMNodeListPtr parameters = document->selectNodes(L".//Parameter");
        while (const IXMLDOMNodePtr parameter = parameters->nextNode()) {
            const auto id = static_cast<LONG>(CConversions::to_unsigned_long(
                CXMLUtilities::GetAttributeValue(parameter, L"", L"id", true)));
            const std::wstring error = GetUIService().SetEngineeringValue(
                DATASET_ONLINE, id,
                CXMLUtilities::GetAttributeValue(parameter, L"", L"engineeringValue", true));
            if (!error.empty()) {
                throw CBaseException(FormatSourceLocation(),
                                     L"Setting engineering value does not succeed: " + error, L"");
            }
            WriteValue(request, id);
        }
    });
    NotifyUserInterfaces(done ? UI_NOTIFY_WRITE_LIST_DONE : UI_NOTIFY_WRITE_LIST_FAILED, request.requesterId);
}
