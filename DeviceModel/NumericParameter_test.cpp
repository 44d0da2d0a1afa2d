#include "DeviceModel/NumericParameter.h"

#include <cmath>
#include <limits>

#include "DeviceModel/Bool8Parameter.h"
#include "DeviceModel/ModelTest.h"
#include "dtm/runtime/LanguageSupport.h"

namespace {

class NumericParameterTest : public ModelTest {
protected:
    ~NumericParameterTest() override { GetLanguageSupport().Clear(); }

    CNumericParameter& Create(LONG valueType) {
        return *factory.CreateNumericParameter(++id_, L"", valueType);
    }
    // The value after the text was edited in; "refused" when it was.
    std::wstring Edit(CNumericParameter& parameter, const std::wstring& text) {
        const std::wstring before = Bytes();
        if (parameter.SetFromEngineeringValue(text, error)) return parameter.GetValueWrapper()->GetString();
        EXPECT_EQ(Bytes(), before);
        return L"refused";
    }

private:
    LONG id_ = 0;
};

struct CountedChanges : IParameterObserver {
    void ParameterChanged(LONG, LONG) override { ++count; }
    void ParameterRefreshed(LONG, LONG) override {}

    int count = 0;
};

}  // namespace

TEST_F(NumericParameterTest, TakesWhatItsTypeCanHold) {
    const struct {
        LONG valueType;
        const wchar_t* text;
        const wchar_t* stored;
    } cases[] = {
        {ValueType::UInt8, L"255", L"255"},
        {ValueType::UInt8, L"256", L"refused"},
        {ValueType::UInt8, L"300", L"refused"},
        {ValueType::UInt8, L"-1", L"refused"},
        {ValueType::UInt8, L"255.4", L"255"},
        {ValueType::UInt16, L"65535", L"65535"},
        {ValueType::UInt24, L"16777215", L"16777215"},
        {ValueType::UInt24, L"16777216", L"refused"},
        {ValueType::UInt32, L"4294967295", L"4294967295"},
        {ValueType::Int8, L"-128", L"-128"},
        {ValueType::Int8, L"128", L"refused"},
        {ValueType::Int16, L"2.5", L"3"},
        {ValueType::Int16, L"-2.5", L"-3"},
        {ValueType::Int16, L"2.4999", L"2"},
        {ValueType::Int24, L"-8388608", L"-8388608"},
        {ValueType::Int32, L"-2147483648", L"-2147483648"},
        {ValueType::Int32, L"1e300", L"refused"},
        {ValueType::Float, L"1.5", L"1.5"},
        {ValueType::Float, L"1e39", L"refused"},
        {ValueType::Double, L"1e39", L"9.9999999999999994e+38"},
        {ValueType::Double, L"1e999", L"refused"},
        {ValueType::Double, L"nan", L"refused"},
        {ValueType::Double, L"", L"refused"},
        {ValueType::Double, L"12 ", L"refused"},
        {ValueType::Double, L"0x1A", L"refused"},
    };
    for (const auto& [valueType, text, stored] : cases) {
        EXPECT_EQ(Edit(Create(valueType), text), stored) << valueType << " " << _bstr_t(text).str().c_str();
    }
}

TEST_F(NumericParameterTest, ReportsAnEditOnlyWhenTheValueBecomesAnother) {
    for (const LONG valueType :
         {ValueType::UInt8, ValueType::UInt16, ValueType::UInt24, ValueType::UInt32, ValueType::Int8,
          ValueType::Int16, ValueType::Int24, ValueType::Int32, ValueType::Float, ValueType::Double}) {
        CNumericParameter& parameter = Create(valueType);
        CountedChanges changes;
        parameter.AddObserver(&changes);
        for (const wchar_t* text : {L"0", L"1.1", L"1.1", L"2.1"}) Edit(parameter, text);
        EXPECT_EQ(changes.count, 2) << valueType;
        parameter.RemoveObserver(&changes);
        Edit(parameter, L"3");
        EXPECT_EQ(changes.count, 2);
    }
}

TEST_F(NumericParameterTest, KeepsItsRanges) {
    CNumericParameter& parameter = Create(ValueType::Double);
    parameter.AddRange(0, 10);
    parameter.AddRange(20, 30);
    EXPECT_EQ(Edit(parameter, L"10.000009"), L"10.0000090000000004");
    EXPECT_EQ(Edit(parameter, L"10.0001"), L"refused");
    EXPECT_EQ(Edit(parameter, L"15"), L"refused");
    EXPECT_EQ(Edit(parameter, L"25"), L"25");
    EXPECT_EQ(parameter.GetMinValueText() + L" " + parameter.GetMaxValueText(), L"0.00 10.00");
    parameter.SetMaxValue(5, 7);  // no such range
    EXPECT_EQ(parameter.GetRanges().size(), 2u);
    parameter.SetDefaultValue(99);
    parameter.ApplyDefaultValue();
    EXPECT_EQ(parameter.GetValueWrapper()->GetDouble(), 25);

    CNumericParameter& open = Create(ValueType::UInt8);
    EXPECT_FALSE(open.HasTypeRangeOnly());
    EXPECT_EQ(open.GetMinValueText() + L" " + open.GetMaxValueText(), L"0 255");
    open.SetMinValue(5, 0);
    EXPECT_EQ(open.GetMinValueText() + L" " + open.GetMaxValueText(), L"5 255");
    open.SetMaxValue(50, 0);
    EXPECT_EQ(open.GetMaxValueText(), L"50");
    open.SetRanges({{0, 255}});
    EXPECT_TRUE(open.HasTypeRangeOnly());
}

TEST_F(NumericParameterTest, ScalesBetweenRawAndShownValues) {
    GetLanguageSupport().SetText(L"EDMERROR_ENGINEERING_VALUE_OUT_OF_RANGE", L"%g to %g %n%s");
    CNumericParameter& parameter =
        *factory.CreateScaledNumericParameter(100, L"speed", ValueType::UInt8, 0, 255, 0.1);
    parameter.SetDisplayFormat(L"%3.1f");
    EXPECT_EQ(Edit(parameter, L"12.34"), L"123");
    EXPECT_EQ(parameter.GetEngineeringValue(), L"12.3");
    EXPECT_EQ(Edit(parameter, L"25.6"), L"refused");
    EXPECT_EQ(error, L"0 to 25.5 %n%s");
    parameter.SetOffset(10);
    EXPECT_EQ(parameter.GetEngineeringValue(), L"13.3");
    EXPECT_EQ(Edit(parameter, L"12.3"), L"113");
    parameter.SetScalingFactor(0);
    EXPECT_EQ(Edit(parameter, L"1"), L"refused");
}

TEST_F(NumericParameterTest, ShowsValuesInTheirFormat) {
    const struct {
        LONG valueType;
        const wchar_t* format;
        double value;
        const wchar_t* shown;
    } cases[] = {
        {ValueType::UInt8, L"%02X", 171, L"ab"},
        {ValueType::UInt8, L"%02X", 10, L"0a"},
        {ValueType::UInt8, L"", 171, L"171"},
        {ValueType::UInt8, L"%s%s", 171, L"171"},
        {ValueType::UInt8, L"%n", 171, L"171"},
        {ValueType::UInt8, L"%p", 171, L"171"},
        {ValueType::UInt8, L"%d %%f", 171, L"171 %f"},
        {ValueType::UInt32, L"%u", 4294967295, L"4294967295"},
        {ValueType::UInt8, L"%g mm", 171, L"171 mm"},
        {ValueType::Int8, L"%x", -1, L"ffffffff"},
        {ValueType::Int32, L"%x", -2147483648.0, L"80000000"},
        {ValueType::Float, L"", 5, L"5.00"},
        {ValueType::Float, L"", -0.004, L"0.00"},
        {ValueType::Float, L"", 2e9, L"2E+09"},
        {ValueType::Float, L"%d", 7.9, L"7"},
        {ValueType::Double, L"%.1f mm", 7.25, L"7.2 mm"},
        {ValueType::Double, L"", std::numeric_limits<double>::quiet_NaN(), L"-/-"},
        {ValueType::Float, L"%d", std::numeric_limits<double>::infinity(), L">>>"},
        {ValueType::Float, L"", -std::numeric_limits<double>::infinity(), L"<<<"},
    };
    for (const auto& [valueType, format, value, shown] : cases) {
        CNumericParameter& parameter = Create(valueType);
        parameter.SetDisplayFormat(format);
        static_cast<CNumericValueWrapper*>(parameter.GetValueWrapper())->SetNumber(value);
        EXPECT_EQ(parameter.GetEngineeringValue(), shown) << _bstr_t(format).str().c_str();
    }
    CNumericParameter& parameter = Create(ValueType::Double);
    parameter.SetDisplayFormat(L"%99999999f");
    EXPECT_LE(parameter.GetEngineeringValue().size(), 400u);
}

TEST_F(NumericParameterTest, RefusesStoredValuesThatAreNoNumbers) {
    for (const LONG valueType : {ValueType::Float, ValueType::Double}) {
        CNumericParameter& parameter = Create(valueType);
        static_cast<CNumericValueWrapper*>(parameter.GetValueWrapper())->SetNumber(std::nan(""));
        error.clear();
        EXPECT_FALSE(parameter.CheckValue(error));
        EXPECT_NE(error, L"");
    }
}

TEST_F(NumericParameterTest, TypedSettersTouchTheirOwnBytesOnly) {
    CNumericParameter& first = Create(ValueType::UInt24);
    CNumericParameter& second = Create(ValueType::Int24);
    CNumericParameter& third = Create(ValueType::UInt16);
    for (CNumericParameter* parameter : {&first, &second, &third}) parameter->GetValueWrapper()->SetInt8(127);
    EXPECT_EQ(Bytes(), L"7F00007F00007F00");
    second.GetValueWrapper()->SetInt32(-1);
    EXPECT_EQ(Bytes(), L"7F0000FFFFFF7F00");
    EXPECT_EQ(second.GetValueWrapper()->GetInt32(), -1);
    EXPECT_THROW(second.GetValueWrapper()->SetInt32(8388608), std::range_error);
    EXPECT_THROW(first.GetValueWrapper()->SetUInt32(0x1000000), std::range_error);
    first.GetValueWrapper()->SetInt8(-1);  // ignored
    EXPECT_THROW(first.GetValueWrapper()->SetInt16(1), std::exception);
    EXPECT_THROW(second.GetValueWrapper()->GetUInt8(), std::exception);
    const BYTE raw[3] = {1, 2, 3};
    EXPECT_THROW(Create(ValueType::Int16).GetValueWrapper()->SetRawData(raw, 3), std::exception);
    EXPECT_EQ(Bytes(), L"7F0000FFFFFF7F000000");
}

TEST_F(NumericParameterTest, BooleansAreOneByte) {
    CBool8Parameter parameter(L"", online, 1);
    EXPECT_TRUE(parameter.SetFromEngineeringValue(L"TRUE", error));
    EXPECT_EQ(Bytes(), L"FF");
    EXPECT_FALSE(parameter.SetFromEngineeringValue(L"yes", error));
    EXPECT_EQ(parameter.GetEngineeringValue(), L"true");
    parameter.ApplyDefaultValue();
    const BYTE one = 1;
    parameter.SetRawData(&one);
    EXPECT_EQ(Bytes(), L"FF");
}
