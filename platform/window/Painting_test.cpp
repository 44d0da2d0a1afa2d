/*
 * Checks painting by the colours found in a copy of a window's picture and by how often windows
 * are asked to paint. Pane serves the tests about windows lying over each other, Plate the one
 * about a control asking its parent for colours. The tests change windows and then look at pixels
 * without asking for an update, so they rely on CopyWindowPicture giving the current state.
 */
#include "platform/window/Painting.h"

#include <thread>

#include "platform/window/Control.h"
#include "platform/window/Picture.h"
#include "platform/window/WindowSurface.h"
#include "platform/window/WindowTest.h"

namespace {

constexpr COLORREF red = RGB(255, 0, 0);
constexpr COLORREF blue = RGB(0, 0, 255);

// What a person sees at a point of the window.
COLORREF Seen(HWND window, int x, int y) {
    const HDC dc = CreateCompatibleDC(nullptr);
    const HBITMAP picture = CopyWindowPicture(window);
    SelectObject(dc, picture);
    const COLORREF color = GetPixel(dc, x, y);
    DeleteObject(picture);
    DeleteDC(dc);
    return color;
}

class PaintingTest : public WindowTest {
protected:
    // Fills its background, or nothing, and counts how often it is asked to paint.
    struct Pane {
        // The handler keeps a pointer to this Pane, which therefore has to stay where it was
        // built.
        Pane(const TestWindow::Place& place, std::optional<COLORREF> color)
            : window(place, [this, color](UINT message, WPARAM wParam, LPARAM) -> std::optional<LRESULT> {
                  // Counting does not answer the message, which goes on to the default handling.
                  if (message == WM_PAINT) ++paints;
                  if (message != WM_ERASEBKGND) return {};
                  // Claims the background is painted although nothing was drawn, which makes the
                  // window transparent.
                  if (!color) return TRUE;
                  const HBRUSH brush = CreateSolidBrush(*color);
                  const RECT all{0, 0, 1000, 1000};
                  FillRect(reinterpret_cast<HDC>(wParam), &all, brush);
                  DeleteObject(brush);
                  return TRUE;
              }) {}
        // Declared before the window, so it is initialised before creating the window can send
        // messages.
        int paints = 0;
        TestWindow window;
    };
};

TEST_F(PaintingTest, WindowsLieOverEachOther) {
    Pane frame({.rect = {0, 0, 100, 100}}, red);
    Pane clear({.parent = frame.window, .rect = {10, 10, 50, 50}}, std::nullopt);
    // Covers 20 to 100 in the frame's coordinates, but its parent ends at 50. So (49, 49) is blue
    // and (50, 50), though inside this rectangle, is not.
    Pane inner({.parent = clear.window, .rect = {10, 10, 90, 90}}, blue);
    EXPECT_EQ(Seen(frame.window, 15, 15), red);  // the clear one shows its parent
    EXPECT_EQ(Seen(frame.window, 49, 49), blue);
    EXPECT_EQ(Seen(frame.window, 50, 50), red);  // it cuts off what reaches outside

    // From here on, covering, moving and hiding must do with the pictures already there; a single
    // new WM_PAINT among the three fails the last check.
    frame.paints = clear.paints = inner.paints = 0;
    Pane above({.parent = frame.window, .rect = {0, 0, 30, 30}}, RGB(0, 255, 0));
    EXPECT_EQ(Seen(frame.window, 25, 25), RGB(0, 255, 0));
    MoveWindow(above.window, 60, 60, 30, 30, TRUE);
    // The point was under the moved window, and the inner one, starting at 20, shows again.
    EXPECT_EQ(Seen(frame.window, 25, 25), blue);
    ShowWindow(clear.window, SW_HIDE);
    EXPECT_EQ(Seen(frame.window, 25, 25), red);
    EXPECT_EQ(frame.paints + clear.paints + inner.paints, 0);
}

// The background goes first, and what was painted before goes with it.
TEST_F(PaintingTest, PaintsWhatIsInvalid) {
    // The handler needs the handle, which is known only after the constructor has returned.
    HWND window = nullptr;
    COLORREF color = red;
    TestWindow painted({.rect = {0, 0, 40, 40}, .className = L"#32770"},
                       [&](UINT message, WPARAM, LPARAM) -> std::optional<LRESULT> {
                           if (message == WM_ERASEBKGND) return TRUE;
                           if (message != WM_PAINT) return {};
                           PAINTSTRUCT paint;
                           const HDC dc = BeginPaint(window, &paint);
                           // The left half is left unfilled; the points checked at x = 30 lie in
                           // the right one.
                           const RECT right{20, 0, 40, 40};
                           const HBRUSH brush = CreateSolidBrush(color);
                           FillRect(dc, &right, brush);
                           DeleteObject(brush);
                           EndPaint(window, &paint);
                           return 0;
                       });
    window = painted;
    EXPECT_EQ(Seen(window, 30, 5), red);

    color = blue;
    // The handler fills the whole right half in blue, yet BeginPaint's context is limited to these
    // 20 rows: y = 5 changes and y = 25 stays red.
    const RECT upper{0, 0, 40, 20};
    InvalidateRect(window, &upper, FALSE);
    EXPECT_EQ(Seen(window, 30, 5), blue);
    EXPECT_EQ(Seen(window, 30, 25), red);
    // The new size makes the whole window paint again, so the lower part turns blue as well. At x
    // = 50 nothing is filled, as the handler stops at 40, and the background shows.
    MoveWindow(window, 0, 0, 60, 40, TRUE);
    EXPECT_EQ(Seen(window, 30, 25), blue);
    EXPECT_EQ(Seen(window, 50, 5), GetSysColor(COLOR_BTNFACE));
}

// A control that paints what its parent says.
class Plate : public Control {
public:
    using Control::Control;

    void Paint(HDC dc) override {
        RECT client;
        GetClientRect(window_, &client);
        FillRect(dc, &client, AskColors(WM_CTLCOLORSTATIC, dc));
        // Read after AskColors, because the parent sets the text colour on this same context while
        // it answers.
        text = GetTextColor(dc);
        font = GetCurrentFontHeight(dc);
    }

    static LONG GetCurrentFontHeight(HDC dc) {
        TEXTMETRICW metrics;
        GetTextMetricsW(dc, &metrics);
        return metrics.tmHeight;
    }

    // Static, as the window procedure makes the Plate and the test has no pointer to it.
    static inline COLORREF text = 0;
    static inline LONG font = 0;
};

TEST_F(PaintingTest, AControlAsksItsParentForColours) {
    WNDCLASSEXW plate;
    plate.lpfnWndProc = &ControlProcedure<Plate>;
    plate.lpszClassName = L"Plate";
    RegisterClassExW(&plate);
    const HBRUSH brush = CreateSolidBrush(blue);
    LRESULT answer = reinterpret_cast<LRESULT>(brush);
    TestWindow parent({}, [&](UINT message, WPARAM wParam, LPARAM) -> std::optional<LRESULT> {
        if (message != WM_CTLCOLORSTATIC) return {};
        if (answer != 0) SetTextColor(reinterpret_cast<HDC>(wParam), red);
        return answer;
    });
    TestWindow control({.parent = parent, .rect = {0, 0, 20, 20}, .className = L"Plate"});
    EXPECT_EQ(Seen(parent, 5, 5), blue);
    EXPECT_EQ(Plate::text, red);
    EXPECT_EQ(Plate::font, 16);

    // The standard colours have to come back, with nothing left of the red from the earlier
    // painting.
    answer = 0;  // from a handler that knows nothing of colours
    // The TRUE asks for a redraw, so the next look at the picture also brings the new font's
    // height into Plate::font.
    SendMessageW(control, WM_SETFONT, reinterpret_cast<WPARAM>(GetStockObject(DEFAULT_GUI_FONT)), TRUE);
    EXPECT_EQ(Seen(parent, 5, 5), GetSysColor(COLOR_BTNFACE));
    EXPECT_EQ(Plate::text, GetSysColor(COLOR_BTNTEXT));
    EXPECT_EQ(Plate::font, 13);
    DeleteObject(brush);
    UnregisterClassW(L"Plate", nullptr);
}

TEST_F(PaintingTest, OnlyTheWindowsThreadDrawsOnIt) {
    Pane pane({.rect = {0, 0, 20, 20}}, red);
    // Joined at once, so the pane outlives the thread's use of it and the final check comes after
    // the drawing attempt.
    std::thread([&] {
        const HDC dc = GetDC(pane.window);
        const RECT all{0, 0, 20, 20};
        FillRect(dc, &all, GetSysColorBrush(COLOR_WINDOWTEXT));
        SIZE size;
        // Measuring text works on the foreign thread's context, while filling leaves no trace and
        // reading a pixel gives CLR_INVALID.
        EXPECT_TRUE(GetTextExtentPoint32W(dc, L"wide", 4, &size));
        EXPECT_GT(size.cx, 10);
        EXPECT_EQ(GetPixel(dc, 5, 5), CLR_INVALID);
        ReleaseDC(pane.window, dc);
    }).join();
    EXPECT_EQ(Seen(pane.window, 5, 5), red);
}

TEST_F(PaintingTest, NothingOfTheOldPictureStaysInTheFrameOfASmallerWindow) {
    // Blue behind a red pane: any red left in the pane's border would give away the old picture.
    Pane frame({.rect = {0, 0, 100, 100}}, blue);
    Pane pane({.parent = frame.window, .exStyle = WS_EX_CLIENTEDGE, .rect = {0, 0, 80, 80}}, red);
    EXPECT_EQ(Seen(frame.window, 49, 20), red);
    MoveWindow(pane.window, 0, 0, 50, 50, TRUE);
    // Column 49 is the last of a window 50 wide, so it now belongs to the border, where the larger
    // window had its red inside. Row 49 is the same case at the bottom.
    EXPECT_EQ(Seen(frame.window, 49, 20), blue);
    EXPECT_EQ(Seen(frame.window, 20, 49), blue);
}

TEST_F(PaintingTest, AHiddenPageKeepsNoPictures) {
    Pane frame({.rect = {0, 0, 100, 100}}, blue);
    Pane page({.parent = frame.window}, red);
    Pane control({.parent = page.window, .rect = {0, 0, 20, 20}}, blue);
    EXPECT_EQ(Seen(frame.window, 5, 5), blue);
    ShowWindow(page.window, SW_HIDE);
    // Hiding the page takes away its child's picture as well, though the child itself was not
    // hidden.
    EXPECT_FALSE(SurfaceOf(page.window) || SurfaceOf(control.window));
    EXPECT_TRUE(SurfaceOf(frame.window));
    ShowWindow(page.window, SW_SHOW);
    EXPECT_EQ(Seen(frame.window, 5, 5), blue);
    // Frame and control are both blue, so the check at (5, 5) alone would pass without the page;
    // the red here shows that it was painted again.
    EXPECT_EQ(Seen(frame.window, 50, 50), red);
}

}  // namespace
