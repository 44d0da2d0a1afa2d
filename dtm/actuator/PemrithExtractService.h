#pragma once

#include <atomic>
#include <string>
#include <vector>

#include "dtm/runtime/BinaryData.h"

class CProfibusPAUtilities;
class CUIManager;
class IDeviceModel;

// The actuator's datalogger: its upload into files, its reset, and the look into such a file. The device is
// used on the command worker only.
//
// Older actuators have a header and 154 blocks, which go into a ".dfg" file as they are. Newer ones build a
// log when they are asked; it goes into a ".dlf" file, with an ".icf" file beside it.
class CPemrithExtractService {
public:
    // All stay the caller's.
    void Initialize(IDeviceModel* deviceModel, CProfibusPAUtilities* device, CUIManager* uiManager);

    // False, with the reason for the user, when the files do not hold everything. Those that had the names
    // before are then whole. Throws only when the actuator's generation cannot be found out.
    bool UploadDatalogger(const std::wstring& path, std::wstring& error, const std::atomic<bool>& canceled);
    bool ResetDatalogger();
    std::wstring GetDefaultFileName();  // from the actuator's tag

    // The main software version, four characters.
    std::string GetSoftwareVersion();

    // The readable start of a ".dfg" file; false with the reason for the user. Usable from any thread.
    static bool ViewDataloggerFile(const std::wstring& path, std::wstring& header, std::wstring& error);

private:
    struct Upload;

    bool IsNewGenerationDatalogger();
    bool UploadBlocks(const Upload& upload);
    std::string ReadDataloggerHeader(const std::wstring& path);
    bool UploadBuiltLog(const Upload& upload);
    bool ReadBuiltLog(const Upload& upload, std::string& log);
    BYTE ReadDataloggerStatus();
    void WriteDataloggerRecord(BYTE index, const wchar_t* hexText);
    void Notify(LONG kind, const std::wstring& payload);

    IDeviceModel* deviceModel_ = nullptr;
    CProfibusPAUtilities* device_ = nullptr;
    CUIManager* uiManager_ = nullptr;
};

// The text without what a file name cannot hold.
std::wstring MakeValidFileName(const std::wstring& text);
// The actuator's tag, read anew, as a file name; empty when it gives none.
std::wstring ReadTagAsFileName(IDeviceModel& deviceModel);
