#include "ui/framework/model/ParameterDescriptionFactory.h"

#include <gtest/gtest.h>

#include "dtm/runtime/ComApartment.h"
#include "ui/framework/model/TypedParameterDescriptors.h"
#include "ui/framework/testing/TestDtm.h"

namespace {

class ParameterDescriptionFactoryTest : public testing::Test {
protected:
    // Describes the parameter 10 by these attributes and elements.
    template <class T = IParameterDescription>
    T* Describe(const std::wstring& attributes, const std::wstring& elements = {}) {
        dtm->viewData =
            L"<ViewData><ControlData tag='10' " + attributes + L">" + elements + L"</ControlData></ViewData>";
        return dynamic_cast<T*>(factory.GetDescription(2, 10));
    }

    ComApartment apartment;
    TestDtmPtr dtm = CTestDtm::Make();
    CParameterDescriptionFactory factory{dtm.GetInterfacePtr()};
};

TEST_F(ParameterDescriptionFactoryTest, KeepsOneDescriptionUpToDate) {
    IParameterDescription* const speed = Describe(
        L"label='Speed' name='var_Speed' value='50' unit='%' tooltip='Of the motor' valueType='EUInt8'");
    ASSERT_TRUE(speed);
    EXPECT_EQ(speed->GetLabel(), L"Speed");
    EXPECT_EQ(speed->GetName(), L"var_Speed");
    EXPECT_EQ(speed->GetTooltip(), L"Of the motor");
    EXPECT_EQ(speed->GetUnit(), L"%");
    EXPECT_EQ(speed->GetValueType(), 10);

    EXPECT_EQ(Describe(L"label='Speed' value='60' valueType='EUInt8'"), speed);
    EXPECT_EQ(speed->GetValue(), L"60");
    EXPECT_EQ(speed->GetTooltip(), L"");

    dtm->failures[L"GetParameterDescription"] = L"Gone";
    EXPECT_THROW(factory.GetDescription(2, 10), _com_error);
    EXPECT_EQ(speed->GetValue(), L"60");
}

TEST_F(ParameterDescriptionFactoryTest, HasNoneOfWhatTheDtmDoesNotDescribe) {
    EXPECT_EQ(factory.GetDescription(2, 11), nullptr);
    EXPECT_EQ(Describe(L"value='1.4.2024' valueType='ECustomDate'"), nullptr);
    EXPECT_TRUE(Describe(L"value='5' valueType='EUInt8'")) << "it is asked for anew each time";
}

TEST_F(ParameterDescriptionFactoryTest, TellsLimits) {
    const auto torque = Describe<CNumericParameterDescriptor>(L"min='0.5' max='60' valueType='EInt24'");
    ASSERT_TRUE(torque);
    EXPECT_EQ(torque->GetMin() + L" " + torque->GetMax(), L"0.5 60");
    EXPECT_EQ(torque->GetValueSize(), 3);
}

TEST_F(ParameterDescriptionFactoryTest, TellsTheLengthOfTexts) {
    const auto tag = Describe<CStringParameterDescriptor>(L"stringLength='32' valueType='EPackedAscii'");
    ASSERT_TRUE(tag);
    EXPECT_EQ(tag->GetStringLength(), 32);
    EXPECT_TRUE(tag->IsPackedAscii());
    Describe(L"stringLength='32 ' valueType='EAscii'");
    EXPECT_EQ(tag->GetStringLength(), -1);
    EXPECT_FALSE(tag->IsPackedAscii());
}

TEST_F(ParameterDescriptionFactoryTest, NamesChoicesUpToTheFirstThatCannotBeRead) {
    const auto reaction = Describe<CEnumParameterDescriptor>(
        L"value='3' valueType='EEnum8'",
        L"<ChoiceCollection><Choice caption='Stop' tag='1'/><Choice caption='Open' tag='3'/>"
        L"<Choice caption='Close' tooltip='All the way' tag='3'/><Choice caption='?' tag='x'/>"
        L"<Choice caption='Lost' tag='4'/></ChoiceCollection>");
    ASSERT_TRUE(reaction);
    EXPECT_EQ(reaction->GetChoices().size(), 3U);
    EXPECT_EQ(reaction->GetCurrentIndex(), 1);
    EXPECT_EQ(reaction->GetCurrentCaption(), L"Close") << "the last one with this tag";
    EXPECT_EQ(reaction->GetCurrentTooltip(), L"All the way");
    EXPECT_EQ(reaction->GetCaption(7), L"");
}

TEST_F(ParameterDescriptionFactoryTest, NamesBits) {
    const std::wstring good = L"<BitEnumerator label='Local' tooltip='At the device' value='2'/>";
    EXPECT_THROW(Describe(L"value='2' valueType='EBitEnum8'",
                          L"<BitEnumeratorList>" + good + L"<BitEnumerator label='?'/></BitEnumeratorList>"),
                 std::exception);
    const auto released = Describe<CBitEnumParameterDescriptor>(
        L"value='2' valueType='EBitEnum8'", L"<BitEnumeratorList>" + good + L"</BitEnumeratorList>");
    ASSERT_TRUE(released);
    EXPECT_EQ(released->GetCaption(2), L"Local");
    EXPECT_EQ(released->GetCurrentTooltip(), L"At the device");
}

TEST_F(ParameterDescriptionFactoryTest, TakesDatesApart) {
    const auto service = Describe<CDateOrTimeParameterDescriptor>(L"value='2009-7-15' valueType='EDate'");
    ASSERT_TRUE(service);
    Describe(L"value='15.07.2010' valueType='EDate'");
    EXPECT_EQ(service->GetParts().year, 2009);
    EXPECT_EQ(service->GetParts().month, 7);
    EXPECT_EQ(service->GetParts().day, 15);

    service->ReadControlData(
        L"<ControlData value='2010-01-02 03:04:05.006 1 0' valueType='EFFDateAndTime'/>");
    EXPECT_EQ(service->GetParts().hour, 3);
    EXPECT_EQ(service->GetParts().part1, 6);
    EXPECT_EQ(service->GetParts().flag1, 1);
    service->ReadControlData(L"<ControlData value='-12345678901 ms' valueType='EFFTimeValue'/>");
    EXPECT_EQ(service->GetParts().timeValue, -12345678901);
}

}  // namespace
