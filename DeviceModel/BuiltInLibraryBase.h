#pragma once

#include <span>
#include <stdexcept>
#include <string>

#include "dtm/runtime/Handles.h"
#include "platform/system/Thread.h"

class CBuiltInBasicBase;
class CBuiltInUIBase;
class CMethodEnvironment;
class IBuiltInMasks;
class ILocalVariableAccess;
class IVirtualMemory;

// The user has cancelled a page, or the method.
class cancel_exception : public std::runtime_error {
public:
    cancel_exception() : std::runtime_error("BuiltIn canceled!") {}
};

// A built-in ends the method.
struct CBuiltInAbortException {
    enum Code : LONG { WrongProtocol = 1, CommunicationFailed = 5, EndAbortList = 7 };

    LONG code;
    std::wstring message;
};

// What the body of a method can do: show pages and wait for their answers, run built-ins.
class CBuiltInLibraryBase {
public:
    CBuiltInLibraryBase(const std::wstring& title, CMethodEnvironment& environment);
    virtual ~CBuiltInLibraryBase();

    virtual void OnMethodEnd() {}  // after a run that was neither cancelled nor failed
    virtual void SetBuiltInMasks(IBuiltInMasks* masks) { masks_ = masks; }

    void ExecuteBuiltIn(CBuiltInBasicBase& builtIn);
    // Shows the page and waits for its answer; throws cancel_exception when the user cancels, when the method
    // is aborted, and when no open user interface could answer.
    void ShowUIBuiltIn(CBuiltInUIBase& builtIn);
    // A page with a message and an OK button. "%{0}" in the message stands for the first parameter's value.
    LONG Acknowledge(const std::wstring& message, std::span<const LONG> parameterIds);

    // For the method, before and after each run. The user interface is a ProgID; empty means all.
    void PrepareRun(IVirtualMemory* memory, IVirtualMemory* target, bool onCopy, bool abortRun);
    void SetLocalVariableAccess(ILocalVariableAccess* variables) { variables_ = variables; }
    void SetUIId(const std::wstring& userInterface) { userInterface_ = userInterface; }
    void SetTitle(const std::wstring& title) { title_ = title; }
    void ForgetEvents();

    // From any thread. An answer without a waiting page is dropped, and so is a second one.
    void SetResponse(const std::wstring& response);
    void SignalAbort();

protected:
    std::wstring title_;  // a text key
    CMethodEnvironment& environment_;
    std::wstring userInterface_;
    IVirtualMemory* memory_ = nullptr;
    IVirtualMemory* target_ = nullptr;  // the data set behind a copy; null without a copy
    ILocalVariableAccess* variables_ = nullptr;
    bool onCopy_ = false;
    bool abortRun_ = false;
    IBuiltInMasks* masks_ = nullptr;

private:
    void SetCurrentUIBuiltIn(CBuiltInUIBase* builtIn);

    // Guards the page that waits. Answers are loaded inside it; the DTM is never called there.
    CRITICAL_SECTION lock_;
    CBuiltInUIBase* current_ = nullptr;
    EventHandle answered_{EventHandle::AutoReset};
    EventHandle aborted_{EventHandle::AutoReset};
};
