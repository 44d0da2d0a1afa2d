#pragma once

#include <atomic>
#include <functional>
#include <mutex>
#include <string>

#include "DeviceModel/IIdentificationService.h"
#include "platform/system/Types.h"

class CProfibusCommunicationService;
class IDTMNotification;
class IDeviceModel;
class IVirtualMemory;

// Checks by its interface card whether the connected actuator is of the device type that was chosen.
class CTalvexIdentificationService : public IIdentificationService {
public:
    // All stay the caller's.
    CTalvexIdentificationService(IDeviceModel& deviceModel, CProfibusCommunicationService& communication,
                                 IDTMNotification& notification);

    // An accepted card's version goes into the offline data, too, and decides what these show. A refused
    // actuator changes nothing.
    bool IdentifyDevice() override;
    std::wstring GetErrorText() override;

    // From any thread.
    void Cancel() { canceled_ = true; }                      // the attempt that runs comes to its end
    void SetMaxRetries(LONG limit) { maxRetries_ = limit; }  // to connect, a second apart
    // Cards that are newer than this DTM.
    void SetAcceptNewDevices(bool accept) { acceptsNewDevices_ = accept; }
    // Asked after each failed attempt to connect, on the thread that identifies.
    void SetRetryCondition(std::function<bool()> mayRetry) { mayRetry_ = std::move(mayRetry); }

private:
    bool EnsureConnect();
    void Connect();
    bool IsAccepted(const std::wstring& version);
    void TakeOverVersion();
    void SetErrorText(const wchar_t* textKey);

    IDeviceModel& deviceModel_;
    CProfibusCommunicationService& communication_;
    IDTMNotification& notification_;
    IVirtualMemory& online_;
    IVirtualMemory& offline_;
    std::function<bool()> mayRetry_ = [] { return true; };
    std::atomic<bool> canceled_ = false;
    std::atomic<bool> acceptsNewDevices_ = false;
    std::atomic<LONG> maxRetries_ = 0;

    std::mutex lock_;  // for the text
    std::wstring errorText_;
};
