#include "dtm/core/DTMCoreImpl.h"

#include "dtm/runtime/Logger.h"
#include "dtm/runtime/Paths.h"

namespace {

constexpr wchar_t settingsFile[] = L"XML\\DTMSettings.xml";
constexpr wchar_t brandingFile[] = L"XML\\DTMInfo.xml";

}  // namespace

CDTMCoreImpl::CDTMCoreImpl() : deviceModel_(std::make_unique<CTalvexDeviceModel>()) {
    access_.SetCommunicationProvider(&provider_);
    device_.SetDPV1Access(&access_);
}

CDTMCoreImpl::~CDTMCoreImpl() = default;

bool CDTMCoreImpl::Initialize(HMODULE module, IUnknown* owner) {
    std::wstring problem;
    settings_ = DTMSettings::Read(CombinePath(GetDtmDirectory(), settingsFile), problem);
    if (!CDTMBase::Initialize(module, owner)) return false;

    // The log is there now.
    const auto report = [&](const wchar_t* file, const std::wstring& details) {
        GetLogger().Log(LogLevel::Error, GetTag(), FormatSourceLocation(),
                        CombinePath(GetDtmDirectory(), file) + L" cannot be used", details);
    };
    if (!problem.empty()) report(settingsFile, problem);
    if (!branding_.Initialize(brandingFile)) report(brandingFile, L"No device type will be accepted.");
    return true;
}

// The file lies in the user's own folder, whatever folder the settings name. Without a file, or when it
// cannot be written, the records go to the debugger output.
void CDTMCoreImpl::Callback_GetLoggerConfiguration() {
    const std::wstring& setting = settings_.logFileName;
    std::wstring path = setting.substr(setting.find(L'\\') + 1);
    if (!path.empty()) {
        const std::wstring folder =
            CombinePath(GetApplicationDataFolder(), L"Talvex Doderuve Limited\\DTMlogging");
        SHCreateDirectoryExW(nullptr, folder.c_str(), nullptr);
        path = CombinePath(folder, path);
    }
    const auto configure = [&](const std::wstring& file) {
        return GetLogger().Configure(
            BuildLoggerConfiguration(file, settings_.truncateLog, settings_.logLevel));
    };
    if (!configure(path)) configure({});
}
