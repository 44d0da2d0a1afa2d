#include "ui/framework/controls/ButtonControl.h"

#include "platform/window/ButtonMessages.h"

void CFdtButtonControl::Create() {
    CreateRow([this](HWND parent, const RECT& place) {
        return CWindowImpl::Create(parent, place, nullptr,
                                   WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | WS_TABSTOP);
    });
}

BOOL CFdtButtonControl::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                             LRESULT& result, DWORD map) {
    const MessageRouter route(this, window, message, wParam, lParam, result);
    return route.ReflectedCommandCode(BN_CLICKED, &CFdtButtonControl::OnClick) ||
           CAtlButtonBase::ProcessWindowMessage(window, message, wParam, lParam, result, map);
}

LRESULT CFdtButtonControl::OnClick(WORD, WORD, HWND, BOOL&) {
    static_cast<void>(SendAction(actionId_, GetTag()));
    return 0;
}
