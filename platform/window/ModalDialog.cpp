#include "platform/window/ModalDialog.h"

#include "platform/window/Dialog.h"
#include "platform/window/DialogKeys.h"

namespace {

std::shared_ptr<Dialog> DialogOf(HWND window) {
    return std::dynamic_pointer_cast<Dialog>(ControlOf(window));
}

// Disables a window unless somebody else has done so already.
class DisabledOwner {
public:
    explicit DisabledOwner(HWND owner) : owner_(owner && !EnableWindow(owner, FALSE) ? owner : nullptr) {}
    ~DisabledOwner() {
        if (owner_) EnableWindow(owner_, TRUE);
    }
    DisabledOwner(const DisabledOwner&) = delete;
    DisabledOwner& operator=(const DisabledOwner&) = delete;

private:
    const HWND owner_;
};

}  // namespace

std::intptr_t RunModalDialog(HWND window) {
    const std::shared_ptr<Dialog> dialog = DialogOf(window);
    if (!dialog) return 0;
    {
        const DisabledOwner disabled(GetWindow(window, GW_OWNER));
        ShowWindow(window, SW_SHOW);
        while (IsWindow(window) && !dialog->Result()) {
            MSG message;
            if (!GetMessageW(&message, nullptr, 0, 0)) {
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
