#pragma once

#include <algorithm>
#include <array>
#include <bit>
#include <string>
#include <vector>

#include "platform/system/Types.h"

// A value and its bytes in a buffer: the lowest byte first, whatever the machine's own order is.
template <class Value>
std::array<BYTE, sizeof(Value)> ToStoredBytes(Value value) {
    auto bytes = std::bit_cast<std::array<BYTE, sizeof(Value)>>(value);
    if constexpr (std::endian::native == std::endian::big) std::ranges::reverse(bytes);
    return bytes;
}
template <class Value>
Value FromStoredBytes(std::array<BYTE, sizeof(Value)> bytes) {
    if constexpr (std::endian::native == std::endian::big) std::ranges::reverse(bytes);
    return std::bit_cast<Value>(bytes);
}

// A growable block of bytes: the values of a data set, the bytes of a command. Values are stored least
// significant byte first. Failures are standard exceptions and leave the buffer as it was.
//
// A buffer has a smallest size, raised by what values claim in it and carried along by copies: replacing its
// content never makes it shorter, so that no value loses its place.
class CBinaryBuffer {
public:
    CBinaryBuffer() = default;
    explicit CBinaryBuffer(ULONG capacity) { EnsureSize(capacity); }
    CBinaryBuffer(const CBinaryBuffer&) = default;
    CBinaryBuffer& operator=(const CBinaryBuffer& other);
    virtual ~CBinaryBuffer() = default;

    void Clear() { Assign(nullptr, 0); }  // down to the smallest size, whose bytes keep their values
    BYTE* GetData() { return bytes_.data(); }
    const BYTE* GetData() const { return bytes_.data(); }
    ULONG GetSize() const { return static_cast<ULONG>(bytes_.size()); }
    bool IsEqual(const CBinaryBuffer& other) const { return bytes_ == other.bytes_; }
    bool IsNotEqual(const CBinaryBuffer& other) const { return !IsEqual(other); }

    // Room for n bytes, no more.
    void EnsureSize(ULONG n);
    // Everything up to the current end keeps its place from now on.
    void KeepSize() { smallestSize_ = GetSize(); }

    void Assign(const BYTE* bytes, ULONG n);
    // The position may be anywhere up to the current end. Returns the new size.
    ULONG WriteAt(const BYTE* bytes, ULONG n, ULONG position);
    ULONG Append(const BYTE* bytes, ULONG n);  // returns the position of the bytes

    ULONG AppendDouble(double value) { return AppendValue(value); }
    ULONG AppendFloat(float value) { return AppendValue(value); }
    ULONG AppendUInt32(ULONG value) { return AppendValue(value); }
    ULONG AppendInt32(LONG value) { return AppendValue(value); }
    ULONG AppendUInt24(ULONG value);
    ULONG AppendInt24(LONG value);
    ULONG AppendUInt16(USHORT value) { return AppendValue(value); }
    ULONG AppendInt16(SHORT value) { return AppendValue(value); }
    ULONG AppendUInt8(BYTE value) { return AppendValue(value); }
    ULONG AppendInt8(std::int8_t value) { return AppendValue(value); }

    void WriteDoubleAt(double value, ULONG position) { WriteValueAt(value, position); }
    void WriteFloatAt(float value, ULONG position) { WriteValueAt(value, position); }
    void WriteUInt32At(ULONG value, ULONG position) { WriteValueAt(value, position); }
    void WriteInt32At(LONG value, ULONG position) { WriteValueAt(value, position); }
    void WriteUInt24At(ULONG value, ULONG position);
    void WriteInt24At(LONG value, ULONG position);
    void WriteUInt16At(USHORT value, ULONG position) { WriteValueAt(value, position); }
    void WriteInt16At(SHORT value, ULONG position) { WriteValueAt(value, position); }
    void WriteUInt8At(BYTE value, ULONG position) { WriteValueAt(value, position); }
    void WriteInt8At(std::int8_t value, ULONG position) { WriteValueAt(value, position); }

    // As many bytes as there are from the position on, at most n. A position at the end or behind it throws.
    ULONG Read(BYTE* destination, ULONG n, ULONG position) const;
    // A value that the buffer ends in has zeros in place of its missing bytes.
    double ReadDouble(ULONG position) const { return ReadValue<double>(position); }
    float ReadFloat(ULONG position) const { return ReadValue<float>(position); }
    ULONG ReadUInt32(ULONG position) const { return ReadValue<ULONG>(position); }
    LONG ReadInt32(ULONG position) const { return ReadValue<LONG>(position); }
    ULONG ReadUInt24(ULONG position) const { return ReadValue<ULONG>(position, 3); }
    LONG ReadInt24(ULONG position) const;
    USHORT ReadUInt16(ULONG position) const { return ReadValue<USHORT>(position); }
    SHORT ReadInt16(ULONG position) const { return ReadValue<SHORT>(position); }
    BYTE ReadUInt8(ULONG position) const { return ReadValue<BYTE>(position); }
    std::int8_t ReadInt8(ULONG position) const { return ReadValue<std::int8_t>(position); }

    BYTE& operator[](ULONG index);

    // Two hexadecimal digits for each byte.
    void AssignFromHexString(const std::wstring& text);
    std::wstring ToHexString() const;

private:
    template <class Value>
    ULONG AppendValue(Value value) {
        return Append(ToStoredBytes(value).data(), sizeof value);
    }
    template <class Value>
    void WriteValueAt(Value value, ULONG position) {
        WriteAt(ToStoredBytes(value).data(), sizeof value, position);
    }
    template <class Value>
    Value ReadValue(ULONG position, ULONG size = sizeof(Value)) const {
        std::array<BYTE, sizeof(Value)> bytes{};
        Read(bytes.data(), size, position);
        return FromStoredBytes<Value>(bytes);
    }

    std::vector<BYTE> bytes_;
    ULONG smallestSize_ = 0;
};

void ReverseBytes(BYTE* bytes, ULONG n);
