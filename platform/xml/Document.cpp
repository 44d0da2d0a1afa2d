/*
 * Keeps an XML document as a tree and gives out COM objects that stand for its nodes. Loading
 * clears the tree, parses into it, validates when schemas are set, and clears it again on failure.
 * ObjectOf makes an object on demand and joins it to a list; while that list has entries, self_
 * keeps the document alive. Nodes change trees by being copied in Transfer, which hooks their
 * objects to the copies; taking in a node of another document and replacing the tree both go
 * through it.
 */
#include "platform/xml/Document.h"

#include <algorithm>
#include <unordered_set>

#include "platform/com/ClassObject.h"
#include "platform/system/File.h"
#include "platform/system/Text.h"
#include "platform/xml/Failure.h"
#include "platform/xml/Utf8.h"
#include "platform/xml/Validator.h"

const CLSID CLSID_DOMDocument30 = "F5078F32-C551-11D3-89B9-0000F81FE221"_guid;
const CLSID CLSID_XMLSchemaCache30 = "F5078F34-C551-11D3-89B9-0000F81FE221"_guid;

namespace {

const com::OfferedClass<CDOMDocument> offered(CLSID_DOMDocument30);

// The floor for enough_: a loaded tree of size 1000 may grow to 262144 before MakeRoom rebuilds
// it, one of 300000 to 600000.
constexpr std::size_t leastToTidy = 1 << 18;

// Holds its own copy of the failure, so a later load leaves an error already handed out as it was.
class ParseError : public CComObjectRoot<IDispatchImpl<IXMLDOMParseError>> {
public:
    ParseError(xml::ParseFailure failure, _bstr_t url) : failure_(std::move(failure)), url_(std::move(url)) {}

    LONG GeterrorCode() override { return failure_.code; }
    _bstr_t Geturl() override { return url_; }
    _bstr_t Getreason() override { return failure_.reason; }
    _bstr_t GetsrcText() override { return failure_.sourceText; }
    LONG Getline() override { return failure_.line; }
    LONG Getlinepos() override { return failure_.column; }
    LONG Getfilepos() override { return failure_.position; }

private:
    const xml::ParseFailure failure_;
    const _bstr_t url_;
};

// The namespaces that a document declares; their schemas are those of the cache it was checked with.
class DeclaredNamespaces : public CComObjectRoot<IDispatchImpl<IXMLDOMSchemaCollection>> {
public:
    DeclaredNamespaces(const xml::Tree& tree, IXMLDOMSchemaCollectionPtr schemas)
        : schemas_(std::move(schemas)) {
        // Names are told apart by address, and their texts go into uris_, so the list does not
        // follow later changes to the tree.
        std::unordered_set<const xml::Name*> known;
        const auto note = [&](const xml::Node* node) {
            if (node->uri && !node->uri->text.empty() && known.insert(node->uri).second) {
                uris_.emplace_back(xml::ToBstr(node->uri->text), false);
            }
        };
        for (const xml::Node* node = tree.Document(); node; node = xml::NextBelow(tree.Document(), node)) {
            note(node);
            for (const xml::Node* attribute = node->firstAttribute; attribute; attribute = attribute->next) {
                note(attribute);
            }
        }
    }

    void add(const _bstr_t&, const _variant_t&) override { _com_raise_error(E_NOTIMPL); }
    IXMLDOMNodePtr get(const _bstr_t& uri) override { return schemas_ ? schemas_->get(uri) : nullptr; }
    LONG Getlength() override { return static_cast<LONG>(uris_.size()); }
    _bstr_t GetnamespaceURI(LONG index) override {
        if (index < 0 || index >= Getlength()) _com_raise_error(E_INVALIDARG);
        return uris_[index];
    }

private:
    const IXMLDOMSchemaCollectionPtr schemas_;
    std::vector<_bstr_t> uris_;
};

// From declarations as they stand in a tag. The last ones are remembered: most documents get the same.
std::shared_ptr<const xml::SelectionNamespaces> ReadNamespaces(std::wstring_view declarations) {
    // One memory for each thread needs no lock. The result is const, so several documents can
    // share it.
    static thread_local std::wstring lastText;
    static thread_local std::shared_ptr<const xml::SelectionNamespaces> last;

    if (declarations.empty()) return nullptr;
    if (last && declarations == lastText) return last;
    xml::Tree tree;
    xml::ParseFailure failure;
    // Wrapped in an element, the declarations are read by the ordinary parser: xmlns:a='u' becomes
    // an attribute of x and gives the pair a and u.
    if (!xml::ParseText(tree, L"<x " + std::wstring(declarations) + L"/>", failure)) {
        xml::Fail(E_INVALIDARG, L"These are no namespace declarations: " + std::wstring(declarations));
    }
    xml::SelectionNamespaces namespaces;
    const xml::Node* attribute = tree.DocumentElement()->firstAttribute;
    for (; attribute; attribute = attribute->next) {
        const xml::Name* prefix = attribute->name->declares;
        if (prefix && !prefix->text.empty()) namespaces.emplace_back(prefix->text, attribute->value);
    }
    last = std::make_shared<const xml::SelectionNamespaces>(std::move(namespaces));
    lastText = declarations;
    return last;
}

}  // namespace

CDOMDocument::CDOMDocument() {
    document = this;
    Replace(std::make_unique<xml::Tree>(), false);
}

const xml::SelectionNamespaces& CDOMDocument::Namespaces() const {
    static const xml::SelectionNamespaces none;
    return namespaces_ ? *namespaces_ : none;
}

void CDOMDocument::Putschemas(const _variant_t& collection) {
    const bool isObject = collection.vt == VT_DISPATCH || collection.vt == VT_UNKNOWN;
    // Null and empty take the collection away. Another value raises an error, but the former
    // collection is gone by then.
    schemas_ = isObject ? IXMLDOMSchemaCollectionPtr(collection.punkVal) : nullptr;
    if (!schemas_ && collection.vt != VT_NULL && collection.vt != VT_EMPTY) {
        xml::Fail(E_INVALIDARG, L"This is no schema collection.");
    }
}

IXMLDOMSchemaCollectionPtr CDOMDocument::Getnamespaces() {
    const xml::Visit visit(*this);
    return xml::Make<DeclaredNamespaces>(*tree_, schemas_);
}

void CDOMDocument::setProperty(const _bstr_t& name, const _variant_t& value) {
    if (name != L"SelectionNamespaces") xml::Fail(E_INVALIDARG, L"Unknown property: " + name.str());
    // An empty text removes the namespaces; a text that fails leaves the former ones, as the
    // assignment is not reached.
    namespaces_ = ReadNamespaces(static_cast<_bstr_t>(value).view());
}

bool CDOMDocument::load(const _variant_t& path) {
    const xml::Visit visit(*this);
    // Reset before reading, so that after a failure the document is empty and parseError tells of
    // this path.
    failure_ = {};
    url_ = path;
    Clear();
    std::string bytes;
    if (const DWORD error = ReadWholeFile(url_.str(), bytes)) {
        // Makes an HRESULT of a Win32 error: 2 becomes 0x80070002.
        failure_.code = static_cast<HRESULT>(0x80070000 | error);
        failure_.reason = _com_error(failure_.code).ErrorMessage().str();
        return false;
    }
    // These two bytes mark UTF-16 in little-endian order. They are cut off, and the text goes the
    // way of loadXML.
    if (bytes.starts_with("\xFF\xFE")) return Load(FromUtf16Le(std::string_view(bytes).substr(2)));
    const bool parsed = xml::ParseBytes(*tree_, bytes, failure_);
    return Finish(parsed, [&bytes] { return bytes; });
}

bool CDOMDocument::loadXML(const _bstr_t& text) {
    const xml::Visit visit(*this);
    failure_ = {};
    url_ = {};
    Clear();
    return Load(text.view());
}

bool CDOMDocument::Load(std::wstring_view text) {
    const bool parsed = xml::ParseText(*tree_, text, failure_);
    return Finish(parsed, [text] { return ToUtf8(text); });
}

// Checks what has been parsed; `source` gives its bytes when an error is to be found in them.
template <class Source>
bool CDOMDocument::Finish(bool parsed, Source source) {
    if (parsed && validate_ && schemas_) {
        if (std::optional<xml::ValidationError> error = xml::ValidateDocument(*tree_, schemas_)) {
            // An error at an attribute is reported at the place of its element. This must come
            // before Clear, which throws away the tree that the node belongs to.
            const xml::Node* wrong = error->node->type == NODE_ATTRIBUTE ? error->node->parent : error->node;
            xml::Locate(source(), wrong->place, failure_);
            failure_.code = error->code;
            failure_.reason = std::move(error->reason);
            parsed = false;
        }
    }
    if (!parsed) Clear();
    NoteChange();
    enough_ = std::max(leastToTidy, 2 * tree_->Size());
    return parsed;
}

void CDOMDocument::Clear() {
    if (!tree_->IsNew()) Replace(std::make_unique<xml::Tree>(), false);
}

IXMLDOMParseErrorPtr CDOMDocument::GetparseError() {
    return xml::Make<ParseError>(failure_, url_);
}

IXMLDOMElementPtr CDOMDocument::GetdocumentElement() {
    return ObjectOf(tree_->DocumentElement());
}

IXMLDOMElementPtr CDOMDocument::createElement(const _bstr_t& name) {
    return Create(NODE_ELEMENT, name.view(), {});
}

IXMLDOMAttributePtr CDOMDocument::createAttribute(const _bstr_t& name) {
    return Create(NODE_ATTRIBUTE, name.view(), {});
}

IXMLDOMNodePtr CDOMDocument::createNode(const _variant_t& type, const _bstr_t& name, const _bstr_t& uri) {
    const auto kind = static_cast<DOMNodeType>(static_cast<LONG>(type));
    switch (kind) {
        case NODE_ELEMENT:
        case NODE_ATTRIBUTE: return Create(kind, name.view(), uri.view());
        case NODE_TEXT:
        case NODE_CDATA_SECTION:
        case NODE_COMMENT: return Create(kind, {}, {});
        default: xml::Fail(E_INVALIDARG, L"Nodes of this type cannot be created.");
    }
}

IXMLDOMNodePtr CDOMDocument::Create(DOMNodeType type, std::wstring_view name, std::wstring_view uri) {
    const xml::Visit visit(*this);
    const xml::Utf8Text writtenName(name);
    const bool named = type == NODE_ELEMENT || type == NODE_ATTRIBUTE;
    if (named && !xml::IsQualifiedName(writtenName)) {
        xml::Fail(E_INVALIDARG, L"This is no name: " + std::wstring(name));
    }
    // Must come before the node is made: a rebuild carries over the content and the nodes with
    // objects, and a new node has neither a parent nor an object yet.
    MakeRoom();
    xml::Node* node = tree_->Create(type, named ? tree_->Intern(writtenName) : nullptr);
    // An attribute without prefix is in no namespace.
    if (!uri.empty() && (type == NODE_ELEMENT || !node->name->prefix->text.empty()) &&
        !node->name->declares) {
        node->uri = tree_->InternUri(xml::Utf8Text(uri));
    }
    return ObjectOf(node);
}

IXMLDOMNodePtr CDOMDocument::cloneNode(bool deep) {
    const xml::Visit visit(*this);
    const auto clone = xml::Make<CDOMDocument>();
    // The clone is a document of its own with the same selection namespaces; schemas and the
    // validation switch are not taken over.
    clone->namespaces_ = namespaces_;
    for (const xml::Node* child = deep ? node->firstChild : nullptr; child; child = child->next) {
        xml::Insert(clone->node, clone->tree_->Copy(child, true));
    }
    return clone;
}

IXMLDOMNodePtr CDOMDocument::ObjectOf(xml::Node* wanted) {
    const xml::Visit visit(*this);
    if (!wanted) return nullptr;
    // A node has at most one object at a time, so repeated calls give the same one. The root node
    // finds the document itself here, as Replace has set it.
    if (wanted->object) return wanted->object;
    const auto make = [this, wanted](auto* object) {
        object->node = wanted;
        object->document = this;
        object->Join(objects_);
        wanted->object = object;
        StayOrEnd();
        return IXMLDOMNodePtr(object);
    };
    switch (wanted->type) {
        case NODE_ELEMENT: return make(new xml::CountedNode<xml::CDOMElement>);
        case NODE_ATTRIBUTE: return make(new xml::CountedNode<xml::CDOMNode<IXMLDOMAttribute>>);
        default: return make(new xml::CountedNode<xml::CDOMNode<IXMLDOMNode>>);
    }
}

void CDOMDocument::Forget(xml::NodeObject& object) {
    { const xml::Visit visit(*this); }  // the document may end below
    object.node->object = nullptr;
    // A node without a parent may now be out of reach, so its memory counts as waste.
    if (!object.node->parent) NoteWaste();
    object.Leave();
    StayOrEnd();
}

// self_ makes the document hold itself while the list has entries, so a caller may keep just a
// node. Clearing it can destroy the document; no member may be touched afterwards.
void CDOMDocument::StayOrEnd() {
    if (objects_ && !self_) self_ = this;
    if (!objects_) self_ = nullptr;
}

xml::Node* CDOMDocument::TakeIn(xml::NodeObject& object) {
    NoteChange();
    const IXMLDOMNodePtr source = object.document;  // it may lose its last object here
    const xml::Visit visit(*object.document);
    object.document->NoteChange();
    if (object.document != this) object.document->NoteWaste();  // the node's memory stays there
    xml::Unlink(object.node);
    // Within one document the same node is returned; from another one it is a copy, so callers
    // must go on with the result.
    return object.document == this ? object.node : Transfer(object.node);
}

// Copies what begins at `from`, in another tree, into this one and lets its objects stand for the copy.
xml::Node* CDOMDocument::Transfer(xml::Node* from) {
    const auto hand = [this](xml::Node* old, xml::Node* now) {
        if (!old->object) return;
        xml::NodeObject& object = xml::NodeObject::Of(old->object);
        CDOMDocument* before = std::exchange(object.document, this);
        now->object = std::exchange(old->object, nullptr);
        object.node = now;
        ++object.moves;
        // An object is in one list at a time: it leaves that of its old document, or the one set
        // aside by Replace, and then joins this one.
        object.Leave();
        object.Join(objects_);
        StayOrEnd();
        before->StayOrEnd();
    };

    xml::Node* top = tree_->Copy(from, true);
    // The copy has the same shape, so both walks keep step and each old node meets its own copy.
    for (xml::Node *old = from, *now = top; old;
         old = xml::NextBelow(from, old), now = xml::NextBelow(top, now)) {
        hand(old, now);
        for (xml::Node *a = old->firstAttribute, *b = now->firstAttribute; a; a = a->next, b = b->next)
            hand(a, b);
    }
    return top;
}

void CDOMDocument::MakeRoom() {
    if (wasteful_ && tree_->Size() > enough_) Replace(std::make_unique<xml::Tree>(), true);
}

void CDOMDocument::Replace(std::unique_ptr<xml::Tree> tree, bool keepContent) {
    const std::unique_ptr<xml::Tree> old = std::exchange(tree_, std::move(tree));
    node = tree_->Document();
    node->object = this;
    NoteChange();

    // The objects are set aside without a call of StayOrEnd, so self_ holds the document while its
    // list is empty. Transfer then takes them out of held one by one.
    xml::NodeObject* held = nullptr;
    xml::NodeObject::MoveList(objects_, held);
    for (xml::Node* child = old && keepContent ? old->Document()->firstChild : nullptr; child;
         child = child->next) {
        xml::Insert(node, Transfer(child));
    }
    // What somebody still holds lives on beside the content.
    while (held) {
        // Goes up to the highest node below the old root and moves that whole branch. An object
        // held before a load thus keeps the nodes around it, though the branch is not inserted
        // into the new content. Each round moves at least the first entry, so the loop ends.
        xml::Node* top = held->node;
        while (top->parent && top->parent != old->Document()) top = top->parent;
        Transfer(top);
    }
    wasteful_ = false;
    enough_ = std::max(leastToTidy, 2 * tree_->Size());
}
