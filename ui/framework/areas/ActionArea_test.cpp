#include "ui/framework/areas/ActionArea.h"

#include <cstdio>
#include <fstream>

#include "platform/system/Text.h"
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

// A BMP file of 24 bits: red, and white in the upper left quarter.
std::string WriteBitmap(int width, int height) {
    const auto number = [](int value, int bytes) {
        std::string text;
        for (int i = 0; i < bytes; ++i) text += static_cast<char>(value >> 8 * i);
        return text;
    };
    const int line = (width * 3 + 3) / 4 * 4;
    std::string file = "BM" + number(54 + line * height, 4) + number(0, 4) + number(54, 4) + number(40, 4) +
                       number(width, 4) + number(height, 4) + number(1, 2) + number(24, 2) +
                       std::string(24, '\0');
    for (int y = 0; y < height; ++y) {
        std::string pixels;
        for (int x = 0; x < width; ++x) {
            const bool isWhite = x < width / 2 && y >= height / 2;  // the lowest line is the first
            pixels += isWhite ? "\xFF\xFF\xFF" : std::string("\0\0\xFF", 3);
        }
        pixels.resize(static_cast<std::size_t>(line));
        file += pixels;
    }
    return file;
}

TEST_F(ActionAreaTest, ShowsTheLogoOfAFileAsHighAsThereIsRoom) {
    const std::string path = testing::TempDir() + "ActionArea_test.bmp";
    std::ofstream(path, std::ios::binary) << WriteBitmap(104, 52);
    area.AddAction(1, L"First", true);
    const COLORREF background = PixelAt(50, 30);
    EXPECT_TRUE(area.SetLogoBitmap(L"C:" + FromUtf8(path)));
    std::remove(path.c_str());
    EXPECT_EQ(PlaceOf(L"First").left, 52 + 13 + 10);
    EXPECT_EQ(PixelAt(50, 30), RGB(255, 0, 0));
    EXPECT_EQ(PixelAt(20, 15), background);  // its first colour is left out
    EXPECT_FALSE(area.SetLogoBitmap(L"C:\\missing.bmp"));
    EXPECT_EQ(PixelAt(50, 30), RGB(255, 0, 0));
}

}  // namespace
