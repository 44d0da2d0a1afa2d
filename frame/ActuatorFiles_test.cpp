// The files of the actuator's datalogger and EEPROM, and what users are told when there are none.

#include <ctime>
#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <sys/fsuid.h>

#include "frame/testing/ActuatorModelTest.h"
#include "platform/system/Clock.h"
#include "platform/system/File.h"
#include "platform/window/MessageBox.h"

namespace {

using testing::HasSubstr;
using testing::IsEmpty;

// The three kinds of upload. The user can cancel each until the last of its requests.
struct Export {
    const char* name;
    BYTE actuatorType;
    bool isEeprom;
    std::wstring error;  // the others begin with it, too
    int requests;
};
const Export blocks{"blocks", 8, false, L"##KX2_DATALOGGER_UPLOAD_ERROR", 156};
const Export builtLog{"built log", 17, false, L"##KX3_DATALOGGER_UPLOAD_ERROR", 16};
const Export eeprom{"EEPROM", 8, true, L"##EEPROM_UPLOAD_ERROR", 6};

std::string ToHex(const Actuator::Bytes& bytes) {
    std::string text;
    for (const BYTE byte : bytes) {
        char digits[3];
        std::snprintf(digits, sizeof digits, "%02X", byte);
        text += digits;
    }
    return text;
}

std::string FormatTime(LONGLONG time, const char* format) {
    const std::time_t seconds = time;
    char text[64];
    return {text, std::strftime(text, sizeof text, format, std::localtime(&seconds))};
}

class ActuatorFiles : public ActuatorModelTest {
protected:
    ActuatorFiles() {
        std::filesystem::remove_all(folder);  // what an earlier run has left
        std::filesystem::create_directories(folder);
        SetMessageBoxProvider([this](const MessageBoxQuestion& question) {
            messages.push_back(question.text);
            return IDOK;
        });
    }
    ~ActuatorFiles() override { SetMessageBoxProvider(nullptr); }

    bool Run(const Export& upload) {
        actuator.SetType(upload.actuatorType);
        messages.clear();
        writes.clear();
        canceled = false;
        bool success = false;
        start = GetUnixTime();
        OnWorker([&] {
            success = upload.isEeprom
                          ? model->GetEepromService()->UploadEepromToFile(path, error, canceled)
                          : model->GetDataloggerService()->UploadDatalogger(path, error, canceled);
        });
        end = GetUnixTime();
        return success;
    }

    // The files that an upload may write within the next minute.
    std::vector<std::filesystem::path> GetTargets(const Export& upload) {
        if (&upload != &builtLog) return {file};
        std::vector<std::filesystem::path> targets;
        const LONGLONG now = GetUnixTime();
        for (LONGLONG time = now; time < now + 60; ++time) {
            const std::string name = "Datalog_" + std::to_string(time);
            targets.push_back(folder / (name + ".dlf"));
            targets.push_back(folder / (name + ".icf"));
        }
        return targets;
    }
    static void Write(const std::filesystem::path& target, const std::string& bytes) {
        std::ofstream(target, std::ios::binary) << bytes;
    }
    static std::string Read(const std::filesystem::path& target) {
        std::string bytes;
        EXPECT_EQ(ReadWholeFile(L"C:" + target.wstring(), bytes), 0u);
        return bytes;
    }

    // Whether it is the local time at some moment of the last upload.
    bool IsTimeOfUpload(const std::string& text, const char* format = "%a %d %b %Y %H:%M:%S") {
        for (LONGLONG time = start; time <= end; ++time) {
            if (text == FormatTime(time, format)) return true;
        }
        return false;
    }

    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) /
                                         testing::UnitTest::GetInstance()->current_test_info()->name();
    const std::filesystem::path file = folder / "Pump12Station.dfg";
    const std::wstring path = L"C:" + file.wstring();
    std::vector<std::wstring> messages;  // boxes that the user has seen
    std::wstring error;
    std::atomic<bool> canceled = false;
    LONGLONG start = 0;
    LONGLONG end = 0;
};

}  // namespace

// --- What they hold ---

TEST_F(ActuatorFiles, HoldTheBlocksOfOlderActuators) {
    ASSERT_TRUE(Run(blocks)) << ToUtf8(error);
    const std::string bytes = Read(file);

    // The actuator's start, in seconds since 1989, and the date are those of the upload.
    const LONGLONG actuatorStart = std::stoll(bytes.substr(0, 12));
    EXPECT_GE(actuatorStart + 117'936'000 + 599'616'000, start);
    EXPECT_LE(actuatorStart + 117'936'000 + 599'616'000, end);
    EXPECT_TRUE(IsTimeOfUpload(bytes.substr(39, 24))) << bytes.substr(39, 24);

    std::string expected =
        bytes.substr(0, 12) + "\t000117936000\tPump12Statio\t" + bytes.substr(39, 24) + "\t2.14";
    const auto add = [&](const Bytes& record, std::size_t from) {
        expected.append(record.begin() + static_cast<std::ptrdiff_t>(from), record.end());
    };
    add(actuator.Read(2, 254), 68);
    for (int index = 0; index <= 240; ++index) {
        if ((index > 127 && index < 192) || (index > 199 && index < 208) || (index > 224 && index < 240)) {
            continue;
        }
        expected += static_cast<char>(index);
        add(actuator.Read(2, static_cast<BYTE>(index)), 0);
        expected += '\r';
    }
    EXPECT_TRUE(bytes == expected);

    std::wstring header;
    EXPECT_TRUE(CPemrithExtractService::ViewDataloggerFile(path, header, error));
    EXPECT_THAT(header, HasSubstr(L"Pump12Statio"));
}

TEST_F(ActuatorFiles, HoldTheLogThatNewerActuatorsBuild) {
    // A log of one row, whose bytes are 1 to 17.
    Bytes log(213 + 17);
    log[207] = 1;
    for (BYTE i = 1; i <= 17; ++i) log[212u + i] = i;
    actuator.SetRecord(2, 5, Bytes{0, 0, 0, 213 + 17});
    actuator.SetRecord(2, 7, log);
    ASSERT_TRUE(Run(builtLog)) << ToUtf8(error);
    EXPECT_THAT(messages, IsEmpty());

    std::vector<std::filesystem::path> files(std::filesystem::directory_iterator(folder), {});
    std::ranges::sort(files);
    ASSERT_EQ(files.size(), 2u);
    const std::string name = files[0].stem();
    ASSERT_THAT(name, testing::StartsWith("Datalog_"));
    const LONGLONG time = std::stoll(name.substr(8));
    EXPECT_TRUE(time >= start && time <= end) << name;
    EXPECT_EQ(files[0].filename(), name + ".dlf");
    EXPECT_EQ(files[1].filename(), name + ".icf");

    const auto lines = [](std::string text) {
        for (std::size_t i = 0; (i = text.find('\n', i)) != text.npos; i += 2) text.insert(i, 1, '\r');
        return text;
    };
    std::string content = Read(files[0]);
    const auto take = [&](const std::string& tag) {
        const std::size_t begin = content.find('<' + tag + '>') + tag.size() + 2;
        const std::string value = content.substr(begin, content.find('<', begin) - begin);
        content.replace(begin, value.size(), "...");
        return value;
    };
    const LONGLONG tick = std::stoll(take("TickTimeDataLogDownload"));
    EXPECT_TRUE(tick >= start && tick <= end);
    EXPECT_TRUE(IsTimeOfUpload(take("MachineTimeDataLogDownload"), "%Y-%m-%dT%H:%M:%S.0000000+00:00"));
    EXPECT_EQ(content, lines(R"(<?xml version="1.0"?>
<AssetDataLoggers xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance" xmlns:xsd="http://www.w3.org/2001/XMLSchema">
  <DataLogger>
    <FileID>07F6</FileID>
    <AssetID>07FC</AssetID>
    <Header>
      <DeviceTypeCode>17</DeviceTypeCode>
      <SwVersion>107</SwVersion>
      <TickTimeDataLogDownload>...</TickTimeDataLogDownload>
      <MachineTimeDataLogDownload>...</MachineTimeDataLogDownload>
    </Header>
    <DataLoggerModule>
      <ID>0001</ID>
      <Version>0001</Version>
      <DataBlock>
        <ID>0002</ID>
        <Row>
          <Data>01020304</Data>
        </Row>
      </DataBlock>
      <DataBlock>
        <ID>0006</ID>
        <Row>
          <Data>0506</Data>
        </Row>
      </DataBlock>
      <DataBlock>
        <ID>0009</ID>
        <Row>
          <Data>07</Data>
        </Row>
      </DataBlock>
      <DataBlock>
        <ID>0042</ID>
        <Row>
          <Data>08</Data>
        </Row>
      </DataBlock>
      <DataBlock>
        <ID>0061</ID>
        <Row>
          <Data>09</Data>
        </Row>
      </DataBlock>
      <DataBlock>
        <ID>0007</ID>
        <Row>
          <Data>0A0B0C0D</Data>
        </Row>
      </DataBlock>
      <DataBlock>
        <ID>003F</ID>
        <Row>
          <Data>0E0F1011</Data>
        </Row>
      </DataBlock>
    </DataLoggerModule>
  </DataLogger>
</AssetDataLoggers>)"));
    EXPECT_EQ(Read(files[1]), lines(R"(<?xml version="1.0"?>
<ActuatorConfigurationData xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance" xmlns:xsd="http://www.w3.org/2001/XMLSchema">
  <Header>
    <DeviceTypeCode>17</DeviceTypeCode>
    <SwVersion>107</SwVersion>
  </Header>
  <File>
    <FileID>07FA</FileID>
    <CalibrationFileID>07F8</CalibrationFileID>
    <Object>
      <ObjectID>07A2</ObjectID>
      <Indices>
        <Index>
          <IndexID>0</IndexID>
          <Value>50726F666962757320446174616C6F67</Value>
        </Index>
      </Indices>
    </Object>
  </File>
</ActuatorConfigurationData>
)"));
}

TEST_F(ActuatorFiles, HoldALogOfSeveralChunks) {
    ASSERT_TRUE(Run(builtLog)) << ToUtf8(error);
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        if (entry.path().extension() != ".dlf") continue;
        const std::string content = Read(entry.path());
        // Of 40 rows, of which the last begins with the log's byte 213 + 13 * 40 + 4 * 39.
        const std::string last = ToHex(MakePlaceBytes(4, 213 + 13 * 40 + 4 * 39));
        EXPECT_THAT(content, HasSubstr("          <Data>" + last +
                                       "</Data>\r\n        </Row>\r\n      </DataBlock>\r\n"
                                       "    </DataLoggerModule>"));
    }
}

TEST_F(ActuatorFiles, HoldTheEeprom) {
    constexpr struct {
        const char* name;
        std::size_t first;
        std::size_t last;
    } fields[] = {
        {"CUR_SLEEP", 0, 5},      {"BACKUP_SLEEP", 6, 11},  {"ID_MAIN", 12, 27},     {"ID_LOCAL", 28, 43},
        {"ID_RESOLVE", 44, 59},   {"ID_POWER", 60, 75},     {"ID_OPTION1", 76, 91},  {"ID_OPTION2", 92, 107},
        {"ID_OPTION3", 108, 123}, {"ID_OPTION4", 124, 139}, {"ID_MANU", 140, 187},   {"NOTES", 188, 254},
        {"ID_CSUM", 255, 255},    {"OLD_SLEEP", 256, 261},  {"MANU_CFIG", 262, 296}, {"MANU_CSUM", 297, 297},
        {"CUST_CFIG", 298, 339},  {"CUST_CSUM", 340, 340},  {"DEF_CFIG", 341, 366},  {"DEF_CSUM", 367, 367},
        {"UNUSED1", 368, 447},    {"UNUSED2", 448, 511},
    };
    const Bytes image = MakePlaceBytes(512);
    for (BYTE part = 0; part < 4; ++part) {
        Bytes record(image.begin() + part * 128, image.begin() + (part + 1) * 128);
        record.resize(130);
        actuator.SetRecord(1, part, record);
    }
    for (const bool hasShortBlock : {true, false}) {
        if (!hasShortBlock) actuator.SetRecord(1, 4, Bytes(10));
        ASSERT_TRUE(Run(eeprom)) << ToUtf8(error);
        const std::string bytes = Read(file);
        EXPECT_TRUE(IsTimeOfUpload(bytes.substr(6, 24)));
        std::string expected = "DATIM\t" + bytes.substr(6, 24) + "\r\n";
        for (const auto& [name, first, last] : fields) {
            const auto begin = image.begin();
            expected += name +
                        ("\t" + ToHex(Bytes(begin + static_cast<std::ptrdiff_t>(first),
                                            begin + static_cast<std::ptrdiff_t>(last) + 1))) +
                        "\r\n";
        }
        expected += "MAIN_SW\t2.14\r\nTELNOX_3\t" + ToHex(actuator.Read(1, 5)) + "\r\nOPT_SW_3\t" +
                    ToUtf8(Get(26, DATASET_ONLINE).GetEngineeringValue()) + "\r\n";
        if (hasShortBlock) expected += "KXT_5\t" + ToHex(actuator.Read(1, 4)) + "\r\n";
        EXPECT_EQ(bytes, expected);

        std::wstring text;
        EXPECT_TRUE(CSimbrelService::ViewEepromFile(path, text, error));
        EXPECT_EQ(ToUtf8(text), bytes);
    }
}

TEST_F(ActuatorFiles, HoldTheSoftwareVersionOfTheirActuator) {
    ASSERT_TRUE(Run(blocks)) << ToUtf8(error);
    Bytes header = actuator.Read(2, 254);
    header[64] = '3';  // another one has taken its place
    actuator.SetRecord(2, 254, header);
    ASSERT_TRUE(Run(eeprom)) << ToUtf8(error);
    EXPECT_THAT(Read(file), HasSubstr("MAIN_SW\t3.14\r\n"));
}

TEST_F(ActuatorFiles, AreNamedAfterTheActuator) {
    std::wstring name;
    OnWorker([&] { name = model->GetDataloggerService()->GetDefaultFileName(); });
    EXPECT_EQ(name, L"Valve12");
    OnWorker([&] { name = model->GetEepromService()->GetDefaultFileName(); });
    EXPECT_EQ(ToUtf8(name), "Valve12 " + FormatTime(GetUnixTime(), "%a %d %b %Y"));
    actuator.SetTag("");
    OnWorker([&] { name = model->GetDataloggerService()->GetDefaultFileName(); });
    EXPECT_EQ(name, L"Actuator Datalogger File");
    OnWorker([&] { name = model->GetEepromService()->GetDefaultFileName(); });
    EXPECT_EQ(name, L"Actuator EEPROM File");
}

// --- When there are none ---

TEST_F(ActuatorFiles, CannotBeWrittenEverywhere) {
    using std::filesystem::perms;
    constexpr uid_t nobody = 65534;  // for whom permissions hold, unlike for root
    for (const Export* upload : {&blocks, &builtLog, &eeprom}) {
        SCOPED_TRACE(upload->name);
        const auto targets = GetTargets(*upload);
        for (const auto& target : targets) Write(target, "before");
        for (const auto& target : targets) permissions(target, perms::owner_read | perms::others_read);
        permissions(folder, perms::owner_read | perms::owner_exec | perms::others_read | perms::others_exec);
        OnWorker([&] { setfsuid(nobody); });
        EXPECT_FALSE(Run(*upload));
        EXPECT_EQ(error, upload->error + L"_FAIL_OPEN_FILE");
        OnWorker([&] { setfsuid(geteuid()); });
        permissions(folder, perms::owner_all);
        for (const auto& target : targets) EXPECT_EQ(Read(target), "before");

        for (const auto& target : targets) {
            std::filesystem::remove(target);
            std::filesystem::create_symlink("/dev/full", target);
        }
        EXPECT_FALSE(Run(*upload));
        EXPECT_EQ(error, upload->error);
        for (const auto& target : targets) std::filesystem::remove(target);
    }
}

TEST_F(ActuatorFiles, StayWholeWhenTheNextUploadEndsEarly) {
    int requests = 0;
    for (const Export* upload : {&blocks, &builtLog, &eeprom}) {
        const auto targets = GetTargets(*upload);
        for (const auto& target : targets) Write(target, "before");
        // At each of its requests, of which the many blocks are all alike.
        for (int last = 1; last <= upload->requests; last += last == 4 && upload == &blocks ? 152 : 1) {
            SCOPED_TRACE(upload->name + std::string(" until request ") + std::to_string(last));
            requests = 0;
            onRequest = [&](DeviceRequest&) { canceled = canceled || ++requests == last; };
            EXPECT_FALSE(Run(*upload));
            EXPECT_EQ(error, upload->error + L"_CANCELLED");
        }
        SCOPED_TRACE(upload->name + std::string(" without a connection"));
        requests = 0;
        onRequest = [&](DeviceRequest&) {
            if (++requests == 5) host.channel->SetBusCut(true);
        };
        EXPECT_FALSE(Run(*upload));
        EXPECT_EQ(error, upload->error);
        onRequest = nullptr;
        host.channel->SetBusCut(false);
        for (const auto& target : targets) EXPECT_EQ(Read(target), "before");
    }
}

TEST_F(ActuatorFiles, NeedWholeRecords) {
    Write(file, "before");
    actuator.SetRecord(2, 100, Bytes());
    EXPECT_FALSE(Run(blocks));
    EXPECT_EQ(error, L"##KX2_DATALOGGER_UPLOAD_ERROR_FAIL_READ_BLOCK");
    actuator.SetRecord(2, 254, Bytes(131));
    EXPECT_FALSE(Run(blocks));
    EXPECT_EQ(error, L"##KX2_DATALOGGER_UPLOAD_ERROR");
    actuator.SetRecord(1, 2, Bytes(129));
    EXPECT_FALSE(Run(eeprom));
    EXPECT_EQ(error, L"##EEPROM_UPLOAD_ERROR_FAIL_READ_BLOCK");
    EXPECT_EQ(Read(file), "before");
}

// The log of one row takes 213 + 17 bytes, of which the bytes 205 to 207 count the rows.
TEST_F(ActuatorFiles, NeedAWholeLog) {
    const auto chunk = [](std::size_t length, BYTE rows) {
        Bytes bytes(length);
        if (length > 207) bytes[207] = rows;
        return bytes;
    };
    const struct {
        const char* what;
        ULONG size;
        Bytes chunk;
        std::vector<std::wstring> messages;
        std::wstring error;
    } cases[] = {
        {"a byte too few", 229, chunk(240, 1), {}, L""},
        {"too many rows", 230, chunk(240, 255), {}, L""},
        {"nothing but a beginning", 200, chunk(240, 0), {}, L""},
        {"a short chunk", 230, chunk(229, 1), {}, L""},
        {"a short chunk in the middle", 470, chunk(239, 15), {}, L""},
        {"no log", 0, {}, {L"There was an error building the log"}, L"_FAIL_READ_HEADER"},
    };
    for (const auto& [what, size, bytes, boxes, ending] : cases) {
        SCOPED_TRACE(what);
        const auto targets = GetTargets(builtLog);
        for (const auto& target : targets) Write(target, "before");
        actuator.SetRecord(2, 5, ToBytes(size, 4));
        actuator.SetRecord(2, 7, bytes);
        EXPECT_FALSE(Run(builtLog));
        EXPECT_EQ(error, builtLog.error + ending);
        EXPECT_EQ(messages, boxes);
        EXPECT_EQ(writes.at(3), Bytes(4)) << "the actuator can forget the log";
        for (const auto& target : targets) {
            if (target.extension() != ".dlf") continue;
            EXPECT_EQ(Read(target), "before");
        }
    }
}

TEST_F(ActuatorFiles, NeedAnActuatorThatBuildsItsLog) {
    enum Status : BYTE { Idle, Building, Ready };
    const std::wstring busy = L"Actuator is busy, please try again in 1 minute.";
    const std::wstring unable = L"Error, actuator is unable to build the log";
    const std::wstring failed = L"There was an error building the log";
    const struct {
        std::vector<Status> looks;  // before the build, after its start, and until it ends
        bool success;
        std::vector<std::wstring> messages;
    } cases[] = {
        {{Idle, Building, Building, Ready}, true, {}},       {{Idle, Ready, Ready}, true, {}},
        {{Building, Building, Ready}, true, {busy}},         {{Idle, Idle, Idle}, false, {unable, failed}},
        {{Idle, Building, Building, Idle}, false, {failed}},
    };
    actuator.SetRecord(2, 5, Bytes{0, 0, 0, 213});
    actuator.SetRecord(2, 7, Bytes(240));
    for (const auto& [looks, success, boxes] : cases) {
        SCOPED_TRACE(testing::PrintToString(looks));
        std::size_t next = 0;
        actuator.SetRecord(2, 4, Actuator::Record{.read = [&] { return Bytes{0, 0, looks.at(next++)}; }});
        EXPECT_EQ(Run(builtLog), success);
        EXPECT_EQ(messages, boxes);
        EXPECT_EQ(next, looks.size());
        if (success) continue;
        EXPECT_EQ(error, builtLog.error);
    }
}

// --- Looking at them ---

TEST_F(ActuatorFiles, AreShownAsFarAsTheyCanBeRead) {
    const auto view = [&](auto viewer, const std::filesystem::path& target) {
        std::wstring text;
        return viewer(L"C:" + target.wstring(), text, error) ? text : error;
    };
    const auto expect = [&](const std::filesystem::path& target, const std::wstring& datalogger,
                            const std::wstring& eepromText) {
        EXPECT_EQ(view(CPemrithExtractService::ViewDataloggerFile, target), datalogger);
        EXPECT_EQ(view(CSimbrelService::ViewEepromFile, target), eepromText);
    };
    const std::wstring cannotOpen = L"_VIEW_FILE_FAILED_ERROR_OPEN_FILE";
    expect(folder / "none", L"##KX2_DATALOGGER" + cannotOpen, L"##EEPROM" + cannotOpen);
    expect(folder, L"##KX2_DATALOGGER" + cannotOpen, L"##EEPROM" + cannotOpen);

    const std::wstring damaged = L"##KX2_DATALOGGER_VIEW_FILE_FAILED_CORRUPTED_FILE";
    const std::wstring letters(3 << 20, L'a');
    const struct {
        std::string bytes;
        std::wstring datalogger;
        std::wstring eeprom;
    } cases[] = {
        {"", damaged, L""},
        {std::string(131, 'a'), damaged, letters.substr(0, 131)},
        {std::string(133, 'a'), letters.substr(0, 132), letters.substr(0, 133)},
        {"\xB5m" + std::string(200, '\0'), L"\u00B5m", L"\u00B5m"},
        {std::string(letters.size(), 'a'), letters.substr(0, 132), L"##EEPROM_VIEW_FILE_FAILED"},
    };
    for (const auto& [bytes, datalogger, eepromText] : cases) {
        SCOPED_TRACE(bytes.size());
        Write(file, bytes);
        expect(file, datalogger, eepromText);
    }
}
