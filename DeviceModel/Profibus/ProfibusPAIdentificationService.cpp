#include "DeviceModel/Profibus/ProfibusPAIdentificationService.h"

#include "DeviceModel/Profibus/AutoProfibusAccessRelease.h"
#include "DeviceModel/Profibus/ProfibusCommunicationService.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/LanguageSupport.h"

CProfibusPAIdentificationService::CProfibusPAIdentificationService(
    CProfibusCommunicationService& communication)
    : communication_(communication), errorText_(TranslateText(L"ERROR_IDENTIFICATION")) {}

bool CProfibusPAIdentificationService::IdentifyDevice() {
    const bool connected = LogFailures({}, [&] {
        CProfibusPAUtilities* device = communication_.GetDeviceAccess();
        if (!device) throw CBaseException(FormatSourceLocation(), ErrorCode::NotInitialized);
        const CAutoProfibusAccessRelease access(*device);
        if (!access.IsOwned()) throw CBaseException(FormatSourceLocation(), ErrorCode::DtmBusy);
        if (!device->IsConnected()) device->QuickConnect();
    });
    if (!connected) errorText_ = TranslateText(L"CANNOT_CONNECT_TO_DEVICE");
    return connected;
}
