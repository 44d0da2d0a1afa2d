#pragma once

#include <string>

#include "platform/system/Types.h"

class IMethod;

// Runs the device model's methods, one at a time.
class IOperations {
public:
    virtual ~IOperations() = default;

    // The second text names the user interface that shows the method's pages.
    virtual bool StartMethod(LONG methodId, const std::wstring& userInterface) = 0;
    virtual bool StartMethodByName(const std::wstring& name, const std::wstring& userInterface) = 0;
    virtual bool CancelMethod() = 0;
    virtual bool CanCancelMethod() = 0;
    virtual bool SetResponse(const std::wstring& response) = 0;
    virtual IMethod* GetMethod(LONG methodId) = 0;
    virtual IMethod* GetMethodByName(const std::wstring& name) = 0;
    virtual bool IsMethodRunning() = 0;
};
