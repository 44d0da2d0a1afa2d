#include "platform/atl/SplitterWindow.h"

#include <cmath>

#include "platform/window/ButtonMessages.h"
#include "platform/window/SystemValues.h"
#include "platform/window/WindowTest.h"

namespace {

class SplitterWindowTest : public WindowTest {
protected:
    SplitterWindowTest() {
        splitter.Create(frame, {0, 0, 400, 100});
        left.Create(splitter, {}, L"Left", WS_CHILD | WS_VISIBLE | WS_TABSTOP, 0, 7);
        right.Create(splitter, {}, L"Right", WS_CHILD | WS_VISIBLE | WS_TABSTOP, 0, 8);
        splitter.SetSplitterPane(SPLIT_PANE_LEFT, left);
        splitter.SetSplitterPane(SPLIT_PANE_RIGHT, right);
    }

    // A button that notes what its parents hand back to it.
    class Pane : public CWindowImpl<Pane> {
    public:
        static constexpr CWndClassInfo classInfo{.name = L"Test pane", .superclass = L"BUTTON"};
        BOOL ProcessWindowMessage(HWND, UINT message, WPARAM wParam, LPARAM, LRESULT&, DWORD) override {
            if (message == OCM_COMMAND && HIWORD(wParam) == BN_CLICKED) ++clicks;
            return message == OCM_COMMAND;
        }
        int clicks = 0;
    };

    int WidthOf(HWND window) const {
        RECT rect;
        GetClientRect(window, &rect);
        return rect.right;
    }

    TestWindow frame{{.rect = {0, 0, 600, 200}},
                     [this](UINT message, WPARAM wParam, LPARAM lParam) -> std::optional<LRESULT> {
                         LRESULT result = 0;
                         if (!ReflectNotification(frame, message, wParam, lParam, result)) return {};
                         return result;
                     }};
    CSplitterWindow splitter;
    Pane left;
    Pane right;
    const int bar = GetSystemMetrics(SM_CXSIZEFRAME) + 2 * GetSystemMetrics(SM_CXEDGE);
};

TEST_F(SplitterWindowTest, ThePanesKeepTheirShareOfTheWidth) {
    EXPECT_EQ(WidthOf(left), (400 - bar) / 2);
    EXPECT_EQ(WidthOf(right), 400 - bar - (400 - bar) / 2);
    splitter.SetSplitterPos(100);
    for (const int width : {333, 50, 0, 3, 800}) splitter.MoveWindow(0, 0, width, 100);
    EXPECT_EQ(WidthOf(left), 200);
    EXPECT_EQ(WidthOf(right), 600 - bar);

    CSplitterWindow early;  // told its place before it has a size
    early.SetSplitterPos(30);
    early.Create(frame);
    early.MoveWindow(0, 0, 300, 100);
    EXPECT_EQ(early.GetSplitterPos(), 30);
    early.DestroyWindow();
}

TEST_F(SplitterWindowTest, DraggingMovesAnOutlineAndThePanesFollowAtTheRelease) {
    splitter.SetFullDrag(false);
    splitter.SetSplitterPos(100);
    Mouse(splitter, 102, 50, WM_LBUTTONDOWN);
    Mouse(splitter, 152, 50, WM_MOUSEMOVE);
    PumpMessages();
    EXPECT_EQ(WidthOf(left), 100);
    RECT outline;
    GetWindowRect(GetWindow(GetWindow(splitter, GW_CHILD), GW_HWNDLAST), &outline);
    MapWindowPoints(nullptr, splitter, reinterpret_cast<POINT*>(&outline), 2);
    EXPECT_EQ(outline.left, 150);
    Mouse(splitter, 9999, 50, WM_LBUTTONUP);
    PumpMessages();
    EXPECT_EQ(WidthOf(left), 400 - bar);
    EXPECT_EQ(WidthOf(right), 0);
    EXPECT_EQ(GetWindow(right, GW_HWNDNEXT), nullptr);  // the outline has gone

    splitter.SetFullDrag(true);
    Mouse(splitter, 400 - bar, 50, WM_LBUTTONDOWN);
    Mouse(splitter, 80, 50, WM_MOUSEMOVE);
    PumpMessages();
    EXPECT_EQ(WidthOf(left), 80);
    // The release went to somebody else.
    splitter.SendMessage(WM_MOUSEMOVE, 0, MAKELPARAM(10, 50));
    EXPECT_EQ(WidthOf(left), 80);
    EXPECT_EQ(GetCapture(), nullptr);
}

TEST_F(SplitterWindowTest, ADragEndsWithTheCapture) {
    splitter.SetFullDrag(false);
    splitter.SetSplitterPos(100);
    Mouse(splitter, 102, 50, WM_LBUTTONDOWN);
    Mouse(splitter, 152, 50, WM_MOUSEMOVE);
    PumpMessages();
    ReleaseCapture();
    Mouse(splitter, 152, 50, WM_LBUTTONUP);
    PumpMessages();
    EXPECT_EQ(WidthOf(left), 100);
    EXPECT_EQ(GetWindow(right, GW_HWNDNEXT), nullptr);
}

TEST_F(SplitterWindowTest, OnePaneMayFillTheWholeAndOneMayBeGone) {
    splitter.SetSinglePaneMode(SPLIT_PANE_RIGHT);
    EXPECT_FALSE(left.IsWindowVisible());
    EXPECT_EQ(WidthOf(right), 400);
    right.DestroyWindow();
    splitter.SetSinglePaneMode();
    splitter.MoveWindow(0, 0, 300, 100);
    EXPECT_TRUE(left.IsWindowVisible());
    EXPECT_EQ(WidthOf(left), std::lround((400 - bar) / 2 / 400.0 * 300));
}

TEST_F(SplitterWindowTest, APanesNotificationsComeBackFromTheSplittersParent) {
    Click(right, 5, 50);
    EXPECT_EQ(right.clicks, 1);
    EXPECT_EQ(left.clicks, 0);
}

}  // namespace
