#include "DeviceModel/SynchroniseService.h"

#include "DeviceModel/IParameters.h"
#include "dtm/object/IDTMStatus.h"
#include "dtm/object/PersistenceManager.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/FdtEnumerations.h"

namespace {

constexpr wchar_t title[] = L"Synchronization progress";

}  // namespace

bool CSynchroniseService::Synchronize(Direction direction, bool& canceled) {
    canceled = false;
    if (ids_.empty()) return true;
    ReportProgress(title, 0);
    const bool isLogged = LogStarted(L"Synchronization started.");

    bool success = false;
    if (IdentifyDevice()) {
        CBeforeImage beforeImage(*environment_.parameters->GetVirtualMemory(DATASET_OFFLINE));
        success = LogFailures(environment_.dtmStatus->GetTag(), [&] { Transfer(direction); });
        if (success) {
            environment_.dtmStatus->SetDataSetState(DataSetState::AllDataLoaded);
        } else if (direction == FromDevice) {
            beforeImage.Restore();
        }
        if (direction == FromDevice) environment_.persistenceManager->SetDirty();
        PublishDataSet();
    }

    ReportProgress(title, 100);
    if (isLogged) {
        LogEnded(success ? L"Synchronization finished." : L"Synchronization finished with error.");
    }
    return success;
}

void CSynchroniseService::Transfer(Direction direction) {
    Sleep(20);
    const CMemorySelection selection(*environment_.parameters, DATASET_OFFLINE);
    std::size_t count = 0;
    for (const LONG id : ids_) {
        Exchange(id, direction);
        ReportProgress(title, static_cast<int>(++count * 100 / (ids_.size() + 1)));
    }
    if (direction == FromDevice) environment_.parameters->GetVirtualMemory(DATASET_OFFLINE)->RunAllUpdaters();
}
