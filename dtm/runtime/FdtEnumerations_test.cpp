/*
 * Checks the converters in three passes: named constants to their texts, texts to bare numbers,
 * and numbers outside the enumerations to their fallbacks. The bare numbers in the second pass pin
 * the values themselves, so a constant and its table cannot shift together unnoticed. The tests
 * share no state and may run in any order.
 */
#include "dtm/runtime/FdtEnumerations.h"

#include <gtest/gtest.h>

namespace {

// The last member of each enumeration shows that none is missing in between.
TEST(FdtEnumerations, MatchTheirTexts) {
    // This enumeration counts from 1, so its first member is checked as well as its last: a table
    // read from 0 would be off by one at both ends.
    EXPECT_EQ(CommunicationErrorToText(CommunicationError::Abort), L"abort");
    EXPECT_EQ(CommunicationErrorToText(CommunicationError::SequenceTimeExpired), L"sequenceTimeExpired");
    EXPECT_EQ(MessageTypeToText(MessageType::Stop), L"messageStop");
    EXPECT_EQ(MessageButtonsToText(MessageButtons::YesNoCancel), L"buttonsYesNoCancel");
    EXPECT_EQ(MessageButtonToText(MessageButton::Abort), L"buttonAbort");
    EXPECT_EQ(MessageButtonToText(MessageButton::No), L"buttonNo");
    // The same text has two numbers: buttonNo is 6 as a MessageButton but 7 as a MessageAnswer,
    // because None takes the 0 there. Mixing up the two enumerations would turn No into Yes.
    EXPECT_EQ(TextToMessageButton(L"buttonNo"), MessageAnswer::No);
    EXPECT_EQ(OperationPhaseToText(OperationPhase::Service), L"service");
    EXPECT_EQ(UserLevelToText(UserLevel::PlanningEngineer), L"planningEngineer");
    EXPECT_EQ(DataSetStateToText(DataSetState::AllDataLoaded), L"allDataLoaded");
    EXPECT_EQ(FdtVersionToText(FdtVersion::Fdt_1_2_1), L"Fdt 1.2.1");
    // The texts of the applications carry a prefix that the constants lack.
    EXPECT_EQ(ApplicationIdToText(ApplicationId::NetworkManagement), L"fdtNetworkManagement");
    EXPECT_EQ(DataTypeToText(FdtDataType::DtmSpecific), L"dtmSpecific");
    EXPECT_EQ(StatusFlagToText(StatusFlag::Invalid), L"invalid");
    EXPECT_EQ(DeviceGraphicStateToText(DeviceGraphicState::Oem), L"oem");
    EXPECT_EQ(DocumentClassificationToText(DocumentClassification::Miscellaneous), L"miscellaneous");
    EXPECT_EQ(CommunicationTypeToText(CommunicationType::Required), L"required");
    EXPECT_EQ(LevelOfSupportToText(LevelOfSupport::Partial), L"partial");

    // The way back uses last members too, since their numbers differ from the fallback 0. A text
    // that was not found could not pass for a match.
    EXPECT_EQ(TextToOperationPhase(L"service"), OperationPhase::Service);
    EXPECT_EQ(TextToUserLevel(L"planningEngineer"), UserLevel::PlanningEngineer);
    EXPECT_EQ(TextToDataSetState(L"allDataLoaded"), DataSetState::AllDataLoaded);
}

// Each row holds a converter, a known text, its number and the result for an unknown text. The
// number must differ from the fallback, or the row would prove nothing: "required" gives 1, which
// is also what TextToCommunicationType gives for an unknown text, so that row uses "supported"
// with 0.
TEST(FdtEnumerations, HaveANumberForEveryText) {
    const struct {
        LONG (*toValue)(std::wstring_view text);
        const wchar_t* last;
        LONG value;
        LONG otherwise;
    } cases[] = {
        {&TextToCommunicationError, L"sequenceTimeExpired", 11, 0},
        {&TextToApplicationId, L"fdtNetworkManagement", 16, 0},
        {&TextToDataType, L"dtmSpecific", 20, 0},
        {&TextToStatusFlag, L"invalid", 4, 1},
        {&TextToDeviceGraphicState, L"oem", 2, 0},
        {&TextToDocumentClassification, L"miscellaneous", 3, 0},
        {&TextToCommunicationType, L"supported", 0, 1},
        {&TextToLevelOfSupport, L"full", 0, 1},
        {&TextToResponseState, L"ok", 3, 0},
        {&TextToDocumentReferenceKind, L"exe", 2, 0},
        {&TextToAddressSettingMode, L"openGUI", 2, 0},
        {&TextToAddressingBehaviour, L"setNextValidAddress", 2, 1},
        {&TextToSpecificity, L"standard", 0, 1},
        {&TextToBlockClass, L"tune", 25, 26},
        {&TextToStatusQuality, L"goodLocalOverride", 15, 14},
        {&TextToLimitState, L"constant", 3, 0},
        {&TextToLockError, L"invalidValue", 4, 0},
    };
    // The text is added to each failure because it is what tells the rows apart.
    for (const auto& [toValue, last, value, otherwise] : cases) {
        EXPECT_EQ(toValue(last), value) << last;
        EXPECT_EQ(toValue(L"?"), otherwise) << last;
    }
    // Here the fallback numbers 26 and 14 are shown to have texts of their own.
    EXPECT_EQ(BlockClassToText(26), L"others");
    EXPECT_EQ(StatusQualityToText(14), L"good");
    EXPECT_EQ(AddressSettingModeToText(1), L"allAddresses");
    EXPECT_EQ(SetAddressResultToText(4), L"dtmSpecificError");
}

TEST(FdtEnumerations, HaveATextForEveryNumber) {
    // The ends of the 32-bit range and the nearest misses: -1 lies below every enumeration, and 21
    // is one past DtmSpecific, the highest number of the data types. The lowest value is written
    // as a difference because 2147483648 does not fit an int, and the list needs one type
    // throughout.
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
    // Zero stands apart from the loop because it is a valid number wherever counting starts at 0;
    // communication errors start at 1.
    EXPECT_EQ(CommunicationErrorToText(0), L"");
    // Upper and lower case count: only "buttonNo" is the text of that button.
    EXPECT_EQ(TextToMessageButton(L"ButtonNo"), MessageAnswer::None);
    EXPECT_EQ(TextToUserLevel(L"?"), UserLevel::Observer);
}

}  // namespace
