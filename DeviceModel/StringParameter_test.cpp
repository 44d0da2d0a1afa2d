#include "DeviceModel/StringParameter.h"

#include "DeviceModel/CustomDateParameter.h"
#include "DeviceModel/DateParameter.h"
#include "DeviceModel/ModelTest.h"
#include "DeviceModel/TimeParameter.h"
#include "DeviceModel/ValueTypes.h"

namespace {

class StringParameterTest : public ModelTest {
protected:
    // What the text reads as after it was edited in, and its bytes; "refused" when it was.
    std::wstring Edit(CPrimitiveParameter& parameter, const std::wstring& text) {
        const std::wstring before = Bytes();
        if (parameter.SetFromEngineeringValue(text, error))
            return parameter.GetEngineeringValue() + L"=" + Bytes();
        EXPECT_EQ(Bytes(), before);
        return L"refused";
    }
};

}  // namespace

TEST_F(StringParameterTest, StoresTextsInTheirEncoding) {
    const struct {
        LONG valueType;
        ULONG length;
        const wchar_t* text;
        const wchar_t* stored;
    } cases[] = {
        {ValueType::Ascii, 4, L"AB", L"AB=41420000"},
        {ValueType::Ascii, 4, L"\u00e4bcd", L"\u00e4bcd=E4626364"},
        {ValueType::Ascii, 4, L"ABCDE", L"refused"},
        {ValueType::Ascii, 4, L"\u20ac", L"refused"},
        {ValueType::PackedAscii, 8, L"abc", L"ABC=0420E0820820"},
        {ValueType::PackedAscii, 8, L"ABCDEFGHI", L"refused"},
        {ValueType::PackedAscii, 8, L"a`b", L"refused"},
        {ValueType::BitString, 16, L"1000000000000001", L"1000000000000001=8001"},
        {ValueType::BitString, 16, L"1", L"refused"},
        {ValueType::BitString, 16, L"1000000000000002", L"refused"},
        {ValueType::OctetString, 2, L"ab12", L"AB12=AB12"},
        {ValueType::OctetString, 2, L"ABC", L"refused"},
        {ValueType::OctetString, 2, L"GG00", L"refused"},
    };
    for (const auto& [valueType, length, text, stored] : cases) {
        CBinaryBuffer buffer;
        online.SetBuffer(&buffer);
        EXPECT_EQ(Edit(*factory.CreateStringParameter(valueType, L"", valueType, length), text), stored);
    }
}

TEST_F(StringParameterTest, WritesNothingOutsideItsBytes) {
    CStringParameter& text = *factory.CreateStringParameter(1, L"", ValueType::Ascii, 2);
    CStringParameter& packed = *factory.CreateStringParameter(2, L"", ValueType::PackedAscii, 4);
    factory.CreateStringParameter(3, L"", ValueType::Ascii, 2)->SetFromEngineeringValue(L"ZZ", error);
    text.GetValueWrapper()->SetString(L"too long");
    packed.GetValueWrapper()->SetString(L"TOO LONG");
    EXPECT_EQ(Bytes(), L"746F50F3E05A5A");
    EXPECT_THROW(factory.CreateStringParameter(4, L"", ValueType::PackedAscii, 10), std::range_error);
}

TEST_F(StringParameterTest, ReadsWhatADeviceSends) {
    CStringParameter& text = *factory.CreateStringParameter(1, L"", ValueType::Ascii, 4);
    online.SetParameterRawData(1, reinterpret_cast<const BYTE*>("A\xFF\x01"));
    EXPECT_EQ(text.GetEngineeringValue(), L"A\x01");
    CStringParameter& packed = *factory.CreateStringParameter(2, L"", ValueType::PackedAscii, 4);
    EXPECT_EQ(packed.GetEngineeringValue(), L"????");
    packed.SetFromEngineeringValue(L"abc", error);
    notifications.Take();
    packed.AddUpdater(nullptr);
    packed.EnableUpdaters(false);
    EXPECT_TRUE(packed.SetFromEngineeringValue(L"ABC", error));  // no change
    EXPECT_TRUE(notifications.Take().empty());
    EXPECT_THROW(packed.SetInitialValue(L"abc "), std::invalid_argument);
}

TEST_F(StringParameterTest, StoresDates) {
    CDateParameter date(L"", online, 1);
    date.ApplyDefaultValue();
    EXPECT_EQ(date.GetEngineeringValue(), L"2000-01-01");
    EXPECT_EQ(Edit(date, L"2009-3-17x"), L"2009-03-17=11036D");
    for (const wchar_t* text :
         {L"1899-12-31", L"2156-01-01", L"2009-13-01", L"17.03.2009", L"2009-01-257", L""}) {
        EXPECT_EQ(Edit(date, text), text == std::wstring(L"2009-01-257") ? L"2009-01-25=19016D" : L"refused");
    }
}

TEST_F(StringParameterTest, StoresTimes) {
    using enum CTimeParameter::Mode;
    const struct {
        CTimeParameter::Mode mode;
        const wchar_t* text;
        const wchar_t* stored;
    } cases[] = {
        {DateAndTime, L"1984-01-02 13:05:00.250", L"1984-01-02 13:05:00.250=5AB1CE020100"},
        {DateAndTime, L"1983-12-31 23:59:59.999", L"refused"},
        {DateAndTime, L"1984-01-01 24:00:00.000", L"refused"},
        {DateAndTime, L"2163-06-07 00:00:00.000", L"refused"},
        {DateAndTime, L"1984-02-30 00:00:00.000", L"refused"},
        {TimeOfDay, L"13:05:00.250", L"13:05:00.250=5AB1CE020000"},
        {Duration, L"3Days-13:05:00.250", L"3Days-13:05:00.250=5AB1CE020300"},
        {Duration, L"70000Days-00:00:00.000", L"refused"},
        {Duration, L"-1Days-00:00:00.000", L"refused"},
    };
    for (const auto& [mode, text, stored] : cases) {
        CBinaryBuffer buffer;
        online.SetBuffer(&buffer);
        CTimeParameter time(L"", online, 1, mode);
        EXPECT_EQ(Edit(time, text), stored);
    }
}

TEST_F(StringParameterTest, CountsDaysFromADateOfTheDevice) {
    using namespace std::chrono;
    constexpr sys_days firstDay = year(2000) / January / 1;
    CCustomDateParameter shortCount(L"", online, 1, firstDay, false);
    EXPECT_EQ(Edit(shortCount, L"2000-03-01"), L"2000-03-01=3C00");
    for (const wchar_t* text : {L"1999-12-31", L"2000-02-30", L"2179-06-07", L"x"}) {
        EXPECT_EQ(Edit(shortCount, text), L"refused");
    }
    CCustomDateParameter longCount(L"", online, 2, firstDay, true);
    EXPECT_EQ(Edit(longCount, L"2179-06-07"), L"2179-06-07=3C0000000100");
}
