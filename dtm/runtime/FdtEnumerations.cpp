#include "dtm/runtime/FdtEnumerations.h"

#include <span>

namespace {

// The texts of an enumeration in the order of its numbers, the first of which is `first`.
using Texts = std::span<const wchar_t* const>;

std::wstring FindText(Texts texts, LONG first, LONG value, const wchar_t* fallback = L"") {
    const LONGLONG index = LONGLONG{value} - first;
    return index >= 0 && index < static_cast<LONGLONG>(texts.size()) ? texts[index] : fallback;
}

// 0 for an unknown text.
LONG FindValue(Texts texts, std::wstring_view text) {
    for (std::size_t i = 0; i < texts.size(); ++i) {
        if (text == texts[i]) return static_cast<LONG>(i);
    }
    return 0;
}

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
constexpr Texts messageButton = Texts(messageAnswers).subspan(1);

constexpr const wchar_t* operationPhases[] = {
    L"notSupported", L"engineering", L"commissioning", L"runtime", L"service",
};

constexpr const wchar_t* userLevels[] = {L"observer", L"operator", L"maintenance", L"planningEngineer"};

constexpr const wchar_t* dataSetStates[] = {L"default", L"validModified", L"invalidModified",
                                            L"allDataLoaded"};

constexpr const wchar_t* fdtVersions[] = {L"Fdt 1.2", L"Fdt 1.2.1"};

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

}  // namespace

std::wstring CommunicationErrorToText(LONG value) {
    return FindText(communicationErrors, 1, value);
}

std::wstring MessageTypeToText(LONG value) {
    return FindText(messageTypes, 0, value, L"messageInformation");
}

std::wstring MessageButtonsToText(LONG value) {
    return FindText(messageButtons, 0, value, L"buttonsOk");
}

std::wstring MessageButtonToText(LONG value) {
    return FindText(messageButton, 0, value);
}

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

std::wstring DataTypeToText(LONG value) {
    return FindText(dataTypes, 1, value);
}

std::wstring StatusFlagToText(LONG value) {
    return FindText(statusFlags, 1, value);
}

std::wstring DeviceGraphicStateToText(LONG value) {
    return FindText(deviceGraphicStates, 0, value);
}

std::wstring DocumentClassificationToText(LONG value) {
    return FindText(documentClassifications, 0, value);
}

std::wstring CommunicationTypeToText(LONG value) {
    return FindText(communicationTypes, 0, value);
}

std::wstring LevelOfSupportToText(LONG value) {
    return FindText(levelsOfSupport, 0, value);
}
