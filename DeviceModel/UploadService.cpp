#include "DeviceModel/UploadService.h"

#include "DeviceModel/IAuditService.h"
#include "DeviceModel/IParameters.h"
#include "dtm/object/IDTMStatus.h"
#include "dtm/object/PersistenceManager.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/LanguageSupport.h"

// A cancel that came too late for the run before may not end the next one.
bool CUploadService::PrepareUpload() {
    if (!running_) canceled_ = false;
    return true;
}

void CUploadService::ReportProgress(int percentage) {
    CDeviceTransfer::ReportProgress(TranslateText(L"UPLOAD_SERVICE_PROGRESS"), percentage);
}

bool CUploadService::PerformUploadFromDevice(bool& canceled) {
    running_ = true;
    canceled = false;
    ReportProgress(0);
    const bool isLogged = LogStarted(L"Upload started.");

    IDTMStatus& status = *environment_.dtmStatus;
    IVirtualMemory& memory = *environment_.parameters->GetVirtualMemory(DATASET_OFFLINE);
    CBeforeImage beforeImage(memory);
    const LONG stateBefore = status.GetDataSetState();
    // What has been edited and not applied gives way to the device's values.
    if (memory.GetBufferAdministration()->IsWorkingCopyChanged()) {
        LogFailures(status.GetTag(), [&] { memory.GetBufferAdministration()->ResetWorkingCopy(); });
    }

    bool success = false;
    if (!IdentifyDevice()) {
        beforeImage.Restore();
    } else {
        success = LogFailures(status.GetTag(), [&] { ReadDevice(memory); });
        canceled = success && canceled_;
        if (success && !canceled) {
            status.SetDataSetState(DataSetState::AllDataLoaded);
            environment_.persistenceManager->SetDirty();
            success = PublishDataSet();
            if (success) environment_.auditService->DiscardCachedEvents(DATASET_OFFLINE);
        }
        if (!success || canceled) {
            success = false;
            beforeImage.Restore();
            status.SetDataSetState(stateBefore);
            LogFailures(status.GetTag(), [&] {
                // The frame's thread may have published half an upload meanwhile. That has to go also when
                // somebody else has taken the data set, so that the frame cannot be asked to save it.
                environment_.persistenceManager->Publish({.notifyFrame = false});
                if (!canceled) environment_.persistenceManager->Publish();
            });
        }
    }

    ReportProgress(100);
    if (isLogged) {
        LogEnded(success    ? L"Upload finished."
                 : canceled ? L"Upload aborted. Before image was applied."
                            : L"Error during Upload. Before image was applied.");
    }
    canceled_ = false;
    running_ = false;
    return success;
}

// Until a cancel, which is no failure.
void CUploadService::ReadDevice(IVirtualMemory& memory) {
    Sleep(20);
    const CMemorySelection selection(*environment_.parameters, DATASET_OFFLINE);
    OnUploadStarting();
    if (ids_.empty()) ReportProgress(50);
    for (std::size_t i = 0; i < ids_.size() && !canceled_; ++i) {
        Exchange(ids_[i], FromDevice);
        ReportProgress(static_cast<int>(i * 100 / ids_.size()));
    }
    if (!canceled_) memory.RunAllUpdaters();
}
