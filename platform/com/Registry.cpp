/*
 * Offers the Windows registry and class id functions on top of the shared RegistryTree. A handle
 * is only a number that stands for a path in AllOpenKeys; opening a key adds a pair, closing
 * removes it, and queries turn the handle into its path before they ask the tree. The class id
 * functions need no handle and look up fixed paths below HKEY_CLASSES_ROOT.
 */
#include "platform/com/Registry.h"

#include <cstdlib>
#include <cstring>
#include <map>
#include <mutex>

#include "platform/com/RegistryTree.h"
#include "platform/system/NeverDestroyed.h"

using com::RegistryTree;

namespace {

struct OpenKeys {
    std::mutex lock;  // guards the members below; no other lock is taken inside it
    std::map<HKEY, std::wstring> paths{{HKEY_CLASSES_ROOT, L"HKEY_CLASSES_ROOT"},
                                       {HKEY_LOCAL_MACHINE, L"HKEY_LOCAL_MACHINE"}};
    // Not lowered when a key is closed, so a closed handle does not come to mean the next key that
    // is opened.
    std::uintptr_t lastHandle = 0;
};

OpenKeys& AllOpenKeys() {
    static NeverDestroyed<OpenKeys> keys;
    return *keys;
}

// Empty for a handle that is not open.
std::wstring PathOf(HKEY key) {
    OpenKeys& keys = AllOpenKeys();
    const std::lock_guard guard(keys.lock);
    const auto found = keys.paths.find(key);
    return found == keys.paths.end() ? std::wstring() : found->second;
}

std::wstring ClassKey(REFCLSID classId) {
    return L"HKEY_CLASSES_ROOT\\CLSID\\" + GuidToText(classId);
}

// The size includes the terminator. The memory comes from malloc because CoTaskMemFree gives it to
// free; change both together.
HRESULT ReturnText(const std::wstring& text, LPWSTR* result) {
    const std::size_t size = (text.size() + 1) * sizeof(wchar_t);
    *result = static_cast<LPWSTR>(std::malloc(size));
    if (!*result) return E_OUTOFMEMORY;
    std::memcpy(*result, text.c_str(), size);
    return S_OK;
}

}  // namespace

LONG RegOpenKeyExW(HKEY key, LPCWSTR subKey, DWORD, DWORD, HKEY* opened) {
    if (!opened) return ERROR_INVALID_PARAMETER;
    *opened = nullptr;
    // PathOf returns a copy and lets its lock go, so the tree is asked below without holding it.
    std::wstring path = PathOf(key);
    if (path.empty()) return ERROR_INVALID_HANDLE;
    // A null or empty subKey gives a second handle to the same key, to be closed on its own.
    if (subKey && *subKey) {
        path += L'\\';
        path += subKey;
        if (!RegistryTree::Shared().HasKey(path)) return ERROR_FILE_NOT_FOUND;
    }
    OpenKeys& keys = AllOpenKeys();
    const std::lock_guard guard(keys.lock);
    *opened = reinterpret_cast<HKEY>(++keys.lastHandle);
    keys.paths.emplace(*opened, path);
    return ERROR_SUCCESS;
}

// Passing no data asks for the type and size only. A null name means the key's default value.
LONG RegQueryValueExW(HKEY key, LPCWSTR name, DWORD*, DWORD* type, BYTE* data, DWORD* size) {
    if (data && !size) return ERROR_INVALID_PARAMETER;
    const std::wstring path = PathOf(key);
    if (path.empty()) return ERROR_INVALID_HANDLE;
    const auto value = RegistryTree::Shared().Find(path, name ? name : L"");
    if (!value) return ERROR_FILE_NOT_FOUND;

    const std::wstring* text = std::get_if<std::wstring>(&*value);
    const void* source = text ? static_cast<const void*>(text->c_str()) : std::get_if<DWORD>(&*value);
    const auto needed = static_cast<DWORD>(text ? (text->size() + 1) * sizeof(wchar_t) : sizeof(DWORD));
    if (type) *type = text ? REG_SZ : REG_DWORD;
    if (!size) return ERROR_SUCCESS;
    // The needed size is reported even when the room is too small. With a two-byte wchar_t, the
    // text "ab" needs 6 bytes: a caller with room for 4 gets ERROR_MORE_DATA, a size of 6 and an
    // untouched buffer.
    const DWORD room = std::exchange(*size, needed);
    if (!data) return ERROR_SUCCESS;
    if (room < needed) return ERROR_MORE_DATA;
    std::memcpy(data, source, needed);
    return ERROR_SUCCESS;
}

LONG RegCloseKey(HKEY key) {
    // The two roots stay in the map for good; closing them succeeds and does nothing.
    if (key == HKEY_CLASSES_ROOT || key == HKEY_LOCAL_MACHINE) return ERROR_SUCCESS;
    OpenKeys& keys = AllOpenKeys();
    const std::lock_guard guard(keys.lock);
    // Closing a handle twice finds nothing to erase the second time and reports an invalid handle.
    return keys.paths.erase(key) ? ERROR_SUCCESS : static_cast<LONG>(ERROR_INVALID_HANDLE);
}

HRESULT CLSIDFromProgID(LPCWSTR progId, CLSID* classId) {
    if (!progId || !classId) return E_INVALIDARG;
    *classId = GUID_NULL;
    const std::wstring key = std::wstring(L"HKEY_CLASSES_ROOT\\") + progId + L"\\CLSID";
    // Whatever does not parse as a GUID gives CO_E_CLASSSTRING, and classId has been cleared
    // beforehand.
    return GuidFromText(RegistryTree::Shared().FindText(key).c_str(), *classId) ? S_OK : CO_E_CLASSSTRING;
}

HRESULT ProgIDFromCLSID(REFCLSID classId, LPWSTR* progId) {
    if (!progId) return E_INVALIDARG;
    *progId = nullptr;
    const std::wstring text = RegistryTree::Shared().FindText(ClassKey(classId) + L"\\ProgID");
    // An empty text counts as a class without a ProgID.
    return text.empty() ? REGDB_E_CLASSNOTREG : ReturnText(text, progId);
}

HRESULT StringFromCLSID(REFCLSID classId, LPWSTR* text) {
    if (!text) return E_INVALIDARG;
    return ReturnText(GuidToText(classId), text);
}

void CoTaskMemFree(void* memory) {
    std::free(memory);
}
