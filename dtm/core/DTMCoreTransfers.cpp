#include "DeviceModel/IDownloadService.h"
#include "DeviceModel/IParameters.h"
#include "DeviceModel/IUploadService.h"
#include "dtm/core/DTMCoreImpl.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/LanguageSupport.h"

namespace {

// The worker's lock of the data set, which the frame may refuse.
class DataSetLock {
public:
    explicit DataSetLock(CPersistenceManager& dataSet)
        : dataSet_(dataSet), isHeld_(dataSet.LockForChange()) {}
    ~DataSetLock() { Release(); }
    DataSetLock(const DataSetLock&) = delete;
    DataSetLock& operator=(const DataSetLock&) = delete;

    bool IsHeld() const { return isHeld_; }
    void Release() {
        if (std::exchange(isHeld_, false)) LogFailures({}, [&] { dataSet_.Unlock(); });
    }

private:
    CPersistenceManager& dataSet_;
    bool isHeld_;
};

}  // namespace

// --- Requests ---

HRESULT CDTMCoreImpl::UploadRequest(BSTR invokeId, BSTR, VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] {
        return RequestTransfer(CommandKind::Upload, ToText(invokeId),
                               [this] { return deviceModel_->GetUploadService()->PrepareUpload(); });
    });
}

HRESULT CDTMCoreImpl::DownloadRequest(BSTR invokeId, BSTR, VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] {
        return RequestTransfer(CommandKind::Download, ToText(invokeId),
                               [this] { return deviceModel_->GetDownloadService()->PrepareDownload(); });
    });
}

bool CDTMCoreImpl::RequestTransfer(CommandKind kind, const std::wstring& invokeId,
                                   const std::function<bool()>& prepare) {
    VerifyCondition(DtmOperation::DtmOnlineParameter);
    const bool isUpload = kind == CommandKind::Upload;
    std::optional<Transfer>& transfer = isUpload ? upload_ : download_;
    {
        const std::lock_guard guard(lock_);
        if (transfer) return false;
        transfer = {.invokeId = invokeId};
    }
    std::unique_ptr<CommandRequest> request = MakeRequest(kind);
    request->invokeId = invokeId;
    if (!prepare()) return false;
    // That may have asked the user. Meanwhile the frame may have cancelled it, or taken its channel back.
    {
        const std::lock_guard guard(lock_);
        if (transfer->isCanceled) return false;
        transfer->isPrepared = true;
    }
    VerifyCondition(DtmOperation::DtmOnlineParameter);
    if (drainsQueue_) return false;
    StartWorkerQueue();
    // While somebody else has the data set, the worker will refuse it.
    if (!isUpload && !GetPersistenceManager()->IsExternallyLocked()) {
        deviceModel_->GetDownloadService()->DropEdits();
    }

    GetUIManager()->NotifyAll(isUpload ? UI_NOTIFY_UPLOAD_STARTED : UI_NOTIFY_DOWNLOAD_STARTED, L"");
    // An upload that overtook a waiting download would take the user's changes away.
    return Enqueue(std::move(request), !IsOtherTransferWaiting(kind));
}

bool CDTMCoreImpl::HasTransfer(CommandKind kind) {
    const std::lock_guard guard(lock_);
    const std::optional<Transfer>& transfer = kind == CommandKind::Upload ? upload_ : download_;
    return transfer && transfer->isPrepared;
}

bool CDTMCoreImpl::IsOtherTransferWaiting(CommandKind kind) {
    const CommandKind other = kind == CommandKind::Upload ? CommandKind::Download : CommandKind::Upload;
    return HasTransfer(other) && present_ != other;
}

// --- Their ends ---

bool CDTMCoreImpl::ForgetTransfer(const CommandRequest& request) {
    const std::lock_guard guard(lock_);
    const auto ended = std::exchange(request.kind == CommandKind::Upload ? upload_ : download_, {});
    return ended && ended->isCanceled;
}

void CDTMCoreImpl::TellUnservedTransfer(const CommandRequest& request) {
    const bool isUpload = request.kind == CommandKind::Upload;
    const bool canceled = ForgetTransfer(request);
    GetUIManager()->NotifyAll(isUpload ? UI_NOTIFY_UPLOAD_FINISHED : UI_NOTIFY_DOWNLOAD_FINISHED,
                              canceled ? L"Canceled" : L"Error");
    if (!request.accepted || canceled) return;
    isUpload ? SignalUploadFinished(request.invokeId, false)
             : SignalDownloadFinished(request.invokeId, false);
}

// --- On the worker ---

void CDTMCoreImpl::UploadParameters(const CommandRequest& request) {
    const DataSetLock lock(*GetPersistenceManager());
    bool canceled = false;
    bool success = false;
    if (lock.IsHeld()) {
        LogFailures(GetTag(), [&] {
            if (!deviceModel_->GetUploadService()->PerformUploadFromDevice(canceled)) return;
            IVirtualMemory* memory = deviceModel_->GetParameters()->GetVirtualMemory(DATASET_OFFLINE);
            memory->GetBufferAdministration()->CommitWorkingCopy();
            success = true;
        });
    } else {
        SignalError(TranslateText(L"LOCKING_DATASET_FAILED_UPLOAD_PARAMETERS_NOT_PERFORMED"));
    }
    // Whoever hears of the end may ask for the next one. A new address would cancel it as the present one.
    present_ = CommandKind::None;
    canceled = ForgetTransfer(request) && canceled;
    if (canceled) {
        GetUIManager()->NotifyAll(UI_NOTIFY_UPLOAD_FINISHED, L"Canceled");
        return;
    }
    if (!success) SignalError(TranslateText(L"UPLOAD_SERVICE_ERROR_DURING_UPLOAD"));
    GetUIManager()->NotifyAll(UI_NOTIFY_UPLOAD_FINISHED, success ? L"Success" : L"Error");
    SignalUploadFinished(request.invokeId, success);
    if (success) CheckAfterTransfer();
}

void CDTMCoreImpl::DownloadParameters(const CommandRequest& request) {
    DataSetLock lock(*GetPersistenceManager());
    bool canceled = false;
    bool success = false;
    if (lock.IsHeld()) {
        LogFailures(GetTag(),
                    [&] { success = deviceModel_->GetDownloadService()->PerformDownloadToDevice(canceled); });
    } else {
        SignalError(TranslateText(L"LOCKING_DATASET_FAILED_DOWNLOAD_PARAMETERS_NOT_PERFORMED"));
    }
    present_ = CommandKind::None;
    canceled = ForgetTransfer(request) && canceled;
    if (canceled) {
        SignalProgress(L"", 100, false);
    } else {
        SignalDownloadFinished(request.invokeId, success);
    }
    lock.Release();  // the offline user interface edits again when it hears of the end
    GetUIManager()->NotifyAll(UI_NOTIFY_DOWNLOAD_FINISHED, canceled  ? L"Canceled"
                                                           : success ? L"Success"
                                                                     : L"Error");
    if (success) CheckAfterTransfer();
}
