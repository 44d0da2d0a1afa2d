#include "DeviceModel/NumericValueWrapper.h"

#include <algorithm>
#include <cstring>
#include <iterator>
#include <limits>
#include <stdexcept>

#include "DeviceModel/BinaryBuffer.h"
#include "DeviceModel/IVirtualMemory.h"
#include "DeviceModel/ValueTypes.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/LanguageSupport.h"
#include "platform/system/Text.h"

namespace {

enum Access : unsigned {
    I8 = 1,
    I16 = 2,
    I32 = 4,
    U8 = 8,
    U16 = 16,
    U32 = 32,
    F32 = 64,
    F64 = 128,
};

constexpr double largestFloat = std::numeric_limits<float>::max();
constexpr double largestDouble = std::numeric_limits<double>::max();

constexpr NumericType types[] = {
    {ValueType::UInt8, 1, 0, 255, I32 | U8 | U16 | U32 | F64, I8 | U8 | U32, true},
    {ValueType::UInt16, 2, 0, 65535, U16 | U32 | F64, I8 | U8 | U16, true},
    {ValueType::UInt24, 3, 0, 16777215, U32 | F64, I8 | U8 | U16 | U32, true},
    {ValueType::UInt32, 4, 0, 4294967295, U32 | F64, I8 | U8 | U16 | U32, true},
    {ValueType::Int8, 1, -128, 127, I8 | I16 | I32 | F64, I8 | I32, false},
    {ValueType::Int16, 2, -32768, 32767, I16 | I32 | F64, I8 | I16 | U8, false},
    {ValueType::Int24, 3, -8388608, 8388607, I32 | F64, I8 | I16 | I32, true},
    {ValueType::Int32, 4, -2147483648.0, 2147483647, I32 | F64, I8 | I16 | I32 | U8 | U16, false},
    {ValueType::Float, 4, -largestFloat, largestFloat, F32 | F64, I8 | I16 | U8 | F32, false},
    {ValueType::Double, 8, -largestDouble, largestDouble, F64, I8 | I16 | U8 | F32 | F64, false},
};

void Require(unsigned operations, unsigned access) {
    if (!(operations & access)) throw std::exception();
}

}  // namespace

const NumericType& GetNumericType(LONG code) {
    const auto found = std::ranges::find(types, code, &NumericType::code);
    if (found == std::end(types)) throw std::invalid_argument("This value type is no number");
    return *found;
}

CNumericValueWrapper::CNumericValueWrapper(LONG typeCode, LONG parameterId, IVirtualMemory& memory)
    : CValueWrapper(typeCode, parameterId, memory), type_(GetNumericType(typeCode)) {
    Claim(type_.size);
}

void CNumericValueWrapper::SetRawData(const BYTE* bytes, USHORT index) {
    CValueWrapper::SetRawData(bytes, type_.takesAnyIndex ? WHOLE_VALUE : index);
}

std::wstring CNumericValueWrapper::GetString(USHORT) {
    const double value = ReadNumber();
    return type_.IsFloating() ? CConversions::to_string(value)
                              : CConversions::to_string(static_cast<LONGLONG>(value));
}

double CNumericValueWrapper::ReadNumber() {
    const CParametersLock lock(memory_);
    const CBinaryBuffer& buffer = *memory_.GetBuffer(true);
    switch (typeCode_) {
        case ValueType::Float: return buffer.ReadFloat(offset_);
        case ValueType::Double: return buffer.ReadDouble(offset_);
        case ValueType::Int8: return buffer.ReadInt8(offset_);
        case ValueType::Int16: return buffer.ReadInt16(offset_);
        case ValueType::Int24: return buffer.ReadInt24(offset_);
        case ValueType::Int32: return buffer.ReadInt32(offset_);
        case ValueType::UInt8: return buffer.ReadUInt8(offset_);
        case ValueType::UInt16: return buffer.ReadUInt16(offset_);
        case ValueType::UInt24: return buffer.ReadUInt24(offset_);
        default: return buffer.ReadUInt32(offset_);
    }
}

void CNumericValueWrapper::SetNumber(double value) {
    if (typeCode_ == ValueType::Float) value = static_cast<float>(value);  // as it will be read again
    const double before = ReadNumber();
    if (before == value) return;
    WriteNumber(value);
    try {
        NotifyChanged();
    } catch (...) {
        WriteNumber(before);  // nobody is told of it: the updater would fail again
        throw;
    }
}

void CNumericValueWrapper::WriteNumber(double value) {
    const CParametersLock lock(memory_);
    CBinaryBuffer& buffer = *memory_.GetBuffer(true);
    if (typeCode_ == ValueType::Float) {
        buffer.WriteFloatAt(static_cast<float>(value), offset_);
    } else if (typeCode_ == ValueType::Double) {
        buffer.WriteDoubleAt(value, offset_);
    } else {
        buffer.WriteAt(ToStoredBytes(static_cast<LONGLONG>(value)).data(), type_.size, offset_);
    }
}

// --- Typed access ---

template <class Value>
Value CNumericValueWrapper::Read(unsigned access) {
    Require(type_.readableAs, access);
    return static_cast<Value>(ReadNumber());
}

// What does not fit is ignored or refused, as the kind has it.
template <class Value>
void CNumericValueWrapper::Write(unsigned access, Value value) {
    Require(type_.writableFrom, access);
    const auto number = static_cast<double>(value);
    if (!type_.IsFloating() && (number < type_.lowest || number > type_.highest)) {
        if (typeCode_ == ValueType::Int8 || (!type_.IsSigned() && number < 0)) return;
        if (typeCode_ == ValueType::Int24) {
            throw std::range_error("Int32 used for Int24Parameters is bigger than INT24_MAX");
        }
        throw std::range_error(ToUtf8(TranslateText(L"EDMERROR_ENGINEERING_VALUE_OUT_OF_RANGE")));
    }
    SetNumber(number);
}

SHORT CNumericValueWrapper::GetInt16(USHORT) {
    return Read<SHORT>(I16);
}
LONG CNumericValueWrapper::GetInt32(USHORT) {
    return Read<LONG>(I32);
}
std::int8_t CNumericValueWrapper::GetInt8(USHORT) {
    return Read<std::int8_t>(I8);
}
USHORT CNumericValueWrapper::GetUInt16(USHORT) {
    return Read<USHORT>(U16);
}
ULONG CNumericValueWrapper::GetUInt32(USHORT) {
    return Read<ULONG>(U32);
}
BYTE CNumericValueWrapper::GetUInt8(USHORT) {
    return Read<BYTE>(U8);
}
double CNumericValueWrapper::GetDouble(USHORT) {
    return Read<double>(F64);
}
float CNumericValueWrapper::GetFloat(USHORT) {
    return Read<float>(F32);
}

void CNumericValueWrapper::SetFloat(float value, USHORT) {
    Write(F32, value);
}
void CNumericValueWrapper::SetDouble(double value, USHORT) {
    Write(F64, value);
}
void CNumericValueWrapper::SetInt16(SHORT value, USHORT) {
    Write(I16, value);
}
void CNumericValueWrapper::SetInt32(LONG value, USHORT) {
    Write(I32, value);
}
void CNumericValueWrapper::SetInt8(std::int8_t value, USHORT) {
    Write(I8, value);
}
void CNumericValueWrapper::SetUInt16(USHORT value, USHORT) {
    Write(U16, value);
}
void CNumericValueWrapper::SetUInt32(ULONG value, USHORT) {
    Write(U32, value);
}
void CNumericValueWrapper::SetUInt8(BYTE value, USHORT) {
    Write(U8, value);
}
