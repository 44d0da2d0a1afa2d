#include "platform/system/Path.h"

#include <dirent.h>
#include <filesystem>
#include <memory>
#include <sys/stat.h>
#include <vector>

#include "platform/system/Text.h"

namespace {

bool IsSeparator(wchar_t c) {
    return c == L'\\' || c == L'/';
}

bool IsOnDriveC(const std::wstring& path) {
    return path.size() >= 2 && (path[0] == L'C' || path[0] == L'c') && path[1] == L':';
}

void AppendNames(const std::wstring& path, std::size_t start, std::vector<std::wstring>& names) {
    while (start < path.size()) {
        std::size_t end = start;
        while (end < path.size() && !IsSeparator(path[end])) ++end;
        const std::wstring name = path.substr(start, end - start);
        if (name == L"..") {
            if (!names.empty()) names.pop_back();
        } else if (!name.empty() && name != L".") {
            names.push_back(name);
        }
        start = end + 1;
    }
}

// The names of the absolute path, outermost first. Another drive than C is a name that does not exist.
std::vector<std::wstring> NamesOf(const std::wstring& path) {
    const std::size_t start = IsOnDriveC(path) ? 2 : 0;
    const bool otherDrive = start == 0 && path.size() >= 2 && path[1] == L':';
    const bool absolute = otherDrive || (path.size() > start && IsSeparator(path[start]));
    std::vector<std::wstring> names;
    if (!absolute) {
        std::error_code error;
        AppendNames(FromUtf8(std::filesystem::current_path(error).native()), 0, names);
    }
    AppendNames(path, start, names);
    return names;
}

bool Exists(const std::string& native) {
    struct stat status;
    return lstat(native.c_str(), &status) == 0;
}

// The folder's entry of that name in any case, the first in order; empty when there is none.
std::string FindInAnyCase(const std::string& folder, const std::wstring& name) {
    const std::unique_ptr<DIR, int (*)(DIR*)> entries(opendir(folder.c_str()), closedir);
    std::string found;
    if (!entries) return found;
    while (const dirent* entry = readdir(entries.get())) {
        const std::string candidate = entry->d_name;
        if ((found.empty() || candidate < found) &&
            _wcsicmp(FromUtf8(candidate).c_str(), name.c_str()) == 0) {
            found = candidate;
        }
    }
    return found;
}

}  // namespace

std::wstring GetFullPathNameW(const std::wstring& path) {
    if (path.empty()) return {};
    const std::vector<std::wstring> names = NamesOf(path);
    if (names.empty()) return L"C:\\";
    std::wstring full = names[0].size() == 2 && names[0][1] == L':' ? L"" : L"C:";
    for (const std::wstring& name : names) full += (full.empty() ? L"" : L"\\") + name;
    if (IsSeparator(path.back())) full += L'\\';
    return full;
}

std::string ToNativePath(const std::wstring& path) {
    if (path.empty() || path.find(L'\0') != std::wstring::npos) return {};
    const std::vector<std::wstring> names = NamesOf(path);
    std::string written;
    for (const std::wstring& name : names) written += "/" + ToUtf8(name);
    if (names.empty()) return "/";
    if (Exists(written)) return written;

    std::string native;
    bool exists = true;  // below a missing folder nothing needs looking for
    for (const std::wstring& name : names) {
        std::string next = native + "/" + ToUtf8(name);
        if (exists && !Exists(next)) {
            const std::string found = FindInAnyCase(native + "/", name);
            exists = !found.empty();
            if (exists) next = native + "/" + found;
        }
        native = std::move(next);
    }
    return native;
}

std::wstring FromNativePath(const std::string& path) {
    std::wstring text = FromUtf8(path);
    for (wchar_t& c : text) {
        if (c == L'/') c = L'\\';
    }
    return !text.empty() && text[0] == L'\\' ? L"C:" + text : text;
}
