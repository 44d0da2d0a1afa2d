/*
 * Declares a parameter for a truth value whose setters for text, default and bool all end in the
 * same one-byte write.
 */
#pragma once

#include "DeviceModel/PrimitiveParameter.h"

// True or false in one byte: 0xFF or 0x00.
class CBool8Parameter : public CPrimitiveParameter {
public:
    CBool8Parameter(const std::wstring& name, IVirtualMemory& memory, LONG id);

    void SetRawData(const BYTE* bytes) override;
    std::wstring GetEngineeringValue() override;  // "true", "false"
    bool SetFromEngineeringValue(const std::wstring& text, std::wstring& error) override;
    void SetDefaultValue(bool value) { defaultValue_ = value; }
    void ApplyDefaultValue() override { SetValue(defaultValue_); }
    void SetValue(bool value);

private:
    // Used when no default was set, so applying it writes 0x00.
    bool defaultValue_ = false;
};
