/*
 * Turns raw numbers into the text that a user sees and edited text back into raw numbers. An edit
 * is parsed, unscaled, checked against the ranges, rounded for integer types and checked against
 * the type before it reaches the value wrapper; a refusal gives a reason and stores nothing.
 * Ranges hold raw values, so scaling applies only where limits are written as text. Setters of
 * attributes tell the observers through NotifyAttributeChanged() and leave the stored value alone.
 */
#include "DeviceModel/NumericParameter.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "DeviceModel/DisplayFormat.h"
#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/Logger.h"
#include "dtm/runtime/StringUtilities.h"
#include "platform/system/FormatText.h"

namespace {

// Absolute and in raw units: with a maximum of 10, 10.000009 passes and 10.0001 does not.
constexpr double tolerance = 1e-5;  // of a range's ends
constexpr double unlimited = std::numeric_limits<double>::max();

// With the size that the number needs: formats such as "%x" show no more digits than its type has.
std::wstring FormatInteger(const std::wstring& format, double value) {
    const double whole = std::trunc(value);
    if (whole >= -2147483648.0 && whole <= 2147483647) return FormatText(format, static_cast<LONG>(whole));
    // 4294967295 does not fit a LONG but does fit a ULONG; numbers beyond both go on as double.
    if (whole > 0 && whole <= 4294967295) return FormatText(format, static_cast<ULONG>(whole));
    return FormatText(format, whole);
}

std::wstring FormatShortReal(double value) {
    if (std::abs(value) > 1e9) return FormatText(L"%G", value);
    const std::wstring text = FormatText(L"%01.2f", value);
    // A small negative number such as -0.004 rounds to "-0.00", and the sign would only confuse.
    return text == L"-0.00" ? L"0.00" : text;
}

}  // namespace

bool CNumericRange::Contains(double value) const {
    // NaN makes both comparisons false and is in no range; an infinity is outside even a range
    // with an open end.
    return minimum_ - value <= tolerance && value - maximum_ <= tolerance;
}

void CNumericOptions::SetDisplayFormat(const std::wstring& format) {
    displayFormat_ = CStringUtilities::ToLower(format);
}

CNumericParameter::CNumericParameter(LONG valueType, const std::wstring& name, IVirtualMemory& memory,
                                     LONG id)
    : CPrimitiveParameter(valueType, std::make_unique<CNumericValueWrapper>(valueType, id, memory), name,
                          memory, id),
      type_(GetNumericType(valueType)) {
    ReverseOnTheWire();
}

// --- Values as text ---

std::wstring CNumericParameter::GetEngineeringValue() {
    // The offset comes before the factor: raw 123 with offset 10 and factor 0.1 shows as 13.3.
    const double value = (GetValueWrapper()->GetDouble() + offset_) * scalingFactor_;
    if (type_.IsFloating()) {
        if (std::isnan(value)) return L"-/-";
        if (std::isinf(value)) return value > 0 ? L">>>" : L"<<<";
    }
    return FormatEngineeringValue(value);
}

std::wstring CNumericParameter::FormatEngineeringValue(double value) const {
    const std::wstring& format = options_.GetDisplayFormat();
    // Zero when the format has no usable number conversion, which leads to the default format of
    // the type below.
    const wchar_t conversion = GetNumberConversion(format);
    if (conversion == L'e' || conversion == L'f') return FormatText(format, value);
    if (!type_.IsFloating()) return FormatInteger(conversion ? format : L"%d", value);
    // Formats such as "%d" and "%x" cut off the fraction of a floating value: 7.9 shows as 7.
    return conversion && conversion != L'g' ? FormatInteger(format, value) : FormatShortReal(value);
}

bool CNumericParameter::SetFromEngineeringValue(const std::wstring& text, std::wstring& error) {
    double value = 0;
    try {
        // The inverse of GetEngineeringValue(): "12.3" with factor 0.1 and offset 10 gives 123 -
        // 10 = 113. A factor of 0 does not throw but yields an infinity or NaN, which the checks
        // below refuse.
        value = CConversions::to_double(text) / scalingFactor_ - offset_;
    } catch (const std::exception&) {
        error = GetInvalidNumberFormatText();
        return false;
    }
    // Checked before rounding, so that 10.4 cannot slip into a range ending at 10 by becoming 10.
    const bool inRange = IsInRange(value);
    if (!type_.IsFloating()) value = std::round(value);
    // The type is checked after rounding, because 255.5 becomes 256 and no longer fits a UInt8.
    // The negated form also catches NaN, for which every comparison is false.
    if (!inRange || !(value >= type_.lowest && value <= type_.highest)) {
        error = GetOutOfRangeText();
        return false;
    }
    static_cast<CNumericValueWrapper*>(GetValueWrapper())->SetNumber(value);
    return true;
}

void CNumericParameter::ApplyDefaultValue() {
    std::wstring error;
    // Takes the same path as an edit, so a default outside the ranges is refused and the old value
    // stays; the reason is dropped.
    SetFromEngineeringValue(CConversions::to_string(defaultValue_), error);
}

// --- Ranges ---

void CNumericParameter::SetRanges(std::vector<CNumericRange> ranges) {
    ranges_ = std::move(ranges);
    NotifyAttributeChanged();
}

CNumericRange* CNumericParameter::FindRange(ULONG index, const CNumericRange& first) {
    // Only an empty list grows, and only for index 0. The returned pointer goes into the vector
    // and is good until the next range is added.
    if (ranges_.empty() && index == 0) ranges_.push_back(first);
    if (index < ranges_.size()) return &ranges_[index];
    GetLogger().Log(LogLevel::Error, {}, FormatSourceLocation(), L"There is no such range",
                    std::to_wstring(index));
    return nullptr;
}

void CNumericParameter::SetMinValue(double minimum, ULONG index) {
    CNumericRange* range = FindRange(index, {minimum, unlimited});
    if (!range) return;
    range->SetMin(minimum);
    NotifyAttributeChanged();
}

void CNumericParameter::SetMaxValue(double maximum, ULONG index) {
    CNumericRange* range = FindRange(index, {-unlimited, maximum});
    if (!range) return;
    range->SetMax(maximum);
    NotifyAttributeChanged();
}

bool CNumericParameter::IsInRange(double rawValue) const {
    // One matching range is enough; with 0 to 10 and 20 to 30, the gap at 15 is refused.
    return ranges_.empty() ||
           std::ranges::any_of(ranges_, [&](const CNumericRange& range) { return range.Contains(rawValue); });
}

bool CNumericParameter::HasTypeRangeOnly() const {
    // False without ranges, although the same values are then allowed.
    return ranges_.size() == 1 && ranges_[0].GetMin() == type_.lowest && ranges_[0].GetMax() == type_.highest;
}

bool CNumericParameter::CheckValue(std::wstring& error) {
    const double value = GetValueWrapper()->GetDouble();
    // NaN needs its own test, because without ranges IsInRange() accepts whatever it is given.
    const bool isNumber = !std::isnan(value) && !(std::isinf(value) && GetValueType() == ValueType::Float);
    if (isNumber && IsInRange(value)) return ValidateValue(error);
    error = GetOutOfRangeText();
    return false;
}

std::wstring CNumericParameter::FormatLimit(double limit, double open, double typeLimit) const {
    // The open end is marked by the exact value that SetMinValue() or SetMaxValue() put there, so
    // it must not be rounded on the way. A UInt8 with just a minimum of 5 reads "5" and "255".
    if (limit != open) return FormatEngineeringValue(limit * scalingFactor_);
    return type_.IsFloating() ? CConversions::to_string(typeLimit)
                              : CConversions::to_string(static_cast<LONGLONG>(typeLimit));
}

std::wstring CNumericParameter::GetMinimumText(const CNumericRange& range) const {
    return FormatLimit(range.GetMin(), -unlimited, type_.lowest);
}

std::wstring CNumericParameter::GetMaximumText(const CNumericRange& range) const {
    return FormatLimit(range.GetMax(), unlimited, type_.highest);
}

std::wstring CNumericParameter::GetMinValueText() const {
    return GetMinimumText(ranges_.empty() ? CNumericRange(-unlimited, unlimited) : ranges_[0]);
}

std::wstring CNumericParameter::GetMaxValueText() const {
    return GetMaximumText(ranges_.empty() ? CNumericRange(-unlimited, unlimited) : ranges_[0]);
}

std::wstring CNumericParameter::GetOutOfRangeText() const {
    // The message names the first range even when there are more; without ranges, a UInt16 with
    // factor 0.1 gives 0 and 6553.5.
    const CNumericRange range = ranges_.empty() ? CNumericRange(type_.lowest, type_.highest) : ranges_[0];
    return FormatText(TranslateText(L"EDMERROR_ENGINEERING_VALUE_OUT_OF_RANGE"),
                      range.GetMin() * scalingFactor_, range.GetMax() * scalingFactor_);
}

std::wstring CNumericParameter::GetInvalidNumberFormatText() const {
    return TranslateText(L"EDMERROR_INVALID_NUMBER_FORMAT");
}

// --- Attributes ---

void CNumericParameter::SetDisplayFormat(const std::wstring& format) {
    options_.SetDisplayFormat(format);
    NotifyAttributeChanged();
}

void CNumericParameter::SetEditFormat(const std::wstring& format) {
    options_.SetEditFormat(format);
    NotifyAttributeChanged();
}

void CNumericParameter::SetScalingFactor(double factor) {
    scalingFactor_ = factor;
    NotifyAttributeChanged();
}

void CNumericParameter::SetOffset(double offset) {
    offset_ = offset;
    NotifyAttributeChanged();
}

void CNumericParameter::SetDefaultValue(double engineeringValue) {
    // An engineering value, unlike the limits of the ranges; it is not checked until
    // ApplyDefaultValue().
    defaultValue_ = engineeringValue;
    NotifyAttributeChanged();
}
