#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/system/Types.h"

// A growing block of bytes: the images that are read from the actuator and from its files.
class CBinaryData {
public:
    void Reserve(ULONG n);
    void Allocate(ULONG n);  // room for n bytes, none used
    void Clear();            // keeps the room
    void Free();

    // Fills a gap before the offset with zeros. Throws "Value is out of range" when the end lies beyond 32
    // bits.
    void Write(const BYTE* bytes, ULONG n, ULONG offset);
    void SetBytes(const BYTE* bytes, ULONG n);
    void SetFromText(std::wstring_view hexText, bool ignoreBlanks);
    ULONG AppendByte(BYTE value);  // returns its offset

    const BYTE* GetData() const { return bytes_.data(); }
    ULONG GetSize() const { return size_; }

    // Copies what there is of the n bytes and returns their number; none at all throws "Invalid index ...".
    ULONG Read(BYTE* target, ULONG n, ULONG offset) const;
    BYTE ReadByte(ULONG offset) const;
    WORD ReadWord(ULONG offset) const;                               // a missing second byte counts as 0
    void SetBigEndian(bool bigEndian) { isBigEndian_ = bigEndian; }  // for ReadWord

    std::wstring ToHexString(ULONG offset, ULONG count) const;

    static void SwapBytes(BYTE* bytes, ULONG n);  // reverses them

private:
    std::vector<BYTE> bytes_;  // the room; zero behind the used size
    ULONG size_ = 0;           // what is used of it
    bool isBigEndian_ = false;
};
