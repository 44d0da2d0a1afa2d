/*
 * Changes and reads a growable block of bytes. Assign replaces the content, but not below the
 * smallest size; WriteAt overwrites and grows, and appending is a write at the current end.
 * Numbers go through WriteAt and Read, so their checks of position and overflow stand in one
 * place.
 */
#include "DeviceModel/BinaryBuffer.h"

#include <algorithm>
#include <cstring>
#include <new>
#include <stdexcept>

#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/Logger.h"

namespace {

constexpr ULONG maxUInt24 = 0xFFFFFF;
constexpr LONG maxInt24 = 0x7FFFFF;

}  // namespace

CBinaryBuffer& CBinaryBuffer::operator=(const CBinaryBuffer& other) {
    if (this == &other) return *this;
    Assign(other.GetData(), other.GetSize());
    // The larger size wins, so a buffer that keeps 4 bytes still has 4 after an empty one is
    // assigned.
    smallestSize_ = std::max(smallestSize_, other.smallestSize_);
    return *this;
}

void CBinaryBuffer::EnsureSize(ULONG n) {
    try {
        bytes_.reserve(n);
    } catch (const std::bad_alloc&) {
        throw std::runtime_error("No memory at CBinaryBuffer::EnsureSize");
    }
}

void CBinaryBuffer::Assign(const BYTE* bytes, ULONG n) {
    if (!bytes) n = 0;
    // With a smallest size of 4, FFFE over 01020304 gives FFFE0304; from a longer buffer the
    // resize cuts off what lies behind the fourth byte.
    if (n < smallestSize_) {
        GetLogger().Log(LogLevel::Warning, {}, FormatSourceLocation(),
                        L"The new content of a buffer is too short; the rest keeps its values");
        std::copy_n(bytes, n, bytes_.begin());
        bytes_.resize(smallestSize_);
        return;
    }
    std::vector<BYTE> content(bytes, bytes + n);  // the bytes may lie in this buffer
    bytes_ = std::move(content);
}

ULONG CBinaryBuffer::WriteAt(const BYTE* bytes, ULONG n, ULONG position) {
    if (position > GetSize()) throw std::runtime_error("Invalid index at CBinaryBuffer::WriteAt");
    // Added in 64 bits, because 4 + 0xFFFFFFFF would wrap to 3 in 32 bits and pass as a short
    // write.
    const ULONGLONG end = ULONGLONG{position} + n;
    if (end > 0xFFFFFFFF) throw std::runtime_error("No memory at CBinaryBuffer::EnsureSize");
    // The bytes may lie in this buffer, which growing moves.
    if (end <= GetSize()) {
        if (n > 0) std::memmove(bytes_.data() + position, bytes, n);
        return GetSize();
    }
    const std::vector<BYTE> source(bytes, bytes + n);
    // Reserving first means that the resize needs no memory, so a failure comes before the content
    // changes.
    EnsureSize(static_cast<ULONG>(end));
    bytes_.resize(end);
    std::copy(source.begin(), source.end(), bytes_.begin() + position);
    return GetSize();
}

ULONG CBinaryBuffer::Append(const BYTE* bytes, ULONG n) {
    const ULONG position = GetSize();
    WriteAt(bytes, n, position);
    return position;
}

ULONG CBinaryBuffer::AppendUInt24(ULONG value) {
    if (value > maxUInt24) throw std::range_error("Value is too large for an UInt24");
    // The lowest byte comes first, so the first three of four bytes hold the value: 0x123456 is
    // stored as 56 34 12.
    return Append(ToStoredBytes(value).data(), 3);
}

ULONG CBinaryBuffer::AppendInt24(LONG value) {
    if (value > maxInt24) throw std::range_error("Value is too large for an Int24");
    return Append(ToStoredBytes(value).data(), 3);
}

void CBinaryBuffer::WriteUInt24At(ULONG value, ULONG position) {
    if (value > maxUInt24) throw std::range_error("Value is too large for UInt24");
    WriteAt(ToStoredBytes(value).data(), 3, position);
}

void CBinaryBuffer::WriteInt24At(LONG value, ULONG position) {
    if (value > maxInt24) throw std::range_error("Value is too large for Int24");
    WriteAt(ToStoredBytes(value).data(), 3, position);
}

ULONG CBinaryBuffer::Read(BYTE* destination, ULONG n, ULONG position) const {
    if (position >= GetSize()) throw std::runtime_error("Invalid index at CBinaryBuffer::Read");
    // Compared with what is left instead of adding position and n, which could wrap: with 4 bytes,
    // position 3 and n 0xFFFFFFFF the count is 1.
    const ULONG count = std::min(n, GetSize() - position);
    std::copy_n(bytes_.begin() + position, count, destination);
    return count;
}

LONG CBinaryBuffer::ReadInt24(ULONG position) const {
    const auto value = static_cast<LONG>(ReadUInt24(position));
    // Bit 23 is the sign: 0xFFFFFE is above the maximum, so 0x1000000 is taken off and -2 remains.
    return value > maxInt24 ? value - 0x1000000 : value;
}

BYTE& CBinaryBuffer::operator[](ULONG index) {
    if (index >= GetSize()) throw std::invalid_argument("Invalid index at CBinaryBuffer::operator[]");
    return bytes_[index];
}

void CBinaryBuffer::AssignFromHexString(const std::wstring& text) {
    // Converted before the buffer is touched, so a text that cannot be converted leaves the
    // content as it was.
    const std::vector<BYTE> bytes = CConversions::to_byte_array(text);
    Assign(bytes.data(), static_cast<ULONG>(bytes.size()));
}

std::wstring CBinaryBuffer::ToHexString() const {
    return bytes_.empty() ? std::wstring() : CConversions::to_hex_string(bytes_.data(), GetSize());
}

void ReverseBytes(BYTE* bytes, ULONG n) {
    std::reverse(bytes, bytes + n);
}
