#pragma once

#include "platform/system/Types.h"

class IVirtualMemory;

// One exchange with the device that a method makes.
class CBuiltinComBase {
public:
    explicit CBuiltinComBase(IVirtualMemory* memory) : memory_(memory) {}
    virtual ~CBuiltinComBase() = default;

    virtual void Execute() = 0;
    LONG GetStatus() const { return status_; }  // 0 after a success, 2 after a failure

protected:
    LONG status_ = 0;
    IVirtualMemory* memory_;  // the values that the method edits
};
