#include "dtm/DtmSpecific/ParameterInitializer.h"

#include <map>

#include "DeviceModel/EnumParameter.h"
#include "DeviceModel/ValueTypes.h"
#include "dtm/DtmSpecific/DescriptionTest.h"
#include "dtm/DtmSpecific/ParameterTable.h"
#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/LogCapture.h"

namespace {

class ParameterInitializer : public DescriptionTest {
protected:
    ParameterInitializer() { CParameterInitializer(&memory_, &services_, nullptr).Initialize(); }

    std::wstring ValueOf(LONG id) { return memory_.GetPrimitiveParameter(id)->GetEngineeringValue(); }
};

TEST_F(ParameterInitializer, MakesEveryParameterOfTheActuator) {
    const std::vector<LONG> ids = memory_.GetParameterIds();
    ASSERT_EQ(ids.size(), 172u);
    std::map<LONG, int> types;
    std::map<LONG, int> handlings;
    int hidden = 0;
    int refreshing = 0;
    ULONG entries = 0;
    for (std::size_t i = 0; i < ids.size(); ++i) {
        EXPECT_EQ(ids[i], static_cast<LONG>(i) + 4);
        CPrimitiveParameter& parameter = *memory_.GetPrimitiveParameter(ids[i]);
        ++types[parameter.GetValueType()];
        ++handlings[parameter.GetHandling()];
        hidden += !parameter.IsVisible();
        refreshing += parameter.IsRefreshing();
        if (auto* list = dynamic_cast<CEnumParameter*>(&parameter)) entries += list->GetPossibleValueCount();
    }
    using namespace ValueType;
    EXPECT_EQ(
        types,
        (std::map<LONG, int>{
            {UInt8, 13}, {UInt16, 46}, {UInt32, 4}, {Int16, 7}, {Enum8, 66}, {Enum16, 22}, {Ascii, 14}}));
    EXPECT_EQ(handlings, (std::map<LONG, int>{{0, 100}, {1, 1}, {2, 70}, {3, 1}}));
    EXPECT_EQ(hidden, 53);
    EXPECT_EQ(refreshing, 68);
    EXPECT_EQ(entries, 204u);
    EXPECT_EQ(services_.GetNameLookup()->GetIDForName(L"var_Deadband"), 7);
}

TEST_F(ParameterInitializer, GivesEachParameterItsDefault) {
    EXPECT_EQ(ValueOf(7), L"5.0");  // raw 50, in tenths
    EXPECT_EQ(ValueOf(32), L"0");   // the first entry
    EXPECT_EQ(ValueOf(161), L"0");  // below its range
    for (const ParameterRow& row : GetParameterTable()) {
        if (!row.notes.text) continue;
        EXPECT_EQ(ValueOf(row.id), TranslateText(row.notes.text)) << row.id;
    }
}

TEST_F(ParameterInitializer, NamesTheEntriesOfEnumerations) {
    struct {
        LONG id;
        ULONG value;
        const wchar_t* key;
    } const cases[] = {
        {14, 7, L"var_Profibus_Fault_Mode_enum_0x07"},
        {30, 0, L"var_ACTCON_enum_0x0001"},
        {30, 1, L"var_ACTCON_enum_0x0001"},
        {30, 16, L"var_ACTCON_enum_0x0010"},
        {47, 0, L"DTM_YES"},
        {48, 0, L"DTM_NO"},
        {53, 1, L"DTM_ON"},
        {145, 16, L"var_KONFIG_12_16_EnumDescr"},
        {152, 3, L"var_ESD_Direction_enum_3"},
        {153, 0, L"var_ESD_Polarity_enum_1"},
        {165, 16, L"var_KXUBITS_enum_1"},
    };
    for (const auto& [id, value, key] : cases) {
        auto& parameter = dynamic_cast<CEnumParameter&>(*memory_.GetPrimitiveParameter(id));
        EXPECT_EQ(parameter.GetValueDescription(value), key) << id;
    }
}

// What they make the actuator do stands in its manual alone. The number is the value in the record.
TEST_F(ParameterInitializer, GuessesNoSafetySetting) {
    for (const LONG id : {14, 19, 152, 153, 156}) {
        auto& parameter = dynamic_cast<CEnumParameter&>(*memory_.GetPrimitiveParameter(id));
        ULONG value = 0;
        for (ULONG i = 0; parameter.TryGetPossibleValueAt(i, value); ++i) {
            EXPECT_EQ(TranslateText(parameter.GetValueDescription(value)),
                      L"Setting " + std::to_wstring(value) + L" (see manual)");
        }
    }
}

TEST_F(ParameterInitializer, HasATextForEveryKey) {
    ExpectTextsOfEveryParameter(memory_);
}

// Loses every parameter after the first ten.
class FullMemory : public CVirtualMemory {
public:
    explicit FullMemory(ICommonServices* services) : CVirtualMemory(nullptr, services, L"Full", false) {}

    void AddParameter(std::unique_ptr<CParameterBase> parameter, LONG id) override {
        if (GetParameterCount() == 10) throw std::bad_alloc();
        CVirtualMemory::AddParameter(std::move(parameter), id);
    }
};

TEST(ParameterInitializerFailure, LogsWhyAParameterIsMissingAndThrows) {
    LogCapture log;
    CCommonServices services;
    FullMemory memory(&services);
    EXPECT_THROW(CParameterInitializer(&memory, nullptr, nullptr).Initialize(), CBaseException);
    EXPECT_EQ(memory.GetParameterCount(), 10);
    EXPECT_FALSE(log.GetRecords().empty());
}

}  // namespace
