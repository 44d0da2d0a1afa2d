/*
 * Translates the numbers of FDT enumerations into texts and back by their position in constant
 * tables. Each public function pairs a table with the number of its first entry and a fallback,
 * and leaves the search to FindText or FindValue. Both directions of an enumeration share a table
 * and a first number, so that a known value survives the way there and back; only the message
 * buttons are counted differently. Unknown input does not throw but ends in the fallback.
 */
#include "dtm/runtime/FdtEnumerations.h"

#include <span>

namespace {

// The texts of an enumeration in the order of its numbers, the first of which is `first`.
using Texts = std::span<const wchar_t* const>;

// The position is the number less `first`: a communication error of 7, counted from 1, is at index
// 6, "timeout". A number outside the table gives the fallback, which is empty unless the caller
// names one.
std::wstring FindText(Texts texts, LONG first, LONG value, const wchar_t* fallback = L"") {
    // Widened before the subtraction, because the smallest LONG less 1 would overflow in 32 bits.
    // A number below `first` gives a negative index, which the next line catches before the table
    // is read.
    const LONGLONG index = LONGLONG{value} - first;
    return index >= 0 && index < static_cast<LONGLONG>(texts.size()) ? texts[index] : fallback;
}

// The comparison is exact, upper and lower case included. The fallback is returned as it stands,
// without adding `first`, so callers pass a finished number and not a position.
LONG FindValue(Texts texts, std::wstring_view text, LONG first = 0, LONG fallback = 0) {
    for (std::size_t i = 0; i < texts.size(); ++i) {
        if (text == texts[i]) return first + static_cast<LONG>(i);
    }
    return fallback;
}

// Counted from 1, which leaves 0 free as the answer for an unknown text. As in all these tables
// the order is the numbering: a text put in the middle would shift the numbers of those behind it.
constexpr const wchar_t* communicationErrors[] = {
    L"abort",
    L"noConnection",
    L"invalidCommunicationReference",
    L"notSupportedFeature",
    L"busy",
    L"noParallelServices",
    L"timeout",
    L"noPendingRequest",
    L"dtmSpecific",
    L"unknownError",
    L"sequenceTimeExpired",
};

constexpr const wchar_t* messageTypes[] = {
    L"messageExclamation",
    L"messageInformation",
    L"messageQuestion",
    L"messageStop",
};

constexpr const wchar_t* messageButtons[] = {
    L"buttonsAbortRetryIgnore", L"buttonsOk",    L"buttonsOkCancel",
    L"buttonsRetryCancel",      L"buttonsYesNo", L"buttonsYesNoCancel",
};

// An answer is one of these too, counted from "nobutton".
constexpr const wchar_t* messageAnswers[] = {
    L"nobutton", L"buttonAbort",  L"buttonRetry", L"buttonIgnore",
    L"buttonOk", L"buttonCancel", L"buttonYes",   L"buttonNo",
};
// Leaves out "nobutton", so 0 is "buttonAbort" here but "nobutton" in the full table.
constexpr Texts messageButton = Texts(messageAnswers).subspan(1);

// "notSupported" is number 0 and also the fallback in both directions, so an unknown phase cannot
// be told from an unsupported one.
constexpr const wchar_t* operationPhases[] = {
    L"notSupported", L"engineering", L"commissioning", L"runtime", L"service",
};

constexpr const wchar_t* userLevels[] = {L"observer", L"operator", L"maintenance", L"planningEngineer"};

constexpr const wchar_t* dataSetStates[] = {L"default", L"validModified", L"invalidModified",
                                            L"allDataLoaded"};

constexpr const wchar_t* fdtVersions[] = {L"Fdt 1.2", L"Fdt 1.2.1"};

// Numbered from 1 along the rows, not down the columns: "fdtAdjustSetValue" is 1,
// "fdtAssetManagement" 2 and "fdtAuditTrail" 3.
constexpr const wchar_t* applicationIds[] = {
    L"fdtAdjustSetValue", L"fdtAssetManagement",
    L"fdtAuditTrail",     L"fdtConfiguration",
    L"fdtDiagnosis",      L"fdtForce",
    L"fdtManagement",     L"fdtObserve",
    L"fdtOfflineCompare", L"fdtOfflineParameterize",
    L"fdtOnlineCompare",  L"fdtOnlineParameterize",
    L"fdtIdentify",       L"fdtCalibration",
    L"fdtMainOperation",  L"fdtNetworkManagement",
};

// Numbered from 1 along the rows: "byte" is 1, "index" 8, "time" 15 and "dtmSpecific" 20.
constexpr const wchar_t* dataTypes[] = {
    L"byte",  L"float",       L"double",      L"int",      L"unsigned",   L"enumerator",  L"bitEnumerator",
    L"index", L"ascii",       L"packedAscii", L"password", L"bitString",  L"hexString",   L"date",
    L"time",  L"dateAndTime", L"duration",    L"binary",   L"structured", L"dtmSpecific",
};

constexpr const wchar_t* statusFlags[] = {L"ok", L"warning", L"error", L"invalid"};

constexpr const wchar_t* deviceGraphicStates[] = {L"device", L"diagnosis", L"oem"};

constexpr const wchar_t* documentClassifications[] = {
    L"help",
    L"technicalDocumentation",
    L"orderingInformation",
    L"miscellaneous",
};

constexpr const wchar_t* communicationTypes[] = {L"supported", L"required"};

constexpr const wchar_t* levelsOfSupport[] = {L"full", L"partial"};

// Used only for reading a text; an unknown one counts as "notSupported", number 0.
constexpr const wchar_t* responseStates[] = {L"notSupported", L"denied", L"systemResponse", L"ok"};

constexpr const wchar_t* documentReferenceKinds[] = {L"file", L"url", L"exe"};

constexpr const wchar_t* addressSettingModes[] = {L"allAddresses", L"openGUI"};

constexpr const wchar_t* addressingBehaviours[] = {L"openUserInterface", L"noUserInterface",
                                                   L"setNextValidAddress"};

constexpr const wchar_t* specificities[] = {L"standard", L"specific"};

// Holds the numbers 0 to 25. The class "others" is 26 and has no entry, as both directions reach
// it through their fallback.
constexpr const wchar_t* blockClasses[] = {
    L"alarm",           L"analogInput",   L"analogOutput", L"computation",
    L"contained",       L"correction",    L"device",       L"diagnostic",
    L"digitalInput",    L"digitalOutput", L"discrete",     L"discreteInput",
    L"discreteOutput",  L"dynamic",       L"frequency",    L"frequencyInput",
    L"frequencyOutput", L"hart",          L"input",        L"local",
    L"localDisplay",    L"operate",       L"output",       L"sensorCorrection",
    L"service",         L"tune"};

// TextToStatusQuality names the position of "good", 14, as a plain number, so a text added above
// "good" would make that fallback point elsewhere.
constexpr const wchar_t* statusQualities[] = {L"bad",
                                              L"badConfigurationError",
                                              L"badNotConnected",
                                              L"badDeviceFailure",
                                              L"badSensorFailure",
                                              L"badLastKnownValue",
                                              L"badCommFailure",
                                              L"badOutOfService",
                                              L"badWaitingForInitialData",
                                              L"uncertain",
                                              L"uncertainLastUsableValue",
                                              L"uncertainSensorNotAccurate",
                                              L"uncertainEUExceeded",
                                              L"uncertainSubNormal",
                                              L"good",
                                              L"goodLocalOverride"};

constexpr const wchar_t* limitStates[] = {L"none", L"low", L"high", L"constant"};

constexpr const wchar_t* lockErrors[] = {L"dtmSpecific", L"noLock", L"notLongerValid", L"outOfResources",
                                         L"invalidValue"};

constexpr const wchar_t* setAddressResults[] = {L"ok", L"failedToSet", L"failedDuplicateAddress",
                                                L"cancelled", L"dtmSpecificError"};

}  // namespace

std::wstring CommunicationErrorToText(LONG value) {
    return FindText(communicationErrors, 1, value);
}

LONG TextToCommunicationError(std::wstring_view text) {
    return FindValue(communicationErrors, text, 1, 0);
}

// An unknown number becomes "messageInformation", which is number 1 and not the first entry.
std::wstring MessageTypeToText(LONG value) {
    return FindText(messageTypes, 0, value, L"messageInformation");
}

std::wstring MessageButtonsToText(LONG value) {
    return FindText(messageButtons, 0, value, L"buttonsOk");
}

// Takes a button counted from "buttonAbort", so 3 is "buttonOk"; a number outside the table gives
// an empty text.
std::wstring MessageButtonToText(LONG value) {
    return FindText(messageButton, 0, value);
}

// Gives an answer counted from "nobutton", so "buttonOk" is 4, one more than the number
// MessageButtonToText takes for it. An unknown text is 0, the same as "nobutton".
LONG TextToMessageButton(std::wstring_view text) {
    return FindValue(messageAnswers, text);
}

std::wstring OperationPhaseToText(LONG value) {
    return FindText(operationPhases, 0, value, L"notSupported");
}

LONG TextToOperationPhase(std::wstring_view text) {
    return FindValue(operationPhases, text);
}

std::wstring UserLevelToText(LONG value) {
    return FindText(userLevels, 0, value, L"observer");
}

// An unknown text gives 0, "observer", the same level that UserLevelToText falls back to.
LONG TextToUserLevel(std::wstring_view text) {
    return FindValue(userLevels, text);
}

std::wstring DataSetStateToText(LONG value) {
    return FindText(dataSetStates, 0, value, L"default");
}

LONG TextToDataSetState(std::wstring_view text) {
    return FindValue(dataSetStates, text);
}

std::wstring FdtVersionToText(LONG value) {
    return FindText(fdtVersions, 0, value, L"Fdt 1.2");
}

std::wstring ApplicationIdToText(LONG value) {
    return FindText(applicationIds, 1, value);
}

LONG TextToApplicationId(std::wstring_view text) {
    return FindValue(applicationIds, text, 1, 0);
}

std::wstring DataTypeToText(LONG value) {
    return FindText(dataTypes, 1, value);
}

LONG TextToDataType(std::wstring_view text) {
    return FindValue(dataTypes, text, 1, 0);
}

std::wstring StatusFlagToText(LONG value) {
    return FindText(statusFlags, 1, value);
}

// An unknown text gives 1, which is "ok", whereas StatusFlagToText turns an unknown number into an
// empty text.
LONG TextToStatusFlag(std::wstring_view text) {
    return FindValue(statusFlags, text, 1, 1);
}

std::wstring DeviceGraphicStateToText(LONG value) {
    return FindText(deviceGraphicStates, 0, value);
}

LONG TextToDeviceGraphicState(std::wstring_view text) {
    return FindValue(deviceGraphicStates, text);
}

std::wstring DocumentClassificationToText(LONG value) {
    return FindText(documentClassifications, 0, value);
}

LONG TextToDocumentClassification(std::wstring_view text) {
    return FindValue(documentClassifications, text);
}

std::wstring CommunicationTypeToText(LONG value) {
    return FindText(communicationTypes, 0, value);
}

// The fallback is the second entry, "required", so an empty or misspelt text does not count as
// "supported".
LONG TextToCommunicationType(std::wstring_view text) {
    return FindValue(communicationTypes, text, 0, 1);
}

std::wstring LevelOfSupportToText(LONG value) {
    return FindText(levelsOfSupport, 0, value);
}

// Anything but the exact text "full" gives 1, "partial".
LONG TextToLevelOfSupport(std::wstring_view text) {
    return FindValue(levelsOfSupport, text, 0, 1);
}

LONG TextToResponseState(std::wstring_view text) {
    return FindValue(responseStates, text);
}

std::wstring DocumentReferenceKindToText(LONG value) {
    return FindText(documentReferenceKinds, 0, value);
}

LONG TextToDocumentReferenceKind(std::wstring_view text) {
    return FindValue(documentReferenceKinds, text);
}

std::wstring AddressSettingModeToText(LONG value) {
    return FindText(addressSettingModes, 1, value);
}

// 0 marks an unknown text, as the modes start at 1; AddressSettingModeToText turns that 0 into an
// empty text.
LONG TextToAddressSettingMode(std::wstring_view text) {
    return FindValue(addressSettingModes, text, 1, 0);
}

std::wstring AddressingBehaviourToText(LONG value) {
    return FindText(addressingBehaviours, 0, value);
}

// An unknown text gives 1, "noUserInterface", and not the first entry.
LONG TextToAddressingBehaviour(std::wstring_view text) {
    return FindValue(addressingBehaviours, text, 0, 1);
}

std::wstring SpecificityToText(LONG value) {
    return FindText(specificities, 0, value);
}

LONG TextToSpecificity(std::wstring_view text) {
    return FindValue(specificities, text, 0, 1);
}

std::wstring BlockClassToText(LONG value) {
    return FindText(blockClasses, 0, value, L"others");
}

// 26 is one past the last entry and stands for "others"; that text is not in the table either and
// gets its number from the fallback. If a class is added to the table, this number has to move
// with it.
LONG TextToBlockClass(std::wstring_view text) {
    return FindValue(blockClasses, text, 0, 26);
}

std::wstring StatusQualityToText(LONG value) {
    return FindText(statusQualities, 0, value);
}

// An unknown or empty text is read as 14, "good", whereas StatusQualityToText gives an empty text
// for an unknown number.
LONG TextToStatusQuality(std::wstring_view text) {
    return FindValue(statusQualities, text, 0, 14);
}

std::wstring LimitStateToText(LONG value) {
    return FindText(limitStates, 0, value, L"none");
}

LONG TextToLimitState(std::wstring_view text) {
    return FindValue(limitStates, text);
}

std::wstring LockErrorToText(LONG value) {
    return FindText(lockErrors, 0, value, L"dtmSpecific");
}

// An unknown text gives 0, "dtmSpecific", which is also the fallback of LockErrorToText.
LONG TextToLockError(std::wstring_view text) {
    return FindValue(lockErrors, text);
}

// Numbers outside 0 to 4 give an empty text and not "dtmSpecificError", so a caller can tell them
// apart.
std::wstring SetAddressResultToText(LONG value) {
    return FindText(setAddressResults, 0, value);
}
