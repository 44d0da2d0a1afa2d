/*
 * Reads a registration script into a tree of keys and values, and adds that tree to the shared
 * registry or takes it out again. The Reader cuts the text into words, always holding the next
 * one, and builds the keys by recursive descent. A faulty script raises E_INVALIDARG in the
 * constructor, so nothing of it reaches the registry. Register works from parents to children,
 * Unregister from children to parents.
 */
#include "platform/com/RegistryScript.h"

#include "platform/com/ComPtr.h"
#include "platform/system/Number.h"

namespace com {

// Keeps a view of the text and a reference to the replacements, so it must not outlive either; the
// constructor of RegistryScript uses it as a temporary.
class RegistryScript::Reader {
public:
    Reader(std::wstring_view text, const Replacements& replacements)
        : rest_(text), replacements_(replacements) {
        // Loads the first word, since the other methods look at word_ before they advance.
        Advance();
    }

    std::vector<Key> Roots() {
        std::vector<Key> roots;
        while (!AtEnd()) {
            Key root;
            const std::wstring name = Take();
            if (name == L"HKCR" || name == L"HKEY_CLASSES_ROOT")
                root.name = L"HKEY_CLASSES_ROOT";
            else if (name == L"HKLM" || name == L"HKEY_LOCAL_MACHINE")
                root.name = L"HKEY_LOCAL_MACHINE";
            else
                Fail();
            root.removal = Removal::Never;
            // Checked here because ReadContent takes a missing brace for a key without content.
            if (!IsNext(L"{")) Fail();
            ReadContent(root);
            roots.push_back(std::move(root));
        }
        return roots;
    }

private:
    [[noreturn]] static void Fail() { _com_raise_error(E_INVALIDARG); }

    // A quoted word is never a sign or a keyword.
    bool IsNext(std::wstring_view sign) const { return !quoted_ && word_ == sign; }
    // An empty quoted word is a word like others, so only an empty unquoted one marks the end.
    bool AtEnd() const { return !quoted_ && word_.empty(); }

    std::wstring Take() {
        if (AtEnd()) Fail();
        std::wstring taken = std::move(word_);
        Advance();
        return taken;
    }

    bool TakeIf(std::wstring_view sign) {
        if (!IsNext(sign)) return false;
        Advance();
        return true;
    }

    // Words end at blanks, so signs need blanks around them: "a = s" is three words, "a=s" is one.
    void Advance() {
        constexpr const wchar_t* blanks = L" \t\r\n";
        word_.clear();
        quoted_ = false;
        const std::size_t start = rest_.find_first_not_of(blanks);
        rest_.remove_prefix(start == rest_.npos ? rest_.size() : start);
        if (rest_.empty()) return;
        quoted_ = rest_.front() == L'\'';
        if (quoted_) rest_.remove_prefix(1);
        // An unquoted word may end with the text, hence the min; a quoted one without its closing
        // quote gives npos and fails.
        const std::size_t end =
            quoted_ ? rest_.find(L'\'') : std::min(rest_.find_first_of(blanks), rest_.size());
        if (end == rest_.npos) Fail();
        // Replacing comes after the cutting, so a replacement that contains blanks, such as a
        // path, stays one word.
        word_ = Replaced(rest_.substr(0, end));
        rest_.remove_prefix(quoted_ ? end + 1 : end);
    }

    // With X standing for 1, "a%X%b" becomes "a1b". Inserted text is not searched for further
    // names, and an unknown name or a single % fails.
    std::wstring Replaced(std::wstring_view word) const {
        std::wstring result;
        while (!word.empty()) {
            const std::size_t begin = word.find(L'%');
            result += word.substr(0, begin);
            if (begin == word.npos) break;
            const std::size_t end = word.find(L'%', begin + 1);
            if (end == word.npos) Fail();
            const auto found = replacements_.find(std::wstring(word.substr(begin + 1, end - begin - 1)));
            if (found == replacements_.end()) Fail();
            result += found->second;
            word.remove_prefix(end + 1);
        }
        return result;
    }

    void ReadContent(Key& parent) {
        if (!TakeIf(L"{")) return;
        // If the closing brace is missing, Take fails at the end of the text, which ends the loop.
        while (!TakeIf(L"}")) {
            if (TakeIf(L"val")) {
                std::wstring name = Take();
                // A named value needs its "=", while for a key it is optional and ReadValue just
                // returns without it.
                if (!IsNext(L"=")) Fail();
                ReadValue(parent, std::move(name));
                continue;
            }
            Key key;
            if (TakeIf(L"ForceRemove"))
                key.removal = Removal::Forced;
            else if (TakeIf(L"NoRemove"))
                key.removal = Removal::Never;
            key.name = Take();
            // The empty name makes this the default value of the key.
            ReadValue(key, {});
            ReadContent(key);
            parent.keys.push_back(std::move(key));
        }
    }

    void ReadValue(Key& key, std::wstring name) {
        if (!TakeIf(L"=")) return;
        if (TakeIf(L"s")) {
            key.values.push_back({std::move(name), Take()});
        } else if (TakeIf(L"d")) {
            const std::wstring digits = Take();
            const auto number = ParseUnsignedLong(digits);
            // The number has to fill the word: if only the first two characters of "12x" are read,
            // the lengths 2 and 3 differ and the script fails.
            if (number.error != NumberError::None || number.length != digits.size()) Fail();
            key.values.push_back({std::move(name), DWORD{number.value}});
        } else {
            Fail();
        }
    }

    std::wstring_view rest_;
    const Replacements& replacements_;
    std::wstring word_;
    bool quoted_ = false;
};

RegistryScript::RegistryScript(std::wstring_view text, const Replacements& replacements)
    : roots_(Reader(text, replacements).Roots()) {}

void RegistryScript::Register() const {
    for (const Key& root : roots_) Add(root.name, root);
}

void RegistryScript::Unregister() const {
    for (const Key& root : roots_) Remove(root.name, root);
}

void RegistryScript::Add(const std::wstring& path, const Key& key) {
    RegistryTree& tree = RegistryTree::Shared();
    // Has to come before AddKey and the children, or it would take away what was just added.
    if (key.removal == Removal::Forced) tree.RemoveKey(path);
    tree.AddKey(path);
    for (const Value& value : key.values) tree.SetValue(path, value.name, value.value);
    for (const Key& child : key.keys) Add(path + L'\\' + child.name, child);
}

// Children go first, so that the subkeys still found below a key afterwards are ones that this
// script does not remove.
void RegistryScript::Remove(const std::wstring& path, const Key& key) {
    RegistryTree& tree = RegistryTree::Shared();
    for (const Key& child : key.keys) Remove(path + L'\\' + child.name, child);
    for (const Value& value : key.values) tree.RemoveValue(path, value.name);
    // A normal key stays while it has subkeys, for example those of another module; a ForceRemove
    // key goes regardless. A NoRemove key, like the roots, loses only the values that the script
    // names.
    if (key.removal == Removal::Forced || (key.removal == Removal::Normal && !tree.HasSubKeys(path))) {
        tree.RemoveKey(path);
    }
}

}  // namespace com
