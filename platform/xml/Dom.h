#pragma once

#include "platform/com/ComError.h"
#include "platform/com/ComPtr.h"
#include "platform/com/Variant.h"

// The XML document tree. The interfaces have the face of the platform's generated wrappers: results are
// returned, a failure raises _com_error, and nothing found is an empty pointer.
//
// Names are kept as written. White-space-only text is dropped on loading. Nodes move freely between documents
// and keep their document alive. No DTD and no external entity is ever read.
//
// A document with all its nodes belongs to one thread at a time, even for reading: selecting notes where it
// has been, and nodes get their objects on demand. The sanitizer builds check it (platform/xml/Visit.h).
//
// Queries are paths of names, not full XPath: see platform/xml/Selection.h.

struct IXMLDOMNode;
struct IXMLDOMElement;
struct IXMLDOMAttribute;
struct IXMLDOMNodeList;
struct IXMLDOMNamedNodeMap;
struct IXMLDOMParseError;
struct IXMLDOMSchemaCollection;
struct IXMLDOMDocument2;

using IXMLDOMNodePtr = _com_ptr_t<IXMLDOMNode>;
using IXMLDOMElementPtr = _com_ptr_t<IXMLDOMElement>;
using IXMLDOMAttributePtr = _com_ptr_t<IXMLDOMAttribute>;
using IXMLDOMNodeListPtr = _com_ptr_t<IXMLDOMNodeList>;
using IXMLDOMNamedNodeMapPtr = _com_ptr_t<IXMLDOMNamedNodeMap>;
using IXMLDOMParseErrorPtr = _com_ptr_t<IXMLDOMParseError>;
using IXMLDOMSchemaCollectionPtr = _com_ptr_t<IXMLDOMSchemaCollection>;
using IXMLDOMDocument2Ptr = _com_ptr_t<IXMLDOMDocument2>;

enum DOMNodeType : LONG {
    NODE_ELEMENT = 1,
    NODE_ATTRIBUTE = 2,
    NODE_TEXT = 3,
    NODE_CDATA_SECTION = 4,
    NODE_PROCESSING_INSTRUCTION = 7,
    NODE_COMMENT = 8,
    NODE_DOCUMENT = 9,
};

struct IXMLDOMNode : IDispatch {
    static constexpr GUID iid = "2933BF80-7B36-11D2-B20E-00C04F983E60"_guid;
    using Parent = IDispatch;

    virtual _bstr_t GetnodeName() = 0;  // as written
    virtual _bstr_t GetbaseName() = 0;  // without prefix
    virtual _bstr_t GetnamespaceURI() = 0;
    virtual DOMNodeType GetnodeType() = 0;
    virtual _variant_t GetnodeValue() = 0;  // VT_NULL for an element
    virtual void PutnodeValue(const _variant_t& value) = 0;
    virtual _bstr_t Gettext() = 0;
    virtual void Puttext(const _bstr_t& text) = 0;
    virtual _bstr_t Getxml() = 0;

    virtual IXMLDOMNodePtr GetparentNode() = 0;
    virtual IXMLDOMNodePtr GetfirstChild() = 0;
    virtual IXMLDOMNodePtr GetlastChild() = 0;
    virtual IXMLDOMNodePtr GetnextSibling() = 0;
    virtual IXMLDOMNodeListPtr GetchildNodes() = 0;
    virtual IXMLDOMNamedNodeMapPtr Getattributes() = 0;  // empty pointer for anything but an element
    virtual IXMLDOMDocument2Ptr GetownerDocument() = 0;

    // These take nodes of any document and return the node that now stands in the tree.
    virtual IXMLDOMNodePtr appendChild(IXMLDOMNode* child) = 0;
    virtual IXMLDOMNodePtr insertBefore(IXMLDOMNode* child, IXMLDOMNode* reference) = 0;  // null: at the end
    virtual IXMLDOMNodePtr replaceChild(IXMLDOMNode* child, IXMLDOMNode* old) = 0;  // returns the old one
    virtual IXMLDOMNodePtr removeChild(IXMLDOMNode* child) = 0;
    virtual IXMLDOMNodePtr cloneNode(bool deep) = 0;

    // The result is a snapshot in document order.
    virtual IXMLDOMNodeListPtr selectNodes(const _bstr_t& query) = 0;
    virtual IXMLDOMNodePtr selectSingleNode(const _bstr_t& query) = 0;
};

struct IXMLDOMElement : IXMLDOMNode {
    static constexpr GUID iid = "2933BF86-7B36-11D2-B20E-00C04F983E60"_guid;
    using Parent = IXMLDOMNode;

    virtual _variant_t getAttribute(const _bstr_t& name) = 0;  // VT_NULL when there is none
    virtual void setAttribute(const _bstr_t& name, const _variant_t& value) = 0;
    virtual void removeAttribute(const _bstr_t& name) = 0;
};

struct IXMLDOMAttribute : IXMLDOMNode {
    static constexpr GUID iid = "2933BF85-7B36-11D2-B20E-00C04F983E60"_guid;
    using Parent = IXMLDOMNode;
};

struct IXMLDOMNodeList : IDispatch {
    static constexpr GUID iid = "2933BF82-7B36-11D2-B20E-00C04F983E60"_guid;
    using Parent = IDispatch;

    virtual LONG Getlength() = 0;
    virtual IXMLDOMNodePtr Getitem(LONG index) = 0;
    virtual IXMLDOMNodePtr nextNode() = 0;
    virtual void reset() = 0;
};

struct IXMLDOMNamedNodeMap : IDispatch {
    static constexpr GUID iid = "2933BF83-7B36-11D2-B20E-00C04F983E60"_guid;
    using Parent = IDispatch;

    virtual LONG Getlength() = 0;
    virtual IXMLDOMNodePtr Getitem(LONG index) = 0;
    virtual IXMLDOMNodePtr setNamedItem(IXMLDOMNode* attribute) = 0;
};

struct IXMLDOMParseError : IDispatch {
    static constexpr GUID iid = "3EFAA426-272F-11D2-836F-0000F87A7782"_guid;
    using Parent = IDispatch;

    virtual LONG GeterrorCode() = 0;  // 0 after success
    virtual _bstr_t Geturl() = 0;
    virtual _bstr_t Getreason() = 0;
    virtual _bstr_t GetsrcText() = 0;
    virtual LONG Getline() = 0;
    virtual LONG Getlinepos() = 0;
    virtual LONG Getfilepos() = 0;
};

// The shared cache of XDR schemas; free-threaded. Schemas name one another by "x-schema:File.xml": looked up
// in the cache or beside the file being added, whatever the order of adding.
struct IXMLDOMSchemaCollection : IDispatch {
    static constexpr GUID iid = "373984C8-B845-449B-91E7-45AC83036ADE"_guid;
    using Parent = IDispatch;

    virtual void add(const _bstr_t& namespaceUri, const _variant_t& path) = 0;
    virtual IXMLDOMNodePtr get(const _bstr_t& namespaceUri) = 0;  // empty for an unknown one
    virtual LONG Getlength() = 0;
    virtual _bstr_t GetnamespaceURI(LONG index) = 0;
};

struct IXMLDOMDocument2 : IXMLDOMNode {
    static constexpr GUID iid = "2933BF95-7B36-11D2-B20E-00C04F983E60"_guid;
    using Parent = IXMLDOMNode;

    virtual void Putasync(bool async) = 0;
    virtual void PutvalidateOnParse(bool validate) = 0;
    virtual void PutresolveExternals(bool resolve) = 0;  // kept, without effect
    virtual void Putschemas(const _variant_t& collection) = 0;
    virtual IXMLDOMSchemaCollectionPtr Getnamespaces() = 0;  // every namespace that the document declares
    virtual void setProperty(const _bstr_t& name, const _variant_t& value) = 0;

    // False when it cannot be read, parsed or validated; the document is then empty.
    virtual bool load(const _variant_t& path) = 0;
    virtual bool loadXML(const _bstr_t& text) = 0;
    virtual IXMLDOMParseErrorPtr GetparseError() = 0;  // also after success

    virtual IXMLDOMElementPtr GetdocumentElement() = 0;
    virtual IXMLDOMElementPtr createElement(const _bstr_t& name) = 0;
    virtual IXMLDOMAttributePtr createAttribute(const _bstr_t& name) = 0;
    virtual IXMLDOMNodePtr createNode(const _variant_t& type, const _bstr_t& name, const _bstr_t& uri) = 0;
};

// The classes are created with CoCreateInstance, as everywhere on the platform.
extern const CLSID CLSID_DOMDocument30;
extern const CLSID CLSID_XMLSchemaCache30;

// The text as it stands between the quotes of an attribute, for the few places that join XML as text.
std::wstring EscapeXmlAttribute(std::wstring_view value);
