#pragma once

#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/LookupService.h"

// Writes the device model's records into the DTM's log.
class CDeviceModelLogger : public IDeviceModelLogger {
public:
    CDeviceModelLogger();
    ~CDeviceModelLogger() override;

    void Log(ULONG level, const std::wstring& message, const std::wstring& details) override;
    void LogInfo(const std::wstring& message, const std::wstring& details) override {
        Log(2, message, details);
    }
};

class CCommonServices : public ICommonServices {
public:
    IDeviceModelLogger* GetLogger() override { return &logger_; }
    INameLookup* GetNameLookup() override { return &names_; }

private:
    CLookupService names_;
    CDeviceModelLogger logger_;
};
