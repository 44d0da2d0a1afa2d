#include "ui/offline/HandleQuota.h"

#include <optional>

#include "platform/com/Registry.h"
#include "platform/system/File.h"
#include "platform/window/SystemValues.h"

namespace {

constexpr wchar_t quotaKey[] = L"SOFTWARE\\Microsoft\\Windows NT\\CurrentVersion\\Windows";
constexpr std::uint64_t smallestRest = 5;  // percent

std::optional<DWORD> ReadWindowsQuotaValue(LPCWSTR keyPath, LPCWSTR valueName) {
    HKEY key = nullptr;
    if (RegOpenKeyExW(HKEY_LOCAL_MACHINE, keyPath, 0, KEY_READ, &key) != 0) return std::nullopt;
    DWORD value = 0;
    DWORD size = sizeof value;
    const LONG result =
        RegQueryValueExW(key, valueName, nullptr, nullptr, reinterpret_cast<BYTE*>(&value), &size);
    RegCloseKey(key);
    return result == 0 && value != 0 ? std::optional(value) : std::nullopt;
}

bool IsShort(DWORD kind, DWORD quota) {
    const std::uint64_t used = std::uint64_t{GetGuiResources(GetCurrentProcess(), kind)} * 100 / quota;
    return used + smallestRest > 100;
}

}  // namespace

bool AreHandlesShort() {
    const std::optional<DWORD> drawing = ReadWindowsQuotaValue(quotaKey, L"GDIProcessHandleQuota");
    const std::optional<DWORD> windows = ReadWindowsQuotaValue(quotaKey, L"USERProcessHandleQuota");
    return drawing && windows && (IsShort(GR_GDIOBJECTS, *drawing) || IsShort(GR_USEROBJECTS, *windows));
}
