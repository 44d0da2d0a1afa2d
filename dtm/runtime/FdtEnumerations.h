#pragma once

#include <string>
#include <string_view>

#include "platform/system/Types.h"

// The enumerated values of the FDT documents, as numbers inside the DTM and as texts in the documents. No
// converter fails: an unknown number or text gives the value that its comment names.

namespace CommunicationError {
enum : LONG {
    Abort = 1,
    NoConnection,
    InvalidCommunicationReference,
    NotSupportedFeature,
    Busy,
    NoParallelServices,
    Timeout,
    NoPendingRequest,
    DtmSpecific,
    UnknownError,
    SequenceTimeExpired,
};
}
std::wstring CommunicationErrorToText(LONG value);      // else empty
LONG TextToCommunicationError(std::wstring_view text);  // else 0

namespace MessageType {
enum : LONG { Exclamation, Information, Question, Stop };
}
std::wstring MessageTypeToText(LONG value);  // else "messageInformation"

namespace MessageButtons {
enum : LONG { AbortRetryIgnore, Ok, OkCancel, RetryCancel, YesNo, YesNoCancel };
}
std::wstring MessageButtonsToText(LONG value);  // else "buttonsOk"

// The button that is chosen beforehand. The answer to a message is numbered otherwise.
namespace MessageButton {
enum : LONG { Abort, Retry, Ignore, Ok, Cancel, Yes, No };
}
std::wstring MessageButtonToText(LONG value);  // else empty

namespace MessageAnswer {
enum : LONG { None, Abort, Retry, Ignore, Ok, Cancel, Yes, No };
}
LONG TextToMessageButton(std::wstring_view text);  // a MessageAnswer, else None

namespace OperationPhase {
enum : LONG { NotSupported, Engineering, Commissioning, Runtime, Service };
}
std::wstring OperationPhaseToText(LONG value);      // else "notSupported"
LONG TextToOperationPhase(std::wstring_view text);  // else NotSupported

namespace UserLevel {
enum : LONG { Observer, Operator, Maintenance, PlanningEngineer };
}
std::wstring UserLevelToText(LONG value);      // else "observer"
LONG TextToUserLevel(std::wstring_view text);  // else Observer

namespace DataSetState {
enum : LONG { Default, ValidModified, InvalidModified, AllDataLoaded };
}
std::wstring DataSetStateToText(LONG value);      // else "default"
LONG TextToDataSetState(std::wstring_view text);  // else Default

namespace FdtVersion {
enum : LONG { Fdt_1_2, Fdt_1_2_1 };
}
std::wstring FdtVersionToText(LONG value);  // else "Fdt 1.2"

namespace ApplicationId {
enum : LONG {
    AdjustSetValue = 1,
    AssetManagement,
    AuditTrail,
    Configuration,
    Diagnosis,
    Force,
    Management,
    Observe,
    OfflineCompare,
    OfflineParameterize,
    OnlineCompare,
    OnlineParameterize,
    Identify,
    Calibration,
    MainOperation,
    NetworkManagement,
};
}
std::wstring ApplicationIdToText(LONG value);      // else empty
LONG TextToApplicationId(std::wstring_view text);  // else 0

namespace FdtDataType {
enum : LONG {
    Byte = 1,
    Float,
    Double,
    Int,
    Unsigned,
    Enumerator,
    BitEnumerator,
    Index,
    Ascii,
    PackedAscii,
    Password,
    BitString,
    HexString,
    Date,
    Time,
    DateAndTime,
    Duration,
    Binary,
    Structured,
    DtmSpecific,
};
}
std::wstring DataTypeToText(LONG value);      // else empty
LONG TextToDataType(std::wstring_view text);  // else 0

namespace StatusFlag {
enum : LONG { Ok = 1, Warning, Error, Invalid };
}
std::wstring StatusFlagToText(LONG value);      // else empty
LONG TextToStatusFlag(std::wstring_view text);  // else Ok

namespace DeviceGraphicState {
enum : LONG { Device, Diagnosis, Oem };
}
std::wstring DeviceGraphicStateToText(LONG value);      // else empty
LONG TextToDeviceGraphicState(std::wstring_view text);  // else Device

namespace DocumentClassification {
enum : LONG { Help, TechnicalDocumentation, OrderingInformation, Miscellaneous };
}
std::wstring DocumentClassificationToText(LONG value);      // else empty
LONG TextToDocumentClassification(std::wstring_view text);  // else Help

namespace CommunicationType {
enum : LONG { Supported, Required };
}
std::wstring CommunicationTypeToText(LONG value);      // else empty
LONG TextToCommunicationType(std::wstring_view text);  // else Required

namespace LevelOfSupport {
enum : LONG { Full, Partial };
}
std::wstring LevelOfSupportToText(LONG value);      // else empty
LONG TextToLevelOfSupport(std::wstring_view text);  // else Partial

// --- those that only travel in documents: their numbers are the places in the tables of the source ---

LONG TextToResponseState(std::wstring_view text);  // from 0, else 0

std::wstring DocumentReferenceKindToText(LONG value);  // from 0, else empty
LONG TextToDocumentReferenceKind(std::wstring_view text);
std::wstring AddressSettingModeToText(LONG value);  // from 1, else empty
LONG TextToAddressSettingMode(std::wstring_view text);
std::wstring AddressingBehaviourToText(LONG value);      // from 0, else empty
LONG TextToAddressingBehaviour(std::wstring_view text);  // else 1
std::wstring SpecificityToText(LONG value);              // from 0, else empty
LONG TextToSpecificity(std::wstring_view text);          // else 1
std::wstring BlockClassToText(LONG value);               // from 0, else "others"
LONG TextToBlockClass(std::wstring_view text);           // else 26
std::wstring StatusQualityToText(LONG value);            // from 0, else empty
LONG TextToStatusQuality(std::wstring_view text);        // else 14, "good"
std::wstring LimitStateToText(LONG value);               // from 0, else "none"
LONG TextToLimitState(std::wstring_view text);
std::wstring LockErrorToText(LONG value);  // from 0, else "dtmSpecific"
LONG TextToLockError(std::wstring_view text);
std::wstring SetAddressResultToText(LONG value);  // from 0, else empty
