#include "DeviceModel/BrandingManager.h"

#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>

#include "DeviceModel/DirectoryHelper.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/LogCapture.h"
#include "platform/system/Text.h"

namespace {

using testing::HasSubstr;

constexpr char brandingFile[] = R"(<DTMBrandingData xmlns:fdt="x-schema:FDTDataTypesSchema.xml">
  <DTMInformationXML><FDT xmlns="x-schema:DTMInformationSchema.xml"><DtmInfo/></FDT></DTMInformationXML>
  <AboutFile path="About.html"/>
  <SupportedDeviceTypes>
    <DeviceType name="Pump's">
      <DeviceTypeInfoXML><fdt:DtmDeviceType fdt:name="first"/></DeviceTypeInfoXML>
      <GSDFile path="" pathInNLS="GSD_OF_TEST" overwriteFromGSD="1"/>
      <DTMDeviceIdentInfoXML protocolId="a"><FDT><Ident/></FDT></DTMDeviceIdentInfoXML>
    </DeviceType>
    <DeviceType name="Valve">
      <DeviceTypeInfoXML><fdt:DtmDeviceType fdt:name="second"/></DeviceTypeInfoXML>
      <LargeDevicePicture path="D:\valve.png"/>
    </DeviceType>
  </SupportedDeviceTypes>
</DTMBrandingData>)";

class BrandingManagerTest : public testing::Test {
protected:
    ~BrandingManagerTest() override { std::filesystem::remove(file_); }

    bool Load(const char* content) {
        std::ofstream(file_, std::ios::binary) << content;
        return branding.Initialize(L"C:\\" + FromUtf8(file_));
    }

    LogCapture log{L"LOG_LEVEL_ERROR"};
    CBrandingManager branding;

private:
    const std::string file_ =
        testing::TempDir() + testing::UnitTest::GetInstance()->current_test_info()->name() + ".xml";
};

}  // namespace

TEST_F(BrandingManagerTest, AnswersForEachDeviceType) {
    GetLanguageSupport().SetText(L"GSD_OF_TEST", L"Pump.gsd");
    ASSERT_TRUE(Load(brandingFile));
    const std::wstring folder = CDirectoryHelper::GetModuleFolder();
    EXPECT_EQ(branding.GetAboutFilePath(), folder + L"About.html");
    EXPECT_EQ(branding.GetGSDFilePath(L"Pump's"), folder + L"Pump.gsd");
    EXPECT_EQ(branding.GetOverwriteFromGSDFlag(L"Pump's"), L"1");
    EXPECT_EQ(branding.GetLargeDevicePicturePath(L""), L"D:\\valve.png");
    EXPECT_THAT(branding.GetDeviceIdentInformation(L"Pump's", L"a"), HasSubstr(L"<Ident"));
    EXPECT_EQ(branding.GetDeviceIdentInformation(L"Pump's", L"b"), L"");
    EXPECT_TRUE(log.GetRecords().empty());

    const std::wstring information = branding.GetDTMInformation();
    EXPECT_THAT(information, HasSubstr(L"<DtmDeviceTypes>"));
    EXPECT_LT(information.find(L"\"first\""), information.find(L"\"second\""));
    EXPECT_NE(information.find(L"\"second\""), std::wstring::npos);

    // Each of these is missing, and told once.
    EXPECT_EQ(branding.GetCompanyLogoPath(), L"");
    EXPECT_EQ(branding.GetGSDFilePath(L"Valve"), L"");
    EXPECT_EQ(branding.GetDeviceIconPath(L"Unknown"), L"");
    EXPECT_EQ(log.GetRecords().size(), 3u);
}

TEST_F(BrandingManagerTest, KeepsItsBrandingWhenAnotherFileIsNone) {
    EXPECT_FALSE(branding.Initialize(L"XML\\Missing.xml"));
    EXPECT_EQ(log.GetRecords().size(), 1u);
    EXPECT_FALSE(Load("<Other/>"));
    EXPECT_EQ(branding.GetAboutFilePath(), L"");
    EXPECT_EQ(log.GetRecords().size(), 1u);
    ASSERT_TRUE(Load(brandingFile));
    EXPECT_TRUE(Load("<Other"));
    EXPECT_NE(branding.GetAboutFilePath(), L"");
}
