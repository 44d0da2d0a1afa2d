/*
 * Runs a dialog in a message loop of its own, nested in whatever handler opened it. RunModalDialog
 * disables the owner, centres and shows the dialog, and dispatches messages until the Dialog
 * object holds a result, the window is gone or a quit message arrives. EndDialog passes the result
 * to that same object, and the loop looks at it between messages.
 */
#include "platform/window/ModalDialog.h"

#include <algorithm>

#include "platform/window/Dialog.h"
#include "platform/window/DialogKeys.h"
#include "platform/window/Screen.h"
#include "platform/window/SystemValues.h"
#include "platform/window/Timer.h"

namespace {

std::shared_ptr<Dialog> DialogOf(HWND window) {
    return std::dynamic_pointer_cast<Dialog>(ControlOf(window));
}

// Disables a window unless somebody else has done so already.
class DisabledOwner {
public:
    // EnableWindow returns nonzero for a window that was disabled before. owner_ is then null, so
    // an owner that an outer dialog has disabled stays that way when this one ends.
    explicit DisabledOwner(HWND owner) : owner_(owner && !EnableWindow(owner, FALSE) ? owner : nullptr) {}
    ~DisabledOwner() {
        if (owner_) EnableWindow(owner_, TRUE);
    }
    DisabledOwner(const DisabledOwner&) = delete;
    DisabledOwner& operator=(const DisabledOwner&) = delete;

private:
    const HWND owner_;
};

void PutOverOwner(HWND dialog) {
    RECT area;
    SystemParametersInfoW(SPI_GETWORKAREA, 0, &area, 0);
    // Preset, so the dialog is centred in the work area if no owner's rectangle gets filled in.
    RECT around = area;
    GetWindowRect(GetWindow(dialog, GW_OWNER), &around);
    RECT own;
    GetWindowRect(dialog, &own);
    const int width = own.right - own.left;
    const int height = own.bottom - own.top;
    const int left = (around.left + around.right - width) / 2;
    const int top = (around.top + around.bottom - height) / 2;
    // The inner max keeps the upper bound from falling below the lower one, which std::clamp does
    // not allow. A dialog wider than the work area thus starts at its left edge.
    SetWindowPos(dialog, nullptr,
                 std::clamp<int>(left, area.left, std::max<int>(area.right - width, area.left)),
                 std::clamp<int>(top, area.top, std::max<int>(area.bottom - height, area.top)), 0, 0,
                 SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
}

}  // namespace

std::intptr_t RunModalDialog(HWND window) {
    // Holding the object lets the result be read after the window is destroyed.
    const std::shared_ptr<Dialog> dialog = DialogOf(window);
    if (!dialog) return 0;
    {
        const DisabledOwner disabled(GetWindow(window, GW_OWNER));
        LayerTimer screenWatch;
        // Without this check a dialog opened on an unseen screen would end after a second.
        if (TheScreen().IsSeen()) {
            screenWatch.Start(1000, [&] {
                if (!TheScreen().IsSeen()) dialog->End(0);
            });
        }
        PutOverOwner(window);
        ShowWindow(window, SW_SHOW);
        while (IsWindow(window) && !dialog->Result()) {
            MSG message;
            if (!GetMessageW(&message, nullptr, 0, 0)) {
                // The quit message was taken from the queue here, so it is posted again for the
                // outer loop to end too.
                PostQuitMessage(static_cast<int>(message.wParam));
                break;
            }
            if (IsDialogMessageW(window, &message)) continue;
            TranslateMessage(&message);
            DispatchMessageW(&message);
        }
    }
    DestroyWindow(window);  // the focus can go back now that the owner is enabled
    return dialog->Result().value_or(0);
}

BOOL EndDialog(HWND window, std::intptr_t result) {
    const std::shared_ptr<Dialog> dialog = DialogOf(window);
    if (!dialog) return FALSE;
    dialog->End(result);
    return TRUE;
}
