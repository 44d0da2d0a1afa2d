/*
 * Checks the block of bytes at its edges: gaps, sources that lie in the block itself, reads past
 * the end and offsets near the 32-bit limit. Contents are compared as hexadecimal text of the used
 * size.
 */
#include "dtm/runtime/BinaryData.h"

#include <gtest/gtest.h>
#include <stdexcept>

namespace {

std::wstring ToText(const CBinaryData& data) {
    return data.ToHexString(0, data.GetSize());
}

TEST(BinaryData, LeavesZerosInGaps) {
    constexpr BYTE bytes[] = {0x11, 0x22, 0x33, 0x44};
    CBinaryData data;
    data.Write(bytes, 2, 10);
    EXPECT_EQ(ToText(data), L"000000000000000000001122");

    // The old bytes behind the new end do not come back either.
    data.SetBytes(bytes, 4);
    data.SetBytes(bytes, 1);
    EXPECT_EQ(data.AppendByte(0x55), 1u);
    // Offsets 2 and 3 once held 33 and 44; they must read as zeros now that the write at 4 makes
    // them part of the content again.
    data.Write(bytes, 1, 4);
    EXPECT_EQ(ToText(data), L"1155000011");

    data.Clear();
    data.Write(bytes, 1, 2);
    EXPECT_EQ(ToText(data), L"000011");
    data.SetBytes(nullptr, 0);
    EXPECT_EQ(ToText(data), L"");
}

TEST(BinaryData, TakesItsOwnBytes) {
    CBinaryData data;
    data.SetFromText(L"11223344", false);
    // Growing from 4 to 8 bytes may move the block, and the source pointer would then point to
    // freed memory.
    data.Write(data.GetData(), 4, 4);
    EXPECT_EQ(ToText(data), L"1122334411223344");
    // Source and target overlap by three bytes; copying directly from front to back would repeat
    // the first 11.
    data.Write(data.GetData(), 4, 1);
    EXPECT_EQ(ToText(data), L"1111223344223344");
    data.SetBytes(data.GetData() + 2, 3);
    EXPECT_EQ(ToText(data), L"223344");
}

TEST(BinaryData, ReadsWhatThereIs) {
    CBinaryData data;
    data.SetFromText(L"12 34 56 78 9a", true);
    BYTE bytes[8] = {};
    EXPECT_EQ(data.Read(bytes, 4, 2), 3u);
    EXPECT_EQ(bytes[2], 0x9A);
    // Only one byte is left at offset 4, however many are asked for.
    EXPECT_EQ(data.Read(bytes, 0xFFFFFFFF, 4), 1u);
    EXPECT_THROW(data.Read(bytes, 1, 5), std::runtime_error);
    EXPECT_THROW(data.ReadByte(0xFFFFFFFF), std::runtime_error);

    EXPECT_EQ(data.ReadWord(0), 0x3412);
    EXPECT_EQ(data.ReadWord(4), 0x009A);
    data.SetBigEndian(true);
    EXPECT_EQ(data.ReadWord(0), 0x1234);
    EXPECT_EQ(data.ReadWord(4), 0x9A00);

    EXPECT_EQ(data.ToHexString(3, 0xFFFFFFFF), L"789A");
    // Offset 5 is the end of the five bytes, so a count of 0 reaches the conversion, which throws.
    EXPECT_THROW(data.ToHexString(5, 1), std::invalid_argument);
}

TEST(BinaryData, RefusesToWriteBeyond32Bits) {
    constexpr BYTE bytes[] = {1, 2};
    CBinaryData data;
    data.AppendByte(7);
    // The end would be 0x100000000. The byte written before must survive the refusal.
    EXPECT_THROW(data.Write(bytes, 2, 0xFFFFFFFE), std::runtime_error);
    EXPECT_EQ(ToText(data), L"07");
}

}  // namespace
