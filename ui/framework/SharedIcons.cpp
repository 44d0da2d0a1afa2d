#include "ui/framework/SharedIcons.h"

#include <map>
#include <utility>

#include "dtm/runtime/Paths.h"
#include "platform/window/Resource.h"

namespace {

constexpr int lastLibraryIcon = 37;
constexpr int size = 16;

int users = 0;
HMODULE library = nullptr;

std::map<int, HICON>& Icons() {
    static std::map<int, HICON> icons;
    return icons;
}

}  // namespace

void CSharedIcons::AddRef() {
    if (++users > 1) return;
    const std::wstring path = GetModuleDirectory(ModuleOfAddress(&users)) + L"Veltrane.dll";
    library = LoadLibraryExW(path.c_str(), nullptr, LOAD_LIBRARY_AS_DATAFILE);
    if (!library) library = LoadLibraryExW(L"Veltrane.dll", nullptr, LOAD_LIBRARY_AS_DATAFILE);
    if (!library) return;
    for (int id = 1; id <= lastLibraryIcon; ++id) {
        Icons()[id] = static_cast<HICON>(
            LoadImageW(library, MAKEINTRESOURCEW(id), IMAGE_ICON, size, size, LR_DEFAULTCOLOR));
    }
}

void CSharedIcons::Release() {
    if (users == 0 || --users > 0) return;
    for (const auto& [id, icon] : Icons()) DestroyIcon(icon);
    Icons().clear();
    FreeLibrary(std::exchange(library, nullptr));
}

HICON CSharedIcons::GetIcon(int id) {
    const auto found = Icons().find(id);
    return found == Icons().end() ? nullptr : found->second;
}

int CSharedIcons::AddIcon(HICON icon, int id) {
    if (id == 0) id = Icons().empty() ? 1 : Icons().rbegin()->first + 1;
    return Icons().emplace(id, icon).second ? id : 0;
}

int CSharedIcons::AddIconFromFile(const std::wstring& path, int id) {
    const auto icon =
        static_cast<HICON>(LoadImageW(nullptr, path.c_str(), IMAGE_ICON, size, size, LR_LOADFROMFILE));
    if (!icon) return -1;
    const int added = AddIcon(icon, id);
    if (added == 0) DestroyIcon(icon);
    return added;
}
