#include "platform/window/TabControlMessages.h"
#include "platform/window/WindowTest.h"

namespace {

using TabControlTest = WindowTest;

TEST_F(TabControlTest, OnlyTheUserChangesTabsWithANotice) {
    int notices = 0;
    const TestWindow owner({.rect = {0, 0, 200, 100}}, [&](UINT message, WPARAM, LPARAM lParam) {
        const bool changed =
            message == WM_NOTIFY && reinterpret_cast<const NMHDR*>(lParam)->code == TCN_SELCHANGE;
        notices += changed;
        return std::optional<LRESULT>();
    });
    const TestWindow tabs({.parent = owner, .rect = {0, 0, 200, 100}, .className = L"SysTabControl32"});
    for (const wchar_t* text : {L"One", L"Two", L"Three"}) {
        const TCITEMW item{.mask = TCIF_TEXT, .pszText = text};
        SendMessageW(tabs, TCM_INSERTITEMW, 99, reinterpret_cast<LPARAM>(&item));
    }
    const auto chosen = [&] { return SendMessageW(tabs, TCM_GETCURSEL, 0, 0); };
    EXPECT_EQ(chosen(), 0);
    EXPECT_EQ(SendMessageW(tabs, TCM_SETCURSEL, 1, 0), 0);
    EXPECT_EQ(notices, 0);

    RECT third;
    EXPECT_FALSE(SendMessageW(tabs, TCM_GETITEMRECT, 3, reinterpret_cast<LPARAM>(&third)));
    ASSERT_TRUE(SendMessageW(tabs, TCM_GETITEMRECT, 2, reinterpret_cast<LPARAM>(&third)));
    Click(tabs, third.left + 2, third.top + 2);
    Click(tabs, third.left + 2, third.top + 2);
    EXPECT_EQ(chosen(), 2);
    EXPECT_EQ(notices, 1);
    Press(VK_RIGHT);
    Press(VK_LEFT);
    EXPECT_EQ(chosen(), 1);
    EXPECT_EQ(notices, 2);
}

}  // namespace
