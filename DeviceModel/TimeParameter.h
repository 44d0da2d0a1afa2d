#pragma once

#include "DeviceModel/PrimitiveParameter.h"

// A point in time, a time of day or a duration, in six bytes: milliseconds (32 bits), then days (16 bits).
class CTimeParameter : public CPrimitiveParameter {
public:
    enum class Mode {
        DateAndTime,  // "1984-01-02 13:05:00.250", days since 1984-01-01
        TimeOfDay,    // "13:05:00.250"
        Duration,     // "3Days-13:05:00.250"
    };

    CTimeParameter(const std::wstring& name, IVirtualMemory& memory, LONG id, Mode mode);

    std::wstring GetEngineeringValue() override;
    bool SetFromEngineeringValue(const std::wstring& text, std::wstring& error) override;
    void ApplyDefaultValue() override { SetValue(0, 0); }

private:
    class CTimeValueWrapper;

    void SetValue(ULONG milliseconds, USHORT days);

    const Mode mode_;
};
