#include "DeviceModel/StringParameter.h"

#include "DeviceModel/ModelTest.h"
#include "DeviceModel/ValueTypes.h"

namespace {

using StringParameterTest = ModelTest;

constexpr wchar_t wrongLength[] = L"##EDMERROR_ENGINEERING_VALUE_STRING_LENGTH_EXCEEDED";
constexpr wchar_t noAscii[] = L"##EDMERROR_INVALID_ASCII_STRING";
constexpr wchar_t noPackedAscii[] = L"##EDMERROR_INVALID_PACKED_ASCII_STRING";
constexpr wchar_t noBits[] = L"##EDMERROR_INVALID_BIT_STRING_FORMAT";
constexpr wchar_t noOctets[] = L"##FF_OCTET_PARAMETER_INVALID_FORMAT";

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
        CountedChanges changes;
        parameter.AddObserver(&changes);
        EXPECT_EQ(EditToBytes(parameter, text), stored);
        const bool isRefused = error == stored;
        EXPECT_EQ(changes.count, isRefused || valueType == ValueType::Ascii ? 0 : 1) << stored;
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
    CountedChanges changes;
    packed.AddObserver(&changes);
    EXPECT_TRUE(packed.SetFromEngineeringValue(L"ABC", error));  // no change
    EXPECT_EQ(changes.count, 0);
    EXPECT_THROW(packed.SetInitialValue(L"abc "), std::invalid_argument);
}
