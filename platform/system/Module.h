#pragma once

#include <string>

#include "platform/system/Types.h"

// Loaded libraries. "X.dll" in any case finds "X.so" of that name: in the named folder, or for a bare name
// beside the program and then in the system directory. A module's handle is the address it is loaded at; a
// dead one fails quietly.

using FARPROC = void (*)();

HMODULE LoadLibraryW(LPCWSTR path);
BOOL FreeLibrary(HMODULE module);  // once for each successful call that has loaded it

// Opens a file that holds data only, under its name as it is written.
inline constexpr DWORD LOAD_LIBRARY_AS_DATAFILE = 0x0002;
HMODULE LoadLibraryExW(LPCWSTR path, HANDLE file, DWORD flags);
std::string DataOfLibrary(HMODULE library);  // empty for a library of code
FARPROC GetProcAddress(HMODULE module, const char* name);

// The module that holds this address of code or data; null when there is none. Takes no reference.
HMODULE ModuleOfAddress(const void* address);

// Keeps the module that holds an address loaded for as long as this lives.
class ModuleReference {
public:
    explicit ModuleReference(const void* address);
    ModuleReference(ModuleReference&& other) noexcept;
    ModuleReference& operator=(ModuleReference&&) = delete;
    ~ModuleReference();

private:
    void* library_;
};

// The file of a module as a Windows path text; null stands for the program. Empty for a dead module.
std::wstring GetModuleFileNameW(HMODULE module);

// The folder in which modules with a bare name are looked for. The host sets it; until then it is the
// program's.
std::wstring GetSystemDirectoryW();
void SetSystemDirectory(const std::wstring& folder);
