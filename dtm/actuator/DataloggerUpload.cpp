// The upload of the datalogger, by CPemrithExtractService.

#include <algorithm>
#include <utility>

#include "dtm/Profibus/ProfibusPAUtilities.h"
#include "dtm/actuator/DeviceRecords.h"
#include "dtm/actuator/ExportFile.h"
#include "dtm/actuator/PemrithExtractService.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/StringUtilities.h"
#include "interfaces/UINotifications.h"
#include "platform/system/Clock.h"
#include "platform/system/FormatText.h"
#include "platform/system/Number.h"
#include "platform/system/Text.h"
#include "platform/window/MessageBox.h"

struct CPemrithExtractService::Upload {
    const std::wstring& path;
    std::wstring& error;
    const std::atomic<bool>& canceled;

    // Always false, for the callers' answer.
    bool Fail(const wchar_t* textKey) const {
        error = TranslateText(textKey);
        return false;
    }
};

namespace {

constexpr BYTE loggerSlot = 2;

std::string ToBytes(const CBinaryData& data) {
    return {reinterpret_cast<const char*>(data.GetData()), data.GetSize()};
}

void Tell(const wchar_t* text) {
    MessageBoxW(nullptr, text, L"Message", MB_OK);
}

}  // namespace

bool CPemrithExtractService::UploadDatalogger(const std::wstring& path, std::wstring& error,
                                              const std::atomic<bool>& canceled) {
    Notify(UI_NOTIFY_DATALOGGER_PROGRESS, L"0");
    const bool isNew = IsNewGenerationDatalogger();
    error = TranslateText(isNew ? L"KX3_DATALOGGER_UPLOAD_ERROR" : L"KX2_DATALOGGER_UPLOAD_ERROR");
    const Upload upload{path, error, canceled};
    bool success = false;
    LogFailures({}, [&] { success = isNew ? UploadBuiltLog(upload) : UploadBlocks(upload); });
    return success;
}

// --- Older actuators: a header and blocks, in a ".dfg" file ---
//
// The header, up to whose software version everything is text: seconds from 1989 to the actuator's start, the
// actuator's own time, the file's name in 12 characters and the date, each followed by a tab; then the
// version and 64 bytes of the actuator. A block: its index, its bytes, 0D.

namespace {

constexpr std::pair<int, int> blocks[] = {{0, 127}, {192, 199}, {208, 224}, {240, 240}};

std::wstring GetLogName(std::wstring path) {
    if (CStringUtilities::EndsWith(CStringUtilities::ToLower(path), L".dfg")) path.resize(path.size() - 4);
    return path.substr(path.find_last_of(L"\\/") + 1).substr(0, 12);
}

}  // namespace

std::string CPemrithExtractService::ReadDataloggerHeader(const std::wstring& path) {
    constexpr LONGLONG secondsTo1989 = 599'616'000;  // from 1970
    const std::string record = ToBytes(ReadRecord(*device_, loggerSlot, 254, 132));
    const LONG actuatorTime = ParseLong(FromWindows1252(record.substr(13, 12))).value;
    SYSTEMTIME now;
    GetLocalTime(&now);
    const std::wstring text = FormatText(
        L"%012d\t%012d\t%12s\t%s\t", static_cast<LONG>(GetUnixTime() - secondsTo1989 - actuatorTime),
        actuatorTime, GetLogName(path), FormatDate(L"%a %d %b %Y %H:%M:%S", now));
    return ToWindows1252(text) + record.substr(64, 68);
}

bool CPemrithExtractService::UploadBlocks(const Upload& upload) {
    const CExportFile file(upload.path);
    if (!file.CanBeWritten()) return upload.Fail(L"KX2_DATALOGGER_UPLOAD_ERROR_FAIL_OPEN_FILE");
    std::string content = ReadDataloggerHeader(upload.path);
    if (upload.canceled) return upload.Fail(L"KX2_DATALOGGER_UPLOAD_ERROR_CANCELLED");
    for (const auto& [first, last] : blocks) {
        for (int index = first; index <= last; ++index) {
            if (!device_->IsConnected()) throw CBaseException(FormatSourceLocation(), L"No connection", L"");
            const std::string block = ToBytes(ReadRecord(*device_, loggerSlot, static_cast<BYTE>(index), 0));
            if (block.empty()) return upload.Fail(L"KX2_DATALOGGER_UPLOAD_ERROR_FAIL_READ_BLOCK");
            Notify(UI_NOTIFY_DATALOGGER_PROGRESS, std::to_wstring(index));
            content += static_cast<char>(index) + block + '\r';
            if (upload.canceled) return upload.Fail(L"KX2_DATALOGGER_UPLOAD_ERROR_CANCELLED");
        }
    }
    return file.Write(content);
}

// --- Newer actuators: a log that is built on request, in a ".dlf" file ---
//
// The number of rows stands in the log's bytes 205 to 207, the highest first; from byte 213 on follow the
// columns, one behind the other.

namespace {

constexpr std::size_t rowCountOffset = 205;
constexpr std::size_t firstColumnOffset = 213;
constexpr struct {
    const char* id;
    std::size_t width;
} columns[] = {{"0002", 4}, {"0006", 2}, {"0009", 1}, {"0042", 1}, {"0061", 1}, {"0007", 4}, {"003F", 4}};

constexpr char rootAttributes[] =
    " xmlns:xsi=\"http://www.w3.org/2001/XMLSchema-instance\" "
    "xmlns:xsd=\"http://www.w3.org/2001/XMLSchema\">";

std::string JoinLines(std::initializer_list<std::string> lines) {
    std::string text;
    for (const std::string& line : lines) text += line + "\r\n";
    return text;
}

std::string ToHex(std::string_view bytes) {
    std::string text;
    for (const char byte : bytes) {
        text += "0123456789ABCDEF"[static_cast<BYTE>(byte) >> 4];
        text += "0123456789ABCDEF"[byte & 15];
    }
    return text;
}

// Empty when the log ends before its last row.
std::string BuildLogFile(const std::string& log, const SYSTEMTIME& buildTime) {
    if (log.size() < firstColumnOffset) return {};
    std::size_t rows = 0;
    for (std::size_t i = 0; i < 3; ++i) rows = rows << 8 | static_cast<BYTE>(log[rowCountOffset + i]);
    std::size_t rowWidth = 0;
    for (const auto& column : columns) rowWidth += column.width;
    if (log.size() < firstColumnOffset + rowWidth * rows) return {};

    std::string text = JoinLines(
        {"<?xml version=\"1.0\"?>", std::string("<AssetDataLoggers") + rootAttributes, "  <DataLogger>",
         "    <FileID>07F6</FileID>", "    <AssetID>07FC</AssetID>", "    <Header>",
         "      <DeviceTypeCode>17</DeviceTypeCode>", "      <SwVersion>107</SwVersion>",
         "      <TickTimeDataLogDownload>" + std::to_string(GetUnixTime()) + "</TickTimeDataLogDownload>",
         "      <MachineTimeDataLogDownload>" +
             ToWindows1252(FormatText(L"%04d-%02d-%02d", buildTime.wYear, buildTime.wMonth, buildTime.wDay) +
                           FormatDate(L"T%H:%M:%S.0000000+00:00", buildTime)) +
             "</MachineTimeDataLogDownload>",
         "    </Header>", "    <DataLoggerModule>", "      <ID>0001</ID>", "      <Version>0001</Version>"});
    std::size_t position = firstColumnOffset;
    for (const auto& [id, width] : columns) {
        text += JoinLines({"      <DataBlock>", std::string("        <ID>") + id + "</ID>"});
        for (std::size_t row = 0; row < rows; ++row, position += width) {
            text += JoinLines(
                {"        <Row>",
                 "          <Data>" + ToHex(std::string_view(log).substr(position, width)) + "</Data>",
                 "        </Row>"});
        }
        text += JoinLines({"      </DataBlock>"});
    }
    return text + JoinLines({"    </DataLoggerModule>", "  </DataLogger>"}) + "</AssetDataLoggers>";
}

std::string BuildConfigurationFile() {
    return JoinLines({"<?xml version=\"1.0\"?>",
                      std::string("<ActuatorConfigurationData") + rootAttributes,
                      "  <Header>",
                      "    <DeviceTypeCode>17</DeviceTypeCode>",
                      "    <SwVersion>107</SwVersion>",
                      "  </Header>",
                      "  <File>",
                      "    <FileID>07FA</FileID>",
                      "    <CalibrationFileID>07F8</CalibrationFileID>",
                      "    <Object>",
                      "      <ObjectID>07A2</ObjectID>",
                      "      <Indices>",
                      "        <Index>",
                      "          <IndexID>0</IndexID>",
                      "          <Value>50726F666962757320446174616C6F67</Value>",
                      "        </Index>",
                      "      </Indices>",
                      "    </Object>",
                      "  </File>",
                      "</ActuatorConfigurationData>"});
}

}  // namespace

bool CPemrithExtractService::UploadBuiltLog(const Upload& upload) {
    const std::wstring name = upload.path.substr(0, upload.path.find_last_of(L"\\/") + 1) + L"Datalog_" +
                              std::to_wstring(GetUnixTime());
    const CExportFile logFile(name + L".dlf");
    const CExportFile configurationFile(name + L".icf");
    if (!logFile.CanBeWritten() || !configurationFile.CanBeWritten()) {
        return upload.Fail(L"KX3_DATALOGGER_UPLOAD_ERROR_FAIL_OPEN_FILE");
    }
    SYSTEMTIME buildTime;
    GetLocalTime(&buildTime);
    std::string log;
    if (!ReadBuiltLog(upload, log)) return false;
    const std::string content = log.empty() ? std::string() : BuildLogFile(log, buildTime);
    WriteDataloggerRecord(3, L"00000000");
    if (log.empty()) {
        configurationFile.Write(BuildConfigurationFile());
        return upload.Fail(L"KX3_DATALOGGER_UPLOAD_ERROR_FAIL_READ_HEADER");
    }
    return !content.empty() && logFile.Write(content) && configurationFile.Write(BuildConfigurationFile());
}

// Has the log built and reads it. False after a failure or a cancel.
bool CPemrithExtractService::ReadBuiltLog(const Upload& upload, std::string& log) {
    constexpr BYTE isBuilding = 1;
    constexpr BYTE isReady = 2;
    constexpr wchar_t canceled[] = L"KX3_DATALOGGER_UPLOAD_ERROR_CANCELLED";

    Notify(UI_NOTIFY_DATALOGGER_PROGRESS, L"3");
    if (ReadDataloggerStatus() == isBuilding) Tell(L"Actuator is busy, please try again in 1 minute.");
    WriteDataloggerRecord(3, L"00000000");
    WriteDataloggerRecord(1, L"FFFFFFFF");
    WriteDataloggerRecord(2, L"FFFFFFFF");
    WriteDataloggerRecord(3, L"00000001");
    BYTE status = ReadDataloggerStatus();
    if (status != isBuilding && status != isReady) Tell(L"Error, actuator is unable to build the log");
    Notify(UI_NOTIFY_DATALOGGER_PROGRESS, L"6");

    const DWORD start = GetTickCount();
    Notify(UI_NOTIFY_DATALOGGER_BUILD_STARTED, L"0");
    for (; (status = ReadDataloggerStatus()) == isBuilding && !upload.canceled;) {
        Notify(UI_NOTIFY_DATALOGGER_PROGRESS, std::to_wstring(10 + (GetTickCount() - start) / 1000));
    }
    if (upload.canceled) return upload.Fail(canceled);
    Notify(UI_NOTIFY_DATALOGGER_PROGRESS, L"140");
    if (status != isReady) {
        Tell(L"There was an error building the log");
        WriteDataloggerRecord(3, L"00000000");
        return false;
    }
    Notify(UI_NOTIFY_DATALOGGER_BUILD_FINISHED, L"0");

    CBinaryData sizeRecord = ReadRecord(*device_, loggerSlot, 5, 4);
    sizeRecord.SetBigEndian(true);
    const std::size_t size = std::size_t{sizeRecord.ReadWord(0)} << 16 | sizeRecord.ReadWord(2);
    if (size == 0) {
        Tell(L"There was an error building the log");
        return true;
    }

    constexpr std::size_t chunkSize = 240;
    const std::size_t chunks = (size + chunkSize - 1) / chunkSize;
    WriteDataloggerRecord(6, L"00000000F0");
    for (std::size_t chunk = 0; chunk < chunks && !upload.canceled; ++chunk) {
        const std::string bytes = ToBytes(ReadRecord(*device_, loggerSlot, 7, 1));
        const std::size_t expected = std::min(chunkSize, size - chunk * chunkSize);
        if (bytes.size() < expected) {  // all behind it would stand in the wrong place
            WriteDataloggerRecord(3, L"00000000");
            return false;
        }
        log += bytes.substr(0, expected);
        Notify(UI_NOTIFY_DATALOGGER_PROGRESS, std::to_wstring(140 + chunk * (120 / chunks)));
    }
    Notify(UI_NOTIFY_DATALOGGER_READ_FINISHED, L"0");
    if (!upload.canceled) return true;
    WriteDataloggerRecord(3, L"00000000");
    return upload.Fail(canceled);
}
