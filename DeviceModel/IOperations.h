#pragma once

#include <string>

#include "platform/system/Types.h"

class IMethod;

// Runs the device model's methods, one at a time.
class IOperations {
public:
    virtual ~IOperations() = default;

    // Run a method to its end. The second text is the ProgID of the user interface that shows its pages. True
    // does not say that the method has run: one that cannot is only logged. An unknown name throws, here and
    // below.
    virtual bool StartMethod(LONG methodId, const std::wstring& userInterface) = 0;
    virtual bool StartMethodByName(const std::wstring& name, const std::wstring& userInterface) = 0;
    virtual bool CancelMethod() = 0;                             // false when none runs
    virtual bool CanCancelMethod() = 0;                          // true also when none runs
    virtual bool SetResponse(const std::wstring& response) = 0;  // of the user; false when none runs
    virtual IMethod* GetMethod(LONG methodId) = 0;               // null for an unknown id
    virtual IMethod* GetMethodByName(const std::wstring& name) = 0;
    virtual bool IsMethodRunning() = 0;
};
