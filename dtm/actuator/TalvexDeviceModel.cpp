#include "dtm/actuator/TalvexDeviceModel.h"

#include "DeviceModel/DownloadService.h"
#include "DeviceModel/Profibus/ProfibusCommunicationService.h"
#include "DeviceModel/SynchroniseService.h"
#include "DeviceModel/UploadService.h"
#include "dtm/DtmSpecific/ActuatorDescription.h"
#include "dtm/actuator/TalvexIdentificationService.h"
#include "dtm/runtime/CatchLadder.h"
#include "interfaces/ActuatorParameters.h"

namespace {

using namespace ActuatorParameter;

constexpr LONG connectRetries = 10;

CActuatorDescription& GetActuatorDescription() {
    static CActuatorDescription description;
    return description;
}

// Type and card decide what there is to read, and the actuator may have changed both since the last upload.
class ActuatorUploadService : public CUploadService {
public:
    ActuatorUploadService(const CUpDownLoadEnvironment& environment)
        : CUploadService(environment),
          parameters_(*environment.parameters),
          communication_(*environment.communicationService) {}

    void OnUploadStarting() override {
        for (const LONG id : {actuatorType, cardVersion}) communication_.ReadParameter(id);
        parameters_.GetVirtualMemory(DATASET_OFFLINE)->RunAllUpdaters();
    }

private:
    IParameters& parameters_;
    ICommunication& communication_;
};

}  // namespace

CTalvexDeviceModel::CTalvexDeviceModel() : CProfibusDeviceModel(GetActuatorDescription()) {}

CTalvexDeviceModel::~CTalvexDeviceModel() {
    if (!observes_) return;
    CPrimitiveParameter& online =
        *GetParameters()->GetVirtualMemory(DATASET_ONLINE)->GetPrimitiveParameter(actuatorType);
    online.RemoveObserver(this);
    online.RemoveObserver(&image_);
    GetParameters()
        ->GetVirtualMemory(DATASET_OFFLINE)
        ->GetPrimitiveParameter(actuatorType)
        ->RemoveObserver(&image_);
}

// --- The start ---

void CTalvexDeviceModel::Callback_CreateIdentificationService() {
    LogFailures({}, [&] {
        auto service = std::make_unique<CTalvexIdentificationService>(*this, *GetProfibusCommunication(),
                                                                      *baseLibraryInterfaces_->GetDTMBase());
        service->SetMaxRetries(connectRetries);
        identification_ = service.get();
        identificationService_ = std::move(service);
        GetCommonServices()->GetLogger()->LogInfo(L"Identification Service is up and running!", {});
    });
}

void CTalvexDeviceModel::Callback_CreateUpDownloadServices(const CUpDownLoadEnvironment& environment) {
    CProfibusDeviceModel::Callback_CreateUpDownloadServices(environment);
    uploadService_ = std::make_unique<ActuatorUploadService>(environment);
}

void CTalvexDeviceModel::ObserveActuatorType() {
    IVirtualMemory* online = GetParameters()->GetVirtualMemory(DATASET_ONLINE);
    IVirtualMemory* offline = GetParameters()->GetVirtualMemory(DATASET_OFFLINE);
    image_.Initialize(baseLibraryInterfaces_->GetUIManager(), online, offline);
    online->GetPrimitiveParameter(actuatorType)->AddObserver(&image_);
    offline->GetPrimitiveParameter(actuatorType)->AddObserver(&image_);
    online->GetPrimitiveParameter(actuatorType)->AddObserver(this);
    observes_ = true;
}

void CTalvexDeviceModel::InitializeDataloggerService() {
    datalogger_.Initialize(this, GetProfibusCommunication()->GetDeviceAccess(),
                           baseLibraryInterfaces_->GetUIManager());
}

void CTalvexDeviceModel::InitializeEepromService() {
    eeprom_.Initialize(this, GetProfibusCommunication()->GetDeviceAccess(), &datalogger_);
}

// --- The actuator's type ---

// Whoever changes the value may hold the parameters' lock, so the frame is told later.
void CTalvexDeviceModel::ParameterChanged(LONG id, LONG dataSet) {
    if (id != actuatorType || dataSet != DATASET_ONLINE) return;
    CDTMBase* dtm = baseLibraryInterfaces_->GetDTMBase();
    dtm->PostWork([dtm] { dtm->SignalFunctionChanged(); });
}
