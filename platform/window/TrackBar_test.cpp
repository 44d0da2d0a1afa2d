#include "platform/window/ProgressBarMessages.h"
#include "platform/window/TabControlMessages.h"
#include "platform/window/TrackBarMessages.h"
#include "platform/window/WindowTest.h"

namespace {

class TrackBarTest : public WindowTest {
protected:
    std::string codes;  // of WM_HSCROLL
    TestWindow parent{{.rect = {0, 0, 400, 200}}, [this](UINT message, WPARAM wParam, LPARAM lParam) {
                          if (message != WM_HSCROLL) return std::optional<LRESULT>();
                          EXPECT_EQ(reinterpret_cast<HWND>(lParam), HWND{bar});
                          codes += static_cast<char>('0' + LOWORD(wParam));
                          return std::optional<LRESULT>(0);
                      }};
    TestWindow bar{{.parent = parent, .rect = {10, 10, 226, 40}, .className = L"msctls_trackbar32"}};

    LRESULT Position() { return SendMessageW(bar, TBM_GETPOS, 0, 0); }
};

}  // namespace

TEST_F(TrackBarTest, MovesWithTheKeys) {
    SetFocus(bar);
    for (const UINT key : {VK_RIGHT, VK_NEXT, VK_LEFT}) Press(key);
    EXPECT_EQ(Position(), 20);
    EXPECT_EQ(codes, "183808");
    Press(VK_END);
    Press(VK_RIGHT);
    EXPECT_EQ(Position(), 100);
    SendMessageW(bar, TBM_SETPOS, TRUE, 1000);
    EXPECT_EQ(Position(), 100);
    EXPECT_EQ(codes, "1838087818");
    codes.clear();
    Press(VK_PRIOR);
    EXPECT_EQ(Position(), 80);
    Press(VK_HOME);
    EXPECT_EQ(Position(), 0);
    EXPECT_EQ(codes, "2868");
}

TEST_F(TrackBarTest, TellsWhenTheThumbIsLetGo) {
    Mouse(bar, 8, 10, WM_LBUTTONDOWN);
    Mouse(bar, 108, 10, WM_MOUSEMOVE);
    PumpMessages();
    EXPECT_EQ(Position(), 50);
    EXPECT_EQ(codes, "5");
    Mouse(bar, 108, 10, WM_LBUTTONUP);
    PumpMessages();
    EXPECT_EQ(codes, "548");
}

TEST_F(TrackBarTest, GoesPageByPageToTheMouse) {
    Mouse(bar, 108, 10, WM_LBUTTONDOWN);
    PumpMessages();
    EXPECT_EQ(Position(), 20);
    Advance(1000);
    EXPECT_EQ(Position(), 50);
    EXPECT_EQ(codes, "333");
    EnableWindow(bar, FALSE);
    EXPECT_EQ(codes, "3338");
}

TEST_F(TrackBarTest, ProgressStaysInItsRange) {
    const TestWindow progress({.parent = parent, .className = L"msctls_progress32"});
    EXPECT_EQ(SendMessageW(progress, PBM_SETPOS, 300, 0), 0);
    EXPECT_EQ(SendMessageW(progress, PBM_SETPOS, static_cast<WPARAM>(-5), 0), 100);
    SendMessageW(progress, PBM_SETRANGE, 0, MAKELPARAM(10, 20));
    EXPECT_EQ(SendMessageW(progress, PBM_GETPOS, 0, 0), 10);
}

TEST_F(TrackBarTest, OnlyTheUserChangesTabsWithANotice) {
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
