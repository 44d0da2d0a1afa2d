#include "dtm/runtime/FdtEnumerations.h"

#include <gtest/gtest.h>

namespace {

// The last member of each enumeration shows that none is missing in between.
TEST(FdtEnumerations, MatchTheirTexts) {
    EXPECT_EQ(CommunicationErrorToText(CommunicationError::Abort), L"abort");
    EXPECT_EQ(CommunicationErrorToText(CommunicationError::SequenceTimeExpired), L"sequenceTimeExpired");
    EXPECT_EQ(MessageTypeToText(MessageType::Stop), L"messageStop");
    EXPECT_EQ(MessageButtonsToText(MessageButtons::YesNoCancel), L"buttonsYesNoCancel");
    EXPECT_EQ(MessageButtonToText(MessageButton::Abort), L"buttonAbort");
    EXPECT_EQ(MessageButtonToText(MessageButton::No), L"buttonNo");
    EXPECT_EQ(TextToMessageButton(L"buttonNo"), MessageAnswer::No);
    EXPECT_EQ(OperationPhaseToText(OperationPhase::Service), L"service");
    EXPECT_EQ(UserLevelToText(UserLevel::PlanningEngineer), L"planningEngineer");
    EXPECT_EQ(DataSetStateToText(DataSetState::AllDataLoaded), L"allDataLoaded");
    EXPECT_EQ(FdtVersionToText(FdtVersion::Fdt_1_2_1), L"Fdt 1.2.1");
    EXPECT_EQ(ApplicationIdToText(ApplicationId::NetworkManagement), L"fdtNetworkManagement");
    EXPECT_EQ(DataTypeToText(FdtDataType::DtmSpecific), L"dtmSpecific");
    EXPECT_EQ(StatusFlagToText(StatusFlag::Invalid), L"invalid");
    EXPECT_EQ(DeviceGraphicStateToText(DeviceGraphicState::Oem), L"oem");
    EXPECT_EQ(DocumentClassificationToText(DocumentClassification::Miscellaneous), L"miscellaneous");
    EXPECT_EQ(CommunicationTypeToText(CommunicationType::Required), L"required");
    EXPECT_EQ(LevelOfSupportToText(LevelOfSupport::Partial), L"partial");

    EXPECT_EQ(TextToOperationPhase(L"service"), OperationPhase::Service);
    EXPECT_EQ(TextToUserLevel(L"planningEngineer"), UserLevel::PlanningEngineer);
    EXPECT_EQ(TextToDataSetState(L"allDataLoaded"), DataSetState::AllDataLoaded);
}

TEST(FdtEnumerations, HaveATextForEveryNumber) {
    for (const LONG value : {-2147483647 - 1, -1, 21, 2147483647}) {
        SCOPED_TRACE(value);
        EXPECT_EQ(CommunicationErrorToText(value), L"");
        EXPECT_EQ(MessageTypeToText(value), L"messageInformation");
        EXPECT_EQ(MessageButtonsToText(value), L"buttonsOk");
        EXPECT_EQ(MessageButtonToText(value), L"");
        EXPECT_EQ(OperationPhaseToText(value), L"notSupported");
        EXPECT_EQ(UserLevelToText(value), L"observer");
        EXPECT_EQ(DataSetStateToText(value), L"default");
        EXPECT_EQ(FdtVersionToText(value), L"Fdt 1.2");
        EXPECT_EQ(DataTypeToText(value), L"");
    }
    EXPECT_EQ(CommunicationErrorToText(0), L"");
    EXPECT_EQ(TextToMessageButton(L"ButtonNo"), MessageAnswer::None);
    EXPECT_EQ(TextToUserLevel(L"?"), UserLevel::Observer);
}

}  // namespace
