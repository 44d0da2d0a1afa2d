#include "ui/framework/areas/ActionArea.h"

#include "dtm/runtime/Paths.h"
#include "ui/framework/areas/AreaTest.h"

namespace {

class ActionAreaTest : public AreaTest {
protected:
    ActionAreaTest() {
        area.SetController(&controller);
        area.Create(frame);
        area.MoveWindow(0, 0, 500, area.GetHeight());
    }

    HWND Button(const std::wstring& text) const {
        HWND button = GetWindow(area, GW_CHILD);
        while (button && CWindow(button).GetWindowText() != text) button = GetWindow(button, GW_HWNDNEXT);
        return button;
    }
    RECT PlaceOf(const std::wstring& text) const {
        RECT place;
        ::GetWindowRect(Button(text), &place);
        area.ScreenToClient(&place);
        return place;
    }
    COLORREF PixelAt(int x, int y) {
        area.UpdateWindow();
        const HDC dc = GetDC(area);
        const COLORREF pixel = GetPixel(dc, x, y);
        ReleaseDC(area, dc);
        return pixel;
    }

    CActionArea area;
};

TEST_F(ActionAreaTest, PutsTheButtonsAtBothEnds) {
    EXPECT_TRUE(area.AddAction(1, L"OK", false));
    EXPECT_TRUE(area.AddAction(2, L"Cancel", false));
    EXPECT_TRUE(area.AddAction(3, L"First", true));
    EXPECT_TRUE(area.AddAction(4, L"Second", true));
    EXPECT_FALSE(area.AddAction(4, L"Third", true));
    EXPECT_EQ(PlaceOf(L"Cancel").left, 390);
    EXPECT_EQ(PlaceOf(L"OK").left, 280);
    EXPECT_EQ(PlaceOf(L"First").left, 10);
    EXPECT_EQ(PlaceOf(L"Second").left, 120);
    EXPECT_EQ(PlaceOf(L"Second").top, 9);

    LOGFONTW font;
    area.SetLogoText(L"Maker", font, 0);  // letters of 13 pixels, and 3 more
    const int logoEnd = PlaceOf(L"First").left - 13 - 10;
    EXPECT_GT(logoEnd, 3);
    EXPECT_TRUE(area.RemoveAction(3));
    EXPECT_FALSE(area.RemoveAction(3));
    EXPECT_EQ(PlaceOf(L"Second").left, logoEnd + 23);
    area.SetLogoText(L"", font, 0);
    EXPECT_EQ(PlaceOf(L"Second").left, 10);

    area.MoveWindow(0, 0, 400, area.GetHeight());
    EXPECT_EQ(PlaceOf(L"Cancel").left, 290);
}

TEST_F(ActionAreaTest, SendsTheActionOfItsButton) {
    area.AddAction(100, L"Save", false);
    area.AddAction(200, L"Leave", false);
    Click(Button(L"Leave"), 5, 5);
    EXPECT_EQ(TakeEvents(), Events{L"action 200  status 2"});
    ::SetFocus(Button(L"Save"));
    Press(VK_RETURN);
    EXPECT_EQ(TakeEvents(), Events{L"action 100  status 2"});
    Press(VK_F1);
    EXPECT_EQ(TakeEvents(), Events{L"help 0 0"});

    EXPECT_TRUE(area.SetActionText(L"Save & close", 100));
    EXPECT_FALSE(area.SetActionText(L"Nothing", 300));
    area.EnableAction(100, false);
    Click(Button(L"Save && close"), 5, 5);
    EXPECT_EQ(TakeEvents(), Events());
    area.EnableAll(true);
    Click(Button(L"Save && close"), 5, 5);
    EXPECT_EQ(TakeEvents(), Events{L"action 100  status 2"});
}

TEST_F(ActionAreaTest, LosesAButtonInTheMiddleOfItsEvent) {
    area.AddAction(100, L"Close", false);
    controller.onEvent = [&] {
        area.RemoveAction(100);
        area.AddAction(100, L"Schlie\u00DFen", false);
    };
    Click(Button(L"Close"), 5, 5);
    ::SetFocus(Button(L"Schlie\u00DFen"));
    controller.onEvent = [&] { area.RemoveAllActions(); };
    Press(VK_RETURN);
    EXPECT_EQ(TakeEvents().size(), 2u);
    EXPECT_EQ(GetWindow(area, GW_CHILD), nullptr);
}

// The frame may close the control while the model asks the user something.
TEST_F(ActionAreaTest, EndsInTheMiddleOfItsEvent) {
    auto doomed = std::make_unique<CActionArea>();
    doomed->SetController(&controller);
    doomed->Create(frame);
    doomed->AddAction(1, L"OK", true);
    controller.onEvent = [&] {
        doomed->DestroyWindow();
        doomed.reset();
    };
    Click(GetWindow(*doomed, GW_CHILD), 5, 5);
    EXPECT_EQ(TakeEvents().size(), 1u);
}

// Of the file that is installed, 180 x 48 on white.
TEST_F(ActionAreaTest, ShowsTheLogoAsHighAsThereIsRoom) {
    area.AddAction(1, L"First", true);
    const COLORREF background = PixelAt(24, 16);
    static const char inThisModule = 0;
    const std::wstring folder = GetModuleDirectory(ModuleOfAddress(&inThisModule));
    EXPECT_TRUE(area.SetLogoBitmap(folder + L"Image\\Talvex_Logo.bmp"));
    EXPECT_EQ(PlaceOf(L"First").left, 97 + 13 + 10);
    const COLORREF logo = PixelAt(24, 16);
    EXPECT_NE(logo, background);
    EXPECT_EQ(PixelAt(10, 10), background);  // white is left out
    EXPECT_FALSE(area.SetLogoBitmap(L"C:\\missing.bmp"));
    EXPECT_EQ(PixelAt(24, 16), logo);
}

}  // namespace
