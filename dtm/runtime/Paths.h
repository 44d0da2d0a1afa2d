#pragma once

#include <string>
#include <string_view>

#include "platform/system/Module.h"

// One backslash between them; an empty folder is ".\".
std::wstring CombinePath(std::wstring_view folder, std::wstring_view name);
// One slash between them, also after an empty left part.
std::wstring CombineWithSlash(std::wstring_view left, std::wstring_view right);

// The folder of the module's file, with a backslash at its end.
std::wstring GetModuleDirectory(HMODULE module);
// The folder of this library. The DTM's configuration files lie beside and below it.
std::wstring GetDtmDirectory();

bool FileExists(const std::wstring& path);  // or a folder
