#include "DeviceModel/CommandAssembler.h"

#include <chrono>
#include <random>
#include <thread>

#include "DeviceModel/CommandDataAssembler.h"
#include "DeviceModel/CommandDataDisassembler.h"
#include "DeviceModel/CommunicationOptimizer.h"
#include "DeviceModel/ModelTest.h"
#include "DeviceModel/NumericParameter.h"
#include "DeviceModel/StringParameter.h"
#include "dtm/runtime/BaseException.h"

namespace {

struct Field {
    LONG valueType;
    const wchar_t* value;
    ULONG mask = 0;
    LONG size = 0;
};

class CommandAssemblerTest : public ModelTest, protected IReadNotice {
protected:
    void ForgetInOptimizer(LONG parameterId) override { read.push_back(parameterId); }

    // A command that sends and receives these fields; the parameter ids count from 1.
    void Define(const std::vector<Field>& fields) {
        auto command = std::make_unique<CCommand>(L"command");
        command->AddTransaction(0);
        for (const Field& field : fields) {
            const LONG id = ++lastId_;
            for (CVirtualMemory* memory : {&offline, &online}) {
                CParameterFactory target(memory, nullptr);
                if (field.valueType == ValueType::Ascii) {
                    target.CreateStringParameter(id, L"", field.valueType, 4);
                } else if (!target.CreateNumericParameter(id, L"", field.valueType)) {
                    target.CreateBitEnumParameter(id, L"", field.valueType);
                }
                EXPECT_TRUE(memory->GetPrimitiveParameter(id)->SetFromEngineeringValue(field.value, error));
            }
            command->AddRequestParameter(id, 0, field.mask, -1, field.size);
            command->AddResponseParameter(id, 0, field.mask, -1, field.size);
            selector.AddCommandForParameter(id, 1, false);
        }
        assembler.AddCommand(std::move(command), 1);
    }

    std::wstring Request() { return assembler.AssembleRequest(1, 0, online); }
    void Answer(const std::wstring& response) {
        assembler.AnalyseHexStringByteArray(response, {1, 0}, online);
    }
    std::wstring Values() {
        std::wstring values;
        for (const LONG id : online.GetParameterIds()) {
            values += online.GetPrimitiveParameter(id)->GetEngineeringValue() + L" ";
        }
        return values;
    }

    CCommandSelector selector{&services};
    CCommandAssembler assembler{&services, this};
    std::vector<LONG> read;

private:
    LONG lastId_ = 0;
};

struct Layout {
    const char* name;
    std::vector<Field> fields;
    const wchar_t* bytes;
};
void PrintTo(const Layout& layout, std::ostream* out) {
    *out << layout.name;
}

class CommandLayout : public CommandAssemblerTest, public testing::WithParamInterface<Layout> {};
using CommandSelectorTest = CommandAssemblerTest;
using CommunicationOptimizerTest = CommandAssemblerTest;

constexpr LONG number8 = ValueType::UInt8;
constexpr LONG number16 = ValueType::UInt16;

}  // namespace

TEST_P(CommandLayout, IsTheSameInBothDirections) {
    const auto& [name, fields, bytes] = GetParam();
    Define(fields);
    EXPECT_EQ(Request(), bytes);
    const std::wstring values = Values();
    online.GetBuffer(false)->Assign(std::vector<BYTE>(64).data(), online.GetBuffer(false)->GetSize());
    Answer(bytes);
    EXPECT_EQ(Values(), values);
    EXPECT_EQ(read.size(), fields.size());
}

INSTANTIATE_TEST_SUITE_P(
    Commands, CommandLayout,
    testing::Values(
        Layout{"NumbersHighestByteFirst", {{number16, L"4660"}, {ValueType::Int24, L"-2"}}, L"1234FFFFFE"},
        Layout{"FloatingPointNumbers",
               {{ValueType::Float, L"-2.5"}, {ValueType::Double, L"1"}},
               L"C02000003FF0000000000000"},
        Layout{"ATextAsItIs", {{ValueType::Ascii, L"AB"}, {number8, L"1"}}, L"4142000001"},
        Layout{"AFlagAboveANumber", {{number8, L"1", 0x8000, 2}, {number16, L"127", 0x00FE, 2}}, L"80FE"},
        Layout{"SevenFlagsInTwoBytes",
               {{number8, L"1", 0x1000, 2},
                {number8, L"0", 0x0800, 2},
                {number8, L"1", 0x0400, 2},
                {number8, L"1", 0x0008, 2},
                {number8, L"0", 0x0004, 2},
                {number8, L"0", 0x0002, 2},
                {number8, L"1", 0x0001, 2}},
               L"1409"},
        Layout{"ATakenBitOpensTheNextByte",
               {{number8, L"1", 0x01}, {number8, L"1", 0x02}, {number8, L"1", 0x01}},
               L"0301"},
        Layout{"AWiderValueOpensANewGroup", {{number8, L"1", 0x01}, {number16, L"255", 0xFF00}}, L"01FF00"},
        Layout{"ANarrowValueJoinsAtTheEnd", {{number16, L"255", 0xFF00}, {number8, L"1", 0x01}}, L"FF01"},
        Layout{"AWholeValueClosesTheGroup",
               {{number8, L"1", 0x80}, {number8, L"5"}, {number8, L"1", 0x01}},
               L"800501"},
        Layout{"AGroupOfFourBytes",
               {{number16, L"4660", 0x0FFFF000}, {number8, L"9", 0xF0000000}, {number8, L"5", 0x07}},
               L"91234005"},
        Layout{"AGroupWiderThanItsMasks", {{number8, L"3", 0x03, 5}, {number8, L"7"}}, L"000000000307"},
        Layout{"ABitEnumeration", {{ValueType::BitEnum16, L"448"}}, L"01C0"}),
    [](const auto& layout) { return layout.param.name; });

TEST_F(CommandAssemblerTest, SendsNoBitsBesideTheMask) {
    Define({{number8, L"255", 0x0C}, {number8, L"1", 0x10}});
    EXPECT_EQ(Request(), L"1C");
}

TEST_F(CommandAssemblerTest, PutsConstantsBehindTheOpenGroup) {
    Define({{number8, L"1"}, {number8, L"1"}});
    CTransactionItem constant;
    constant.kind = CTransactionItem::Constant;
    constant.constant = 0xA5;
    const CTransaction::Items items = {{1, 0x80}, constant, {2, 0x01}};
    CBinaryBuffer request;
    CCommandDataAssembler(online).AssembleData(items, request);
    EXPECT_EQ(request.ToHexString(), L"80A501");

    CCommandDataDisassembler response(online, nullptr);
    response.DisassembleData(items, L"007700");  // whatever stands in the constant's place
    EXPECT_EQ(Values(), L"0 0 ");
    EXPECT_THROW(response.DisassembleData(items, L"80"), CBaseException);
    EXPECT_EQ(Values(), L"1 0 ");
}

TEST_F(CommandAssemblerTest, ReadsAnswers) {
    Define({{number8, L"1", 0x8000, 2}, {number16, L"1", 0x00FE, 2}, {number8, L"9"}});
    Answer(L"00fe07AAAA");
    EXPECT_EQ(Values(), L"0 127 7 ");
    // What is there of a short one is stored.
    EXPECT_THROW(Answer(L"8002"), CBaseException);
    EXPECT_EQ(Values(), L"1 1 7 ");
    EXPECT_THROW(Answer(L"80"), CBaseException);
    EXPECT_THROW(Answer(L""), CBaseException);
    EXPECT_THROW(Answer(L"800"), std::invalid_argument);
    EXPECT_THROW(Answer(L"80020G"), std::exception);
    EXPECT_EQ(Values(), L"1 1 7 ");

    EXPECT_EQ(assembler.AssembleRequest(1, 5, online), L"");
    EXPECT_EQ(assembler.AssembleRequest(2, 0, online), L"");
    assembler.AnalyseHexStringByteArray(L"00", {2, 0}, online);
}

TEST_F(CommandAssemblerTest, WorksOnTheGivenDataSetWhicheverIsSelected) {
    Define({{number16, L"1"}, {number16, L"1"}});
    for (const LONG selected : {DATASET_ONLINE, DATASET_OFFLINE}) {
        parameters.SelectVirtualMemory(selected);
        assembler.AnalyseHexStringByteArray(L"00020003", {1, 0}, offline);
        assembler.AnalyseHexStringByteArray(L"00040005", {1, 0}, online);
        EXPECT_EQ(assembler.AssembleRequest(1, 0, offline), L"00020003") << selected;
        EXPECT_EQ(assembler.AssembleRequest(1, 0, online), L"00040005") << selected;
    }
}

TEST_F(CommandAssemblerTest, SendsNoHalfCommittedValues) {
    Define({{number16, L"4369"}, {number16, L"4369"}, {number16, L"4369"}, {number16, L"4369"}});
    online.CreateWorkingCopy();
    std::jthread frame([&](std::stop_token stop) {
        for (int i = 0; !stop.stop_requested(); ++i) {
            CBinaryBuffer edited;
            edited.AssignFromHexString(std::wstring(16, i % 2 ? L'1' : L'2'));
            online.SetCurrentData(edited);
            online.CommitWorkingCopy();
        }
    });
    for (int i = 0; i < 2000; ++i) {
        const std::wstring request = Request();
        ASSERT_EQ(request, std::wstring(16, request[0]));
    }
}

// Whatever a device or a stored data set brings, nothing is read or written outside of a buffer.
TEST_F(CommandAssemblerTest, SurvivesAnyBytes) {
    Define({{number8, L"1", 0x01},
            {ValueType::Ascii, L"text"},
            {ValueType::Float, L"1"},
            {ValueType::Int24, L"1"},
            {number16, L"1", 0x7FFF, 3},
            {ValueType::Double, L"1"}});
    online.CreateWorkingCopy();
    std::mt19937 random(4711);
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(1);
    while (std::chrono::steady_clock::now() < end) {
        CBinaryBuffer bytes;
        for (auto n = random() % 30; n > 0; --n) bytes.AppendUInt8(static_cast<BYTE>(random()));
        if (random() % 2) {
            online.SetCurrentData(bytes);
            online.CommitWorkingCopy();
        } else {
            try {
                Answer(bytes.ToHexString());
            } catch (const CBaseException&) {
                EXPECT_LT(bytes.GetSize(), 23u) << bytes.ToHexString();
            }
        }
        Values();
        EXPECT_EQ(Request().size(), 46u) << bytes.ToHexString();
    }
}

TEST_F(CommandAssemblerTest, KeepsTheFirstCommandOfAnId) {
    Define({});
    CCommand* const first = assembler.FindCommand(1);
    assembler.AddCommand(std::make_unique<CCommand>(L"another"), 1);
    EXPECT_EQ(assembler.FindCommand(1), first);
    assembler.AddCommand(std::make_unique<CCommand>(L"below"), 29998);
    assembler.AddCommand(std::make_unique<CCommand>(L"above"), 29999);
    INameLookup& names = *services.GetNameLookup();
    EXPECT_EQ(names.GetIDForName(L"command"), 30001);
    EXPECT_FALSE(names.HasName(L"another"));
    EXPECT_EQ(names.GetIDForName(L"below"), 59998);
    EXPECT_EQ(names.GetIDForName(L"above"), 29999);
}

TEST(Command, NumbersItsTransactions) {
    CCommand command(L"");
    EXPECT_EQ(command.AddTransaction(0), 0);
    EXPECT_EQ(command.AddTransaction(7), 7);
    EXPECT_EQ(command.AddTransaction(0), 1);
    EXPECT_FALSE(command.HasRequestItems(3));
}

TEST_F(CommandSelectorTest, TakesTheFirstCommandOfAParameter) {
    selector.AddCommandForParameter(1, 5, false);
    selector.AddCommandForParameter(1, 99, false);
    EXPECT_EQ(selector.GetCommandIdentifierForParameter(1, false).command, 5);
    EXPECT_FALSE(selector.HasWriteCommand(1));
    EXPECT_THROW(selector.GetCommandIdentifierForParameter(1, true), CBaseException);
}

TEST_F(CommunicationOptimizerTest, MarksWhatOneCommandReads) {
    Define({{number8, L"1"}, {number8, L"1"}});
    CCommunicationOptimizer optimizer(&selector, &assembler);
    EXPECT_TRUE(optimizer.MarkReadCommandParameters(1));
    EXPECT_TRUE(optimizer.ContainsParameter(2));
    EXPECT_FALSE(optimizer.MarkReadCommandParameters(2));
    EXPECT_FALSE(optimizer.MarkReadCommandParameters(77));
    optimizer.UnmarkReadCommandParameters(1);
    EXPECT_FALSE(optimizer.ContainsParameter(2));
}
