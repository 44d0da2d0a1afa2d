#include "ui/framework/model/FFValueArrayParameterDescriptor.h"

#include <gtest/gtest.h>

#include "dtm/runtime/ComApartment.h"
#include "ui/framework/testing/TestDtm.h"

TEST(FFValueArrayParameterDescriptor, WritesItsElements) {
    ComApartment apartment;
    const TestDtmPtr dtm = CTestDtm::Make();
    CFFValueArrayParameterDescriptor curve(dtm.GetInterfacePtr(), 10, 1);
    EXPECT_FALSE(curve.SetFromHexText(L""));
    curve.ReadControlData(
        L"<ControlData><FFValueArray elementType='EUInt16' valueType='EFFValueArray'>"
        L"<ArrayElement index='0' value='0000'/><ArrayElement index='1' value='0000' description='End'/>"
        L"</FFValueArray></ControlData>");
    ASSERT_EQ(curve.GetElements().size(), 2U);
    EXPECT_EQ(curve.GetElements()[1].description, L"End");

    EXPECT_TRUE(curve.SetAllElements({0x0A, 0x0B}));
    EXPECT_TRUE(curve.SetFromHexText(L"0a0b0C0D"));
    EXPECT_TRUE(curve.SetElementFromHexText(1, L"0A0B"));
    const std::vector<std::wstring> written = {L"SetEngineeringValue 1 10 2;0:0A0B;1:0A0B;",
                                               L"SetEngineeringValue 1 10 2;0:0A0B;1:0C0D;",
                                               L"SetEngineeringValue 1 10 1;1:0A0B;"};
    EXPECT_EQ(dtm->calls, written);

    EXPECT_FALSE(curve.SetFromHexText(L"0A0B0C"));
    EXPECT_FALSE(curve.SetFromHexText(L"0A0B0C0X"));
    EXPECT_FALSE(curve.SetElementFromHexText(1, L"0A0"));
    EXPECT_FALSE(curve.SetElement(2, {0x0A, 0x0B}));
    EXPECT_EQ(dtm->calls, written) << "the DTM is not asked";

    dtm->refusals[10] = L"Too steep";
    EXPECT_FALSE(curve.SetElement(0, {0x0A, 0x0B}));
}
