#pragma once

#include "dtm/runtime/NamespaceManager.h"
#include "platform/xml/Dom.h"

// Goes through the nodes that a query selects in a text.
class XMLNodeCursor {
public:
    // Throws like CXMLLoader::LoadFromString.
    void Load(const _bstr_t& text, const _bstr_t& query, bool validate, const CNamespaceManager& namespaces);

    bool Next();                                             // false behind the last node
    const IXMLDOMNodePtr& GetNode() const { return node_; }  // empty before the first Next and at the end

private:
    IXMLDOMNodeListPtr nodes_;
    IXMLDOMNodePtr node_;
};
