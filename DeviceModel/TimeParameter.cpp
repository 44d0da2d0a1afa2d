#include "DeviceModel/TimeParameter.h"

#include <chrono>
#include <cwchar>

#include "DeviceModel/BinaryBuffer.h"
#include "DeviceModel/IVirtualMemory.h"
#include "DeviceModel/ValueTypes.h"
#include "dtm/runtime/LanguageSupport.h"
#include "platform/system/FormatText.h"

namespace {

using namespace std::chrono;

constexpr sys_days firstDay = year(1984) / January / 1;
constexpr int lastYear = 2168;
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
    const year_month_day date = firstDay + days(daysCount + milliseconds / (24 * hour));
    return FormatText(L"%04d-%02d-%02d ", static_cast<int>(date.year()), static_cast<unsigned>(date.month()),
                      static_cast<unsigned>(date.day())) +
           FormatTime(milliseconds % (24 * hour));
}

bool CTimeParameter::SetFromEngineeringValue(const std::wstring& text, std::wstring& error) {
    TimeOfDay time;
    int yearNumber = 1984, month = 1, day = 1;
    LONGLONG dayCount = 0;
    bool isValid = false;
    switch (mode_) {
        case Mode::DateAndTime: {
            isValid = std::swscanf(text.c_str(), L"%4d-%2d-%2d %2d:%2d:%2d.%3d", &yearNumber, &month, &day,
                                   &time.hours, &time.minutes, &time.seconds, &time.milliseconds) == 7;
            const year_month_day date(year(yearNumber), std::chrono::month(static_cast<unsigned>(month)),
                                      std::chrono::day(static_cast<unsigned>(day)));
            isValid = isValid && date.ok() && yearNumber <= lastYear;
            if (isValid) dayCount = (sys_days(date) - firstDay).count();
            break;
        }
        case Mode::TimeOfDay:
            isValid = std::swscanf(text.c_str(), L"%2d:%2d:%2d.%3d", &time.hours, &time.minutes,
                                   &time.seconds, &time.milliseconds) == 4;
            break;
        case Mode::Duration: {
            int count = 0;
            isValid = std::swscanf(text.c_str(), L"%9dDays-%2d:%2d:%2d.%3d", &count, &time.hours,
                                   &time.minutes, &time.seconds, &time.milliseconds) == 5;
            dayCount = count;
            break;
        }
    }
    if (!isValid || !time.IsValid() || dayCount < 0 || dayCount > 0xFFFF) {
        error = TranslateText(L"TIMEPARAMETER_INVALID_TIME_FORMAT");
        return false;
    }
    SetValue(time.Count(), static_cast<USHORT>(dayCount));
    return true;
}
