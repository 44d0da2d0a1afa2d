#pragma once

#include <string>

#include "platform/system/Types.h"

class IDTMNotification;

// One function of the DTM's function list. The operation phase is an OperationPhase; 0 means any.
class IFunction {
public:
    virtual ~IFunction() = default;

    virtual LONG GetFunctionId() = 0;
    virtual bool IsAvailable(LONG operationPhase) = 0;
    virtual bool IsVisible(LONG operationPhase) = 0;
    virtual bool IsChecked(LONG operationPhase) = 0;
    virtual bool HasLabel() = 0;
    virtual std::wstring GetLabel() = 0;
    virtual bool HasName() = 0;
    virtual std::wstring GetName() = 0;
};

// Of a function with a user interface.
class IFunctionActiveXInfo {
public:
    virtual ~IFunctionActiveXInfo() = default;
    virtual std::wstring GetProgId() = 0;
};

// Of a function that the DTM can start by itself.
class IFunctionCommand {
public:
    virtual ~IFunctionCommand() = default;
    virtual void Execute(const std::wstring& invokeId, IDTMNotification* notification) = 0;
};
