#include "DeviceModel/ParameterFactory.h"

#include "DeviceModel/BitEnumParameter.h"
#include "DeviceModel/EnumParameter.h"
#include "DeviceModel/ModelTest.h"
#include "DeviceModel/NumericParameter.h"
#include "DeviceModel/StringParameter.h"

using ParameterFactoryTest = ModelTest;

TEST_F(ParameterFactoryTest, MakesTheTypesThatThereAre) {
    std::wstring sizes;
    for (LONG type = 0; type <= 111; ++type) {
        CPrimitiveParameter* made[] = {factory.CreateNumericParameter(type, L"", type),
                                       factory.CreateEnumParameter(type, L"", type),
                                       factory.CreateBitEnumParameter(type, L"", type),
                                       factory.CreateStringParameter(type, L"", type, 8)};
        for (CPrimitiveParameter* parameter : made) {
            if (!parameter) continue;
            EXPECT_EQ(parameter->GetValueType(), type);
            EXPECT_EQ(online.GetParameter(type), parameter);
            sizes += std::to_wstring(type) + L":" + std::to_wstring(parameter->GetSize()) + L" ";
        }
    }
    EXPECT_EQ(sizes,
              L"10:1 11:2 12:3 13:4 18:1 19:2 20:3 21:4 50:4 51:8 60:1 61:2 62:3 63:4 70:1 71:2 72:3 73:4 "
              L"80:6 81:8 82:1 83:8 ");
    EXPECT_EQ(online.GetParameterCount(), 22);
}

TEST_F(ParameterFactoryTest, MakesNamesKnown) {
    INameLookup& names = *services.GetNameLookup();
    factory.CreateNumericParameter(1, L"", ValueType::UInt8);
    EXPECT_FALSE(names.HasID(1));
    factory.CreateEnumParameter(2, L"", ValueType::Enum8);
    EXPECT_EQ(names.GetIDForName(L""), 2);
    factory.CreateStringParameter(3, L"text", ValueType::Ascii, 4);
    factory.CreateStringParameter(4, L"octets", ValueType::OctetString, 4);
    EXPECT_TRUE(names.HasName(L"text"));
    EXPECT_FALSE(names.HasName(L"octets"));
    CParameterFactory(&offline, nullptr).CreateNumericParameter(5, L"local", ValueType::UInt8);
    EXPECT_FALSE(names.HasName(L"local"));
}

TEST(ValueTypes, HaveNamesAlsoWhereThereIsNoParameter) {
    const struct {
        LONG type;
        const wchar_t* text;
    } cases[] = {
        {9, L"EUnknownValueType"},
        {10, L"EUInt8"},
        {17, L"EUInt64"},
        {25, L"EInt64"},
        {26, L"EUnknownValueType"},
        {104, L"EFFValueArray"},
        {105, L"EUnknownValueType"},
        {110, L"EBoolean"},
        {111, L"EUnknownValueType"},
    };
    for (const auto& [type, text] : cases) EXPECT_EQ(ValueTypeToText(type), text);
}
