#include "platform/system/Module.h"

#include <dlfcn.h>
#include <link.h>
#include <map>
#include <memory>
#include <mutex>
#include <unistd.h>
#include <utility>
#include <vector>

#include "platform/system/DebugOutput.h"
#include "platform/system/File.h"
#include "platform/system/LastError.h"
#include "platform/system/NeverDestroyed.h"
#include "platform/system/Path.h"
#include "platform/system/Text.h"

namespace {

// The lock guards the members only; no other lock is taken inside it.
struct Modules {
    std::mutex lock;
    std::multimap<HMODULE, void*> loaded;  // what LoadLibraryW has opened, once for each call
    std::map<HMODULE, std::unique_ptr<const std::string>> data;
    std::wstring systemDirectory;
};

Modules& AllModules() {
    static NeverDestroyed<Modules> modules;
    return *modules;
}

std::string ProgramFile() {
    std::string file(4096, '\0');
    const ssize_t length = readlink("/proc/self/exe", file.data(), file.size());
    file.resize(length > 0 ? static_cast<std::size_t>(length) : 0);
    return file;
}

// The native file of the module that holds the address. Empty when there is none, and for the program.
struct ModuleFile {
    HMODULE module = nullptr;
    std::string file;
};

ModuleFile FileOfAddress(const void* address) {
    Dl_info info{};
    link_map* map = nullptr;
    if (!address || !dladdr1(address, &info, reinterpret_cast<void**>(&map), RTLD_DL_LINKMAP) || !map)
        return {};
    return {reinterpret_cast<HMODULE>(info.dli_fbase), map->l_name};
}

// The library that holds the address, opened once more; null when there is none.
void* OpenAgain(const void* address) {
    const ModuleFile found = FileOfAddress(address);
    if (!found.module) return nullptr;
    return dlopen(found.file.empty() ? nullptr : found.file.c_str(), RTLD_LAZY | RTLD_NOLOAD);
}

std::wstring FolderOf(const std::wstring& path) {
    return path.substr(0, path.find_last_of(L"\\/") + 1);
}

// Where a library is looked for.
std::vector<std::wstring> Places(const std::wstring& path) {
    if (path.find_last_of(L"\\/:") != std::wstring::npos) return {path};
    return {FolderOf(GetModuleFileNameW(nullptr)) + path, GetSystemDirectoryW() + L"\\" + path};
}

std::vector<std::wstring> Candidates(std::wstring path) {
    const std::size_t name =
        path.find_last_of(L"\\/:") == std::wstring::npos ? 0 : path.find_last_of(L"\\/:") + 1;
    const std::size_t dot = path.find(L'.', name) == std::wstring::npos ? path.size() : path.rfind(L'.');
    const std::wstring extension = ToLower(std::wstring_view(path).substr(dot));
    if (extension == L".dll") path.resize(dot);
    if (extension != L".so") path += L".so";
    return Places(path);
}

}  // namespace

HMODULE LoadLibraryW(LPCWSTR path) {
    for (const std::wstring& candidate : Candidates(path ? path : L"")) {
        const std::string file = ToNativePath(candidate);
        if (access(file.c_str(), F_OK) != 0) continue;
        void* library = dlopen(file.c_str(), RTLD_NOW | RTLD_LOCAL);
        if (!library) {
            OutputDebugStringW((FromUtf8(dlerror()) + L"\n").c_str());
            break;
        }
        link_map* map = nullptr;
        dlinfo(library, RTLD_DI_LINKMAP, &map);
        const HMODULE module = ModuleOfAddress(map->l_ld);
        Modules& modules = AllModules();
        std::lock_guard guard(modules.lock);
        modules.loaded.emplace(module, library);
        return module;
    }
    SetLastError(ERROR_MOD_NOT_FOUND);
    return nullptr;
}

HMODULE LoadLibraryExW(LPCWSTR path, HANDLE, DWORD flags) {
    if (!(flags & LOAD_LIBRARY_AS_DATAFILE)) return LoadLibraryW(path);
    auto data = std::make_unique<std::string>();
    for (const std::wstring& place : Places(path ? path : L"")) {
        if (ReadWholeFile(place, *data) != 0) continue;
        const auto library = reinterpret_cast<HMODULE>(data.get());
        Modules& modules = AllModules();
        std::lock_guard guard(modules.lock);
        modules.data.emplace(library, std::move(data));
        return library;
    }
    SetLastError(ERROR_MOD_NOT_FOUND);
    return nullptr;
}

std::string DataOfLibrary(HMODULE library) {
    Modules& modules = AllModules();
    std::lock_guard guard(modules.lock);
    const auto found = modules.data.find(library);
    return found == modules.data.end() ? std::string() : *found->second;
}

BOOL FreeLibrary(HMODULE module) {
    void* library = nullptr;
    {
        Modules& modules = AllModules();
        std::lock_guard guard(modules.lock);
        if (modules.data.erase(module) != 0) return TRUE;
        const auto found = modules.loaded.find(module);
        if (found != modules.loaded.end()) {
            library = found->second;
            modules.loaded.erase(found);
        }
    }
    if (library) return dlclose(library) == 0;
    SetLastError(ERROR_INVALID_HANDLE);
    return FALSE;
}

FARPROC GetProcAddress(HMODULE module, const char* name) {
    void* library = OpenAgain(module);
    if (!library) {
        SetLastError(ERROR_INVALID_HANDLE);
        return nullptr;
    }
    // A name of another library that this one uses does not count.
    void* address = dlsym(library, name);
    if (address && ModuleOfAddress(address) != module) address = nullptr;
    dlclose(library);
    if (!address) SetLastError(ERROR_PROC_NOT_FOUND);
    return reinterpret_cast<FARPROC>(address);
}

HMODULE ModuleOfAddress(const void* address) {
    return FileOfAddress(address).module;
}

ModuleReference::ModuleReference(const void* address) : library_(OpenAgain(address)) {}

ModuleReference::ModuleReference(ModuleReference&& other) noexcept
    : library_(std::exchange(other.library_, nullptr)) {}

ModuleReference::~ModuleReference() {
    if (library_) dlclose(library_);
}

std::wstring GetModuleFileNameW(HMODULE module) {
    if (!module) return FromNativePath(ProgramFile());
    const ModuleFile found = FileOfAddress(module);
    if (!found.module) {
        SetLastError(ERROR_MOD_NOT_FOUND);
        return {};
    }
    return found.file.empty() ? FromNativePath(ProgramFile()) : GetFullPathNameW(FromNativePath(found.file));
}

std::wstring GetSystemDirectoryW() {
    {
        Modules& modules = AllModules();
        std::lock_guard guard(modules.lock);
        if (!modules.systemDirectory.empty()) return modules.systemDirectory;
    }
    std::wstring folder = FolderOf(GetModuleFileNameW(nullptr));
    while (folder.size() > 3 && folder.back() == L'\\') folder.pop_back();
    return folder;
}

void SetSystemDirectory(const std::wstring& folder) {
    Modules& modules = AllModules();
    std::lock_guard guard(modules.lock);
    modules.systemDirectory = folder;
}
