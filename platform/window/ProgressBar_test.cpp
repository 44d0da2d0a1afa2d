/*
 * Checks through messages alone that a progress bar clamps its position.
 */
#include "platform/window/ProgressBarMessages.h"
#include "platform/window/WindowTest.h"

namespace {

using ProgressBarTest = WindowTest;

TEST_F(ProgressBarTest, StaysInItsRange) {
    const TestWindow parent({});
    const TestWindow progress({.parent = parent, .className = L"msctls_progress32"});
    EXPECT_EQ(SendMessageW(progress, PBM_SETPOS, 300, 0), 0);
    // Answers the 100 that 300 was cut to, and leaves the position at 0.
    EXPECT_EQ(SendMessageW(progress, PBM_SETPOS, static_cast<WPARAM>(-5), 0), 100);
    SendMessageW(progress, PBM_SETRANGE, 0, MAKELPARAM(10, 20));
    // The new range has lifted 0 to 10.
    EXPECT_EQ(SendMessageW(progress, PBM_GETPOS, 0, 0), 10);
}

}  // namespace
