#include "dtm/DtmSpecific/Updaters.h"

#include <thread>

#include "DeviceModel/EnumParameter.h"
#include "DeviceModel/MenuBuilder.h"
#include "DeviceModel/ModelTest.h"
#include "dtm/DtmSpecific/DescriptionTest.h"
#include "dtm/DtmSpecific/MenuInitializer.h"
#include "dtm/DtmSpecific/ParameterInitializerCustom.h"
#include "dtm/documents/UserInfo.h"
#include "interfaces/ActuatorParameters.h"

namespace {

using namespace ActuatorParameter;

constexpr LONG administrator = 32;

constexpr wchar_t oldCard[] = L"VORT 1.22";
constexpr wchar_t newerCard[] = L"VORT 1.23";
constexpr wchar_t newestCard[] = L"v2.00";

class Updaters : public DescriptionTest {
protected:
    Updaters() {
        parameters.AddVirtualMemory(&memory_, DATASET_OFFLINE);
        CParameterInitializerCustom(&memory_, &services_, nullptr).Initialize();
        CMenuInitializer(&menus).Initialize();
        memory_.RunUpdaters(&menus);
    }

    CEnumParameter& Get(LONG id) { return dynamic_cast<CEnumParameter&>(*memory_.GetPrimitiveParameter(id)); }
    bool IsVisible(LONG id) { return memory_.GetPrimitiveParameter(id)->IsVisible(); }
    const CMenuItemBase& GetPage(const wchar_t* tree, const std::wstring& name) {
        return *menus.FindMenuItemByName(administrator, tree, name);
    }
    void Configure(ULONG type, const wchar_t* card) {
        std::wstring error;
        EXPECT_TRUE(memory_.GetPrimitiveParameter(cardVersion)->SetFromEngineeringValue(card, error));
        Get(actuatorType).SetValue(type);
        Get(actuatorType).RunUpdaters();
    }

    CParameters parameters;
    NotedAudit audit;
    CMenuBuilder menus{parameters, services_, audit, nullptr};
};

// What an actuator has depends on its type: always (+), with a newer card (n) or never (-).
struct Feature {
    const char* name;
    std::vector<std::pair<LONG, LONG>> parameters;  // from, to
    const wchar_t* page = nullptr;
    bool isOption = false;
};
const Feature features[] = {
    {"slow mode", {{9, 9}, {55, 55}}},
    {"positioning", {{8, 8}, {10, 12}, {17, 17}, {19, 19}, {21, 23}}},
    {"digital inputs and outputs", {{35, 38}, {56, 59}}},
    {"battery", {{62, 62}}},
    {"interlock, torque and temperature", {{60, 61}, {71, 71}, {73, 73}}},
    {"contactor counts", {{107, 108}}},
    {"torque limits", {{77, 80}}, L"Torque"},
    {"option cards", {{144, 144}, {146, 148}}},
    {"relays and protection",
     {{118, 129}, {142, 143}, {145, 145}, {149, 151}, {153, 157}, {165, 173}},
     L"Protection"},
    {"direction of the emergency shutdown", {{152, 152}}},
    {"torque profile", {{110, 117}}},
    {"notes", {{174, 175}}},
    {"turns", {{158, 159}}},
    {"relays 5 to 8, interrupter timer", {{130, 141}, {160, 164}}, nullptr, true},
};

constexpr struct {
    ULONG type;
    const char* features;
} actuators[] = {
    {0, "-++-++- ------ -"},  {2, "-+---+- ------ -"},  {5, "-+---+- ------ -"},  {6, "-++++++ nnn-nn n"},
    {8, "+++++++ nnnnn- n"},  {9, "-++--+- ------ -"},  {10, "-++--+- ------ -"}, {11, "-+++++- ------ -"},
    {12, "-++-++- ------ -"}, {13, "-++-++- ------ -"}, {14, "-+--++- ------ -"}, {17, "-++++++ -nn--- -"},
    {18, "+++++++ -nnn-- -"}, {20, "----+-- --n--- -"}, {21, "-+++++- -nn--- -"}, {22, "-++-++- ------ -"},
    {23, "-++-+-- -nn--- -"}, {99, "-++-++- ------ -"},
};

}  // namespace

TEST_F(Updaters, ShowWhatAnActuatorHas) {
    const std::pair<const wchar_t*, bool> cards[] = {
        {oldCard, true}, {newerCard, true}, {newestCard, true}, {newerCard, false}};
    for (const auto& [card, hasOptions] : cards) {
        for (const LONG option : {interruptOption, relayOption}) Get(option).SetValue(hasOptions);
        for (const auto& [type, present] : actuators) {
            Configure(type, card);
            std::string marks = present;
            std::erase(marks, ' ');
            ASSERT_EQ(marks.size(), std::size(features));
            for (std::size_t i = 0; i < marks.size(); ++i) {
                const Feature& feature = features[i];
                SCOPED_TRACE(ToUtf8(card) + ", type " + std::to_string(type) + ": " + feature.name);
                const bool isThere = (marks[i] == '+' || (marks[i] == 'n' && card != oldCard)) &&
                                     (hasOptions || !feature.isOption);
                for (const auto& [first, last] : feature.parameters) {
                    for (LONG id = first; id <= last; ++id) EXPECT_EQ(IsVisible(id), isThere) << id;
                }
                if (!feature.page) continue;
                const std::wstring page = feature.page;
                EXPECT_EQ(GetPage(L"Dravik.UICtrl", page + L"Offline").IsVisible(), isThere);
                EXPECT_TRUE(GetPage(L"TalvexOnline.UICtrl", page + L"Online").IsVisible())
                    << "which shows the other data set";
            }
        }
    }
}

TEST_F(Updaters, OfferTheEntriesThatAnActuatorKnows) {
    constexpr LONG interlock = 60;
    constexpr LONG firstRelay = 118;
    constexpr LONG lastRelay = 136;
    Get(interlock).SetValue(2);
    Get(firstRelay).SetValue(30);
    Configure(10, newestCard);
    EXPECT_EQ(Get(interlock).GetValue(), 1u);
    EXPECT_EQ(Get(interlock).GetValueDescription(0), L"var_IDATA3_Close_Interlock_input_enum_0_jd");
    EXPECT_EQ(Get(lastRelay).GetPossibleValueCount(), 29u);
    EXPECT_EQ(Get(lastRelay).GetValueDescription(27), L"var_Afun_relay_enum_1B");
    EXPECT_EQ(Get(lastRelay).GetValueDescription(28), L"var_Afun_relay_enum_Not_Supported");
    EXPECT_EQ(Get(firstRelay).GetValue(), 30u) << "no entry any more, but what the actuator has";

    Get(interlock).SetValue(0);
    Configure(8, newerCard);
    EXPECT_EQ(Get(interlock).GetValue(), 0u);
    EXPECT_EQ(Get(interlock).GetValueDescription(0), L"var_IDATA3_Close_Interlock_input_enum_0");
    EXPECT_EQ(Get(lastRelay).GetPossibleValueCount(), 31u);
    EXPECT_EQ(Get(lastRelay).GetValueDescription(28), L"var_Afun_relay_enum_1C");
    ExpectTextsOfEveryParameter(memory_);
}

// A hidden 76 stays so.
TEST_F(Updaters, FollowSingleParameters) {
    Configure(8, newerCard);
    const struct {
        LONG id;
        ULONG value;
        std::vector<LONG> visible;
        std::vector<LONG> hidden;
    } cases[] = {
        {4, 0, {74, 75}, {20, 76}},  {4, 1, {20}, {74, 75, 76}},    {144, 1, {160, 164}, {}},
        {144, 2, {157}, {160, 164}}, {146, 1, {130, 138, 141}, {}}, {146, 0, {129, 142}, {130, 138, 141}},
    };
    for (const auto& [id, value, visible, hidden] : cases) {
        SCOPED_TRACE(std::to_string(id) + " = " + std::to_string(value));
        Get(id).SetValue(value);
        for (const LONG other : visible) EXPECT_TRUE(IsVisible(other)) << other;
        for (const LONG other : hidden) EXPECT_FALSE(IsVisible(other)) << other;
    }
}

// The command worker changes the actuator's type while the frame's thread builds the pages.
TEST_F(Updaters, RunWhileAPageIsBuilt) {
    std::atomic<bool> done = false;
    std::thread worker([&] {
        const ComApartment apartment;
        for (int i = 0; i < 30; ++i) {
            Configure(8, newestCard);
            Configure(9, oldCard);
        }
        done = true;
    });
    const CUserInfo user;
    const auto& pages = GetPage(L"Dravik.UICtrl", L"TorqueOffline").GetParent()->GetChildren();
    do {
        menus.GetLayoutDescription(user, L"Dravik.UICtrl", DATASET_OFFLINE);
        for (const auto& page : pages) {
            const LONG id = page->GetId();
            EXPECT_THAT(menus.GetViewLayoutDescription(user, L"Dravik.UICtrl", DATASET_OFFLINE, id),
                        testing::HasSubstr(std::to_wstring(id)));
            EXPECT_NE(menus.GetViewData(user, L"Dravik.UICtrl", DATASET_OFFLINE, id), L"");
        }
    } while (!done);
    worker.join();
}
