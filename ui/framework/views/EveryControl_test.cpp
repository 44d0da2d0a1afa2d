// The pages of EveryControl.xml, as a person sees them.

#include "platform/com/ClassObject.h"
#include "platform/window/Resource.h"
#include "platform/window/SystemValues.h"
#include "ui/framework/areas/NavigationArea.h"
#include "ui/framework/testing/TestDtm.h"
#include "ui/framework/views/CustomControlFactory.h"
#include "ui/framework/views/LayoutDescriptionParser.h"
#include "ui/framework/views/ViewTest.h"

namespace {

constexpr PictureResource pictures[] = {{300, IMAGE_BITMAP, "grid 60 40\nbox #3060A0 0 0 60 40"}};
const ModuleResources resources({.pictures = pictures});

class EveryControlTest : public ViewTest {
protected:
    EveryControlTest() {
        EXPECT_EQ(RegisterModule(L"Instruments.dll"), S_OK);
        navigation.Create(host);
        controller.navigationArea = &navigation;
        controller.SetCustomControlFactory(&customFactory);
        CLayoutDescriptionParser(controller).Parse(dtm->layout);
    }

    static std::vector<HWND> WindowsIn(HWND view) {
        std::vector<HWND> windows;
        for (HWND child = GetWindow(view, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT)) {
            windows.push_back(child);
        }
        return windows;
    }
    static RECT PlaceOf(HWND window) {
        RECT place;
        GetWindowRect(window, &place);
        return place;
    }
    // The size of the window's text when it is as wide as the window.
    static SIZE MeasureText(HWND window) {
        const HDC dc = GetDC(window);
        const HGDIOBJ before =
            SelectObject(dc, reinterpret_cast<HFONT>(SendMessageW(window, WM_GETFONT, 0, 0)));
        RECT text{0, 0, PlaceOf(window).right - PlaceOf(window).left, 0};
        DrawTextW(dc, CWindow(window).GetWindowText().c_str(), -1, &text,
                  DT_CALCRECT | DT_WORDBREAK | DT_NOPREFIX);
        SelectObject(dc, before);
        ReleaseDC(window, dc);
        return {text.right, text.bottom};
    }

    TestDtmPtr dtm = CTestDtm::Make(L"C:" SOURCE_FOLDER "/ui/framework/testing/EveryControl.xml");
    CCustomControlFactory customFactory;
    CNavigationArea navigation;
};

TEST_F(EveryControlTest, StandsBesideTheOthersWithItsWholeText) {
    for (const LONG viewId : {1, 2, 3}) {
        controller.SetViewState(viewId, dtm->viewData);
        const std::vector<HWND> windows = WindowsIn(controller.FindView(viewId)->GetWindowHandle());
        EXPECT_GT(windows.size(), 10u);
        for (std::size_t i = 0; i < windows.size(); ++i) {
            const RECT place = PlaceOf(windows[i]);
            const std::string text = ToUtf8(CWindow(windows[i]).GetWindowText());
            const SIZE needed = MeasureText(windows[i]);
            EXPECT_LE(needed.cx, place.right - place.left) << text;
            EXPECT_LE(needed.cy, place.bottom - place.top) << text;
            for (std::size_t j = 0; j < i; ++j) {
                const RECT other = PlaceOf(windows[j]);
                EXPECT_TRUE(place.left >= other.right || place.right <= other.left ||
                            place.top >= other.bottom || place.bottom <= other.top)
                    << text << " covers " << ToUtf8(CWindow(windows[j]).GetWindowText());
            }
        }
    }
}

// As when the answer to an edit has the page built anew, or the frame closes it.
TEST_F(EveryControlTest, EndsInTheMiddleOfItsOwnEvent) {
    std::vector<std::wstring> events;
    for (const LONG viewId : {1, 2, 3}) {
        const std::size_t count = WindowsIn(controller.FindView(viewId)->GetWindowHandle()).size();
        for (std::size_t i = 0; i < count; ++i) {
            controller.onEvent = nullptr;
            controller.events.clear();
            CLayoutDescriptionParser(controller).Parse(dtm->layout);
            controller.SetViewState(viewId, dtm->viewData);
            const HWND view = controller.FindView(viewId)->GetWindowHandle();
            ShowWindow(view, SW_SHOW);
            const HWND window = WindowsIn(view)[i];
            if (!(CWindow(window).GetStyle() & WS_TABSTOP)) continue;

            controller.onEvent = [&] { controller.RemoveView(viewId); };
            SetFocus(window);
            Type(L"1");
            for (const UINT key : {VK_DOWN, VK_SPACE, VK_RETURN}) Press(key);
            EXPECT_EQ(IsWindow(view), controller.events.empty());
            events.insert(events.end(), controller.events.begin(), controller.events.end());
        }
    }
    EXPECT_EQ(events,
              (std::vector<std::wstring>{
                  L"text 10=150 (invalid)", L"text 11=112.50 (invalid)", L"text 12=287", L"text 13=173",
                  L"text 14=1-/- (invalid)", L"text 15=1900", L"text 20=1 Valve 7", L"text 21=1 V-007",
                  L"choice 30=2", L"choice 32=1", L"generic 33=2023-02-28", L"bits 34=4", L"bits 34=7",
                  L"bits 34=1", L"action 44 method_test status 2", L"action 45 open status 2"}));
}

TEST_F(EveryControlTest, LeavesNothingBehind) {
    const auto handles = [] {
        return std::pair(GetGuiResources(GetCurrentProcess(), GR_GDIOBJECTS),
                         GetGuiResources(GetCurrentProcess(), GR_USEROBJECTS));
    };
    const auto openAndClose = [&] {
        CLayoutDescriptionParser(controller).Parse(dtm->layout);
        for (const LONG viewId : {1, 2, 3}) {
            controller.SetViewState(viewId, dtm->viewData);
            controller.FindView(viewId)->OnActivate();
        }
        controller.RemoveAllViews();
        PumpMessages();
    };
    openAndClose();
    const auto before = handles();
    for (int i = 0; i < 100; ++i) openAndClose();
    EXPECT_EQ(handles(), before);
}

TEST_F(EveryControlTest, LetsTheWheelScrollThePage) {
    for (const LONG viewId : {1, 2, 3}) {
        IApplicationView* const view = controller.FindView(viewId);
        const HWND window = view->GetWindowHandle();
        SetWindowPos(window, nullptr, 0, 0, 450, 100, SWP_SHOWWINDOW);
        for (const HWND child : WindowsIn(window)) {
            view->SetScrollOffset({0, 0});
            POINT place{PlaceOf(child).left, PlaceOf(child).top};
            ScreenToClient(window, &place);
            view->SetScrollOffset({0, place.y - 50});
            POINT before;
            view->GetScrollOffset(&before);
            const int notches = before.y > 0 ? -1 : 1;  // it may stand at the lower end
            TurnWheel(child, 2, 2, notches);
            POINT after;
            view->GetScrollOffset(&after);
            EXPECT_GT((after.y - before.y) * notches, 0) << ToUtf8(CWindow(child).GetWindowText());
        }
        ShowWindow(window, SW_HIDE);
    }
    EXPECT_TRUE(controller.events.empty());
}

}  // namespace
