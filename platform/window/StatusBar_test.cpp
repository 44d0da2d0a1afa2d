/*
 * Checks that a hover tip in a status bar belongs to the part under the mouse. The bar gets three
 * parts, tips for the last two only, and simulated mouse moves and time.
 */
#include "platform/window/HoverTipTest.h"
#include "platform/window/StatusBarMessages.h"

using StatusBarTest = HoverTipTest;

TEST_F(StatusBarTest, PartsExplainThemselves) {
    const TestWindow bar(
        {.parent = parent, .style = WS_VISIBLE | SBARS_TOOLTIPS, .className = L"msctls_statusbar32"});
    RECT client;
    GetClientRect(bar, &client);
    EXPECT_EQ(client.right, 400);
    const int edges[] = {100, 130, -1};
    SendMessageW(bar, SB_SETPARTS, 3, reinterpret_cast<LPARAM>(edges));
    SendMessageW(bar, SB_SETTIPTEXTW, 1, reinterpret_cast<LPARAM>(L"Second"));
    SendMessageW(bar, SB_SETTIPTEXTW, 2, reinterpret_cast<LPARAM>(L"Third"));
    // Parts count from 0, so 3 is one past the last.
    EXPECT_FALSE(SendMessageW(bar, SB_SETTEXTW, 3, reinterpret_cast<LPARAM>(L"none")));
    MoveMouse(bar, 10, 10);
    Advance(600);
    EXPECT_FALSE(HasTip());
    for (const int x : {110, 395}) {  // the last part reaches to the end
        // Entering the next part hides the tip again until its own wait is over.
        MoveMouse(bar, x, 10);
        EXPECT_FALSE(HasTip());
        Advance(600);
        EXPECT_TRUE(HasTip()) << x;
    }
}
