#pragma once

#include <optional>

#include "DeviceModel/PossibleValues.h"
#include "DeviceModel/PrimitiveParameter.h"

// What enumerations and bit enumerations share: an unsigned number of one to four bytes, edited as a decimal
// number, and the entries that give numbers a meaning. Numbers from code are cut to 8 or 16 bits; setting one
// that is too large for 24 bits throws.
class CEnumeratedParameter : public CPrimitiveParameter {
public:
    bool SetFromEngineeringValue(const std::wstring& text, std::wstring& error) override;

    void AddPossibleValue(ULONG value, const std::wstring& description, const std::wstring& help) {
        possibleValues_.Add({Cut(value), description, help});
    }
    virtual void ClearPossibleValues() { possibleValues_.Clear(); }
    // The whole list at once, for changes while others use it. The user interfaces hear of another list.
    void SetPossibleValues(std::vector<CPossibleEnumValue> values);
    virtual ULONG GetPossibleValueCount() { return possibleValues_.GetCount(); }
    // False, and no value, for a position behind the last entry.
    bool TryGetPossibleValueAt(ULONG position, ULONG& value);
    // Text keys; "UNKNOWN_VALUE" for a value without entry.
    std::wstring GetValueDescription(ULONG value);
    std::wstring GetValueHelp(ULONG value);

    virtual void SetDefaultValue(ULONG value) { defaultValue_ = value; }
    // How the user interfaces show the parameter.
    virtual void SetDisplayStyle(LONG style) { displayStyle_ = style; }
    LONG GetDisplayStyle() const { return displayStyle_; }

    void SetValue(ULONG value);
    ULONG GetValue() { return GetValueWrapper()->GetUInt32(); }

protected:
    // The numeric type has the width of the values.
    CEnumeratedParameter(LONG valueType, LONG numericType, const std::wstring& name, IVirtualMemory& memory,
                         LONG id);

    // The last test of an edited number; false with the reason.
    virtual bool AcceptsNumber(ULONG, std::wstring&) { return true; }
    ULONG Cut(ULONG value);

    CPossibleValues possibleValues_;
    std::optional<ULONG> defaultValue_;

private:
    LONG displayStyle_ = 0;
};

// An enumeration, or a bit enumeration, of one width.
template <LONG valueType, LONG numericType, class Enumeration>
class CEnumeratedParameterOf : public Enumeration {
public:
    CEnumeratedParameterOf(const std::wstring& name, IVirtualMemory& memory, LONG id)
        : Enumeration(valueType, numericType, name, memory, id) {}
};
