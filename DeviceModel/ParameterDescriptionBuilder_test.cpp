#include "DeviceModel/ParameterDescriptionBuilder.h"

#include "DeviceModel/BitEnumParameter.h"
#include "DeviceModel/EnumParameter.h"
#include "DeviceModel/ModelTest.h"
#include "DeviceModel/NumericParameter.h"
#include "DeviceModel/StringParameter.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/LogCapture.h"

namespace {

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

class ParameterDescriptionBuilderTest : public ModelTest {
protected:
    ParameterDescriptionBuilderTest() { GetLanguageSupport().SetText(L"OPEN", L"Open <1>"); }

    std::wstring Describe(LONG id, bool enabled = true) {
        return CParameterDescriptionBuilder(online, 10).GetParameterDescription(id, enabled);
    }
    LONG GetType(LONG id) { return CParameterDescriptionBuilder(online, 10).GetParameterType(id); }

    LogCapture log{L"LOG_LEVEL_ERROR"};
};

}  // namespace

TEST_F(ParameterDescriptionBuilderTest, DescribesNumbersWithTheirLimits) {
    CNumericParameter& scaled = *factory.CreateNumericParameter(24, L"var_Deadband", ValueType::UInt16);
    scaled.SetScalingFactor(0.1);
    scaled.SetRanges({{0, 1000}});
    scaled.SetDisplayFormat(L"%3.1f");
    ASSERT_TRUE(scaled.SetFromEngineeringValue(L"6.5", error));
    EXPECT_THAT(Describe(24),
                AllOf(HasSubstr(L"tag=\"24\""), HasSubstr(L"name=\"var_Deadband\""),
                      HasSubstr(L"value=\"6.5\""), HasSubstr(L"modified=\"0\""), HasSubstr(L"enabled=\"1\""),
                      HasSubstr(L"valueType=\"EUInt16\""), HasSubstr(L"editFormat=\"%3.1f\""),
                      HasSubstr(L"<Validator type=\"numericRange_double\" min=\"0.0\" max=\"100.0\"/>")));
    EXPECT_EQ(GetType(24), CParameterDescriptionBuilder::Numeric);
    online.GetBufferAdministration()->CreateWorkingCopy();
    ASSERT_TRUE(scaled.SetFromEngineeringValue(L"7", error));
    EXPECT_THAT(Describe(24), HasSubstr(L"modified=\"1\""));

    factory.CreateNumericParameter(25, L"", ValueType::UInt8);
    EXPECT_THAT(Describe(25, false), AllOf(HasSubstr(L"type=\"numericRange\""), HasSubstr(L"enabled=\"0\"")));
}

TEST_F(ParameterDescriptionBuilderTest, ListsChoicesAndBits) {
    CEnumParameter& enumeration = *factory.CreateEnumParameter(1, L"", ValueType::Enum8);
    EXPECT_THAT(Describe(1), AllOf(Not(HasSubstr(L"Choice")), HasSubstr(L"selectedIndex=\"0\"")));
    enumeration.AddPossibleValue(4, L"OPEN", L"");
    enumeration.AddPossibleValue(9, L"OPEN", L"");
    enumeration.SetValue(9);
    EXPECT_THAT(Describe(1), AllOf(HasSubstr(L"<Choice caption=\"Open &lt;1&gt;\" tag=\"9\"/>"),
                                   HasSubstr(L"selectedIndex=\"1\"")));
    EXPECT_EQ(GetType(1), CParameterDescriptionBuilder::Enumerated);

    factory.CreateBitEnumParameter(2, L"", ValueType::BitEnum8)->AddPossibleValue(2, L"OPEN", L"");
    EXPECT_THAT(Describe(2), HasSubstr(L"value=\"2\" tooltip=\"\" status=\"ok\"/>"));
    EXPECT_EQ(GetType(2), CParameterDescriptionBuilder::BitEnumerated);

    factory.CreateStringParameter(3, L"", ValueType::OctetString, 16);
    EXPECT_THAT(Describe(3), HasSubstr(L"stringLength=\"32\""));
    EXPECT_EQ(GetType(3), CParameterDescriptionBuilder::Text);
}

TEST_F(ParameterDescriptionBuilderTest, SaysWhichValuesCanBeShown) {
    CNumericParameter& parameter = *factory.CreateNumericParameter(1, L"", ValueType::UInt8);
    parameter.SetTimeStamp(GetParameterTime() - 5);
    EXPECT_THAT(Describe(1), HasSubstr(L"available=\"1\""));
    parameter.SetTimeStamp(GetParameterTime() - 20);
    EXPECT_THAT(Describe(1), HasSubstr(L"available=\"0\""));
    parameter.SetHandling(CPrimitiveParameter::Write);
    EXPECT_THAT(Describe(1), AllOf(HasSubstr(L"available=\"1\""), HasSubstr(L"value=\"\"")));
    parameter.SetHandling(CPrimitiveParameter::Read);
    EXPECT_THAT(Describe(1), HasSubstr(L"enabled=\"0\""));
    parameter.SetTimeStamp(GetParameterTime());
    parameter.SetValueValid(false);
    EXPECT_THAT(Describe(1), HasSubstr(L"available=\"0\""));

    EXPECT_EQ(Describe(99), L"<ControlData/>");
    EXPECT_EQ(GetType(99), CParameterDescriptionBuilder::Unknown);
}
