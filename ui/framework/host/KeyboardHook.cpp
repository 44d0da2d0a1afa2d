#include "ui/framework/host/KeyboardHook.h"

#include <algorithm>
#include <array>
#include <map>
#include <utility>

#include "platform/system/Module.h"
#include "platform/system/Thread.h"
#include "platform/window/DialogKeys.h"
#include "platform/window/EditMessages.h"
#include "platform/window/Hook.h"
#include "platform/window/Input.h"
#include "ui/framework/UIMessages.h"

namespace {

constexpr int paneCount = KeyboardHook::paneCount;
using Panes = std::array<HWND, paneCount>;

HHOOK hook = nullptr;

std::map<const void*, Panes>& Owners() {
    static std::map<const void*, Panes> owners;
    return owners;
}

bool IsIn(HWND parent, HWND window) {
    return parent && (window == parent || IsChild(parent, window));
}

// Where Tab enters a pane from before, or from behind; null when nothing there can have the focus.
HWND GetEntry(HWND pane, bool backwards) {
    if (!IsWindowVisible(pane)) return nullptr;
    const HWND stop = GetNextDlgTabItem(pane, nullptr, backwards);
    return IsWindowEnabled(stop) ? stop : nullptr;
}

// The entry of the next pane that has one, looking at each of the others once.
HWND FindNextEntry(const Panes& panes, int from, bool backwards) {
    for (int step = 1; step < paneCount; ++step) {
        const int pane = (from + (backwards ? paneCount - step : step)) % paneCount;
        if (const HWND entry = GetEntry(panes[static_cast<std::size_t>(pane)], backwards)) return entry;
    }
    return nullptr;
}

void ShowFocus() {
    const HWND focus = GetFocus();
    SendMessageW(GetParent(focus), WM_SCROLL_INTO_VIEW, reinterpret_cast<WPARAM>(focus), 0);
}

void MoveFocus(HWND window) {
    SetFocus(window);
    if (SendMessageW(window, WM_GETDLGCODE, 0, 0) & DLGC_HASSETSEL) SendMessageW(window, EM_SETSEL, 0, -1);
    ShowFocus();
}

// The panes are a copy: what moves the focus or calls one of them may end controls, with their entries.
bool HandleKey(const Panes panes, MSG& message) {
    const auto found = std::ranges::find_if(panes, [&](HWND pane) { return IsIn(pane, message.hwnd); });
    const bool isInPane = found != panes.end();
    const bool isTab = message.message == WM_KEYDOWN && message.wParam == VK_TAB;
    if (isTab && GetKeyState(VK_CONTROL) >= 0) {
        const bool backwards = GetKeyState(VK_SHIFT) < 0;
        const int outside = backwards ? 0 : paneCount - 1;
        const int current = isInPane ? static_cast<int>(found - panes.begin()) : outside;
        // The last stop in this direction is where Tab comes in from the other side.
        const HWND last = isInPane ? GetEntry(*found, !backwards) : nullptr;
        const bool leavesPane = !last || IsIn(last, message.hwnd);
        if (const HWND entry = leavesPane ? FindNextEntry(panes, current, backwards) : nullptr) {
            MoveFocus(entry);
            return true;
        }
    }
    if (!isInPane || !IsDialogMessageW(*found, &message)) return false;
    if (isTab) ShowFocus();
    return true;
}

LRESULT Procedure(int code, WPARAM wParam, LPARAM lParam) {
    MSG& message = *reinterpret_cast<MSG*>(lParam);
    constexpr UINT lastKeyMessage = 0x108;
    if (code >= 0 && wParam == PM_REMOVE && message.message >= WM_KEYDOWN &&
        message.message <= lastKeyMessage) {
        // The key may also come to what stands beside the panes: splitter, toolbar, the control itself.
        const auto owner = std::ranges::find_if(Owners(), [&](const auto& candidate) {
            return std::ranges::any_of(candidate.second,
                                       [&](HWND pane) { return IsIn(GetParent(pane), message.hwnd); });
        });
        if (owner != Owners().end() && HandleKey(owner->second, message)) message = {};
    }
    return CallNextHookEx(hook, code, wParam, lParam);
}

}  // namespace

bool KeyboardHook::RegisterWindow(const void* owner, int pane, HWND window) {
    if (pane < 0 || pane >= paneCount) return false;
    if (!hook)
        hook = SetWindowsHookExW(WH_GETMESSAGE, &Procedure, ModuleOfAddress(&hook), GetCurrentThreadId());
    if (!hook) return false;
    Owners()[owner][static_cast<std::size_t>(pane)] = window;
    return true;
}

void KeyboardHook::UnregisterWindow(const void* owner, int pane) {
    const auto found = Owners().find(owner);
    if (pane < 0 || pane >= paneCount || found == Owners().end()) return;
    found->second[static_cast<std::size_t>(pane)] = nullptr;
    if (std::ranges::any_of(found->second, [](HWND window) { return IsWindow(window) != FALSE; })) return;
    Owners().erase(found);
    if (Owners().empty()) UnhookWindowsHookEx(std::exchange(hook, nullptr));
}
