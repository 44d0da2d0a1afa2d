#pragma once

#include <string>

#include "platform/system/Types.h"

// The device model's log; levels 0 error, 1 warning, 2 information, 3 and above trace.
class IDeviceModelLogger {
public:
    virtual ~IDeviceModelLogger() = default;
    virtual void Log(ULONG level, const std::wstring& message, const std::wstring& details) = 0;
    virtual void LogInfo(const std::wstring& message, const std::wstring& details) = 0;
};

// Names and ids of the device model's parameters, methods and menus. A registration never overwrites another.
class INameLookup {
public:
    virtual ~INameLookup() = default;
    virtual std::wstring GetNameForID(LONG id) = 0;           // "No name for ..." for an unknown id
    virtual LONG GetIDForName(const std::wstring& name) = 0;  // throws for an unknown name
    virtual void AddName(LONG id, const std::wstring& name) = 0;
    virtual bool HasName(const std::wstring& name) = 0;
    virtual bool HasID(LONG id) = 0;
};

class ICommonServices {
public:
    virtual ~ICommonServices() = default;
    virtual IDeviceModelLogger* GetLogger() = 0;
    virtual INameLookup* GetNameLookup() = 0;
};
