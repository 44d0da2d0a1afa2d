/*
 * Drives a list box of 20 numbered lines by mouse, keyboard and wheel, and checks which
 * notifications its parent gets, each with the choice at that moment.
 */
#include "platform/window/Gdi.h"
#include "platform/window/ListBoxMessages.h"
#include "platform/window/TextMeasures.h"
#include "platform/window/WindowTest.h"

namespace {

using ListBoxTest = WindowTest;

// Five lines of 18 pixels are seen; there is no room for another whole one.
TEST_F(ListBoxTest, TellsWhatTheUserChoosesAndScrollsToIt) {
    const FixedTextMeasures measures;
    std::vector<std::pair<WORD, LRESULT>> told;
    const TestWindow parent({}, [&](UINT message, WPARAM wParam, LPARAM lParam) -> std::optional<LRESULT> {
        if (message == WM_COMMAND) {
            const auto list = reinterpret_cast<HWND>(lParam);
            told.emplace_back(HIWORD(wParam), SendMessageW(list, LB_GETCURSEL, 0, 0));
        }
        return {};
    });
    const TestWindow list({.parent = parent, .rect = {0, 0, 80, 100}, .className = L"LISTBOX"});
    for (int line = 0; line < 20; ++line) {
        const std::wstring text = std::to_wstring(line);
        EXPECT_EQ(SendMessageW(list, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(text.c_str())), line);
    }
    SendMessageW(list, LB_SETCURSEL, 10, 0);  // the last one that is seen
    EXPECT_TRUE(told.empty());

    // Five lines end at y 90, so there is none at 95.
    Click(list, 5, 95);
    EXPECT_TRUE(told.empty());
    Click(list, 5, 5);
    Press(VK_UP);
    Type(L"9");
    Press(VK_END);
    Press(VK_DOWN);
    Click(list, 5, 85);
    Click(list, 5, 85);
    TurnWheel(list, 5, 5, -1);  // three lines
    Advance(1000);
    Click(list, 5, 85);
    const std::vector<std::pair<WORD, LRESULT>> expected = {{LBN_SELCHANGE, 6}, {LBN_SELCHANGE, 5},
                                                            {LBN_SELCHANGE, 9}, {LBN_SELCHANGE, 19},
                                                            {LBN_DBLCLK, 19},   {LBN_SELCHANGE, 16}};
    EXPECT_EQ(told, expected);
}

}  // namespace
