#pragma once

#include <string>

#include "ui/framework/IInternalUpdateUI.h"

namespace ConnectionState {
enum : LONG { Connected, Disconnected, GoingOnline, GoingOffline, Aborted };
}
namespace LockState {
enum : LONG { None, DataSet, DataSetLocked, Device, DeviceLocked };
}
namespace DiagnosisState {
enum : LONG { None, Failure, FunctionalCheck, OffSpecification, MaintenanceRequired, Ok };
}

// The status bar. Any other value than those named shows the pane's quiet state.
class IStatusArea : public IInternalUpdateUI {
public:
    // The pane for messages. The controller shows there why something failed, and takes back only its own
    // text.
    virtual void SetMessageText(const std::wstring& text) = 0;
    virtual std::wstring GetMessageText() = 0;

    virtual void SetConnectionState(LONG state) = 0;
    virtual void SetDataSetState(LONG state) = 0;  // a DataSetState of dtm/runtime/FdtEnumerations.h
    virtual void SetLockState(LONG state) = 0;
    virtual void SetDiagnosisState(LONG state) = 0;
    virtual void SetCommunicating(bool communicating) = 0;  // short pauses do not show
    virtual void SetModifiedInDevice(bool modified) = 0;
    virtual void SetDirectMode(bool direct) = 0;
};
