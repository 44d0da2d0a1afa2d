#include "DeviceModel/Profibus/ProfibusModuleManager.h"

#include <gtest/gtest.h>
#include <random>

#include "DeviceModel/Profibus/IChannelProtection.h"
#include "dtm/runtime/ComApartment.h"

namespace {

struct Protection : IChannelProtection {
    bool IsAnyChannelProtected() override { return isProtected; }

    bool isProtected = false;
};

class ProfibusModuleManagerTest : public testing::Test {
protected:
    ProfibusModuleManagerTest() {
        manager.SetChannelManager(&protection);
        manager.AddSlot(1, {1, 2}, L"Left", 2);
        manager.AddSlot(2, {3}, L"Right", NO_MODULE);
        manager.AddModule(L"A & B", 1, L" 0x13");
        manager.AddModule(L"Other", 1, L"");
    }

    bool Set(const std::wstring& slots) {
        return manager.SetDPV0Configuration(L"<DPV0Configuration><SlotList>" + slots +
                                            L"</SlotList></DPV0Configuration>");
    }
    std::wstring Selection() {
        return std::to_wstring(manager.GetSelectedModule(1)) + L" " +
               std::to_wstring(manager.GetSelectedModule(2));
    }

    ComApartment apartment;
    Protection protection;
    CProfibusModuleManager manager;
};

}  // namespace

TEST_F(ProfibusModuleManagerTest, WritesItsConfiguration) {
    const std::wstring document = manager.GetDPV0Configuration();
    for (const wchar_t* part : {
             LR"(<SlotList listCount="2"><Slot slotID="1" slotName="Left" selModuleID="2" isProtected="0">)"
             LR"(<PossibleModule moduleID="1"/><PossibleModule moduleID="2"/></Slot>)",
             LR"(<Slot slotID="2" slotName="Right" selModuleID="1" isProtected="0">)",
             LR"(<ModuleList listCount="1">)"
             LR"(<Module moduleID="1" moduleName="A &amp; B" moduleConfig=" 0x13"/></ModuleList>)",
         }) {
        EXPECT_NE(document.find(part), std::wstring::npos) << document;
    }
    EXPECT_TRUE(manager.SetDPV0Configuration(document));
    EXPECT_EQ(Selection(), L"2 1");
}

TEST_F(ProfibusModuleManagerTest, TakesAWholeSelectionOrNone) {
    EXPECT_TRUE(Set(L""));
    EXPECT_TRUE(Set(L"<Slot slotID='7' selModuleID='1'/>"));
    EXPECT_FALSE(Set(L"<Slot slotID='1' selModuleID='1'/><Slot slotID='2' selModuleID=''/>"));
    EXPECT_FALSE(Set(L"<Slot slotID='1' selModuleID='1'/><Slot selModuleID='1'/>"));
    EXPECT_FALSE(Set(L"<Slot slotID='1' selModuleID='1x'/>"));
    EXPECT_FALSE(Set(L"<Slot slotID='1' selModuleID='1'>"));
    EXPECT_EQ(Selection(), L"2 -1");
    EXPECT_TRUE(Set(L"<Slot slotID='1' selModuleID='9'/><Slot slotID='2' selModuleID='3'/>"));
    EXPECT_EQ(Selection(), L"9 3");
}

TEST_F(ProfibusModuleManagerTest, KeepsTheConfigurationOfProtectedChannels) {
    protection.isProtected = true;
    EXPECT_FALSE(Set(L"<Slot slotID='1' selModuleID='1'/>"));
    EXPECT_EQ(Selection(), L"2 -1");
    EXPECT_EQ(manager.GetDPV0Configuration().find(L"isProtected=\"0\""), std::wstring::npos);
}

TEST_F(ProfibusModuleManagerTest, SurvivesDamagedConfigurations) {
    const std::wstring document = manager.GetDPV0Configuration();
    std::mt19937 random(1);
    for (int round = 0; round < 2000; ++round) {
        const std::wstring before = Selection();
        std::wstring damaged = document;
        for (int i = random() % 3; i >= 0; --i) {
            damaged[random() % damaged.size()] = L"<>\"'&9- xS"[random() % 10];
        }
        if (!manager.SetDPV0Configuration(damaged)) {
            EXPECT_EQ(Selection(), before) << damaged;
        }
    }
}
