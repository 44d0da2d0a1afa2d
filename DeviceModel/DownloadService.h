#pragma once

#include <atomic>
#include <vector>

#include "DeviceModel/DeviceTransfer.h"
#include "DeviceModel/IDownloadService.h"

class IParameterBufferAdministration;

class CDownloadService : public IDownloadService, private CDeviceTransfer {
public:
    explicit CDownloadService(const CUpDownLoadEnvironment& environment) : CDeviceTransfer(environment) {}

    bool PerformDownloadToDevice(bool& canceled) override;
    void AddParameter(LONG id) override { ids_.push_back(id); }
    void Cancel(const std::wstring&) override { canceled_ = true; }
    void SetInvokeId(const std::wstring&) override {}
    bool PrepareDownload() override;
    void DropEdits() override;

private:
    bool Ask(const wchar_t* question);  // the text's key; true for OK
    IParameterBufferAdministration& GetEdits();
    void WriteDevice();
    void ReportProgress(int percentage);

    std::vector<LONG> ids_;
    std::atomic<bool> running_ = false;
    std::atomic<bool> canceled_ = false;  // also while the request waits
};
