/*
 * Sends a toolbar the messages of a program and of the mouse, and checks the commands that reach
 * the parent, the tips it is asked for and the answers to the toolbar's own messages. The second
 * test changes the held button between press and release.
 */
#include "platform/window/HoverTipTest.h"
#include "platform/window/ToolbarMessages.h"

using ToolbarTest = HoverTipTest;

TEST_F(ToolbarTest, ButtonsClickAndExplainThemselves) {
    const TestWindow bar(
        {.parent = parent, .style = WS_VISIBLE | TBSTYLE_TOOLTIPS, .className = L"ToolbarWindow32"});
    RECT client;
    GetClientRect(bar, &client);
    EXPECT_EQ(client.right, 400);
    EXPECT_GT(client.bottom, 20);
    // A checked check button, a separator, a plain button and a disabled one, to be clicked in
    // this order.
    const TBBUTTON buttons[] = {
        {.idCommand = 7, .fsState = TBSTATE_ENABLED | TBSTATE_CHECKED, .fsStyle = BTNS_CHECK},
        {.fsStyle = BTNS_SEP},
        {.idCommand = 8, .fsState = TBSTATE_ENABLED},
        {.idCommand = 9},
    };
    SendMessageW(bar, TB_ADDBUTTONSW, 4, reinterpret_cast<LPARAM>(buttons));
    const auto placeOf = [&](WPARAM index) {
        RECT place;
        SendMessageW(bar, TB_GETITEMRECT, index, reinterpret_cast<LPARAM>(&place));
        return place;
    };
    Click(bar, placeOf(0).left + 3, 10);
    Click(bar, placeOf(1).left + 3, 10);
    Click(bar, placeOf(2).left + 3, 10);
    Click(bar, placeOf(3).left + 3, 10);
    // The separator and the disabled button send nothing.
    EXPECT_EQ(commands, (std::vector<int>{7, 8}));
    TBBUTTON button;
    EXPECT_TRUE(SendMessageW(bar, TB_GETBUTTON, 0, reinterpret_cast<LPARAM>(&button)));
    // The click has removed the checked bit.
    EXPECT_EQ(button.fsState, TBSTATE_ENABLED);

    MoveMouse(bar, placeOf(0).left + 3, 10);
    Advance(600);
    EXPECT_TRUE(HasTip());
    EXPECT_EQ(asked, 7u);
    MoveMouse(bar, placeOf(3).left + 3, 10);
    EXPECT_FALSE(HasTip());
    Advance(600);
    // A disabled button is still explained, though it cannot be clicked.
    EXPECT_EQ(asked, 9u);

    EXPECT_EQ(SendMessageW(bar, TB_ADDSTRINGW, 0, reinterpret_cast<LPARAM>(L"One\0Two\0")), 0);
    // Room for two characters and the zero: the text is cut to "Tw", but the answer is the full
    // length 3.
    wchar_t text[3];
    EXPECT_EQ(SendMessageW(bar, TB_GETSTRINGW, MAKEWPARAM(3, 1), reinterpret_cast<LPARAM>(text)), 3);
    EXPECT_EQ(std::wstring(text), L"Tw");
    // Two texts were added, so index 2 is the first that does not exist.
    EXPECT_EQ(SendMessageW(bar, TB_GETSTRINGW, MAKEWPARAM(0, 2), 0), -1);
    EXPECT_EQ(SendMessageW(bar, TB_COMMANDTOINDEX, 99, 0), -1);
}

TEST_F(ToolbarTest, AButtonThatChangesWhileItIsHeldIsNotPressed) {
    const TestWindow bar({.parent = parent, .className = L"ToolbarWindow32"});
    const TBBUTTON buttons[] = {{.idCommand = 7, .fsState = TBSTATE_ENABLED},
                                {.idCommand = 8, .fsState = TBSTATE_ENABLED},
                                {.idCommand = 9, .fsState = TBSTATE_ENABLED}};
    SendMessageW(bar, TB_ADDBUTTONSW, 3, reinterpret_cast<LPARAM>(buttons));
    const auto pressSecond = [&](UINT message, WPARAM change, LPARAM value) {
        // The second button reaches from 2 + 23 = 25 to 48, so x = 30 is on it for both press and
        // release.
        Mouse(bar, 30, 10, WM_LBUTTONDOWN);
        PumpMessages();
        EXPECT_TRUE(SendMessageW(bar, message, change, value));
        Mouse(bar, 30, 10, WM_LBUTTONUP);
        PumpMessages();
        EXPECT_EQ(GetCapture(), nullptr);
    };
    pressSecond(TB_ENABLEBUTTON, 8, FALSE);
    EXPECT_FALSE(SendMessageW(bar, TB_ISBUTTONENABLED, 8, 0));
    SendMessageW(bar, TB_ENABLEBUTTON, 8, TRUE);
    // The third button moves to 25 and lies under the mouse at the release, but must not be
    // clicked by a press that began on another.
    pressSecond(TB_DELETEBUTTON, 1, 0);
    EXPECT_TRUE(commands.empty());
    // A new press on the moved button works.
    Click(bar, 30, 10);
    EXPECT_EQ(commands, std::vector<int>{9});
}
