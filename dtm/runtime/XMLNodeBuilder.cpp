/*
 * Keeps a current node and appends below it, so the order of the calls gives the shape of the
 * document.
 */
#include "dtm/runtime/XMLNodeBuilder.h"

XMLNodeBuilder::XMLNodeBuilder() {
    document_.CreateInstance(CLSID_DOMDocument30);
}

void XMLNodeBuilder::AddPlainElement(const _bstr_t& name) {
    Append(document_->createElement(name));
}

void XMLNodeBuilder::AddElement(const _bstr_t& name, const _bstr_t& namespaceUri) {
    Append(document_->createNode(_variant_t(LONG{NODE_ELEMENT}), name, namespaceUri));
}

void XMLNodeBuilder::Append(IXMLDOMNode* element) {
    IXMLDOMNode* const parent = node_ ? node_.GetInterfacePtr() : document_.GetInterfacePtr();
    node_ = parent->appendChild(element);
}

void XMLNodeBuilder::SetAttribute(const _bstr_t& name, const _bstr_t& value) {
    // Raises _com_error while there is no current element.
    IXMLDOMElementPtr(node_)->setAttribute(name, _variant_t(value));
}

// From the root this gives the document node, and from there an empty one; Append then adds to the
// document in both cases.
void XMLNodeBuilder::MoveToParent() {
    if (node_) node_ = node_->GetparentNode();
}
