#pragma once

#include <memory>
#include <string>

#include "platform/system/Types.h"

// A growable block of bytes: the values of a data set, the bytes of a command. Values are stored least
// significant byte first.
//
// A buffer has a smallest size, raised by what values claim in it and carried along by copies: replacing its
// content never makes it shorter, so that no value loses its place.
class CBinaryBuffer {
public:
    CBinaryBuffer() = default;
    explicit CBinaryBuffer(ULONG capacity);
    CBinaryBuffer(const CBinaryBuffer& other);
    CBinaryBuffer& operator=(const CBinaryBuffer& other);
    virtual ~CBinaryBuffer() = default;

    void Clear();
    BYTE* GetData() { return data_.get(); }
    const BYTE* GetData() const { return data_.get(); }
    ULONG GetSize() const { return size_; }
    bool IsEqual(const CBinaryBuffer& other) const;
    bool IsNotEqual(const CBinaryBuffer& other) const { return !IsEqual(other); }

    // Room for n bytes, no more: the new bytes are zero.
    void EnsureSize(ULONG n);
    // Everything from now on up to the current end keeps its place.
    void KeepSize();

    void Assign(const BYTE* bytes, ULONG n);
    // The position may be anywhere up to the current end. Returns the new size.
    ULONG WriteAt(const BYTE* bytes, ULONG n, ULONG position);
    ULONG Append(const BYTE* bytes, ULONG n);  // returns the position of the bytes

    ULONG AppendDouble(double value);
    ULONG AppendFloat(float value);
    ULONG AppendUInt32(ULONG value);
    ULONG AppendInt32(LONG value);
    ULONG AppendUInt24(ULONG value);
    ULONG AppendInt24(LONG value);
    ULONG AppendUInt16(USHORT value);
    ULONG AppendInt16(SHORT value);
    ULONG AppendUInt8(BYTE value);
    ULONG AppendInt8(std::int8_t value);

    void WriteDoubleAt(double value, ULONG position);
    void WriteFloatAt(float value, ULONG position);
    void WriteUInt32At(ULONG value, ULONG position);
    void WriteInt32At(LONG value, ULONG position);
    void WriteUInt24At(ULONG value, ULONG position);
    void WriteInt24At(LONG value, ULONG position);
    void WriteUInt16At(USHORT value, ULONG position);
    void WriteInt16At(SHORT value, ULONG position);
    void WriteUInt8At(BYTE value, ULONG position);
    void WriteInt8At(std::int8_t value, ULONG position);

    // As many bytes as there are from the position on, at most n; a position at the end or behind it throws.
    ULONG Read(BYTE* destination, ULONG n, ULONG position) const;
    double ReadDouble(ULONG position) const;
    float ReadFloat(ULONG position) const;
    ULONG ReadUInt32(ULONG position) const;
    LONG ReadInt32(ULONG position) const;
    ULONG ReadUInt24(ULONG position) const;
    LONG ReadInt24(ULONG position) const;
    USHORT ReadUInt16(ULONG position) const;
    SHORT ReadInt16(ULONG position) const;
    BYTE ReadUInt8(ULONG position) const;
    std::int8_t ReadInt8(ULONG position) const;

    BYTE& operator[](ULONG index);

    void AssignFromHexString(const std::wstring& text);
    std::wstring ToHexString() const;

private:
    std::unique_ptr<BYTE[]> data_;
    ULONG size_ = 0;
    ULONG capacity_ = 0;
    ULONG smallestSize_ = 0;
};

void ReverseBytes(BYTE* bytes, ULONG n);
