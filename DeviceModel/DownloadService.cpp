#include "DeviceModel/DownloadService.h"

#include "DeviceModel/IAuditService.h"
#include "DeviceModel/IParameters.h"
#include "dtm/object/IDTMStatus.h"
#include "dtm/object/UserDialog.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/LanguageSupport.h"

bool CDownloadService::PrepareDownload() {
    if (environment_.dtmStatus->GetDataSetState() == DataSetState::InvalidModified &&
        !Ask(L"DOWNLOAD_SERVICE_LOST_DATA")) {
        return false;
    }
    // Only applied values are written; the user decides about the others.
    if (GetEdits().IsWorkingCopyChanged() && !Ask(L"DOWNLOAD_SERVICE_UNAPPLIED_DATA")) return false;
    // A cancel that came too late for the run before may not end the next one.
    if (!running_) canceled_ = false;
    return true;
}

bool CDownloadService::Ask(const wchar_t* question) {
    return CUserDialog(environment_.containerServices)
               .ShowDialog(MessageType::Question, TranslateText(L"DOWNLOAD_SERVICE_PROGRESS"),
                           TranslateText(question), MessageButtons::OkCancel,
                           MessageButton::Cancel) == MessageAnswer::Ok;
}

IParameterBufferAdministration& CDownloadService::GetEdits() {
    return *environment_.parameters->GetVirtualMemory(DATASET_OFFLINE)->GetBufferAdministration();
}

void CDownloadService::DropEdits() {
    if (!GetEdits().IsWorkingCopyChanged()) return;
    GetEdits().ResetWorkingCopy();
    environment_.auditService->DiscardCachedEvents(DATASET_OFFLINE);
}

void CDownloadService::ReportProgress(int percentage) {
    CDeviceTransfer::ReportProgress(TranslateText(L"DOWNLOAD_SERVICE_PROGRESS"), percentage);
}

bool CDownloadService::PerformDownloadToDevice(bool& canceled) {
    running_ = true;
    canceled = false;
    ReportProgress(0);
    const bool isLogged = LogStarted(L"Download started.");

    bool success = false;
    if (IdentifyDevice()) {
        success = LogFailures(environment_.dtmStatus->GetTag(), [&] { WriteDevice(); });
        canceled = success && canceled_;
        success = success && !canceled;
        if (success) environment_.dtmStatus->SetDataSetState(DataSetState::AllDataLoaded);
        PublishDataSet();  // the device has its values, whatever becomes of this
    }

    ReportProgress(100);
    if (isLogged) {
        LogEnded(success    ? L"Download finished."
                 : canceled ? L"Download aborted."
                            : L"Download finished with error.");
    }
    canceled_ = false;
    running_ = false;
    return success;
}

// Until a cancel, which is no failure.
void CDownloadService::WriteDevice() {
    Sleep(20);
    const CMemorySelection selection(*environment_.parameters, DATASET_OFFLINE);
    if (ids_.empty()) ReportProgress(50);
    for (std::size_t i = 0; i < ids_.size() && !canceled_; ++i) {
        Exchange(ids_[i], ToDevice);
        ReportProgress(static_cast<int>(i * 100 / ids_.size()));
    }
}
