#pragma once

#include "DeviceModel/IIdentificationService.h"

class CProfibusCommunicationService;

// Takes every device that answers.
class CProfibusPAIdentificationService : public IIdentificationService {
public:
    explicit CProfibusPAIdentificationService(CProfibusCommunicationService& communication);

    bool IdentifyDevice() override;
    std::wstring GetErrorText() override { return errorText_; }

private:
    CProfibusCommunicationService& communication_;
    std::wstring errorText_;
};
