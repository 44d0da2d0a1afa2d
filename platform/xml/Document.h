#pragma once

#include <memory>

#include "platform/xml/NodeObject.h"
#include "platform/xml/Parser.h"
#include "platform/xml/Selection.h"
#include "platform/xml/Visit.h"

// The document: its tree, the objects that stand for the tree's nodes, and the settings of loading.
class CDOMDocument : public xml::CDOMNode<IXMLDOMDocument2>, public xml::VisitedDocument {
public:
    CDOMDocument();

    void Putasync(bool async) override {}
    void PutvalidateOnParse(bool validate) override { validate_ = validate; }
    void PutresolveExternals(bool resolve) override {}
    void Putschemas(const _variant_t& collection) override;
    IXMLDOMSchemaCollectionPtr Getnamespaces() override;
    void setProperty(const _bstr_t& name, const _variant_t& value) override;

    bool load(const _variant_t& path) override;
    bool loadXML(const _bstr_t& text) override;
    IXMLDOMParseErrorPtr GetparseError() override;

    IXMLDOMElementPtr GetdocumentElement() override;
    IXMLDOMElementPtr createElement(const _bstr_t& name) override;
    IXMLDOMAttributePtr createAttribute(const _bstr_t& name) override;
    IXMLDOMNodePtr createNode(const _variant_t& type, const _bstr_t& name, const _bstr_t& uri) override;
    IXMLDOMNodePtr cloneNode(bool deep) override;

    xml::Tree& Tree() { return *tree_; }
    const xml::SelectionNamespaces& Namespaces() const;

    // The object of a node of this document; empty for null.
    IXMLDOMNodePtr ObjectOf(xml::Node* node);
    // Called when the last reference to a node's object goes; the document may end here.
    void Forget(xml::NodeObject& object);

    // Takes a node of any document out of its place, ready to be put into this one.
    xml::Node* TakeIn(xml::NodeObject& object);
    // Counts the changes to the order of the nodes.
    ULONG Changes() const { return changes_; }
    void NoteChange() { ++changes_; }

    // A tree never gives back the memory of single nodes and values. So whoever is about to add something
    // calls MakeRoom first, before touching any node: when much was thrown away, the rest moves to a new
    // tree.
    void MakeRoom();
    void NoteWaste() { wasteful_ = true; }

private:
    bool Load(std::wstring_view text);
    template <class Source>
    bool Finish(bool parsed, Source source);
    void Clear();
    void Replace(std::unique_ptr<xml::Tree> tree, bool keepContent);
    xml::Node* Transfer(xml::Node* from);
    void StayOrEnd();
    IXMLDOMNodePtr Create(DOMNodeType type, std::wstring_view name, std::wstring_view uri);

    std::unique_ptr<xml::Tree> tree_;
    xml::NodeObject* objects_ = nullptr;  // the first of the list
    IXMLDOMNodePtr self_;                 // while there is one
    ULONG changes_ = 0;
    bool wasteful_ = false;
    std::size_t enough_ = 0;  // a tree up to this size is left alone

    bool validate_ = true;
    IXMLDOMSchemaCollectionPtr schemas_;
    std::shared_ptr<const xml::SelectionNamespaces> namespaces_;  // null for none
    xml::ParseFailure failure_;
    _bstr_t url_;
};
