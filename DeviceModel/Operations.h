#pragma once

#include "DeviceModel/IOperations.h"
#include "DeviceModel/MethodStore.h"
#include "platform/system/Thread.h"

class CMethodEnvironment;

class COperations : public IOperations {
public:
    // The environment stays the caller's, and learns of this object and its store.
    explicit COperations(CMethodEnvironment& environment);
    ~COperations() override;

    bool StartMethod(LONG methodId, const std::wstring& userInterface) override;
    bool StartMethodByName(const std::wstring& name, const std::wstring& userInterface) override;
    bool CancelMethod() override;
    bool CanCancelMethod() override;
    bool SetResponse(const std::wstring& response) override;
    IMethod* GetMethod(LONG methodId) override { return store_.GetMethod(methodId); }
    IMethod* GetMethodByName(const std::wstring& name) override;
    bool IsMethodRunning() override;

private:
    // Makes it the running method, unless one runs already.
    bool Begin(IMethod& method, const std::wstring& userInterface);
    void CancelWithoutUserInterface();

    CMethodEnvironment& environment_;
    CMethodStore store_;

    // Guards the two below. Cancels and answers are given inside it, and then the lock of the page that
    // waits; the method itself runs outside.
    CRITICAL_SECTION lock_;
    IMethod* running_ = nullptr;
    std::wstring userInterface_;  // that the running method talks to; empty for all
};
