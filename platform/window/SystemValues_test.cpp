/*
 * Checks the handle counts with and without a test's own answer, and that the message font is the
 * dialogs' font.
 */
#include "platform/window/SystemValues.h"

#include <gtest/gtest.h>

#include "platform/window/Gdi.h"

namespace {

TEST(SystemValuesTest, HandleCountsAreRealUnlessATestSetsThem) {
    const auto count = [] { return GetGuiResources(GetCurrentProcess(), GR_GDIOBJECTS); };
    const DWORD before = count();
    // The brush outlives the answer set below, which shows that the real count is kept underneath:
    // it returns to `before` after the deletion.
    const HBRUSH brush = CreateSolidBrush(0);
    EXPECT_EQ(count(), before + 1);
    SetGuiResources(GuiHandleKind::Gdi, 9990);
    EXPECT_EQ(count(), 9990U);
    SetGuiResources(GuiHandleKind::Gdi, {});
    DeleteObject(brush);
    EXPECT_EQ(count(), before);
}

TEST(SystemValuesTest, MessagesHaveTheFontOfDialogs) {
    NONCLIENTMETRICSW metrics;
    // Asserted, because the structure is filled only on success.
    ASSERT_TRUE(SystemParametersInfoW(SPI_GETNONCLIENTMETRICS, 500, &metrics, 0));
    LOGFONTW dialogs;
    GetObjectW(GetStockObject(DEFAULT_GUI_FONT), sizeof dialogs, &dialogs);
    EXPECT_EQ(metrics.lfMessageFont.lfHeight, dialogs.lfHeight);
    EXPECT_EQ(metrics.lfMessageFont.lfFaceName, dialogs.lfFaceName);
}

}  // namespace
