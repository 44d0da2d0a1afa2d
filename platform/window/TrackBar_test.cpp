/*
 * Moves a track bar by keys and mouse and compares its position and the sequence of notifications
 * the parent got. The order in codes matters as much as the codes themselves.
 */
#include "platform/window/TrackBarMessages.h"
#include "platform/window/WindowTest.h"

namespace {

class TrackBarTest : public WindowTest {
protected:
    std::string codes;  // of WM_HSCROLL
    TestWindow parent{{.rect = {0, 0, 400, 200}}, [this](UINT message, WPARAM wParam, LPARAM lParam) {
                          if (message != WM_HSCROLL) return std::optional<LRESULT>();
                          EXPECT_EQ(reinterpret_cast<HWND>(lParam), HWND{bar});
                          // The codes go from 0 to 8, so one digit holds each.
                          codes += static_cast<char>('0' + LOWORD(wParam));
                          return std::optional<LRESULT>(0);
                      }};
    // 216 wide, which leaves 200 pixels between the margins of 8: two for each position.
    TestWindow bar{{.parent = parent, .rect = {10, 10, 226, 40}, .className = L"msctls_trackbar32"}};

    LRESULT Position() { return SendMessageW(bar, TBM_GETPOS, 0, 0); }
};

}  // namespace

TEST_F(TrackBarTest, MovesWithTheKeys) {
    SetFocus(bar);
    for (const UINT key : {VK_RIGHT, VK_NEXT, VK_LEFT}) Press(key);
    // The steps lead to 1, 21 and 20; each adds its code and the 8 of the key's release.
    EXPECT_EQ(Position(), 20);
    EXPECT_EQ(codes, "183808");
    Press(VK_END);
    Press(VK_RIGHT);
    EXPECT_EQ(Position(), 100);
    SendMessageW(bar, TBM_SETPOS, TRUE, 1000);
    EXPECT_EQ(Position(), 100);
    // End adds "78" and the right key "18" although it moves nothing; TBM_SETPOS adds none.
    EXPECT_EQ(codes, "1838087818");
    codes.clear();
    Press(VK_PRIOR);
    EXPECT_EQ(Position(), 80);
    Press(VK_HOME);
    EXPECT_EQ(Position(), 0);
    EXPECT_EQ(codes, "2868");
}

TEST_F(TrackBarTest, TellsWhenTheThumbIsLetGo) {
    // At position 0 the thumb's middle is at 8, so this grips it.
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
    // One step at the press and two by the timer; its later rounds find the thumb at the mouse and
    // stay silent.
    EXPECT_EQ(codes, "333");
    EnableWindow(bar, FALSE);
    // Disabling ends the press, without a 4 because the thumb was not held.
    EXPECT_EQ(codes, "3338");
}
