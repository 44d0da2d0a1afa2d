#include "DeviceModel/DeviceTransfer.h"

#include "DeviceModel/IAuditService.h"
#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/ICommunication.h"
#include "DeviceModel/IIdentificationService.h"
#include "DeviceModel/IParameters.h"
#include "dtm/object/IDTMStatus.h"
#include "dtm/object/PersistenceManager.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/IDTMNotification.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/Logger.h"
#include "platform/system/FormatText.h"

void CDeviceTransfer::ReportProgress(const std::wstring& title, int percentage) {
    environment_.notification->SignalProgress(title, static_cast<SHORT>(percentage), percentage != 100);
}

bool CDeviceTransfer::IdentifyDevice() {
    IIdentificationService* service = environment_.identificationService;
    if (service && service->IdentifyDevice()) return true;
    environment_.notification->SignalError(TranslateText(L"ERROR_CONNECTED_DEVICE"));
    return false;
}

void CDeviceTransfer::Exchange(LONG id, Direction direction) {
    const bool read = direction == FromDevice;
    try {
        if (read) {
            environment_.communicationService->ReadParameter(id);
        } else {
            environment_.communicationService->WriteParameter(id, true);
        }
    } catch (...) {
        const CBaseException failure = GetCaughtException();
        ICommonServices& services = *environment_.commonServices;
        const std::wstring text = FormatText(TranslateText(read ? L"UPLOAD_SERVICE_ERROR_READING_PARAM"
                                                                : L"DOWNLOAD_SERVICE_ERROR_WRITING_PARAM"),
                                             services.GetNameLookup()->GetNameForID(id), id);
        services.GetLogger()->Log(0, read ? L"Error during upload" : L"Error during download", text);
        throw failure;
    }
}

bool CDeviceTransfer::PublishDataSet() {
    try {
        return environment_.persistenceManager->Publish();
    } catch (...) {
        const CBaseException failure = GetCaughtException();
        GetLogger().Log(LogLevel::Error, environment_.dtmStatus->GetTag(), failure.GetLocation(),
                        failure.GetErrorText(), failure.GetDescription());
        environment_.notification->SignalError(failure.GetErrorText());
        return false;
    }
}

// --- The audit trail ---

bool CDeviceTransfer::LogStarted(const wchar_t* text) {
    if (!environment_.auditService->BeginTransaction()) return false;
    LogEvent(text);
    return true;
}

void CDeviceTransfer::LogEnded(const wchar_t* text) {
    LogEvent(text);
    environment_.auditService->EndTransaction();
}

void CDeviceTransfer::LogEvent(const wchar_t* text) {
    LogFailures({}, [&] {
        CAuditTrailEvent event;
        event.InitFunctionEvent(text);
        environment_.auditService->LogEvent(event.GetXML());
    });
}

// --- The memory ---

CMemorySelection::CMemorySelection(IParameters& parameters, LONG dataSet)
    : parameters_(parameters), before_(parameters.GetSelectedDataSetNumber()) {
    parameters_.SelectVirtualMemory(dataSet);
}

CMemorySelection::~CMemorySelection() {
    parameters_.SelectVirtualMemory(before_);
}

CBeforeImage::CBeforeImage(IVirtualMemory& memory) : memory_(memory) {
    const CParametersLock lock(memory_);
    dataSet_ = *memory_.GetBuffer(false);
    workingCopy_ = *memory_.GetBuffer(true);
}

void CBeforeImage::Restore() {
    {
        const CParametersLock lock(memory_);
        *memory_.GetBuffer(true) = dataSet_;
        memory_.GetBufferAdministration()->CommitWorkingCopy();
        *memory_.GetBuffer(true) = workingCopy_;
    }
    LogFailures({}, [&] { memory_.RunAllUpdaters(); });
}
