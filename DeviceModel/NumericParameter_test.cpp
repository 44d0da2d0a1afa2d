/*
 * Checks numeric parameters from edited text down to the bytes in the online memory, and back from
 * stored numbers to shown text. Most tests run a table of cases through Create(), which adds a
 * parameter to that memory, and Edit(), which returns the stored raw value or "refused". Ranges,
 * scaling, formats, observers and the typed access of the value wrapper each have a test, and the
 * last two cover booleans and indexes. Because parameters of one test share a memory, expected
 * bytes depend on the order in which they are created.
 */
#include "DeviceModel/NumericParameter.h"

#include <cmath>
#include <limits>

#include "DeviceModel/Bool8Parameter.h"
#include "DeviceModel/IndexParameter.h"
#include "DeviceModel/ModelTest.h"
#include "dtm/runtime/LanguageSupport.h"

namespace {

class NumericParameterTest : public ModelTest {
protected:
    // The language support is reached through a global function, so a text set by one test would
    // still be there in the next.
    ~NumericParameterTest() override { GetLanguageSupport().Clear(); }

    CNumericParameter& Create(LONG valueType) {
        // A fresh id for each call lets one test hold several parameters side by side in the
        // online memory.
        return *factory.CreateNumericParameter(++id_, L"", valueType);
    }
    // The value after the text was edited in; "refused" when it was.
    std::wstring Edit(CNumericParameter& parameter, const std::wstring& text) {
        // A refused edit must not touch any byte, which the comparison below checks for every test
        // that uses Edit().
        const std::wstring before = Bytes();
        // This is the raw value of the wrapper, without scaling or display format; tests of the
        // shown text call GetEngineeringValue().
        if (parameter.SetFromEngineeringValue(text, error)) return parameter.GetValueWrapper()->GetString();
        EXPECT_EQ(Bytes(), before);
        return L"refused";
    }

private:
    LONG id_ = 0;
};

}  // namespace

// The bytes are written in hexadecimal: 66051 is 0x010203 and is stored as 030201. Integer types
// round halves away from zero, so 2.5 becomes 3 and -2.5 becomes -3, while 2.4999 becomes 2. Both
// ends of the integer types are covered, and a Float shows the nearest number that it can hold.
TEST_F(NumericParameterTest, StoresTheLowestByteFirst) {
    const struct {
        LONG valueType;
        const wchar_t* text;
        const wchar_t* stored;
        const wchar_t* bytes;
    } cases[] = {
        {ValueType::UInt8, L"255", L"255", L"FF"},
        {ValueType::UInt8, L"254.5", L"255", L"FF"},
        {ValueType::UInt16, L"258", L"258", L"0201"},
        {ValueType::UInt16, L"65535", L"65535", L"FFFF"},
        {ValueType::UInt24, L"66051", L"66051", L"030201"},
        {ValueType::UInt24, L"16777215", L"16777215", L"FFFFFF"},
        {ValueType::UInt32, L"16909060", L"16909060", L"04030201"},
        {ValueType::UInt32, L"4294967295", L"4294967295", L"FFFFFFFF"},
        {ValueType::Int8, L"127", L"127", L"7F"},
        {ValueType::Int8, L"-128", L"-128", L"80"},
        {ValueType::Int16, L"2.5", L"3", L"0300"},
        {ValueType::Int16, L"-2.5", L"-3", L"FDFF"},
        {ValueType::Int16, L"2.4999", L"2", L"0200"},
        {ValueType::Int16, L"32767", L"32767", L"FF7F"},
        {ValueType::Int16, L"-32768", L"-32768", L"0080"},
        {ValueType::Int24, L"8388607", L"8388607", L"FFFF7F"},
        {ValueType::Int24, L"-8388608", L"-8388608", L"000080"},
        {ValueType::Int24, L"-2", L"-2", L"FEFFFF"},
        {ValueType::Int32, L"2147483647", L"2147483647", L"FFFFFF7F"},
        {ValueType::Int32, L"-2147483648", L"-2147483648", L"00000080"},
        {ValueType::Float, L"1.5", L"1.5", L"0000C03F"},
        {ValueType::Float, L"-0.1", L"-0.100000001490116119", L"CDCCCCBD"},
        {ValueType::Float, L"3.4028234663852886e+38", L"3.4028234663852886e+38", L"FFFF7F7F"},
        {ValueType::Double, L"0.1", L"0.100000000000000006", L"9A9999999999B93F"},
        {ValueType::Double, L"-1.7976931348623157e308", L"-1.79769313486231571e+308", L"FFFFFFFFFFFFEFFF"},
    };
    for (const auto& [valueType, text, stored, bytes] : cases) {
        // Each case gets an empty buffer, so that Bytes() shows this parameter alone.
        CBinaryBuffer buffer;
        online.SetBuffer(&buffer);
        EXPECT_EQ(Edit(Create(valueType), text), stored) << valueType << " " << text;
        EXPECT_EQ(Bytes(), bytes) << valueType << " " << text;
    }
}

// Integer types are tried one step beyond each end. The texts for Double are too large, not finite
// or not plain numbers: an empty text, a trailing blank, hexadecimal digits and a decimal comma
// are all refused.
TEST_F(NumericParameterTest, RefusesWhatItsTypeCannotHold) {
    const struct {
        LONG valueType;
        std::vector<const wchar_t*> texts;
    } cases[] = {
        {ValueType::UInt8, {L"-1", L"256", L"300"}},
        {ValueType::UInt16, {L"-1", L"65536"}},
        {ValueType::UInt24, {L"-1", L"16777216"}},
        {ValueType::UInt32, {L"-1", L"4294967296"}},
        {ValueType::Int8, {L"-129", L"128"}},
        {ValueType::Int16, {L"-32769", L"32768"}},
        {ValueType::Int24, {L"-8388609", L"8388608"}},
        {ValueType::Int32, {L"-2147483649", L"2147483648", L"1e300"}},
        {ValueType::Float, {L"-1e39", L"1e39"}},
        {ValueType::Double, {L"1e999", L"nan", L"inf", L"", L"12 ", L"0x1A", L"1,5"}},
    };
    for (const auto& [valueType, texts] : cases) {
        for (const wchar_t* text : texts) {
            // The parameters pile up in one memory here; that does no harm, as Edit() compares the
            // bytes just before and after each refusal.
            EXPECT_EQ(Edit(Create(valueType), text), L"refused") << valueType << " " << text;
        }
    }
}

// Runs through all ten number types, since each stores its value in its own way.
TEST_F(NumericParameterTest, ReportsAnEditOnlyWhenTheValueBecomesAnother) {
    for (const LONG valueType :
         {ValueType::UInt8, ValueType::UInt16, ValueType::UInt24, ValueType::UInt32, ValueType::Int8,
          ValueType::Int16, ValueType::Int24, ValueType::Int32, ValueType::Float, ValueType::Double}) {
        CNumericParameter& parameter = Create(valueType);
        CountedChanges changes;
        parameter.AddObserver(&changes);
        // A new parameter holds 0, so the first edit changes nothing, and neither does the
        // repeated 1.1. That leaves two changes, to 1.1 and 2.1, or to 1 and 2 for the integer
        // types.
        for (const wchar_t* text : {L"0", L"1.1", L"1.1", L"2.1"}) Edit(parameter, text);
        EXPECT_EQ(changes.count, 2) << valueType;
        // The next edit does alter the value, so an unchanged count shows that the observer is
        // gone. It is a local variable and has to be removed before it goes out of scope.
        parameter.RemoveObserver(&changes);
        Edit(parameter, L"3");
        EXPECT_EQ(changes.count, 2);
    }
}

// Covers three things: a value has to lie in one of several ranges, the limits are shown from the
// first range, and setting one limit can create a range.
TEST_F(NumericParameterTest, KeepsItsRanges) {
    CNumericParameter& parameter = Create(ValueType::Double);
    parameter.AddRange(0, 10);
    parameter.AddRange(20, 30);
    // Slightly above the maximum but within the tolerance of 0.00001; the value is stored as typed
    // and not pulled back to 10.
    EXPECT_EQ(Edit(parameter, L"10.000009"), L"10.0000090000000004");
    EXPECT_EQ(Edit(parameter, L"10.0001"), L"refused");
    // Between the two ranges, so neither contains it.
    EXPECT_EQ(Edit(parameter, L"15"), L"refused");
    EXPECT_EQ(Edit(parameter, L"25"), L"25");
    EXPECT_EQ(parameter.GetMinValueText() + L" " + parameter.GetMaxValueText(), L"0.00 10.00");
    // Index 7 does not exist, and only index 0 on an empty list may create a range; the call logs
    // an error and changes nothing.
    parameter.SetMaxValue(5, 7);  // no such range
    EXPECT_EQ(parameter.GetRanges().size(), 2u);
    parameter.SetDefaultValue(99);
    // 99 lies in neither range, so the default is refused and the 25 from the last edit remains.
    parameter.ApplyDefaultValue();
    EXPECT_EQ(parameter.GetValueWrapper()->GetDouble(), 25);

    CNumericParameter& open = Create(ValueType::UInt8);
    // No range at all is not the same as a range over the whole type, although the limits read
    // alike.
    EXPECT_FALSE(open.HasTypeRangeOnly());
    EXPECT_EQ(open.GetMinValueText() + L" " + open.GetMaxValueText(), L"0 255");
    // Creates the range from 5 to an open end, which is shown as the type's 255; the next call
    // closes the same range at 50.
    open.SetMinValue(5, 0);
    EXPECT_EQ(open.GetMinValueText() + L" " + open.GetMaxValueText(), L"5 255");
    open.SetMaxValue(50, 0);
    EXPECT_EQ(open.GetMaxValueText(), L"50");
    open.SetRanges({{0, 255}});
    EXPECT_TRUE(open.HasTypeRangeOnly());

    CNumericParameter& below = Create(ValueType::Int8);
    // The other way round: the minimum is open and shows the lowest Int8.
    below.SetMaxValue(50, 0);
    EXPECT_EQ(below.GetMinValueText() + L" " + below.GetMaxValueText(), L"-128 50");
}

TEST_F(NumericParameterTest, ScalesBetweenRawAndShownValues) {
    // The %n and %s in this text have no numbers to take and must come out unchanged, as the
    // expected messages show.
    GetLanguageSupport().SetText(L"EDMERROR_ENGINEERING_VALUE_OUT_OF_RANGE", L"%g to %g %n%s");
    CNumericParameter& parameter =
        *factory.CreateScaledNumericParameter(100, L"speed", ValueType::UInt8, 0, 255, 0.1);
    parameter.SetDisplayFormat(L"%3.1f");
    // 12.34 / 0.1 is about 123.4 and is rounded to 123, which is why 12.3 is shown afterwards.
    EXPECT_EQ(Edit(parameter, L"12.34"), L"123");
    EXPECT_EQ(parameter.GetEngineeringValue(), L"12.3");
    // 25.6 / 0.1 gives 256, one more than the maximum of 255; the message shows the limits scaled,
    // as 0 to 25.5.
    EXPECT_EQ(Edit(parameter, L"25.6"), L"refused");
    EXPECT_EQ(error, L"0 to 25.5 %n%s");
    // The raw 123 stays and only its reading changes: (123 + 10) * 0.1 = 13.3.
    parameter.SetOffset(10);
    EXPECT_EQ(parameter.GetEngineeringValue(), L"13.3");
    // Editing takes the offset off again: 12.3 / 0.1 - 10 = 113.
    EXPECT_EQ(Edit(parameter, L"12.3"), L"113");
    // Dividing by this factor gives an infinity, which no range contains.
    parameter.SetScalingFactor(0);
    EXPECT_EQ(Edit(parameter, L"1"), L"refused");

    // Without ranges the limits come from the type: 65535 * 0.1 = 6553.5.
    CNumericParameter& open = Create(ValueType::UInt16);
    open.SetScalingFactor(0.1);
    EXPECT_EQ(Edit(open, L"6553.5"), L"65535");
    EXPECT_EQ(Edit(open, L"6553.6"), L"refused");
    EXPECT_EQ(error, L"0 to 6553.5 %n%s");
}

// Formats are turned to lower case, so "%02X" shows "ab". Formats whose conversion is not one for
// numbers, such as "%s%s", "%n" and "%p", fall back to the default of the type. -1 in an Int8
// shows as eight digits because it is formatted as a LONG, and 7.25 with one decimal place is a
// tie that goes to the even digit, 7.2.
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
        // Stores the number without the checks of an edit, which would refuse NaN and the
        // infinities.
        static_cast<CNumericValueWrapper*>(parameter.GetValueWrapper())->SetNumber(value);
        EXPECT_EQ(parameter.GetEngineeringValue(), shown) << format;
    }
    CNumericParameter& parameter = Create(ValueType::Double);
    // A width this large must not produce a text of that length, so only an upper bound is tested.
    parameter.SetDisplayFormat(L"%99999999f");
    EXPECT_LE(parameter.GetEngineeringValue().size(), 400u);
}

// The parameters have no ranges, so the refusal comes from the test for NaN in CheckValue() and
// not from a limit.
TEST_F(NumericParameterTest, RefusesStoredValuesThatAreNoNumbers) {
    for (const LONG valueType : {ValueType::Float, ValueType::Double}) {
        CNumericParameter& parameter = Create(valueType);
        static_cast<CNumericValueWrapper*>(parameter.GetValueWrapper())->SetNumber(std::nan(""));
        // Makes sure that the text found below was written by CheckValue() and is not left from
        // the previous type.
        error.clear();
        EXPECT_FALSE(parameter.CheckValue(error));
        EXPECT_NE(error, L"");
    }
}

// Each column is one typed getter or setter; "-" is one that the type does not have.
TEST_F(NumericParameterTest, HasTheTypedAccessOfItsType) {
    // The columns follow the order of the calls below: Int8, Int16, Int32, UInt8, UInt16, UInt32,
    // Float, Double. The got texts are numbers, the set texts are the bytes after each setter. All
    // zeros mean that the setter returned without storing, as for -2 in a UInt8, and "range" that
    // the type has the setter but cannot hold the number, as for 9000000 in a UInt8.
    const struct {
        LONG valueType;
        const wchar_t* value;
        const wchar_t* got;
        const wchar_t* set;
    } cases[] = {
        {ValueType::UInt8, L"200", L"- - 200 200 200 200 - 200 ", L"00 - - C8 - range - - "},
        {ValueType::UInt16, L"40000", L"- - - - 40000 40000 - 40000 ", L"0000 - - C800 409C - - - "},
        {ValueType::UInt24, L"9000000", L"- - - - - 9000000 - 9000000 ",
         L"000000 - - C80000 409C00 405489 - - "},
        {ValueType::UInt32, L"4000000000", L"- - - - - 4000000000 - 4000000000 ",
         L"00000000 - - C8000000 409C0000 40548900 - - "},
        {ValueType::Int8, L"-2", L"-2 -2 -2 - - - - -2 ", L"FE - 00 - - - - - "},
        {ValueType::Int16, L"-300", L"- -300 -300 - - - - -300 ", L"FEFF D4FE - C800 - - - - "},
        {ValueType::Int24, L"-70000", L"- - -70000 - - - - -70000 ", L"FEFFFF D4FEFF 90EEFE - - - - - "},
        {ValueType::Int32, L"-70000", L"- - -70000 - - - - -70000 ",
         L"FEFFFFFF D4FEFFFF 90EEFEFF C8000000 409C0000 - - - "},
        {ValueType::Float, L"-5", L"- - - - - - -5 -5 ", L"000000C0 000096C3 - 00004843 - - 0000C03F - "},
        {ValueType::Double, L"-5", L"- - - - - - - -5 ",
         L"00000000000000C0 0000000000C072C0 - 0000000000006940 - - 000000000000F83F 0000000000000440 "},
    };
    for (const auto& [valueType, value, got, set] : cases) {
        CBinaryBuffer buffer;
        online.SetBuffer(&buffer);
        CNumericParameter& parameter = Create(valueType);
        CValueWrapper& wrapper = *parameter.GetValueWrapper();
        std::wstring results;
        // Turns the outcome of one access into one column, so that a thrown exception does not end
        // the row.
        const auto note = [&](auto access) {
            try {
                results += access() + L" ";
            } catch (const std::range_error&) {
                results += L"range ";
            } catch (const std::exception&) {
                results += L"- ";
            }
        };
        const auto get = [&](auto getter) {
            // The cast gives all getters one notation: -5.0f from a Float is noted as "-5", like
            // an integer.
            note([&] { return std::to_wstring(static_cast<LONGLONG>((wrapper.*getter)(0))); });
        };
        Edit(parameter, value);
        get(&CValueWrapper::GetInt8);
        get(&CValueWrapper::GetInt16);
        get(&CValueWrapper::GetInt32);
        get(&CValueWrapper::GetUInt8);
        get(&CValueWrapper::GetUInt16);
        get(&CValueWrapper::GetUInt32);
        get(&CValueWrapper::GetFloat);
        get(&CValueWrapper::GetDouble);
        EXPECT_EQ(results, got) << valueType;

        results.clear();
        const auto setTo = [&](auto setter, auto number) {
            constexpr BYTE zeros[8] = {};
            // Clearing first keeps the bytes of the previous setter out of this column. Eight
            // zeros are enough for the largest type, Double.
            wrapper.SetRawData(zeros);
            note([&] {
                (wrapper.*setter)(number, 0);
                return Bytes();
            });
        };
        // The numbers are chosen to need the width of their setter: -300 does not fit an Int8, and
        // 40000 does not fit an Int16.
        setTo(&CValueWrapper::SetInt8, -2);
        setTo(&CValueWrapper::SetInt16, -300);
        setTo(&CValueWrapper::SetInt32, -70000);
        setTo(&CValueWrapper::SetUInt8, 200);
        setTo(&CValueWrapper::SetUInt16, 40000);
        setTo(&CValueWrapper::SetUInt32, 9000000);
        setTo(&CValueWrapper::SetFloat, 1.5f);
        setTo(&CValueWrapper::SetDouble, 2.5);
        EXPECT_EQ(results, set) << valueType;
    }
}

// Three neighbours of 3, 3 and 2 bytes lie in the memory without gaps, so a setter that wrote too
// many bytes would show up in the next parameter.
TEST_F(NumericParameterTest, TypedSettersTouchTheirOwnBytesOnly) {
    CNumericParameter& first = Create(ValueType::UInt24);
    CNumericParameter& second = Create(ValueType::Int24);
    CNumericParameter& third = Create(ValueType::UInt16);
    for (CNumericParameter* parameter : {&first, &second, &third}) parameter->GetValueWrapper()->SetInt8(127);
    EXPECT_EQ(Bytes(), L"7F00007F00007F00");
    // Fills just the middle three bytes; reading them back must extend the sign from 24 to 32 bits
    // to give -1 again.
    second.GetValueWrapper()->SetInt32(-1);
    EXPECT_EQ(Bytes(), L"7F0000FFFFFF7F00");
    EXPECT_EQ(second.GetValueWrapper()->GetInt32(), -1);
    // One more than the highest Int24, 8388607; the UInt24 below is likewise tried one step above
    // 0xFFFFFF. Both numbers fit the C++ type of the setter, so the wrapper itself has to refuse
    // them.
    EXPECT_THROW(second.GetValueWrapper()->SetInt32(8388608), std::range_error);
    EXPECT_THROW(first.GetValueWrapper()->SetUInt32(0x1000000), std::range_error);
    first.GetValueWrapper()->SetInt8(-1);  // ignored
    EXPECT_THROW(first.GetValueWrapper()->SetInt16(1), std::exception);
    EXPECT_THROW(second.GetValueWrapper()->GetUInt8(), std::exception);
    const BYTE raw[3] = {1, 2, 3};
    // The new Int16 takes two more bytes at the end and refuses three. The final comparison shows
    // them as 0000 and the other bytes untouched by any of the refused calls.
    EXPECT_THROW(Create(ValueType::Int16).GetValueWrapper()->SetRawData(raw, 3), std::exception);
    EXPECT_EQ(Bytes(), L"7F0000FFFFFF7F000000");
}

TEST_F(NumericParameterTest, BooleansAreOneByte) {
    CBool8Parameter parameter(L"", online, 1);
    // Upper case is accepted, and true is stored as FF.
    EXPECT_TRUE(parameter.SetFromEngineeringValue(L"TRUE", error));
    EXPECT_EQ(Bytes(), L"FF");
    // "yes" is refused and the value stays true, as the next line checks.
    EXPECT_FALSE(parameter.SetFromEngineeringValue(L"yes", error));
    EXPECT_EQ(parameter.GetEngineeringValue(), L"true");
    parameter.ApplyDefaultValue();
    const BYTE one = 1;
    // A raw byte of 1 also ends up as FF.
    parameter.SetRawData(&one);
    EXPECT_EQ(Bytes(), L"FF");

    // An edit stays when the device sends what the data set holds already.
    online.CreateWorkingCopy();
    // "0" is accepted as a text for false, beside the words.
    EXPECT_TRUE(parameter.SetFromEngineeringValue(L"0", error));
    parameter.SetRawData(parameter.GetRawData());
    EXPECT_EQ(parameter.GetEngineeringValue(), L"false");
}

TEST_F(NumericParameterTest, IndexesAreUnsignedNumbers) {
    CIndex16Parameter index(L"", online, 1);
    // The id of the array belongs to the parameter and not to its value, so the bytes below hold
    // the index alone.
    index.SetIndexedArrayId(50);
    EXPECT_EQ(index.GetIndexedArrayId(), 50);
    EXPECT_EQ(index.GetValueType(), ValueType::Index16);
    // Edited and stored like a UInt16, lowest byte first, although its value type remains Index16.
    EXPECT_EQ(Edit(index, L"258"), L"258");
    EXPECT_EQ(Bytes(), L"0201");
}
