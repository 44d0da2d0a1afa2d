#pragma once

#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

#include "platform/system/Types.h"

namespace com {

using RegistryValue = std::variant<std::wstring, DWORD>;

// The keys and values behind the registry's functions, for any thread. A path begins with its root:
// "HKEY_CLASSES_ROOT\CLSID". Names match without regard to case; a key's default value has an empty name.
class RegistryTree {
public:
    static RegistryTree& Shared();

    void Clear();

    // Makes the key and its missing parents.
    void AddKey(std::wstring_view path);
    void SetValue(std::wstring_view path, std::wstring_view name, RegistryValue value);
    // With everything below.
    void RemoveKey(std::wstring_view path);
    void RemoveValue(std::wstring_view path, std::wstring_view name);

    bool HasKey(std::wstring_view path) const;
    bool HasSubKeys(std::wstring_view path) const;
    std::optional<RegistryValue> Find(std::wstring_view path, std::wstring_view name) const;
    // Empty when there is no such text.
    std::wstring FindText(std::wstring_view path, std::wstring_view name = {}) const;

private:
    using Values = std::map<std::wstring, RegistryValue>;

    mutable std::mutex lock_;              // guards the map; no other lock is taken inside it
    std::map<std::wstring, Values> keys_;  // by path; paths and names in lower case
};

}  // namespace com
