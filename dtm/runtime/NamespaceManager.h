#pragma once

#include "platform/xml/Dom.h"

// The prefixes that the queries on a document may use, written as in a tag. A constant of the code:
//
//     constexpr CNamespaceManager deviceList(L"xmlns:devList='x-schema:DTMDeviceListSchema.xml'");
class CNamespaceManager {
public:
    constexpr explicit CNamespaceManager(const wchar_t* declarations) : declarations_(declarations) {}

    void SetSelectionNamespaces(IXMLDOMDocument2* document) const;

private:
    const wchar_t* declarations_;  // null leaves the document as it is
};

// The common FDT schemas: fdt, dtmInfo, appId, func and ops.
const CNamespaceManager& GetFdtCommonNamespaceManager();
// No prefixes.
const CNamespaceManager& GetNullNamespaceManager();
