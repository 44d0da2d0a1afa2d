/*
 * Checks the byte buffer mostly by its hexadecimal text: byte order and the 24-bit values, limits
 * and writes whose source lies in the buffer, and the smallest size that survives replacing and
 * copying.
 */
#include "DeviceModel/BinaryBuffer.h"

#include <gtest/gtest.h>
#include <stdexcept>

TEST(BinaryBuffer, StoresTheLowestByteFirst) {
    CBinaryBuffer buffer;
    EXPECT_EQ(buffer.AppendUInt16(0x1234), 0u);
    EXPECT_EQ(buffer.AppendInt24(-1), 2u);
    EXPECT_EQ(buffer.AppendUInt24(0xFFFFFF), 5u);
    EXPECT_EQ(buffer.AppendFloat(1.0f), 8u);
    // The 12 bytes are 3412 for the 16-bit value, six times FF for the two 24-bit ones and
    // 0000803F for 1.0f, which is 0x3F800000.
    EXPECT_EQ(buffer.ToHexString(), L"3412FFFFFFFFFFFF0000803F");
    EXPECT_EQ(buffer.ReadInt24(2), -1);
    EXPECT_EQ(buffer.ReadUInt24(2), 0xFFFFFFu);
    EXPECT_EQ(buffer.ReadFloat(8), 1.0f);
    EXPECT_EQ(buffer.ReadUInt32(10), 0x3F80u);  // two bytes are left
    buffer.WriteInt24At(-2, 2);
    EXPECT_EQ(buffer.ReadInt24(2), -2);
    EXPECT_EQ(buffer.ReadUInt24(5), 0xFFFFFFu);

    buffer.AssignFromHexString(L"0aff");
    EXPECT_EQ(buffer.ToHexString(), L"0AFF");
    EXPECT_THROW(buffer.AssignFromHexString(L"ABC"), std::invalid_argument);
    EXPECT_EQ(buffer.ToHexString(), L"0AFF");
}

TEST(BinaryBuffer, StaysInsideItself) {
    CBinaryBuffer buffer;
    const BYTE bytes[4] = {1, 2, 3, 4};
    EXPECT_THROW(buffer.WriteAt(bytes, 1, 1), std::runtime_error);
    buffer.Append(bytes, 4);
    EXPECT_THROW(buffer.WriteAt(bytes, 4, 0xFFFFFFFF), std::runtime_error);
    EXPECT_THROW(buffer.AppendUInt24(0x1000000), std::range_error);
    EXPECT_THROW(buffer.WriteInt24At(0x800000, 0), std::range_error);
    BYTE target[4] = {};
    EXPECT_THROW(buffer.Read(target, 1, 4), std::runtime_error);
    EXPECT_EQ(buffer.Read(target, 0xFFFFFFFF, 3), 1u);
    EXPECT_THROW(buffer[4], std::invalid_argument);

    buffer.Append(buffer.GetData(), 4);  // out of the block that grows
    // The content is 01020304 twice by now, and the four bytes from position 2 are 03040102.
    buffer.Assign(buffer.GetData() + 2, 4);
    EXPECT_EQ(buffer.ToHexString(), L"03040102");
    // Ends at 6, behind the 4 bytes there are, so the source must be copied before the block
    // grows.
    EXPECT_EQ(buffer.WriteAt(buffer.GetData(), 4, 2), 6u);
    EXPECT_EQ(buffer.ToHexString(), L"030403040102");
    buffer.Assign(nullptr, 4);
    EXPECT_EQ(buffer.GetSize(), 0u);
}

TEST(BinaryBuffer, KeepsThePlacesOfItsValues) {
    CBinaryBuffer buffer;
    buffer.AssignFromHexString(L"01020304");
    buffer.KeepSize();
    CBinaryBuffer copy = buffer;
    CBinaryBuffer longer;
    longer.AssignFromHexString(L"0A0B0C0D0E");
    for (CBinaryBuffer* kept : {&buffer, &copy}) {
        kept->AssignFromHexString(L"FFFE");
        EXPECT_EQ(kept->ToHexString(), L"FFFE0304");
        kept->Clear();
        EXPECT_EQ(kept->GetSize(), 4u);
        *kept = longer;
        // The longer content has claimed no size itself, so 4 stays the smallest size and the
        // empty buffer next cuts it back to that.
        EXPECT_EQ(kept->ToHexString(), L"0A0B0C0D0E");
        *kept = CBinaryBuffer();
        EXPECT_EQ(kept->GetSize(), 4u);
    }
}
