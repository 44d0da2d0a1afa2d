/*
 * Keeps the table of window classes, keyed by module and lower-case name, and answers lookups in
 * it. The table fills itself with the system's classes on first use; registering and unregistering
 * then change it under its lock. Lookups hand out shared, constant records, so a caller may go on
 * reading one after the lock is released.
 */
#include "platform/window/WindowClass.h"

#include <map>
#include <mutex>

#include "platform/system/NeverDestroyed.h"
#include "platform/system/Text.h"
#include "platform/system/Wait.h"
#include "platform/window/Input.h"
#include "platform/window/SystemClasses.h"

namespace {

using ClassKey = std::pair<HINSTANCE, std::wstring>;  // no instance: the system's classes

// The lock guards the table; nothing is locked inside it.
struct ClassTable {
    std::mutex lock;
    std::map<ClassKey, std::shared_ptr<const WindowClass>> classes;
    // Counted up before it is given out, so the first class registered gets 0xC001.
    ATOM lastAtom = 0xC000;

    ClassTable() {
        for (const SystemClass& system : SystemClasses()) {
            Add({.style = system.style | CS_GLOBALCLASS,
                 .lpfnWndProc = system.procedure,
                 .hCursor = system.holdsText ? LoadCursorW(nullptr, IDC_IBEAM) : nullptr,
                 .lpszClassName = system.name});
        }
    }

    bool Add(const WNDCLASSEXW& description) {
        // A global class is filed under the null instance, whichever module registers it;
        // FindWindowClass looks there second.
        const HINSTANCE owner = description.style & CS_GLOBALCLASS ? nullptr : description.hInstance;
        auto added = std::make_shared<WindowClass>(WindowClass{description.lpszClassName, description});
        // The caller's strings may be gone after the call, so their pointers are not kept; the
        // name lives on in the record's own string.
        added->description.lpszClassName = nullptr;
        added->description.lpszMenuName = nullptr;
        // emplace leaves an existing entry alone and answers false, so a second class of the same
        // name and owner is refused and does not replace the first.
        return classes.emplace(ClassKey(owner, ToLower(description.lpszClassName)), std::move(added)).second;
    }
};

ClassTable& Classes() {
    static NeverDestroyed<ClassTable> table;
    return *table;
}

constexpr DWORD ERROR_CLASS_ALREADY_EXISTS = 1410;
constexpr DWORD ERROR_CLASS_DOES_NOT_EXIST = 1411;

}  // namespace

std::shared_ptr<const WindowClass> FindWindowClass(HINSTANCE instance, LPCWSTR name) {
    if (!name) return nullptr;
    const std::wstring key = ToLower(name);
    ClassTable& table = Classes();
    std::lock_guard guard(table.lock);
    auto found = table.classes.find({instance, key});
    if (found == table.classes.end()) found = table.classes.find({nullptr, key});
    return found == table.classes.end() ? nullptr : found->second;
}

ATOM RegisterClassExW(const WNDCLASSEXW* windowClass) {
    if (!windowClass || !windowClass->lpfnWndProc || !windowClass->lpszClassName) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return 0;
    }
    ClassTable& table = Classes();
    std::lock_guard guard(table.lock);
    if (!table.Add(*windowClass)) {
        SetLastError(ERROR_CLASS_ALREADY_EXISTS);
        return 0;
    }
    return ++table.lastAtom;
}

BOOL UnregisterClassW(LPCWSTR name, HINSTANCE instance) {
    ClassTable& table = Classes();
    std::lock_guard guard(table.lock);
    if (name && table.classes.erase({instance, ToLower(name)}) != 0) return TRUE;
    SetLastError(ERROR_CLASS_DOES_NOT_EXIST);
    return FALSE;
}

BOOL GetClassInfoExW(HINSTANCE instance, LPCWSTR name, WNDCLASSEXW* windowClass) {
    const auto found = FindWindowClass(instance, name);
    if (!found || !windowClass) {
        SetLastError(ERROR_CLASS_DOES_NOT_EXIST);
        return FALSE;
    }
    *windowClass = found->description;
    // The stored description has no name pointer, so the caller gets back the one it passed in.
    windowClass->lpszClassName = name;
    return TRUE;
}
