/*
 * Keeps menus as lists of items in a table behind handles, and shows one as a popup window.
 * TrackPopupMenu works on a copy of the items and runs its own message loop until the popup
 * closes. Then it returns the chosen id or posts it to the owner as WM_COMMAND.
 */
#include "platform/window/Menu.h"

#include <mutex>

#include "platform/system/NeverDestroyed.h"
#include "platform/window/HandleTable.h"
#include "platform/window/Input.h"
#include "platform/window/PopupMenu.h"

namespace {

using Menu = std::vector<MenuItem>;

// The lock guards the table and the menus in it; no other is taken inside.
struct MenuTable {
    std::mutex lock;
    HandleTable<HMENU, Menu> menus{GuiHandleKind::User};
};

MenuTable& Table() {
    static NeverDestroyed<MenuTable> table;
    return *table;
}

}  // namespace

HMENU CreatePopupMenu() {
    MenuTable& table = Table();
    std::lock_guard guard(table.lock);
    return table.menus.Add(std::make_shared<Menu>());
}

BOOL DestroyMenu(HMENU menu) {
    MenuTable& table = Table();
    std::lock_guard guard(table.lock);
    return table.menus.Remove(menu) != nullptr;
}

BOOL AppendMenuW(HMENU handle, UINT flags, std::uintptr_t id, LPCWSTR text) {
    MenuTable& table = Table();
    std::lock_guard guard(table.lock);
    const auto& menu = table.menus.Find(handle);
    if (menu) menu->push_back({flags, static_cast<int>(id), text ? text : L""});
    return menu != nullptr;
}

BOOL TrackPopupMenu(HMENU handle, UINT flags, int x, int y, int, HWND owner, const RECT*) {
    Menu items;
    {
        MenuTable& table = Table();
        std::lock_guard guard(table.lock);
        // Copied so that the lock is free before a window is created and messages are dispatched,
        // as their handlers may call the menu functions, which take it again.
        if (const auto& menu = table.menus.Find(handle)) items = *menu;
    }
    const HWND window =
        items.empty() || !IsWindow(owner)
            ? nullptr
            : CreateWindowExW(WS_EX_NOACTIVATE | WS_EX_TOOLWINDOW, popupMenuClass, nullptr,
                              WS_POPUP | WS_BORDER, 0, 0, 0, 0, owner, nullptr, nullptr, nullptr);
    const auto popup = std::static_pointer_cast<PopupMenu>(ControlOf(window));
    if (!popup) return FALSE;

    {
        const KeyboardCapture keyboard(window);
        popup->Show(std::move(items), {x, y}, flags & TPM_RIGHTBUTTON);
        MSG message;
        while (popup->IsOpen()) {
            if (!GetMessageW(&message, nullptr, 0, 0)) {
                // WM_QUIT ends this loop, but the loop outside needs it as well, so it is posted
                // again.
                PostQuitMessage(static_cast<int>(message.wParam));
                break;
            }
            TranslateMessage(&message);
            DispatchMessageW(&message);
        }
    }
    // The keyboard capture has already ended with its block. `popup` shares ownership of the
    // object, so ChosenId can still be read once the window is gone.
    DestroyWindow(window);
    const int chosen = popup->ChosenId();
    if (flags & TPM_RETURNCMD) return chosen;
    // Posted rather than sent, so the owner handles it from a message loop and not inside this
    // call; 0 stands for no choice.
    if (chosen != 0) PostMessageW(owner, WM_COMMAND, static_cast<WPARAM>(chosen), 0);
    return TRUE;
}
