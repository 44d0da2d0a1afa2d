#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "platform/com/Object.h"
#include "platform/xml/Dom.h"
#include "platform/xml/Schema.h"

namespace xml {

// The class behind XMLSchemaCache30. A document that is being checked works on the set of schemas as it was
// when the check began.
class SchemaCache : public CComObjectRoot<IDispatchImpl<IXMLDOMSchemaCollection>> {
public:
    // Also adds, for documents only, the schemas that this one refers to and that stand beside its file.
    void add(const _bstr_t& namespaceUri, const _variant_t& path) override;
    IXMLDOMNodePtr get(const _bstr_t& namespaceUri) override;  // a copy for the caller alone
    LONG Getlength() override;
    _bstr_t GetnamespaceURI(LONG index) override;  // in the order of adding

    std::shared_ptr<const SchemaSet> Schemas() const;

private:
    std::mutex changing_;      // held by add for its whole run; lock_ may be taken inside
    mutable std::mutex lock_;  // guards the members below; nothing is locked inside
    std::shared_ptr<const SchemaSet> schemas_ = std::make_shared<SchemaSet>();
    std::vector<std::wstring> added_;
};

}  // namespace xml
