/*
 * Checks a document against its schemas from the top element down and stops at the first error.
 * CheckElement finds the type of an element through its namespace, checks the attributes, adds
 * absent defaults, checks text and child elements, and then goes into the children. Take, TakeOnce
 * and CanBegin match the children with the declared content: they move next_ along the siblings
 * and decide by that one element, without going back. The error is stored by Fail, and the false
 * it returns is passed up at once.
 */
#include "platform/xml/Validator.h"

#include <algorithm>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/system/Text.h"
#include "platform/xml/SchemaCache.h"

namespace xml {

namespace {

constexpr HRESULT invalidCode = static_cast<HRESULT>(0xC00CE600);  // after those of the parser

std::string Quote(std::string_view text) {
    return "'" + std::string(text) + "'";
}
std::string Quote(const Node* node) {
    return Quote(node->name->text);
}

Node* SkipToElement(Node* node) {
    while (node && node->type != NODE_ELEMENT) node = node->next;
    return node;
}

// Checks one document. Members that answer false have found the error.
class Validator {
public:
    Validator(Tree& tree, const SchemaSet& schemas) : tree_(tree), schemas_(schemas) {}

    std::optional<ValidationError> Run() {
        Node* root = tree_.DocumentElement();
        if (root) CheckElement(root);
        return std::move(error_);
    }

private:
    // Answers false in any case, so that a check can end with it. Callers return at once, which
    // keeps a later error from overwriting the first.
    bool Fail(const Node* node, const std::string& reason) {
        error_ = ValidationError{invalidCode, FromUtf8(reason), node};
        return false;
    }

    // With its namespace when it is not that of the element around it: the document may have the right name
    // in the wrong one.
    std::string Describe(const TypeName& name, const Node* around) const {
        const bool own = name.uri.empty() || name.uri == tree_.NamespaceOf(around)->text;
        return Quote(name.local) + (own ? "" : " (" + name.uri + ")");
    }

    // The schema of a namespace; null for one that has none and needs none.
    bool FindSchema(const Node* node, const Name* uri, const Schema*& schema) {
        schema = nullptr;
        if (!uri) return true;
        const auto known =
            std::find_if(known_.begin(), known_.end(), [&](auto& pair) { return pair.first == uri; });
        if (known != known_.end()) {
            schema = known->second;
            return true;
        }
        const auto found = schemas_.find(uri->text);
        if (found == schemas_.end()) {
            // A namespace that does not start with x-schema:, such as urn:other, needs no schema
            // and passes with schema left null.
            return !uri->text.starts_with("x-schema:") ||
                   Fail(node, "There is no schema " + Quote(uri->text) + " for " + Quote(node));
        }
        schema = known_.emplace_back(uri, found->second.get()).second;
        return true;
    }

    bool CheckElement(Node* element) {
        const Schema* schema = nullptr;
        if (!FindSchema(element, tree_.NamespaceOf(element), schema)) return false;
        const ElementType* type = schema ? schema->FindElement(element->name->local->text) : nullptr;
        if (schema && !type) return Fail(element, "Element " + Quote(element) + " is not in its schema");
        if (!CheckAttributes(element, type)) return false;
        if (type && (!AddAbsentAttributes(element, *type) || !CheckText(element, *type) ||
                     !CheckParts(element, *type)))
            return false;

        // The children wait until CheckParts is done, because owner_, ownerType_ and next_ serve
        // one element at a time. Elements that MoveTo has skipped are visited here too and must
        // fit their own schema.
        for (Node* child = SkipToElement(element->firstChild); child; child = SkipToElement(child->next)) {
            if (!CheckElement(child)) return false;
        }
        return true;
    }

    // Attributes

    bool Is(const Node* attribute, const AttributeUse& use) const {
        // A use without namespace is compared with the whole name as written, so b:id does not
        // match id. With a namespace the prefix does not matter, just the local name and the uri.
        if (use.name.uri.empty()) return attribute->name->text == use.name.local;
        if (attribute->name->local->text != use.name.local) return false;
        const Name* uri = tree_.NamespaceOf(attribute);
        return uri && uri->text == use.name.uri;
    }

    // An element without type may have any attribute that is not another schema's.
    bool CheckAttributes(const Node* element, const ElementType* type) {
        for (const Node* attribute = element->firstAttribute; attribute; attribute = attribute->next) {
            if (attribute->name->declares) continue;
            const AttributeUse* use = nullptr;
            if (type) {
                const auto found = std::find_if(type->attributes.begin(), type->attributes.end(),
                                                [&](const AttributeUse& one) { return Is(attribute, one); });
                if (found != type->attributes.end()) use = &*found;
            }
            const AttributeType* values = use ? use->type.get() : nullptr;
            // There are three ways to get here: the element has no type, its type does not list
            // the attribute, or the use carries no type. The second is an error unless the type is
            // open and the attribute has a namespace. What remains is looked up in the schema of
            // the attribute's namespace and passes if that needs none.
            if (!values) {
                const Name* uri = tree_.NamespaceOf(attribute);
                if (type && !use && !(type->open && uri)) {
                    return Fail(element,
                                "Attribute " + Quote(attribute) + " is not allowed in " + Quote(element));
                }
                const Schema* schema = nullptr;
                if (!FindSchema(attribute, uri, schema)) return false;
                if (!schema) continue;
                values = schema->FindAttribute(attribute->name->local->text);
                if (!values) return Fail(element, "Attribute " + Quote(attribute) + " is not in its schema");
            }
            if (!values->values.Accepts(attribute->value)) {
                return Fail(element, "Attribute " + Quote(attribute) + " of " + Quote(element) + " is " +
                                         Quote(attribute->value) + ", not " + values->values.Description());
            }
        }
        return true;
    }

    bool AddAbsentAttributes(Node* element, const ElementType& type) {
        for (const AttributeUse& use : type.attributes) {
            if (!use.required && !use.defaultValue) continue;
            const Node* attribute = element->firstAttribute;
            while (attribute && !Is(attribute, use)) attribute = attribute->next;
            if (attribute) continue;
            if (!use.defaultValue) {
                return Fail(element, "Attribute " + Describe(use.name, element) + " of " + Quote(element) +
                                         " is missing");
            }
            // A default satisfies a required attribute too. It stays in the tree even if a later
            // check refuses the document.
            tree_.SetAttribute(element, use.name.local, *use.defaultValue);
        }
        return true;
    }

    // Content

    bool CheckText(const Node* element, const ElementType& type) {
        // Text split by comments or CDATA sections counts as one value: the pieces 2, 5 and 5 are
        // tested as 255.
        std::string text;
        for (const Node* child = element->firstChild; child; child = child->next) {
            if (child->type == NODE_TEXT || child->type == NODE_CDATA_SECTION) text += child->value;
        }
        if (type.takesText) {
            return type.text.Accepts(text) ||
                   Fail(element, "The text of " + Quote(element) + " is " + Quote(text) + ", not " +
                                     type.text.Description());
        }
        // TreeBuilder drops blank text between tags, so indentation does not fail here. A CDATA
        // section of blanks does.
        return text.empty() || Fail(element, "Element " + Quote(element) + " takes no text");
    }

    bool CheckParts(const Node* element, const ElementType& type) {
        owner_ = element;
        ownerType_ = &type;
        MoveTo(element->firstChild);
        if (!Take(type.content)) return false;
        return !next_ || Fail(next_, "Element " + Quote(next_) + " is not expected in " + Quote(element));
    }

    // In an open type that takes elements, this passes over those of other namespaces that the
    // content does not name. With the parts p and q, the step from p goes over an o:any to q, but
    // stops at an r of the owner's namespace, which is then an error.
    void MoveTo(Node* node) {
        next_ = SkipToElement(node);
        if (!ownerType_->open || !ownerType_->takesElements) return;
        const Name* ownUri = tree_.NamespaceOf(owner_);
        while (next_ && tree_.NamespaceOf(next_) != ownUri && !Names(ownerType_->content, next_)) {
            next_ = SkipToElement(next_->next);
        }
    }

    bool Is(const Node* element, const TypeName& name) const {
        if (element->name->local->text != name.local) return false;
        const Name* uri = tree_.NamespaceOf(element);
        return uri && uri->text == name.uri;
    }

    // Searches at every depth and regardless of order, so that an element which the content names
    // somewhere is not skipped but has to stand in its place.
    bool Names(const ContentPart& part, const Node* element) const {
        if (part.kind == ContentPart::Kind::Element) return Is(element, part.element);
        return std::any_of(part.parts.begin(), part.parts.end(),
                           [&](const ContentPart& inner) { return Names(inner, element); });
    }

    // Tells whether the element can be the first of the part. A sequence looks past parts that may
    // be absent, up to the first required one: with an optional q before a required r, both q and
    // r can begin it.
    bool CanBegin(const ContentPart& part, const Node* element) const {
        if (part.kind == ContentPart::Kind::Element) return Is(element, part.element);
        for (const ContentPart& inner : part.parts) {
            if (CanBegin(inner, element)) return true;
            if (part.kind == ContentPart::Kind::Sequence && !inner.mayBeAbsent) return false;
        }
        return false;
    }

    // Moves past the elements that belong to the part.
    bool Take(const ContentPart& part) {
        bool taken = false;
        // CanBegin has held, so each turn takes an element or fails, and the loop ends. Without
        // repeats there is one turn: for p, optional q and r, a second p stays in next_, q counts
        // as absent, and r fails on that p.
        while (next_ && (!taken || part.repeats) && CanBegin(part, next_)) {
            if (!TakeOnce(part)) return false;
            taken = true;
        }
        if (taken || part.mayBeAbsent) return true;
        std::string expected;
        AddBeginnings(part, expected);
        if (!next_) return Fail(owner_, "Element " + Quote(owner_) + " lacks " + expected);
        return Fail(next_,
                    "Element " + Quote(next_) + " stands in " + Quote(owner_) + " instead of " + expected);
    }

    // The callers make sure that next_ can begin this part. Choice and Many rely on it, since they
    // use the result of find_if without comparing it with the end.
    bool TakeOnce(const ContentPart& part) {
        const auto canBegin = [&](const ContentPart& inner) { return next_ && CanBegin(inner, next_); };
        const auto& parts = part.parts;
        switch (part.kind) {
            case ContentPart::Kind::Element: MoveTo(next_->next); return true;
            case ContentPart::Kind::Sequence:
                return std::all_of(parts.begin(), parts.end(),
                                   [&](const ContentPart& inner) { return Take(inner); });
            case ContentPart::Kind::Choice: return Take(*std::find_if(parts.begin(), parts.end(), canBegin));
            case ContentPart::Kind::Many:
                // The parts' own repeats and mayBeAbsent are not asked, so that q, p, q fits the
                // parts p and q.
                while (next_ && CanBegin(part, next_)) {
                    if (!TakeOnce(*std::find_if(parts.begin(), parts.end(), canBegin))) return false;
                }
                return true;
        }
        return false;
    }

    // Walks the part as CanBegin does, so the message names the elements that could have stood
    // here. A choice of r and a sequence starting with p or q gives "'r' or 'p' or 'q'".
    void AddBeginnings(const ContentPart& part, std::string& names) const {
        if (part.kind == ContentPart::Kind::Element) {
            names += (names.empty() ? "" : " or ") + Describe(part.element, owner_);
            return;
        }
        for (const ContentPart& inner : part.parts) {
            AddBeginnings(inner, names);
            if (part.kind == ContentPart::Kind::Sequence && !inner.mayBeAbsent) return;
        }
    }

    Tree& tree_;
    const SchemaSet& schemas_;
    std::vector<std::pair<const Name*, const Schema*>> known_;  // of the namespaces met so far
    std::optional<ValidationError> error_;

    // While the parts of one element are checked
    const Node* owner_ = nullptr;
    const ElementType* ownerType_ = nullptr;
    Node* next_ = nullptr;  // the first element below it that no part has taken yet
};

}  // namespace

std::optional<ValidationError> ValidateDocument(Tree& document, IXMLDOMSchemaCollection* schemas) {
    // A null collection or one of another class gives an empty set. Then the use of an x-schema:
    // namespace fails and the rest passes.
    const auto* cache = dynamic_cast<const SchemaCache*>(schemas);
    // Holds the set for the whole run, since the validator keeps plain pointers to its schemas.
    const auto set = cache ? cache->Schemas() : std::make_shared<const SchemaSet>();
    return Validator(document, *set).Run();
}

}  // namespace xml
