#include "ui/framework/host/FrameWindows.h"

#include <algorithm>

#include "ui/framework/SharedIcons.h"
#include "ui/framework/ToolTipManager.h"
#include "ui/framework/host/KeyboardHook.h"

void CFrameWindows::Create(HWND control, IUIController& controller, ITextResource& texts) {
    Release();
    areThere_ = true;
    CSharedIcons::AddRef();
    hasToolTipHook_ = CToolTipManager::Install();

    navigationArea.SetController(&controller);
    actionArea.SetController(&controller);
    toolbarArea.SetController(&controller);
    statusArea.SetTextProvider(&texts);
    toolbarArea.SetTextProvider(&texts);

    splitter.Create(control, {}, nullptr,
                    WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | WS_CLIPCHILDREN | WS_TABSTOP,
                    WS_EX_CONTROLPARENT | WS_EX_CLIENTEDGE);
    splitter.SetFullDrag(false);
    navigationArea.Create(splitter);
    statusArea.Create(control);
    toolbarArea.Create(control);
    identificationArea.Create(control);
    actionArea.Create(control);

    KeyboardHook::RegisterWindow(this, KeyboardHook::Actions, actionArea);
    KeyboardHook::RegisterWindow(this, KeyboardHook::Navigation, navigationArea);
    KeyboardHook::RegisterWindow(this, KeyboardHook::Identification, identificationArea);
    splitter.SetSplitterPane(SPLIT_PANE_LEFT, navigationArea);
}

void CFrameWindows::Arrange() {
    if (!areThere_) return;
    RECT client;
    GetClientRect(splitter.GetParent(), &client);
    const int width = client.right;
    int rest = client.bottom;
    // Whoever comes first gets what it needs, as far as there is room.
    const auto take = [&rest](int height) {
        const int taken = std::min(height, rest);
        rest -= taken;
        return taken;
    };
    const int status = take(statusArea.GetHeight());
    const int toolbar = take(toolbarArea.IsVisible() ? toolbarArea.GetHeight() : 0);
    const int actions = take(actionArea.IsVisible() ? actionArea.GetHeight() : 0);
    const int identification = take(identificationArea.GetHeight());

    identificationArea.MoveWindow(0, 0, width, identification);
    toolbarArea.MoveWindow(0, identification, width, toolbar);
    splitter.MoveWindow(0, identification + toolbar, width, rest);
    actionArea.MoveWindow(0, identification + toolbar + rest, width, actions);
    statusArea.Move(0, client.bottom - status, width, status, true);
}

void CFrameWindows::Release() {
    if (!std::exchange(areThere_, false)) return;
    for (int pane = 0; pane < KeyboardHook::paneCount; ++pane) KeyboardHook::UnregisterWindow(this, pane);
    if (hasToolTipHook_) CToolTipManager::Uninstall();
    CSharedIcons::Release();
}
