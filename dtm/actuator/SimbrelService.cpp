#include "dtm/actuator/SimbrelService.h"

#include "DeviceModel/ICommunication.h"
#include "DeviceModel/IDeviceModel.h"
#include "DeviceModel/IParameters.h"
#include "DeviceModel/PrimitiveParameter.h"
#include "dtm/Profibus/ProfibusPAUtilities.h"
#include "dtm/actuator/DeviceRecords.h"
#include "dtm/actuator/ExportFile.h"
#include "dtm/actuator/PemrithExtractService.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/LanguageSupport.h"
#include "interfaces/ActuatorParameters.h"
#include "platform/system/Clock.h"
#include "platform/system/File.h"
#include "platform/system/Text.h"

namespace {

using namespace ActuatorParameter;

constexpr BYTE eepromSlot = 1;

// The fields of the image, one behind the other; a tab stands between name and value.
constexpr struct {
    const char* name;
    std::size_t size;
} fields[] = {
    {"CUR_SLEEP\t", 6},   {"BACKUP_SLEEP\t", 6}, {"ID_MAIN\t", 16},    {"ID_LOCAL\t", 16},
    {"ID_RESOLVE\t", 16}, {"ID_POWER\t", 16},    {"ID_OPTION1\t", 16}, {"ID_OPTION2\t", 16},
    {"ID_OPTION3\t", 16}, {"ID_OPTION4\t", 16},  {"ID_MANU\t", 48},    {"NOTES\t", 67},
    {"ID_CSUM\t", 1},     {"OLD_SLEEP\t", 6},    {"MANU_CFIG\t", 35},  {"MANU_CSUM\t", 1},
    {"CUST_CFIG\t", 42},  {"CUST_CSUM\t", 1},    {"DEF_CFIG\t", 26},   {"DEF_CSUM\t", 1},
    {"UNUSED1\t", 80},    {"UNUSED2\t", 64},
};

// A record's text as the device has sent it; a field of the export is a part of it.
std::string ReadHexText(CProfibusPAUtilities& device, BYTE index) {
    return ToWindows1252(ToUpper(device.ReadFromDevice(eepromSlot, index)));
}

std::string Line(const std::string& name, const std::string& value) {
    return name + value + "\r\n";
}

std::string LocalDate(const wchar_t* format) {
    SYSTEMTIME now;
    GetLocalTime(&now);
    return ToWindows1252(FormatDate(format, now));
}

}  // namespace

void CSimbrelService::Initialize(IDeviceModel* deviceModel, CProfibusPAUtilities* device,
                                 CPemrithExtractService* datalogger) {
    deviceModel_ = deviceModel;
    device_ = device;
    datalogger_ = datalogger;
}

// The image as hexadecimal text. False after a cancel, or when a part has not the length that it must have.
bool CSimbrelService::UploadEepromData(Image& image, const std::atomic<bool>& canceled) {
    constexpr std::size_t partLength = 260;  // characters, of which the last 4 do not belong to the image
    RequireConnection(*device_);
    std::string records[6];
    for (BYTE index = 0; index < std::size(records); ++index) {
        records[index] = ReadHexText(*device_, index);
        if (canceled) return false;
    }
    for (int part = 0; part < 4; ++part) {
        if (records[part].size() != partLength) return false;
        image.bytes += records[part].substr(0, partLength - 4);
    }
    if (records[4].size() == 2 * 11) image.shortBlock = records[4];
    if (records[5].size() == 2 * 105) image.longBlock = records[5];
    return true;
}

std::wstring CSimbrelService::ReadOptionSoftwareVersion() {
    CPrimitiveParameter& parameter = *deviceModel_->GetParameters()
                                          ->GetVirtualMemory(DATASET_ONLINE)
                                          ->GetPrimitiveParameter(optionSoftware);
    deviceModel_->GetCommunicationService()->ReadParameter(optionSoftware);
    return parameter.GetEngineeringValue();
}

bool CSimbrelService::UploadEepromToFile(const std::wstring& path, std::wstring& error,
                                         const std::atomic<bool>& canceled) {
    error = TranslateText(L"EEPROM_UPLOAD_ERROR");
    bool success = false;
    LogFailures({}, [&] {
        const CExportFile file(path);
        if (!file.CanBeWritten()) {
            error = TranslateText(L"EEPROM_UPLOAD_ERROR_FAIL_OPEN_FILE");
            return;
        }
        Image image;
        if (!UploadEepromData(image, canceled)) {
            error = TranslateText(canceled ? L"EEPROM_UPLOAD_ERROR_CANCELLED"
                                           : L"EEPROM_UPLOAD_ERROR_FAIL_READ_BLOCK");
            return;
        }
        std::string text = Line("DATIM\t", LocalDate(L"%a %d %b %Y %H:%M:%S"));
        std::size_t position = 0;
        for (const auto& [name, size] : fields) {
            text += Line(name, image.bytes.substr(position, 2 * size));
            position += 2 * size;
        }
        text += Line("MAIN_SW\t", datalogger_->GetSoftwareVersion().c_str());
        if (!image.longBlock.empty()) text += Line("TELNOX_3\t", image.longBlock);
        text += Line("OPT_SW_3\t", ToWindows1252(ReadOptionSoftwareVersion()));
        if (!image.shortBlock.empty()) text += Line("KXT_5\t", image.shortBlock);
        success = file.Write(text);
    });
    return success;
}

std::wstring CSimbrelService::GetDefaultFileName() {
    const std::wstring tag = ReadTagAsFileName(*deviceModel_);
    if (tag.empty()) return L"Actuator EEPROM File";
    return tag + L" " + FromWindows1252(LocalDate(L"%a %d %b %Y"));
}

bool CSimbrelService::ViewEepromFile(const std::wstring& path, std::wstring& text, std::wstring& error) {
    constexpr std::size_t longest = 1 << 20;  // a longer file is no such export
    error = TranslateText(L"EEPROM_VIEW_FILE_FAILED");
    text.clear();
    const HANDLE file = CreateFileW(path.c_str(), GENERIC_READ, FILE_SHARE_READ, nullptr, OPEN_EXISTING,
                                    FILE_ATTRIBUTE_NORMAL, nullptr);
    if (file == INVALID_HANDLE_VALUE) {
        error = TranslateText(L"EEPROM_VIEW_FILE_FAILED_ERROR_OPEN_FILE");
        return false;
    }
    std::string bytes(longest + 1, '\0');
    DWORD size = 0;
    const BOOL isRead = ReadFile(file, bytes.data(), static_cast<DWORD>(bytes.size()), &size, nullptr);
    CloseHandle(file);
    if (!isRead || size > longest) return false;
    text = FromWindows1252(bytes.c_str());
    return true;
}
