#include "ui/framework/controls/ButtonControl.h"

#include "platform/window/ButtonMessages.h"
#include "platform/window/DialogKeys.h"
#include "platform/window/SystemValues.h"
#include "ui/framework/controls/ControlTest.h"
#include "ui/framework/controls/LabelButtonControl.h"

namespace {

class ButtonControlTest : public ControlTest {
protected:
    // Takes a key as the message loop of a dialog does.
    void PumpAsDialog() {
        MSG message;
        while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) IsDialogMessageW(*view, &message);
    }
};

TEST_F(ButtonControlTest, StartsItsActionByClickSpaceAndReturn) {
    auto& button = Make<CFdtButtonControl>([](CFdtButtonControl& made) { made.SetActionId(45); });
    Update(L"label='Open &amp; close'");
    EXPECT_EQ(button.GetWindowText(), L"Open && close");
    const Events once{L"action 45 12 status 2"};
    Click(button, 10, 10);
    EXPECT_EQ(TakeEvents(), once);
    Press(VK_SPACE);
    EXPECT_EQ(TakeEvents(), once);
    KeyDown(VK_RETURN, L'\r');
    KeyUp(VK_RETURN);
    PumpAsDialog();
    EXPECT_EQ(TakeEvents(), once);
    Press(VK_RETURN);
    EXPECT_EQ(TakeEvents(), once);

    Update(L"enabled='0'");
    Click(button, 10, 10);
    EXPECT_EQ(TakeEvents(), Events());
    Update(L"label=''");
    EXPECT_TRUE(button.IsWindowEnabled());
    EXPECT_EQ(button.GetWindowText(), L"");
}

// The question closes with the key's going down, and its going up comes here.
TEST_F(ButtonControlTest, DoesNotStartAgainWithTheReturnThatAnsweredItsQuestion) {
    auto& button = Make<CFdtButtonControl>();
    ::SetFocus(other);
    KeyDown(VK_RETURN, L'\r');
    PumpAsDialog();
    button.SetFocus();
    KeyUp(VK_RETURN);
    PumpAsDialog();
    EXPECT_EQ(TakeEvents(), Events());
}

TEST_F(ButtonControlTest, LooksLikeTheDefaultButtonWhileItHasTheFocus) {
    auto& button = Make<CFdtButtonControl>();
    button.SetFocus();
    EXPECT_EQ(button.GetStyle() & BS_TYPEMASK, BS_DEFPUSHBUTTON);
    ::SetFocus(other);
    EXPECT_EQ(button.GetStyle() & BS_TYPEMASK, BS_PUSHBUTTON);
}

TEST_F(ButtonControlTest, ShowsTheIconOfItsFileBesideTheText) {
    auto& button = Make<CFdtLabelButtonControl>();
    const DWORD before = GetGuiResources(GetCurrentProcess(), GR_GDIOBJECTS);
    const std::wstring icon = L"C:" SOURCE_FOLDER "/data/Image/Test.ico";
    button.SetButtonIcon(icon);
    button.SetButtonText(L"Test");
    button.SetButtonIcon(L"C:\\missing.ico");
    EXPECT_EQ(GetGuiResources(GetCurrentProcess(), GR_GDIOBJECTS), before);
    Update(L"label='Self-test' buttonText='Go' tooltip='Takes a minute'");
    EXPECT_EQ(button.GetWindowText(), L"Go");
    EXPECT_EQ(view->toolTips[button.m_hWnd], L"Takes a minute");
}

}  // namespace
