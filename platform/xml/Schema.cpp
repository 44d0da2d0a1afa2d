/*
 * Reads an XML-Data Reduced schema into the element and attribute types of a Schema. The
 * constructor parses the file into a tree, lets a SchemaReader fill the schema from it and keeps
 * the document written out as text. The reader takes the attribute types at the root first, then
 * the element types, and checks at the end that the schema's own elements named in their content
 * are declared. A refusal leaves the constructor as a runtime_error, so no half-read schema
 * remains.
 */
#include "platform/xml/Schema.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <stdexcept>

#include "platform/system/Text.h"
#include "platform/xml/Parser.h"
#include "platform/xml/Writer.h"

namespace xml {

namespace {

constexpr std::string_view schemaUri = "urn:schemas-microsoft-com:xml-data";
constexpr std::string_view dataTypeUri = "urn:schemas-microsoft-com:datatypes";

[[noreturn]] void Refuse(const std::string& reason) {
    throw std::runtime_error(reason);
}

std::string Quote(std::string_view text) {
    return "'" + std::string(text) + "'";
}

std::string_view Value(const Node* attribute) {
    return attribute ? attribute->value : std::string_view();
}

std::size_t ReadLength(const Node* attribute, std::size_t otherwise) {
    if (!attribute) return otherwise;
    std::size_t length = 0;
    const char* end = attribute->value.data() + attribute->value.size();
    const auto [stop, error] = std::from_chars(attribute->value.data(), end, length);
    // The whole value must be digits: 12 passes, while 12px, -1, an empty value and one too large
    // for size_t are refused.
    if (error != std::errc() || stop != end) Refuse("No length: " + Quote(attribute->value));
    return length;
}

// An attribute with a fixed set of values; the first one when it is absent.
std::size_t ReadChoice(const Node* element, std::string_view name,
                       std::initializer_list<std::string_view> choices) {
    const Node* attribute = FindAttribute(element, name);
    if (!attribute) return 0;
    const auto found = std::find(choices.begin(), choices.end(), attribute->value);
    if (found == choices.end()) {
        Refuse(std::string(element->name->text) + " has an unknown value of " + Quote(name) + ": " +
               Quote(attribute->value));
    }
    // The index in the list: eltOnly among mixed, textOnly, eltOnly and empty gives 2. Callers
    // depend on the order of their lists.
    return found - choices.begin();
}

bool ReadRequired(const Node* element) {
    return ReadChoice(element, "required", {"no", "yes"}) == 1;
}

}  // namespace

// Fills one schema from its document.
class SchemaReader {
public:
    SchemaReader(Schema& schema, const Tree& tree, std::string_view uri)
        : schema_(schema), tree_(tree), uri_(uri) {}

    void Read() {
        const Node* root = tree_.DocumentElement();
        if (!root || !Is(root, "Schema")) Refuse("The document is no schema");
        // Comes first because the element types look up these attribute types, wherever at the
        // root they are declared.
        schema_.attributes_ = ReadAttributeTypes(root);
        for (const Node* node = root->firstChild; node; node = node->next) {
            if (!Is(node, "ElementType")) continue;
            const std::string name = ReadName(node);
            if (!schema_.elements_.emplace(name, ReadElementType(node)).second) {
                Refuse("ElementType " + Quote(name) + " is declared twice");
            }
        }
        // Waits for the whole list, since content may name an ElementType that is declared later,
        // or the one it belongs to.
        for (const auto& [name, type] : schema_.elements_) CheckOwnElements(name, type.content);
    }

private:
    using AttributeTypes = Schema::Types<std::shared_ptr<const AttributeType>>;

    // An element of the schema language itself; others are notes of somebody else's.
    bool Is(const Node* node, std::string_view name) const {
        if (node->type != NODE_ELEMENT || node->name->local->text != name) return false;
        const Name* uri = tree_.NamespaceOf(node);
        return uri && uri->text == schemaUri;
    }

    static std::string ReadName(const Node* node) {
        const std::string_view name = Value(FindAttribute(node, "name"));
        // Types are declared without a prefix; ReadReference looks them up by the part after the
        // colon.
        if (name.empty() || name.find(':') != name.npos) {
            Refuse(std::string(node->name->text) + " has no sound name: " + Quote(name));
        }
        return std::string(name);
    }

    const Node* FindDataTypeAttribute(const Node* node, std::string_view name) const {
        // Found by namespace, so the document may bind any prefix to it; attributes with the same
        // local name elsewhere are passed over.
        for (const Node* attribute = node->firstAttribute; attribute; attribute = attribute->next) {
            if (attribute->name->local->text != name) continue;
            const Name* uri = tree_.NamespaceOf(attribute);
            if (uri && uri->text == dataTypeUri) return attribute;
        }
        return nullptr;
    }

    // Told by the declaration itself or by a datatype element in it.
    DataType ReadDataType(const Node* node) const {
        for (const Node* child = node->firstChild; child; child = child->next) {
            // The first datatype element overrules the type, values and lengths on the declaration
            // around it, which are then not read.
            if (Is(child, "datatype")) return ReadDataType(child);
        }
        const Node* type = FindDataTypeAttribute(node, "type");
        // Without a type the values are strings, and without limits the length may be anything
        // from 0 to SIZE_MAX.
        DataType values(type ? type->value : "string", Value(FindDataTypeAttribute(node, "values")));
        values.LimitLength(ReadLength(FindDataTypeAttribute(node, "minLength"), 0),
                           ReadLength(FindDataTypeAttribute(node, "maxLength"), SIZE_MAX));
        return values;
    }

    AttributeTypes ReadAttributeTypes(const Node* parent) const {
        AttributeTypes types;
        for (const Node* node = parent->firstChild; node; node = node->next) {
            if (!Is(node, "AttributeType")) continue;
            // Shared, because the attribute uses that name this type point at it instead of
            // copying it.
            auto type = std::make_shared<AttributeType>();
            type->values = ReadDataType(node);
            type->required = ReadRequired(node);
            if (const Node* value = FindAttribute(node, "default")) type->defaultValue = value->value;
            const std::string name = ReadName(node);
            if (!types.emplace(name, std::move(type)).second) {
                Refuse("AttributeType " + Quote(name) + " is declared twice");
            }
        }
        return types;
    }

    // The type that an "element" or "attribute" names: without uri when it has no prefix.
    TypeName ReadReference(const Node* node) {
        const std::string_view text = Value(FindAttribute(node, "type"));
        const std::size_t colon = text.find(':');
        const std::string_view local = colon == text.npos ? text : text.substr(colon + 1);
        if (local.empty()) Refuse(std::string(node->name->text) + " names no type");
        if (colon == text.npos) return {"", std::string(local)};

        // The prefix is resolved as seen from this node. With x bound to urn:b, the reference
        // x:item gives urn:b and item.
        const Name* prefix = tree_.Find(text.substr(0, colon));
        const Name* uri = prefix ? tree_.NamespaceOf(prefix, node) : nullptr;
        if (!uri) Refuse("The prefix of " + Quote(text) + " is not declared");
        auto& references = schema_.references_;
        // Each foreign namespace is noted once, the schema's own not at all.
        if (uri->text != uri_ &&
            std::find(references.begin(), references.end(), uri->text) == references.end()) {
            references.emplace_back(uri->text);
        }
        return {std::string(uri->text), std::string(local)};
    }

    AttributeUse ReadAttributeUse(const Node* node, const AttributeTypes& local) {
        AttributeUse use;
        use.name = ReadReference(node);
        use.required = ReadRequired(node);
        // A name with a uri is not looked up here, so type and default stay unset.
        if (!use.name.uri.empty()) return use;

        // A type declared within the ElementType hides one of the same name at the root.
        const auto* type = Schema::Find(local, use.name.local);
        if (!type) type = Schema::Find(schema_.attributes_, use.name.local);
        if (!type) Refuse("AttributeType " + Quote(use.name.local) + " is missing");
        use.type = *type;
        // A use can make an optional attribute required, but cannot loosen a required one.
        use.required |= use.type->required;
        const Node* value = FindAttribute(node, "default");
        use.defaultValue = value ? std::string(value->value) : use.type->defaultValue;
        return use;
    }

    ElementType ReadElementType(const Node* node) {
        ElementType type;
        // These follow the order of the list below, whose index ReadChoice returns.
        enum : std::size_t { Mixed, TextOnly, ElementsOnly, Empty };
        const std::size_t content = ReadChoice(node, "content", {"mixed", "textOnly", "eltOnly", "empty"});
        type.takesText = content == Mixed || content == TextOnly;
        type.takesElements = content == Mixed || content == ElementsOnly;
        type.open = ReadChoice(node, "model", {"open", "closed"}) == 0;
        type.text = ReadDataType(node);
        // All local types are read before the first use, which may stand ahead of them.
        const AttributeTypes local = ReadAttributeTypes(node);
        for (const Node* child = node->firstChild; child; child = child->next) {
            if (Is(child, "attribute")) type.attributes.push_back(ReadAttributeUse(child, local));
        }
        // Without an order attribute, content that takes text counts as Many and other content as
        // a Sequence.
        type.content =
            ReadGroup(node, type.takesText ? ContentPart::Kind::Many : ContentPart::Kind::Sequence);
        return type;
    }

    // The "element" and "group" children of an ElementType or group.
    ContentPart ReadGroup(const Node* node, ContentPart::Kind otherwise) {
        using Kind = ContentPart::Kind;
        ContentPart group;
        // Index 0, an absent order, picks the caller's default; for a group within a group that is
        // Sequence.
        group.kind = std::array{otherwise, Kind::Sequence, Kind::Choice,
                                Kind::Many}[ReadChoice(node, "order", {"", "seq", "one", "many"})];
        for (const Node* child = node->firstChild; child; child = child->next) {
            if (Is(child, "group")) {
                group.parts.push_back(ReadGroup(child, Kind::Sequence));
            } else if (Is(child, "element")) {
                ContentPart& part = group.parts.emplace_back();
                part.kind = Kind::Element;
                part.element = ReadReference(child);
                // An element without a prefix belongs to this schema, which CheckOwnElements goes
                // by, whereas an attribute keeps its empty uri.
                if (part.element.uri.empty()) part.element.uri = uri_;
            } else {
                continue;
            }
            ContentPart& part = group.parts.back();
            part.repeats = ReadChoice(child, "maxOccurs", {"1", "*"}) == 1;
            // Adds to what ReadGroup found: a group whose parts are all optional stays optional
            // even when its own minOccurs is 1.
            part.mayBeAbsent |= ReadChoice(child, "minOccurs", {"1", "0"}) == 1;
        }

        const auto mayBeAbsent = [](const ContentPart& part) { return part.mayBeAbsent; };
        const auto& parts = group.parts;
        // Tells whether the group can be satisfied by nothing. With a optional and b required, a
        // choice may be absent and a sequence may not.
        group.mayBeAbsent =
            parts.empty() || group.kind == Kind::Many ||
            (group.kind == Kind::Choice ? std::any_of(parts.begin(), parts.end(), mayBeAbsent)
                                        : std::all_of(parts.begin(), parts.end(), mayBeAbsent));
        return group;
    }

    void CheckOwnElements(const std::string& owner, const ContentPart& part) const {
        // Elements of other namespaces are passed over, since only this schema's own are in its
        // list.
        if (part.kind == ContentPart::Kind::Element && part.element.uri == uri_ &&
            !schema_.FindElement(part.element.local)) {
            Refuse("ElementType " + Quote(part.element.local) + ", a part of " + Quote(owner) +
                   ", is missing");
        }
        for (const ContentPart& inner : part.parts) CheckOwnElements(owner, inner);
    }

    Schema& schema_;
    const Tree& tree_;
    const std::string uri_;
};

Schema::Schema(std::string_view file, std::string_view uri) {
    // Ends with this constructor, so what the schema keeps must not point into it.
    Tree tree;
    ParseFailure failure;
    if (!ParseBytes(tree, file, failure)) Refuse(ToUtf8(failure.reason));
    SchemaReader(*this, tree, uri).Read();
    // Written from the tree and not copied from the file, so white space that the parser dropped
    // does not come back.
    text_ = Write(tree, tree.Document());
}

}  // namespace xml
