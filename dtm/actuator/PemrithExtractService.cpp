#include "dtm/actuator/PemrithExtractService.h"

#include "DeviceModel/EnumeratedParameter.h"
#include "DeviceModel/ICommunication.h"
#include "DeviceModel/IDeviceModel.h"
#include "DeviceModel/IParameters.h"
#include "dtm/Profibus/ProfibusPAUtilities.h"
#include "dtm/actuator/DeviceRecords.h"
#include "dtm/object/UIManager.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/StringUtilities.h"
#include "interfaces/ActuatorParameters.h"
#include "platform/system/File.h"
#include "platform/system/Text.h"

namespace {

constexpr BYTE loggerSlot = 2;

}  // namespace

void CPemrithExtractService::Initialize(IDeviceModel* deviceModel, CProfibusPAUtilities* device,
                                        CUIManager* uiManager) {
    deviceModel_ = deviceModel;
    device_ = device;
    uiManager_ = uiManager;
}

void CPemrithExtractService::Notify(LONG kind, const std::wstring& payload) {
    uiManager_->NotifyControl(L"PemrithExtract.UICtrl.Upload", kind, payload);
}

// --- The actuator ---

bool CPemrithExtractService::IsNewGenerationDatalogger() {
    const WORD type = ReadRecord(*device_, 0, 18, 1).ReadWord(0);
    return type == 17 || type == 18;
}

BYTE CPemrithExtractService::ReadDataloggerStatus() {
    return ReadRecord(*device_, loggerSlot, 4, 3).ReadByte(2);
}

void CPemrithExtractService::WriteDataloggerRecord(BYTE index, const wchar_t* hexText) {
    RequireConnection(*device_);
    device_->WriteToDevice(loggerSlot, index, hexText);
}

std::string CPemrithExtractService::GetSoftwareVersion() {
    const CBinaryData record = ReadRecord(*device_, loggerSlot, 254, 0);
    std::string version(4, '\0');
    record.Read(reinterpret_cast<BYTE*>(version.data()), 4, 64);
    return version;
}

bool CPemrithExtractService::ResetDatalogger() {
    return LogFailures({}, [&] {
        IVirtualMemory& online = *deviceModel_->GetParameters()->GetVirtualMemory(DATASET_ONLINE);
        dynamic_cast<CEnumeratedParameter&>(*online.GetPrimitiveParameter(ActuatorParameter::clearLog))
            .SetValue(1);
        deviceModel_->GetCommunicationService()->WriteParameter(ActuatorParameter::clearLog, true);
    });
}

// --- Files ---

std::wstring CPemrithExtractService::GetDefaultFileName() {
    const std::wstring tag = ReadTagAsFileName(*deviceModel_);
    return tag.empty() ? L"Actuator Datalogger File" : tag;
}

bool CPemrithExtractService::ViewDataloggerFile(const std::wstring& path, std::wstring& header,
                                                std::wstring& error) {
    constexpr std::size_t headerSize = 132;
    header.clear();
    std::string bytes;
    if (ReadWholeFile(path, bytes) != 0) {
        error = TranslateText(L"KX2_DATALOGGER_VIEW_FILE_FAILED_ERROR_OPEN_FILE");
        return false;
    }
    if (bytes.size() < headerSize) {
        error = TranslateText(L"KX2_DATALOGGER_VIEW_FILE_FAILED_CORRUPTED_FILE");
        return false;
    }
    header = FromWindows1252(bytes.substr(0, std::min(headerSize, bytes.find('\0'))));
    error = TranslateText(L"KX2_DATALOGGER_VIEW_FILE_FAILED");
    return true;
}

std::wstring MakeValidFileName(const std::wstring& text) {
    std::wstring name = text;
    std::erase_if(name, [](wchar_t c) {
        return std::wstring_view(L"\"*/:<>?\\|").find(c) != std::wstring_view::npos || c < L' ';
    });
    return CStringUtilities::Trim(name);
}

std::wstring ReadTagAsFileName(IDeviceModel& deviceModel) {
    std::wstring name;
    LogFailures({}, [&] {
        deviceModel.GetCommunicationService()->ReadParameter(ActuatorParameter::tag);
        name = MakeValidFileName(deviceModel.GetParameters()
                                     ->GetVirtualMemory(DATASET_ONLINE)
                                     ->GetPrimitiveParameter(ActuatorParameter::tag)
                                     ->GetEngineeringValue());
    });
    return name;
}
