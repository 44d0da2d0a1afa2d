#include "DeviceModel/StringParameter.h"

#include "DeviceModel/CustomDateParameter.h"
#include "DeviceModel/DateParameter.h"
#include "DeviceModel/ModelTest.h"
#include "DeviceModel/TimeParameter.h"
#include "DeviceModel/ValueTypes.h"

namespace {

class StringParameterTest : public ModelTest {
protected:
    // What the text reads as after it was edited in, and its bytes; the reason when it was refused.
    std::wstring Edit(CPrimitiveParameter& parameter, const std::wstring& text) {
        const std::wstring before = Bytes();
        if (parameter.SetFromEngineeringValue(text, error))
            return parameter.GetEngineeringValue() + L"=" + Bytes();
        EXPECT_EQ(Bytes(), before);
        return error;
    }
};

constexpr wchar_t wrongLength[] = L"##EDMERROR_ENGINEERING_VALUE_STRING_LENGTH_EXCEEDED";
constexpr wchar_t noAscii[] = L"##EDMERROR_INVALID_ASCII_STRING";
constexpr wchar_t noPackedAscii[] = L"##EDMERROR_INVALID_PACKED_ASCII_STRING";
constexpr wchar_t noBits[] = L"##EDMERROR_INVALID_BIT_STRING_FORMAT";
constexpr wchar_t noOctets[] = L"##FF_OCTET_PARAMETER_INVALID_FORMAT";
constexpr wchar_t noDate[] = L"##DATEPARAMETER_INVALID_DATE_FORMAT";
constexpr wchar_t noTime[] = L"##TIMEPARAMETER_INVALID_TIME_FORMAT";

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
        {ValueType::Ascii, 4, L"ABCDE", wrongLength},
        {ValueType::Ascii, 4, L"\u20ac", noAscii},
        {ValueType::PackedAscii, 8, L"abc", L"ABC=0420E0820820"},
        {ValueType::PackedAscii, 8, L"VALVE-7_", L"VALVE-7_=58131616DDDF"},
        {ValueType::PackedAscii, 8, L" ", L" =820820820820"},
        {ValueType::PackedAscii, 8, L"ABCDEFGHI", wrongLength},
        {ValueType::PackedAscii, 8, L"a`b", noPackedAscii},
        {ValueType::BitString, 16, L"1000000000000001", L"1000000000000001=8001"},
        {ValueType::BitString, 16, L"0000110101000000", L"0000110101000000=0D40"},
        {ValueType::BitString, 16, L"1", wrongLength},
        {ValueType::BitString, 16, L"1000000000000002", noBits},
        {ValueType::OctetString, 2, L"ab12", L"AB12=AB12"},
        {ValueType::OctetString, 2, L"ABC", wrongLength},
        {ValueType::OctetString, 2, L"GG00", noOctets},
    };
    for (const auto& [valueType, length, text, stored] : cases) {
        CBinaryBuffer buffer;
        online.SetBuffer(&buffer);
        CStringParameter& parameter = *factory.CreateStringParameter(valueType, L"", valueType, length);
        parameter.AddUpdater(nullptr);
        parameter.EnableUpdaters(false);
        EXPECT_EQ(Edit(parameter, text), stored);
        const bool isRefused = error == stored;
        EXPECT_EQ(notifications.Take().size(), isRefused || valueType == ValueType::Ascii ? 0u : 1u) << text;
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
    EXPECT_EQ(Edit(date, L"2155-02-31"), L"2155-02-31=1F02FF");
    for (const wchar_t* text : {L"1899-12-31", L"2156-01-01", L"2009-13-01", L"17.03.2009", L"2009-01-257",
                                L"2009-01-4294967297", L""}) {
        EXPECT_EQ(Edit(date, text), noDate);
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
        {DateAndTime, L"2163-06-06 23:59:59.999", L"2163-06-06 23:59:59.999=FF5B2605FFFF"},
        {DateAndTime, L"1983-12-31 23:59:59.999", noTime},
        {DateAndTime, L"1984-01-01 24:00:00.000", noTime},
        {DateAndTime, L"1984-01-01 00:00:00.1000", noTime},
        {DateAndTime, L"2163-06-07 00:00:00.000", noTime},
        {DateAndTime, L"1984-02-30 00:00:00.000", noTime},
        {TimeOfDay, L"13:05:00.250", L"13:05:00.250=5AB1CE020000"},
        {Duration, L"3Days-13:05:00.250", L"3Days-13:05:00.250=5AB1CE020300"},
        {Duration, L"70000Days-00:00:00.000", noTime},
        {Duration, L"-1Days-00:00:00.000", noTime},
    };
    for (const auto& [mode, text, stored] : cases) {
        CBinaryBuffer buffer;
        online.SetBuffer(&buffer);
        CTimeParameter time(L"", online, 1, mode);
        EXPECT_EQ(Edit(time, text), stored);
    }
    // A device may count beyond a day.
    CTimeParameter time(L"", offline, 1, TimeOfDay);
    time.GetValueWrapper()->SetMilliseconds(90000000);
    EXPECT_EQ(time.GetEngineeringValue(), L"25:00:00.000");
    CTimeParameter date(L"", offline, 2, DateAndTime);
    date.GetValueWrapper()->SetMilliseconds(90000000);
    EXPECT_EQ(date.GetEngineeringValue(), L"1984-01-02 01:00:00.000");
}

TEST_F(StringParameterTest, CountsDaysFromADateOfTheDevice) {
    using namespace std::chrono;
    CCustomDateParameter shortCount(L"", online, 1, year(2000) / March / 1, false);
    EXPECT_EQ(Edit(shortCount, L"2000-04-30"), L"2000-04-30=3C00");
    for (const wchar_t* text : {L"1999-12-31", L"2000-02-29", L"2001-02-29", L"2000-04-300"}) {
        EXPECT_EQ(Edit(shortCount, text), L"TODO");
    }
    for (const wchar_t* text : {L"2179-08-06", L"x"}) EXPECT_EQ(Edit(shortCount, text), noTime);
    CCustomDateParameter longCount(L"", online, 2, year(2000) / March / 1, true);
    EXPECT_EQ(Edit(longCount, L"2179-08-06"), L"2179-08-06=3C0000000100");
}
