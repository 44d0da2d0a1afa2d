#include "ui/framework/views/ViewDialog.h"

#include "platform/atl/DialogImpl.h"
#include "platform/window/Resource.h"

namespace {

constexpr DialogTemplate dialogs[] = {
    {.id = emptyViewDialog,
     .width = 230,
     .height = 131,
     .style = WS_CHILD | WS_CLIPSIBLINGS | WS_CLIPCHILDREN,
     .exStyle = WS_EX_CONTROLPARENT},
};
const ModuleResources resources({.dialogs = dialogs});

}  // namespace

HWND CViewDialog::CreateView(HWND parent, LPARAM parameter) {
    const HWND window = CreateOwnWindow([&] { return CreateModuleDialog(dialogId_, parent, parameter); });
    hasWindow_ = window != nullptr;
    return window;
}

void CViewDialog::End() {
    hasEnded_ = true;
    if (hasWindow_) {
        DestroyWindow();
    } else {
        delete this;
    }
}

void CViewDialog::OnFinalMessage(HWND) {
    hasWindow_ = false;
    if (hasEnded_) delete this;
}

BOOL CViewDialog::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                       LRESULT& result, DWORD) {
    const MessageRouter route(this, window, message, wParam, lParam, result);
    return route.Reflect() || route.Message(WM_HELP, &CViewDialog::OnHelp);
}

std::wstring CViewDialog::Translate(const std::wstring& key) const {
    return controller_->GetTextResource()->Translate(key);
}

LRESULT CViewDialog::OnHelp(UINT, WPARAM, LPARAM help, BOOL&) {
    const auto contextId = reinterpret_cast<const HELPINFO*>(help)->dwContextId;
    if (controller_) controller_->ForwardToModel(viewId_, static_cast<DWORD>(contextId));
    return TRUE;
}
