#pragma once

#include <optional>

#include "DeviceModel/PrimitiveParameter.h"

// A date from 1900-01-01 to 2155-12-31, as text "2009-03-17" and in three bytes: day, month, years since
// 1900.
class CDateParameter : public CPrimitiveParameter {
public:
    CDateParameter(const std::wstring& name, IVirtualMemory& memory, LONG id);

    bool SetFromEngineeringValue(const std::wstring& text, std::wstring& error) override;
    void SetDefaultValue(const std::wstring& date) { defaultValue_ = date; }
    void ApplyDefaultValue() override;  // 2000-01-01 without a default

private:
    class CDateValueWrapper;

    std::optional<std::wstring> defaultValue_;
};
