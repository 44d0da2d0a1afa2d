#include "platform/atl/ScrollImpl.h"

#include "platform/atl/DialogImpl.h"
#include "platform/window/Resource.h"
#include "platform/window/ScrollBar.h"
#include "platform/window/SystemValues.h"
#include "platform/window/WindowTest.h"

namespace {

constexpr DialogControl controls[] = {
    {.id = 11, .className = L"EDIT", .width = 40, .height = 8, .style = WS_TABSTOP},
    {.id = 12, .className = L"msctls_trackbar32", .y = 20, .width = 40, .height = 16, .style = WS_TABSTOP},
};
constexpr DialogTemplate dialogs[] = {
    {.id = 306, .width = 20, .height = 20, .style = WS_CHILD | WS_VISIBLE, .controls = controls}};
const ModuleResources resources({.dialogs = dialogs});

class View : public CDialogImpl<View>, public CScrollImpl {
public:
    static constexpr int IDD = 306;
    View() : CScrollImpl(*static_cast<CWindow*>(this)) {}

    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override {
        return CScrollImpl::ProcessWindowMessage(window, message, wParam, lParam, result, map);
    }
};

class ScrollImplTest : public WindowTest {
protected:
    ScrollImplTest() {
        view.Create(frame);
        view.MoveWindow(0, 0, 200, 100);
        view.SetScrollSize(150, 1000);
    }

    // How far the content has moved up, as its controls show it.
    int Scrolled() const {
        POINT place;
        MapWindowPoints(view.GetDlgItem(11), view, &place, 1);
        return start.y - place.y;
    }
    bool Has(DWORD bar) const { return view.GetStyle() & bar; }

    TestWindow frame{{.rect = {0, 0, 400, 400}}};
    View view;
    POINT start = [this] {
        POINT place;
        MapWindowPoints(view.GetDlgItem(11), view, &place, 1);
        return place;
    }();
};

TEST_F(ScrollImplTest, ControlsMoveWithTheContentInsideItsLimits) {
    struct Case {
        const char* what;
        UINT message;
        WPARAM wParam;
        int offset;
    };
    const Case cases[] = {
        {"line down", WM_VSCROLL, SB_LINEDOWN, 10},
        {"page down", WM_VSCROLL, SB_PAGEDOWN, 110},
        {"line up", WM_COMMAND, ID_SCROLL_UP, 100},
        {"wheel towards the user", WM_MOUSEWHEEL, MAKEWPARAM(0, -WHEEL_DELTA), 139},
        {"end", WM_COMMAND, ID_SCROLL_BOTTOM, 900},
        {"beyond the end", WM_VSCROLL, SB_PAGEDOWN, 900},
        {"page up", WM_COMMAND, ID_SCROLL_PAGE_UP, 800},
        {"sideways without need", WM_HSCROLL, SB_PAGERIGHT, 800},
        {"start", WM_VSCROLL, SB_TOP, 0},
    };
    for (const Case& step : cases) {
        view.SendMessage(step.message, step.wParam);
        EXPECT_EQ(view.GetScrollOffset().y, step.offset) << step.what;
        EXPECT_EQ(view.GetScrollOffset().x, 0) << step.what;
        EXPECT_EQ(Scrolled(), step.offset) << step.what;
        EXPECT_EQ(GetScrollPos(view, SB_VERT), step.offset) << step.what;
    }
}

TEST_F(ScrollImplTest, AControlsOwnScrollingLeavesTheContentAlone) {
    const auto trackBar = reinterpret_cast<LPARAM>(view.GetDlgItem(12));
    view.SendMessage(WM_VSCROLL, SB_PAGEDOWN, trackBar);
    EXPECT_EQ(view.GetScrollOffset().y, 0);
}

TEST_F(ScrollImplTest, ASizeScrollsBackAndShowsTheBarsThatItNeeds) {
    EXPECT_TRUE(Has(WS_VSCROLL));
    EXPECT_FALSE(Has(WS_HSCROLL));
    view.SetScrollOffset(0, 5000);
    view.SetScrollSize(200, 1000);  // just as wide as the window, if the other bar were not there
    EXPECT_EQ(Scrolled(), 0);
    EXPECT_TRUE(Has(WS_HSCROLL));
    view.SetScrollSize(200, 100);  // fits, but not beside bars
    EXPECT_FALSE(Has(WS_HSCROLL) || Has(WS_VSCROLL));
}

TEST_F(ScrollImplTest, ALargerWindowShowsTheEndOfTheContentAtItsOwn) {
    view.SetScrollOffset(0, 900);
    view.MoveWindow(0, 0, 200, 300);
    EXPECT_EQ(Scrolled(), 700);
    view.MoveWindow(0, 0, 200, 1000);
    EXPECT_EQ(Scrolled(), 0);
    EXPECT_FALSE(Has(WS_VSCROLL));
}

}  // namespace
