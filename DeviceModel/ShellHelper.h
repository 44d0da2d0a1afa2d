#pragma once

#include <string>

#include "platform/system/File.h"

class CShellHelper {
public:
    // Of the user; empty on failure.
    static std::wstring GetApplicationDataFolder() { return ::GetApplicationDataFolder(); }
    // With its missing parents. False when it was there already, too.
    static bool CreateDirectoryPath(const std::wstring& path) {
        return SHCreateDirectoryExW(nullptr, path.c_str(), nullptr) == 0;
    }
};
