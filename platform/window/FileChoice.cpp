/*
 * Works out the start folder, name and filter of a file dialog from the caller's structure, lists
 * what a folder holds, and turns typed text into a whole path. The constructor settles the state;
 * the dialog may then change folder and filter, and the listing and the path follow those values.
 * The folder must keep its final backslash, because patterns and typed names are simply appended
 * to it.
 */
#include "platform/window/FileChoice.h"

#include <algorithm>

#include "platform/system/File.h"
#include "platform/system/Text.h"

namespace {

std::size_t StartOfName(const std::wstring& path) {
    return path.find_last_of(L"\\/") + 1;  // 0 without a separator
}

bool IsAbsolute(const std::wstring& path) {
    return path.starts_with(L'\\') || path.starts_with(L'/') || path.find(L':') == 1;
}

std::wstring NearestFolder(const std::wstring& wanted) {
    std::wstring folder = GetFullPathNameW(wanted.empty() ? L"." : wanted);
    if (!folder.ends_with(L'\\')) folder += L'\\';
    // With "C:\a\b\" missing, the last backslash is dropped and the rest cut back to "C:\a\", and
    // so on. At three characters, as in "C:\", it stops even if that is no folder.
    while (!IsFolder(folder) && folder.size() > 3) {
        folder.pop_back();
        folder.resize(StartOfName(folder));
    }
    return folder.empty() ? L"C:\\" : folder;
}

std::vector<FileChoice::Filter> ReadFilters(LPCWSTR text) {
    std::vector<FileChoice::Filter> filters;
    while (text && *text) {
        const std::wstring name = text;
        text += name.size() + 1;
        const std::wstring pattern = text;
        // A name without a pattern ends the list and is dropped.
        if (pattern.empty()) break;
        text += pattern.size() + 1;
        filters.push_back({name, pattern});
    }
    if (filters.empty()) filters.push_back({L"All Files (*.*)", L"*.*"});
    return filters;
}

// Empty when the pattern allows several.
std::wstring ExtensionOf(const std::wstring& pattern) {
    // Without a dot, rfind gives npos, which is cut to the size and leaves an empty extension.
    // "*.csv" gives ".csv"; "*.*" gives ".*" and so nothing.
    const std::wstring extension = pattern.substr(std::min(pattern.rfind(L'.'), pattern.size()));
    return extension.find_first_of(L"*?") == std::wstring::npos ? extension : L"";
}

void AddEntries(const std::wstring& pattern, bool folders, std::vector<std::wstring>& names) {
    WIN32_FIND_DATAW entry;
    const HANDLE search = FindFirstFileW(pattern.c_str(), &entry);
    if (search == INVALID_HANDLE_VALUE) return;
    do {
        const bool isFolder = entry.dwFileAttributes & FILE_ATTRIBUTE_DIRECTORY;
        // Skips "." and "..", and with them other names that start with a dot.
        if (isFolder == folders && !entry.cFileName.starts_with(L'.'))
            names.push_back(entry.cFileName + (isFolder ? L"\\" : L""));
    } while (FindNextFileW(search, &entry));
    FindClose(search);
}

}  // namespace

bool IsFolder(const std::wstring& path) {
    const DWORD attributes = GetFileAttributesW(path.c_str());
    return attributes != INVALID_FILE_ATTRIBUTES && attributes & FILE_ATTRIBUTE_DIRECTORY;
}

bool IsFileName(const std::wstring& name) {
    const bool hasStrange = std::ranges::any_of(name, [](wchar_t c) {
        return c < L' ' || std::wstring_view(L"<>:\"|?*\\/").find(c) != std::wstring_view::npos;
    });
    // Names of dots and spaces alone, such as "..", are refused.
    return !name.empty() && !hasStrange && name.find_first_not_of(L". ") != std::wstring::npos;
}

std::wstring NameOf(const std::wstring& path) {
    return path.substr(StartOfName(path));
}

std::wstring FolderOf(const std::wstring& path) {
    return path.substr(0, StartOfName(path));
}

// Filters are copied, but of the default extension only the pointer is kept, so the caller's text
// must outlive this object.
FileChoice::FileChoice(const OPENFILENAMEW& dialog, bool saves)
    : save(saves), filters(ReadFilters(dialog.lpstrFilter)), defaultExtension_(dialog.lpstrDefExt) {
    const std::wstring start = dialog.lpstrFile ? dialog.lpstrFile : L"";
    const std::wstring initial = dialog.lpstrInitialDir ? dialog.lpstrInitialDir : L"";
    name = NameOf(start);
    folder = NearestFolder(FolderOf(start).empty() ? initial : FolderOf(start));
    // An index of 0 or beyond the list leaves the first filter chosen.
    if (dialog.nFilterIndex > 0 && dialog.nFilterIndex <= filters.size()) filter = dialog.nFilterIndex - 1;
}

std::vector<std::wstring> FileChoice::Entries() const {
    std::vector<std::wstring> names;
    AddEntries(folder + L"*.*", true, names);
    AddEntries(folder + filters[filter].pattern, false, names);
    return names;
}

std::wstring FileChoice::PathOf(const std::wstring& typed) const {
    const std::wstring path = GetFullPathNameW(IsAbsolute(typed) ? typed : folder + typed);
    // With the default "txt", "v1.2" becomes "v1.2.txt", while "a.TXT" stays. When opening, a file
    // that exists exactly as typed is taken without an extension added.
    const bool isComplete = NameOf(path).empty() || IsFolder(path) || HasKnownExtension(path) ||
                            (!save && GetFileAttributesW(path.c_str()) != INVALID_FILE_ATTRIBUTES);
    return isComplete ? path : path + DefaultExtension();
}

// A dot alone does not tell: names have numbers and dates in them.
bool FileChoice::HasKnownExtension(const std::wstring& path) const {
    const std::wstring name = ToLower(path);
    const auto isItsOwn = [&](const std::wstring& extension) {
        return !extension.empty() && name.ends_with(ToLower(extension));
    };
    return isItsOwn(DefaultExtension()) || std::ranges::any_of(filters, isItsOwn, [](const Filter& kind) {
               return ExtensionOf(kind.pattern);
           });
}

std::wstring FileChoice::DefaultExtension() const {
    if (!defaultExtension_) return {};
    if (*defaultExtension_) return L'.' + std::wstring(defaultExtension_);
    return ExtensionOf(filters[filter].pattern);
}
