#pragma once

#include <string>

#include "DeviceModel/ValueTypes.h"
#include "platform/system/Types.h"

class CBinaryBuffer;
class IVirtualMemory;

// Knows where the bytes of one parameter's value lie in its memory, and how to read and write them.
//
// A wrapper claims its bytes at the end of the memory's data set when it is made. Getters and setters work on
// the working copy while there is one; raw bytes are read from the data set and written to both. The memory's
// critical section is held while bytes are touched. What a kind of value does not support throws.
//
// An index names an element of a value. No kind has elements: the index is ignored, but some kinds refuse it
// with raw bytes.
class CValueWrapper {
public:
    static constexpr USHORT WHOLE_VALUE = 0xFFFF;

    CValueWrapper(LONG typeCode, LONG parameterId, IVirtualMemory& memory);
    virtual ~CValueWrapper() = default;
    CValueWrapper(const CValueWrapper&) = delete;
    CValueWrapper& operator=(const CValueWrapper&) = delete;

    // Points into the data set: whoever uses the bytes holds the memory's critical section.
    virtual BYTE* GetRawData(USHORT index = WHOLE_VALUE);
    virtual void SetRawData(const BYTE* bytes, USHORT index = WHOLE_VALUE);

    virtual std::wstring GetString(USHORT index = WHOLE_VALUE);
    virtual void SetString(const std::wstring& text, USHORT index = WHOLE_VALUE);

    virtual SHORT GetInt16(USHORT index = WHOLE_VALUE);
    virtual LONG GetInt32(USHORT index = WHOLE_VALUE);
    virtual std::int8_t GetInt8(USHORT index = WHOLE_VALUE);
    virtual USHORT GetUInt16(USHORT index = WHOLE_VALUE);
    virtual ULONG GetUInt32(USHORT index = WHOLE_VALUE);
    virtual BYTE GetUInt8(USHORT index = WHOLE_VALUE);
    virtual double GetDouble(USHORT index = WHOLE_VALUE);
    virtual float GetFloat(USHORT index = WHOLE_VALUE);

    virtual void SetFloat(float value, USHORT index = WHOLE_VALUE);
    virtual void SetDouble(double value, USHORT index = WHOLE_VALUE);
    virtual void SetInt16(SHORT value, USHORT index = WHOLE_VALUE);
    virtual void SetInt32(LONG value, USHORT index = WHOLE_VALUE);
    virtual void SetInt8(std::int8_t value, USHORT index = WHOLE_VALUE);
    virtual void SetUInt16(USHORT value, USHORT index = WHOLE_VALUE);
    virtual void SetUInt32(ULONG value, USHORT index = WHOLE_VALUE);
    virtual void SetUInt8(BYTE value, USHORT index = WHOLE_VALUE);

    virtual void SetDay(LONG day);
    virtual LONG GetDay();
    virtual void SetMonth(LONG month);
    virtual LONG GetMonth();
    virtual void SetYear(LONG year);
    virtual LONG GetYear();
    virtual ULONG GetMilliseconds();
    virtual void SetMilliseconds(ULONG milliseconds);
    virtual USHORT GetDays();
    virtual void SetDays(USHORT days);

    // These compare the value in the data set.
    virtual bool IsEqual(CValueWrapper& other);
    bool IsEqualToBytes(const BYTE* bytes);  // GetSize() of them
    virtual bool IsUnchangedInWorkingCopy();
    virtual bool IsEqualToBuffer(const CBinaryBuffer& buffer);  // with the value at the same place
    virtual bool IsNumeric() { return typeCode_ < ValueType::Enum8; }
    virtual ULONG GetSize() = 0;

protected:
    void NotifyChanged();
    // Places the value, as zero bytes, at the end of the memory's data set. For the constructor.
    void Claim(ULONG size);

    LONG typeCode_;     // a ValueType
    ULONG offset_ = 0;  // of its first byte in the data set and in the working copy
    LONG parameterId_;
    IVirtualMemory& memory_;
};
