/*
 * Checks the edges of _bstr_t: null against empty, inner zeros, shared text that is replaced, and
 * counting on two threads.
 */
#include "platform/com/Bstr.h"

#include <gtest/gtest.h>
#include <thread>

namespace {

TEST(BstrTest, NullAndEmptyAreTheSame) {
    const _bstr_t none(static_cast<const wchar_t*>(nullptr));
    const _bstr_t empty(L"");
    EXPECT_EQ(none, empty);
    EXPECT_STREQ(none.c_str(), L"");
    EXPECT_TRUE(!none);
    EXPECT_EQ(SysStringLen(nullptr), 0u);
    // copy() returns null here, and taking over null must also compare as empty.
    EXPECT_EQ(_bstr_t(none.copy(), false), empty);
}

TEST(BstrTest, HoldsZeros) {
    const _bstr_t text(std::wstring_view(L"a\0b", 3));
    EXPECT_EQ(text.length(), 3u);
    EXPECT_EQ((text + text).view(), std::wstring_view(L"a\0ba\0b", 6));
    const _bstr_t copy(text.copy(), false);
    EXPECT_EQ(copy, text);
    // "a" is a prefix of the three characters and so sorts first; a comparison that stopped at the
    // zero would find them equal.
    EXPECT_LT(_bstr_t(L"a"), text);
}

TEST(BstrTest, AnOutArgumentDoesNotTouchCopies) {
    _bstr_t text(L"old");
    const _bstr_t copy = text;
    *text.GetAddress() = SysAllocString(L"new");
    EXPECT_EQ(text, L"new");
    EXPECT_EQ(copy, L"old");
}

TEST(BstrTest, IsCopiedOnTwoThreadsAtOnce) {
    const _bstr_t text(L"shared");
    auto copy = [&text] {
        for (int i = 0; i < 1000; ++i) {
            const _bstr_t taken = text;
            ASSERT_EQ(taken.length(), 6u);
        }
    };
    // The thread's copy of the lambda still refers to the same text, so both loops change one
    // count.
    std::thread other(copy);
    copy();
    other.join();
}

}  // namespace
