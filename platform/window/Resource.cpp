/*
 * Finds dialogs, texts and pictures by module and number in one list for the whole process. Each
 * ModuleResources object enters its tables on construction and takes them out on destruction; the
 * lookups go through Find, which is told by a member pointer which table to search. Icons have a
 * second source: the content of a library opened as data.
 */
#include "platform/window/Resource.h"

#include <algorithm>
#include <mutex>
#include <vector>

#include "platform/system/Module.h"
#include "platform/system/NeverDestroyed.h"
#include "platform/window/DrawnPicture.h"
#include "platform/window/Image.h"

namespace {

struct Owned {
    const ModuleResources* object;
    HMODULE module;
    ModuleResources::Tables tables;
};

// The lock guards the list; nothing is locked inside it.
struct ResourceList {
    std::mutex lock;
    std::vector<Owned> all;
};

ResourceList& List() {
    static NeverDestroyed<ResourceList> list;
    return *list;
}

// The module's resource for which `matches` is true, out of one of its kinds of table; null when there is
// none.
template <class Resource, class Matches>
const Resource* Find(HMODULE module, std::span<const Resource> ModuleResources::Tables::*table,
                     Matches matches) {
    ResourceList& list = List();
    std::lock_guard guard(list.lock);
    // A module may have several entries, so the search goes on after one without a match; the
    // entry registered first wins.
    for (const Owned& owned : list.all) {
        if (owned.module != module) continue;
        const auto& resources = owned.tables.*table;
        const auto found = std::ranges::find_if(resources, matches);
        // Points into the module's own array, not into the list, so it outlasts the lock and
        // changes to the list, but not the module's tables.
        if (found != resources.end()) return &*found;
    }
    return nullptr;
}

// 0 for a name that is no number.
int IdOf(LPCWSTR name) {
    constexpr std::uintptr_t maximumResourceId = 0xFFFF;
    const auto id = reinterpret_cast<std::uintptr_t>(name);
    // MAKEINTRESOURCEW stores the number in the pointer itself, so 102 comes back as 102; a
    // greater value is the address of a real text.
    return id <= maximumResourceId ? static_cast<int>(id) : 0;
}

}  // namespace

ModuleResources::ModuleResources(const Tables& tables) {
    // The object's own address tells the module, which is why it must be a global variable there.
    const HMODULE module = ModuleOfAddress(this);
    ResourceList& list = List();
    std::lock_guard guard(list.lock);
    // Tables holds spans, so only the views are copied; the arrays must live as long as this
    // object.
    list.all.push_back({this, module, tables});
}

ModuleResources::~ModuleResources() {
    ResourceList& list = List();
    std::lock_guard guard(list.lock);
    // Compared by object, not by module, so other objects of the same module keep their entries.
    std::erase_if(list.all, [this](const Owned& owned) { return owned.object == this; });
}

std::wstring LoadStringW(HINSTANCE instance, UINT id) {
    const auto* found = Find(instance, &ModuleResources::Tables::texts,
                             [id](const TextResource& text) { return text.id == static_cast<int>(id); });
    return found ? found->text : L"";
}

const DialogTemplate* FindDialog(HINSTANCE instance, LPCWSTR name) {
    return Find(instance, &ModuleResources::Tables::dialogs,
                [id = IdOf(name)](const DialogTemplate& dialog) { return dialog.id == id; });
}

std::optional<std::string> FindPicture(HINSTANCE instance, LPCWSTR name, UINT type) {
    const int id = IdOf(name);
    const auto* found =
        Find(instance, &ModuleResources::Tables::pictures,
             [=](const PictureResource& picture) { return picture.id == id && picture.type == type; });
    if (found) return std::string(found->lines);
    if (type != IMAGE_ICON) return {};
    const std::string library = DataOfLibrary(instance);
    const std::string_view lines = FindIcon(library, id);
    // `lines` is only a view, so its text is copied before `library` ends with this function.
    return lines.empty() ? std::nullopt : std::optional(std::string(lines));
}
