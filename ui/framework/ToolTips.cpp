#include "ui/framework/ToolTips.h"

#include <utility>

#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/StringUtilities.h"
#include "platform/window/ToolTipMessages.h"
#include "ui/framework/GlobalUtilities.h"
#include "ui/framework/ToolTipManager.h"

namespace {

constexpr int maxWidth = 300;  // of a line

// The system draws balloons since version 5 of its browser.
bool HasBalloons() {
    const std::wstring version = CGlobalUtilities::ReadRegistryString(
        HKEY_LOCAL_MACHINE, L"SOFTWARE\\Microsoft\\Internet Explorer", L"Version");
    return CGlobalUtilities::ToULong(CStringUtilities::GetBeforeFirst(version, L".")) >= 5;
}

}  // namespace

void CToolTips::Create(HWND owner) {
    owner_ = owner;
    toolTip_ = CreateWindowExW(0, L"tooltips_class32", nullptr, HasBalloons() ? TTS_BALLOON : 0, 0, 0, 0, 0,
                               owner, nullptr, nullptr, nullptr);
    SendMessageW(toolTip_, TTM_ACTIVATE, TRUE, 0);
    SendMessageW(toolTip_, TTM_SETMAXTIPWIDTH, 0, maxWidth);
}

void CToolTips::Destroy() {
    Hide();
    DestroyWindow(std::exchange(toolTip_, nullptr));
}

void CToolTips::Show() {
    CToolTipManager::Add(owner_, toolTip_);
}

void CToolTips::Hide() {
    CToolTipManager::Remove(toolTip_);
}

void CToolTips::Add(HWND window, const std::wstring& text) {
    if (!IsWindow(window)) return;
    Remove(window);
    TTTOOLINFOW tool;
    tool.uFlags = TTF_IDISHWND;
    tool.hwnd = GetParent(window);
    tool.uId = reinterpret_cast<std::uintptr_t>(window);
    tool.lpszText = text.c_str();
    SendMessageW(toolTip_, TTM_ADDTOOLW, 0, reinterpret_cast<LPARAM>(&tool));
}

void CToolTips::Remove(HWND window) {
    TTTOOLINFOW tool;
    tool.uFlags = TTF_IDISHWND;
    tool.hwnd = GetParent(window);
    tool.uId = reinterpret_cast<std::uintptr_t>(window);
    SendMessageW(toolTip_, TTM_DELTOOLW, 0, reinterpret_cast<LPARAM>(&tool));
}
