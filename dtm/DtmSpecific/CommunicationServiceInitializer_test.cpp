#include "dtm/DtmSpecific/CommunicationServiceInitializer.h"

#include <set>

#include "DeviceModel/CommandAssembler.h"
#include "DeviceModel/IDownloadService.h"
#include "DeviceModel/IUploadService.h"
#include "dtm/DtmSpecific/DescriptionTest.h"
#include "dtm/DtmSpecific/ProfibusCommandInitializerCustom.h"

namespace {

struct NotedUpload : IUploadService {
    bool PerformUploadFromDevice(bool&) override { return false; }
    void AddParameter(LONG id) override { ids.push_back(id); }
    void Cancel(const std::wstring&) override {}
    void SetInvokeId(const std::wstring&) override {}
    bool PrepareUpload() override { return false; }

    std::vector<LONG> ids;
};

struct NotedDownload : IDownloadService {
    bool PerformDownloadToDevice(bool&) override { return false; }
    void AddParameter(LONG id) override { ids.push_back(id); }
    void Cancel(const std::wstring&) override {}
    void SetInvokeId(const std::wstring&) override {}
    bool PrepareDownload() override { return false; }
    void DropEdits() override {}

    std::vector<LONG> ids;
};

TEST(CommunicationServiceInitializer, ListsOnlyWhatCanBeTransferred) {
    NotedUpload upload;
    NotedDownload download;
    CCommunicationServiceInitializer(&upload, &download).Initialize();

    EXPECT_EQ(std::set(upload.ids.begin(), upload.ids.end()).size(), 87u);
    EXPECT_EQ(std::set(download.ids.begin(), download.ids.end()).size(), 52u);
    ASSERT_EQ(upload.ids.size(), 87u);
    ASSERT_EQ(download.ids.size(), 52u);
    EXPECT_EQ(upload.ids.front(), 24);  // the other rules depend on the type of the actuator
    EXPECT_EQ(download.ids.front(), 109);

    CCommonServices services;
    CCommandAssembler assembler(&services, nullptr);
    CCommandSelector selector(&services);
    CProfibusCommandInitializerCustom(&assembler, &selector).Initialize();
    for (const LONG id : upload.ids) EXPECT_TRUE(selector.HasReadCommand(id)) << id;
    for (const LONG id : download.ids) EXPECT_TRUE(selector.HasWriteCommand(id)) << id;
}

}  // namespace
