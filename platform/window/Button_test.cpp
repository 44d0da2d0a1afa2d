/*
 * Sends mouse, key and window messages to "BUTTON" windows and checks the commands, mouse capture,
 * styles and pixels that result. The fixture's dialog is the buttons' parent: its handler writes
 * each WM_COMMAND into `commands` and then runs `onCommand`, through which a test can act in the
 * middle of the button's own work. The tests of a button's looks read colours from the dialog's
 * copied picture or from the button's own device context.
 */
#include "platform/window/ButtonMessages.h"
#include "platform/window/DialogKeys.h"
#include "platform/window/Image.h"
#include "platform/window/Painting.h"
#include "platform/window/Picture.h"
#include "platform/window/TextMeasures.h"
#include "platform/window/WindowTest.h"

namespace {

class ButtonTest : public WindowTest {
protected:
    // The button is 80 wide and 24 high, so its middle row is y 22 of the dialog, which the tests
    // of pictures read. The default id 7 comes back as the "7:" in `commands`.
    TestWindow Make(DWORD type, int id = 7) {
        return TestWindow({.parent = dialog,
                           .style = WS_VISIBLE | WS_TABSTOP | type,
                           .rect = {10, 10, 90, 34},
                           .className = L"BUTTON",
                           .id = id});
    }
    static LRESULT Checked(HWND button) { return SendMessageW(button, BM_GETCHECK, 0, 0); }

    // Members are built from top to bottom and destroyed from bottom to top. The dialog stands
    // last because its handler uses `commands` and `onCommand`, which must outlive it.
    FixedTextMeasures measures;
    std::vector<std::string> commands;
    std::function<void()> onCommand = [] {};
    TestWindow dialog{{.rect = {0, 0, 200, 100}},
                      [this](UINT message, WPARAM wParam, LPARAM lParam) -> std::optional<LRESULT> {
                          if (message != WM_COMMAND) return {};
                          // The mark is asked of the sender while its command is still being
                          // handled, so the entry shows whether the button had changed by then. A
                          // click that checks button 7 gives "7:0 mark 1".
                          commands.push_back(std::to_string(LOWORD(wParam)) + ":" +
                                             std::to_string(HIWORD(wParam)) + " mark " +
                                             std::to_string(Checked(reinterpret_cast<HWND>(lParam))));
                          onCommand();
                          return 0;
                      }};
};

TEST_F(ButtonTest, ACheckBoxHasChangedBeforeItsCommand) {
    const TestWindow box = Make(BS_AUTOCHECKBOX);
    Click(box, 5, 12);
    EXPECT_EQ(GetFocus(), box);
    Press(VK_SPACE);
    EXPECT_EQ(commands, (std::vector<std::string>{"7:0 mark 1", "7:0 mark 0"}));
    // A check set by the program sends no command, so the count stays at 2.
    SendMessageW(box, BM_SETCHECK, BST_CHECKED, 0);
    EXPECT_EQ(Checked(box), BST_CHECKED);
    EXPECT_EQ(commands.size(), 2U);
}

TEST_F(ButtonTest, APressIsACommandOnlyWhenItEndsOnTheButton) {
    const TestWindow button = Make(BS_PUSHBUTTON);
    Mouse(button, 5, 5, WM_LBUTTONDOWN);
    // x 300 is far outside the button, which is 80 wide. The release out there ends the press
    // without a command, but must still give the capture back.
    Mouse(button, 300, 5, WM_MOUSEMOVE);
    Mouse(button, 300, 5, WM_LBUTTONUP);
    PumpMessages();
    EXPECT_TRUE(commands.empty());
    EXPECT_EQ(GetCapture(), nullptr);

    // Leaving the button does not end the press for good: back at (5, 6) before the release, it
    // counts again and gives one command.
    Mouse(button, 5, 5, WM_LBUTTONDOWN);
    Mouse(button, 300, 5, WM_MOUSEMOVE);
    Mouse(button, 5, 6, WM_MOUSEMOVE);
    Mouse(button, 5, 6, WM_LBUTTONUP);
    PumpMessages();
    EXPECT_EQ(commands.size(), 1U);
}

// As when a pump has dropped input while the button was held.
TEST_F(ButtonTest, APressWithoutReleaseEndsAtTheNextMouseMessage) {
    const TestWindow button = Make(BS_PUSHBUTTON);
    SendMessageW(button, WM_LBUTTONDOWN, MK_LBUTTON, MAKELPARAM(5, 5));
    EXPECT_EQ(GetCapture(), button);
    // The wParam of 0 says that the left button is no longer down, and from this the button learns
    // that the release was lost. The WM_LBUTTONUP after it belongs to no press and gives no
    // command.
    SendMessageW(button, WM_MOUSEMOVE, 0, MAKELPARAM(5, 5));
    EXPECT_EQ(GetCapture(), nullptr);
    SendMessageW(button, WM_LBUTTONUP, 0, MAKELPARAM(5, 5));
    EXPECT_TRUE(commands.empty());
}

TEST_F(ButtonTest, AButtonThatTheFocusLossDisablesIsNotPressed) {
    const TestWindow button = Make(BS_PUSHBUTTON);
    const TestWindow field({.parent = dialog}, [&](UINT message, WPARAM, LPARAM) -> std::optional<LRESULT> {
        // Runs inside the button's handling of the click, when the button takes the focus from the
        // field. The button must notice afterwards that it is disabled and neither keep the
        // capture nor send a command.
        if (message == WM_KILLFOCUS) EnableWindow(button, FALSE);
        return message == WM_SETFOCUS ? std::optional<LRESULT>(0) : std::nullopt;
    });
    // Puts the button above the field created after it, so that the click reaches the button.
    SetWindowPos(button, HWND_TOP, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
    SetFocus(field);
    Click(button, 5, 5);
    EXPECT_TRUE(commands.empty());
    EXPECT_EQ(GetCapture(), nullptr);
}

TEST_F(ButtonTest, ACommandMayDestroyItsButton) {
    const TestWindow button = Make(BS_AUTOCHECKBOX);
    // Destroys the button while it is still sending its command, so whatever it does after sending
    // must cope with a window that is gone.
    onCommand = [&] { DestroyWindow(button); };
    Click(button, 5, 5);
    EXPECT_EQ(commands.size(), 1U);
    EXPECT_FALSE(IsWindow(button));
}

TEST_F(ButtonTest, ReturnPressesAPushButtonThatHasTheFocusAndNoCheckBox) {
    const TestWindow button = Make(BS_PUSHBUTTON, 7);
    const TestWindow box = Make(BS_AUTOCHECKBOX, 8);
    // Return on the push button sends that button's own command, 7. On the check box it stands for
    // the dialog's default, so the command is 1, IDOK, although no window here has that id; the
    // check box's 8 must not appear.
    for (const HWND focus : {HWND(button), HWND(box)}) {
        SetFocus(focus);
        MSG message{.hwnd = focus, .message = WM_KEYDOWN, .wParam = VK_RETURN};
        EXPECT_TRUE(IsDialogMessageW(dialog, &message));
    }
    EXPECT_EQ(commands, (std::vector<std::string>{"7:0 mark 0", "1:0 mark 0"}));
}

TEST_F(ButtonTest, StyleChangesKeepTheRestOfTheStyle) {
    const TestWindow button = Make(BS_PUSHBUTTON);
    // The BS_ styles live in the low 16 bits and the WS_ styles in the high ones. The high bits
    // passed here are all set and must be ignored, or the window would gain styles such as
    // WS_POPUP.
    SendMessageW(button, BM_SETSTYLE, BS_DEFPUSHBUTTON | BS_BITMAP | 0xFFFF0000, TRUE);
    EXPECT_EQ(GetWindowLongPtrW(button, GWL_STYLE),
              static_cast<std::intptr_t>(WS_CHILD | WS_VISIBLE | WS_TABSTOP | BS_DEFPUSHBUTTON | BS_BITMAP));
}

// Created last, so it is drawn over the check box in it.
TEST_F(ButtonTest, AGroupBoxCoversNothingAndLetsTheMouseThrough) {
    const TestWindow box = Make(BS_AUTOCHECKBOX);
    SendMessageW(box, BM_SETCHECK, BST_CHECKED, 0);
    // Reads one row through the middle of the check box, y 22, from its left edge at 10 to its
    // last pixel at 89.
    const auto picture = [&] {
        const HDC dc = CreateCompatibleDC(nullptr);
        const HBITMAP bitmap = CopyWindowPicture(dialog);
        SelectObject(dc, bitmap);
        std::vector<COLORREF> pixels;
        for (int x = 10; x < 90; ++x) pixels.push_back(GetPixel(dc, x, 22));
        // The context goes first, since a bitmap cannot be deleted while it is selected into one.
        DeleteDC(dc);
        DeleteObject(bitmap);
        return pixels;
    };
    const auto before = picture();
    // Makes sure that the row really crosses the inside of the check box; a row of plain
    // background would be equal before and after without proving anything.
    EXPECT_GT(std::count(before.begin(), before.end(), GetSysColor(COLOR_WINDOW)), 0);
    const TestWindow group({.parent = dialog,
                            .style = WS_VISIBLE | BS_GROUPBOX,
                            .rect = {2, 2, 150, 90},
                            .className = L"BUTTON"});
    SetWindowTextW(group, L"Group");
    EXPECT_EQ(picture(), before);
    // In the dialog this point lies within both the group box and the check box, at (5, 12) of the
    // latter. The click must pass through the group box and uncheck the box that was checked
    // above.
    Click(dialog, 15, 22);
    EXPECT_EQ(Checked(box), BST_UNCHECKED);
}

TEST_F(ButtonTest, AnImageStandsBesideTheTextUnlessTheStyleWantsItAlone) {
    const TestWindow button = Make(BS_PUSHBUTTON | BS_BITMAP);
    SetWindowTextW(button, L"Text");  // 28 pixels
    const HDC dc = CreateCompatibleDC(nullptr);
    const HBITMAP image = CreateCompatibleBitmap(dc, 8, 8);
    SelectObject(dc, image);
    const RECT all{0, 0, 8, 8};
    const HBRUSH brush = CreateSolidBrush(RGB(250, 0, 0));
    FillRect(dc, &all, brush);
    DeleteObject(brush);
    EXPECT_EQ(SendMessageW(button, BM_SETIMAGE, IMAGE_BITMAP, reinterpret_cast<LPARAM>(image)), 0);

    // Gives the x of the first red pixel in the row through the button's middle, or 200, the
    // dialog's width, when there is none.
    const auto firstRed = [&] {
        const HBITMAP picture = CopyWindowPicture(dialog);
        SelectObject(dc, picture);
        int x = 0;
        while (x < 200 && GetPixel(dc, x, 22) != RGB(250, 0, 0)) ++x;
        // The one context serves both bitmaps; putting the image back releases the picture, which
        // could not be deleted while selected.
        SelectObject(dc, image);
        DeleteObject(picture);
        return x;
    };
    // Alone, the 8 pixels of the image are centred in the button's 80: 10 + 36 = 46.
    EXPECT_EQ(firstRed(), 10 + (80 - 8) / 2);
    SendMessageW(button, BM_SETSTYLE, BS_PUSHBUTTON, TRUE);
    // Without BS_BITMAP the image, a gap of 4 and the text's 28 are centred as one block 40 wide,
    // so the image starts at 10 + 20 = 30.
    EXPECT_EQ(firstRed(), 10 + (80 - 8 - 4 - 28) / 2);
    DeleteDC(dc);
    DeleteObject(image);
    // Setting an image gives back the one before it: 0 the first time, the bitmap's handle now.
    // The handle is just compared here, as the bitmap is already deleted.
    EXPECT_EQ(SendMessageW(button, BM_SETIMAGE, IMAGE_BITMAP, 0), reinterpret_cast<LRESULT>(image));
}

TEST_F(ButtonTest, OnlyTheButtonThatReturnPressesHasAStrongFrame) {
    const TestWindow ok({.parent = dialog,
                         .style = WS_VISIBLE | BS_DEFPUSHBUTTON,
                         .rect = {0, 0, 40, 20},
                         .className = L"BUTTON"});
    const TestWindow apply({.parent = dialog, .rect = {50, 0, 90, 20}, .className = L"BUTTON"});
    const TestWindow field({.parent = dialog, .rect = {0, 50, 90, 70}, .className = L"EDIT"});
    const auto isStrong = [](HWND button) {
        // Has pending painting done first, or the pixel could still be from before the focus
        // moved. The pixel is in the second column, which has the highlight colour only if the
        // frame is more than one pixel thick.
        UpdateWindow(button);
        const HDC dc = GetDC(button);
        const COLORREF second = GetPixel(dc, 1, 10);
        ReleaseDC(button, dc);
        return second == GetSysColor(COLOR_HIGHLIGHT);
    };
    // With the focus in the edit field Return presses `ok`, with the focus on `apply` it presses
    // `apply`. The round enters and leaves `apply` from both neighbours, so the strong frame must
    // move there and back each time.
    for (const HWND focus : {HWND(field), HWND(apply), HWND(ok), HWND(apply), HWND(field)}) {
        SetFocus(focus);
        EXPECT_EQ(isStrong(apply), focus == apply);
        EXPECT_EQ(isStrong(ok), focus != apply);
    }
}

// Characters are 7 pixels wide and 16 high.
TEST_F(ButtonTest, ATextThatDoesNotFitEndsWithDots) {
    // The 70 pixels hold ten characters, seven letters and three dots, while the texts need 84 or
    // 91. The 6 and 17 are what a push button and a check box use up beside their text. A label
    // with several words is cut within a word, not at a space.
    const struct {
        const char* what;
        LPCWSTR className;
        DWORD style;
        int width;
        LPCWSTR text;
        LPCWSTR seen;
    } cases[] = {
        {"button", L"BUTTON", BS_PUSHBUTTON, 6 + 70, L"Abcdefghijkl", L"Abcdefg..."},
        {"check box", L"BUTTON", BS_AUTOCHECKBOX, 17 + 70, L"Abcdefghijkl", L"Abcdefg..."},
        {"label", L"STATIC", 0, 70, L"Abcdefghijkl", L"Abcdefg..."},
        {"words of a label", L"STATIC", 0, 70, L"Abc defgh ijk", L"Abc def..."},
    };
    for (const auto& item : cases) {
        // Makes a new control for each text and destroys it on return, so a picture shows one text
        // and nothing left over from another.
        const auto picture = [&](LPCWSTR text) {
            const TestWindow control({.parent = dialog,
                                      .style = WS_VISIBLE | item.style,
                                      .rect = {0, 0, item.width, 22},
                                      .className = item.className});
            SetWindowTextW(control, text);
            const HDC dc = CreateCompatibleDC(nullptr);
            const HBITMAP bitmap = CopyWindowPicture(dialog);
            SelectObject(dc, bitmap);
            std::vector<COLORREF> pixels;
            for (int x = 0; x < item.width; ++x) {
                for (int y = 0; y < 22; ++y) pixels.push_back(GetPixel(dc, x, y));
            }
            DeleteDC(dc);
            DeleteObject(bitmap);
            return pixels;
        };
        // The long text must look exactly like the shortened one, which fits by itself and needs
        // no cutting.
        EXPECT_TRUE(picture(item.text) == picture(item.seen)) << item.what;
        EXPECT_FALSE(picture(item.text) == picture(L"")) << item.what;
    }
}

}  // namespace
