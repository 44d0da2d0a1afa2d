// The device model of the actuator on the simulated one.

#include "DeviceModel/EnumeratedParameter.h"
#include "DeviceModel/ICommunication.h"
#include "DeviceModel/MenuBuilder.h"
#include "frame/testing/ActuatorModelTest.h"
#include "interfaces/ActuatorParameters.h"

using namespace ActuatorParameter;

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

// Whatever the actuator's type, card and options are, and although it refuses the records that it lacks.
TEST_F(ActuatorModelTest, ShowsWhatTheActuatorHasAndChangesNothingUnasked) {
    const struct {
        const char* name;
        bool isDual;
    } cards[] = {{"VORT 1.23", false}, {"VORT 1.22", false}, {"v2.0", false},
                 {"VORT 1.42", true},  {"VORT 1.41", true},  {"v2.0", true}};
    constexpr BYTE types[] = {2, 5, 6, 8, 9, 10, 11, 12, 13, 14, 17, 18, 20, 21, 22, 23};
    const auto& pages = dynamic_cast<CMenuBuilder&>(*model->GetUIService())
                            .FindMenuItemByName(32, L"Dravik.UICtrl", L"TorqueOffline")
                            ->GetParent()
                            ->GetChildren();
    const auto expectValuesOfTheActuator = [&] {
        ICommunication& device = *model->GetCommunicationService();
        for (const LONG rule : {actuatorType, cardVersion, interruptOption, relayOption})
            device.ReadParameter(rule);
        model->GetParameters()->GetVirtualMemory(DATASET_ONLINE)->RunAllUpdaters();
        for (const auto& page : pages) {
            for (const MenuEntry& entry : page->GetEntries()) {
                if (!Get(entry.id).IsVisible()) continue;
                device.ReadParameter(entry.id);
                EXPECT_EQ(Get(entry.id).GetEngineeringValue(),
                          Get(entry.id, DATASET_ONLINE).GetEngineeringValue())
                    << entry.id;
            }
        }
    };
    for (const auto& card : cards) {
        for (const LONG dataSet : {DATASET_OFFLINE, DATASET_ONLINE}) {
            Get(deviceType, dataSet).GetValueWrapper()->SetUInt32(card.isDual);
        }
        Apply();
        actuator.SetCard(card.name);
        for (const BYTE type : types) {
            for (const bool hasOptions : {true, false}) {
                SCOPED_TRACE(testing::Message() << card.name << ", type " << int{type} << hasOptions);
                actuator.SetType(type);
                actuator.SetOptions(hasOptions, hasOptions);
                ASSERT_TRUE(Upload());
                OnWorker(expectValuesOfTheActuator);
                const auto before = actuator.GetSettings();
                ASSERT_TRUE(Download());
                EXPECT_EQ(actuator.GetSettings(), before);
            }
        }
    }
}

TEST_F(ActuatorModelTest, ReadsWhatANewerCardBringsBeforeItWritesIt) {
    actuator.SetCard("VORT 1.22");
    ASSERT_TRUE(Upload());
    EXPECT_FALSE(Get(118).IsVisible());
    actuator.SetCard("VORT 1.23");
    actuator.SetRecord(0, 78, Bytes{0, 0x2B});
    ASSERT_TRUE(Download());
    EXPECT_FALSE(writes.contains(78));
    // Nor when an edit is dropped, or the project opened anew, which runs all rules.
    model->GetParameters()->GetVirtualMemory(DATASET_OFFLINE)->GetBufferAdministration()->ResetWorkingCopy();
    ASSERT_TRUE(Download());
    EXPECT_FALSE(writes.contains(78));
    ASSERT_TRUE(Upload());
    EXPECT_TRUE(Get(118).IsVisible());
    EXPECT_EQ(Get(118).GetEngineeringValue(), L"21");
    ASSERT_TRUE(Download());
    EXPECT_EQ(writes.at(78), (Bytes{0, 0x2B}));
}

TEST_F(ActuatorModelTest, SetsUpAReplacementWithAnOlderCard) {
    ASSERT_TRUE(Upload());
    EXPECT_TRUE(Get(131).IsVisible());
    actuator.SetCard("VORT 1.22");
    Edit(7, L"9.9");
    Apply();
    ASSERT_TRUE(Download());
    EXPECT_EQ(actuator.Read(0, 3), Bytes{99});
}

// Type 17 has relays 5 to 8, too, but does not tell.
TEST_F(ActuatorModelTest, WritesNoOptionsThatNobodyHasRead) {
    for (const BYTE type : {8, 17}) {
        SCOPED_TRACE(int{type});
        actuator.SetType(type);
        actuator.SetOptions(type == 17, type == 17);
        ASSERT_TRUE(Upload());
        for (const int chosen : {6, int{type}}) Edit(actuatorType, std::to_wstring(chosen).c_str());
        Apply();
        EXPECT_TRUE(Download());
        EXPECT_FALSE(writes.contains(86) || writes.contains(105));
    }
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
    // One that tells no version is not the actuator that was there before.
    actuator.SetCard("VORT 1.23");
    OnWorker([&] {
        EXPECT_TRUE(model->GetIdentificationService()->IdentifyDevice());
        actuator.SetRecord(0, 22, Bytes());
        EXPECT_FALSE(model->GetIdentificationService()->IdentifyDevice());
    });
}

TEST_F(ActuatorModelTest, ClearsTheLogAndNothingElse) {
    actuator.SetRelay(2, true);
    OnWorker([&] { EXPECT_TRUE(model->GetDataloggerService()->ResetDatalogger()); });
    EXPECT_EQ(writes.at(29)[0] & 0x1C, 0x10);         // the one flag
    EXPECT_EQ(actuator.Read(0, 29)[1] & 0x0F, 0x02);  // and the relays as they were
    EXPECT_EQ(Get(32, DATASET_ONLINE).GetEngineeringValue(), L"0");

    // What a lost click has left behind is not carried out.
    Edit(37, L"0", DATASET_ONLINE);
    Edit(33, L"1", DATASET_ONLINE);
    OnWorker([&] {
        EXPECT_TRUE(model->GetDataloggerService()->ResetDatalogger());
        EXPECT_EQ(writes.at(29)[0] & 0x1C, 0x10);
        Edit(38, L"1", DATASET_ONLINE);
        model->GetCommunicationService()->WriteParameter(38, true);
        EXPECT_EQ(writes.at(29)[0] & 0x1C, 0);
        Edit(33, L"1", DATASET_ONLINE);
        model->GetCommunicationService()->WriteParameter(33, true);
        EXPECT_EQ(writes.at(29)[0] & 0x1C, 0x08);
    });
    EXPECT_EQ(actuator.Read(0, 29)[1] & 0x0F, 0x03);

    // Whatever the control system has switched meanwhile stays, too, when a relay is clicked.
    actuator.SetRelay(3, true);
    Edit(38, L"0", DATASET_ONLINE);
    OnWorker([&] { model->GetCommunicationService()->WriteParameter(38, true); });
    EXPECT_EQ(actuator.Read(0, 29)[1] & 0x0F, 0x06);
}
