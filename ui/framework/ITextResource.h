#pragma once

#include <string>

#include "platform/system/Types.h"

// The framework's own texts. The DTM's language may replace each under the key "UI_TEXT_" and its number.
namespace UIText {
enum : LONG {
    Connected = 0,
    Disconnected = 1,
    ValidModified = 3,
    InvalidModified = 4,
    AllDataLoaded = 5,
    Default = 6,
    CommunicationInProgress = 7,
    DataSet = 8,
    DataSetLocked = 9,
    Device = 10,
    DeviceLocked = 11,
    Failure = 13,
    FunctionalCheck = 14,
    OffSpecification = 15,
    MaintenanceRequired = 16,
    Ok = 17,
    DiagnosisDeactivated = 18,
    UnknownValidationError = 19,
    OutsideRange = 20,         // "{min}", "{max}"
    OutsideStringLength = 21,  // "{min}", "{max}"
    NoWholeNumber = 22,
    NoFloatingNumber = 23,
    NotDivisible = 24,  // "{step}"
    ModifiedInDevice = 25,
    DirectMode = 26,
    ButtonDisabled = 27,
    ValueNotAvailable = 28,
    ValueRefreshing = 29,
    ValueModified = 30,
    Collapse = 31,
    Expand = 32,
};
}

// Every text that a user interface shows, in the DTM's present language. Nobody keeps texts beyond a change
// of the language.
class ITextResource {
public:
    virtual ~ITextResource() = default;

    // "##" and the key when the language has no text for it.
    virtual std::wstring Translate(const std::wstring& key) = 0;
    // One of UIText; English where the DTM has none.
    virtual std::wstring GetText(LONG id) = 0;
};
