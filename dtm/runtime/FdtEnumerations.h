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
std::wstring CommunicationErrorToText(LONG value);  // else empty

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
std::wstring ApplicationIdToText(LONG value);  // else empty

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
std::wstring DataTypeToText(LONG value);  // else empty

namespace StatusFlag {
enum : LONG { Ok = 1, Warning, Error, Invalid };
}
std::wstring StatusFlagToText(LONG value);  // else empty

namespace DeviceGraphicState {
enum : LONG { Device, Diagnosis, Oem };
}
std::wstring DeviceGraphicStateToText(LONG value);  // else empty

namespace DocumentClassification {
enum : LONG { Help, TechnicalDocumentation, OrderingInformation, Miscellaneous };
}
std::wstring DocumentClassificationToText(LONG value);  // else empty

namespace CommunicationType {
enum : LONG { Supported, Required };
}
std::wstring CommunicationTypeToText(LONG value);  // else empty

namespace LevelOfSupport {
enum : LONG { Full, Partial };
}
std::wstring LevelOfSupportToText(LONG value);  // else empty
