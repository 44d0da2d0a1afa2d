/*
 * Keeps bytes in a vector whose length is the room, with the used size counted apart. New content
 * goes through Write, which grows the room as needed. Everything behind the used size stays zero,
 * and that is what fills a gap; whoever lowers the size must therefore zero the bytes, as Clear
 * does.
 */
#include "dtm/runtime/BinaryData.h"

#include <algorithm>
#include <limits>
#include <stdexcept>

#include "dtm/runtime/Conversions.h"

void CBinaryData::Reserve(ULONG n) {
    // Grows only; resize sets the new bytes to zero.
    if (n > bytes_.size()) bytes_.resize(n);
}

void CBinaryData::Allocate(ULONG n) {
    Reserve(n);
    Clear();
}

void CBinaryData::Clear() {
    std::ranges::fill(bytes_, BYTE{0});
    size_ = 0;
}

void CBinaryData::Free() {
    bytes_ = {};
    size_ = 0;
}

void CBinaryData::Write(const BYTE* bytes, ULONG n, ULONG offset) {
    // Added in 64 bits: 0xFFFFFFFE + 2 gives 0x100000000 and is refused, where 32 bits would wrap
    // to 0. Nothing has changed yet when this throws.
    const ULONGLONG end = ULONGLONG{offset} + n;
    if (end > std::numeric_limits<ULONG>::max()) throw std::runtime_error("Value is out of range");
    // Writing inside the block does not shorten it: 4 bytes at offset 1 of 8 leave 8.
    const ULONG size = std::max(size_, static_cast<ULONG>(end));
    const std::vector<BYTE> copy(bytes, bytes + n);  // they may be our own, which Reserve moves
    Reserve(size);
    std::ranges::copy(copy, bytes_.begin() + offset);
    size_ = size;
}

void CBinaryData::SetBytes(const BYTE* bytes, ULONG n) {
    if (!bytes || n == 0) {
        Free();
        return;
    }
    const std::vector<BYTE> copy(bytes, bytes + n);  // they may be our own, which Clear overwrites
    Clear();
    Write(copy.data(), n, 0);
}

void CBinaryData::SetFromText(std::wstring_view hexText, bool ignoreBlanks) {
    const std::vector<BYTE> bytes = CConversions::to_byte_array(hexText, ignoreBlanks);
    SetBytes(bytes.data(), static_cast<ULONG>(bytes.size()));
}

ULONG CBinaryData::AppendByte(BYTE value) {
    const ULONG offset = size_;
    Write(&value, 1, offset);
    return offset;
}

ULONG CBinaryData::Read(BYTE* target, ULONG n, ULONG offset) const {
    // An offset equal to the size throws too, so the subtraction below yields at least 1.
    if (offset >= size_) throw std::runtime_error("Invalid index at CBinaryData::Read");
    const ULONG count = std::min(n, size_ - offset);
    std::copy_n(bytes_.begin() + offset, count, target);
    return count;
}

BYTE CBinaryData::ReadByte(ULONG offset) const {
    BYTE value = 0;
    Read(&value, 1, offset);
    return value;
}

WORD CBinaryData::ReadWord(ULONG offset) const {
    // Starts as zeros, so a missing second byte is 0. A last byte 9A reads as 0x009A, or as 0x9A00
    // after the swap.
    BYTE bytes[2] = {};
    Read(bytes, 2, offset);
    if (isBigEndian_) SwapBytes(bytes, 2);
    return static_cast<WORD>(bytes[0] | bytes[1] << 8);
}

std::wstring CBinaryData::ToHexString(ULONG offset, ULONG count) const {
    if (size_ == 0) return {};
    // Both limits are cut to the used size, so a huge count means everything up to the end.
    const ULONG begin = std::min(offset, size_);
    return CConversions::to_hex_string(bytes_.data() + begin, std::min(count, size_ - begin));
}

void CBinaryData::SwapBytes(BYTE* bytes, ULONG n) {
    std::reverse(bytes, bytes + n);
}
