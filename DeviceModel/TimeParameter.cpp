#include "DeviceModel/TimeParameter.h"

#include <chrono>
#include <cwchar>

#include "DeviceModel/BinaryBuffer.h"
#include "DeviceModel/CalendarDay.h"
#include "DeviceModel/IVirtualMemory.h"
#include "DeviceModel/ValueTypes.h"
#include "dtm/runtime/LanguageSupport.h"
#include "platform/system/FormatText.h"

namespace {

using namespace std::chrono;

constexpr sys_days firstDay = year(1984) / January / 1;
constexpr ULONG hour = 3600000;  // in milliseconds
constexpr wchar_t timeFormat[] = L"%02d:%02d:%02d.%03d";

struct TimeOfDay {
    int hours = 0, minutes = 0, seconds = 0, milliseconds = 0;

    bool IsValid() const {
        return hours >= 0 && hours < 24 && minutes >= 0 && minutes < 60 && seconds >= 0 && seconds < 60 &&
               milliseconds >= 0 && milliseconds < 1000;
    }
    ULONG Count() const {
        return static_cast<ULONG>(((hours * 60 + minutes) * 60 + seconds) * 1000 + milliseconds);
    }
};

// False when the text does not have the mode's numbers. They may be any, but the date of a point in time
// exists.
bool ReadTime(const std::wstring& text, CTimeParameter::Mode mode, TimeOfDay& time, int& dayCount) {
    auto& [hours, minutes, seconds, milliseconds] = time;
    if (mode == CTimeParameter::Mode::TimeOfDay) {
        return std::swscanf(text.c_str(), L"%9d:%9d:%9d.%9d", &hours, &minutes, &seconds, &milliseconds) == 4;
    }
    if (mode == CTimeParameter::Mode::Duration) {
        return std::swscanf(text.c_str(), L"%9dDays-%9d:%9d:%9d.%9d", &dayCount, &hours, &minutes, &seconds,
                            &milliseconds) == 5;
    }
    int yearNumber = 0, month = 0, day = 0;
    if (std::swscanf(text.c_str(), L"%9d-%9d-%9d %9d:%9d:%9d.%9d", &yearNumber, &month, &day, &hours,
                     &minutes, &seconds, &milliseconds) != 7) {
        return false;
    }
    const std::optional<sys_days> date = FindDay(yearNumber, month, day);
    if (date) dayCount = static_cast<int>((*date - firstDay).count());
    return date.has_value();
}

std::wstring FormatTime(ULONG milliseconds) {
    return FormatText(timeFormat, milliseconds / hour, milliseconds / 60000 % 60, milliseconds / 1000 % 60,
                      milliseconds % 1000);
}

}  // namespace

class CTimeParameter::CTimeValueWrapper : public CValueWrapper {
public:
    CTimeValueWrapper(LONG parameterId, IVirtualMemory& memory)
        : CValueWrapper(ValueType::Time, parameterId, memory) {
        Claim(6);
    }

    ULONG GetSize() override { return 6; }
    std::wstring GetString(USHORT) override { return FormatText(L"%d-%d", GetMilliseconds(), GetDays()); }

    ULONG GetMilliseconds() override {
        const CParametersLock lock(memory_);
        return memory_.GetBuffer(true)->ReadUInt32(offset_);
    }
    void SetMilliseconds(ULONG milliseconds) override {
        {
            const CParametersLock lock(memory_);
            memory_.GetBuffer(true)->WriteUInt32At(milliseconds, offset_);
        }
        NotifyChanged();
    }
    USHORT GetDays() override {
        const CParametersLock lock(memory_);
        return memory_.GetBuffer(true)->ReadUInt16(offset_ + 4);
    }
    void SetDays(USHORT days) override {
        {
            const CParametersLock lock(memory_);
            memory_.GetBuffer(true)->WriteUInt16At(days, offset_ + 4);
        }
        NotifyChanged();
    }
};

CTimeParameter::CTimeParameter(const std::wstring& name, IVirtualMemory& memory, LONG id, Mode mode)
    : CPrimitiveParameter(ValueType::Time, std::make_unique<CTimeValueWrapper>(id, memory), name, memory, id),
      mode_(mode) {}

void CTimeParameter::SetValue(ULONG milliseconds, USHORT days) {
    GetValueWrapper()->SetMilliseconds(milliseconds);
    GetValueWrapper()->SetDays(days);
}

std::wstring CTimeParameter::GetEngineeringValue() {
    const ULONG milliseconds = GetValueWrapper()->GetMilliseconds();
    const ULONG daysCount = GetValueWrapper()->GetDays();
    switch (mode_) {
        case Mode::TimeOfDay: return FormatTime(milliseconds);
        case Mode::Duration: return FormatText(L"%dDays-", daysCount) + FormatTime(milliseconds);
        default: break;
    }
    return FormatDay(firstDay + days(daysCount + milliseconds / (24 * hour))) + L" " +
           FormatTime(milliseconds % (24 * hour));
}

bool CTimeParameter::SetFromEngineeringValue(const std::wstring& text, std::wstring& error) {
    TimeOfDay time;
    int dayCount = 0;
    if (ReadTime(text, mode_, time, dayCount) && time.IsValid() && dayCount >= 0 && dayCount <= 0xFFFF) {
        try {
            SetValue(time.Count(), static_cast<USHORT>(dayCount));
            return true;
        } catch (...) {
            // A failure of whoever was told of the change.
        }
    }
    error = TranslateText(L"TIMEPARAMETER_INVALID_TIME_FORMAT");
    return false;
}
