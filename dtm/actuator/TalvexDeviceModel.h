#pragma once

#include "DeviceModel/Profibus/ProfibusDeviceModel.h"
#include "dtm/actuator/PemrithExtractService.h"
#include "dtm/actuator/SimbrelService.h"
#include "dtm/actuator/TalvexDeviceImageService.h"

class CTalvexIdentificationService;

// The device model of the actuator, with the services that only this actuator has.
class CTalvexDeviceModel : public CProfibusDeviceModel, private IParameterObserver {
public:
    CTalvexDeviceModel();
    ~CTalvexDeviceModel() override;

    // Once each, in this order, after InitializeProfibus. From then on the frame hears when another type of
    // actuator is connected, which decides about the DTM's functions.
    void ObserveActuatorType();
    void InitializeDataloggerService();
    void InitializeEepromService();

    CPemrithExtractService* GetDataloggerService() { return &datalogger_; }
    CSimbrelService* GetEepromService() { return &eeprom_; }
    CTalvexIdentificationService* GetTalvexIdentification() {
        return identification_;
    }  // null before the start
    std::wstring GetDeviceImagePathOnline() const { return image_.GetOnlineImagePath(); }
    std::wstring GetDeviceImagePathOffline() const { return image_.GetOfflineImagePath(); }

protected:
    void Callback_CreateIdentificationService() override;
    void Callback_CreateUpDownloadServices(const CUpDownLoadEnvironment& environment) override;

private:
    void ParameterChanged(LONG id, LONG dataSet) override;
    void ParameterRefreshed(LONG id, LONG dataSet) override { ParameterChanged(id, dataSet); }

    CTalvexDeviceImageService image_;
    CPemrithExtractService datalogger_;
    CSimbrelService eeprom_;
    CTalvexIdentificationService* identification_ = nullptr;  // the identification service
    bool observes_ = false;
};
