#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/com/RegistryTree.h"

namespace com {

// What a module writes into the registry when it is registered, and takes out again:
//
//     HKCR
//     {
//         NoRemove CLSID
//         {
//             ForceRemove {00000000-0000-0000-0000-000000000000} = s 'Thing Class'
//             {
//                 InprocServer32 = s '%MODULE%'
//                 {
//                     val ThreadingModel = s 'Apartment'
//                 }
//             }
//         }
//     }
//
// A root is HKCR or HKLM, also written in full. `s` is a text and `d` a number of 32 bits. Registering
// replaces a ForceRemove key as a whole; unregistering leaves a NoRemove key, and a key in which others have
// put something. Braces stand alone between blanks. "%NAME%" in a name or text stands for a replacement.
class RegistryScript {
public:
    using Replacements = std::map<std::wstring, std::wstring>;

    // Raises _com_error E_INVALIDARG when the text is no script.
    RegistryScript(std::wstring_view text, const Replacements& replacements);

    void Register() const;
    void Unregister() const;

private:
    enum class Removal { Normal, Forced, Never };
    struct Value {
        std::wstring name;
        RegistryValue value;
    };
    struct Key {
        std::wstring name;
        Removal removal = Removal::Normal;
        std::vector<Value> values;
        std::vector<Key> keys;
    };
    class Reader;

    static void Add(const std::wstring& path, const Key& key);
    static void Remove(const std::wstring& path, const Key& key);

    std::vector<Key> roots_;
};

}  // namespace com
