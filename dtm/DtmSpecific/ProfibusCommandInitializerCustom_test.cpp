#include "dtm/DtmSpecific/ProfibusCommandInitializerCustom.h"

#include "DeviceModel/CommandAssembler.h"
#include "dtm/DtmSpecific/DescriptionTest.h"
#include "dtm/DtmSpecific/ParameterInitializerCustom.h"

namespace {

class ProfibusCommands : public DescriptionTest {
protected:
    ProfibusCommands() {
        CParameterInitializerCustom(&memory_, &services_, nullptr).Initialize();
        CProfibusCommandInitializerCustom(&assembler_, &selector_).Initialize();
    }

    void Read(LONG parameter, const std::wstring& bytes) {
        assembler_.AnalyseHexStringByteArray(
            bytes, selector_.GetCommandIdentifierForParameter(parameter, false), memory_);
    }
    std::wstring Write(LONG parameter) {
        const CCommandIdentifier command = selector_.GetCommandIdentifierForParameter(parameter, true);
        return assembler_.AssembleRequest(command.command, command.transaction, memory_);
    }
    ULONG ValueOf(LONG id) { return memory_.GetPrimitiveParameter(id)->GetValueWrapper()->GetUInt32(); }

    CCommandAssembler assembler_{&services_, nullptr};
    CCommandSelector selector_{&services_};
};

TEST_F(ProfibusCommands, AreThereForEveryRecord) {
    int reads = 0;
    int writes = 0;
    for (LONG id = 30000; id < 36000; ++id) {
        const auto* command = dynamic_cast<CProfibusCommandSlot*>(assembler_.FindCommand(id));
        if (!command) continue;
        EXPECT_EQ(command->GetId(), id);
        EXPECT_EQ(command->GetSlot(), 0);
        const bool isRead = command->GetDirection() == CProfibusCommand::Read;
        EXPECT_EQ(command->HasResponseItems(0), isRead) << id;
        EXPECT_EQ(command->HasRequestItems(0), !isRead) << id;
        ++(isRead ? reads : writes);
    }
    EXPECT_EQ(reads, 110 + 9);
    EXPECT_EQ(writes, 53 + 3);
}

TEST_F(ProfibusCommands, AreMissingWhereTheActuatorHasNone) {
    std::vector<LONG> notReadable;
    std::vector<LONG> notWritable;
    for (LONG id = 4; id <= 175; ++id) {
        if (!selector_.HasReadCommand(id)) notReadable.push_back(id);
        if (!selector_.HasWriteCommand(id)) notWritable.push_back(id);
    }
    EXPECT_EQ(notReadable, (std::vector<LONG>{4, 30, 81, 82, 83, 84, 159}));
    std::vector<LONG> expected{4, 26, 27, 28};
    const auto add = [&](LONG first, LONG last) {
        for (LONG id = first; id <= last; ++id) expected.push_back(id);
    };
    add(39, 73);
    add(75, 75);
    add(77, 108);
    add(110, 117);
    add(142, 151);
    add(157, 159);
    add(165, 174);
    EXPECT_EQ(notWritable, expected);
}

TEST_F(ProfibusCommands, AreNamedAfterTheirParameter) {
    const auto nameOf = [&](LONG id) { return assembler_.FindCommand(id)->GetName(); };
    EXPECT_EQ(nameOf(30004), L"read_var_Deadband");
    EXPECT_EQ(nameOf(30005), L"write_var_Deadband");
    EXPECT_EQ(nameOf(30126), L"read_var_KONFIG");
    EXPECT_EQ(nameOf(30134), L"read_var_Interlock_enable_disable");
    EXPECT_EQ(nameOf(35001), L"35001");
}

TEST_F(ProfibusCommands, PlaceEachParameterInItsRecord) {
    Read(22, L"8123");
    EXPECT_EQ(ValueOf(22), 1u);
    EXPECT_EQ(ValueOf(23), 0x123u);
    Read(77, L"8123");
    EXPECT_EQ(ValueOf(77), 0x102u);
    EXPECT_EQ(ValueOf(78), 0x23u);
    Read(150, L"0800");
    EXPECT_EQ(ValueOf(150), 1u);
    Read(19, L"02");
    EXPECT_EQ(ValueOf(18), 1u);
    EXPECT_EQ(Write(19), L"02");
    Read(118, L"FF2B");  // the high byte has no meaning
    EXPECT_EQ(ValueOf(118), 0x15u);
    EXPECT_EQ(Write(119), L"002B");
    Read(107, L"00010203");
    EXPECT_EQ(ValueOf(107), 0x10203u);
    Read(1025, L"0102");
    EXPECT_EQ(ValueOf(1025), 0x102u);
    EXPECT_EQ(ValueOf(72), 0u);
}

}  // namespace
