#include "ui/framework/areas/NavigationArea.h"

#include "ui/framework/areas/AreaTest.h"
#include "ui/framework/testing/TestView.h"

namespace {

// 1 Valve
//   2 Torque
//     3 Opening
//   4 Positions
// 5 Diagnosis
class NavigationAreaTest : public AreaTest {
protected:
    NavigationAreaTest() {
        tree.SetController(&controller);
        tree.Create(frame);
        tree.MoveWindow(0, 0, 200, 300);
        valve = tree.AddEntry(1, L"Valve", TVI_ROOT, TVI_LAST)->item;
        torque = tree.AddEntry(2, L"Torque", valve, TVI_LAST)->item;
        opening = tree.AddEntry(3, L"Opening", torque, TVI_LAST)->item;
        tree.AddEntry(4, L"Positions", valve, TVI_LAST)->tag = L"pos";
        diagnosis = tree.AddEntry(5, L"Diagnosis", TVI_ROOT, TVI_LAST)->item;
        tree.ExpandAll();
    }

    std::wstring TakeActivated() { return std::exchange(controller.activated, {}); }
    int ImageOf(HTREEITEM item) const {
        TVITEMW values{.mask = TVIF_IMAGE, .hItem = item};
        tree.SendMessage(TVM_GETITEMW, 0, reinterpret_cast<LPARAM>(&values));
        return values.iImage;
    }
    static void RightClick(HWND window, int x, int y) {
        Mouse(window, x, y, WM_RBUTTONDOWN);
        Mouse(window, x, y, WM_RBUTTONUP);
    }

    CNavigationArea tree;
    HTREEITEM valve;
    HTREEITEM torque;
    HTREEITEM opening;
    HTREEITEM diagnosis;
};

TEST_F(NavigationAreaTest, ActivatesTheViewOfTheSelectedEntry) {
    EXPECT_EQ(TakeActivated(), L"");
    EXPECT_TRUE(tree.SelectView(1));
    Press(VK_DOWN);
    EXPECT_EQ(TakeActivated(), L"1 ");  // without the focus no key
    tree.SetFocus();
    Press(VK_DOWN);
    Press(VK_DOWN);
    EXPECT_EQ(TakeActivated(), L"2 3 ");
    Click(tree, 30, 5);
    EXPECT_EQ(TakeActivated(), L"1 ");
    EXPECT_FALSE(tree.SelectView(6));
    EXPECT_TRUE(tree.SelectView(1));
    EXPECT_EQ(TakeActivated(), L"");

    tree.SetController(nullptr);
    EXPECT_TRUE(tree.SelectView(5));
    EXPECT_EQ(TakeActivated(), L"");
}

TEST_F(NavigationAreaTest, FindsAndRemovesEntries) {
    EXPECT_EQ(tree.FindEntryByTag(L"pos")->viewId, 4);
    EXPECT_EQ(tree.FindEntryByTag(L"Pos"), nullptr);
    EXPECT_EQ(tree.GetEntry(torque)->viewId, 2);
    EXPECT_EQ(tree.GetEntry(nullptr), nullptr);

    tree.SelectView(3);
    TakeActivated();
    EXPECT_FALSE(tree.RemoveEntry(valve));
    tree.RemoveChildEntries(valve);
    EXPECT_EQ(TakeActivated(), L"1 ");
    EXPECT_EQ(tree.FindItemByViewId(3), nullptr);
    EXPECT_EQ(tree.FindItemByViewId(4), nullptr);
    EXPECT_TRUE(tree.RemoveEntry(valve));
    EXPECT_EQ(TakeActivated(), L"5 ");
    tree.RemoveAllEntries();
    EXPECT_EQ(TakeActivated(), L"");
    EXPECT_EQ(tree.GetEntry(diagnosis), nullptr);
}

// The frame may close the control while a page is being built.
TEST_F(NavigationAreaTest, TakesEntriesWhenItsWindowHasGone) {
    tree.DestroyWindow();
    NavigationEntry* const entry = tree.AddEntry(9, L"Late", TVI_ROOT, TVI_LAST);
    entry->tag = L"late";
    EXPECT_EQ(tree.GetEntry(entry->item), nullptr);
    EXPECT_FALSE(tree.SelectView(9));
    tree.RemoveAllEntries();
    tree.RefreshViewState(1);
}

TEST_F(NavigationAreaTest, ShowsTheWorstStateOfTheViewsBelow) {
    TestView torqueView;
    TestView openingView;
    controller.RegisterView(2, WindowPtr<IApplicationView>(&torqueView));
    controller.RegisterView(3, WindowPtr<IApplicationView>(&openingView));
    openingView.state = ViewState::Error;
    torqueView.state = ViewState::Modified;
    tree.RefreshViewState(3);
    EXPECT_EQ(tree.GetOverallState(), ViewState::Normal);

    tree.SetStateIconMode(StateIconMode::FromViews);
    EXPECT_EQ(tree.GetOverallState(), ViewState::Error);
    EXPECT_EQ(ImageOf(valve), ImageOf(opening));
    EXPECT_NE(ImageOf(valve), ImageOf(diagnosis));

    openingView.state = ViewState::Normal;
    tree.RefreshViewState(3);
    EXPECT_EQ(tree.GetEntry(valve)->state, ViewState::Modified);
    EXPECT_EQ(tree.GetEntry(opening)->state, ViewState::Normal);
    EXPECT_EQ(ImageOf(opening), ImageOf(diagnosis));
    controller.RemoveAllViews();
}

TEST_F(NavigationAreaTest, ShowsStatesFromOutside) {
    const std::wstring states =
        L"<Views><ApplicationView viewID='1' state='none'/><ApplicationView state='4'/>"
        L"<ApplicationView viewID='2' state='3'/><ApplicationView viewID='5' state='4'/></Views>";
    tree.ApplyViewStates(states);
    EXPECT_EQ(tree.GetOverallState(), ViewState::Normal);
    tree.SetStateIconMode(StateIconMode::FromOutside);
    tree.ApplyViewStates(L"no XML");
    tree.ApplyViewStates(states);
    EXPECT_EQ(tree.GetEntry(valve)->state, ViewState::Normal);
    EXPECT_EQ(tree.GetEntry(torque)->state, ViewState::Modified);
    EXPECT_EQ(tree.GetOverallState(), ViewState::Error);
    EXPECT_NE(ImageOf(diagnosis), ImageOf(valve));
    tree.SetStateIconMode(StateIconMode::None);
    EXPECT_EQ(ImageOf(diagnosis), ImageOf(valve));
}

TEST_F(NavigationAreaTest, OpensItsMenuAtTheEntryUnderTheMouse) {
    RightClick(tree, 30, 5);
    PumpMessages();
    EXPECT_EQ(TakeActivated(), L"1 ");

    tree.SetPopupHandler(std::make_unique<CDefaultPopupHandler>(tree, controller));
    tree.SelectView(3);
    TakeActivated();
    // The menu's own loop takes the keys.
    const auto choose = [&](UINT direction) {
        RightClick(tree, 190, 290);  // no entry
        for (const UINT key : {direction, VK_RETURN}) KeyDown(key), KeyUp(key);
        PumpMessages();
    };
    choose(VK_DOWN);
    EXPECT_EQ(TakeActivated(), L"1 ");
    choose(VK_UP);
    tree.SetFocus();
    Press(VK_DOWN);
    Press(VK_DOWN);
    EXPECT_EQ(TakeActivated(), L"2 3 ");
}

// The page that a right click activates asks something, and the frame closes the control meanwhile.
TEST_F(NavigationAreaTest, EndsInTheMiddleOfAnActivation) {
    auto doomed = std::make_unique<CNavigationArea>();
    doomed->SetController(&controller);
    doomed->Create(frame);
    doomed->MoveWindow(200, 0, 200, 300);
    doomed->AddEntry(7, L"Torque", TVI_ROOT, TVI_LAST);
    doomed->SetPopupHandler(std::make_unique<CDefaultPopupHandler>(*doomed, controller));
    controller.onEvent = [&] {
        doomed->DestroyWindow();
        doomed.reset();
    };
    RightClick(*doomed, 30, 5);
    PumpMessages();
    EXPECT_EQ(TakeActivated(), L"7 ");
}

TEST_F(NavigationAreaTest, AsksForHelpOnTheActiveView) {
    tree.SetWindowContextHelpId(7);
    tree.SetFocus();
    Press(VK_F1);
    EXPECT_EQ(TakeEvents(), Events{L"help 0 7"});
    TestView view;
    view.id = 3;
    view.SetWindowContextHelpId(1010);
    controller.RegisterView(3, WindowPtr<IApplicationView>(&view));
    controller.activeViewId = 3;
    tree.SetFocus();
    Press(VK_F1);
    EXPECT_EQ(TakeEvents(), Events{L"help 3 1010"});
    controller.RemoveAllViews();
}

}  // namespace
