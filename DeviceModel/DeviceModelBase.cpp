/*
 * Starts and shuts down the model of one device. Initialize checks its preconditions, then creates
 * the memories, the services and the operations in a fixed order, leaving what depends on the bus
 * to the callbacks of the derived class. ReportFailure wraps the whole start and some of its
 * steps, so that a failure is logged, signalled and thrown on. The destructor releases the parts
 * in an order of its own, because they refer to one another.
 */
#include "DeviceModel/DeviceModelBase.h"

#include "DeviceModel/IAuditService.h"
#include "DeviceModel/ICommunication.h"
#include "DeviceModel/IDocumentationService.h"
#include "DeviceModel/IDownloadService.h"
#include "DeviceModel/IExportService.h"
#include "DeviceModel/IIdentificationService.h"
#include "DeviceModel/IObserveService.h"
#include "DeviceModel/IOnlineConsistencyService.h"
#include "DeviceModel/IOperations.h"
#include "DeviceModel/IPersistenceService.h"
#include "DeviceModel/IUIService.h"
#include "DeviceModel/IUploadService.h"
#include "DeviceModel/MethodEnvironment.h"
#include "DeviceModel/SynchroniseService.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/LanguageSupport.h"

// Defined here because the header only declares some of the types that the members own, and a
// constructor needs them complete to destroy the members if it fails.
CDeviceModelBase::CDeviceModelBase() = default;

// --- Start ---

void CDeviceModelBase::Initialize(CDTMBase* dtmBase, LONG uiKind, const std::wstring& offlineUI,
                                  const std::wstring& onlineUI) {
    // The default argument is evaluated at each call, so the exception carries the place of the
    // check that failed and not of this lambda.
    const auto require = [&](const void* object, const std::wstring& name,
                             const Place& place = Place::current()) {
        if (object) return;
        LogInfo(L"Device Model can not be initialized because " + name + L" is NULL!");
        throw CBaseException(FormatSourceLocation(place), ErrorCode::NotSpecified, name + L" is NULL");
    };
    // Must come before ReportFailure, which reaches the frame through these interfaces.
    require(baseLibraryInterfaces_.get(), L"m_pBaseLibraryInterfaces");
    require(dtmBase, L"pDTMBase");

    ReportFailure(L"Could not create Device Model", L"ERROR_CREATING_DEVICE_MODEL", [&] {
        LogInfo(L"Initializing Device Model!");
        CreateCore(offlineUI, onlineUI);
        CreateCommunicationService();
        CreateIdentificationService();
        CreateFDTServices();
        CreateOperations();
        CreateExportService(dtmBase);
        CreateUIService(uiKind);
        // Runs when the memories and services exist, so an initializer can use them.
        Callback_RunInitializers(dtmBase->GetDeviceType());
        // The updaters receive the menu builder, which belongs to the UI service, so they must run
        // after CreateUIService. It stays null if that service has none.
        offlineMemory_->RunUpdaters(menuBuilder_);
        onlineMemory_->RunUpdaters(menuBuilder_);
        offlineMemory_->CreateWorkingCopy();
        CreateOnlineConsistencyService();
        LogInfo(L"Device Model is up and running!");
    });
}

std::unique_ptr<CVirtualMemory> CDeviceModelBase::CreateMemory(CBinaryBuffer& buffer, const wchar_t* name,
                                                               bool online,
                                                               const std::wstring& userInterface) {
    // The memory gets plain pointers. The buffer is a member of this object and outlives the
    // memory, which the destructor releases before the members go.
    auto memory = std::make_unique<CVirtualMemory>(&buffer, commonServices_.get(), name, online);
    memory->SetUIManager(baseLibraryInterfaces_->GetUIManager());
    memory->AddNotificationTarget(userInterface);
    return memory;
}

void CDeviceModelBase::CreateCore(const std::wstring& offlineUI, const std::wstring& onlineUI) {
    ConvertFailures([&] {
        onlineMemory_ = CreateMemory(onlineBuffer_, L"OnlineParameters", true, onlineUI);
        LogInfo(L"Diagnosis Parameters are up and running!");
        offlineMemory_ = CreateMemory(offlineBuffer_, L"OfflineParameters", false, offlineUI);
        LogInfo(L"Configuration Parameters are up and running!");
        // Passes plain pointers too; the memories stay owned by the members of this class.
        parameters_.AddVirtualMemory(onlineMemory_.get(), DATASET_ONLINE);
        parameters_.AddVirtualMemory(offlineMemory_.get(), DATASET_OFFLINE);
        // Makes the online data the selected set from the start.
        parameters_.SelectVirtualMemory(DATASET_ONLINE);
    });
}

void CDeviceModelBase::CreateCommunicationService() {
    // Reports nothing itself: a failure goes up to the ReportFailure in Initialize, which logs and
    // signals it once.
    ConvertFailures([&] { Callback_CreateCommunicationLayer(); });
}

void CDeviceModelBase::CreateIdentificationService() {
    ConvertFailures([&] { Callback_CreateIdentificationService(); });
}

void CDeviceModelBase::CreateOperations() {
    // A failure here is reported twice, first with this text and then as a failure to create the
    // whole model, since Initialize wraps this step in a ReportFailure of its own.
    ReportFailure(L"Could not create operations", L"ERROR_CREATING_OPERATIONS",
                  [&] { Callback_CreateMethodLayer(); });
}

void CDeviceModelBase::CreateExportService(CDTMBase* dtmBase) {
    ReportFailure(L"Could not create Export Service", L"ERROR_CREATING_EXPORT_SERVICE",
                  [&] { Callback_CreateExportService(dtmBase); });
}

void CDeviceModelBase::LogInfo(const std::wstring& message) {
    commonServices_->GetLogger()->LogInfo(message, {});
}

template <class Work>
void CDeviceModelBase::ReportFailure(const wchar_t* message, const wchar_t* errorKey, Work work,
                                     const Place& place) {
    try {
        // Hands on the caller's place, so that the trace names the step that failed and not this
        // template.
        ConvertFailures(work, place);
    } catch (const CBaseException& failure) {
        commonServices_->GetLogger()->Log(0, message, failure.GetErrorText());
        baseLibraryInterfaces_->GetDTMBase()->SignalError(TranslateText(errorKey));
        // Throws the same exception object on, so the caller of Initialize also learns of the
        // failure.
        throw;
    }
}

// --- End ---

// The services use one another, so their order counts. None of those that go after the common services logs
// through them.
CDeviceModelBase::~CDeviceModelBase() {
    // Needs the common services and so comes before their release. It is wrapped because an
    // exception that leaves a destructor ends the program.
    LogFailures({}, [&] { LogInfo(L"Shutting down Device Model ..."); });
    // Assigning null destroys each object at once. Without these lines the members would go in the
    // reverse order of their declaration, beginning with the online consistency service.
    uiService_ = nullptr;
    uploadService_ = nullptr;
    synchroniseService_ = nullptr;
    downloadService_ = nullptr;
    commonServices_ = nullptr;
    identificationService_ = nullptr;
    documentationService_ = nullptr;
    persistenceService_ = nullptr;
    exportService_ = nullptr;
    auditService_ = nullptr;
    onlineConsistencyService_ = nullptr;
    observeService_ = nullptr;
    // The memories go only after the services above, which may still refer to parameters while
    // they shut down.
    offlineMemory_ = nullptr;
    onlineMemory_ = nullptr;
    communicationService_ = nullptr;
    operations_ = nullptr;
    baseLibraryInterfaces_ = nullptr;
    methodEnvironment_ = nullptr;
}
