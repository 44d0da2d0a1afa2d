/*
 * Checks a popup menu that runs its own message loop inside TrackPopupMenu. Since that call blocks
 * until the menu closes, the tests queue their input or a posted message first and look at the
 * outcome afterwards. The fixture's owner window records the commands and keys that reach it,
 * which shows what the menu kept to itself.
 */
#include "platform/window/Menu.h"

#include "platform/window/TextMeasures.h"
#include "platform/window/WindowTest.h"

namespace {

// The menu is at (20, 20); a line is 19 pixels high.
class MenuTest : public WindowTest {
protected:
    MenuTest() {
        AppendMenuW(menu, MF_STRING, 11, L"First");
        AppendMenuW(menu, MF_GRAYED, 12, L"Second");
        AppendMenuW(menu, MF_SEPARATOR, 0, nullptr);
        AppendMenuW(menu, MF_STRING, 13, L"Third");
    }
    ~MenuTest() override { DestroyMenu(menu); }

    int Track(UINT flags = TPM_RETURNCMD) { return TrackPopupMenu(menu, flags, 20, 20, 0, owner, nullptr); }

    // The order of these members matters: the owner's handler writes to the two vectors, so they
    // are built before the window and destroyed after it.
    FixedTextMeasures measures;
    const HMENU menu = CreatePopupMenu();
    std::vector<WPARAM> commands;
    std::vector<WPARAM> keys;
    TestWindow owner{{.rect = {0, 0, 300, 200}},
                     [this](UINT message, WPARAM wParam, LPARAM) -> std::optional<LRESULT> {
                         if (message == WM_COMMAND) commands.push_back(wParam);
                         if (message == WM_KEYDOWN || message == WM_KEYUP) keys.push_back(wParam);
                         return message == WM_SETFOCUS ? std::optional<LRESULT>(0) : std::nullopt;
                     }};
};

// The input waits until the menu's loop takes it.
TEST_F(MenuTest, KeysAndMouseChooseWithoutTheFocus) {
    SetFocus(owner);
    const auto keyboard = [](std::initializer_list<UINT> pressed) {
        for (const UINT key : pressed) KeyDown(key), KeyUp(key);
    };
    const auto mouse = [](int x, int y, UINT down, UINT up) {
        for (const UINT message : {WM_MOUSEMOVE, down, up})
            InjectMouse({.message = message, .point = {x, y}});
    };
    // With lines of 19 pixels from y = 20, a click at y = 30 falls on the first entry and one at y
    // = 50 on the grey second. A click that chooses nothing there leaves the menu open, so those
    // cases add Escape to end the loop.
    const struct {
        const char* what;
        std::function<void()> act;
        int chosen;
        UINT flags = 0;
    } cases[] = {
        {"first",
         [&] {
             keyboard({VK_DOWN, VK_RETURN});
         },
         11},
        {"over what cannot be chosen",
         [&] {
             // The second Down passes over the grey entry and the separator, and so lands on the
             // third.
             keyboard({VK_DOWN, VK_DOWN, VK_RETURN});
         },
         13},
        {"backwards",
         [&] {
             keyboard({VK_UP, VK_RETURN});
         },
         13},
        {"Escape",
         [&] {
             keyboard({VK_DOWN, VK_ESCAPE});
         },
         0},
        {"click", [&] { mouse(30, 30, WM_LBUTTONDOWN, WM_LBUTTONUP); }, 11},
        {"right click", [&] { mouse(30, 30, WM_RBUTTONDOWN, WM_RBUTTONUP); }, 11, TPM_RIGHTBUTTON},
        {"right click that does not count",
         [&] { mouse(30, 30, WM_RBUTTONDOWN, WM_RBUTTONUP), keyboard({VK_ESCAPE}); }, 0},
        {"click elsewhere", [&] { mouse(250, 150, WM_LBUTTONDOWN, WM_LBUTTONUP); }, 0},
        {"click on a grey one", [&] { mouse(30, 50, WM_LBUTTONDOWN, WM_LBUTTONUP), keyboard({VK_ESCAPE}); },
         0},
    };
    for (const auto& item : cases) {
        item.act();
        EXPECT_EQ(Track(TPM_RETURNCMD | item.flags), item.chosen) << item.what;
        EXPECT_EQ(GetFocus(), owner) << item.what;
        EXPECT_EQ(GetCapture(), nullptr) << item.what;
        // Delivers whatever the menu left in the queue, so that a stray key would show up in
        // `keys` and cannot leak into the next case.
        PumpMessages();
    }
    EXPECT_TRUE(keys.empty());
    EXPECT_TRUE(commands.empty());
}

TEST_F(MenuTest, TheChoiceIsPostedToTheOwner) {
    KeyDown(VK_DOWN);
    KeyDown(VK_RETURN);
    EXPECT_TRUE(Track(TPM_RIGHTBUTTON));
    // The command is still in the queue here, as it is posted and not sent.
    EXPECT_TRUE(commands.empty());
    PumpMessages();
    EXPECT_EQ(commands, std::vector<WPARAM>{11});
}

TEST_F(MenuTest, TheMenuGoesWithItsOwner) {
    const TestWindow other({}, [&](UINT message, WPARAM, LPARAM) -> std::optional<LRESULT> {
        if (message == WM_APP) DestroyWindow(owner);
        return {};
    });
    // Posted beforehand, so that the menu's own loop dispatches it while the menu is open.
    PostMessageW(other, WM_APP, 0, 0);
    EXPECT_EQ(Track(), 0);
    // The owner is dead by now and nothing is queued that could close a menu, so the call has to
    // fail at once.
    EXPECT_FALSE(Track());
}

TEST_F(MenuTest, TheMenuClosesWhenItsOwnerMoves) {
    const TestWindow other({}, [&](UINT message, WPARAM, LPARAM) -> std::optional<LRESULT> {
        if (message == WM_APP) MoveWindow(owner, 5, 5, 300, 200, TRUE);
        return {};
    });
    PostMessageW(other, WM_APP, 0, 0);
    EXPECT_EQ(Track(), 0);
}

}  // namespace
