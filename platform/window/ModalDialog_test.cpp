/*
 * Runs real dialogs with a single OK button over test windows and feeds them keys, clicks and
 * posted messages. The tests look at the value returned, at where the focus goes and at whether
 * the owner is enabled. Since Ask blocks in the dialog's loop, whatever is to happen while the
 * dialog is open has to be queued beforehand or done by a handler.
 */
#include "platform/window/ModalDialog.h"

#include <gmock/gmock.h>

#include "platform/window/ButtonMessages.h"
#include "platform/window/DialogKeys.h"
#include "platform/window/DialogTemplate.h"
#include "platform/window/WindowTest.h"

namespace {

constexpr DialogControl questionControls[] = {
    {.id = IDOK, .className = L"BUTTON", .text = L"OK", .width = 50, .height = 14, .style = WS_TABSTOP},
};
constexpr DialogTemplate question{
    .width = 100, .height = 50, .style = WS_POPUP, .controls = questionControls};

class ModalDialogTest : public WindowTest {
protected:
    // Set before the loop starts, so handlers that run inside it can reach the dialog.
    HWND dialog = nullptr;  // the one that is open

    // Asks the question; its button ends it.
    std::intptr_t Ask(HWND owner) {
        const SubclassNextWindow next(
            [](HWND window, UINT message, WPARAM wParam, LPARAM lParam, std::uintptr_t, std::uintptr_t) {
                // The 100 tells a real answer from the 0 of an unanswered dialog: the OK button
                // gives IDOK + 100, which is 101.
                if (message == WM_COMMAND) EndDialog(window, LOWORD(wParam) + 100);
                return DefSubclassProc(window, message, wParam, lParam);
            },
            0, 0);
        dialog = CreateDialogIndirectParamW(nullptr, question, owner, 0);
        return RunModalDialog(dialog);
    }
};

TEST_F(ModalDialogTest, EnterDoesNotPressTheButtonUnderneath) {
    int clicks = 0;
    std::intptr_t answer = 0;
    TestWindow frame({.rect = {0, 0, 200, 200}});
    // As the buttons of action areas do, it acts on the release of the key.
    TestWindow button({.parent = frame, .style = WS_VISIBLE | WS_TABSTOP, .className = L"BUTTON"},
                      [&](UINT message, WPARAM wParam, LPARAM) -> std::optional<LRESULT> {
                          // The count goes up for releases of Return alone, as the earlier
                          // conditions cut the test short. A second release asks no new question
                          // but still shows in the final check of clicks.
                          if (message != WM_KEYUP || wParam != VK_RETURN || ++clicks > 1) return {};
                          KeyDown(VK_RETURN, L'\r');
                          answer = Ask(frame);
                          // Checked as soon as Ask returns, while the button's handler is still
                          // running.
                          EXPECT_TRUE(IsWindowEnabled(frame));
                          return 0;
                      });
    SetFocus(button);
    KeyDown(VK_RETURN, L'\r');
    KeyUp(VK_RETURN);
    KeyUp(VK_RETURN);  // of the key that has answered the question
    PumpMessages();
    EXPECT_EQ(answer, IDOK + 100);
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(GetFocus(), button);
}

TEST_F(ModalDialogTest, TheOwnerIsDisabledAndTheFocusComesBack) {
    std::vector<std::string> events;
    TestWindow frame({.rect = {0, 0, 200, 200}});
    TestWindow edit({.parent = frame, .style = WS_VISIBLE | WS_TABSTOP, .className = L"EDIT"},
                    [&](UINT message, WPARAM, LPARAM) -> std::optional<LRESULT> {
                        if (message == WM_KILLFOCUS) events.push_back("left");
                        if (message == WM_SETFOCUS) events.push_back("back");
                        return {};
                    });
    SetFocus(edit);
    TestWindow other({.parent = frame}, [&](UINT message, WPARAM, LPARAM) -> std::optional<LRESULT> {
        if (message != WM_APP) return {};
        events.push_back(IsWindowEnabled(frame) ? "enabled" : "disabled");
        // The dialog's one tab stop has the focus without anybody having set it.
        EXPECT_EQ(GetFocus(), GetDlgItem(dialog, IDOK));
        Click(dialog, 5, 5);
        return 0;
    });
    // Posted, not sent: it waits in the queue until the dialog's own loop dispatches it, when the
    // dialog is open.
    PostMessageW(other, WM_APP, 0, 0);
    EXPECT_EQ(Ask(frame), IDOK + 100);
    // The first "back" comes from SetFocus above, "left" from the dialog taking the focus,
    // "disabled" from the posted message, and the last "back" from the dialog's end.
    EXPECT_THAT(events, testing::ElementsAre("back", "left", "disabled", "back"));
    EXPECT_EQ(GetFocus(), edit);
    EXPECT_FALSE(IsWindow(dialog));
}

// The ways in which a dialog can go without having been answered.
TEST_F(ModalDialogTest, TheLoopEndsWithItsDialog) {
    struct Case {
        const char* name;
        std::function<void(HWND owner, HWND dialog)> end;
    };
    // Each way has to give 0. The 3 is the thread's exit code and must not turn up as the answer.
    const Case cases[] = {
        {"dialog destroyed", [](HWND, HWND dialog) { DestroyWindow(dialog); }},
        {"owner destroyed", [](HWND owner, HWND) { DestroyWindow(owner); }},
        {"thread to quit", [](HWND, HWND) { PostQuitMessage(3); }},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        TestWindow frame({.rect = {0, 0, 200, 200}});
        // The handler that asks is the destroyed window's own.
        TestWindow pane({.parent = frame}, [&](UINT message, WPARAM, LPARAM) -> std::optional<LRESULT> {
            if (message == WM_APP) return Ask(frame);
            if (message == WM_APP + 1) each.end(frame, dialog);
            return {};
        });
        // Waits until Ask runs its loop, since dialog holds the new window only then.
        PostMessageW(pane, WM_APP + 1, 0, 0);
        EXPECT_EQ(SendMessageW(pane, WM_APP, 0, 0), 0);
        EXPECT_FALSE(IsWindow(dialog));
        // After the last case the queue still has the quit message that RunModalDialog posted
        // again.
        PumpMessages();
    }
}

}  // namespace
