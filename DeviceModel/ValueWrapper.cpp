#include "DeviceModel/ValueWrapper.h"

#include <cstring>
#include <exception>
#include <stdexcept>
#include <vector>

#include "DeviceModel/BinaryBuffer.h"
#include "DeviceModel/IVirtualMemory.h"

namespace {

[[noreturn]] void Unsupported() {
    throw std::exception();
}

}  // namespace

CValueWrapper::CValueWrapper(LONG typeCode, LONG parameterId, IVirtualMemory& memory)
    : typeCode_(typeCode), parameterId_(parameterId), memory_(memory) {}

void CValueWrapper::Claim(ULONG size) {
    const CParametersLock lock(memory_);
    const std::vector<BYTE> zeros(size);
    CBinaryBuffer* dataSet = memory_.GetBuffer(false);
    CBinaryBuffer* workingCopy = memory_.GetBuffer(true);
    offset_ = dataSet->Append(zeros.data(), size);
    dataSet->KeepSize();
    if (workingCopy == dataSet) return;
    workingCopy->WriteAt(zeros.data(), size, offset_);
    workingCopy->KeepSize();
}

BYTE* CValueWrapper::GetRawData(USHORT) {
    const CParametersLock lock(memory_);
    CBinaryBuffer* dataSet = memory_.GetBuffer(false);
    if (ULONGLONG{offset_} + GetSize() > dataSet->GetSize()) {
        throw std::runtime_error("Invalid index at CValueWrapper::GetRawData");
    }
    return dataSet->GetData() + offset_;
}

void CValueWrapper::SetRawData(const BYTE* bytes, USHORT index) {
    if (index != WHOLE_VALUE) Unsupported();
    const CParametersLock lock(memory_);
    for (const bool workingCopy : {true, false}) {
        memory_.GetBuffer(workingCopy)->WriteAt(bytes, GetSize(), offset_);
    }
}

bool CValueWrapper::IsEqual(CValueWrapper& other) {
    const CParametersLock lock(memory_);
    const CParametersLock otherLock(other.memory_);
    return GetSize() == other.GetSize() && IsEqualToBytes(other.GetRawData());
}

bool CValueWrapper::IsEqualToBytes(const BYTE* bytes) {
    const CParametersLock lock(memory_);
    return std::memcmp(GetRawData(), bytes, GetSize()) == 0;
}

bool CValueWrapper::IsUnchangedInWorkingCopy() {
    const CParametersLock lock(memory_);
    return IsEqualToBuffer(*memory_.GetBuffer(true));
}

bool CValueWrapper::IsEqualToBuffer(const CBinaryBuffer& buffer) {
    return ULONGLONG{offset_} + GetSize() <= buffer.GetSize() && IsEqualToBytes(buffer.GetData() + offset_);
}

void CValueWrapper::NotifyChanged() {
    memory_.OnParameterValueChanged(parameterId_);
}

// --- What a kind of value has to bring itself ---

std::wstring CValueWrapper::GetString(USHORT) {
    Unsupported();
}
void CValueWrapper::SetString(const std::wstring&, USHORT) {
    Unsupported();
}
SHORT CValueWrapper::GetInt16(USHORT) {
    Unsupported();
}
LONG CValueWrapper::GetInt32(USHORT) {
    Unsupported();
}
std::int8_t CValueWrapper::GetInt8(USHORT) {
    Unsupported();
}
USHORT CValueWrapper::GetUInt16(USHORT) {
    Unsupported();
}
ULONG CValueWrapper::GetUInt32(USHORT) {
    Unsupported();
}
BYTE CValueWrapper::GetUInt8(USHORT) {
    Unsupported();
}
double CValueWrapper::GetDouble(USHORT) {
    Unsupported();
}
float CValueWrapper::GetFloat(USHORT) {
    Unsupported();
}
void CValueWrapper::SetFloat(float, USHORT) {
    Unsupported();
}
void CValueWrapper::SetDouble(double, USHORT) {
    Unsupported();
}
void CValueWrapper::SetInt16(SHORT, USHORT) {
    Unsupported();
}
void CValueWrapper::SetInt32(LONG, USHORT) {
    Unsupported();
}
void CValueWrapper::SetInt8(std::int8_t, USHORT) {
    Unsupported();
}
void CValueWrapper::SetUInt16(USHORT, USHORT) {
    Unsupported();
}
void CValueWrapper::SetUInt32(ULONG, USHORT) {
    Unsupported();
}
void CValueWrapper::SetUInt8(BYTE, USHORT) {
    Unsupported();
}
void CValueWrapper::SetDay(LONG) {
    Unsupported();
}
LONG CValueWrapper::GetDay() {
    Unsupported();
}
void CValueWrapper::SetMonth(LONG) {
    Unsupported();
}
LONG CValueWrapper::GetMonth() {
    Unsupported();
}
void CValueWrapper::SetYear(LONG) {
    Unsupported();
}
LONG CValueWrapper::GetYear() {
    Unsupported();
}
ULONG CValueWrapper::GetMilliseconds() {
    Unsupported();
}
void CValueWrapper::SetMilliseconds(ULONG) {
    Unsupported();
}
USHORT CValueWrapper::GetDays() {
    Unsupported();
}
void CValueWrapper::SetDays(USHORT) {
    Unsupported();
}
