// The functions of File.h that look through folders, find the user's or create one.

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <dirent.h>
#include <memory>
#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>
#include <vector>

#include "platform/system/File.h"
#include "platform/system/Text.h"

namespace {

// The entries that match a pattern, taken when the search began.
class Search : public HandleObject {
public:
    explicit Search(std::vector<WIN32_FIND_DATAW> entries) : entries_(std::move(entries)) {}

    bool Next(WIN32_FIND_DATAW& data) {
        if (next_ == entries_.size()) return false;
        data = entries_[next_++];
        return true;
    }

private:
    const std::vector<WIN32_FIND_DATAW> entries_;
    std::size_t next_ = 0;
};

// Both in one letter case; "*" stands for any characters, "?" for one.
bool MatchesPattern(const std::wstring& name, const std::wstring& pattern) {
    if (pattern == L"*.*") return true;
    std::size_t n = 0;
    std::size_t p = 0;
    std::size_t star = std::wstring::npos;  // the last one, which takes the characters up to `retry`
    std::size_t retry = 0;
    while (n < name.size()) {
        if (p < pattern.size() && pattern[p] == L'*') {
            star = p++;
            retry = n;
        } else if (p < pattern.size() && (pattern[p] == L'?' || pattern[p] == name[n])) {
            ++n;
            ++p;
        } else if (star != std::wstring::npos) {
            p = star + 1;
            n = ++retry;
        } else {
            return false;
        }
    }
    return pattern.find_first_not_of(L'*', p) == std::wstring::npos;
}

}  // namespace

HANDLE FindFirstFileW(LPCWSTR pattern, WIN32_FIND_DATAW* data) {
    const std::wstring path = pattern;
    const std::size_t nameStart = path.find_last_of(L"\\/") + 1;
    const std::wstring folder = nameStart ? path.substr(0, nameStart) : L".\\";
    const std::wstring wanted = ToUpper(path.substr(nameStart));

    const std::string native = ToNativePath(folder);
    const std::unique_ptr<DIR, int (*)(DIR*)> listing(opendir(native.c_str()), closedir);
    if (!listing) {
        SetLastError(errno == ENOENT ? ERROR_PATH_NOT_FOUND : ErrorFromErrno(errno, native));
        return INVALID_HANDLE_VALUE;
    }
    std::vector<WIN32_FIND_DATAW> entries;
    while (const dirent* entry = readdir(listing.get())) {
        const std::wstring name = FromUtf8(entry->d_name);
        if (!MatchesPattern(ToUpper(name), wanted)) continue;
        DWORD attributes = GetFileAttributesW((folder + name).c_str());
        // A link that leads nowhere is listed as a file.
        if (attributes == INVALID_FILE_ATTRIBUTES) attributes = FILE_ATTRIBUTE_NORMAL;
        if (entry->d_type == DT_LNK) attributes |= FILE_ATTRIBUTE_REPARSE_POINT;
        entries.push_back({attributes, name});
    }
    std::sort(entries.begin(), entries.end(), [](const WIN32_FIND_DATAW& a, const WIN32_FIND_DATAW& b) {
        const int order = _wcsicmp(a.cFileName.c_str(), b.cFileName.c_str());
        return order != 0 ? order < 0 : a.cFileName < b.cFileName;
    });

    const auto search = std::make_shared<Search>(std::move(entries));
    if (!search->Next(*data)) {
        SetLastError(ERROR_FILE_NOT_FOUND);
        return INVALID_HANDLE_VALUE;
    }
    return NewHandle(search);
}

BOOL FindNextFileW(HANDLE find, WIN32_FIND_DATAW* data) {
    const auto search = ObjectOf<Search>(find);
    if (!search) return FALSE;
    if (search->Next(*data)) return TRUE;
    SetLastError(ERROR_NO_MORE_FILES);
    return FALSE;
}

BOOL FindClose(HANDLE find) {
    return CloseHandle(find);
}

std::wstring GetApplicationDataFolder() {
    const char* folder = std::getenv("XDG_CONFIG_HOME");
    if (folder && folder[0] == '/') return FromNativePath(folder);
    const char* home = std::getenv("HOME");
    if (!home || home[0] != '/') {
        const passwd* user = getpwuid(getuid());
        home = user ? user->pw_dir : nullptr;
    }
    return home && home[0] == '/' ? FromNativePath(std::string(home) + "/.config") : std::wstring();
}

DWORD SHCreateDirectoryExW(HWND, LPCWSTR path, void*) {
    std::string native = ToNativePath(path);
    while (native.size() > 1 && native.back() == '/') native.pop_back();
    if (native.empty()) return ERROR_PATH_NOT_FOUND;
    for (std::size_t end = native.find('/', 1); end != std::string::npos; end = native.find('/', end + 1)) {
        const std::string parent = native.substr(0, end);
        if (mkdir(parent.c_str(), 0777) != 0 && errno != EEXIST) return ErrorFromErrno(errno, parent);
    }
    if (mkdir(native.c_str(), 0777) == 0) return ERROR_SUCCESS;
    return errno == EEXIST ? ERROR_ALREADY_EXISTS : ErrorFromErrno(errno, native);
}
