#include "DeviceModel/EnumParameter.h"

#include <thread>

#include "DeviceModel/BitEnumParameter.h"
#include "DeviceModel/ModelTest.h"
#include "DeviceModel/NumericParameter.h"

namespace {

class EnumParameterTest : public ModelTest {
protected:
    std::wstring Edit(CEnumeratedParameter& parameter, const std::wstring& text) {
        error.clear();
        return parameter.SetFromEngineeringValue(text, error) ? parameter.GetEngineeringValue() : error;
    }
};

}  // namespace

TEST_F(EnumParameterTest, IsChosenByNumber) {
    CEnumParameter& parameter = *factory.CreateEnumParameter(1, L"choice", ValueType::Enum8);
    for (const ULONG value : {5, 7, 7}) {
        parameter.AddPossibleValue(value, L"key" + std::to_wstring(parameter.GetPossibleValueCount()),
                                   L"help");
    }
    parameter.ApplyDefaultValue();
    EXPECT_EQ(parameter.GetValue(), 5u);
    EXPECT_EQ(Edit(parameter, L"7"), L"7");
    EXPECT_EQ(parameter.GetValueStatus(), 1);
    EXPECT_EQ(parameter.GetCurrentValueDescription(), L"key1");
    EXPECT_EQ(parameter.GetCurrentValueIndex(), 1u);

    EXPECT_EQ(Edit(parameter, L""), L"##ENUMPARAMETER_EMPTY_STRING");
    EXPECT_EQ(Edit(parameter, L"6"), L"##ENUMPARAMETER_VALUE_NOT_DEFINED");
    for (const wchar_t* text : {L"256", L"-1", L" 7", L"key1", L"99999999999"}) {
        EXPECT_EQ(Edit(parameter, text), L"##ENUMPARAMETER_INVALID_VALUE");
    }
    EXPECT_EQ(parameter.GetValue(), 7u);

    ULONG value = 99;
    EXPECT_FALSE(parameter.GetPossibleValueAt(3, value));
    EXPECT_EQ(value, 99u);
    parameter.SetDefaultValue(0x1FF);
    parameter.ApplyDefaultValue();
    EXPECT_EQ(parameter.GetValue(), 0xFFu);
    EXPECT_EQ(parameter.GetCurrentValueDescription(), L"UNKNOWN_VALUE");
    parameter.ClearPossibleValues();
    EXPECT_EQ(Edit(parameter, L"7"), L"##ENUMPARAMETER_VALUE_NOT_DEFINED");
}

TEST_F(EnumParameterTest, KeepsItsValueWhenAnUpdaterFails) {
    struct FailingUpdater : CUpdaterBase {
        FailingUpdater() : CUpdaterBase(nullptr, nullptr, nullptr) {}
        void UpdateOnChange() override { throw std::runtime_error("failed"); }
        void UpdateOnRefresh() override {}
    };
    CEnumParameter& parameter = *factory.CreateEnumParameter(1, L"choice", ValueType::Enum16);
    for (const ULONG value : {5, 7, 600}) parameter.AddPossibleValue(value, L"key", L"help");
    EXPECT_EQ(Edit(parameter, L"5"), L"5");
    parameter.AddUpdater(std::make_unique<FailingUpdater>());
    EXPECT_EQ(Edit(parameter, L"600"), L"##ENUMPARAMETER_INVALID_VALUE");
    EXPECT_EQ(parameter.GetValue(), 5u);

    online.CreateWorkingCopy();
    parameter.EnableUpdaters(false);
    EXPECT_EQ(Edit(parameter, L"7"), L"7");
    parameter.EnableUpdaters(true);
    EXPECT_EQ(Edit(parameter, L"600"), L"##ENUMPARAMETER_INVALID_VALUE");
    EXPECT_EQ(parameter.GetValue(), 7u);
    EXPECT_EQ(online.GetBuffer(false)->ToHexString(), L"0500") << "what is applied stays, too";
}

TEST_F(EnumParameterTest, BitsTakeEveryNumberOfTheirWidth) {
    CBitEnumParameter& parameter = *factory.CreateBitEnumParameter(1, L"bits", ValueType::BitEnum16);
    for (const ULONG mask : {0x40, 0x80, 0x100}) parameter.AddPossibleValue(mask, L"key", L"help");
    EXPECT_EQ(Edit(parameter, L"448"), L"448");
    EXPECT_EQ(Edit(parameter, L"1"), L"1");
    EXPECT_EQ(Edit(parameter, L"65536"), L"##ENUMPARAMETER_INVALID_VALUE");
    parameter.ApplyDefaultValue();
    EXPECT_EQ(parameter.GetValue(), 0u);
    EXPECT_EQ(parameter.GetStatusOfValue(0x80), 0);
    EXPECT_EQ(parameter.GetStatusOfValue(0xC0), 2);
    EXPECT_EQ(parameter.GetValueDescription(0xC0), L"UNKNOWN_VALUE");
    EXPECT_EQ(parameter.GetPossibleValueAt(2), 0x100u);
    EXPECT_THROW(parameter.GetPossibleValueAt(3), std::runtime_error);
}

// 24 bits are edited as a number of 32.
TEST_F(EnumParameterTest, RefusesWhatDoesNotFitIntoThreeBytes) {
    CEnumParameter& choice = *factory.CreateEnumParameter(1, L"choice", ValueType::Enum24);
    CBitEnumParameter& bits = *factory.CreateBitEnumParameter(2, L"bits", ValueType::BitEnum24);
    choice.AddPossibleValue(0xFFFFFF, L"key", L"");
    EXPECT_EQ(Edit(choice, L"16777215"), L"16777215");
    EXPECT_EQ(Edit(choice, L"16777216"), L"##ENUMPARAMETER_VALUE_NOT_DEFINED");
    EXPECT_EQ(Edit(bits, L"8388609"), L"8388609");
    EXPECT_EQ(Edit(bits, L"16777216"), L"##ENUMPARAMETER_INVALID_VALUE");
    for (CEnumeratedParameter* parameter : std::initializer_list<CEnumeratedParameter*>{&choice, &bits}) {
        parameter->SetDefaultValue(0x1000000);
        EXPECT_THROW(parameter->ApplyDefaultValue(), std::range_error);
    }
    EXPECT_EQ(Bytes(), L"FFFFFF010080");
}

TEST_F(EnumParameterTest, GetsNewEntriesWhileItIsShown) {
    CEnumParameter& parameter = *factory.CreateEnumParameter(1, L"choice", ValueType::Enum8);
    std::jthread updater([&](std::stop_token stop) {
        while (!stop.stop_requested()) {
            parameter.ClearPossibleValues();
            parameter.AddPossibleValue(0, L"a key that is too long to be kept in place", L"");
        }
    });
    for (int i = 0; i < 2000; ++i) {
        const std::wstring description = parameter.GetCurrentValueDescription();
        ASSERT_TRUE(description == L"UNKNOWN_VALUE" || description.size() == 42u) << description;
    }
}

TEST_F(EnumParameterTest, TellsOfAnotherListOfEntries) {
    CEnumParameter& parameter = *factory.CreateEnumParameter(1, L"choice", ValueType::Enum8);
    parameter.EnableNotifications(true);
    const std::vector<CPossibleEnumValue> few{{0, L"off", L""}, {0x101, L"on", L""}};
    parameter.SetPossibleValues(few);
    EXPECT_EQ(notifications.Take(), std::vector<std::wstring>{L"110:1"});
    EXPECT_EQ(parameter.GetValueDescription(1), L"on");
    parameter.SetPossibleValues(few);
    EXPECT_TRUE(notifications.Take().empty());
    parameter.SetPossibleValues({{0, L"off", L""}});
    EXPECT_EQ(notifications.Take(), std::vector<std::wstring>{L"110:1"});
    EXPECT_EQ(parameter.GetPossibleValueCount(), 1u);
}

TEST_F(EnumParameterTest, ATemperatureUnitConvertsItsDependents) {
    CEnumParameter& unit = *factory.CreateEnumParameter(1, L"unit", ValueType::Enum16);
    for (const ULONG value : {1000, 1001, 1002}) unit.AddPossibleValue(value, L"key", L"");
    unit.SetTemperatureUnit(true);
    CNumericParameter& converted = *factory.CreateNumericParameter(2, L"", ValueType::Float);
    CNumericParameter& alone = *factory.CreateNumericParameter(3, L"", ValueType::Float);
    CNumericParameter& precise = *factory.CreateNumericParameter(4, L"", ValueType::Double);
    converted.SetAssociatedParameter(&unit);
    precise.SetAssociatedParameter(&unit);
    for (CNumericParameter* parameter : {&converted, &alone, &precise}) {
        unit.GetDependentParameters().push_back(parameter);
        parameter->SetFromEngineeringValue(L"20", error);
    }
    unit.GetDependentParameters().push_back(nullptr);

    unit.SetValue(1001);
    EXPECT_EQ(Edit(unit, L"1002"), L"1002");
    EXPECT_EQ(converted.GetEngineeringValue(), L"68.00");
    EXPECT_EQ(Edit(unit, L"1000"), L"1000");
    EXPECT_EQ(unit.GetValueStatus(), 0);  // only that of 8 bits changes
    EXPECT_EQ(converted.GetEngineeringValue(), L"293.15");
    EXPECT_EQ(alone.GetEngineeringValue() + precise.GetEngineeringValue(), L"20.0020.00");
    EXPECT_EQ(converted.GetDisplayUnit(), L"##key");
}
