#pragma once

#include "DeviceModel/DeviceModelBase.h"

class CProfibusCommunicationService;
class CProfibusPAUtilities;
class IDeviceDescription;

// The device model of a PROFIBUS device, filled by a device description.
class CProfibusDeviceModel : public CDeviceModelBase {
public:
    explicit CProfibusDeviceModel(IDeviceDescription& deviceDescription)
        : deviceDescription_(deviceDescription) {}

    // Once, as CDeviceModelBase::Initialize, which it calls. All of them live as long as the model.
    void InitializeProfibus(CDTMBase& dtm, CProfibusPAUtilities& deviceAccess, LONG uiKind,
                            const std::wstring& offlineUI, const std::wstring& onlineUI);

protected:
    void Callback_CreateCommunicationLayer() override;
    void Callback_CreateIdentificationService() override;
    void Callback_CreateMethodLayer() override;
    void Callback_CreateExportService(CDTMBase* dtmBase) override;
    void Callback_RunInitializers(CDeviceType* deviceType) override;

    CProfibusCommunicationService* GetProfibusCommunication() { return profibusCommunication_; }

private:
    IDeviceDescription& deviceDescription_;
    CProfibusCommunicationService* profibusCommunication_ = nullptr;  // the communication service
};
