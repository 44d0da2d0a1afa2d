/*
 * Tests scroll bars by playing mouse input and time to a window and comparing the WM_VSCROLL
 * messages it gets. Handle writes them to `told` as text, the code first and for the thumb also
 * the position, and scrolls as a program would unless `follows` is off. Take lets the queued
 * messages run and empties the list, so a test compares what came since the last call. The tests
 * clear the list first, as setting up the window may have told something.
 */
#include "platform/window/ScrollBar.h"

#include "platform/window/WindowTest.h"

namespace {

// A window of 100 x 117 with a vertical bar: arrows of 17 at both ends, 83 pixels between them.
class ScrollBarTest : public WindowTest {
protected:
    static constexpr int left = 90;  // a point across the bar

    std::vector<std::string> told;
    int mouseMessages = 0;
    bool follows = true;
    HWND window = nullptr;
    // Comes after the fields that Handle uses, since messages may arrive while the window is still
    // being made.
    TestWindow testWindow{{.style = WS_VISIBLE | WS_VSCROLL, .rect = {20, 30, 120, 147}},
                          [this](UINT message, WPARAM wParam, LPARAM) { return Handle(message, wParam); }};

    ScrollBarTest() {
        window = testWindow;
        // 100 positions with a page of 20: the last position is 80, and the thumb is 83 * 20 / 100
        // = 16 pixels long.
        const SCROLLINFO info{.fMask = SIF_ALL, .nMin = 0, .nMax = 99, .nPage = 20, .nPos = 0};
        SetScrollInfo(window, SB_VERT, &info, TRUE);
    }

    std::optional<LRESULT> Handle(UINT message, WPARAM wParam) {
        if (message >= WM_MOUSEFIRST && message <= WM_MOUSELAST) ++mouseMessages;
        if (message == WM_SIZE) told.push_back("size");
        if (message != WM_VSCROLL) return {};
        const int code = LOWORD(wParam);
        const bool isThumb = code == SB_THUMBTRACK || code == SB_THUMBPOSITION;
        told.push_back(std::to_string(code) + (isThumb ? ":" + std::to_string(HIWORD(wParam)) : ""));
        const int step = code == SB_LINEDOWN ? 1 : code == SB_PAGEDOWN ? 20 : 0;
        if (follows)
            SetScrollPos(window, SB_VERT, isThumb ? HIWORD(wParam) : GetScrollPos(window, SB_VERT) + step,
                         TRUE);
        return 0;
    }

    std::vector<std::string> Take() {
        PumpMessages();
        return std::exchange(told, {});
    }
};

using Told = std::vector<std::string>;

TEST_F(ScrollBarTest, AHeldArrowRepeats) {
    told.clear();
    // The arrow at the end covers 100 to 116. The press scrolls one line at once.
    Mouse(window, left, 110, WM_LBUTTONDOWN);
    EXPECT_EQ(Take(), Told{"1"});
    Advance(300);
    EXPECT_EQ(Take(), Told{});
    // The timer ticks every 50 ms and scrolls from its eighth tick on. The 500 ms so far hold ten
    // ticks, so the eighth, ninth and tenth give three lines.
    Advance(200);
    EXPECT_EQ(Take(), (Told{"1", "1", "1"}));
    Mouse(window, left, 60, WM_MOUSEMOVE);  // it waits until the mouse is back
    PumpMessages();
    Advance(100);
    EXPECT_EQ(Take(), Told{});
    Mouse(window, left, 110, WM_LBUTTONUP);
    EXPECT_EQ(Take(), Told{"8"});
    Advance(1000);
    EXPECT_EQ(Take(), Told{});
    EXPECT_EQ(GetScrollPos(window, SB_VERT), 4);
    // The bar keeps the moves and the release to itself while it is held.
    EXPECT_EQ(mouseMessages, 0);
    EXPECT_EQ(GetCapture(), nullptr);
}

TEST_F(ScrollBarTest, PagesUntilTheThumbIsThere) {
    told.clear();
    // The thumb begins at 17, 33, 50 and 67 for the positions 0, 20, 40 and 60. At 60 it covers 67
    // to 82, so the mouse at 70 is over it and paging ends after three.
    Mouse(window, left, 70, WM_LBUTTONDOWN);
    PumpMessages();
    Advance(2000);
    EXPECT_EQ(Take(), (Told{"3", "3", "3"}));
    Mouse(window, left, 70, WM_LBUTTONUP);
    EXPECT_EQ(Take(), Told{"8"});
}

TEST_F(ScrollBarTest, TheThumbFollowsTheMouse) {
    told.clear();
    follows = false;  // as a window that scrolls only in the end
    Mouse(window, left, 20, WM_LBUTTONDOWN);
    PumpMessages();
    // The press was 3 pixels into the thumb, so it now starts at 50, 33 of 67 free pixels along:
    // position 39.
    Mouse(window, left, 53, WM_MOUSEMOVE);
    EXPECT_EQ(Take(), Told{"5:39"});
    SCROLLINFO info{.fMask = SIF_ALL};
    GetScrollInfo(window, SB_VERT, &info);
    EXPECT_EQ(info.nTrackPos, 39);
    EXPECT_EQ(info.nPos, 0);
    // Far past the end the position stops at 80. The release moves the thumb once more before it
    // ends the drag.
    Mouse(window, left, 500, WM_LBUTTONUP);
    EXPECT_EQ(Take(), (Told{"5:80", "4:80", "8"}));

    // The release may get lost, the capture too.
    Mouse(window, left, 20, WM_LBUTTONDOWN);
    PumpMessages();
    SetCapture(nullptr);
    ReleaseCapture();
    EXPECT_EQ(Take(), (Told{"4:0", "8"}));
}

TEST_F(ScrollBarTest, ABarWithoutNeedGoes) {
    told.clear();
    // A page of 100 shows the whole range, so the bar goes and the client area grows. With 99
    // there is one step left, and 500 is cut to 1.
    SCROLLINFO info{.fMask = SIF_PAGE | SIF_POS, .nPage = 100, .nPos = 500};
    EXPECT_EQ(SetScrollInfo(window, SB_VERT, &info, TRUE), 0);
    EXPECT_EQ(Take(), Told{"size"});
    EXPECT_FALSE(GetWindowLongPtrW(window, GWL_STYLE) & WS_VSCROLL);

    info.nPage = 99;
    EXPECT_EQ(SetScrollInfo(window, SB_VERT, &info, TRUE), 1);
    EXPECT_EQ(Take(), Told{"size"});
    info.fMask |= SIF_DISABLENOSCROLL;
    info.nPage = 100;
    SetScrollInfo(window, SB_VERT, &info, TRUE);
    Click(window, left, 110);
    EXPECT_EQ(Take(), Told{});  // it stays, disabled
}

TEST_F(ScrollBarTest, AHandlerMayEndTheWindow) {
    const HWND ended = CreateWindowExW(0, L"#32770", nullptr, WS_VISIBLE | WS_VSCROLL, 0, 0, 100, 100,
                                       nullptr, nullptr, nullptr, nullptr);
    SetWindowSubclass(
        ended,
        [](HWND window, UINT message, WPARAM wParam, LPARAM lParam, std::uintptr_t, std::uintptr_t) {
            if (message == WM_VSCROLL) DestroyWindow(window);
            return DefSubclassProc(window, message, wParam, lParam);
        },
        1, 0);
    // The first line message already destroys the window, while TrackScrollBar is still at work on
    // it. The time that passes afterwards would bring the repeats.
    Mouse(ended, left, 95, WM_LBUTTONDOWN);
    PumpMessages();
    EXPECT_FALSE(IsWindow(ended));
    Advance(1000);
}

}  // namespace
