#pragma once

#include <string>
#include <vector>

#include "platform/window/FileDialog.h"

// What a file dialog looks at and how it reads what the user types, without any window.
class FileChoice {
public:
    struct Filter {
        std::wstring name;
        std::wstring pattern;
    };

    FileChoice(const OPENFILENAMEW& dialog, bool save);

    bool save;
    std::wstring name;            // at the start, without a folder
    std::wstring folder;          // exists and ends with "\"
    std::vector<Filter> filters;  // never empty
    std::size_t filter = 0;

    // The folders in the folder, which end with "\", and then the files that the filter lets through.
    std::vector<std::wstring> Entries() const;
    // The whole path that a typed text means, with its extension.
    std::wstring PathOf(const std::wstring& typed) const;

private:
    std::wstring DefaultExtension() const;  // with its dot
    bool HasKnownExtension(const std::wstring& path) const;

    const LPCWSTR defaultExtension_;
};

bool IsFolder(const std::wstring& path);
bool IsFileName(const std::wstring& name);  // whether a file could have it
std::wstring NameOf(const std::wstring& path);
std::wstring FolderOf(const std::wstring& path);  // with its "\"; empty for a bare name
