#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/window/DialogTemplate.h"

// What modules bring along for their windows, under numbers: dialogs, texts and pictures. A module has one
// object of this kind, or several, in its global variables:
//
//     const ModuleResources resources({.dialogs = dialogs, .texts = texts, .pictures = pictures});
//
// In a static library it must stand in a file that the module uses anyway, or the linker leaves it out.
//
// Icon libraries are files of pictures (DrawnPicture.h), opened with LoadLibraryExW as data.

// How a resource is named where the platform takes a text.
inline LPCWSTR MAKEINTRESOURCEW(int id) {
    return reinterpret_cast<LPCWSTR>(static_cast<std::uintptr_t>(id));
}

struct TextResource {
    int id = 0;
    LPCWSTR text = nullptr;
};

// For LoadImageW.
struct PictureResource {
    int id = 0;
    UINT type = 0;                // IMAGE_BITMAP or IMAGE_ICON
    std::string_view lines = {};  // see DrawnPicture.h
};

class ModuleResources {
public:
    struct Tables {
        std::span<const DialogTemplate> dialogs = {};
        std::span<const TextResource> texts = {};
        std::span<const PictureResource> pictures = {};
    };

    // They belong to the module that holds this object.
    explicit ModuleResources(const Tables& tables);
    ~ModuleResources();
    ModuleResources(const ModuleResources&) = delete;
    ModuleResources& operator=(const ModuleResources&) = delete;
};

std::wstring LoadStringW(HINSTANCE instance, UINT id);  // empty when there is none

// For the files of this folder. Null or nothing when the module has none of that number.
const DialogTemplate* FindDialog(HINSTANCE instance, LPCWSTR name);
std::optional<std::string> FindPicture(HINSTANCE instance, LPCWSTR name, UINT type);
