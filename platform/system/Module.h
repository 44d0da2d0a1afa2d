#pragma once

#include <string>

#include "platform/system/Types.h"

// Loaded libraries. "X.dll" in any case finds "X.so" of that name: in the named folder, or for a bare name
// beside the program and then in the system directory.

using FARPROC = void (*)();

HMODULE LoadLibraryW(LPCWSTR path);
BOOL FreeLibrary(HMODULE module);
FARPROC GetProcAddress(HMODULE module, const char* name);

// The module that holds this address of code or data; null when there is none. Takes no reference.
HMODULE ModuleOfAddress(const void* address);

// The file of a module as a Windows path text; null stands for the program.
std::wstring GetModuleFileNameW(HMODULE module);

// The folder in which modules with a bare name are looked for. The host sets it.
std::wstring GetSystemDirectoryW();
void SetSystemDirectory(const std::wstring& folder);
