#include "ui/framework/ToolTips.h"

#include "platform/window/HoverTipTest.h"
#include "ui/framework/ToolTipManager.h"

namespace {

class ToolTipsTest : public HoverTipTest {
protected:
    ToolTipsTest() {
        CToolTipManager::Install();
        tips.Create(parent);
        tips.Add(field, L"A field");
    }
    ~ToolTipsTest() override {
        tips.Destroy();
        CToolTipManager::Uninstall();
    }

    bool HasTipOver(HWND window) {
        MoveMouse(parent, 300, 150);
        Advance(200);  // a tip that is there goes
        MoveMouse(window, 5, 5);
        Advance(1000);
        return HasTip();
    }

    TestWindow field{{.parent = parent, .rect = {10, 10, 60, 30}, .className = L"BUTTON"}};
    CToolTips tips;
};

TEST_F(ToolTipsTest, AppearWhileTheyAreShown) {
    EXPECT_FALSE(HasTipOver(field));
    tips.Show();
    EXPECT_TRUE(HasTipOver(field));
    tips.Remove(field);
    EXPECT_FALSE(HasTipOver(field));
    tips.Add(field, L"Another text");
    EXPECT_TRUE(HasTipOver(field));
    tips.Hide();
    EXPECT_FALSE(HasTipOver(field));
}

TEST_F(ToolTipsTest, NeedTheHookOfOneUser) {
    tips.Show();
    EXPECT_TRUE(CToolTipManager::Install());
    CToolTipManager::Uninstall();
    EXPECT_TRUE(HasTipOver(field));
    CToolTipManager::Uninstall();
    EXPECT_FALSE(HasTipOver(field));
    CToolTipManager::Uninstall();  // one too many
    EXPECT_TRUE(CToolTipManager::Install());
    tips.Show();
    EXPECT_TRUE(HasTipOver(field));
}

TEST(ToolTipManager, RegistersAToolTipOnce) {
    const TestWindow window({});
    const TestWindow toolTip({.className = L"tooltips_class32"});
    EXPECT_TRUE(CToolTipManager::Add(window, toolTip));
    EXPECT_FALSE(CToolTipManager::Add(window, toolTip));
    EXPECT_TRUE(CToolTipManager::Remove(toolTip));
    EXPECT_FALSE(CToolTipManager::Remove(toolTip));
}

}  // namespace
