#pragma once

#include <string>

#include "platform/xml/Dom.h"

// The prefixes that the queries on a document may use.
class CNamespaceManager {
public:
    void AddNamespace(const std::wstring& prefix, const std::wstring& uri);
    // Without any prefix the document stays as it is.
    void SetSelectionNamespaces(IXMLDOMDocument2* document) const;

private:
    _variant_t
        declarations_;  // the text as the document takes it; it is set on every document that is loaded
};

// The common FDT schemas: fdt, dtmInfo, appId, func and ops.
const CNamespaceManager& GetFdtCommonNamespaceManager();
// No prefixes.
const CNamespaceManager& GetNullNamespaceManager();
