#pragma once

#include "DeviceModel/EnumeratedParameter.h"

// A set of flag bits, whose entries name the bits by their masks. Every number of its width is allowed.
class CBitEnumParameter : public CEnumeratedParameter {
public:
    static constexpr LONG LED = 1;  // a display style; every other one is a list of bits

    using CEnumeratedParameter::CEnumeratedParameter;

    void ApplyDefaultValue() override { SetValue(defaultValue_.value_or(0)); }

    ULONG GetPossibleValueAt(ULONG position);  // throws "Invalid index"
    LONG GetStatusOfValue(ULONG mask);         // 2 for a mask without entry
};

using CBitEnum8Parameter = CEnumeratedParameterOf<ValueType::BitEnum8, ValueType::UInt8, CBitEnumParameter>;
using CBitEnum16Parameter =
    CEnumeratedParameterOf<ValueType::BitEnum16, ValueType::UInt16, CBitEnumParameter>;
using CBitEnum24Parameter =
    CEnumeratedParameterOf<ValueType::BitEnum24, ValueType::UInt24, CBitEnumParameter>;
using CBitEnum32Parameter =
    CEnumeratedParameterOf<ValueType::BitEnum32, ValueType::UInt32, CBitEnumParameter>;
