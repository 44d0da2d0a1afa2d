/*
 * Checks how dialogs come out of resource tables: the controls' creation, the focus, the pixel
 * sizes, a failure half way and the lookup by module and id. The tables are registered for the
 * module that holds them. The fixture's Create asks that module for a dialog by its id and hooks
 * the window as it is made, so a test's handler can watch the messages and answer them.
 */
#include "platform/window/DialogTemplate.h"

#include <gmock/gmock.h>

#include "platform/system/Module.h"
#include "platform/window/ButtonMessages.h"
#include "platform/window/DialogKeys.h"
#include "platform/window/Gdi.h"
#include "platform/window/Resource.h"
#include "platform/window/WindowTest.h"

namespace {

// The first control is no tab stop, so the initial focus has to skip it and land on 214. 216 is
// the default button.
constexpr DialogControl addressControls[] = {
    {.id = 213, .text = L"Address", .x = 11, .y = 17, .width = 79, .height = 8},
    {.id = 214, .className = L"EDIT", .x = 11, .y = 33, .width = 200, .height = 14, .style = WS_TABSTOP},
    {.id = 216,
     .className = L"BUTTON",
     .text = L"Set",
     .x = 220,
     .y = 33,
     .width = 85,
     .height = 14,
     .style = WS_TABSTOP | BS_DEFPUSHBUTTON},
};
// The middle control needs a host class. It stands between two plain ones, so that one window
// already exists when the failure comes and has to be destroyed again.
constexpr DialogControl strangeControls[] = {
    {.id = 1, .className = L"EDIT"},
    {.id = 2, .className = L"{C5412DE7-2E2F-11D3-85BF-00105AC8B715}", .properties = "Maximum 120"},
    {.id = 3, .className = L"EDIT"},
};
constexpr DialogTemplate dialogs[] = {
    {.id = 211, .width = 312, .height = 112, .style = WS_CHILD, .controls = addressControls},
    {.id = 212, .width = 10, .height = 10, .style = WS_CHILD, .controls = strangeControls},
};
const ModuleResources resources({.dialogs = dialogs});

class DialogTemplateTest : public WindowTest {
protected:
    // The address of `resources` lies in the module that registered the tables, which gives the
    // instance to look them up with.
    const HINSTANCE instance = ModuleOfAddress(&resources);
    TestWindow frame{{.rect = {0, 0, 600, 300}}};

    // Creates the dialog; `handler` sees its messages, but not those of its creation.
    template <class Handler>
    HWND Create(int id, Handler handler) {
        // Kept in the fixture because the subclass procedure cannot capture: it gets the fixture
        // as a number and finds the handler through it.
        handler_ = handler;
        const SubclassNextWindow next(
            [](HWND window, UINT message, WPARAM wParam, LPARAM lParam, std::uintptr_t, std::uintptr_t self) {
                const auto answer =
                    reinterpret_cast<DialogTemplateTest*>(self)->handler_(window, message, wParam, lParam);
                // A handler that gives no answer leaves the message to the dialog's own procedure.
                return answer ? *answer : DefSubclassProc(window, message, wParam, lParam);
            },
            0, reinterpret_cast<std::uintptr_t>(this));
        // 77 is the parameter that has to come back as lParam of WM_INITDIALOG.
        return CreateDialogParamW(instance, MAKEINTRESOURCEW(id), frame, 77);
    }

private:
    std::function<std::optional<LRESULT>(HWND, UINT, WPARAM, LPARAM)> handler_;
};

TEST_F(DialogTemplateTest, MakesTheControlsBeforeTheDialogIsInitialised) {
    HWND initialFocus = nullptr;
    const HWND dialog =
        Create(211, [&](HWND window, UINT message, WPARAM wParam, LPARAM lParam) -> std::optional<LRESULT> {
            if (message != WM_INITDIALOG) return {};
            initialFocus = reinterpret_cast<HWND>(wParam);
            EXPECT_EQ(lParam, 77);
            // 216 is the last control of the table, so finding it here shows that the controls
            // were made first.
            EXPECT_TRUE(GetDlgItem(window, 216));
            EXPECT_EQ(SendMessageW(window, WM_GETFONT, 0, 0),
                      reinterpret_cast<LRESULT>(GetStockObject(DEFAULT_GUI_FONT)));
            return TRUE;
        });
    EXPECT_EQ(initialFocus, GetDlgItem(dialog, 214));
    // The low word is the default button's id, the high word says that there is one.
    EXPECT_EQ(SendMessageW(dialog, DM_GETDEFID, 0, 0), MAKELPARAM(216, DC_HASDEFID));
    EXPECT_FALSE(IsWindowVisible(dialog));
    EXPECT_EQ(GetFocus(), frame);  // nothing in a hidden dialog takes it

    RECT client;
    GetClientRect(dialog, &client);
    // 312 units give (312 * 6 + 2) / 4 = 468 pixels, and 112 give (112 * 13 + 4) / 8 = 182.
    EXPECT_EQ(client.right, 468);
    EXPECT_EQ(client.bottom, 182);
    RECT button;
    GetWindowRect(GetDlgItem(dialog, 216), &button);
    MapWindowPoints(nullptr, dialog, reinterpret_cast<POINT*>(&button), 2);
    // Left is (220 * 6 + 2) / 4 = 330 and top (33 * 13 + 4) / 8 = 54; 85 x 14 units become 128 x
    // 23 pixels.
    EXPECT_THAT((std::array{button.left, button.top, button.right, button.bottom}),
                testing::ElementsAre(330, 54, 330 + 128, 54 + 23));
}

TEST_F(DialogTemplateTest, AControlThatCannotBeMadeEndsTheDialog) {
    // Counted before and after, so that a dialog or first control left behind would show.
    const DWORD windows = GetGuiResources(GetCurrentProcess(), GR_USEROBJECTS);
    bool initialised = false;
    const auto note = [&](HWND, UINT message, WPARAM, LPARAM) -> std::optional<LRESULT> {
        initialised |= message == WM_INITDIALOG;
        return {};
    };
    // No class of the host's name is registered yet, so the second control fails and WM_INITDIALOG
    // must not come.
    EXPECT_FALSE(Create(212, note));
    EXPECT_FALSE(initialised);
    EXPECT_EQ(GetGuiResources(GetCurrentProcess(), GR_USEROBJECTS), windows);

    // With a host for such controls it is another matter.
    static const DialogControl* asked = nullptr;
    // Static like `asked`, because a window procedure cannot capture. The name is copied, as the
    // creation data holds during the message only.
    static std::wstring classId;
    const WNDCLASSEXW host{
        .lpfnWndProc = [](HWND window, UINT message, WPARAM wParam, LPARAM lParam) -> LRESULT {
            if (message != WM_CREATE) return DefWindowProcW(window, message, wParam, lParam);
            const auto* create = reinterpret_cast<const CREATESTRUCTW*>(lParam);
            asked = static_cast<const DialogControl*>(create->lpCreateParams);
            classId = create->lpszName;
            return 0;
        },
        .hInstance = instance,
        .lpszClassName = axHostClassName};
    RegisterClassExW(&host);
    const HWND dialog = Create(212, note);
    EXPECT_TRUE(dialog);
    EXPECT_TRUE(initialised);
    EXPECT_EQ(classId, strangeControls[1].className);
    EXPECT_EQ(asked ? asked->properties : "", "Maximum 120");
    // The dialog goes first: a class cannot be unregistered while windows of it exist.
    DestroyWindow(dialog);
    UnregisterClassW(axHostClassName, instance);
}

TEST_F(DialogTemplateTest, AnotherModuleHasItsOwnDialogs) {
    EXPECT_FALSE(CreateDialogParamW(nullptr, MAKEINTRESOURCEW(211), frame, 0));
    EXPECT_FALSE(CreateDialogParamW(instance, MAKEINTRESOURCEW(999), frame, 0));
    // The text "211" is a name and must not be taken for the number 211.
    EXPECT_FALSE(CreateDialogParamW(instance, L"211", frame, 0));
}

}  // namespace
