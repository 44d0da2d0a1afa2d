/*
 * Runs the transfers of a device model on a worker thread. A request prepares the transfer on the
 * caller's thread and queues the rest; the worker then locks the data set, transfers, and tells
 * the frame and the user interfaces. True from a request only means that the work was queued, not
 * that the transfer succeeded.
 */
#include "frame/testing/ModelDtm.h"

#include "DeviceModel/IDownloadService.h"
#include "DeviceModel/IPersistenceService.h"
#include "DeviceModel/IUploadService.h"
#include "DeviceModel/Operations.h"
#include "dtm/runtime/CatchLadder.h"
#include "frame/testing/GenericDtm.h"
#include "frame/testing/TestControl.h"

void CModelDtm::Callback_SetDeviceType(CDeviceType&) {
    GetFunctionManager()->AddStandardFunction(controlFunction, 10, CTestControl::progId,
                                              FunctionAvailability::Always, true);
    model->InitializeProfibus(*this, device_, CDeviceModelBase::GeneratedMenus, L"Test.Control",
                              L"Test.Control");
    GetPersistenceManager()->AddItem(model->GetPersistenceService()->GetPersistence());
}

std::wstring CModelDtm::Callback_GetInformationXML() {
    return GetSmallDeviceInformation();
}

// --- Communication ---

bool CModelDtm::Callback_OnCommunicationSet() {
    provider_.Initialize(this, this);
    access_.SetCommunicationProvider(&provider_);
    device_.SetDPV1Access(&access_);
    device_.SetConnectionParameters(126);
    // The worker starts last, when the chain from the device through the DPV1 access to the
    // provider is complete, because its work may use that chain at once.
    worker_.Start([this](std::function<void()>& work) { LogFailures(GetTag(), work); });
    return true;
}

bool CModelDtm::Callback_PrepareToReleaseCommunication(bool&) {
    // The worker stops before the provider, which its work still uses.
    worker_.Stop(true);
    provider_.Stop();
    return true;
}

bool CModelDtm::RequestWork(std::function<void()> work) {
    return worker_.PushBack(std::make_unique<std::function<void()>>(std::move(work)));
}

// --- Transfers ---

bool CModelDtm::RequestUpload(const std::wstring& invokeId) {
    // If the preparation refuses, nothing is queued and no finished signal follows. The work keeps
    // its own copy of the invoke id, because it runs after this call may have returned.
    return model->GetUploadService()->PrepareUpload() && RequestWork([=, this] { Upload(invokeId); });
}

bool CModelDtm::RequestDownload(const std::wstring& invokeId) {
    IDownloadService& service = *model->GetDownloadService();
    if (!service.PrepareDownload()) return false;
    service.DropEdits();
    return RequestWork([=, this] { Download(invokeId); });
}

// Without the lock nothing is transferred and the upload counts as failed. A canceled one is told
// to the user interfaces only, not to the frame. The lock is held until both have been told.
void CModelDtm::Upload(const std::wstring& invokeId) {
    const bool locked = GetPersistenceManager()->LockForChange();
    bool canceled = false;
    const bool success = locked && model->GetUploadService()->PerformUploadFromDevice(canceled);
    if (success) {
        model->GetParameters()
            ->GetVirtualMemory(DATASET_OFFLINE)
            ->GetBufferAdministration()
            ->CommitWorkingCopy();
    }
    GetUIManager()->NotifyAll(UI_NOTIFY_UPLOAD_FINISHED, canceled  ? L"Canceled"
                                                         : success ? L"Success"
                                                                   : L"Error");
    if (!canceled) SignalUploadFinished(invokeId, success);
    if (locked) GetPersistenceManager()->Unlock();
}

// As in Upload, the frame hears of the result while the data set is locked, but here the lock is
// released before the user interfaces are told.
void CModelDtm::Download(const std::wstring& invokeId) {
    const bool locked = GetPersistenceManager()->LockForChange();
    bool canceled = false;
    const bool success = locked && model->GetDownloadService()->PerformDownloadToDevice(canceled);
    if (!canceled) SignalDownloadFinished(invokeId, success);
    if (locked) GetPersistenceManager()->Unlock();
    GetUIManager()->NotifyAll(UI_NOTIFY_DOWNLOAD_FINISHED, canceled  ? L"Canceled"
                                                           : success ? L"Success"
                                                                     : L"Error");
}
