/*
 * Parses a text with the shared loader and steps through the nodes that the query selects; Load
 * has to come before Next.
 */
#include "dtm/runtime/XMLNodeCursor.h"

#include "dtm/runtime/XMLLoader.h"

void XMLNodeCursor::Load(const _bstr_t& text, const _bstr_t& query, bool validate,
                         const CNamespaceManager& namespaces) {
    nodes_ = GetXMLLoader().LoadFromString(text, validate, namespaces)->selectNodes(query);
    node_ = nullptr;
}

bool XMLNodeCursor::Next() {
    node_ = nodes_->nextNode();
    return static_cast<bool>(node_);
}
