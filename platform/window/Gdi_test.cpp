#include "platform/window/Gdi.h"

#include <functional>
#include <thread>

#include "platform/window/DrawingTest.h"
#include "platform/window/TextMeasures.h"

namespace {

using GdiTest = DrawingTest;

TEST_F(GdiTest, ShapesFillWholePixels) {
    struct Case {
        const char* what;
        std::function<void(HDC)> draw;
        std::string picture;
    };
    const RECT inner{1, 1, 5, 4};
    const auto black = static_cast<HBRUSH>(GetStockObject(BLACK_BRUSH));
    const Case cases[] = {
        {"a filled rectangle", [&](HDC dc) { FillRect(dc, &inner, black); }, "....../.####./.####./.####./"},
        {"a frame", [&](HDC dc) { FrameRect(dc, &inner, black); }, "....../.####./.#..#./.####./"},
        {"pen and brush",
         [](HDC dc) {
             const HBRUSH red = CreateSolidBrush(RGB(255, 0, 0));
             SelectObject(dc, red);
             DeleteObject(red);  // what is selected stays good
             Rectangle(dc, 0, 0, 4, 4);
         },
         "####../#rr#../#rr#../####../"},
        {"inside a clip",
         [&](HDC dc) {
             SaveDC(dc);
             IntersectClipRect(dc, 0, 0, 3, 2);
             FillRect(dc, &inner, black);
             RestoreDC(dc, -1);
             const RECT corner{0, 3, 1, 4};
             FillRect(dc, &corner, black);
         },
         "....../.##.../....../#...../"},
    };
    for (const Case& test : cases) {
        const Canvas canvas(6, 4);
        test.draw(canvas);
        EXPECT_EQ(canvas.Text(), test.picture) << test.what;
    }
}

TEST_F(GdiTest, DeadHandlesDoNothing) {
    const Canvas canvas(2, 1);
    const HPEN pen = CreatePen(PS_SOLID, 1, 0);
    const HDC dc = CreateCompatibleDC(nullptr);
    EXPECT_TRUE(DeleteObject(pen));
    EXPECT_FALSE(DeleteObject(pen));
    EXPECT_TRUE(DeleteDC(dc));
    EXPECT_FALSE(DeleteDC(dc));

    const RECT all{0, 0, 2, 1};
    LOGFONTW font;
    EXPECT_EQ(SelectObject(canvas, pen), nullptr);
    EXPECT_EQ(FillRect(canvas, &all, pen), 0);
    EXPECT_EQ(GetObjectW(pen, sizeof(font), &font), 0);
    EXPECT_EQ(SelectObject(dc, GetStockObject(BLACK_PEN)), nullptr);
    EXPECT_FALSE(BitBlt(canvas, 0, 0, 2, 1, dc, 0, 0, SRCCOPY));
    EXPECT_EQ(GetPixel(dc, 0, 0), CLR_INVALID);
    EXPECT_EQ(canvas.Text(), "../");

    EXPECT_TRUE(DeleteObject(GetStockObject(DEFAULT_GUI_FONT)));  // and it is still there
    EXPECT_EQ(GetObjectW(GetStockObject(DEFAULT_GUI_FONT), sizeof(font), &font),
              static_cast<int>(sizeof(font)));
    EXPECT_EQ(font.lfHeight * -72 / GetDeviceCaps(canvas, LOGPIXELSY), 8);
}

TEST_F(GdiTest, CopiesPictures) {
    const Canvas source(2, 2);
    source.SetPixel(0, 0, RGB(255, 0, 0));
    source.SetPixel(1, 1, 0);
    const Canvas canvas(5, 4);
    BitBlt(canvas, 0, 0, 2, 2, source, 0, 0, SRCCOPY);
    StretchBlt(canvas, 1, 1, 4, 2, source, 0, 0, 2, 1, SRCCOPY);
    EXPECT_EQ(canvas.Text(), "r..../.rr../.rr../...../");

    const RECT all{0, 0, 5, 4};
    FillRect(canvas, &all, GetSysColorBrush(COLOR_WINDOWTEXT));
    TransparentBlt(canvas, 0, 0, 4, 4, source, 0, 0, 2, 2, RGB(255, 255, 255));
    EXPECT_EQ(canvas.Text(), "rr###/rr###/#####/#####/");
    BitBlt(canvas, 1, 0, 4, 4, canvas, 0, 0, SRCCOPY);  // onto itself
    EXPECT_EQ(canvas.Text(), "rrr##/rrr##/#####/#####/");
}

int WidthOf(HDC dc, const std::wstring& text) {
    SIZE size;
    GetTextExtentPoint32W(dc, text.c_str(), static_cast<int>(text.size()), &size);
    return size.cx;
}

TEST_F(GdiTest, MeasuresText) {
    const Canvas canvas(1, 1);
    const std::wstring text = L"AVATAR office \x00D6l \x4E2D";
    const int widthInSystemFont = WidthOf(canvas, text);
    SelectObject(canvas, GetStockObject(DEFAULT_GUI_FONT));
    EXPECT_LT(WidthOf(canvas, text), widthInSystemFont);
    TEXTMETRICW metrics;
    GetTextMetricsW(canvas, &metrics);
    EXPECT_EQ(metrics.tmHeight, 13);  // the dialog units count on both
    EXPECT_EQ(metrics.tmAveCharWidth, 6);

    // A caret may stand between any two characters.
    std::vector<int> reaches(text.size());
    int fitting = 0;
    GetTextExtentExPointW(canvas, text.c_str(), static_cast<int>(text.size()),
                          WidthOf(canvas, text.substr(0, 5)) + 1, &fitting, reaches.data(), nullptr);
    EXPECT_EQ(fitting, 5);
    for (std::size_t i = 0; i < text.size(); ++i)
        EXPECT_EQ(reaches[i], WidthOf(canvas, text.substr(0, i + 1))) << i;

    const FixedTextMeasures table({5, 10}, {9, 20});
    SIZE size;
    GetTextExtentPoint32W(canvas, L"iiW", 3, &size);
    EXPECT_EQ(size.cx, 15);
    EXPECT_EQ(size.cy, 10);
    SelectObject(canvas, GetStockObject(SYSTEM_FONT));
    EXPECT_EQ(WidthOf(canvas, L"iiW"), 27);
}

TEST_F(GdiTest, BreaksTextIntoLines) {
    const FixedTextMeasures table({10, 10}, {10, 10});
    const Canvas canvas(1, 1);
    struct Case {
        LPCWSTR text;
        int width;  // in characters
        UINT flags;
        SIZE size;
    };
    const Case cases[] = {
        {L"one two", 100, DT_LEFT, {7, 1}},      {L"one\ntwo\r\n\nx", 1, DT_LEFT, {3, 4}},
        {L"one\ntwo", 1, DT_SINGLELINE, {7, 1}}, {L"one two three", 7, DT_WORDBREAK, {7, 2}},
        {L"one   two", 4, DT_WORDBREAK, {3, 2}}, {L"one two ", 7, DT_WORDBREAK, {7, 1}},
        {L"eleven", 4, DT_WORDBREAK, {6, 1}},    {L"eleven a", 4, DT_WORDBREAK | DT_EDITCONTROL, {4, 2}},
        {L"&Save && go", 100, DT_LEFT, {9, 1}},  {L"&Save && go", 100, DT_NOPREFIX, {11, 1}},
        {L"", 5, DT_WORDBREAK, {0, 1}},          {L"", 0, DT_WORDBREAK, {0, 1}},
    };
    for (const Case& test : cases) {
        RECT rect{3, 4, 3 + test.width * 10, 5};
        const int height = DrawTextW(canvas, test.text, -1, &rect, test.flags | DT_CALCRECT);
        EXPECT_EQ(height, test.size.cy * 10) << test.text;
        EXPECT_EQ(rect.right - 3, test.size.cx * 10) << test.text;
    }
}

// The place of everything that is not white.
RECT InkOf(HDC dc, int width, int height) {
    RECT ink{width, height, 0, 0};
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            if (GetPixel(dc, x, y) == RGB(255, 255, 255)) continue;
            ink = {std::min(ink.left, x), std::min(ink.top, y), std::max(ink.right, x + 1),
                   std::max(ink.bottom, y + 1)};
        }
    }
    return ink;
}

TEST_F(GdiTest, PutsTextWhereItBelongs) {
    Canvas canvas(100, 60);
    SelectObject(canvas, GetStockObject(DEFAULT_GUI_FONT));
    SetBkMode(canvas, TRANSPARENT);
    RECT rect{10, 10, 90, 50};
    DrawTextW(canvas, L"HH", -1, &rect, DT_SINGLELINE | DT_VCENTER | DT_CENTER);
    const RECT middle = InkOf(canvas, 100, 60);
    EXPECT_NEAR(middle.left + middle.right, 100, 2);
    EXPECT_NEAR(middle.top + middle.bottom, 60, 2);

    canvas.Clear();
    DrawTextW(canvas, L"a text that is much wider than this", -1, &rect,
              DT_SINGLELINE | DT_BOTTOM | DT_END_ELLIPSIS);
    const RECT cut = InkOf(canvas, 100, 60);
    EXPECT_GT(cut.right, 70);
    EXPECT_LE(cut.right, 90);
    EXPECT_GT(cut.bottom, 44);

    // A line that goes up begins at its lower end.
    canvas.Clear();
    LOGFONTW font;
    GetObjectW(GetStockObject(DEFAULT_GUI_FONT), sizeof(font), &font);
    font.lfEscapement = font.lfOrientation = 900;
    const HFONT upwards = CreateFontIndirectW(&font);
    SelectObject(canvas, upwards);
    TextOutW(canvas, 20, 55, L"HHHHH", 5);
    const RECT up = InkOf(canvas, 100, 60);
    EXPECT_GE(up.left, 20);
    EXPECT_LE(up.right, 33);
    EXPECT_LE(up.bottom, 55);
    EXPECT_LT(up.top, 25);
    DeleteObject(upwards);
}

// Each thread has its fonts; pens and icons may be shared.
TEST_F(GdiTest, ThreadsDrawAtTheSameTime) {
    LOGFONTW description;
    description.lfHeight = -13;
    const HFONT font = CreateFontIndirectW(&description);
    const auto draw = [font] {
        const Canvas canvas(80, 20);
        SelectObject(canvas, font);
        for (int i = 0; i < 50; ++i) {
            const std::wstring text = std::to_wstring(i);
            TextOutW(canvas, 0, 0, text.c_str(), static_cast<int>(text.size()));
            DrawIconEx(canvas, 40, 0, LoadIconW(nullptr, IDI_ERROR), 16, 16, 0, nullptr, DI_NORMAL);
        }
        EXPECT_LT(InkOf(canvas, 80, 20).left, 80);
    };
    std::thread other(draw);
    draw();
    other.join();
    DeleteObject(font);
}

}  // namespace
