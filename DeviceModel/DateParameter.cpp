/*
 * Stores a date in three bytes of the virtual memory and converts it from and to text. The nested
 * value wrapper does the work: SetString parses the text, checks all three fields and passes them
 * to the setters, which go through SetByte to the buffer and to the notification. GetString reads
 * the bytes back through the getters. The parameter class on top turns exceptions into an error
 * text for edits and supplies the default date.
 */
#include "DeviceModel/DateParameter.h"

#include <stdexcept>

#include "DeviceModel/BinaryBuffer.h"
#include "DeviceModel/CalendarDay.h"
#include "DeviceModel/IVirtualMemory.h"
#include "DeviceModel/ValueTypes.h"
#include "dtm/runtime/LanguageSupport.h"
#include "platform/system/FormatText.h"
#include "platform/system/Text.h"

namespace {

constexpr LONG firstYear = 1900;

void CheckRange(LONG value, LONG lowest, LONG highest, const wchar_t* errorKey) {
    if (value < lowest || value > highest) throw std::range_error(ToUtf8(TranslateText(errorKey)));
}
void CheckDay(LONG day) {
    // The month is not considered, so 31 passes for February too.
    CheckRange(day, 1, 31, L"DATETIME_PARAMETER_INVALID_FORMAT_DAYOFMONTH");
}
void CheckMonth(LONG month) {
    CheckRange(month, 1, 12, L"DATETIME_PARAMETER_INVALID_FORMAT_MONTH");
}
void CheckYear(LONG year) {
    // The year is kept as one byte counted from 1900, and 255 is the most that it can hold.
    CheckRange(year, firstYear, firstYear + 255, L"DATETIME_PARAMETER_INVALID_FORMAT_YEAR");
}

}  // namespace

class CDateParameter::CDateValueWrapper : public CValueWrapper {
public:
    CDateValueWrapper(LONG parameterId, IVirtualMemory& memory)
        : CValueWrapper(ValueType::Date, parameterId, memory) {
        Claim(size);
    }

    ULONG GetSize() override { return size; }

    std::wstring GetString(USHORT) override {
        return FormatText(L"%04d-%02d-%02d", GetYear(), GetMonth(), GetDay());
    }
    void SetString(const std::wstring& text, USHORT) override {
        int year = 0, month = 0, day = 0;
        if (!ReadDate(text, year, month, day)) {
            throw std::runtime_error(ToUtf8(TranslateText(L"DATEPARAMETER_INVALID_DATE_FORMAT")));
        }
        // All of them first, so that a refused date changes nothing.
        CheckDay(day);
        CheckMonth(month);
        CheckYear(year);
        // Each setter notifies on its own if its byte changes. A new date can therefore cause
        // three notifications, the first of them while month and year are still the old ones.
        SetDay(day);
        SetMonth(month);
        SetYear(year);
    }

    void SetDay(LONG day) override {
        CheckDay(day);
        SetByte(0, day);
    }
    LONG GetDay() override { return GetByte(0); }
    void SetMonth(LONG month) override {
        CheckMonth(month);
        SetByte(1, month);
    }
    LONG GetMonth() override { return GetByte(1); }
    void SetYear(LONG year) override {
        CheckYear(year);
        // 2009 is stored as 109, so 2009-03-17 becomes the bytes 11 03 6D in hexadecimal.
        SetByte(2, year - firstYear);
    }
    LONG GetYear() override { return GetByte(2) + firstYear; }

private:
    static constexpr ULONG size = 3;

    BYTE GetByte(ULONG index) {
        const CParametersLock lock(memory_);
        return memory_.GetBuffer(true)->ReadUInt8(offset_ + index);
    }
    void SetByte(ULONG index, LONG value) {
        {
            // GetByte takes the lock again while it is held here, so the lock must allow nesting
            // on one thread.
            const CParametersLock lock(memory_);
            // An unchanged byte is neither written nor notified.
            if (GetByte(index) == value) return;
            memory_.GetBuffer(true)->WriteUInt8At(static_cast<BYTE>(value), offset_ + index);
        }
        // Stands outside the block so that this function's lock is released before others are told
        // of the change.
        NotifyChanged();
    }
};

CDateParameter::CDateParameter(const std::wstring& name, IVirtualMemory& memory, LONG id)
    : CPrimitiveParameter(ValueType::Date, std::make_unique<CDateValueWrapper>(id, memory), name, memory,
                          id) {}

bool CDateParameter::SetFromEngineeringValue(const std::wstring& text, std::wstring& error) {
    try {
        GetValueWrapper()->SetString(text);
        return true;
    } catch (...) {
        // Replaces the more exact message about day, month or year that SetString may have thrown.
        error = TranslateText(L"DATEPARAMETER_INVALID_DATE_FORMAT");
        return false;
    }
}

void CDateParameter::ApplyDefaultValue() {
    // SetDefaultValue does not check its text, so a default that is no valid date throws only
    // here.
    GetValueWrapper()->SetString(defaultValue_.value_or(L"2000-01-01"));
}
