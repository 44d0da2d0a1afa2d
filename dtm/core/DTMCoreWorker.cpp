#include "DeviceModel/Profibus/ProfibusExportService.h"
#include "dtm/core/DTMCoreImpl.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/Logger.h"
#include "dtm/runtime/LogicalThreadLock.h"
#include "platform/system/FormatText.h"

// --- The queue ---

void CDTMCoreImpl::StartWorkerQueue() {
    if (shuttingDown_) throw CBaseException(FormatSourceLocation(), ErrorCode::DtmBusy);
    worker_.Start([this](CommandRequest& request) { ProcessCommandRequest(request); });
}

bool CDTMCoreImpl::Enqueue(std::unique_ptr<CommandRequest> request, bool front) {
    if (drainsQueue_ && !request->OutlivesRelease()) return false;
    request->accepted = true;
    if (request->command) worker_.RemoveIf(&CommandRequest::MovesValve);  // the last one has the last word
    const bool isFirst = front || request->StopsValve();
    if (isFirst ? worker_.PushFront(std::move(request), &CommandRequest::StopsValve)
                : worker_.PushBack(std::move(request))) {
        return true;
    }
    request->accepted = false;  // it is still here
    return false;
}

std::unique_ptr<CommandRequest> CDTMCoreImpl::MakeRequest(CommandKind kind) {
    auto request = std::make_unique<CommandRequest>(kind);
    request->addressNumber = addressNumber_;
    request->unserved = [this](const CommandRequest& ended) {
        LogFailures(GetTag(), [&] { TellUnserved(ended); });
    };
    return request;
}

void CDTMCoreImpl::WithdrawRequests(const std::function<bool(const CommandRequest&)>& matches) {
    worker_.RemoveIf([&](CommandRequest& request) {
        if (!matches(request)) return false;
        request.unserved = nullptr;
        return !request.StopsValve();
    });
}

// User interfaces lock themselves for most of these until they hear of the end.
void CDTMCoreImpl::TellUnserved(const CommandRequest& request) {
    CUIManager& controls = *GetUIManager();
    switch (request.kind) {
        case CommandKind::Upload:
        case CommandKind::Download: return TellUnservedTransfer(request);
        case CommandKind::Documentation: request.documentation->done.Set(); return;
        case CommandKind::Method:
            return controls.NotifyControl(request.requesterId, UI_NOTIFY_METHOD_END, L"");
        case CommandKind::UploadDatalogger:
            return controls.NotifyControl(dataloggerControl, UI_NOTIFY_DATALOGGER_UPLOAD_FAILED,
                                          request.text);
        case CommandKind::ResetDatalogger:
            return controls.NotifyControl(dataloggerControl, UI_NOTIFY_DATALOGGER_RESET_FAILED, L"");
        case CommandKind::UploadEeprom:
            return controls.NotifyControl(eepromControl, UI_NOTIFY_EEPROM_UPLOAD_FAILED, request.text);
        case CommandKind::EditSession: break;
        default: return;
    }
    if (request.code == EditCode::PreEditActions || request.code == EditCode::PostEditActions) {
        controls.NotifyAll(UI_NOTIFY_DISCONNECT_ACTION, L"");
    } else if (request.IsOnline() && request.code == EditCode::WriteList) {
        NotifyUserInterfaces(UI_NOTIFY_WRITE_LIST_FAILED, request.requesterId);
    } else if (request.IsOnline() && request.code == EditCode::Start) {
        controls.NotifyAll(UI_NOTIFY_CONSISTENCY_RESULT, L"canceled");
    }
}

// --- The worker ---

void CDTMCoreImpl::ProcessCommandRequest(CommandRequest& request) {
    {
        const std::lock_guard guard(lock_);
        workerLogicalThread_ = GetCurrentLogicalThreadId();
    }
    const auto record = [&](const wchar_t* event) {
        if (!GetLogger().Writes(LogLevel::LibraryTrace)) return;
        GetLogger().Log(LogLevel::LibraryTrace, GetTag(), FormatSourceLocation(), event,
                        FormatText(L"kind %d, code %d, %s", request.kind, request.code, request.text));
    };
    record(L"The worker begins with a request");
    present_ = request.kind;
    LogFailures(GetTag(), [&] {
        FollowAddress();
        if (request.ChangesActuator() && request.addressNumber != workerAddressNumber_) return;
        // Only the very same request can take a stop's place: a different one may fail, and nothing would
        // stop.
        const auto isSame = [&](const CommandRequest& waiting) {
            return waiting.command == request.command && waiting.text == request.text;
        };
        if (request.StopsValve() && worker_.Contains(isSame)) return;
        Serve(request);
    });
    present_ = CommandKind::None;
    record(L"The worker has ended the request");
}

void CDTMCoreImpl::Serve(CommandRequest& request) {
    switch (request.kind) {
        case CommandKind::None: return;
        // These decide themselves whether they can be served.
        case CommandKind::EditSession: return ExecuteFunctionCall(request);
        case CommandKind::Method: return RunDeviceModelRequest(request);
        case CommandKind::Documentation: return HandlePrintRequest(*request.documentation);
        case CommandKind::Upload:
        case CommandKind::Download:
        case CommandKind::UploadDatalogger:
        case CommandKind::ResetDatalogger:
        case CommandKind::UploadEeprom:
        case CommandKind::CheckActuatorType:
            if (!IsCommunicating()) return;
            break;
        default: break;
    }
    request.unserved = nullptr;
    switch (request.kind) {
        case CommandKind::Upload: return UploadParameters(request);
        case CommandKind::Download: return DownloadParameters(request);
        case CommandKind::TakeParentChannel: return provider_.CacheParentInterface();
        case CommandKind::DropParentChannel: return provider_.ReleaseParentInterface();
        case CommandKind::CloseConnection: return CloseConnection();
        case CommandKind::UploadDatalogger: return UploadFile(dataloggerUpload, request.text);
        case CommandKind::ResetDatalogger: return ResetDatalogger();
        case CommandKind::UploadEeprom: return UploadFile(eepromUpload, request.text);
        case CommandKind::DataloggerFileName:
        case CommandKind::EepromFileName: return TellDefaultFileName(request.kind);
        case CommandKind::CheckActuatorType: return CheckActuatorTypeForFunctionXML();
        default: return;
    }
}

void CDTMCoreImpl::CloseConnection() {
    const bool closed = LogFailures(GetTag(), [&] {
        if (access_.IsConnected()) access_.Disconnect();
    });
    if (!closed) access_.Abort();
}

// --- The state of the DTM ---

void CDTMCoreImpl::OnStateChanged(DtmState oldState, DtmState newState, const std::wstring&) {
    if (oldState == DtmState::Running) {  // in Config, which holds no lock
        // It was loaded before there was a frame to tell.
        bool isWhole = GetDataSetState() != DataSetState::InvalidModified;
        LogFailures(GetTag(), [&] { isWhole = CheckModuleConfigurationAgainstGsd() && isWhole; });
        if (!isWhole) SignalError(TranslateText(L"PERSISTENCE_SERVICE_ERROR_LOADING_DATA"));
    } else if (newState == DtmState::Zombie) {
        moduleConfiguration_.SetString(L"");
    } else {
        PostWork([this] { SignalFunctionChanged(); });
    }
}
