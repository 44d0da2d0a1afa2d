#pragma once

#include <chrono>

#include "DeviceModel/PrimitiveParameter.h"

// A date as text "2009-03-17", stored as the number of days since a date of the device's own choice.
class CCustomDateParameter : public CPrimitiveParameter {
public:
    // The count has 4 bytes, or 2.
    CCustomDateParameter(const std::wstring& name, IVirtualMemory& memory, LONG id,
                         std::chrono::sys_days firstDay, bool longCount);

    std::wstring GetEngineeringValue() override;
    bool SetFromEngineeringValue(const std::wstring& text, std::wstring& error) override;
    void ApplyDefaultValue() override { SetDayCount(0); }

    ULONG GetDayCount() { return GetValueWrapper()->GetUInt32(); }
    void SetDayCount(ULONG count);

private:
    const std::chrono::sys_days firstDay_;
};
