// The device description of the actuator beside the simulated actuator and the GSD file.

#include "DeviceModel/CommandAssembler.h"
#include "DeviceModel/ICommunication.h"
#include "DeviceModel/IDeviceDescription.h"
#include "DeviceModel/Parameters.h"
#include "DeviceModel/Profibus/GsdExtractor.h"
#include "DeviceModel/Profibus/ProfibusExportService.h"
#include "dtm/DtmSpecific/DescriptionTest.h"
#include "dtm/DtmSpecific/ParameterInitializerCustom.h"
#include "dtm/DtmSpecific/ProfibusChannelInitializer.h"
#include "dtm/DtmSpecific/ProfibusCommandInitializerCustom.h"
#include "dtm/DtmSpecific/ProfibusUserParameterInitializer.h"
#include "dtm/runtime/FailureOf.h"
#include "frame/Actuator.h"
#include "frame/testing/GenericDtmHost.h"

namespace {

// The parameters and commands of the actuator, none of which is run.
class ActuatorDescription : public DescriptionTest,
                            protected ICommandBasedCommunication,
                            protected IDeviceDescription {
protected:
    ActuatorDescription() {
        parameters.AddVirtualMemory(&memory_, DATASET_ONLINE);
        CParameterInitializerCustom(&memory_, &services_, nullptr).Initialize();
        CProfibusCommandInitializerCustom(&assembler, &selector).Initialize();
    }

    CCommandAssembler* GetCommandAssembler() override { return &assembler; }
    CCommandSelector* GetCommandSelector() override { return &selector; }
    void ExecuteReadCommand(const CCommandIdentifier&) override { FAIL(); }
    void ExecuteWriteCommand(const CCommandIdentifier&) override { FAIL(); }
    CCommandIdentifier GetReadCommandIdentifier(LONG) override { return {}; }
    CCommandIdentifier GetWriteCommandIdentifier(LONG) override { return {}; }

    using Initializer = std::unique_ptr<IInitializer>;
    Initializer CreateChannelInitializer(CProfibusExportService* service, INameLookup*) override {
        return std::make_unique<CProfibusChannelInitializer>(service);
    }
    Initializer CreateUserParameterInitializer(CProfibusExportService* service, ICommonServices* common,
                                               IVirtualMemory* memory) override {
        return std::make_unique<CProfibusUserParameterInitializer>(service, common, memory);
    }
    Initializer CreateParameterInitializer(IVirtualMemory*, ICommonServices*, IOperations*) override {
        return nullptr;
    }
    Initializer CreateCommandInitializer(CCommandAssembler*, CCommandSelector*,
                                         CProfibusBlockStore*) override {
        return nullptr;
    }
    Initializer CreateCommunicationServiceInitializer(IUploadService*, IDownloadService*) override {
        return nullptr;
    }
    Initializer CreateMethodInitializer(CMethodEnvironment*) override { return nullptr; }
    Initializer CreateMenuInitializer(IMenuBuilder*) override { return nullptr; }

    CParameters parameters;
    CCommandAssembler assembler{&services_, nullptr};
    CCommandSelector selector{&services_};
};

TEST_F(ActuatorDescription, ExpectsTheRecordsThatActuatorsHave) {
    int commands = 0;
    for (LONG id = 30000; id < 36000; ++id) {
        const auto* command = dynamic_cast<CProfibusCommandSlot*>(assembler.FindCommand(id));
        if (!command) continue;
        ++commands;
        const ActuatorRecord* expected = FindActuatorRecord(command->GetIndex());
        ASSERT_TRUE(expected) << id;
        const std::size_t digits = std::size_t{2} * expected->length;
        if (command->GetDirection() == CProfibusCommand::Write) {
            EXPECT_EQ(assembler.AssembleRequest(id, 0, memory_).size(), digits) << id;
        } else {
            const std::wstring record(digits, L'0');
            EXPECT_NO_THROW(assembler.AnalyseHexStringByteArray(record, {id, 0}, memory_)) << id;
            EXPECT_THROW(assembler.AnalyseHexStringByteArray(record.substr(2), {id, 0}, memory_),
                         CBaseException)
                << id;
        }
    }
    EXPECT_EQ(commands, 175);
}

class ActuatorOnTheBus : public ActuatorDescription {
protected:
    ActuatorOnTheBus() {
        EXPECT_TRUE(gsd.ReadGsdFile(FromUtf8("C:" SOURCE_FOLDER "/data/Talvex.gsd")));
        service.InitializeChannelsAndUserParameters(gsd);
    }

    GenericDtmHost host;
    HostedDtm& hosted = host.AddRunningDtm();
    CGsdExtractor gsd;
    CProfibusExportService service{services_, parameters, nullptr, *host.dtm, *this, *this};
};

TEST_F(ActuatorOnTheBus, HasAValueForEveryWordOfAModule) {
    // The words that the master sends, and those that it gets, as the modules' names in the GSD file tell.
    constexpr LONG words[][2] = {{3, 6}, {1, 2}, {2, 4}, {3, 6}, {2, 6}, {2, 4}, {2, 4}, {3, 4}, {2, 2}};
    for (LONG module = 1; module <= 9; ++module) {
        ASSERT_TRUE(service.SetSelectedModule(1, module));
        ASSERT_TRUE(service.RefreshChannels(false));
        LONG found[2] = {};
        for (LONG id = 1020; id <= 1028; ++id) {
            CPrimitiveParameter& parameter = *memory_.GetPrimitiveParameter(id);
            if (!FailureOf([&] { host.dtm->FindChannelByName(parameter.GetName()); }).empty()) continue;
            EXPECT_EQ(parameter.GetSize(), 2u);
            ++found[parameter.GetProcessDataDirection() == 1];
        }
        EXPECT_THAT(found, testing::ElementsAreArray(words[module - 1])) << module;
    }
}

TEST_F(ActuatorOnTheBus, IsStartedWithItsUserParameters) {
    CVirtualMemory& user =
        dynamic_cast<CVirtualMemory&>(*parameters.GetVirtualMemory(DATASET_USER_PARAMETERS));
    EXPECT_EQ(user.GetParameterCount(), 32);
    EXPECT_EQ(user.GetBuffer(false)->ToHexString().size(), 2 * 34u);

    const std::wstring lumcorBlock = L"18810000";
    const std::wstring settings =
        L"00643214"
        L"05050A05"
        L"0A0000FF"
        L"0F00005A"
        L"812C0000";
    const std::wstring commandBlock = L"08020000100D0005";
    EXPECT_THAT(service.CreateBMCPBinHex(), testing::HasSubstr(lumcorBlock + settings + commandBlock));

    for (LONG id = 1120; id <= 1123; ++id) user.GetPrimitiveParameter(id)->SetVisible(false);
    for (LONG id = 1033; id <= 1039; ++id) user.GetPrimitiveParameter(id)->SetReadOnly(true);
    const std::wstring plain = service.CreateBMCPBinHex();
    EXPECT_THAT(plain, testing::HasSubstr(settings));
    EXPECT_THAT(plain, testing::Not(testing::HasSubstr(lumcorBlock + settings)));
    EXPECT_THAT(plain, testing::Not(testing::HasSubstr(settings + commandBlock)));

    ExpectTextsOfEveryParameter(user);
    EXPECT_EQ(user.GetPrimitiveParameter(1003)->GetEngineeringValue(), L"5.0");
    EXPECT_EQ(user.GetPrimitiveParameter(1017)->GetEngineeringValue(), L"812c");
}

}  // namespace
