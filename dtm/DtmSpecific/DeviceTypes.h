#pragma once

#include <string>

#include "platform/system/Types.h"

// The device types that the DTM offers, by the names that data/XML/DTMInfo.xml gives them.
struct DeviceTypeRow {
    const wchar_t* name;
    ULONG value;          // of the parameter var_Device_Type
    bool isSingle;        // one interface card, which has the analogue input
    bool hasLumcorBlock;  // among the user parameters
};

const DeviceTypeRow& GetDeviceTypeRow(const std::wstring& name);  // throws for an unknown one
const DeviceTypeRow* FindDeviceTypeRow(ULONG value);              // null for an unknown one

inline bool IsSingleDevice(ULONG value) {
    const DeviceTypeRow* type = FindDeviceTypeRow(value);
    return type && type->isSingle;
}
