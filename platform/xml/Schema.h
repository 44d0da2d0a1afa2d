#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/xml/DataType.h"
#include "platform/xml/Tree.h"

namespace xml {

// What one XDR schema file declares, read once and never changed: threads share it without a lock. Texts are
// UTF-8. A schema names the types of other schemas by namespace and name only; they are looked up while a
// document is checked, so schemas may refer to one another in circles and come in any order.

struct TypeName {
    std::string uri;
    std::string local;
};

struct AttributeType {
    DataType values;
    bool required = false;
    std::optional<std::string> defaultValue;
};

// An attribute of an element type.
struct AttributeUse {
    TypeName name;                              // without prefix in the document when there is no uri
    std::shared_ptr<const AttributeType> type;  // null: the other schema's
    bool required = false;
    std::optional<std::string> defaultValue;  // only for an attribute without prefix
};

// One part of an element's content: an element, or a group of parts. What comes next in a document must be
// decidable from its next element alone.
struct ContentPart {
    enum class Kind { Element, Sequence, Choice, Many };  // Many: each part in any place, any number of times

    Kind kind = Kind::Sequence;
    bool repeats = false;
    bool mayBeAbsent = false;  // it is optional, or a group that may be empty
    TypeName element;
    std::vector<ContentPart> parts;
};

struct ElementType {
    bool open = true;  // also takes elements and attributes of other namespaces that it does not name
    bool takesText = true;
    bool takesElements = true;
    DataType text;
    std::vector<AttributeUse> attributes;
    ContentPart content;
};

class Schema {
public:
    // Takes the bytes of the schema's file. Throws std::runtime_error with a readable text for anything that
    // is not a sound schema.
    Schema(std::string_view file, std::string_view uri);

    const ElementType* FindElement(std::string_view name) const { return Find(elements_, name); }
    const AttributeType* FindAttribute(std::string_view name) const {
        const auto* found = Find(attributes_, name);
        return found ? found->get() : nullptr;
    }
    // The namespaces whose types it uses.
    const std::vector<std::string>& References() const { return references_; }
    // The schema itself, as a document.
    const std::string& Text() const { return text_; }

private:
    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    template <class Type>
    using Types = std::unordered_map<std::string, Type, Hash, std::equal_to<>>;

    template <class Type>
    static const Type* Find(const Types<Type>& types, std::string_view name) {
        const auto found = types.find(name);
        return found != types.end() ? &found->second : nullptr;
    }

    friend class SchemaReader;

    std::string text_;  // no tree: not even reading one is for several threads
    Types<ElementType> elements_;
    Types<std::shared_ptr<const AttributeType>> attributes_;
    std::vector<std::string> references_;
};

// Schemas by their namespace.
using SchemaSet = std::map<std::string, std::shared_ptr<const Schema>, std::less<>>;

}  // namespace xml
