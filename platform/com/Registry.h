#pragma once

#include <string>

#include "platform/com/Bstr.h"
#include "platform/com/Unknown.h"
#include "platform/system/LastError.h"

// The class registry: a tree of keys and values in the memory of the process, filled by the modules' own
// registration (platform/com/RegistryScript.h). A test starts with an empty one.

using HKEY = struct RegistryHandle*;
inline const HKEY HKEY_CLASSES_ROOT = reinterpret_cast<HKEY>(std::uintptr_t{0x80000000});
inline const HKEY HKEY_LOCAL_MACHINE = reinterpret_cast<HKEY>(std::uintptr_t{0x80000002});

inline constexpr DWORD KEY_READ = 0x20019;
inline constexpr DWORD REG_SZ = 1;
inline constexpr DWORD REG_DWORD = 4;

// These return 0 or what went wrong, such as ERROR_FILE_NOT_FOUND. Sizes count bytes; a text has its
// terminator.
LONG RegOpenKeyExW(HKEY key, LPCWSTR subKey, DWORD options, DWORD access, HKEY* opened);
LONG RegQueryValueExW(HKEY key, LPCWSTR name, DWORD* reserved, DWORD* type, BYTE* data, DWORD* size);
LONG RegCloseKey(HKEY key);

HRESULT CLSIDFromProgID(LPCWSTR progId, CLSID* classId);
// The texts of these two are freed by the caller with CoTaskMemFree.
HRESULT ProgIDFromCLSID(REFCLSID classId, LPWSTR* progId);
HRESULT StringFromCLSID(REFCLSID classId, LPWSTR* text);  // braces, upper-case digits
void CoTaskMemFree(void* memory);
