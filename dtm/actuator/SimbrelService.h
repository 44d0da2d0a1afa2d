#pragma once

#include <atomic>
#include <string>

class CPemrithExtractService;
class CProfibusPAUtilities;
class IDeviceModel;

// The image of the actuator's EEPROM, exported as a ".ucf" file: a line for each field, which is its name, a
// tab and its bytes as hexadecimal text. The device is used on the command worker only.
class CSimbrelService {
public:
    // All stay the caller's.
    void Initialize(IDeviceModel* deviceModel, CProfibusPAUtilities* device,
                    CPemrithExtractService* datalogger);

    // False, with the reason for the user, when the file does not hold everything. One that had the name
    // before is then whole.
    bool UploadEepromToFile(const std::wstring& path, std::wstring& error, const std::atomic<bool>& canceled);
    std::wstring GetDefaultFileName();  // from the actuator's tag and the date

    // The content of such a file; false with the reason for the user. Usable from any thread.
    static bool ViewEepromFile(const std::wstring& path, std::wstring& text, std::wstring& error);

private:
    struct Image {
        std::string bytes;       // 512
        std::string shortBlock;  // 11 bytes, or none
        std::string longBlock;   // 105 bytes, or none
    };

    bool UploadEepromData(Image& image, const std::atomic<bool>& canceled);
    std::wstring ReadOptionSoftwareVersion();

    IDeviceModel* deviceModel_ = nullptr;
    CProfibusPAUtilities* device_ = nullptr;
    CPemrithExtractService* datalogger_ = nullptr;
};
