#pragma once

#include <string>

class CDirectoryHelper {
public:
    static std::wstring GetModuleFolder();  // of the DTM's library, with a backslash at its end
    // A path without drive lies below the library's folder.
    static std::wstring MakeAbsolutePath(const std::wstring& path);
};
