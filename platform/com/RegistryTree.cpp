/*
 * Holds the registry as one flat sorted map from full lower-case path to the key's values, so a
 * key's subtree is a run of neighbouring entries and needs no tree of nodes. Paths and names are
 * lowered on the way in and on each lookup, which is what makes matching blind to case. Methods
 * that touch the map take the lock themselves, and it is not recursive, so one of them may call
 * another only while it does not hold the lock.
 */
#include "platform/com/RegistryTree.h"

#include "platform/system/NeverDestroyed.h"
#include "platform/system/Text.h"

namespace com {

namespace {

// "a\b" is followed by its subkeys "a\b\...", which all lie before "a\b]".
std::wstring FirstBelow(std::wstring_view key) {
    return std::wstring(key) + L'\\';
}
// A backslash plus one is "]", the first character past the range. "a\bc" lies beyond it and is
// not taken for a subkey of "a\b".
std::wstring EndBelow(std::wstring_view key) {
    return std::wstring(key) + static_cast<wchar_t>(L'\\' + 1);
}

}  // namespace

RegistryTree& RegistryTree::Shared() {
    static NeverDestroyed<RegistryTree> tree;
    return *tree;
}

void RegistryTree::Clear() {
    const std::lock_guard guard(lock_);
    keys_.clear();
}

void RegistryTree::AddKey(std::wstring_view path) {
    const std::wstring key = ToLower(path);
    const std::lock_guard guard(lock_);
    // For "r\a\b" this adds "r" and "r\a"; try_emplace leaves the values of a key that exists
    // already untouched.
    for (std::size_t end = key.find(L'\\'); end != key.npos; end = key.find(L'\\', end + 1)) {
        keys_.try_emplace(key.substr(0, end));
    }
    keys_.try_emplace(key);
}

void RegistryTree::SetValue(std::wstring_view path, std::wstring_view name, RegistryValue value) {
    // AddKey takes the same lock, so it has to return before the guard below is made.
    AddKey(path);
    const std::lock_guard guard(lock_);
    keys_[ToLower(path)][ToLower(name)] = std::move(value);
}

void RegistryTree::RemoveKey(std::wstring_view path) {
    const std::wstring key = ToLower(path);
    const std::lock_guard guard(lock_);
    // The key is erased apart from its subkeys, because a sibling such as "a\b c" sorts between
    // "a\b" and "a\b\" and must stay.
    keys_.erase(key);
    keys_.erase(keys_.lower_bound(FirstBelow(key)), keys_.lower_bound(EndBelow(key)));
}

void RegistryTree::RemoveValue(std::wstring_view path, std::wstring_view name) {
    const std::lock_guard guard(lock_);
    const auto found = keys_.find(ToLower(path));
    if (found != keys_.end()) found->second.erase(ToLower(name));
}

bool RegistryTree::HasKey(std::wstring_view path) const {
    const std::lock_guard guard(lock_);
    return keys_.contains(ToLower(path));
}

bool RegistryTree::HasSubKeys(std::wstring_view path) const {
    const std::wstring key = ToLower(path);
    const std::lock_guard guard(lock_);
    return keys_.lower_bound(FirstBelow(key)) != keys_.lower_bound(EndBelow(key));
}

std::optional<RegistryValue> RegistryTree::Find(std::wstring_view path, std::wstring_view name) const {
    const std::lock_guard guard(lock_);
    const auto key = keys_.find(ToLower(path));
    if (key == keys_.end()) return std::nullopt;
    const auto value = key->second.find(ToLower(name));
    if (value == key->second.end()) return std::nullopt;
    return value->second;
}

std::wstring RegistryTree::FindText(std::wstring_view path, std::wstring_view name) const {
    const std::optional<RegistryValue> value = Find(path, name);
    // A number counts as no text, as does a missing key or value.
    const std::wstring* text = value ? std::get_if<std::wstring>(&*value) : nullptr;
    return text ? *text : std::wstring();
}

}  // namespace com
