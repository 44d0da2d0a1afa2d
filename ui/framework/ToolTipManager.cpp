#include "ui/framework/ToolTipManager.h"

#include <map>
#include <utility>

#include "platform/system/Module.h"
#include "platform/system/Thread.h"
#include "platform/window/Hook.h"
#include "platform/window/ToolTipMessages.h"

namespace {

HHOOK hook = nullptr;
int users = 0;

std::map<HWND, HWND>& Windows() {  // by their tool-tip controls
    static std::map<HWND, HWND> windows;
    return windows;
}

void Relay(const MSG& message) {
    for (const auto& [toolTip, window] : Windows()) {
        if (!IsWindow(window) || !IsChild(window, message.hwnd)) continue;
        SendMessageW(toolTip, TTM_RELAYEVENT, 0, reinterpret_cast<LPARAM>(&message));
        return;  // the map may be another one now
    }
}

LRESULT Procedure(int code, WPARAM wParam, LPARAM lParam) {
    const MSG& message = *reinterpret_cast<const MSG*>(lParam);
    const bool isTaken = code >= 0 && wParam == PM_REMOVE;
    if (isTaken && message.message >= WM_MOUSEFIRST && message.message <= WM_MOUSELAST) Relay(message);
    return CallNextHookEx(hook, code, wParam, lParam);
}

}  // namespace

bool CToolTipManager::Install() {
    if (!hook)
        hook = SetWindowsHookExW(WH_GETMESSAGE, &Procedure, ModuleOfAddress(&hook), GetCurrentThreadId());
    if (hook) ++users;
    return hook != nullptr;
}

void CToolTipManager::Uninstall() {
    if (users == 0 || --users > 0) return;
    UnhookWindowsHookEx(std::exchange(hook, nullptr));
    Windows().clear();
}

bool CToolTipManager::Add(HWND window, HWND toolTip) {
    return Windows().emplace(toolTip, window).second;
}

bool CToolTipManager::Remove(HWND toolTip) {
    return Windows().erase(toolTip) > 0;
}
