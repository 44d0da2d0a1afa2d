#include "DeviceModel/Profibus/ProfibusBMCPManager.h"

#include <fstream>
#include <gtest/gtest.h>
#include <random>
#include <thread>

#include "DeviceModel/ModelTest.h"
#include "DeviceModel/Profibus/GsdExtractor.h"
#include "DeviceModel/Profibus/GsdNumber.h"
#include "DeviceModel/Profibus/ProfibusModuleManager.h"
#include "dtm/object/DTMBaseImpl.h"
#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/Conversions.h"
#include "interfaces/ActuatorParameters.h"
#include "platform/system/Text.h"

namespace {

using namespace ActuatorParameter;

// Shows the parameters from `first` to `last` while the flag is set.
class ShowWithFlag : public CUpdaterBase {
public:
    ShowWithFlag(IVirtualMemory* memory, LONG flag, LONG first, LONG last)
        : CUpdaterBase(memory, nullptr, nullptr), flag_(flag), first_(first), last_(last) {}

    void UpdateOnChange() override {
        const bool isSet = memory_->GetPrimitiveParameter(flag_)->GetValueWrapper()->GetUInt8() == 1;
        for (LONG id = first_; id <= last_; ++id) memory_->GetPrimitiveParameter(id)->SetVisible(isSet);
    }
    void UpdateOnRefresh() override { UpdateOnChange(); }

private:
    LONG flag_;
    LONG first_;
    LONG last_;
};

class HeardErrors : public CDTMBaseImpl {
public:
    IUnknownPtr GetOwner() const override { return nullptr; }
    std::wstring GetTag() override { return {}; }
    std::wstring GetVersionInfo() override { return {}; }
    void SignalError(const std::wstring& message) override { errors.push_back(message); }

    std::vector<std::wstring> errors;
};

// The user parameters of the actuator: each holds the last digits of its id.
class ProfibusBMCPManagerTest : public ModelTest {
protected:
    ProfibusBMCPManagerTest() {
        parameters.AddVirtualMemory(&user, 10);
        AddParameters(lumcorFlag, lumcorFlag);
        AddParameters(1120, 1123);
        AddParameters(1001, 1019);
        AddParameters(prmcmdFlag, prmcmdFlag);
        AddParameters(1033, 1039);
        for (const LONG flag : {lumcorFlag, prmcmdFlag}) {
            user.GetPrimitiveParameter(flag)->SetTransmittable(false);
        }
        user.GetPrimitiveParameter(lumcorFlag)
            ->AddUpdater(std::make_unique<ShowWithFlag>(&user, lumcorFlag, 1120, 1123));
        user.GetPrimitiveParameter(prmcmdFlag)
            ->AddUpdater(std::make_unique<ShowWithFlag>(&user, prmcmdFlag, 1033, 1039));
        user.CreateWorkingCopy();
        user.RunAllUpdaters();

        gsd.ReadGsdFile(FromUtf8("C:" SOURCE_FOLDER "/data/Talvex.gsd"));
        gsd.CopyModules(modules.GetModules());
        gsd.CopySlots(modules.GetSlots());
        manager = std::make_unique<CProfibusBMCPManager>(gsd, user, modules, frame);
    }

    void AddParameters(LONG first, LONG last) {
        for (LONG id = first; id <= last; ++id) {
            const bool isWord = id == 1017 || id == 1039;
            userFactory.CreateNumericParameter(id, L"P" + std::to_wstring(id),
                                               isWord ? ValueType::UInt16 : ValueType::UInt8);
            if (id != lumcorFlag && id != prmcmdFlag) Edit(id, id % 100);
            modules.AddUserParameter(id);
        }
    }
    void Edit(LONG id, LONG value) {
        ASSERT_TRUE(user.GetPrimitiveParameter(id)->SetFromEngineeringValue(std::to_wstring(value), error));
    }

    ComApartment apartment;
    CVirtualMemory user{nullptr, &services, L"ProfibusUserParameters", false};
    CParameterFactory userFactory{&user, &services};
    CGsdExtractor gsd;
    CProfibusModuleManager modules;
    HeardErrors frame;
    std::unique_ptr<CProfibusBMCPManager> manager;
};

// The sections of the actuator's part with its usual user parameters, worked out by hand.
const std::wstring part1 = L"003AA800201AF4000000640000000000";
const std::wstring header =
    L"0020"
    L"3001010B0AB300C40000";
const std::wstring userBytes =
    L"0102030405060708090A0B0C0D0E0F10"
    L"0011"
    L"1213";
const std::wstring part3 = L"00046255";
const std::wstring part4 = L"000200020002";

std::wstring Length(std::size_t length) {
    return CConversions::to_hex_string(
        std::array{static_cast<BYTE>(length >> 8), static_cast<BYTE>(length)}.data(), 2);
}

// A whole part with these user parameters and this end.
std::wstring MakePart(const std::wstring& userParameters, const std::wstring& end = part4) {
    const std::wstring text = part1.substr(4) + Length(12 + userParameters.size() / 2) + header.substr(4) +
                              userParameters + part3 + end;
    return Length(text.size() / 2 + 2) + text;
}

}  // namespace

TEST_F(ProfibusBMCPManagerTest, IsMadeOfFileParametersAndModules) {
    const std::wstring usual = part1 + header + userBytes + part3 + part4;
    EXPECT_EQ(manager->CreateBMCPBinHex(), usual);
    EXPECT_EQ(MakePart(userBytes), usual);

    // An edit counts when it has been applied.
    Edit(1017, 0x1234);
    EXPECT_EQ(manager->CreateBMCPBinHex(), usual);
    user.CommitWorkingCopy();
    EXPECT_EQ(manager->CreateBMCPBinHex().substr(88, 4), L"1234");

    user.GetPrimitiveParameter(1001)->SetReadOnly(true);
    modules.SetSelectedModule(1, NO_MODULE);
    const std::wstring shorter = manager->CreateBMCPBinHex();
    EXPECT_EQ(shorter.substr(0, 4) + shorter.substr(32, 4), L"0037001F");
    EXPECT_TRUE(
        shorter.ends_with(L"121300020002"
                          L"00020002"));
}

TEST_F(ProfibusBMCPManagerTest, TakesTheLowestBitsOfKeywords) {
    const std::string path = testing::TempDir() + "ProfibusBMCPManagerTest.gsd";
    const auto create = [&](const char* text) {
        std::ofstream(path) << text;
        EXPECT_TRUE(gsd.ReadGsdFile(FromUtf8("C:" + path)));
        return CProfibusBMCPManager(gsd, user, modules, frame).CreateBMCPBinHex().substr(4, 52);
    };
    EXPECT_EQ(create(""),
              L"80000004F4000000000000000000"
              L"00200001010B000000000000");
    EXPECT_EQ(create("Max_Diag_Data_Len = 100\nC1_Response_Timeout = 0x0102\nPublisher_supp = 3\n"
                     "Update_Alarm_supp = 1\nCheck_Cfg_Mode = 1\nAlarm_Sequence_Mode_Count = 9\n"
                     "PrmCmd_supp = 1"),
              L"90006440F40009000201"
              L"00000000"
              L"00200001010B000000800581");
    std::remove(path.c_str());
}

TEST_F(ProfibusBMCPManagerTest, SendsConstantsInTheOrderOfTheirOffsets) {
    CProfibusModule& module = *modules.GetModule(1);
    module.SetConstantData({{L"Ext_User_Prm_Data_Const(10)", L"0x0A,0x0B"},
                            {L"Ext_User_Prm_Data_Const(2)", L"2"},
                            {L"Ext_User_Prm_Data_Const(0)", L"0x00"}});
    EXPECT_EQ(manager->CreateBMCPBinHex(), MakePart(userBytes));
    module.SetParameterDataLength(4);
    EXPECT_EQ(manager->CreateBMCPBinHex(), MakePart(userBytes + L"00020A0B"));
}

TEST_F(ProfibusBMCPManagerTest, ComesBackInEachVariant) {
    std::wstring bytes;
    for (BYTE i = 0; i < 32; ++i) bytes += Length(0xC0 + i).substr(2);
    for (const auto& [size, flags] :
         {std::pair(20, L"00"), std::pair(24, L"10"), std::pair(28, L"01"), std::pair(32, L"11")}) {
        user.ClearModified();
        const std::wstring text = MakePart(bytes.substr(0, size * 2),
                                           L"0002"
                                           L"0003AB"
                                           L"0002");
        ASSERT_TRUE(manager->UpdateBMCP(ToLower(text)));
        EXPECT_EQ(manager->CreateBMCPBinHex(), text);
        EXPECT_EQ(user.GetPrimitiveParameter(lumcorFlag)->GetEngineeringValue() +
                      user.GetPrimitiveParameter(prmcmdFlag)->GetEngineeringValue(),
                  flags);
        EXPECT_TRUE(user.IsModified());
        EXPECT_FALSE(user.IsWorkingCopyChanged());
    }
    EXPECT_EQ(user.GetPrimitiveParameter(1017)->GetEngineeringValue(), std::to_wstring(0xD4D5));
    EXPECT_TRUE(frame.errors.empty());
}

TEST_F(ProfibusBMCPManagerTest, RefusesWhatIsMalformed) {
    const std::wstring before = manager->CreateBMCPBinHex();
    user.CommitWorkingCopy();
    user.ClearModified();
    const auto replace = [&](std::size_t position, const std::wstring& digits) {
        return MakePart(userBytes).replace(position, digits.size(), digits);
    };
    for (const std::wstring& text : {
             std::wstring(),
             before + L"0",
             MakePart(userBytes + L"0001"),             // 22 bytes
             MakePart(userBytes, L"0002000200021234"),  // bytes behind the three blocks
             MakePart(userBytes, L""),
             replace(32, L"000B"),  // shorter than its header
             replace(32, L"  20"),
             replace(32, L"+020"),
             replace(32, L"0x20"),
             replace(32, L"FFFF"),
             replace(96, L"0000"),
             replace(56, L"0G"),
             replace(20, L"-1"),
         }) {
        EXPECT_FALSE(manager->UpdateBMCP(text)) << text;
    }
    EXPECT_TRUE(frame.errors.empty());
    for (const std::wstring& text : {replace(0, L"003B"), replace(0, L"0x3A"), std::wstring(L"00")}) {
        EXPECT_FALSE(manager->UpdateBMCP(text)) << text;
        EXPECT_EQ(frame.errors, std::vector<std::wstring>{L"The length of the busmaster configuration part "
                                                          L"provided is inconsistent."});
        frame.errors.clear();
    }
    // A device description that lacks most of the parameters.
    CProfibusModuleManager fewer;
    for (const LONG id : {1001, 1019}) fewer.AddUserParameter(id);
    EXPECT_THROW(CProfibusBMCPManager(gsd, user, fewer, frame).UpdateBMCP(before), CBaseException);
    EXPECT_FALSE(user.IsModified());
}

TEST_F(ProfibusBMCPManagerTest, WorksOnSeveralThreadsWithDamagedTexts) {
    const std::wstring good = manager->CreateBMCPBinHex();
    std::thread worker([&] {
        for (int i = 0; i < 300; ++i) EXPECT_EQ(manager->CreateBMCPBinHex().size() % 2, 0u);
    });
    std::mt19937 random(1);
    int accepted = 0;
    for (int round = 0; round < 1000; ++round) {
        std::wstring damaged = good;
        for (int i = random() % 3; i >= 0; --i) {
            damaged[random() % damaged.size()] = L"0123456789ABCDEF -+x"[random() % 20];
        }
        if (random() % 4 == 0) damaged.resize(random() % damaged.size());
        accepted += manager->UpdateBMCP(damaged);
        modules.SetSelectedModule(1, random() % 12);
    }
    worker.join();
    EXPECT_GT(accepted, 0);
    EXPECT_TRUE(manager->UpdateBMCP(good));
    modules.SetSelectedModule(1, 1);
    EXPECT_EQ(manager->CreateBMCPBinHex(), good);
}
