/*
 * Checks the window code against a real X11 display, with Xvfb started as a child process for each
 * test. The fixture opens a connection of its own to play the person, the window manager or
 * another program, while the code under test runs in a new thread that calls ConnectToDisplay.
 * Input goes in through XTest or Xlib requests on the person's connection. Results are read from
 * the program's state or from the pixels and windows that the display has. The two connections are
 * not in step, so a test waits with PumpUntil, which also dispatches the program's messages,
 * before it relies on an effect.
 */
#include "platform/window/X11Screen.h"

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

#include "platform/system/Thread.h"
#include "platform/window/Clipboard.h"
#include "platform/window/Image.h"
#include "platform/window/Painting.h"
#include "platform/window/Picture.h"
#include "platform/window/WindowTest.h"

// clang-format off: Xlib's macros would break the headers above
#include <X11/Xlib.h>
#include <X11/Xutil.h>
#include <X11/extensions/XTest.h>
#include <X11/keysym.h>
// clang-format on

namespace {

// A display of its own, and a person in front of it. The program's side runs on a thread of its own, since
// each thread has its connection for as long as it lives.
class X11ScreenTest : public testing::Test {
protected:
    // Xvfb picks a free display number and writes it into the pipe once it can be reached, so
    // reading the number also waits for the server. On failure person_ stays null, and RunProgram
    // reports that.
    X11ScreenTest() {
        int numbers[2];
        if (pipe(numbers) != 0) return;
        server_ = fork();
        if (server_ == 0) {
            std::freopen("/dev/null", "w", stderr);  // it names each display that is taken
            const std::string descriptor = std::to_string(numbers[1]);
            execlp("Xvfb", "Xvfb", "-displayfd", descriptor.c_str(), "-screen", "0", "800x600x24",
                   "-nolisten", "tcp", nullptr);
            // Reached only when Xvfb cannot be started. _exit skips the exit handlers and the
            // output buffers copied from the parent, and it closes the child's writing end, which
            // ends the parent's reading.
            _exit(1);
        }
        // The parent must give up its own writing end. Otherwise, read would wait for ever instead
        // of reporting the end when the child exits without a number.
        close(numbers[1]);
        std::string name;  // the display's number, and a line end
        // Reads byte by byte up to the line end: "99" and a line end give the name "99", and
        // DISPLAY becomes ":99". A name that stays empty means that no server came up.
        for (char c = 0; read(numbers[0], &c, 1) == 1 && c != '\n';) name += c;
        close(numbers[0]);
        if (name.empty()) return;
        // Set before XOpenDisplay, which takes the display's name from here when it is given null.
        setenv("DISPLAY", (":" + name).c_str(), 1);
        person_ = XOpenDisplay(nullptr);
    }

    // The connections are given up while the server still runs. Xlib's default handler for a
    // broken connection ends the whole process, so the server has to go last.
    ~X11ScreenTest() override {
        DisconnectFromDisplay();
        if (person_) XCloseDisplay(person_);
        EndServer();
        unsetenv("DISPLAY");
    }

    void EndServer() {
        // A failed fork leaves -1 here, and kill with -1 would signal every process that the user
        // may signal. The 0 set below lets the destructor call this again after a test has ended
        // the server itself.
        if (server_ <= 0) return;
        kill(server_, SIGTERM);
        // Collects the child, and ensures that the server is really gone when the method returns.
        waitpid(server_, nullptr, 0);
        server_ = 0;
    }

    // The join keeps the captured references valid for as long as the thread runs. A failed ASSERT
    // leaves just the function it stands in, so a program that gives up early still ends its
    // thread normally.
    void RunProgram(const std::function<void()>& program) {
        ASSERT_TRUE(person_) << "no Xvfb";
        std::thread([&] {
            ASSERT_TRUE(ConnectToDisplay());
            program();
        }).join();
    }

    // Takes messages until something is so; false after some seconds.
    static bool PumpUntil(const std::function<bool()>& isSo) {
        // At most 500 rounds with 10 ms of sleep each, so about five seconds or more. The
        // condition is tested before each round and once more at the end, and each round empties
        // the message queue, since the effect may depend on several messages.
        for (int i = 0; i < 500 && !isSo(); ++i) {
            MSG message;
            while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) {
                TranslateMessage(&message);
                DispatchMessageW(&message);
            }
            Sleep(10);
        }
        return isSo();
    }

    // The modifier goes down first and up last: Press(XK_h, XK_Shift_L) sends Shift down, h down,
    // h up, Shift up, which types "H". Keycode 0 is no key, so nothing is held then.
    void Press(KeySym symbol, KeySym modifier = NoSymbol) const {
        const KeyCode key = XKeysymToKeycode(person_, symbol);
        const KeyCode held = XKeysymToKeycode(person_, modifier);
        if (held) XTestFakeKeyEvent(person_, held, True, 0);
        XTestFakeKeyEvent(person_, key, True, 0);
        XTestFakeKeyEvent(person_, key, False, 0);
        if (held) XTestFakeKeyEvent(person_, held, False, 0);
        // Xlib collects requests in a buffer. Without the flush the events could stay there while
        // the program waits for them.
        XFlush(person_);
    }
    // Takes coordinates of the screen, not of a window. The pointer moves first, because the
    // server delivers a button event to the window under the pointer.
    void Click(int x, int y) const {
        XTestFakeMotionEvent(person_, 0, x, y, 0);
        XTestFakeButtonEvent(person_, 1, True, 0);
        XTestFakeButtonEvent(person_, 1, False, 0);
        XFlush(person_);
    }
    // The display has 24 bits per pixel with red on top, while a COLORREF has red in the lowest
    // byte: the pixel 0x112233 becomes 0x332211. When no image can be had the answer is black.
    COLORREF Seen(int x, int y) const {
        XImage* image = XGetImage(person_, DefaultRootWindow(person_), x, y, 1, 1, AllPlanes, ZPixmap);
        const unsigned long pixel = image ? XGetPixel(image, 0, 0) : 0;
        if (image) XDestroyImage(image);
        return RGB(static_cast<int>(pixel >> 16 & 0xFF), static_cast<int>(pixel >> 8 & 0xFF),
                   static_cast<int>(pixel & 0xFF));
    }

    // The display's window at a point of the screen.
    Window At(int x, int y) const {
        const Window root = DefaultRootWindow(person_);
        Window found = 0;
        int left = 0;
        int top = 0;
        // Translating from the root to itself leaves the point as it is, but also yields the
        // root's mapped child at that point, the topmost one. No window manager puts frames around
        // windows here, so this is the program's own X11 window, or 0 over the bare screen.
        XTranslateCoordinates(person_, root, root, x, y, &left, &top, &found);
        return found;
    }

    Display* person_ = nullptr;

private:
    pid_t server_ = 0;
};

// Shows what was typed and clicked.
struct Notes {
    explicit Notes(const TestWindow::Place& place)
        : window(place, [this](UINT message, WPARAM wParam, LPARAM lParam) -> std::optional<LRESULT> {
              if (message == WM_CHAR) text += static_cast<wchar_t>(wParam);
              if (message == WM_KEYUP) ++keysUp;
              if (message == WM_LBUTTONUP) click = {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
              if (message == WM_CLOSE) closed = true;
              if (message == WM_CHAR) InvalidateRect(self, nullptr, TRUE);
              if (message != WM_PAINT) return {};
              PAINTSTRUCT paint;
              const HDC dc = BeginPaint(self, &paint);
              TextOutW(dc, 10, 10, text.c_str(), static_cast<int>(text.size()));
              EndPaint(self, &paint);
              return 0;
          }) {
        self = window;
    }

    // Null until the constructor's body runs, so messages that arrive while the window is being
    // created find no handle here.
    HWND self = nullptr;
    std::wstring text;
    int keysUp = 0;
    POINT click;
    bool closed = false;
    // Must stay the last member: the callback writes to the members above, so they have to exist
    // before the window is created and outlive it when it is destroyed.
    TestWindow window;
};

// Follows one window through drawing, typing, clicking and a change of keyboard focus. The steps
// build on each other, since the text collected so far is compared each time.
TEST_F(X11ScreenTest, PeopleSeeTypeAndClick) {
    RunProgram([this] {
        EXPECT_EQ(GetSystemMetrics(SM_CXSCREEN), 800);
        Notes notes({.style = WS_VISIBLE | WS_CAPTION, .rect = {100, 50, 300, 150}});
        TestWindow field({.parent = notes.window, .rect = {20, 40, 60, 60}},
                         [](UINT message, WPARAM wParam, LPARAM) -> std::optional<LRESULT> {
                             if (message != WM_ERASEBKGND) return {};
                             const RECT all{0, 0, 40, 20};
                             return FillRect(reinterpret_cast<HDC>(wParam), &all,
                                             GetSysColorBrush(COLOR_HIGHLIGHT));
                         });
        // The field begins at 100 + 20 and 50 + 40 on the screen and is 40 by 20 in size, so (130,
        // 100) lies inside it. Seeing its colour there also shows that the window is up before
        // keys are sent.
        ASSERT_TRUE(PumpUntil([&] { return Seen(130, 100) == GetSysColor(COLOR_HIGHLIGHT); }));

        Press(XK_h, XK_Shift_L);
        Press(XK_i);
        Press(XK_period);
        ASSERT_TRUE(PumpUntil([&] { return notes.text == L"Hi."; }));
        Click(250, 120);
        // The click comes in the window's coordinates: 250 - 100 = 150 and 120 - 50 = 70.
        ASSERT_TRUE(PumpUntil([&] { return notes.click.x == 150 && notes.click.y == 70; }));

        // A held key repeats and goes up once.
        notes.keysUp = 0;
        // The server repeats a held key by itself, and X11 normally reports each repeat as a
        // release and a press. Those releases must not reach the window as WM_KEYUP, so the count
        // has to be 1 after the real release.
        const KeyCode held = XKeysymToKeycode(person_, XK_r);
        XTestFakeKeyEvent(person_, held, True, 0);
        XFlush(person_);
        EXPECT_TRUE(PumpUntil([&] { return notes.text.starts_with(L"Hi.rrr"); }));
        XTestFakeKeyEvent(person_, held, False, 0);
        XFlush(person_);
        EXPECT_TRUE(PumpUntil([&] { return notes.keysUp == 1; }));
        // How many times the key repeated depends on timing, so the text is set back to a known
        // one before the pictures are compared.
        notes.text = L"Hi.";
        InvalidateRect(notes.window, nullptr, TRUE);

        // The display shows what the memory holds.
        const HDC dc = CreateCompatibleDC(nullptr);
        const HBITMAP picture = CopyWindowPicture(notes.window);
        SelectObject(dc, picture);
        const auto isSame = [&] {
            // Compares 60 columns in every third row, 1200 points in all, because each one costs a
            // round trip to the server. The part covers the text at (10, 10) and some of the
            // field. PumpUntil repeats the whole comparison, since the painting may still be on
            // its way.
            for (int x = 0; x < 60; ++x) {
                for (int y = 0; y < 60; y += 3) {
                    if (Seen(100 + x, 50 + y) != GetPixel(dc, x, y)) return false;
                }
            }
            return true;
        };
        EXPECT_TRUE(PumpUntil(isSame));
        // The DC goes first: a bitmap cannot be deleted while it is selected into one.
        DeleteDC(dc);
        DeleteObject(picture);

        // A list over the window leaves the keyboard where it is.
        TestWindow list(
            {.style = WS_VISIBLE | WS_POPUP, .exStyle = WS_EX_NOACTIVATE, .rect = {400, 50, 450, 80}});
        // The click hits the list, whose style WS_EX_NOACTIVATE keeps it from becoming active, so
        // the following key still has to arrive in the window below.
        Click(410, 60);
        Press(XK_o);
        EXPECT_TRUE(PumpUntil([&] { return notes.text == L"Hi.o"; }));
        // A dialog takes it and gives it back.
        {
            Notes dialog({.style = WS_VISIBLE | WS_POPUP, .rect = {400, 300, 500, 350}});
            // Waits for the dialog to be drawn before typing. The point is 40 below its top edge,
            // clear of the text line at 10.
            PumpUntil([&] { return Seen(450, 340) == GetSysColor(COLOR_BTNFACE); });
            Press(XK_x);
            EXPECT_TRUE(PumpUntil([&] { return dialog.text == L"x"; }));
        }
        Click(250, 120);
        Press(XK_k);
        EXPECT_TRUE(PumpUntil([&] { return notes.text == L"Hi.ok"; }));
    });
}

// Before the display has told that another one became active meanwhile.
TEST_F(X11ScreenTest, AWindowComesBackToTheTop) {
    // Both windows have the same place, so what At finds at (150, 100) tells which of them is on
    // top.
    RunProgram([this] {
        constexpr RECT place{100, 50, 300, 150};
        TestWindow window({.style = WS_VISIBLE | WS_CAPTION, .rect = place});
        SetActiveWindow(window);
        Window shown = 0;
        ASSERT_TRUE(PumpUntil([&] {
            int revert = 0;
            XGetInputFocus(person_, &shown, &revert);
            // The focus may also be None (0) or PointerRoot (1), which are no windows. Only a
            // greater value that is also found on the screen identifies the first window.
            return shown > PointerRoot && shown == At(150, 100);
        }));
        TestWindow other({.style = WS_VISIBLE | WS_CAPTION, .rect = place});
        SetActiveWindow(other);
        // No messages are taken between the two activations, so the program has not yet heard that
        // the other window got the focus. The request must go out even though the last news from
        // the display still names this window.
        SetActiveWindow(window);
        EXPECT_TRUE(PumpUntil([&] { return shown == At(150, 100); }));
    });
}

// A field commits its text when the user goes on in another program, and keys that were held meanwhile are
// not held for ever.
TEST_F(X11ScreenTest, AnotherProgramTakesTheKeyboard) {
    RunProgram([this] {
        TestWindow frame({.style = WS_VISIBLE | WS_CAPTION, .rect = {100, 50, 300, 150}});
        TestWindow field({.parent = frame, .style = WS_VISIBLE | WS_TABSTOP, .className = L"EDIT"});
        const Window other =
            XCreateSimpleWindow(person_, DefaultRootWindow(person_), 500, 300, 100, 100, 0, 0, 0);
        XMapWindow(person_, other);
        SetFocus(field);
        // XSetInputFocus fails for a window that is not viewable, so both windows have to be on
        // the screen before the focus is moved.
        ASSERT_TRUE(PumpUntil([&] { return At(150, 100) != 0 && At(550, 350) == other; }));
        XTestFakeKeyEvent(person_, XKeysymToKeycode(person_, XK_Shift_L), True, 0);
        XFlush(person_);
        // A negative key state means that the key is down.
        ASSERT_TRUE(PumpUntil([] { return GetKeyState(VK_SHIFT) < 0; }));

        // Gives the focus to a window of another connection, as happens when the user turns to
        // another program. Shift is still down at this point.
        XSetInputFocus(person_, other, RevertToPointerRoot, CurrentTime);
        XFlush(person_);
        EXPECT_TRUE(PumpUntil([] { return GetFocus() == nullptr; }));
        // Shift is released only afterwards, when this program no longer gets key events. Its
        // state must therefore be cleared by the loss of the focus, not by a release.
        EXPECT_TRUE(PumpUntil([] { return GetKeyState(VK_SHIFT) >= 0; }));
        XTestFakeKeyEvent(person_, XKeysymToKeycode(person_, XK_Shift_L), False, 0);
        Click(250, 140);
        // The keyboard has to return to the field that had it before, which the test never names
        // again after the first SetFocus.
        EXPECT_TRUE(PumpUntil([&] { return GetFocus() == field; }));
    });
}

// As for Alt+Tab: the program sees Alt go down, and the window manager sees it go up.
TEST_F(X11ScreenTest, AWindowManagerTakesAShortcut) {
    // Plays a window manager that grabs the keyboard while Alt is down. The release goes to the
    // grabbing connection, so the program has to correct its key state without ever getting that
    // event.
    RunProgram([this] {
        TestWindow field({.style = WS_VISIBLE | WS_CAPTION, .rect = {100, 50, 300, 150}});
        SetFocus(field);
        ASSERT_TRUE(PumpUntil([&] {
            Window focus = 0;
            int revert = 0;
            XGetInputFocus(person_, &focus, &revert);
            return focus > PointerRoot && focus == At(150, 100);
        }));
        const KeyCode alt = XKeysymToKeycode(person_, XK_Alt_L);
        XTestFakeKeyEvent(person_, alt, True, 0);
        XFlush(person_);
        ASSERT_TRUE(PumpUntil([] { return GetKeyState(VK_MENU) < 0; }));
        XGrabKeyboard(person_, DefaultRootWindow(person_), False, GrabModeAsync, GrabModeAsync, CurrentTime);
        XTestFakeKeyEvent(person_, alt, False, 0);
        // Ends the grab only after the release, as the server handles one connection's requests in
        // order. The focus events that X11 sends for a grab and its end are what the program can
        // still notice.
        XUngrabKeyboard(person_, CurrentTime);
        XFlush(person_);
        EXPECT_TRUE(PumpUntil([] { return GetKeyState(VK_MENU) >= 0; }));
    });
}

// What people do with a window's frame reaches the program, and what the program does is seen.
TEST_F(X11ScreenTest, WindowsAreMovedClosedAndHidden) {
    RunProgram([this] {
        Notes notes({.style = WS_VISIBLE | WS_CAPTION | WS_THICKFRAME, .rect = {100, 50, 300, 150}});
        ASSERT_TRUE(PumpUntil([&] { return At(150, 100) != 0; }));
        const Window shown = At(150, 100);
        // Does what a window manager does when someone drags and resizes the frame: the request
        // comes from another connection, not from the program.
        XMoveResizeWindow(person_, shown, 200, 60, 150, 80);
        XFlush(person_);
        RECT place;
        // The right edge is 200 + 150 = 350 only when both the new position and the new width have
        // arrived. The bottom edge follows as 60 + 80 = 140.
        EXPECT_TRUE(PumpUntil([&] { return GetWindowRect(notes.window, &place) && place.right == 350; }));
        EXPECT_EQ(place.top, 60);
        EXPECT_EQ(place.bottom, 140);

        MoveWindow(notes.window, 10, 20, 50, 60, TRUE);
        // The window now covers 10 to 60 across and 20 to 80 down. (55, 75) is close to its far
        // corner, so finding it there proves the size as well as the position, and the old place
        // must be bare.
        EXPECT_TRUE(PumpUntil([&] { return At(55, 75) == shown && At(250, 100) == 0; }));
        ShowWindow(notes.window, SW_HIDE);
        EXPECT_TRUE(PumpUntil([&] { return At(55, 75) == 0; }));
        ShowWindow(notes.window, SW_SHOW);
        // The same X11 window has to come back: hiding must not destroy it, and `shown` stays
        // valid for the steps below.
        EXPECT_TRUE(PumpUntil([&] { return At(55, 75) == shown; }));

        // Asks the window to close as a window manager does, by a WM_PROTOCOLS message that
        // carries WM_DELETE_WINDOW. With an empty event mask the server sends it to the client
        // that created the window.
        const auto close = [&] {
            XEvent request{};
            request.xclient.type = ClientMessage;
            request.xclient.window = shown;
            request.xclient.message_type = XInternAtom(person_, "WM_PROTOCOLS", False);
            request.xclient.format = 32;
            request.xclient.data.l[0] = static_cast<long>(XInternAtom(person_, "WM_DELETE_WINDOW", False));
            XSendEvent(person_, shown, False, NoEventMask, &request);
            XFlush(person_);
        };
        {
            // A window that waits for a dialog, which asks a question itself, cannot be closed. A click on it
            // leaves the keyboard with the question, which stays on top.
            const auto ask = [](HWND owner) {
                // Disables the owner first, as a modal dialog does. Called twice, this gives a
                // chain: the window waits for the dialog, and the dialog for the question.
                EnableWindow(owner, FALSE);
                return CreateWindowExW(0, L"#32770", nullptr, WS_POPUP | WS_VISIBLE, 40, 50, 50, 50, owner,
                                       nullptr, nullptr, nullptr);
            };
            const HWND dialog = ask(notes.window);
            const TestWindow field(
                {.parent = ask(dialog), .style = WS_VISIBLE | WS_TABSTOP, .className = L"EDIT"});
            SetFocus(field);
            // Dialog and question both cover 40 to 90 across and 50 to 100 down. (85, 95) is
            // outside the first window and shows that one of them is up; (55, 75) is where they
            // overlap the window and must hide it.
            ASSERT_TRUE(PumpUntil([&] { return At(55, 75) != shown && At(85, 95) != 0; }));
            close();
            // (15, 25) belongs to the disabled window alone, as the dialogs begin at (40, 50).
            Click(15, 25);
            Press(XK_x);
            EXPECT_TRUE(PumpUntil([&] { return GetWindowTextLengthW(field) == 1; }));
            // Checked after the key has arrived: the closing request was sent before it on the
            // same connection, so it has reached the program by now.
            EXPECT_FALSE(notes.closed);
            EXPECT_NE(At(55, 75), shown);
            // The owner is enabled before its dialog goes, the usual order in Win32, so that it
            // can become active again.
            EnableWindow(notes.window, TRUE);
            DestroyWindow(dialog);
        }
        close();
        EXPECT_TRUE(PumpUntil([&] { return notes.closed; }));
    });
}

// Another program's side of the clipboard.
class OtherProgram {
public:
    void TakeClipboard() {
        XSetSelectionOwner(display_, clipboard_, window_, CurrentTime);
        // Waits until the server has recorded the new owner. The program asks over another
        // connection and could otherwise be served first.
        XSync(display_, False);
    }
    // Answers with this text until somebody else owns the clipboard.
    void AnswerWith(const std::string& text) {
        for (;;) {
            XEvent event;
            XNextEvent(display_, &event);
            // The server sends SelectionClear when another client takes the clipboard, and that
            // ends the loop.
            if (event.type != SelectionRequest) return;
            const XSelectionRequestEvent& request = event.xselectionrequest;
            // The text has to be in the requestor's property before SelectionNotify goes out,
            // since the requestor reads it on that event. XNextEvent flushes the answer before it
            // waits again.
            XChangeProperty(display_, request.requestor, request.property, utf8_, 8, PropModeReplace,
                            reinterpret_cast<const unsigned char*>(text.data()),
                            static_cast<int>(text.size()));
            XEvent answer{};
            answer.xselection.type = SelectionNotify;
            answer.xselection.requestor = request.requestor;
            answer.xselection.selection = clipboard_;
            answer.xselection.target = utf8_;
            answer.xselection.property = request.property;
            XSendEvent(display_, request.requestor, False, 0, &answer);
        }
    }
    // Blocks until the owner has answered, so the owner must be handling its events in another
    // thread. The atom utf8_ serves both as the wanted type and as the name of the property that
    // receives the text.
    std::string Ask() {
        XConvertSelection(display_, clipboard_, utf8_, utf8_, window_, CurrentTime);
        XEvent event;
        XNextEvent(display_, &event);
        XTextProperty text{};
        XGetTextProperty(display_, window_, &text, utf8_);
        const std::string bytes(reinterpret_cast<const char*>(text.value), text.nitems);
        XFree(text.value);
        return bytes;
    }
    ~OtherProgram() { XCloseDisplay(display_); }

private:
    // Declared first, because the initializers of the other members use the connection.
    Display* const display_ = XOpenDisplay(nullptr);
    const Window window_ = XCreateSimpleWindow(display_, DefaultRootWindow(display_), 0, 0, 1, 1, 0, 0, 0);
    const Atom clipboard_ = XInternAtom(display_, "CLIPBOARD", False);
    const Atom utf8_ = XInternAtom(display_, "UTF8_STRING", False);
};

std::wstring Paste() {
    OpenClipboard(nullptr);
    // The text is copied while the clipboard is open, since the memory behind the handle belongs
    // to the clipboard.
    const std::wstring text = TextInMemory(static_cast<HGLOBAL>(GetClipboardData(CF_UNICODETEXT)));
    CloseClipboard();
    return text;
}

// SetClipboardData takes over the memory, so nothing is freed here.
void Copy(const std::wstring& text) {
    OpenClipboard(nullptr);
    SetClipboardData(CF_UNICODETEXT, MemoryOfText(text));
    CloseClipboard();
}

// The clipboard goes from the other program to this one and back. The other side needs its own
// thread, because each side waits for the other's answer.
TEST_F(X11ScreenTest, TextIsExchangedWithOtherPrograms) {
    RunProgram([&] {
        EXPECT_FALSE(IsClipboardFormatAvailable(CF_UNICODETEXT));
        OtherProgram other;
        other.TakeClipboard();
        std::string asked;
        std::atomic<bool> ended = false;
        std::thread theirs([&] {
            other.AnswerWith("Gr\xC3\xB6\xC3\x9F");
            asked = other.Ask();
            other.TakeClipboard();
            ended = true;
        });
        // The bytes C3 B6 and C3 9F are U+00F6 and U+00DF in UTF-8.
        EXPECT_EQ(Paste(), L"Gr\x00F6\x00DF");
        // Taking the clipboard ends AnswerWith in the other thread, which then asks for this text.
        Copy(L"\x00E4\x20AC");
        EXPECT_EQ(Paste(), L"\x00E4\x20AC");
        // Messages have to be taken until the thread is done. Joining at once would lock up,
        // because Ask waits for an answer that this thread must give.
        EXPECT_TRUE(PumpUntil([&] { return ended.load(); }));
        theirs.join();
        EXPECT_EQ(asked, "\xC3\xA4\xE2\x82\xAC");
        EXPECT_FALSE(IsClipboardFormatAvailable(CF_UNICODETEXT));  // nobody answers
    });
}

TEST_F(X11ScreenTest, TheProgramOutlivesItsDisplay) {
    RunProgram([this] {
        Notes notes({.style = WS_VISIBLE | WS_CAPTION, .rect = {100, 50, 300, 150}});
        PumpUntil([&] { return Seen(150, 100) == GetSysColor(COLOR_BTNFACE); });
        // Closed while the server still lives, as Xlib would end the process over a broken
        // connection. The exchange leaves null, so the destructor does not close it a second time.
        XCloseDisplay(std::exchange(person_, nullptr));
        EndServer();
        // Each round changes the title, which gives the program a reason to talk to the lost
        // display, and then waits for one more letter, so the messages have to keep flowing in
        // memory.
        for (int i = 0; i < 5; ++i) {
            InjectKey({'A', true, L'a'});
            SetWindowTextW(notes.window, std::to_wstring(i).c_str());
            PumpUntil([&] { return notes.text.size() > static_cast<std::size_t>(i); });
        }
        EXPECT_EQ(notes.text, L"aaaaa");
        // A window, the clipboard, the cursor and a picture are all first used here after the
        // loss, and must work without a display.
        TestWindow later({.style = WS_VISIBLE});
        Copy(L"kept");
        EXPECT_EQ(Paste(), L"kept");
        SetCursor(LoadCursorW(nullptr, IDC_WAIT));
        const HBITMAP picture = CopyWindowPicture(later);
        EXPECT_TRUE(DeleteObject(picture));
    });
}

// What the task bar and the frame of the window need.
TEST_F(X11ScreenTest, TheWindowManagerHearsOfNameIconAndSmallestSize) {
    RunProgram([this] {
        SetCurrentProcessExplicitAppUserModelID(L"Valve host");
        // Created without WS_VISIBLE, so that name, icon and smallest size are all in place before
        // the window is shown and its hints are sent.
        TestWindow window({.style = WS_CAPTION | WS_THICKFRAME, .rect = {100, 50, 300, 150}},
                          [](UINT message, WPARAM, LPARAM lParam) -> std::optional<LRESULT> {
                              if (message != WM_GETMINMAXINFO) return {};
                              reinterpret_cast<MINMAXINFO*>(lParam)->ptMinTrackSize = {120, 80};
                              return 0;
                          });
        const HICON icon = LoadIconW(nullptr, IDI_INFORMATION);
        SendMessageW(window, WM_SETICON, ICON_BIG, reinterpret_cast<LPARAM>(icon));
        ShowWindow(window, SW_SHOW);
        ASSERT_TRUE(PumpUntil([&] { return At(150, 100) != 0; }));
        const Window shown = At(150, 100);

        XClassHint names{};
        ASSERT_TRUE(XGetClassHint(person_, shown, &names));
        EXPECT_STREQ(names.res_class, "Valve host");
        XFree(names.res_name);
        XFree(names.res_class);

        XSizeHints size{};
        long supplied = 0;
        ASSERT_TRUE(XGetWMNormalHints(person_, shown, &size, &supplied));
        EXPECT_TRUE(size.flags & PMinSize);
        EXPECT_EQ(size.min_width, 120);
        EXPECT_EQ(size.min_height, 80);

        Atom type = 0;
        int bits = 0;
        unsigned long count = 0;
        unsigned long left = 0;
        unsigned char* data = nullptr;
        XGetWindowProperty(person_, shown, XInternAtom(person_, "_NET_WM_ICON", False), 0, 100000, False,
                           AnyPropertyType, &type, &bits, &count, &left, &data);
        // Only the big icon was set, so there is one entry: width, height and 32 * 32 pixels, 1026
        // values in all.
        ASSERT_EQ(count, 2 + 32 * 32U);
        // Xlib returns values of 32 bits as unsigned long, which is wider on 64-bit Linux. The
        // masks below therefore look at the lower 32 bits only.
        const auto* values = reinterpret_cast<const unsigned long*>(data);
        EXPECT_EQ(values[0], 32U);
        EXPECT_EQ(values[1], 32U);
        EXPECT_EQ(values[2] & 0xFFFFFFFF, 0U);  // a corner, outside the round sign
        // Row 16, column 4, after the two size values: a point inside the sign, which must be
        // fully opaque.
        EXPECT_EQ(values[2 + 32 * 16 + 4] & 0xFF000000, 0xFF000000);
        XFree(data);
    });
}

TEST_F(X11ScreenTest, WhatIsPoppedUpClosesWhenAnotherProgramGrabsThePointer) {
    RunProgram([this] {
        TestWindow window({.style = WS_VISIBLE | WS_CAPTION, .rect = {100, 50, 300, 150}});
        ASSERT_TRUE(PumpUntil([&] { return At(150, 100) != 0; }));
        // Gives the window the keyboard and leaves the pointer inside it, which is the situation
        // when a menu is open.
        Click(150, 100);
        ASSERT_TRUE(PumpUntil([&] { return GetFocus() != nullptr; }));
        SetCapture(window);
        // A grab by another connection takes the pointer events away. Whatever holds the capture
        // would never hear of a click elsewhere, so the capture has to end.
        XGrabPointer(person_, DefaultRootWindow(person_), False, ButtonReleaseMask, GrabModeAsync,
                     GrabModeAsync, 0, 0, CurrentTime);
        XFlush(person_);
        EXPECT_TRUE(PumpUntil([] { return GetCapture() == nullptr; }));
    });
}

}  // namespace
