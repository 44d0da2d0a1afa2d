#include "DeviceModel/CommonServices.h"

#include "dtm/runtime/Logger.h"

CDeviceModelLogger::CDeviceModelLogger() {
    Log(2, L"Device Model Logger created.", {});
}

CDeviceModelLogger::~CDeviceModelLogger() {
    Log(2, L"Device Model Logger terminated.", {});
}

void CDeviceModelLogger::Log(ULONG level, const std::wstring& message, const std::wstring& details) {
    constexpr LogLevel levels[] = {LogLevel::Error, LogLevel::Warning, LogLevel::Info};
    GetLogger().Log(level < std::size(levels) ? levels[level] : LogLevel::Trace, L">>DeviceModel<<", {},
                    message, details);
}
