#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "platform/xml/Arena.h"
#include "platform/xml/Dom.h"

// The nodes of a document as plain data, for the parts of this folder that walk them: parser, selection,
// writer and schema validation. The interfaces of Dom.h are objects made on demand in front of them.
//
// Texts are UTF-8 here; they become wchar_t where they leave the folder.

namespace xml {

inline bool IsNameByte(char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_' ||
           c == '-' || c == '.' || static_cast<unsigned char>(c) >= 0x80;
}

// Whether this is a name, with or without a prefix.
bool IsQualifiedName(std::string_view text);

// A text that a tree keeps once: within a tree two names, prefixes or namespaces are equal when their
// pointers are. Neither prefix nor local name is ever null.
struct Name {
    std::string_view text;  // as written
    Name* prefix;           // the tree's empty name when there is none
    Name* local;            // itself when there is no prefix
    Name* declares;         // of "xmlns" and "xmlns:p": the prefix that such an attribute declares, else null
    Name* bound;            // see Bindings
    Name* follower;         // what came after this name the last time; a guess of the parser's
    Name* nextInBucket;
    std::size_t hash;
};

struct Node {
    DOMNodeType type;
    std::uint32_t place = 0;  // where the tag began in the text just read; then scratch of the selection
    Name* name = nullptr;     // of elements, attributes and instructions
    Name* uri = nullptr;      // the namespace that the node brought with it, or that a declaration declares;
                              // null: what its prefix is bound to where it stands, see Tree::NamespaceOf
    Node* parent = nullptr;   // of an attribute: its element
    Node* previous = nullptr;
    Node* next = nullptr;
    Node* firstChild = nullptr;
    Node* lastChild = nullptr;
    Node* firstAttribute = nullptr;
    Node* lastAttribute = nullptr;
    std::string_view value{};       // of everything but elements and documents
    IXMLDOMNode* object = nullptr;  // while somebody outside holds the node
};

// Links a node that stands nowhere: an attribute into its element, anything else among the children of
// `parent`. Without `before` it becomes the last.
void Insert(Node* parent, Node* node, Node* before = nullptr);
void Unlink(Node* node);

// The next node of a walk through `top` and everything below it, in document order and without attributes.
inline Node* NextBelow(const Node* top, const Node* node) {
    if (node->firstChild) return node->firstChild;
    for (; node != top; node = node->parent) {
        if (node->next) return node->next;
    }
    return nullptr;
}

inline Node* FindAttribute(const Node* element, std::string_view writtenName) {
    Node* attribute = element->firstAttribute;
    while (attribute && attribute->name->text != writtenName) attribute = attribute->next;
    return attribute;
}

// The value, or for elements and documents all the text below.
std::string TextOf(const Node* node);

// What the prefixes of a tree stand for while it is read or written, element by element.
class Bindings {
public:
    Bindings() = default;
    Bindings(const Bindings&) = delete;
    Bindings& operator=(const Bindings&) = delete;
    ~Bindings() {
        while (!made_.empty()) TakeBack();
    }

    void Make(const Node* element, Name* prefix, Name* uri) {
        made_.push_back({element, prefix, std::exchange(prefix->bound, uri)});
    }
    bool Has(const Node* element, const Name* prefix) const {
        auto made = made_.rbegin();
        while (made != made_.rend() && made->element == element && made->prefix != prefix) ++made;
        return made != made_.rend() && made->element == element;
    }
    void Leave(const Node* element) {
        while (!made_.empty() && made_.back().element == element) TakeBack();
    }

private:
    struct Binding {
        const Node* element;
        Name* prefix;
        Name* before;
    };

    void TakeBack() {
        made_.back().prefix->bound = made_.back().before;
        made_.pop_back();
    }

    std::vector<Binding> made_;
};

class Tree {
public:
    Tree();
    Tree(const Tree&) = delete;
    Tree& operator=(const Tree&) = delete;

    Node* Document() { return &document_; }
    const Node* Document() const { return &document_; }
    Node* DocumentElement() const;  // null in an empty document
    Name* NoName() { return &empty_; }

    Name* Intern(std::string_view name);
    Name* InternUri(std::string_view uri);
    // Null when no node has ever had it.
    Name* Find(std::string_view name) const;
    Name* FindUri(std::string_view uri) const;

    // The new node stands nowhere yet.
    Node* Create(DOMNodeType type, Name* name = nullptr, std::string_view value = {});
    // Replaces the value of an attribute or adds a new one at the end.
    Node* SetAttribute(Node* element, std::string_view writtenName, std::string_view value);
    void SetValue(Node* node, std::string_view value);

    // The namespace of an element or attribute where it stands now; null for none.
    Name* NamespaceOf(const Node* node) const;
    // What `prefix` stands for at `element`; null when nothing binds it.
    Name* NamespaceOf(const Name* prefix, const Node* element) const;

    // A copy of a node of this or another tree, which stands nowhere yet.
    Node* Copy(const Node* node, bool deep);

    // Makes room for a document of so many bytes, of which most take six times as much. In one piece the
    // process keeps this memory for the next document.
    void Expect(std::size_t bytes) { arena_.Reserve(std::min<std::size_t>(bytes * 6, 1 << 24)); }

    bool IsNew() const { return arena_.IsUnused(); }
    std::size_t Size() const { return arena_.Size(); }

private:
    Name* Find(std::string_view text, std::size_t hash) const;
    Name* Add(std::string_view text, std::size_t hash);

    Arena arena_;
    std::vector<Name*> buckets_;
    std::size_t names_ = 0;
    Name empty_{};
    Node document_{NODE_DOCUMENT};
};

}  // namespace xml
