#pragma once

#include <atomic>
#include <vector>

#include "DeviceModel/DeviceTransfer.h"
#include "DeviceModel/IUploadService.h"

class CUploadService : public IUploadService, private CDeviceTransfer {
public:
    explicit CUploadService(const CUpDownLoadEnvironment& environment) : CDeviceTransfer(environment) {}

    bool PerformUploadFromDevice(bool& canceled) override;
    void AddParameter(LONG id) override { ids_.push_back(id); }
    void Cancel(const std::wstring&) override { canceled_ = true; }
    void SetInvokeId(const std::wstring&) override {}
    bool PrepareUpload() override;

    // Between the identification of the device and the first read; the offline memory is selected.
    virtual void OnUploadStarting() {}

private:
    void ReadDevice(IVirtualMemory& memory);
    void ReportProgress(int percentage);

    std::vector<LONG> ids_;
    std::atomic<bool> running_ = false;
    std::atomic<bool> canceled_ = false;  // also while the request waits
};
