#pragma once

#include <span>
#include <stdexcept>
#include <string>

#include "dtm/runtime/Handles.h"
#include "platform/system/Thread.h"

class CBuiltInUIBase;
class CMethodEnvironment;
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

// What the body of a method can do: show pages and wait for their answers. The bus adds its commands by
// deriving from it.
class CBuiltInLibraryBase {
public:
    CBuiltInLibraryBase(const std::wstring& title, CMethodEnvironment& environment)
        : title_(title), environment_(environment) {}
    virtual ~CBuiltInLibraryBase() = default;

    virtual void OnMethodEnd() {}  // after a run that was neither cancelled nor failed

    // Shows the page and waits for its answer; throws cancel_exception when the user cancels, when the method
    // is aborted, and when no open user interface could answer.
    void ShowUIBuiltIn(CBuiltInUIBase& builtIn);
    // A page with a message and an OK button. "%{0}" in the message stands for the first parameter's value.
    LONG Acknowledge(const std::wstring& message, std::span<const LONG> parameterIds);

    // For the method: what the next run works with. The target is the data set behind a copy, or null; the
    // user interface is a control key of CUIManager, or empty for all.
    void PrepareRun(IVirtualMemory* memory, IVirtualMemory* target, ILocalVariableAccess* variables,
                    const std::wstring& userInterface);
    void SetTitle(const std::wstring& title) { title_ = title; }  // a text key

    // From any thread. An answer without a waiting page is dropped, and so is a second one. An abort ends the
    // page that waits, or the next one.
    void SetResponse(const std::wstring& response);
    void SignalAbort();
    void ForgetEvents();

protected:
    CMethodEnvironment& GetEnvironment() { return environment_; }
    IVirtualMemory* GetMemory() { return memory_; }
    IVirtualMemory* GetTarget() { return target_; }

private:
    void SetCurrentUIBuiltIn(CBuiltInUIBase* builtIn);
    void SendPage(const std::wstring& page);
    bool HasUserInterface();
    bool WaitForResponse(CBuiltInUIBase& builtIn);

    std::wstring title_;
    CMethodEnvironment& environment_;
    IVirtualMemory* memory_ = nullptr;
    IVirtualMemory* target_ = nullptr;
    ILocalVariableAccess* variables_ = nullptr;
    std::wstring userInterface_;

    // Guards the page that waits. Its answer is loaded inside it; nobody is called.
    CRITICAL_SECTION lock_;
    CBuiltInUIBase* current_ = nullptr;
    EventHandle answered_{EventHandle::AutoReset};
    EventHandle aborted_{EventHandle::AutoReset};
};
