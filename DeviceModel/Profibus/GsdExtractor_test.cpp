#include "DeviceModel/Profibus/GsdExtractor.h"

#include <algorithm>
#include <fstream>
#include <gtest/gtest.h>
#include <random>

#include "dtm/runtime/LogCapture.h"
#include "platform/system/File.h"
#include "platform/system/Text.h"

namespace {

const std::wstring actuatorFile = FromUtf8("C:" SOURCE_FOLDER "/data/Talvex.gsd");

class GsdExtractorTest : public testing::Test {
protected:
    ~GsdExtractorTest() override { std::remove(path.c_str()); }

    bool Read(const std::string& text) {
        std::ofstream(path, std::ios::binary) << text;
        const bool accepted = extractor.ReadGsdFile(FromUtf8("C:" + path));
        modules.clear();
        slots.clear();
        extractor.CopyModules(modules);
        extractor.CopySlots(slots);
        return accepted;
    }

    const std::string path = testing::TempDir() + "GsdExtractorTest" + std::to_string(getpid()) + ".gsd";
    CGsdExtractor extractor;
    CProfibusModules modules;
    CProfibusModuleSlots slots;
};

using Numbers = std::vector<LONG>;

}  // namespace

TEST_F(GsdExtractorTest, ReadsTheActuatorsFile) {
    ASSERT_TRUE(extractor.ReadGsdFile(actuatorFile));
    EXPECT_EQ(extractor.GetValue(L"Vendor_Name"), L"Talvex Doderuve Limited");
    EXPECT_TRUE(extractor.HasKey(L"Model_Name"));
    EXPECT_TRUE(extractor.HasKey(L"Revision"));
    EXPECT_GT(extractor.GetIntValue(L"Ident_Number"), 0);

    extractor.CopyModules(modules);
    std::wstring configurations;
    for (const auto& [number, module] : modules) {
        configurations += std::to_wstring(number) + L":" + module.GetNormalizedConfiguration() + L" ";
        EXPECT_EQ(module.GetParameterDataLength(), 0);
    }
    EXPECT_EQ(configurations, L"-1:00 1:6255 2:6051 3:6153 4:6255 5:6155 6:6153 7:6153 8:6253 9:6151 ");

    extractor.CopySlots(slots);
    ASSERT_EQ(slots.size(), 1u);
    EXPECT_EQ(slots.at(1).GetName(), L"Slot 1");
    EXPECT_EQ(slots.at(1).GetSelectedModule(), 1);
    EXPECT_EQ(slots.at(1).GetPossibleModules(), (Numbers{1, 2, 3, 4, 5, 6, 7, 8, 9}));
}

TEST_F(GsdExtractorTest, ReadsKeywordsInTheirNotations) {
    ASSERT_TRUE(
        Read("vendor_name = \"M\xFCller; \\\n"
             "   Sons\"\r\n"
             "Ident_Number=0x0AB3 ; \"its\" number = 1\n"
             "Other_Number=0X0AB3\n"
             " Max_Diag_Data_Len = 100 bytes\n"
             "User_Prm_Data = 0x00,0x01\n"
             "Ext_User_Prm_Data_Const(3) = 0x02\n"
             "no keyword\n"
             "Revision = \\"));
    EXPECT_EQ(extractor.GetValue(L"Vendor_Name"), L"M\u00FCller; Sons");
    EXPECT_EQ(extractor.GetIntValue(L"Ident_Number"), 0xAB3);
    EXPECT_EQ(extractor.GetIntValue(L"Other_Number"), 0);
    EXPECT_EQ(extractor.GetIntValue(L"max_diag_data_len"), 100);
    EXPECT_EQ(extractor.GetUserPrmDataValue(L"User_Prm_Data"), L"0x00,0x01");
    EXPECT_TRUE(extractor.HasUserPrmDataKey(L"Ext_User_Prm_Data_Const(3)"));
    EXPECT_FALSE(extractor.HasUserPrmDataKey(L"user_prm_data"));
    EXPECT_FALSE(extractor.HasKey(L"Revision"));
    EXPECT_FALSE(extractor.HasIntKey(L"C1_Response_Timeout"));
    EXPECT_TRUE(extractor.HasIntKey(L"DPV1_Slave"));
}

TEST_F(GsdExtractorTest, ReadsModules) {
    ASSERT_TRUE(
        Read("Module\t=\t\"A\"\t0x13\n"
             "5\n"
             "Ext_Module_Prm_Data_Len = 3\n"
             "Ext_User_Prm_Data_Const(0) = 0x01\n"
             "Ext_User_Prm_Data_Const(0) = 0x02\n"
             "EndModule\n"
             "Module = \"B\" 0x00\n"
             "Ext_Module_Prm_Data_Len = 3\n"
             "EndModule\n"
             "Module = \"C\" 0x00\n"
             "5\n"
             "EndModule\n"
             "Module = \"D\" 0\n"
             "9\n"
             "EndModule\n"
             "Max_Module = 2\n"));
    ASSERT_EQ(modules.size(), 3u);
    EXPECT_EQ(modules.at(5).GetName(), L"A");
    EXPECT_EQ(modules.at(5).GetConfiguration(), L" 0x13");
    EXPECT_EQ(modules.at(5).GetParameterDataLength(), 3);
    EXPECT_EQ(modules.at(5).GetConstantData(),
              (CProfibusModule::ConstantData{{L"Ext_User_Prm_Data_Const(0)", L"0x02"}}));
    EXPECT_EQ(modules.at(6).GetName(), L"B");
    EXPECT_EQ(modules.at(6).GetParameterDataLength(), 0);  // its line stood where the number may stand
    // Without a slot definition the slots begin with the last empty module.
    ASSERT_EQ(slots.size(), 2u);
    EXPECT_EQ(slots.at(2).GetName(), L"Slot 2");
    EXPECT_EQ(slots.at(2).GetSelectedModule(), 9);
    EXPECT_EQ(slots.at(2).GetPossibleModules(), (Numbers{5, 6, 9}));
}

TEST_F(GsdExtractorTest, MakesAnEmptyModuleAndAtMost255Slots) {
    ASSERT_TRUE(Read(""));
    ASSERT_EQ(modules.size(), 1u);
    EXPECT_EQ(modules.at(NO_MODULE).GetName(), L"<Empty>");
    EXPECT_EQ(modules.at(NO_MODULE).GetConfiguration(), L"0x00");
    ASSERT_EQ(slots.size(), 1u);
    EXPECT_FALSE(slots.at(1).HasSelectedModule());
    EXPECT_EQ(slots.at(1).GetPossibleModules(), Numbers{NO_MODULE});

    ASSERT_TRUE(Read("Max_Module = 0"));
    EXPECT_TRUE(slots.empty());
    ASSERT_TRUE(Read("Max_Module = 2000000000"));
    EXPECT_EQ(slots.size(), 255u);
}

TEST_F(GsdExtractorTest, ReadsSlotsAndUserParameters) {
    ASSERT_TRUE(
        Read("SlotDefinition\n"
             "Slot(1) = \"Left\" 1 1-4\n"
             "Slot(2) = \"Right\" 2 2,5, 7\n"
             "Slot(2) = \"Again\" 3 3,3\n"
             "EndSlotDefinition\n"
             "PrmText = 3\n"
             "Text(0) = \"Off\"\n"
             "Text(1) = \"On\"\n"
             "EndPrmText\n"
             "ExtUserPrmData = 4 \"Mode\"\n"
             "Unsigned8 0 0-1\n"
             "Prm_Text_Ref = 3\n"
             "Visible = 0\n"
             "EndExtUserPrmData\n"));
    ASSERT_EQ(slots.size(), 2u);
    EXPECT_EQ(slots.at(1).GetPossibleModules(), (Numbers{1, 2, 3, 4}));
    EXPECT_EQ(slots.at(2).GetPossibleModules(), (Numbers{2, 5, 7}));
    EXPECT_EQ(slots.at(2).GetSelectedModule(), 2);
    EXPECT_EQ(extractor.GetPrmTexts().at(3).texts, (std::map<LONG, std::wstring>{{0, L"Off"}, {1, L"On"}}));
    const CExtUserPrmData& data = extractor.GetExtUserPrmData().at(4);
    EXPECT_EQ(data.name + data.dataType + data.defaultValue + data.valueRange, L"\"Mode\"Unsigned800-1");
    EXPECT_EQ(data.prmText, 3);
    EXPECT_EQ(data.changeable + data.visible, L"10");
}

TEST_F(GsdExtractorTest, StopsAtAMalformedLine) {
    LogCapture log;
    for (const std::string line : {
             "Module = \"B\" 1\nModule = \"C\" 1",
             "Module = \"B\" 1\n7\nExt_Module_Prm_Data_Len",
             "Module = \"B\" 1\n7\nExt_User_Prm_Data_Const(0)",
             "PrmText",
             "PrmText = 1\nPrmText = 2",
             "PrmText = 1\nText() = \"On\"",
             "PrmText = 1\nOn",
             "ExtUserPrmData = 4",
             "ExtUserPrmData = 4 x\nExtUserPrmData = 5 x",
             "ExtUserPrmData = 4 x\nUnsigned8",
             "SlotDefinition\nSlotDefinition",
             "SlotDefinition\nSlot(1) = \"Left 1 1-4",
             "SlotDefinition\nSlot() = \"Left\" 1 1-4",
             "SlotDefinition\nSlot(1) = \"Left\" 1",
             "SlotDefinition\nSlot(1) = \"Left\" 1 1-2000000000",
         }) {
        EXPECT_FALSE(Read("Fail_Safe = 1\nModule = \"A\" 0x13\nEndModule\n" + line + "\nFail_Safe = 2"))
            << line;
        EXPECT_EQ(extractor.GetIntValue(L"Fail_Safe"), 1) << line;
        EXPECT_EQ(modules.size(), 1u) << line;
        EXPECT_TRUE(slots.empty()) << line;
        const std::wstring record = log.GetRecords().back();
        const auto number = 4 + std::ranges::count(line, '\n');
        EXPECT_NE(record.find(L".gsd(" + std::to_wstring(number) + L"): "), std::wstring::npos) << line;
    }
}

TEST_F(GsdExtractorTest, ForgetsTheFileBefore) {
    // Nothing is there before the first read, and targets stay as they are.
    modules.try_emplace(3, L"A", 3, L"");
    extractor.CopyModules(modules);
    EXPECT_EQ(modules.size(), 1u);
    EXPECT_FALSE(extractor.HasIntKey(L"DPV1_Slave"));

    ASSERT_TRUE(extractor.ReadGsdFile(actuatorFile));
    LogCapture log;
    EXPECT_FALSE(extractor.ReadGsdFile(L"C:\\no\\such.gsd"));
    EXPECT_NE(log.GetRecords().at(0).find(L"such.gsd"), std::wstring::npos);
    EXPECT_FALSE(extractor.HasKey(L"Vendor_Name"));
    EXPECT_EQ(extractor.GetIntValue(L"Max_Module"), 1);
    extractor.CopyModules(modules);
    EXPECT_TRUE(modules.empty());
}

TEST_F(GsdExtractorTest, SurvivesDamagedFiles) {
    std::string file;
    ASSERT_EQ(ReadWholeFile(actuatorFile, file), 0u);
    file +=
        "PrmText = 1\nText(0) = \"Off\"\nEndPrmText\nExtUserPrmData = 1 \"A\"\nUnsigned8 0 0-3\n"
        "Prm_Text_Ref = 1\nEndExtUserPrmData\n";
    std::mt19937 random(1);
    const std::string characters = "=\"(),-; \\\n\r\t09xX\xFF";
    int accepted = 0;
    for (int round = 0; round < 400; ++round) {
        std::string damaged = file;
        for (int i = random() % 8; i >= 0; --i) {
            const std::size_t position = random() % damaged.size();
            switch (random() % 3) {
                case 0: damaged[position] = characters[random() % characters.size()]; break;
                case 1: damaged.erase(position, random() % 40); break;
                case 2: damaged.insert(position, damaged.substr(random() % damaged.size(), random() % 90));
            }
        }
        accepted += Read(damaged);
        // What was read can be used, whatever it is.
        for (const auto& [number, module] : modules) EXPECT_EQ(module.GetNumber(), number);
    }
    EXPECT_GT(accepted, 0);
    EXPECT_LT(accepted, 400);
}
