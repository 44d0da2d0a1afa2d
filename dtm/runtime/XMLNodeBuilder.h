#pragma once

#include "platform/xml/Dom.h"

// Writes a document element by element. Each new element stands below the current one and becomes the current
// one itself.
class XMLNodeBuilder {
public:
    XMLNodeBuilder();  // a new document
    XMLNodeBuilder(IXMLDOMDocument2* document, IXMLDOMNode* node) : document_(document), node_(node) {}

    void AddPlainElement(const _bstr_t& name);  // in no namespace of its own
    void AddElement(const _bstr_t& name, const _bstr_t& namespaceUri);
    void SetAttribute(const _bstr_t& name, const _bstr_t& value);
    void MoveToParent();

    const IXMLDOMDocument2Ptr& GetDocument() const { return document_; }

private:
    void Append(IXMLDOMNode* element);

    IXMLDOMDocument2Ptr document_;
    IXMLDOMNodePtr node_;  // empty at the document itself
};
