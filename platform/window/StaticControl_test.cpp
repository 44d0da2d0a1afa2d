/*
 * Tests the static control from outside, through its messages, its size and the pixels it paints.
 * The controls are children of one plain dialog, and a parent that answers WM_CTLCOLORSTATIC
 * stands between where colours matter.
 */
#include "platform/window/Gdi.h"
#include "platform/window/Image.h"
#include "platform/window/Painting.h"
#include "platform/window/StaticMessages.h"
#include "platform/window/WindowTest.h"

namespace {

class StaticControlTest : public WindowTest {
protected:
    static SIZE SizeOf(HWND window) {
        RECT rect;
        GetWindowRect(window, &rect);
        return {rect.right - rect.left, rect.bottom - rect.top};
    }

    TestWindow dialog{{.rect = {0, 0, 200, 100}}};
};

TEST_F(StaticControlTest, OnlyOneThatNotifiesTakesTheMouse) {
    for (const DWORD style : {DWORD{0}, SS_NOTIFY}) {
        const TestWindow text({.parent = dialog, .style = WS_VISIBLE | style, .className = L"STATIC"});
        // Without SS_NOTIFY the control answers the hit test as transparent, so the search goes on
        // to the dialog behind it.
        EXPECT_EQ(WindowFromPoint({5, 5}), style ? text : dialog);
    }
}

TEST_F(StaticControlTest, ABitmapGivesItsSizeAlsoToAHiddenControl) {
    // It starts empty and without WS_VISIBLE, so its size can come from nothing but the bitmap.
    const TestWindow picture(
        {.parent = dialog, .style = SS_BITMAP | SS_NOTIFY, .rect = {20, 30, 20, 30}, .className = L"STATIC"});
    const HBITMAP first = CreateCompatibleBitmap(nullptr, 40, 25);
    const HBITMAP second = CreateCompatibleBitmap(nullptr, 10, 12);
    const auto set = [&](HBITMAP bitmap) {
        return reinterpret_cast<HBITMAP>(
            SendMessageW(picture, STM_SETIMAGE, IMAGE_BITMAP, reinterpret_cast<LPARAM>(bitmap)));
    };
    EXPECT_EQ(set(first), nullptr);
    EXPECT_EQ(SizeOf(picture).cx, 40);
    EXPECT_EQ(SizeOf(picture).cy, 25);
    // Setting an image hands back the one before, which the test then has to delete itself.
    EXPECT_EQ(set(second), first);
    EXPECT_EQ(SizeOf(picture).cx, 10);
    EXPECT_EQ(SendMessageW(picture, STM_SETICON, 1, 0), 0);  // shows no icons

    DeleteObject(second);  // while it is shown
    ShowWindow(picture, SW_SHOW);
    PumpMessages();
    // The control still gives back the handle it was given, although the bitmap behind it was
    // deleted before the painting.
    EXPECT_EQ(set(first), second);
    set(nullptr);
    DeleteObject(first);
}

// In the colours that the parent chooses, also after a change of the style.
TEST_F(StaticControlTest, IsPaintedInTheColoursOfItsParent) {
    const HBRUSH brush = CreateSolidBrush(RGB(1, 2, 3));
    const TestWindow parent({.parent = dialog},
                            [&](UINT message, WPARAM wParam, LPARAM) -> std::optional<LRESULT> {
                                if (message != WM_CTLCOLORSTATIC) return {};
                                SetTextColor(reinterpret_cast<HDC>(wParam), RGB(9, 9, 9));
                                return reinterpret_cast<LRESULT>(brush);
                            });
    const TestWindow text({.parent = parent, .rect = {0, 0, 90, 20}, .className = L"STATIC"});
    const auto count = [&](COLORREF color) {
        // Has a pending repaint done now, so that the pixels read below show the latest text and
        // style.
        UpdateWindow(text);
        const HDC dc = GetDC(text);
        int pixels = 0;
        for (int x = 0; x < 90; ++x) {
            for (int y = 0; y < 20; ++y) pixels += GetPixel(dc, x, y) == color;
        }
        ReleaseDC(text, dc);
        return pixels;
    };
    SetWindowTextW(text, L"I&I");
    const int underlined = count(RGB(9, 9, 9));
    EXPECT_GT(underlined, 0);
    // More than half of the 90 * 20 = 1800 pixels must have the colour of the parent's brush.
    EXPECT_GT(count(RGB(1, 2, 3)), 90 * 10);
    SetWindowLongPtrW(text, GWL_STYLE, GetWindowLongPtrW(text, GWL_STYLE) | SS_NOPREFIX);
    // At first "&" underlines the second letter. With SS_NOPREFIX it is drawn as a character and
    // the line is gone, so the number of text pixels changes, provided that the change of style
    // repaints the control.
    EXPECT_NE(count(RGB(9, 9, 9)), underlined);
    DeleteObject(brush);
}

}  // namespace
