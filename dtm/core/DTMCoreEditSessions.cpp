// The conversation of the pages with the DTM about the values that they show and edit. The frame's thread
// decides what it can and queues the rest; every job of an edit session ends up in ExecuteFunctionCall.

#include "DeviceModel/BuiltInUIBase.h"
#include "DeviceModel/CommunicationOptimizer.h"
#include "DeviceModel/IAuditService.h"
#include "DeviceModel/IDocumentationService.h"
#include "DeviceModel/IOnlineConsistencyService.h"
#include "DeviceModel/IParameters.h"
#include "DeviceModel/IUIService.h"
#include "DeviceModel/PrimitiveParameter.h"
#include "DeviceModel/Profibus/ProfibusExportService.h"
#include "DeviceModel/UILayoutDescriptionWriter.h"
#include "dtm/actuator/TalvexIdentificationService.h"
#include "dtm/core/DTMCoreImpl.h"
#include "dtm/documents/AuditTrailEvent.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/Logger.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"
#include "interfaces/UINotifications.h"

namespace {

LONG GetDataSet(LONG context) {
    return EditContext::IsOnline(context) ? DATASET_ONLINE : context;
}

bool IsEditAction(LONG code) {
    return code == EditCode::PreEditActions || code == EditCode::PostEditActions;
}

std::wstring BuildEditActionPage() {
    CBuiltInUIBase page(L"DTMCOREIMPL_EDITACTION_RUN");
    page.BuildCaption();
    return page.GetPageXml();
}

}  // namespace

// --- The call of a page ---

HRESULT CDTMCoreImpl::_ManageEditSession(LONG context, LONG code, BSTR text, VARIANT_BOOL* accepted) {
    if (!accepted) return E_POINTER;
    *accepted = VARIANT_FALSE;
    return AnswerResult([&] { *accepted = ToVariantBool(QueueEditRequest(context, code, ToText(text))); });
}

bool CDTMCoreImpl::QueueEditRequest(LONG context, LONG code, const std::wstring& text) {
    if (shuttingDown_) {
        GetLogger().Log(LogLevel::LibraryTrace, GetTag(), FormatSourceLocation(),
                        L"CDTMCoreImpl::_ManageEditSession - shutting down!!!", L"");
        return false;
    }
    if (!deviceModel_->GetUIService()) return false;  // nothing to edit before the device type is taken
    if (code == EditCode::CancelConsistencyUpload && text == L"CancelConsistencyUpload") {
        if (IOnlineConsistencyService* service = deviceModel_->GetOnlineConsistencyService()) {
            service->Cancel();
            identity_ = Identity::NotChecked;
        }
        return false;
    }
    StartWorkerQueue();
    if (worker_.GetCount() >= queueLimit_) return false;

    if (code == EditCode::Read) {
        return QueueRead(context, {}, static_cast<LONG>(CConversions::to_unsigned_long(text)), false);
    }
    if (EditContext::IsOnline(context) && (code == EditCode::DropReads || code == EditCode::DropWrites)) {
        RemoveRequests({code == EditCode::DropReads ? EditCode::Read : EditCode::Write}, {}, true);
        return true;
    }
    if (IsEditAction(code) && !HasEditAction(context, code, text)) return false;

    if (code == EditCode::Start) {
        if (ICommunicationOptimizer* optimizer = GetOptimizer()) optimizer->Clear();
    }
    auto request = MakeEditRequest(context, code, text);  // first, since its end takes back what is told now
    if (IsEditAction(code)) GetUIManager()->NotifyAll(UI_NOTIFY_EDIT_ACTION, BuildEditActionPage());
    // At once, since others overtake the request, and the user types on. A transfer would put back what was
    // there before, so behind one it keeps its place.
    if (request->IsEditsEnd() && !MustWaitForTransfer()) TakeEffect(*request);
    return Enqueue(std::move(request),
                   code == EditCode::Start || code == EditCode::Write || code == EditCode::Print);
}

// Whether a method belongs to the editing of these controls, or has to follow the edit of this parameter.
bool CDTMCoreImpl::HasEditAction(LONG context, LONG code, const std::wstring& text) {
    if (code == EditCode::PreEditActions) {
        const IXMLDOMDocument2Ptr viewData = GetXMLLoader().LoadFromString(
            GetUIService().GetViewData(GetDataSet(context), text), false, GetNullNamespaceManager());
        return CXMLUtilities::GetAttributeValue(viewData, L"/ViewData", L"preEditActionFlag", false) == L"1";
    }
    IVirtualMemory& memory = *deviceModel_->GetParameters()->GetVirtualMemory(GetDataSet(context));
    auto* parameter = dynamic_cast<CPrimitiveParameter*>(memory.GetParameter(CConversions::to_long(text)));
    return parameter && parameter->GetPostEditAction() != 0;
}

// --- The end of the edits of a data set ---

bool CDTMCoreImpl::MustWaitForTransfer() {
    return HasTransfer(CommandKind::Upload) || HasTransfer(CommandKind::Download) ||
           worker_.Contains([](const CommandRequest& waiting) { return waiting.WaitsToEndEdits(); });
}

bool CDTMCoreImpl::HasUnappliedEdits() {
    const bool isEndWaiting = worker_.Contains([](const CommandRequest& waiting) {
        return waiting.context == EditContext::Offline && waiting.WaitsToEndEdits();
    });
    // An upload that runs has dropped them, and gives them back only when it fails.
    if (isEndWaiting || present_ == CommandKind::Upload) return false;
    IVirtualMemory& memory = *deviceModel_->GetParameters()->GetVirtualMemory(DATASET_OFFLINE);
    return memory.GetBufferAdministration()->IsWorkingCopyChanged();
}

// Once, at the call or on the worker.
void CDTMCoreImpl::TakeEffect(CommandRequest& request) {
    if (std::exchange(request.hasTakenEffect, true)) return;
    IParameterBufferAdministration& edits =
        *deviceModel_->GetParameters()->GetVirtualMemory(request.context)->GetBufferAdministration();
    IAuditService& audit = *deviceModel_->GetAuditService();
    if (request.code == EditCode::Discard) {
        edits.ResetWorkingCopy();
        audit.DiscardCachedEvents(request.context);
        return;
    }
    request.hasChangedDataSet = edits.CommitWorkingCopy();
    audit.AcceptCachedEvents(request.context);
    CProfibusExportService* service = GetExportService();
    if (request.context == EditContext::UserParameters && service) {
        busInformation_.SetBusMasterConfigurationPart(service->CreateBMCPBinHex());
    }
    if (!request.hasChangedDataSet) return;
    if (request.context == EditContext::Offline) SetDataSetEdited();
    // The frame may save before the worker comes to ask for it.
    LogFailures(GetTag(), [&] { GetPersistenceManager()->Publish({.notifyFrame = false}); });
}

// --- On the worker ---

void CDTMCoreImpl::ExecuteFunctionCall(CommandRequest& request) {
    LogFailures(GetTag(), [&] {
        if (request.code == EditCode::Print) {
            RequestPrint(request.text);
        } else if (request.code == EditCode::Report) {
            WriteAuditEntry(request.text);
        } else if (request.IsOnline()) {
            if (IsCommunicating()) ExecuteManageEditSessionFromOnlineView(request);
        } else if (request.IsEditsEnd()) {
            TakeEffect(request);
            if (request.code == EditCode::Apply)
                StoreAppliedEdits(request.context, request.hasChangedDataSet);
        } else if (request.code == EditCode::StoreUserDocumentation) {
            StoreUserDocumentation(request.text);
        }
    });
}

// What needs the actuator. Nothing is read from another one than the data set describes, or written to it.
void CDTMCoreImpl::ExecuteManageEditSessionFromOnlineView(CommandRequest& request) {
    if (request.code == EditCode::CancelConsistencyUpload) return;
    const bool isCheckAsked = request.code == EditCode::Start;
    if (isCheckAsked && IsCheckOutstanding()) request.unserved = nullptr;  // it tells its end itself
    if (IsEditAction(request.code)) {
        if (request.code == EditCode::PreEditActions) {
            PreEditActionDeviceDisconnect(request.context, request.text);
        } else {
            PostEditActionDeviceDisconnect(request.context, CConversions::to_long(request.text));
        }
        request.unserved = nullptr;
    }
    if (!EnsureIdentityAndConsistency(!isCheckAsked)) return;
    if (isCheckAsked || IsEditAction(request.code)) return;

    const auto parameter = [&] { return static_cast<LONG>(CConversions::to_unsigned_long(request.text)); };
    if (request.code == EditCode::Read) {
        HandleCommunicationRequest(parameter(), false);
    } else if (request.code == EditCode::Write) {
        WriteValue(request, parameter());
    } else if (request.code == EditCode::WriteList || !request.text.empty()) {
        request.unserved = nullptr;
        HandleWriteSeveralParameterToDevice(request);
    }
}

// --- Methods around an edit ---

void CDTMCoreImpl::PreEditActionDeviceDisconnect(LONG context, const std::wstring& listOfControls) {
    RunEditActions(L"PREEDIT_ACTION_DEVICE_DISCONNECT",
                   [&] { GetUIService().ExecutePreEditActions(GetDataSet(context), listOfControls); });
}

void CDTMCoreImpl::PostEditActionDeviceDisconnect(LONG context, LONG parameterId) {
    RunEditActions(L"POSTEDIT_ACTION_DEVICE_DISCONNECT",
                   [&] { GetUIService().ExecutePostEditAction(GetDataSet(context), parameterId); });
}

void CDTMCoreImpl::RunEditActions(const wchar_t* disconnected, const std::function<void()>& run) {
    LogFailures(GetTag(), [&] {
        if (deviceModel_->GetTalvexIdentification()->IdentifyDevice()) {
            run();
        } else {
            SignalError(TranslateText(disconnected));
        }
    });
    GetUIManager()->NotifyAll(UI_NOTIFY_DISCONNECT_ACTION, L"");
}

// --- Records ---

// The text is an event as the frame takes it, or what it shall show.
void CDTMCoreImpl::WriteAuditEntry(const std::wstring& text) {
    std::wstring event = text;
    if (!text.starts_with(L'<')) {
        CAuditTrailEvent message;
        message.InitFunctionEvent(text);
        event = message.GetXML();
    }
    IAuditService& audit = *deviceModel_->GetAuditService();
    if (!audit.BeginTransaction()) return;
    audit.LogStandardEvent(event);
    audit.EndTransaction();
}

// In place of what the user has written before.
void CDTMCoreImpl::StoreUserDocumentation(const std::wstring& text) {
    const IXMLDOMDocument2Ptr document = GetXMLLoader().LoadFromString(text, true, GetNullNamespaceManager());
    const auto functionId = static_cast<LONG>(CConversions::to_unsigned_long(
        CXMLUtilities::GetAttributeValue(document, L"//UserDocumentation", L"functionId", true)));
    const IXMLDOMNodePtr data = document->selectSingleNode(L"//UserDocumentation/DocumentationData");
    const std::wstring documentation = data->Getxml().str();

    IDocumentationService& service = *deviceModel_->GetDocumentationService();
    service.RemoveUserDocumentation(functionId);
    service.RegisterUserDocumentation(functionId, documentation);
}
