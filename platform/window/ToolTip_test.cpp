#include "platform/window/StatusBarMessages.h"
#include "platform/window/ToolTipMessages.h"
#include "platform/window/ToolbarMessages.h"
#include "platform/window/WindowTest.h"

namespace {

class ToolTipTest : public WindowTest {
protected:
    std::vector<int> commands;
    std::uintptr_t asked = 0;  // the command whose tip was asked for
    TestWindow parent{{.rect = {100, 100, 500, 300}}, [this](UINT message, WPARAM wParam, LPARAM lParam) {
                          if (message == WM_COMMAND) commands.push_back(static_cast<int>(wParam));
                          if (message == WM_NOTIFY) {
                              auto& request = *reinterpret_cast<NMTTDISPINFOW*>(lParam);
                              if (request.hdr.code == TTN_GETDISPINFOW) {
                                  asked = wParam;
                                  request.lpszText = L"Button";
                              }
                          }
                          return std::optional<LRESULT>();
                      }};

    // Whether a tip is seen.
    bool HasTip() {
        HWND window = GetWindow(parent, GW_HWNDFIRST);
        while (window && !(GetWindow(window, GW_OWNER) == parent && IsWindowVisible(window))) {
            window = GetWindow(window, GW_HWNDNEXT);
        }
        return window != nullptr;
    }
    void MoveMouse(HWND window, int x, int y) {
        Mouse(window, x, y, WM_MOUSEMOVE);
        PumpMessages();
    }
};

}  // namespace

TEST_F(ToolTipTest, AppearsWhereTheMouseRests) {
    const TestWindow tool({.parent = parent, .rect = {10, 10, 60, 30}, .className = L"BUTTON"});
    const TestWindow tip({.parent = nullptr, .style = TTS_BALLOON, .className = L"tooltips_class32"});
    TTTOOLINFOW info;
    info.uFlags = TTF_IDISHWND;
    info.uId = reinterpret_cast<std::uintptr_t>(HWND{tool});
    info.lpszText = L"A tip of several words";
    SendMessageW(tip, TTM_ADDTOOLW, 0, reinterpret_cast<LPARAM>(&info));
    SendMessageW(tip, TTM_SETMAXTIPWIDTH, 0, 60);
    const auto relay = [&](HWND window, UINT message) {
        Mouse(window, 5, 5, message);
        MSG taken;
        while (PeekMessageW(&taken, nullptr, 0, 0, PM_REMOVE)) {
            SendMessageW(tip, TTM_RELAYEVENT, 0, reinterpret_cast<LPARAM>(&taken));
            DispatchMessageW(&taken);
        }
    };
    relay(tool, WM_MOUSEMOVE);
    EXPECT_FALSE(IsWindowVisible(tip));
    Advance(600);
    EXPECT_TRUE(IsWindowVisible(tip));
    RECT place;
    GetWindowRect(tip, &place);
    EXPECT_LE(place.right - place.left, 80);
    EXPECT_GT(place.bottom - place.top, 30);

    relay(tool, WM_LBUTTONDOWN);
    relay(tool, WM_LBUTTONUP);
    relay(tool, WM_MOUSEMOVE);
    Advance(2000);
    EXPECT_FALSE(IsWindowVisible(tip));
    relay(parent, WM_MOUSEMOVE);
    relay(tool, WM_MOUSEMOVE);
    Advance(600);
    EXPECT_TRUE(IsWindowVisible(tip));
    MoveMouse(parent, 300, 200);  // which nobody relays
    Advance(200);
    EXPECT_FALSE(IsWindowVisible(tip));
    for (const bool active : {false, true}) {
        SendMessageW(tip, TTM_ACTIVATE, active, 0);
        relay(parent, WM_MOUSEMOVE);
        relay(tool, WM_MOUSEMOVE);
        Advance(600);
        EXPECT_EQ(IsWindowVisible(tip), active);
    }
    SendMessageW(tip, TTM_DELTOOLW, 0, reinterpret_cast<LPARAM>(&info));
    relay(tool, WM_MOUSEMOVE);
    Advance(600);
    EXPECT_FALSE(IsWindowVisible(tip));
}

TEST_F(ToolTipTest, ToolbarButtonsClickAndExplainThemselves) {
    const TestWindow bar(
        {.parent = parent, .style = WS_VISIBLE | TBSTYLE_TOOLTIPS, .className = L"ToolbarWindow32"});
    RECT client;
    GetClientRect(bar, &client);
    EXPECT_EQ(client.right, 400);
    EXPECT_GT(client.bottom, 20);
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
    EXPECT_EQ(commands, (std::vector<int>{7, 8}));
    TBBUTTON button;
    EXPECT_TRUE(SendMessageW(bar, TB_GETBUTTON, 0, reinterpret_cast<LPARAM>(&button)));
    EXPECT_EQ(button.fsState, TBSTATE_ENABLED);

    MoveMouse(bar, placeOf(0).left + 3, 10);
    Advance(600);
    EXPECT_TRUE(HasTip());
    EXPECT_EQ(asked, 7u);
    MoveMouse(bar, placeOf(3).left + 3, 10);
    EXPECT_FALSE(HasTip());
    Advance(600);
    EXPECT_EQ(asked, 9u);

    EXPECT_EQ(SendMessageW(bar, TB_ADDSTRINGW, 0, reinterpret_cast<LPARAM>(L"One\0Two\0")), 0);
    wchar_t text[3];
    EXPECT_EQ(SendMessageW(bar, TB_GETSTRINGW, MAKEWPARAM(3, 1), reinterpret_cast<LPARAM>(text)), 3);
    EXPECT_EQ(std::wstring(text), L"Tw");
    EXPECT_EQ(SendMessageW(bar, TB_GETSTRINGW, MAKEWPARAM(0, 2), 0), -1);
    EXPECT_EQ(SendMessageW(bar, TB_COMMANDTOINDEX, 99, 0), -1);
}

TEST_F(ToolTipTest, AToolbarButtonThatChangesWhileItIsHeldIsNotPressed) {
    const TestWindow bar({.parent = parent, .className = L"ToolbarWindow32"});
    const TBBUTTON buttons[] = {{.idCommand = 7, .fsState = TBSTATE_ENABLED},
                                {.idCommand = 8, .fsState = TBSTATE_ENABLED},
                                {.idCommand = 9, .fsState = TBSTATE_ENABLED}};
    SendMessageW(bar, TB_ADDBUTTONSW, 3, reinterpret_cast<LPARAM>(buttons));
    const auto pressSecond = [&](UINT message, WPARAM change, LPARAM value) {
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
    pressSecond(TB_DELETEBUTTON, 1, 0);
    EXPECT_TRUE(commands.empty());
    Click(bar, 30, 10);
    EXPECT_EQ(commands, std::vector<int>{9});
}

TEST_F(ToolTipTest, StatusBarPartsExplainThemselves) {
    const TestWindow bar(
        {.parent = parent, .style = WS_VISIBLE | SBARS_TOOLTIPS, .className = L"msctls_statusbar32"});
    RECT client;
    GetClientRect(bar, &client);
    EXPECT_EQ(client.right, 400);
    const int edges[] = {100, 130, -1};
    SendMessageW(bar, SB_SETPARTS, 3, reinterpret_cast<LPARAM>(edges));
    SendMessageW(bar, SB_SETTIPTEXTW, 1, reinterpret_cast<LPARAM>(L"Second"));
    SendMessageW(bar, SB_SETTIPTEXTW, 2, reinterpret_cast<LPARAM>(L"Third"));
    EXPECT_FALSE(SendMessageW(bar, SB_SETTEXTW, 3, reinterpret_cast<LPARAM>(L"none")));
    MoveMouse(bar, 10, 10);
    Advance(600);
    EXPECT_FALSE(HasTip());
    for (const int x : {110, 395}) {  // the last part reaches to the end
        MoveMouse(bar, x, 10);
        EXPECT_FALSE(HasTip());
        Advance(600);
        EXPECT_TRUE(HasTip()) << x;
    }
}
