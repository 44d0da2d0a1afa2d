/*
 * Carries out the DOM calls on nodes, elements and attributes by reading and relinking the tree of
 * the document that owns them. A call that changes the tree opens a Visit and checks its arguments
 * before it touches a node, so a refused call leaves the tree as it was. Calls that create or
 * insert nodes ask the document for room first. Nodes go back to the caller through ObjectOf, and
 * the last Release of a counted object takes it off its document.
 */
#include "platform/xml/NodeObject.h"

#include "platform/xml/Document.h"
#include "platform/xml/Failure.h"
#include "platform/xml/NodeList.h"
#include "platform/xml/Selection.h"
#include "platform/xml/Utf8.h"
#include "platform/xml/Writer.h"

namespace xml {

namespace {

_bstr_t ToText(std::string_view utf8) {
    // The false lets the _bstr_t take over the new string without a second copy and free it later.
    return _bstr_t(ToBstr(utf8), false);
}

_variant_t ToValue(std::string_view utf8) {
    _variant_t value;
    value.vt = VT_BSTR;
    value.bstrVal = ToBstr(utf8);
    return value;
}

Utf8Text TextOfValue(const _variant_t& value) {
    // Types other than strings, such as numbers, go through _bstr_t first, which raises when there
    // is no text form.
    return value.vt == VT_BSTR ? Utf8Text(BstrView(value.bstrVal))
                               : Utf8Text(static_cast<_bstr_t>(value).view());
}

// Raises when `child` cannot stand below `parent`, where `replaced` makes room for it.
void CheckPlace(const Node* parent, const Node* child, const Node* replaced) {
    const bool isDocument = parent->type == NODE_DOCUMENT;
    const bool fits = (isDocument || parent->type == NODE_ELEMENT) && child->type != NODE_ATTRIBUTE &&
                      child->type != NODE_DOCUMENT && !(isDocument && child->type == NODE_TEXT);
    if (!fits) Fail(E_INVALIDARG, L"A node of this type cannot stand here.");
    // The walk begins at the parent itself, so putting a node below itself or its own descendant
    // is caught before it makes a cycle.
    for (const Node* above = parent; above; above = above->parent) {
        if (above == child) Fail(E_INVALIDARG, L"A node cannot stand below itself.");
    }
    // A document keeps at most one element. Replacing its element a by b passes because a is the
    // replaced one, and moving a within the document passes because a is the child; adding b
    // beside a fails.
    if (!isDocument || child->type != NODE_ELEMENT) return;
    for (const Node* other = parent->firstChild; other; other = other->next) {
        if (other->type == NODE_ELEMENT && other != child && other != replaced) {
            Fail(E_FAIL, L"Only one top level element is allowed in an XML document.");
        }
    }
}

void CheckChild(const Node* parent, const Node* child) {
    // Attributes have their element as parent too, so the parent alone does not prove a child.
    if (child->parent != parent || child->type == NODE_ATTRIBUTE)
        Fail(E_INVALIDARG, L"The node is no child of this one.");
}

}  // namespace

NodeObject& NodeObject::Of(IXMLDOMNode* node) {
    void* object = nullptr;
    // The private iid is answered without a new reference, so there is nothing to release here,
    // and the result is good only while somebody else holds the object.
    if (!node || FAILED(node->QueryInterface(iid, &object))) _com_raise_error(E_INVALIDARG);
    return *static_cast<NodeObject*>(object);
}

template <class Interface>
_bstr_t CDOMNode<Interface>::GetnodeName() {
    switch (node->type) {
        case NODE_TEXT: return L"#text";
        case NODE_CDATA_SECTION: return L"#cdata-section";
        case NODE_COMMENT: return L"#comment";
        case NODE_DOCUMENT: return L"#document";
        default: return ToText(node->name->text);
    }
}

template <class Interface>
_bstr_t CDOMNode<Interface>::GetbaseName() {
    return node->name ? ToText(node->name->local->text) : _bstr_t();
}

template <class Interface>
_bstr_t CDOMNode<Interface>::GetnamespaceURI() {
    const Name* uri = document->Tree().NamespaceOf(node);
    return uri ? ToText(uri->text) : _bstr_t();
}

template <class Interface>
DOMNodeType CDOMNode<Interface>::GetnodeType() {
    return node->type;
}

template <class Interface>
_variant_t CDOMNode<Interface>::GetnodeValue() {
    if (node->type != NODE_ELEMENT && node->type != NODE_DOCUMENT) return ToValue(node->value);
    _variant_t none;
    none.vt = VT_NULL;
    return none;
}

template <class Interface>
void CDOMNode<Interface>::PutnodeValue(const _variant_t& value) {
    const Visit visit(*document);
    if (node->type == NODE_ELEMENT || node->type == NODE_DOCUMENT) {
        Fail(E_FAIL, L"A node of this type has no value.");
    }
    // Converted before the tree is touched, since a value without a text form raises here.
    const Utf8Text text = TextOfValue(value);
    document->MakeRoom();
    document->Tree().SetValue(node, text);
    document->NoteWaste();
}

template <class Interface>
_bstr_t CDOMNode<Interface>::Gettext() {
    const Visit visit(*document);
    return ToText(xml::TextOf(node));
}

template <class Interface>
void CDOMNode<Interface>::Puttext(const _bstr_t& text) {
    const Visit visit(*document);
    // For an element the children make way for one text node; other types set their value, and a
    // document is refused there.
    if (node->type != NODE_ELEMENT) return PutnodeValue(text);
    document->MakeRoom();
    while (node->firstChild) Unlink(node->firstChild);
    // An empty text leaves no child at all instead of an empty text node.
    if (text.length() > 0) Insert(node, document->Tree().Create(NODE_TEXT, nullptr, Utf8Text(text.view())));
    document->NoteChange();
    document->NoteWaste();
}

template <class Interface>
_bstr_t CDOMNode<Interface>::Getxml() {
    const Visit visit(*document);
    return ToText(Write(document->Tree(), node));
}

template <class Interface>
IXMLDOMNodePtr CDOMNode<Interface>::GetparentNode() {
    // The tree links an attribute to its element, but the DOM gives attributes no parent.
    return document->ObjectOf(node->type == NODE_ATTRIBUTE ? nullptr : node->parent);
}

template <class Interface>
IXMLDOMNodePtr CDOMNode<Interface>::GetfirstChild() {
    return document->ObjectOf(node->firstChild);
}

template <class Interface>
IXMLDOMNodePtr CDOMNode<Interface>::GetlastChild() {
    return document->ObjectOf(node->lastChild);
}

template <class Interface>
IXMLDOMNodePtr CDOMNode<Interface>::GetnextSibling() {
    // What follows an attribute in the tree is the element's next attribute, which is no sibling.
    return document->ObjectOf(node->type == NODE_ATTRIBUTE ? nullptr : node->next);
}

template <class Interface>
IXMLDOMNodeListPtr CDOMNode<Interface>::GetchildNodes() {
    return ListOfChildren(this);
}

template <class Interface>
IXMLDOMNamedNodeMapPtr CDOMNode<Interface>::Getattributes() {
    return node->type == NODE_ELEMENT ? MapOfAttributes(this) : nullptr;
}

template <class Interface>
IXMLDOMDocument2Ptr CDOMNode<Interface>::GetownerDocument() {
    return node->type == NODE_DOCUMENT ? nullptr : document;
}

template <class Interface>
IXMLDOMNodePtr CDOMNode<Interface>::insertBefore(IXMLDOMNode* child, IXMLDOMNode* reference) {
    const Visit visit(*document);
    NodeObject& added = Of(child);
    CheckPlace(node, added.node, nullptr);
    if (reference) CheckChild(node, Of(reference).node);
    // A node put before itself is already in place.
    if (child != reference) {
        document->MakeRoom();
        Node* moved = document->TakeIn(added);
        // The reference's node is read from its object again, because an object's node can be
        // replaced and a pointer kept from the checks would not follow that.
        Insert(node, moved, reference ? Of(reference).node : nullptr);
    }
    return child;
}

template <class Interface>
IXMLDOMNodePtr CDOMNode<Interface>::replaceChild(IXMLDOMNode* child, IXMLDOMNode* old) {
    const Visit visit(*document);
    NodeObject& added = Of(child);
    NodeObject& replaced = Of(old);
    CheckPlace(node, added.node, replaced.node);
    CheckChild(node, replaced.node);
    if (child != old) {
        document->MakeRoom();
        Node* moved = document->TakeIn(added);
        // The old node marks the place until the new one is in: when x replaces b, a b c becomes a
        // x b c and then a x c.
        Insert(node, moved, replaced.node);
        Unlink(replaced.node);
    }
    return old;
}

template <class Interface>
IXMLDOMNodePtr CDOMNode<Interface>::removeChild(IXMLDOMNode* child) {
    const Visit visit(*document);
    NodeObject& removed = Of(child);
    CheckChild(node, removed.node);
    // The node is only unlinked; the caller gets its object back and can insert it again.
    Unlink(removed.node);
    document->NoteChange();
    return child;
}

template <class Interface>
IXMLDOMNodePtr CDOMNode<Interface>::cloneNode(bool deep) {
    const Visit visit(*document);
    document->MakeRoom();
    return document->ObjectOf(document->Tree().Copy(node, deep));
}

template <class Interface>
IXMLDOMNodeListPtr CDOMNode<Interface>::selectNodes(const _bstr_t& query) {
    const Visit visit(*document);
    return ListOfNodes(*document,
                       Select(document->Tree(), node, query.view(), document->Namespaces(), false));
}

template <class Interface>
IXMLDOMNodePtr CDOMNode<Interface>::selectSingleNode(const _bstr_t& query) {
    const Visit visit(*document);
    const std::vector<Node*> found =
        Select(document->Tree(), node, query.view(), document->Namespaces(), true);
    return found.empty() ? nullptr : document->ObjectOf(found.front());
}

// The bodies stand in this file alone, so an interface needs its instantiation here; a further one
// without it would not link.
template class CDOMNode<IXMLDOMNode>;
template class CDOMNode<IXMLDOMElement>;
template class CDOMNode<IXMLDOMAttribute>;
template class CDOMNode<IXMLDOMDocument2>;

_variant_t CDOMElement::getAttribute(const _bstr_t& name) {
    const Visit visit(*document);
    if (const Node* attribute = FindAttribute(node, Utf8Text(name.view()))) return ToValue(attribute->value);
    // VT_NULL tells a missing attribute from one whose value is empty.
    _variant_t none;
    none.vt = VT_NULL;
    return none;
}

void CDOMElement::setAttribute(const _bstr_t& name, const _variant_t& value) {
    const Visit visit(*document);
    const Utf8Text writtenName(name.view());
    if (!IsQualifiedName(writtenName)) Fail(E_INVALIDARG, L"This is no name: " + name.str());
    const Utf8Text text = TextOfValue(value);
    document->MakeRoom();
    document->Tree().SetAttribute(node, writtenName, text);
    document->NoteWaste();
}

void CDOMElement::removeAttribute(const _bstr_t& name) {
    const Visit visit(*document);
    if (Node* attribute = FindAttribute(node, Utf8Text(name.view()))) {
        Unlink(attribute);
        document->NoteWaste();
    }
}

template <class Base>
ULONG CountedNode<Base>::Release() {
    // The count starts at 0, so the first AddRef makes it 1. Forget has to run before the delete,
    // while the object still exists, and the result is returned from a copy because the count is
    // gone by then.
    const ULONG left = --references_;
    if (left == 0) {
        this->document->Forget(*this);
        delete this;
    }
    return left;
}

template class CountedNode<CDOMNode<IXMLDOMNode>>;
template class CountedNode<CDOMElement>;
template class CountedNode<CDOMNode<IXMLDOMAttribute>>;

}  // namespace xml
