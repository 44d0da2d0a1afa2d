#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "dtm/runtime/Handles.h"
#include "interfaces/ActuatorParameters.h"
#include "platform/com/Variant.h"
#include "platform/system/Clock.h"

enum class CommandKind : LONG {
    None = -1,  // the worker is idle
    Upload = 0,
    Download = 1,
    EditSession = 3,
    Documentation = 4,
    Method = 5,
    TakeParentChannel = 6,
    DropParentChannel = 7,
    CloseConnection = 8,
    UploadDatalogger = 9,
    ResetDatalogger = 10,
    DataloggerFileName = 11,
    UploadEeprom = 12,
    EepromFileName = 13,
    CheckActuatorType = 14,
};

// What a user interface asks for in an edit session; others may come, too.
namespace EditCode {
inline constexpr LONG Start = 0;
inline constexpr LONG CancelConsistencyUpload = 1;  // with the text of that name
inline constexpr LONG Apply = 2;
inline constexpr LONG Discard = 3;
inline constexpr LONG Read = 4;
inline constexpr LONG Write = 5;
inline constexpr LONG DropReads = 6;
inline constexpr LONG DropWrites = 7;
inline constexpr LONG Print = 8;
inline constexpr LONG StoreUserDocumentation = 9;
inline constexpr LONG Report = 11;  // an audit-trail entry
inline constexpr LONG PreEditActions = 12;
inline constexpr LONG PostEditActions = 13;
inline constexpr LONG WriteList = 14;
}  // namespace EditCode

// The data set that the requesting user interface works on. None counts as the online one.
namespace EditContext {
inline constexpr LONG None = 0;
inline constexpr LONG Offline = 1;
inline constexpr LONG Online = 2;
inline constexpr LONG UserParameters = 10;

constexpr bool IsOnline(LONG context) {
    return context == None || context == Online;
}
}  // namespace EditContext

// The documentation of one function: the frame's call waits for it, the worker makes it.
struct DocumentationJob {
    std::wstring functionCall;
    std::wstring result;                         // read after `done` alone
    EventHandle done{EventHandle::ManualReset};  // set however the request ends
};

// A job for the command worker. Fields that its kind does not need are empty.
struct CommandRequest {
    explicit CommandRequest(CommandKind kind) : kind(kind) {}
    CommandRequest(const CommandRequest&) = delete;
    CommandRequest& operator=(const CommandRequest&) = delete;
    ~CommandRequest() {
        if (unserved) unserved(*this);
    }

    bool IsEdit(LONG wanted) const { return kind == CommandKind::EditSession && code == wanted; }
    bool IsOnline() const { return EditContext::IsOnline(context); }
    bool IsTransfer() const { return kind == CommandKind::Upload || kind == CommandKind::Download; }
    // Of the edits of a stored data set, which are applied or dropped.
    bool IsEditsEnd() const {
        return (IsEdit(EditCode::Apply) || IsEdit(EditCode::Discard)) &&
               (context == EditContext::Offline || context == EditContext::UserParameters);
    }
    bool WaitsToEndEdits() const { return IsEditsEnd() && !hasTakenEffect; }
    bool ChangesActuator() const {
        return IsEdit(EditCode::Write) || IsEdit(EditCode::WriteList) || kind == CommandKind::Download ||
               kind == CommandKind::Method || kind == CommandKind::ResetDatalogger;
    }
    bool MovesValve() const { return command && ActuatorCommand::IsMovement(*command); }
    bool StopsValve() const { return command && !ActuatorCommand::IsMovement(*command); }
    // Whether it is still carried out when the DTM or its communication is released: what would lose the
    // user's data, and what ends the communication.
    bool OutlivesRelease() const {
        return IsTransfer() || IsEditsEnd() || kind == CommandKind::CloseConnection ||
               kind == CommandKind::DropParentChannel;
    }

    const CommandKind kind;
    std::wstring invokeId;              // the frame's, of a transfer
    std::wstring text;                  // a file name, a method, or what an edit code takes
    std::wstring requesterId;           // the user interface that asks
    std::optional<std::wstring> value;  // of the parameter to be written, as a page has edited it
    std::optional<ULONG> command;       // that it gives to the valve
    const DWORD askedAt = GetTickCount();
    LONG context = EditContext::None;
    LONG code = 0;
    ULONG addressNumber = 0;  // of the bus address at which it was meant to be carried out
    std::shared_ptr<DocumentationJob> documentation;
    bool hasTakenEffect = false;  // the end of edits; what is left is to tell and to store it
    bool hasChangedDataSet = false;

    // Whether the queue has taken it.
    bool accepted = false;
    // Tells whoever waits for the outcome that there will be none. The worker clears it when it carries the
    // request out and so tells the outcome itself. On any thread; throws nothing.
    std::function<void(const CommandRequest&)> unserved;
};
