#include "dtm/core/DTMCoreImpl.h"
#include "dtm/object/UserDialog.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/StringUtilities.h"

// An upload from the actuator into a file of the user.
struct CDTMCoreImpl::FileUpload {
    CommandKind kind;
    const wchar_t* extension;
    const wchar_t* errorKey;
    const wchar_t* titleKey;
    std::atomic<bool> CDTMCoreImpl::*canceled;
    bool (*run)(CTalvexDeviceModel& model, const std::wstring& path, std::wstring& error,
                const std::atomic<bool>& canceled);

    const wchar_t* control;
    LONG notifyDone;
    LONG notifyFailed;
    LONG notifyCanceled;
};

const CDTMCoreImpl::FileUpload CDTMCoreImpl::dataloggerUpload = {
    CommandKind::UploadDatalogger,
    L".dfg",
    L"DATALOGGER_UPLOAD_ERROR",
    L"DATALOGGER_EXTRACTION_FUNCTION_NAME",
    &CDTMCoreImpl::cancelDatalogger_,
    [](CTalvexDeviceModel& model, const std::wstring& path, std::wstring& error,
       const std::atomic<bool>& canceled) {
        return model.GetDataloggerService()->UploadDatalogger(path, error, canceled);
    },
    dataloggerControl,
    UI_NOTIFY_DATALOGGER_UPLOAD_DONE,
    UI_NOTIFY_DATALOGGER_UPLOAD_FAILED,
    UI_NOTIFY_DATALOGGER_UPLOAD_CANCELLED,
};

const CDTMCoreImpl::FileUpload CDTMCoreImpl::eepromUpload = {
    CommandKind::UploadEeprom,
    L".ucf",
    L"EEPROM_UPLOAD_ERROR",
    L"EEPROM_EXTRACTION_FUNCTION_NAME",
    &CDTMCoreImpl::cancelEeprom_,
    [](CTalvexDeviceModel& model, const std::wstring& path, std::wstring& error,
       const std::atomic<bool>& canceled) {
        return model.GetEepromService()->UploadEepromToFile(path, error, canceled);
    },
    eepromControl,
    UI_NOTIFY_EEPROM_UPLOAD_DONE,
    UI_NOTIFY_EEPROM_UPLOAD_FAILED,
    UI_NOTIFY_EEPROM_UPLOAD_CANCELLED,
};

// --- What user interfaces ask ---

HRESULT CDTMCoreImpl::UploadDataloggerRequest(BSTR filename, VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] { return RequestFileUpload(dataloggerUpload, ToText(filename)); });
}

HRESULT CDTMCoreImpl::UploadEepromRequest(BSTR filename, VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] { return RequestFileUpload(eepromUpload, ToText(filename)); });
}

bool CDTMCoreImpl::RequestFileUpload(const FileUpload& upload, const std::wstring& fileName) {
    const bool isNamed = CStringUtilities::EndsWith(CStringUtilities::ToLower(fileName), upload.extension);
    if (!isNamed || !IsCommunicating()) {
        SignalError(TranslateText(upload.errorKey));
        return false;
    }
    if (present_ != upload.kind) this->*upload.canceled = false;
    std::unique_ptr<CommandRequest> request = MakeRequest(upload.kind);
    request->text = fileName;
    return Enqueue(std::move(request), false);
}

HRESULT CDTMCoreImpl::ResetDataloggerRequest(VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] {
        if (IsCommunicating()) return Enqueue(MakeRequest(CommandKind::ResetDatalogger), false);
        SignalError(TranslateText(L"KX2_DATALOGGER_RESET_FAILED"));
        return false;
    });
}

HRESULT CDTMCoreImpl::RequestDefaultDataloggerFilename(VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] {
        return IsCommunicating() && Enqueue(MakeRequest(CommandKind::DataloggerFileName), false);
    });
}

HRESULT CDTMCoreImpl::RequestDefaultEepromFilename(VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] {
        return IsCommunicating() && Enqueue(MakeRequest(CommandKind::EepromFileName), false);
    });
}

HRESULT CDTMCoreImpl::CancelUploadDatalogger(VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] { return cancelDatalogger_ = true; });
}

HRESULT CDTMCoreImpl::CancelUploadEeprom(VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] { return cancelEeprom_ = true; });
}

HRESULT CDTMCoreImpl::ViewDataloggerFileRequest(BSTR filename, BSTR* fileContent, VARIANT_BOOL* result) {
    return ViewFile(filename, fileContent, result, CPemrithExtractService::ViewDataloggerFile,
                    L"DATALOGGER_VIEW_FILE_FAILED", L"DATALOGGER_VIEW_FUNCTION_NAME");
}

HRESULT CDTMCoreImpl::ViewEepromFileRequest(BSTR filename, BSTR* fileContent, VARIANT_BOOL* result) {
    return ViewFile(filename, fileContent, result, CSimbrelService::ViewEepromFile,
                    L"EEPROM_VIEW_FILE_FAILED", L"EEPROM_VIEW_FUNCTION_NAME");
}

HRESULT CDTMCoreImpl::ViewFile(BSTR filename, BSTR* fileContent, VARIANT_BOOL* result, FileViewer* view,
                               const wchar_t* errorKey, const wchar_t* titleKey, const Place& place) {
    if (!fileContent) return E_POINTER;
    *fileContent = nullptr;
    return AnswerFlag(
        result,
        [&] {
            std::wstring content;
            std::wstring error = TranslateText(errorKey);
            bool success = false;
            LogFailures(GetTag(), [&] { success = view(ToText(filename), content, error); });
            *fileContent = _bstr_t(success ? content : error).copy();
            if (!success) TellFailure(titleKey, error);
            return success;
        },
        place);
}

// --- On the worker ---

// The user interfaces show that the DTM communicates.
bool CDTMCoreImpl::RunJob(const std::function<bool()>& job) {
    bool success = false;
    SetIsCommunicating(true);
    LogFailures(GetTag(), [&] { success = job(); });
    SetIsCommunicating(false);
    return success;
}

void CDTMCoreImpl::TellFailure(const wchar_t* titleKey, const std::wstring& text) {
    SignalError(text);
    LogFailures(GetTag(), [&] {
        CUserDialog(this).ShowDialog(MessageType::Exclamation, TranslateText(titleKey), text);
    });
}

void CDTMCoreImpl::UploadFile(const FileUpload& upload, const std::wstring& fileName) {
    std::atomic<bool>& canceled = this->*upload.canceled;
    std::wstring error = TranslateText(upload.errorKey);
    const bool success =
        RunJob([&] { return IsRightActuator() && upload.run(*deviceModel_, fileName, error, canceled); });
    const bool wasCanceled = canceled.exchange(false) && !success;  // else it came too late
    if (wasCanceled) {
        SignalError(error);
    } else if (!success) {
        TellFailure(upload.titleKey, error);
    }
    GetUIManager()->NotifyControl(upload.control,
                                  success       ? upload.notifyDone
                                  : wasCanceled ? upload.notifyCanceled
                                                : upload.notifyFailed,
                                  fileName);
}

void CDTMCoreImpl::ResetDatalogger() {
    const bool success =
        RunJob([&] { return IsRightActuator() && deviceModel_->GetDataloggerService()->ResetDatalogger(); });
    if (!success) {
        TellFailure(L"DATALOGGER_EXTRACTION_FUNCTION_NAME", TranslateText(L"KX2_DATALOGGER_RESET_FAILED"));
    }
    GetUIManager()->NotifyControl(
        dataloggerControl, success ? UI_NOTIFY_DATALOGGER_RESET_DONE : UI_NOTIFY_DATALOGGER_RESET_FAILED,
        L"");
}

void CDTMCoreImpl::TellDefaultFileName(CommandKind kind) {
    const bool isDatalogger = kind == CommandKind::DataloggerFileName;
    std::wstring name = isDatalogger ? L"Actuator Datalogger File" : L"Actuator EEPROM File";
    LogFailures(GetTag(), [&] {
        if (!IsRightActuator()) return;
        name = isDatalogger ? deviceModel_->GetDataloggerService()->GetDefaultFileName()
                            : deviceModel_->GetEepromService()->GetDefaultFileName();
    });
    GetUIManager()->NotifyControl(
        isDatalogger ? dataloggerControl : eepromControl,
        isDatalogger ? UI_NOTIFY_DATALOGGER_DEFAULT_NAME : UI_NOTIFY_EEPROM_DEFAULT_NAME, name);
}
