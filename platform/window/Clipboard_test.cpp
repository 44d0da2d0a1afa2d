/*
 * Checks that an open clipboard refuses a second window even on the same thread, and that it takes
 * over the memory put into it.
 */
#include "platform/window/Clipboard.h"

#include "platform/window/WindowTest.h"

namespace {

using ClipboardTest = WindowTest;

TEST_F(ClipboardTest, IsOpenForOneWindowOnly) {
    TestWindow edit({});
    TestWindow other({});
    const std::wstring text = L"12\x00E4";
    const HGLOBAL memory = MemoryOfText(text);
    // Refused because nothing is open; the memory still belongs to the test, which uses it again
    // below.
    EXPECT_EQ(SetClipboardData(CF_UNICODETEXT, memory), nullptr);
    ASSERT_TRUE(OpenClipboard(edit));
    EXPECT_FALSE(OpenClipboard(other));
    EmptyClipboard();
    EXPECT_FALSE(IsClipboardFormatAvailable(CF_UNICODETEXT));
    EXPECT_EQ(SetClipboardData(CF_UNICODETEXT, memory), memory);
    CloseClipboard();
    EXPECT_EQ(GetClipboardData(CF_UNICODETEXT), nullptr);
    ASSERT_TRUE(OpenClipboard(other));
    const auto data = static_cast<HGLOBAL>(GetClipboardData(CF_UNICODETEXT));
    EXPECT_EQ(TextInMemory(data), text);
    EmptyClipboard();
    // A size of 0 shows that emptying has freed the memory.
    EXPECT_EQ(GlobalSize(data), 0U);
    CloseClipboard();
}

}  // namespace
