#include "DeviceModel/CustomDateParameter.h"

#include <cwchar>

#include "DeviceModel/NumericValueWrapper.h"
#include "DeviceModel/ValueTypes.h"
#include "dtm/runtime/LanguageSupport.h"
#include "platform/system/FormatText.h"

using namespace std::chrono;

CCustomDateParameter::CCustomDateParameter(const std::wstring& name, IVirtualMemory& memory, LONG id,
                                           sys_days firstDay, bool longCount)
    : CPrimitiveParameter(ValueType::CustomDate,
                          std::make_unique<CNumericValueWrapper>(
                              longCount ? ValueType::UInt32 : ValueType::UInt16, id, memory),
                          name, memory, id),
      firstDay_(firstDay) {
    ReverseOnTheWire();
}

void CCustomDateParameter::SetDayCount(ULONG count) {
    static_cast<CNumericValueWrapper*>(GetValueWrapper())->SetNumber(count);
}

std::wstring CCustomDateParameter::GetEngineeringValue() {
    const year_month_day date = firstDay_ + days(GetDayCount());
    return FormatText(L"%04d-%02d-%02d", static_cast<int>(date.year()), static_cast<unsigned>(date.month()),
                      static_cast<unsigned>(date.day()));
}

bool CCustomDateParameter::SetFromEngineeringValue(const std::wstring& text, std::wstring& error) {
    int yearNumber = 0, month = 0, day = 0;
    if (std::swscanf(text.c_str(), L"%4d-%2d-%2d", &yearNumber, &month, &day) != 3) {
        error = TranslateText(L"TIMEPARAMETER_INVALID_TIME_FORMAT");
        return false;
    }
    const year_month_day date(year(yearNumber), std::chrono::month(static_cast<unsigned>(month)),
                              std::chrono::day(static_cast<unsigned>(day)));
    if (!date.ok() || sys_days(date) < firstDay_) {
        error = L"TODO";
        return false;
    }
    const LONGLONG count = (sys_days(date) - firstDay_).count();
    if (count > (GetSize() == 4 ? 0xFFFFFFFF : 0xFFFF)) {
        error = TranslateText(L"TIMEPARAMETER_INVALID_TIME_FORMAT");
        return false;
    }
    SetDayCount(static_cast<ULONG>(count));
    return true;
}
