#pragma once

#include "DeviceModel/EnumeratedParameter.h"

// A value that is one of a list of entries. Users choose by number, never by text.
//
// It can be the unit of temperatures: choosing another unit then converts the dependent float parameters that
// have an associated parameter.
class CEnumParameter : public CEnumeratedParameter {
public:
    static constexpr LONG OPTION_BUTTONS = 2;  // a display style; every other one is a combo box

    using CEnumeratedParameter::CEnumeratedParameter;

    bool SetFromEngineeringValue(const std::wstring& text, std::wstring& error) override;
    // The first entry, unless a default is set.
    void ApplyDefaultValue() override;

    bool IsPossibleValue(ULONG value) { return possibleValues_.Find(value).has_value(); }
    bool GetPossibleValueAt(ULONG position, ULONG& value) { return TryGetPossibleValueAt(position, value); }
    std::wstring GetCurrentValueDescription() { return GetValueDescription(GetValue()); }
    std::wstring GetCurrentValueHelp() { return GetValueHelp(GetValue()); }
    ULONG GetCurrentValueIndex() { return possibleValues_.GetPosition(GetValue()); }

    // Of the option buttons: in a row, and how many (-1: no limit).
    void GetOptionLayout(bool& horizontal, LONG& itemsPerLine) const {
        horizontal = false;
        itemsPerLine = -1;
    }

    void SetTemperatureUnit(bool isUnit) { isTemperatureUnit_ = isUnit; }

protected:
    bool AcceptsNumber(ULONG number, std::wstring& error) override;
    void OnDependentsInvalidated() override;
    void OnValueRefused(const std::wstring& message) override;

private:
    ULONG previousValue_ = 0;  // when the user last edited it
    bool isTemperatureUnit_ = false;
};

using CEnum8Parameter = CEnumeratedParameterOf<ValueType::Enum8, ValueType::UInt8, CEnumParameter>;
using CEnum16Parameter = CEnumeratedParameterOf<ValueType::Enum16, ValueType::UInt16, CEnumParameter>;
using CEnum24Parameter = CEnumeratedParameterOf<ValueType::Enum24, ValueType::UInt24, CEnumParameter>;
using CEnum32Parameter = CEnumeratedParameterOf<ValueType::Enum32, ValueType::UInt32, CEnumParameter>;
