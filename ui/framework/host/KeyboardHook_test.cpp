#include "ui/framework/host/KeyboardHook.h"

#include "platform/window/WindowTest.h"

namespace {

// Panes in a control as the framework has them, with edits as tab stops. Each edit's id tells its pane and
// its place: 11 is the first one of pane 1.
class KeyboardHookTest : public WindowTest {
protected:
    KeyboardHookTest() {
        for (const int pane : {KeyboardHook::Navigation, KeyboardHook::View, KeyboardHook::Actions}) {
            panes[pane] = Make(control, pane, L"#32770", WS_EX_CONTROLPARENT);
            for (const int place : {1, 2}) Make(panes[pane], 10 * pane + place, L"EDIT");
            KeyboardHook::RegisterWindow(this, pane, panes[pane]);
        }
        toolbar = Make(control, 90, L"EDIT");
    }
    ~KeyboardHookTest() override { Unregister(); }

    void Unregister() {
        for (int pane = 0; pane < KeyboardHook::paneCount; ++pane) KeyboardHook::UnregisterWindow(this, pane);
    }

    static HWND Make(HWND parent, int id, LPCWSTR className, DWORD exStyle = 0) {
        return CreateWindowExW(exStyle, className, nullptr, WS_CHILD | WS_VISIBLE | WS_TABSTOP, 0, 0, 50, 20,
                               parent, reinterpret_cast<HMENU>(static_cast<std::uintptr_t>(id)), nullptr,
                               nullptr);
    }
    HWND Edit(int id) { return GetDlgItem(panes[id / 10], id); }
    int TabFrom(HWND window, UINT modifier = 0) {
        SetFocus(window);
        Press(VK_TAB, modifier);
        return GetDlgCtrlID(GetFocus());
    }

    const TestWindow control{{.exStyle = WS_EX_CONTROLPARENT, .rect = {0, 0, 400, 300}}};
    HWND panes[KeyboardHook::paneCount] = {};
    HWND toolbar = nullptr;
};

TEST_F(KeyboardHookTest, TabGoesRoundAllPanes) {
    EXPECT_EQ(TabFrom(Edit(11)), 12) << "inside a pane";
    EXPECT_EQ(TabFrom(Edit(12)), 21) << "to the next one";
    EXPECT_EQ(TabFrom(Edit(22)), 1) << "past panes that are not there";
    EXPECT_EQ(TabFrom(Edit(21), VK_SHIFT), 12);
    EXPECT_EQ(TabFrom(Edit(1), VK_SHIFT), 22);
    EXPECT_EQ(TabFrom(Edit(12), VK_CONTROL), 11) << "Ctrl stays in the pane";
}

TEST_F(KeyboardHookTest, TabPassesPanesWhereNothingCanHaveTheFocus) {
    ShowWindow(panes[KeyboardHook::Actions], SW_HIDE);
    EXPECT_EQ(TabFrom(Edit(12)), 1);
    EnableWindow(Edit(1), FALSE);
    EXPECT_EQ(TabFrom(Edit(12)), 2);
    EnableWindow(Edit(2), FALSE);
    EXPECT_EQ(TabFrom(Edit(12)), 11) << "no other pane is left";
}

TEST_F(KeyboardHookTest, TabBesideThePanesGoesIntoOne) {
    EXPECT_EQ(TabFrom(toolbar), 1);
    EXPECT_EQ(TabFrom(toolbar, VK_SHIFT), 22);
}

// The keys of a dialog are not seen by the host, whose loop would send them on to the window.
TEST_F(KeyboardHookTest, ReturnIsACommandOfThePane) {
    int commands = 0;
    const TestWindow pane({.parent = control}, [&](UINT message, WPARAM wParam, LPARAM) {
        commands += message == WM_COMMAND && LOWORD(wParam) == 1;
        return std::optional<LRESULT>();
    });
    KeyboardHook::RegisterWindow(this, KeyboardHook::View, pane);
    SetFocus(Make(pane, 31, L"EDIT"));
    Press(VK_RETURN);
    EXPECT_EQ(commands, 1);
    Unregister();
    Press(VK_RETURN);
    EXPECT_EQ(commands, 1) << "the hook has gone";
}

// A key may close the control in whose pane it was pressed, and with it the entry of its owner.
TEST_F(KeyboardHookTest, AKeyMayEndTheControl) {
    const TestWindow leaving({.parent = panes[KeyboardHook::View], .className = L"EDIT", .id = 13},
                             [this](UINT message, WPARAM, LPARAM) {
                                 if (message == WM_KILLFOCUS) {
                                     Unregister();
                                     DestroyWindow(control);
                                 }
                                 return std::optional<LRESULT>();
                             });
    SetWindowLongPtrW(leaving, GWL_STYLE, WS_CHILD | WS_VISIBLE | WS_TABSTOP);
    SetFocus(leaving);
    Press(VK_TAB);
    EXPECT_FALSE(IsWindow(control));
}

TEST_F(KeyboardHookTest, RefusesPanesThatAreNone) {
    EXPECT_FALSE(KeyboardHook::RegisterWindow(this, -1, control));
    EXPECT_FALSE(KeyboardHook::RegisterWindow(this, KeyboardHook::paneCount, control));
    KeyboardHook::UnregisterWindow(this, KeyboardHook::paneCount);
    KeyboardHook::UnregisterWindow(&panes, 0);
}

}  // namespace
