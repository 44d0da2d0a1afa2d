#include "dtm/runtime/Paths.h"

#include "platform/system/File.h"

namespace {

std::wstring Join(std::wstring_view left, wchar_t separator, std::wstring_view right) {
    std::wstring path(left);
    if (!path.ends_with(separator)) path += separator;
    return path.append(right);
}

}  // namespace

std::wstring CombinePath(std::wstring_view folder, std::wstring_view name) {
    return Join(folder.empty() ? L"." : folder, L'\\', name);
}

std::wstring CombineWithSlash(std::wstring_view left, std::wstring_view right) {
    return Join(left, L'/', right);
}

std::wstring GetModuleDirectory(HMODULE module) {
    const std::wstring file = GetFullPathNameW(GetModuleFileNameW(module));
    return file.substr(0, file.rfind(L'\\') + 1);
}

std::wstring GetDtmDirectory() {
    return GetModuleDirectory(ModuleOfAddress(reinterpret_cast<const void*>(&GetDtmDirectory)));
}

bool FileExists(const std::wstring& path) {
    return GetFileAttributesW(path.c_str()) != INVALID_FILE_ATTRIBUTES;
}
