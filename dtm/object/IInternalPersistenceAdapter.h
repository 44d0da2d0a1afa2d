#pragma once

#include <string>

#include "platform/system/Types.h"

class CDeviceType;

// The values of the data set that belong to the DTM object itself.
class IInternalPersistenceAdapter {
public:
    virtual ~IInternalPersistenceAdapter() = default;

    virtual bool IsModified() = 0;
    virtual void SetModified() = 0;
    virtual void ClearModified() = 0;
    virtual std::wstring GetDeviceTypeXML() = 0;
    virtual LONG GetDataSetState() = 0;
    virtual bool GetModifiedInDevice() = 0;
    virtual void SetModifiedInDevice(bool modified) = 0;
    virtual void SetDataSetState(LONG state) = 0;
    virtual void SetDeviceType(CDeviceType& deviceType) = 0;
    virtual bool HasNoDeviceType() = 0;
    virtual void RemoveFunctions() = 0;
};
