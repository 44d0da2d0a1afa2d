#pragma once

#include <string>

#include "platform/system/Types.h"

// A procedure on the device that may ask the user, such as a calibration.
class IMethod {
public:
    virtual ~IMethod() = default;

    // Runs it to its end, on the command worker, and returns the body's result: empty when the body did not
    // finish. The parent is the method whose clean-up this run belongs to, or null.
    virtual std::wstring Execute(const std::wstring& argument, const std::wstring& userInterface,
                                 IMethod* parent) = 0;
    // From any thread.
    virtual void Abort() = 0;
    virtual void SetResponse(const std::wstring& response) = 0;
    virtual void
    ForgetEvents() = 0;  // what a run before has not heard; before the next one counts as running
    virtual IMethod* GetParentMethod() = 0;
    virtual IMethod* GetActiveSubMethod() = 0;  // the clean-up method that runs; else null

    virtual LONG GetID() = 0;
    virtual std::wstring GetName() = 0;
    virtual std::wstring GetLabel() = 0;  // label and help are text keys
    virtual void SetLabel(const std::wstring& label) = 0;
    virtual std::wstring GetHelp() = 0;
    virtual void SetHelp(const std::wstring& help) = 0;

    // Runs after this run when it is cancelled or fails. 0, or 3 when 20 methods wait already.
    virtual LONG AddAbortMethod(IMethod* method) = 0;
    virtual bool HasAbortMethods() = 0;

    virtual bool IsVisible() = 0;
    virtual void SetVisible(bool visible) = 0;
    virtual std::wstring GetUIId() = 0;  // the user interface of the present run
    virtual bool IsAbortRun() = 0;
    virtual void SetAbortRun(bool abortRun) = 0;

    // How the method's button looks; an icon is a path.
    virtual bool HasIcon() = 0;
    virtual std::wstring GetIcon() = 0;
    virtual void SetIcon(const std::wstring& icon) = 0;
    virtual void SetButtonText(const std::wstring& text) = 0;
    virtual std::wstring GetButtonText() = 0;
    virtual bool HasButtonText() = 0;
    virtual void SetShowStartScreen(bool show) = 0;
    virtual bool GetShowStartScreen() = 0;
};
