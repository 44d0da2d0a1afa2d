#include "platform/atl/MultiPaneStatusBar.h"

#include "platform/atl/WindowImpl.h"
#include "platform/window/WindowTest.h"

namespace {

// A bar whose messages go to its owner's map 1 first, as a status area has it.
class Area : public CMessageMap {
public:
    explicit Area(HWND frame) {
        bar.Create(frame);
        subclass_.SubclassWindow(bar);
        bar.SetPanes({500, 501, 508});
    }
    BOOL ProcessWindowMessage(HWND, UINT message, WPARAM wParam, LPARAM lParam, LRESULT&,
                              DWORD map) override {
        EXPECT_EQ(map, 1u);
        if (message == SB_SETTEXTW)
            texts.push_back(std::to_wstring(wParam) + reinterpret_cast<LPCWSTR>(lParam));
        return FALSE;
    }

    CMultiPaneStatusBarCtrl bar;
    std::vector<std::wstring> texts;

private:
    CContainedWindow subclass_{this, 1};
};

class MultiPaneStatusBarTest : public WindowTest {};

TEST_F(MultiPaneStatusBarTest, PanesAreNamedByTheirIds) {
    const TestWindow frame({.rect = {0, 0, 300, 100}});
    Area area(frame);
    EXPECT_GE(area.bar.GetGap(), 0);
    EXPECT_TRUE(area.bar.SetParts({120, 144, -1}));
    EXPECT_TRUE(area.bar.SetPaneText(500, L"Connected"));
    EXPECT_TRUE(area.bar.SetPaneText(508, L"Ready"));
    EXPECT_FALSE(area.bar.SetPaneText(502, L"Nowhere"));
    EXPECT_EQ(area.texts, (std::vector<std::wstring>{L"0Connected", L"2Ready"}));
}

}  // namespace
