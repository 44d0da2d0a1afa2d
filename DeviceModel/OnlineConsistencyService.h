#pragma once

#include <atomic>
#include <string>
#include <vector>

#include "DeviceModel/IOnlineConsistencyService.h"

class CUIManager;
class ICommunication;
class IDTMNotification;
class IVirtualMemory;

class COnlineConsistencyService : public IOnlineConsistencyService {
public:
    // Everything stays the caller's.
    COnlineConsistencyService(ICommunication& communication, IVirtualMemory& onlineMemory,
                              IDTMNotification& notification, CUIManager& uiManager)
        : communication_(communication),
          memory_(onlineMemory),
          notification_(notification),
          uiManager_(uiManager) {}

    bool CreateConsistentOnlineDataSet(bool silent) override;
    bool WasCanceled() override { return wasCanceled_; }
    bool IsConsistent() override { return consistent_; }
    void SetNotConsistent() override { consistent_ = canceled_ = false; }
    void SetConsistent() override { consistent_ = true; }
    void Cancel() override { canceled_ = true; }
    LONG GetReadMode() override { return readMode_; }
    void SetReadMode(LONG mode) override { readMode_ = mode; }

private:
    void SignalStart();
    void SignalEnd(bool success);
    void ThrowIfCanceled();
    std::vector<LONG> ChooseParameters();
    void ReadParameters(const std::vector<LONG>& ids, bool silent);
    void NotifyPercentage(int percentage);

    ICommunication& communication_;
    IVirtualMemory& memory_;
    IDTMNotification& notification_;
    CUIManager& uiManager_;
    std::atomic<bool> consistent_ = false;
    std::atomic<bool> canceled_ = false;  // also before a run, which then ends at its start
    bool wasCanceled_ = false;
    std::atomic<LONG> readMode_ = 0;
};
