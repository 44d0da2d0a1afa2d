#include "platform/window/Window.h"

#include <thread>

#include "platform/system/Thread.h"
#include "platform/window/Image.h"
#include "platform/window/Screen.h"
#include "platform/window/SystemValues.h"
#include "platform/window/WindowTest.h"

namespace {

class WindowLifeTest : public WindowTest {
protected:
    // Notes these messages as "name:message".
    TestWindow::Handler Note(const std::string& name) {
        // `name` is copied because the handler outlives this call. `log` belongs to the fixture,
        // which outlives the windows of a test body.
        return [this, name](UINT message, WPARAM, LPARAM) -> std::optional<LRESULT> {
            switch (message) {
                case WM_KILLFOCUS: log.push_back(name + ":killfocus"); break;
                case WM_DESTROY: log.push_back(name + ":destroy"); break;
                case WM_NCDESTROY: log.push_back(name + ":ncdestroy"); break;
                default: break;
            }
            return {};
        };
    }

    std::vector<std::string> log;
};

TEST_F(WindowLifeTest, TheEndComesToTheFocusFirstThenDownwardsAndUpwards) {
    TestWindow outer({}, Note("outer"));
    TestWindow middle({.parent = outer}, Note("middle"));
    TestWindow inner({.parent = middle}, Note("inner"));
    // Has neither parent nor owner, so the end of `middle` must not touch it.
    TestWindow owned({.style = WS_POPUP}, Note("alone"));
    SetFocus(inner);
    // Creating the windows and moving the focus may have noted something already.
    log.clear();
    EXPECT_TRUE(DestroyWindow(middle));
    // The focus leaves while the windows are still whole. WM_DESTROY then goes from parent to
    // child and WM_NCDESTROY from child to parent, so a parent hears its last message after its
    // children have gone.
    EXPECT_EQ(log, (std::vector<std::string>{"inner:killfocus", "middle:destroy", "inner:destroy",
                                             "inner:ncdestroy", "middle:ncdestroy"}));
    EXPECT_FALSE(IsWindow(inner));
    EXPECT_FALSE(DestroyWindow(middle));
    EXPECT_TRUE(IsWindow(owned));
}

TEST_F(WindowLifeTest, AnOwnedWindowGoesWithTheTopLevelWindowOfTheOneThatWasNamed) {
    TestWindow frame({});
    TestWindow pane({.parent = frame});
    // Without WS_CHILD the window named here becomes the owner, not the parent. A child cannot
    // own, so the top-level window around `pane` takes that part, and destroying `pane` alone
    // leaves the tip alive.
    const HWND tip =
        CreateWindowExW(0, L"#32770", nullptr, WS_POPUP, 0, 0, 10, 10, pane, nullptr, nullptr, nullptr);
    EXPECT_EQ(GetParent(tip), frame);
    EXPECT_FALSE(IsChild(frame, tip));
    DestroyWindow(pane);
    EXPECT_TRUE(IsWindow(tip));
    DestroyWindow(frame);
    EXPECT_FALSE(IsWindow(tip));
}

// Each handler ends the window, or the one around it, at the worst moment; every end is told once.
TEST_F(WindowLifeTest, AHandlerMayDestroyTheWindowThatItRunsFor) {
    // `moment` is the message during which the handler acts; `outer` chooses the window around
    // this one as the victim instead of the window itself.
    struct Case {
        const char* name;
        UINT moment;
        bool outer;
    };
    for (const Case& test :
         {Case{"killfocus", WM_KILLFOCUS, false}, Case{"killfocus, outer", WM_KILLFOCUS, true},
          Case{"destroy", WM_DESTROY, false}, Case{"destroy, outer", WM_DESTROY, true},
          Case{"ncdestroy, outer", WM_NCDESTROY, true}, Case{"size", WM_SIZE, false},
          Case{"nested loop", WM_APP, true}}) {
        SCOPED_TRACE(test.name);
        HWND outer = nullptr;
        HWND inner = nullptr;
        int ends = 0;
        TestWindow frame({});
        TestWindow around({.parent = frame});
        // Creation sends some of these messages too, before `inner` is set. The handler therefore
        // waits until the test arms it.
        bool armed = false;
        TestWindow window({.parent = around}, [&](UINT message, WPARAM, LPARAM) -> std::optional<LRESULT> {
            if (message == WM_NCDESTROY) ++ends;
            // Disarms at the first match. Otherwise destroying the window from inside WM_DESTROY
            // could bring the handler back to the same point.
            if (message != test.moment || !std::exchange(armed, false)) return {};
            if (message != WM_APP) {
                DestroyWindow(test.outer ? outer : inner);
                return {};
            }
            // Here the window ends inside a nested message loop, while its own WM_APP is still
            // being handled. The 7 must reach the sender all the same.
            PostMessageW(outer, WM_CLOSE, 0, 0);
            PumpMessages();
            return 7;
        });
        outer = around;
        inner = window;
        TestWindow closes({.parent = frame});
        // Gives the window the focus, so that destroying it sends WM_KILLFOCUS.
        SetFocus(inner);
        armed = true;
        if (test.moment == WM_SIZE) {
            // The size differs from the 100 by 100 of creation, so WM_SIZE is sent and the window
            // dies in the middle of MoveWindow.
            MoveWindow(inner, 0, 0, 20, 20, TRUE);
        } else if (test.moment == WM_APP) {
            // Passes WM_CLOSE straight to DefWindowProcW, which destroys the window, whatever the
            // dialog class would make of the message.
            SetWindowSubclass(
                outer,
                [](HWND window, UINT message, WPARAM wParam, LPARAM lParam, std::uintptr_t, std::uintptr_t) {
                    return message == WM_CLOSE ? DefWindowProcW(window, message, wParam, lParam)
                                               : DefSubclassProc(window, message, wParam, lParam);
                },
                1, 0);
            EXPECT_EQ(SendMessageW(inner, WM_APP, 0, 0), 7);
        } else {
            DestroyWindow(inner);
        }
        EXPECT_FALSE(IsWindow(inner));
        // The outer window lives on only in the cases where the handler destroyed the inner one.
        EXPECT_EQ(IsWindow(outer), !test.outer);
        EXPECT_EQ(ends, 1);
    }
}

TEST_F(WindowLifeTest, ACreationThatFailsLeavesNothing) {
    // The count is compared again at the end, to show that no failed creation left a window in the
    // table.
    const DWORD before = GetGuiResources(GetCurrentProcess(), GR_USEROBJECTS);
    int reported = 0;
    // Replaces the fixture's sink, which would count the expected exception as a failure.
    SetExceptionSink([&](HWND, UINT message, const std::string& text) {
        ++reported;
        EXPECT_EQ(message, WM_CREATE);
        EXPECT_EQ(text, "no");
    });
    // An answer of -1 to WM_CREATE refuses the window. It is no exception, so `reported` must not
    // rise for it.
    TestWindow refused({}, [](UINT message, WPARAM, LPARAM) {
        return message == WM_CREATE ? std::optional<LRESULT>(-1) : std::nullopt;
    });
    TestWindow thrown({}, [](UINT message, WPARAM, LPARAM) -> std::optional<LRESULT> {
        if (message == WM_CREATE) throw std::runtime_error("no");
        return {};
    });
    TestWindow unknown({.className = L"No such class"});
    // A child window without a parent cannot be made.
    EXPECT_EQ(CreateWindowExW(0, L"#32770", L"", WS_CHILD, 0, 0, 0, 0, nullptr, nullptr, nullptr, nullptr),
              nullptr);
    EXPECT_FALSE(refused || thrown || unknown);
    EXPECT_EQ(reported, 1);
    EXPECT_EQ(GetGuiResources(GetCurrentProcess(), GR_USEROBJECTS), before);
}

TEST_F(WindowLifeTest, ADeadHandleFailsQuietlyAndIsNotReusedSoon) {
    TestWindow gone({});
    const HWND dead = gone;
    DestroyWindow(dead);
    // Each pass creates and destroys a window, so handles are taken and given back 2000 times
    // without the dead one returning.
    for (int i = 0; i < 2000; ++i) {
        TestWindow next({.style = 0});
        ASSERT_NE(next, dead);
    }
    RECT rect;
    POINT point;
    // The chain goes on only while the calls answer zero, so a single success fails the test and
    // hides the calls after it.
    EXPECT_FALSE(IsWindow(dead) || GetWindowRect(dead, &rect) || GetClientRect(dead, &rect) ||
                 ScreenToClient(dead, &point) || ShowWindow(dead, SW_SHOW) || EnableWindow(dead, FALSE) ||
                 MoveWindow(dead, 1, 2, 3, 4, TRUE) || SetWindowTextW(dead, L"x") || IsWindowEnabled(dead) ||
                 IsChild(dead, dead) || GetParent(dead) || SetFocus(dead) || SetTimer(dead, 1, 10, nullptr) ||
                 PostMessageW(dead, WM_APP, 0, 0) || SendMessageW(dead, WM_GETTEXTLENGTH, 0, 0));
}

TEST_F(WindowLifeTest, SizesAndPlacesFollowFramesAndParents) {
    std::vector<std::string> told;
    TestWindow frame({.style = WS_VISIBLE | WS_CAPTION, .rect = {100, 50, 500, 350}});
    TestWindow pane({.parent = frame, .exStyle = WS_EX_CLIENTEDGE, .rect = {10, 20, 110, 70}},
                    [&](UINT message, WPARAM, LPARAM lParam) -> std::optional<LRESULT> {
                        // WM_SIZE packs width and height the way WM_MOVE packs x and y, so the
                        // same two macros read both.
                        const auto place =
                            std::to_string(GET_X_LPARAM(lParam)) + "," + std::to_string(GET_Y_LPARAM(lParam));
                        if (message == WM_SIZE) told.push_back("size " + place);
                        if (message == WM_MOVE) told.push_back("move " + place);
                        return {};
                    });
    RECT rect;
    GetClientRect(pane, &rect);
    // The client edge takes 2 on each side: 100 - 2 - 2 = 96.
    EXPECT_EQ(rect.right, 96);
    GetWindowRect(pane, &rect);
    // The caption adds nothing to the parent's frame here, so the left side is 100 + 10 = 110 and
    // the bottom is 50 + 70 = 120.
    EXPECT_EQ(rect.left, 110);
    EXPECT_EQ(rect.bottom, 120);
    POINT point{0, 0};
    ClientToScreen(pane, &point);
    // The client area begins inside the edge, at 110 + 2 and 70 + 2.
    EXPECT_EQ(point.x, 112);
    EXPECT_EQ(point.y, 72);

    told.clear();
    MoveWindow(pane, 10, 20, 100, 50, TRUE);  // nothing new
    // WM_MOVE tells the corner of the client area, not of the window: 11 + 2 = 13 and 20 + 2 = 22.
    MoveWindow(pane, 11, 20, 100, 50, TRUE);
    MoveWindow(pane, 11, 20, 100, 60, TRUE);
    // A scroll bar takes room from the client area, so the change of style alone must send
    // WM_SIZE: 96 - 17 = 79.
    SetWindowLongPtrW(pane, GWL_STYLE, GetWindowLongPtrW(pane, GWL_STYLE) | WS_VSCROLL);
    EXPECT_EQ(told, (std::vector<std::string>{"move 13,22", "size 96,56", "size 79,56"}));
}

TEST_F(WindowLifeTest, TheScreenHearsOfTopLevelWindows) {
    struct Heard final : Screen {
        void WindowChanged(HWND window) override { changed.push_back(window); }
        void WindowDestroyed(HWND window) override { destroyed.push_back(window); }
        void FocusChanged(HWND window) override { focus = window; }
        void CursorChanged(HCURSOR shown) override { cursor = shown; }
        void PictureChanged(HWND, const RECT&) override {}
        void ShowPictures() override {}
        bool IsSeen() override { return false; }
        std::vector<HWND> changed, destroyed;
        HWND focus = nullptr;
        HCURSOR cursor = nullptr;
    } screen;
    SetScreen(&screen);
    HWND frame = nullptr;
    {
        TestWindow window({});
        frame = window;
        TestWindow bar({.parent = window}, [](UINT message, WPARAM, LPARAM) -> std::optional<LRESULT> {
            if (message != WM_SETCURSOR) return {};
            SetCursor(LoadCursorW(nullptr, IDC_SIZEWE));
            return TRUE;
        });
        // The window took the focus when it was created visible; nothing in the test asks for it.
        EXPECT_EQ(screen.focus, frame);
        // The click begins with a mouse move, which makes the window under it choose the cursor
        // through WM_SETCURSOR.
        Click(bar, 5, 5);
        EXPECT_EQ(screen.cursor, LoadCursorW(nullptr, IDC_SIZEWE));
        screen.changed.clear();
        SetWindowTextW(frame, L"title");
        MoveWindow(bar, 1, 1, 50, 50, TRUE);
        // The second change was to the child, yet the screen hears of its top-level window.
        EXPECT_EQ(screen.changed, (std::vector<HWND>{frame, frame}));
    }
    // Comes after the block, so that the screen still hears the window end, and before `screen`
    // itself goes. The child's end is not told.
    SetScreen(nullptr);
    EXPECT_EQ(screen.destroyed, std::vector<HWND>{frame});
}

// A window may be asked and changed from any thread, but ended on its own only; what a thread leaves goes
// with it.
TEST_F(WindowLifeTest, WindowsBelongToTheirThread) {
    TestWindow mine({.rect = {0, 0, 30, 30}});
    const DWORD owner = GetCurrentThreadId();
    HWND left = nullptr;
    std::thread other([&] {
        EXPECT_FALSE(DestroyWindow(mine));
        EXPECT_EQ(SetFocus(mine), nullptr);
        // EnableWindow answers whether the window was disabled before, so FALSE is no failure
        // here. That the call worked shows further down, in IsWindowEnabled.
        EXPECT_FALSE(EnableWindow(mine, FALSE));
        EXPECT_TRUE(MoveWindow(mine, 5, 5, 10, 10, TRUE));
        SetWindowTextW(mine, L"changed");
        // Left alive on purpose: the end of its thread must remove it, which is checked after the
        // join.
        left = CreateWindowExW(0, L"#32770", nullptr, 0, 0, 0, 0, 0, nullptr, nullptr, nullptr, nullptr);
        EXPECT_TRUE(IsWindow(left));
        PostThreadMessageW(owner, WM_APP, 0, 0);
    });
    // Calls from the other thread that send messages to `mine` wait for this one to handle them.
    // Joining at once could leave both waiting, so messages are taken until the posted WM_APP
    // tells that the other is done.
    MSG message;
    while (GetMessageW(&message, nullptr, 0, 0) && message.message != WM_APP) DispatchMessageW(&message);
    other.join();
    EXPECT_FALSE(IsWindow(left));
    EXPECT_FALSE(IsWindowEnabled(mine));
    // Room for four letters and the terminating zero, so "changed" comes back as "chan".
    wchar_t text[5];
    EXPECT_EQ(GetWindowTextW(mine, text, 5), 4);
    EXPECT_EQ(std::wstring(text), L"chan");
}

TEST_F(WindowLifeTest, AWindowThatAPersonCanSizeKeepsItsSmallestSize) {
    const auto limit = [](UINT message, WPARAM, LPARAM lParam) -> std::optional<LRESULT> {
        if (message != WM_GETMINMAXINFO) return {};
        reinterpret_cast<MINMAXINFO*>(lParam)->ptMinTrackSize = {120, 80};
        return 0;
    };
    for (const bool sizable : {true, false}) {
        const TestWindow window({.style = WS_CAPTION | (sizable ? WS_THICKFRAME : 0)}, limit);
        // The width of 200 is above the limit of 120 and stays. The height of 50 is below 80 and
        // is raised only when WS_THICKFRAME lets a person size the window.
        MoveWindow(window, 0, 0, 200, 50, TRUE);
        RECT place;
        GetWindowRect(window, &place);
        EXPECT_EQ(place.right, 200);
        EXPECT_EQ(place.bottom, sizable ? 80 : 50);
    }
}

TEST_F(WindowLifeTest, AnIconIsGivenBackWhenAnotherOneTakesItsPlace) {
    const TestWindow window({});
    const auto first = reinterpret_cast<LPARAM>(LoadIconW(nullptr, IDI_ERROR));
    const auto second = reinterpret_cast<LPARAM>(LoadIconW(nullptr, IDI_WARNING));
    // WM_SETICON answers with the icon it replaces, and there was none yet.
    EXPECT_EQ(SendMessageW(window, WM_SETICON, ICON_SMALL, first), 0);
    EXPECT_EQ(SendMessageW(window, WM_SETICON, ICON_SMALL, second), first);
    EXPECT_EQ(SendMessageW(window, WM_GETICON, ICON_SMALL, 0), second);
    EXPECT_EQ(SendMessageW(window, WM_GETICON, ICON_BIG, 0), 0);
    // 7 names no kind of icon, so the answer is 0 and nothing is replaced.
    EXPECT_EQ(SendMessageW(window, WM_SETICON, 7, first), 0);
}

}  // namespace
