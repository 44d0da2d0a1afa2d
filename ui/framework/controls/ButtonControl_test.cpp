#include "ui/framework/controls/ButtonControl.h"

#include <cstdio>
#include <fstream>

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

// An ICO file of one red picture, 16 x 16 with 32 bits.
std::string RedIcon() {
    const auto number = [](unsigned value, int bytes) {
        std::string text;
        for (int i = 0; i < bytes; ++i) text += static_cast<char>(value >> 8 * i);
        return text;
    };
    constexpr unsigned pixels = 16 * 16 * 4;
    constexpr unsigned mask = 16 * 4;
    std::string file = number(0, 2) + number(1, 2) + number(1, 2) + number(16, 1) + number(16, 1) +
                       number(0, 2) + number(1, 2) + number(32, 2) + number(40 + pixels + mask, 4) +
                       number(22, 4);
    file +=
        number(40, 4) + number(16, 4) + number(32, 4) + number(1, 2) + number(32, 2) + std::string(24, '\0');
    for (int i = 0; i < 16 * 16; ++i) file += number(0xFFFF0000, 4);
    return file + std::string(mask, '\0');
}

TEST_F(ButtonControlTest, ShowsTheIconOfItsFileBesideTheText) {
    const std::string path = testing::TempDir() + "ButtonControl_test.ico";
    std::ofstream(path, std::ios::binary) << RedIcon();
    auto& button = Make<CFdtLabelButtonControl>();
    const auto isRed = [&] {
        button.UpdateWindow();
        const HDC dc = GetDC(button);
        bool found = false;
        for (int x = 0; x < 150; ++x) found |= GetPixel(dc, x, 12) == RGB(255, 0, 0);
        ReleaseDC(button, dc);
        return found;
    };
    EXPECT_FALSE(isRed());
    const DWORD before = GetGuiResources(GetCurrentProcess(), GR_GDIOBJECTS);
    button.SetButtonIcon(L"C:" + FromUtf8(path));
    button.SetButtonText(L"Test");
    EXPECT_TRUE(isRed());
    button.SetButtonIcon(L"C:" + FromUtf8(path));
    EXPECT_EQ(GetGuiResources(GetCurrentProcess(), GR_GDIOBJECTS), before + 1);
    button.SetButtonIcon(L"C:\\missing.ico");
    EXPECT_FALSE(isRed());
    EXPECT_EQ(GetGuiResources(GetCurrentProcess(), GR_GDIOBJECTS), before);
    std::remove(path.c_str());

    Update(L"label='Self-test' buttonText='Go' tooltip='Takes a minute'");
    EXPECT_EQ(button.GetWindowText(), L"Go");
    EXPECT_EQ(view->toolTips[button.m_hWnd], L"Takes a minute");
}

}  // namespace
