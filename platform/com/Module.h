#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/com/Unknown.h"
#include "platform/system/Module.h"

// What a module needs to be a COM server: its lock count, its classes and the work behind its four exported
// entry points. Each module has its own copy of everything here.

struct IClassFactory : IUnknown {
    static constexpr GUID iid = "00000001-0000-0000-C000-000000000046"_guid;
    using Parent = IUnknown;

    virtual HRESULT CreateInstance(IUnknown* outer, REFIID iid, void** object) = 0;
    virtual HRESULT LockServer(BOOL lock) = 0;
};

// Counts as one reason to keep this module loaded for as long as it lives.
class ModuleLock {
public:
    ModuleLock();
    ~ModuleLock();
    ModuleLock(const ModuleLock&) = delete;
    ModuleLock& operator=(const ModuleLock&) = delete;
};
