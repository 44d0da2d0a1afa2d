#pragma once

#include <string>

#include "dtm/object/DtmState.h"
#include "platform/system/Types.h"

// What the frame and the user interfaces may see of one DTM object's condition, and the gate of its interface
// layer. Usable from any thread. Each setter publishes a change only.
class IDTMStatus {
public:
    virtual ~IDTMStatus() = default;

    // The state that is held already is no change. Throws InvalidStateTransition when the state may not
    // follow, unless forced. The info text is empty or a document that holds an fdt:CommunicationError.
    virtual void SetState(DtmState state, StateChange change = StateChange::Checked,
                          const std::wstring& info = {}) = 0;
    virtual void SetDataSetState(LONG state) = 0;  // a DataSetState (dtm/runtime/FdtEnumerations.h)
    virtual void SetIsCommunicating(bool communicating) = 0;
    virtual DtmState GetState() = 0;
    virtual LONG GetDataSetState() = 0;

    // Both answer true or throw OperationRejected.
    virtual bool VerifyOutgoingCondition(OutgoingCall call) = 0;
    virtual bool VerifyCondition(DtmOperation operation) = 0;

    // A busy DTM refuses to be released or deleted, and to give its communication back.
    virtual bool IsBusy() = 0;
    virtual void SetBusy(bool busy) = 0;

    virtual std::wstring GetTag() = 0;        // the device's name for people; it stands in every log record
    virtual std::wstring GetSystemTag() = 0;  // by which the frame knows the DTM
    virtual std::wstring GetVersionInfo() = 0;

    virtual bool IsPrivateDialogEnabled() = 0;
    virtual void CanOpenPrivateDialog(bool enabled) = 0;
    virtual LONG GetFdtVersion() = 0;  // 0 FDT 1.2, 1 FDT 1.2.1
    virtual std::wstring GetStatusText() = 0;
    virtual void SetStatusText(const std::wstring& text) = 0;
    virtual void SetIsModifiedInDevice(bool modified) = 0;
    virtual bool GetIsModifiedInDevice() = 0;
    virtual std::wstring GetLanguage() = 0;  // a locale id in decimal
};
