#pragma once

#include <utility>

#include "platform/com/Object.h"
#include "platform/xml/Dom.h"
#include "platform/xml/Tree.h"

class CDOMDocument;

namespace xml {

// What the objects of Dom.h have in common: the node that they stand for. A node has at most one object,
// which its document makes on demand and which keeps the document alive.
class NodeObject {
public:
    // Only this folder asks for it; the answer is no new reference.
    static constexpr GUID iid = "5C1D5C5F-2B0A-4A39-9D62-7A9E3E0B5F11"_guid;
    // Raises E_INVALIDARG for null and for what is no node of ours.
    static NodeObject& Of(IXMLDOMNode* node);

    Node* node = nullptr;
    CDOMDocument* document = nullptr;
    ULONG moves = 0;  // how often node and document have been replaced

    // The objects of a document form a list that begins at `first`.
    void Join(NodeObject*& first) {
        next_ = first;
        if (next_) next_->link_ = &next_;
        link_ = &first;
        first = this;
    }
    void Leave() {
        *link_ = next_;
        if (next_) next_->link_ = link_;
    }
    static void MoveList(NodeObject*& from, NodeObject*& to) {
        to = std::exchange(from, nullptr);
        if (to) to->link_ = &to;
    }

protected:
    NodeObject() = default;
    ~NodeObject() = default;

private:
    NodeObject* next_ = nullptr;
    NodeObject** link_ = nullptr;  // what points at this object
};

// The methods that all nodes share.
template <class Interface>
class CDOMNode : public CComObjectRoot<IDispatchImpl<Interface>>, public NodeObject {
public:
    _bstr_t GetnodeName() override;
    _bstr_t GetbaseName() override;
    _bstr_t GetnamespaceURI() override;
    DOMNodeType GetnodeType() override;
    _variant_t GetnodeValue() override;
    void PutnodeValue(const _variant_t& value) override;
    _bstr_t Gettext() override;
    void Puttext(const _bstr_t& text) override;
    _bstr_t Getxml() override;

    IXMLDOMNodePtr GetparentNode() override;
    IXMLDOMNodePtr GetfirstChild() override;
    IXMLDOMNodePtr GetlastChild() override;
    IXMLDOMNodePtr GetnextSibling() override;
    IXMLDOMNodeListPtr GetchildNodes() override;
    IXMLDOMNamedNodeMapPtr Getattributes() override;
    IXMLDOMDocument2Ptr GetownerDocument() override;

    IXMLDOMNodePtr appendChild(IXMLDOMNode* child) override { return insertBefore(child, nullptr); }
    IXMLDOMNodePtr insertBefore(IXMLDOMNode* child, IXMLDOMNode* reference) override;
    IXMLDOMNodePtr replaceChild(IXMLDOMNode* child, IXMLDOMNode* old) override;
    IXMLDOMNodePtr removeChild(IXMLDOMNode* child) override;
    IXMLDOMNodePtr cloneNode(bool deep) override;

    IXMLDOMNodeListPtr selectNodes(const _bstr_t& query) override;
    IXMLDOMNodePtr selectSingleNode(const _bstr_t& query) override;

protected:
    ~CDOMNode() = default;

    HRESULT InternalQueryInterface(REFIID iid, void** object) {
        if (object && iid == NodeObject::iid) {
            *object = static_cast<NodeObject*>(this);
            return S_OK;
        }
        return CComObjectRoot<IDispatchImpl<Interface>>::InternalQueryInterface(iid, object);
    }
};

class CDOMElement : public CDOMNode<IXMLDOMElement> {
public:
    _variant_t getAttribute(const _bstr_t& name) override;
    void setAttribute(const _bstr_t& name, const _variant_t& value) override;
    void removeAttribute(const _bstr_t& name) override;
};

template <class Class, class... Arguments>
_com_ptr_t<CComObject<Class>> Make(Arguments&&... arguments) {
    _com_ptr_t<CComObject<Class>> made;
    _com_util_CheckError(CComObject<Class>::CreateInstance(made, std::forward<Arguments>(arguments)...));
    return made;
}

// The counted object of a node that is no document. Like the node it is used by one thread at a time.
template <class Base>
class CountedNode final : public Base {
public:
    HRESULT QueryInterface(REFIID iid, void** object) override {
        return this->InternalQueryInterface(iid, object);
    }
    ULONG AddRef() override { return ++references_; }
    ULONG Release() override;

private:
    ULONG references_ = 0;
};

}  // namespace xml
