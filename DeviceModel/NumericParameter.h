#pragma once

#include <string>
#include <vector>

#include "DeviceModel/NumericValueWrapper.h"
#include "DeviceModel/PrimitiveParameter.h"
#include "DeviceModel/ValueTypes.h"

// Allowed raw values, both ends included.
class CNumericRange {
public:
    CNumericRange(double minimum, double maximum) : minimum_(minimum), maximum_(maximum) {}

    double GetMin() const { return minimum_; }
    void SetMin(double minimum) { minimum_ = minimum; }
    double GetMax() const { return maximum_; }
    void SetMax(double maximum) { maximum_ = maximum; }
    bool Contains(double value) const;

private:
    double minimum_;
    double maximum_;
};

// How a number is shown and edited. The formats are those of printf, the display format in lower case; an
// empty one is the default of the type. These setters notify nobody.
class CNumericOptions {
public:
    const std::wstring& GetDisplayFormat() const { return displayFormat_; }
    void SetDisplayFormat(const std::wstring& format);
    const std::wstring& GetEditFormat() const { return editFormat_; }  // for the user interfaces
    void SetEditFormat(const std::wstring& format) { editFormat_ = format; }

private:
    std::wstring displayFormat_;
    std::wstring editFormat_;
};

// An integer or floating-point value, shown and edited as its engineering value:
// (raw value + offset) * scaling factor.
class CNumericParameter : public CPrimitiveParameter {
public:
    CNumericParameter(LONG valueType, const std::wstring& name, IVirtualMemory& memory, LONG id);

    std::wstring GetEngineeringValue() override;
    bool SetFromEngineeringValue(const std::wstring& text, std::wstring& error) override;
    void ApplyDefaultValue() override;

    // Without ranges every value of the type is allowed. Ranges hold raw values.
    void AddRange(double minimum, double maximum) { ranges_.emplace_back(minimum, maximum); }
    void SetRanges(std::vector<CNumericRange> ranges);
    // Index 0 makes a range that is open at the other end when there is none; any other index must exist.
    void SetMinValue(double minimum, ULONG index);
    void SetMaxValue(double maximum, ULONG index);
    const std::vector<CNumericRange>& GetRanges() const { return ranges_; }
    bool IsInRange(double rawValue) const;
    bool IsValueInRange() { return IsInRange(GetValueWrapper()->GetDouble()); }
    bool HasTypeRangeOnly() const;

    // False, with the reason, when the stored value is not allowed.
    bool CheckValue(std::wstring& error);

    CNumericOptions& GetOptions() { return options_; }
    void SetDisplayFormat(const std::wstring& format);
    void SetEditFormat(const std::wstring& format);
    void SetScalingFactor(double factor);
    double GetScalingFactor() const { return scalingFactor_; }
    void SetOffset(double offset);
    double GetOffset() const { return offset_; }
    void SetDefaultValue(double engineeringValue);

    // The limits of a range as the values are shown; an open end has the type's own limit.
    std::wstring GetMinimumText(const CNumericRange& range) const;
    std::wstring GetMaximumText(const CNumericRange& range) const;
    // Of the first range.
    std::wstring GetMinValueText() const;
    std::wstring GetMaxValueText() const;
    std::wstring GetOutOfRangeText() const;
    std::wstring GetInvalidNumberFormatText() const;

private:
    CNumericRange* FindRange(ULONG index, const CNumericRange& first);
    std::wstring FormatEngineeringValue(double value) const;
    std::wstring FormatLimit(double limit, double open, double typeLimit) const;

    const NumericType& type_;
    std::vector<CNumericRange> ranges_;
    CNumericOptions options_;
    double offset_ = 0;
    double scalingFactor_ = 1;
    double defaultValue_ = 0;
};

template <LONG valueType, class Value, void (CValueWrapper::*set)(Value, USHORT)>
class CNumericParameterOf : public CNumericParameter {
public:
    CNumericParameterOf(const std::wstring& name, IVirtualMemory& memory, LONG id)
        : CNumericParameter(valueType, name, memory, id) {}

    void SetValue(Value value) { (GetValueWrapper()->*set)(value, CValueWrapper::WHOLE_VALUE); }
    Value GetValue() { return static_cast<Value>(GetValueWrapper()->GetDouble()); }
};

using CUInt8Parameter = CNumericParameterOf<ValueType::UInt8, BYTE, &CValueWrapper::SetUInt8>;
using CUInt16Parameter = CNumericParameterOf<ValueType::UInt16, USHORT, &CValueWrapper::SetUInt16>;
using CUInt24Parameter = CNumericParameterOf<ValueType::UInt24, ULONG, &CValueWrapper::SetUInt32>;
using CUInt32Parameter = CNumericParameterOf<ValueType::UInt32, ULONG, &CValueWrapper::SetUInt32>;
using CInt8Parameter = CNumericParameterOf<ValueType::Int8, std::int8_t, &CValueWrapper::SetInt8>;
using CInt16Parameter = CNumericParameterOf<ValueType::Int16, SHORT, &CValueWrapper::SetInt16>;
using CInt24Parameter = CNumericParameterOf<ValueType::Int24, LONG, &CValueWrapper::SetInt32>;
using CInt32Parameter = CNumericParameterOf<ValueType::Int32, LONG, &CValueWrapper::SetInt32>;
using CFloatParameter = CNumericParameterOf<ValueType::Float, float, &CValueWrapper::SetFloat>;
using CDoubleParameter = CNumericParameterOf<ValueType::Double, double, &CValueWrapper::SetDouble>;
