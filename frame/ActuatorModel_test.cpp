// The device model of the actuator on the simulated one.

#include <filesystem>
#include <gmock/gmock.h>

#include "DeviceModel/EnumeratedParameter.h"
#include "DeviceModel/ICommunication.h"
#include "DeviceModel/IPersistenceService.h"
#include "dtm/actuator/ControlFlags.h"
#include "dtm/actuator/TalvexDeviceModel.h"
#include "dtm/actuator/TalvexIdentificationService.h"
#include "frame/testing/ModelDtmHost.h"
#include "platform/system/File.h"
#include "platform/system/Text.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;
using Bytes = Actuator::Bytes;
using Kind = DeviceRequest::Kind;

class ActuatorModelTest : public testing::Test {
protected:
    ActuatorModelTest() {
        auto created = std::make_unique<CTalvexDeviceModel>();
        model = created.get();
        host.dtm->model = std::move(created);
        host.Start();
        model->ObserveActuatorType();
        model->InitializeDataloggerService();
        model->InitializeEepromService();
        model->GetTalvexIdentification()->SetAcceptNewDevices(true);
        model->GetTalvexIdentification()->SetMaxRetries(0);
        actuator.SetType(8);
        actuator.SetCard("VORT 1.23");
        actuator.SetTag("Valve/12");
        host.channel->onRequest = [this](DeviceRequest& request) {
            if (request.kind == Kind::Write) writes[request.index] = request.data;
            if (onRequest) onRequest(request);
        };
        EXPECT_TRUE(host.Connect());
    }

    bool Upload() { return Run(&CModelDtm::RequestUpload, L"OnUploadFinished"); }
    bool Download() { return Run(&CModelDtm::RequestDownload, L"OnDownloadFinished"); }
    bool Run(bool (CModelDtm::*request)(const std::wstring&), const wchar_t* finished) {
        host.ForgetCalls();
        writes.clear();
        EXPECT_TRUE((host.dtm->*request)(L"transfer"));
        host.WaitForWorker();
        const auto calls = host.CallsOf(finished);
        return !calls.empty() && calls[0].arguments[1] == L"1";
    }
    // On the thread that talks to the device.
    void OnWorker(std::function<void()> work) {
        host.dtm->RequestWork(std::move(work));
        host.WaitForWorker();
    }

    CPrimitiveParameter& Get(LONG id, LONG dataSet = DATASET_OFFLINE) {
        return *model->GetParameters()->GetVirtualMemory(dataSet)->GetPrimitiveParameter(id);
    }
    void Edit(LONG id, const wchar_t* value, LONG dataSet = DATASET_OFFLINE) {
        std::wstring error;
        EXPECT_TRUE(Get(id, dataSet).SetFromEngineeringValue(value, error)) << id << ToUtf8(error);
    }
    void Apply() {
        model->GetParameters()
            ->GetVirtualMemory(DATASET_OFFLINE)
            ->GetBufferAdministration()
            ->CommitWorkingCopy();
    }

    ModelDtmHost host;
    CTalvexDeviceModel* model = nullptr;
    Actuator& actuator = host.channel->actuator;
    std::function<void(DeviceRequest&)> onRequest;
    std::map<int, Bytes> writes;
};

}  // namespace

TEST_F(ActuatorModelTest, UploadsEditsAndDownloads) {
    actuator.SetRecord(0, 3, Bytes{32});
    ASSERT_TRUE(Upload());
    EXPECT_EQ(Get(7).GetEngineeringValue(), L"3.2");
    EXPECT_TRUE(Get(118).IsVisible());  // a card with relays
    Edit(7, L"4.1");
    Apply();
    ASSERT_TRUE(Download());
    EXPECT_EQ(writes.at(3), Bytes{41});
    EXPECT_EQ(actuator.Read(0, 3), Bytes{41});
}

TEST_F(ActuatorModelTest, ReadsWhatANewerCardBringsBeforeItWritesIt) {
    actuator.SetCard("VORT 1.22");
    ASSERT_TRUE(Upload());
    EXPECT_FALSE(Get(118).IsVisible());
    actuator.SetCard("VORT 1.23");
    actuator.SetRecord(0, 78, Bytes{0, 0x2B});
    ASSERT_TRUE(Download());
    EXPECT_FALSE(writes.contains(78));
    ASSERT_TRUE(Upload());
    EXPECT_TRUE(Get(118).IsVisible());
    EXPECT_EQ(Get(118).GetEngineeringValue(), L"21");
    ASSERT_TRUE(Download());
    EXPECT_EQ(writes.at(78), (Bytes{0, 0x2B}));
}

TEST_F(ActuatorModelTest, LeavesEverythingAsItIsForAnActuatorThatItRefuses) {
    ASSERT_TRUE(Upload());
    Edit(7, L"9.9");
    const std::wstring version = Get(27).GetEngineeringValue();
    const struct {
        const char* card;
        bool acceptsNew;
        bool accepted;
        const wchar_t* error;
    } cases[] = {
        {"VORT 1.22", false, true, L"##ERROR_IDENTIFICATION"},
        {"VORT 1.23", false, false, L"##ERROR_IDENTIFICATION"},
        {"VORT 1.42", true, false, L"##DUAL_CONNECTED_BUT_SINGLE_SELECTED"},
        {"VORT 1.23", true, true, L"##ERROR_IDENTIFICATION"},
        {"other", true, false, L"##ERROR_IDENTIFICATION"},
    };
    for (const auto& [card, acceptsNew, accepted, error] : cases) {
        SCOPED_TRACE(card);
        actuator.SetCard(card);
        model->GetTalvexIdentification()->SetAcceptNewDevices(acceptsNew);
        const std::wstring before = Get(27).GetEngineeringValue();
        OnWorker([&] { EXPECT_EQ(model->GetIdentificationService()->IdentifyDevice(), accepted); });
        EXPECT_EQ(model->GetIdentificationService()->GetErrorText(), error);
        EXPECT_EQ(Get(7).GetEngineeringValue(), L"9.9");  // typed and not applied
        if (!accepted) {
            EXPECT_EQ(Get(27).GetEngineeringValue(), before);
        }
    }
}

TEST_F(ActuatorModelTest, ClearsTheLogAndNothingElse) {
    actuator.SetRelay(2, true);
    OnWorker([&] { EXPECT_TRUE(model->GetDataloggerService()->ResetDatalogger()); });
    EXPECT_EQ(writes.at(29)[0] & 0x1C, 0x10);         // the one flag
    EXPECT_EQ(actuator.Read(0, 29)[1] & 0x0F, 0x02);  // and the relays as they were
    EXPECT_EQ(Get(32, DATASET_ONLINE).GetEngineeringValue(), L"0");

    // A relay that was clicked while the reset waited still switches; a waiting counter is still cleared.
    Edit(38, L"1", DATASET_ONLINE);
    Edit(33, L"1", DATASET_ONLINE);
    OnWorker([&] {
        EXPECT_TRUE(model->GetDataloggerService()->ResetDatalogger());
        EXPECT_EQ(writes.at(29)[0] & 0x1C, 0x10);
        IVirtualMemory& online = *model->GetParameters()->GetVirtualMemory(DATASET_ONLINE);
        WriteControlFlag(online, *model->GetCommunicationService(), 38);
        EXPECT_EQ(writes.at(29)[0] & 0x1C, 0);
        WriteControlFlag(online, *model->GetCommunicationService(), 33);
        EXPECT_EQ(writes.at(29)[0] & 0x1C, 0x08);
    });
    EXPECT_EQ(actuator.Read(0, 29)[1] & 0x0F, 0x03);
}

// --- Files ---

namespace {

class ActuatorFilesTest : public ActuatorModelTest {
protected:
    ActuatorFilesTest() {
        std::filesystem::remove_all(folder.substr(2));  // what an earlier run has left
        SHCreateDirectoryExW(nullptr, folder.c_str(), nullptr);
    }

    std::string Read(const std::wstring& path) {
        std::string bytes;
        ReadWholeFile(path, bytes);
        return bytes;
    }
    std::vector<std::wstring> List() {
        std::vector<std::wstring> names;
        WIN32_FIND_DATAW entry;
        const HANDLE find = FindFirstFileW((folder + L"\\*").c_str(), &entry);
        do {
            if (entry.cFileName[0] != L'.') names.push_back(entry.cFileName);
        } while (FindNextFileW(find, &entry));
        FindClose(find);
        return names;
    }

    const std::wstring folder = FromUtf8("C:" + testing::TempDir()) +
                                FromUtf8(testing::UnitTest::GetInstance()->current_test_info()->name());
    const std::wstring file = folder + L"\\Pump12Station.dfg";
    std::wstring error;
    std::atomic<bool> canceled = false;
};

}  // namespace

TEST_F(ActuatorFilesTest, HoldTheBlocksOfOlderActuators) {
    bool success = false;
    OnWorker([&] { success = model->GetDataloggerService()->UploadDatalogger(file, error, canceled); });
    ASSERT_TRUE(success) << ToUtf8(error);
    const std::string bytes = Read(file);
    EXPECT_EQ(bytes.substr(12, 1) + bytes.substr(25, 14), "\t\tPump12Statio\t");
    EXPECT_EQ(bytes.substr(132, 1), std::string(1, '\0'));  // the first block's index
    std::wstring header;
    EXPECT_TRUE(CPemrithExtractService::ViewDataloggerFile(file, header, error));
    EXPECT_THAT(header, HasSubstr(L"Pump12Statio"));

    // The file before stays whole when the next upload fails or is cancelled.
    onRequest = [](DeviceRequest& request) {
        if (request.index == 100) request.errorCode = L"00A0";
    };
    OnWorker([&] { success = model->GetDataloggerService()->UploadDatalogger(file, error, canceled); });
    EXPECT_FALSE(success);
    EXPECT_EQ(error, L"##KX2_DATALOGGER_UPLOAD_ERROR");
    onRequest = [&](DeviceRequest& request) { canceled = request.index == 100; };
    OnWorker([&] { success = model->GetDataloggerService()->UploadDatalogger(file, error, canceled); });
    EXPECT_FALSE(success);
    EXPECT_EQ(error, L"##KX2_DATALOGGER_UPLOAD_ERROR_CANCELLED");
    EXPECT_EQ(Read(file), bytes);
    const std::wstring nowhere = folder + L"\\none\\a.dfg";
    OnWorker([&] { success = model->GetDataloggerService()->UploadDatalogger(nowhere, error, canceled); });
    EXPECT_FALSE(success);
    EXPECT_EQ(error, L"##KX2_DATALOGGER_UPLOAD_ERROR_FAIL_OPEN_FILE");
}

TEST_F(ActuatorFilesTest, HoldTheLogThatNewerActuatorsBuild) {
    actuator.SetType(17);
    bool success = false;
    OnWorker([&] { success = model->GetDataloggerService()->UploadDatalogger(file, error, canceled); });
    ASSERT_TRUE(success) << ToUtf8(error);
    const std::vector<std::wstring> names = List();
    ASSERT_EQ(names.size(), 2u);
    EXPECT_THAT(names[0], StartsWith(L"Datalog_"));
    const std::string log = Read(folder + L"\\" + names[0]);
    EXPECT_THAT(log, StartsWith("<?xml version=\"1.0\"?>\r\n<AssetDataLoggers xmlns:xsi="));
    EXPECT_THAT(log, testing::EndsWith("  </DataLogger>\r\n</AssetDataLoggers>"));
    std::size_t rows = 0;
    for (std::size_t i = 0; (i = log.find("<Row>", i)) != log.npos; ++i) ++rows;
    EXPECT_EQ(rows, 7u * 40);
    EXPECT_THAT(Read(folder + L"\\" + names[1]), testing::EndsWith("</ActuatorConfigurationData>\r\n"));
}

TEST_F(ActuatorFilesTest, HoldTheEeprom) {
    bool success = false;
    OnWorker([&] { success = model->GetEepromService()->UploadEepromToFile(file, error, canceled); });
    ASSERT_TRUE(success) << ToUtf8(error);
    const std::string bytes = Read(file);
    EXPECT_EQ(std::ranges::count(bytes, '\n'), 27);
    std::wstring text;
    EXPECT_TRUE(CSimbrelService::ViewEepromFile(file, text, error));
    EXPECT_EQ(ToWindows1252(text), bytes);
    EXPECT_FALSE(CSimbrelService::ViewEepromFile(folder + L"\\none", text, error));
    EXPECT_EQ(error, L"##EEPROM_VIEW_FILE_FAILED_ERROR_OPEN_FILE");

    actuator.SetRecord(1, 2, Bytes(129));
    OnWorker([&] { success = model->GetEepromService()->UploadEepromToFile(file, error, canceled); });
    EXPECT_FALSE(success);
    EXPECT_EQ(error, L"##EEPROM_UPLOAD_ERROR_FAIL_READ_BLOCK");
    EXPECT_EQ(Read(file), bytes);

    std::wstring name;
    OnWorker([&] { name = model->GetDataloggerService()->GetDefaultFileName(); });
    EXPECT_EQ(name, L"Valve12");
}
