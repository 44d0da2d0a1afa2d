/*
 * Converts between a date as text and a count of days from a first day that the constructor
 * receives. The count lives in a numeric value wrapper of 2 or 4 bytes. Reading adds it to the
 * first day; writing parses the text, subtracts the first day and checks that the result fits
 * before storing it.
 */
#include "DeviceModel/CustomDateParameter.h"

#include "DeviceModel/CalendarDay.h"
#include "DeviceModel/NumericValueWrapper.h"
#include "DeviceModel/ValueTypes.h"
#include "dtm/runtime/LanguageSupport.h"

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
    // The cast relies on the constructor, which creates exactly this type of wrapper.
    static_cast<CNumericValueWrapper*>(GetValueWrapper())->SetNumber(count);
}

std::wstring CCustomDateParameter::GetEngineeringValue() {
    // With 2000-03-01 as the first day, a count of 60 gives 2000-04-30.
    return FormatDay(firstDay_ + days(GetDayCount()));
}

bool CCustomDateParameter::SetFromEngineeringValue(const std::wstring& text, std::wstring& error) {
    int year = 0, month = 0, day = 0;
    if (ReadDate(text, year, month, day)) {
        const std::optional<sys_days> date = FindDay(year, month, day);
        if (!date || *date < firstDay_) {
            error = L"TODO";  // what users have always been told; there is no text key for it
            return false;
        }
        const LONGLONG count = (*date - firstDay_).count();
        // Two bytes reach up to 65535 days. The difference is kept in 64 bits, so a larger one is
        // refused here rather than cut off by the cast below.
        if (count <= (GetSize() == 4 ? 0xFFFFFFFF : 0xFFFF)) {
            try {
                SetDayCount(static_cast<ULONG>(count));
                return true;
            } catch (...) {
                // A failure of whoever was told of the change.
            }
        }
    }
    // Unreadable text, a count that does not fit and an exception from SetDayCount all end here.
    error = TranslateText(L"TIMEPARAMETER_INVALID_TIME_FORMAT");
    return false;
}
