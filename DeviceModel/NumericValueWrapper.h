#pragma once

#include "DeviceModel/ValueWrapper.h"

// One kind of number as it is stored.
struct NumericType {
    LONG code;  // a ValueType
    ULONG size;
    double lowest;
    double highest;
    // The typed getters and setters of the value wrapper that this kind has, one bit each.
    unsigned readableAs;
    unsigned writableFrom;
    bool takesAnyIndex;  // with raw bytes, and ignores it

    bool IsFloating() const { return code >= ValueType::Float; }
    bool IsSigned() const { return lowest < 0; }
};

// Throws for a code that is no number.
const NumericType& GetNumericType(LONG code);

// The value of a number. A setter writes, and reports the change, only when the value becomes another one.
// When an updater fails over that, the setter throws, and the number before comes back.
class CNumericValueWrapper : public CValueWrapper {
public:
    CNumericValueWrapper(LONG typeCode, LONG parameterId, IVirtualMemory& memory);

    // Writes a number that the kind can hold; whoever calls it has tested that.
    void SetNumber(double value);

    void SetRawData(const BYTE* bytes, USHORT index) override;
    std::wstring GetString(USHORT) override;
    ULONG GetSize() override { return type_.size; }

    SHORT GetInt16(USHORT) override;
    LONG GetInt32(USHORT) override;
    std::int8_t GetInt8(USHORT) override;
    USHORT GetUInt16(USHORT) override;
    ULONG GetUInt32(USHORT) override;
    BYTE GetUInt8(USHORT) override;
    double GetDouble(USHORT) override;
    float GetFloat(USHORT) override;

    void SetFloat(float value, USHORT) override;
    void SetDouble(double value, USHORT) override;
    void SetInt16(SHORT value, USHORT) override;
    void SetInt32(LONG value, USHORT) override;
    void SetInt8(std::int8_t value, USHORT) override;
    void SetUInt16(USHORT value, USHORT) override;
    void SetUInt32(ULONG value, USHORT) override;
    void SetUInt8(BYTE value, USHORT) override;

private:
    template <class Value>
    Value Read(unsigned access);
    template <class Value>
    void Write(unsigned access, Value value);
    double ReadNumber();
    void WriteNumber(double value);

    const NumericType& type_;
};
