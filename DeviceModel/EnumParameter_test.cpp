#include "DeviceModel/EnumParameter.h"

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
    EXPECT_EQ(converted.GetEngineeringValue(), L"293.15");
    EXPECT_EQ(alone.GetEngineeringValue() + precise.GetEngineeringValue(), L"20.0020.00");
    EXPECT_EQ(converted.GetDisplayUnit(), L"##key");
}
