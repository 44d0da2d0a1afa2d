/*
 * Checks the memory stream through three helpers that expect success and return what was read or
 * where the position is. Each test gets a new, empty stream. Calls that should fail go to the
 * stream directly, past the helpers.
 */
#include "platform/com/Stream.h"

#include <gtest/gtest.h>
#include <string_view>

namespace {

class StreamTest : public testing::Test {
protected:
    StreamTest() { CreateStreamOnHGlobal(nullptr, TRUE, &stream_); }

    std::string Read(ULONG size) {
        std::string data(size, '?');
        // Neither 0 nor a likely count, so a Read that leaves it unset shows in the result's
        // length.
        ULONG read = 99;
        EXPECT_EQ(stream_->Read(data.data(), size, &read), S_OK);
        data.resize(read);
        return data;
    }
    void Write(std::string_view data) {
        ULONG written = 0;
        EXPECT_EQ(stream_->Write(data.data(), static_cast<ULONG>(data.size()), &written), S_OK);
        EXPECT_EQ(written, data.size());
    }
    ULONGLONG Seek(LONGLONG distance, DWORD origin) {
        ULONGLONG position = 0;
        EXPECT_EQ(stream_->Seek(distance, origin, &position), S_OK);
        return position;
    }

    IStreamPtr stream_;
};

TEST_F(StreamTest, ReadsShortAtTheEndWithoutFailing) {
    Write("abcdef");
    EXPECT_EQ(Seek(-2, STREAM_SEEK_END), 4u);
    EXPECT_EQ(Read(10), "ef");
    EXPECT_EQ(Read(10), "");
}

TEST_F(StreamTest, GrowsAndIsNeverCut) {
    Write("abcdef");
    Seek(1, STREAM_SEEK_SET);
    Write("XY");
    EXPECT_EQ(Seek(0, STREAM_SEEK_CUR), 3u);
    // Seeking 2 past the 6 bytes is allowed and adds nothing yet; the Write that follows does.
    EXPECT_EQ(Seek(2, STREAM_SEEK_END), 8u);
    Write("z");
    Seek(0, STREAM_SEEK_SET);
    // The length is given because the text holds two zero bytes, at which a plain literal would
    // end.
    EXPECT_EQ(Read(20), std::string("aXYdef\0\0z", 9));
}

TEST_F(StreamTest, RefusesPositionsBeforeTheBegin) {
    Write("abc");
    EXPECT_TRUE(FAILED(stream_->Seek(-4, STREAM_SEEK_CUR, nullptr)));
    // The refused Seek must have left the position at 3.
    EXPECT_EQ(Seek(0, STREAM_SEEK_CUR), 3u);
}

}  // namespace
