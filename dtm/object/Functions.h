#pragma once

#include <string>

#include "dtm/object/IFunction.h"

class CUIManager;
class IDTMStatus;

// When a function is offered.
enum class FunctionAvailability : LONG { WhileCommunicating = 0, WhileNotCommunicating = 1, Always = 2 };

// A function without a user interface.
class CFunctionBase : public IFunction {
public:
    explicit CFunctionBase(LONG functionId) : functionId_(functionId) {}

    LONG GetFunctionId() override { return functionId_; }
    bool IsAvailable(LONG operationPhase) override;
    bool IsVisible(LONG) override { return true; }
    bool IsChecked(LONG) override { return false; }
    bool HasLabel() override { return !labelKey_.empty(); }
    std::wstring GetLabel() override;  // the key itself when the language has no text for it
    bool HasName() override { return false; }
    std::wstring GetName() override { return {}; }

    void SetStatusSource(IDTMStatus* status) { status_ = status; }
    void SetAvailability(FunctionAvailability availability) { availability_ = availability; }
    void SetLabel(const std::wstring& key) { labelKey_ = key; }

private:
    LONG functionId_;
    IDTMStatus* status_ = nullptr;
    FunctionAvailability availability_ = FunctionAvailability::Always;
    std::wstring labelKey_;
};

// A function whose user interface the frame opens. It is not available while that is open.
class CFunctionActiveX : public CFunctionBase, public IFunctionActiveXInfo, public IFunctionCommand {
public:
    CFunctionActiveX(LONG functionId, std::wstring progId, CUIManager* userInterfaces);

    bool IsAvailable(LONG operationPhase) override;
    std::wstring GetProgId() override { return progId_; }
    void Execute(const std::wstring& invokeId, IDTMNotification* notification) override;

private:
    std::wstring progId_;
    CUIManager* userInterfaces_;
};
