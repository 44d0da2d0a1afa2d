#pragma once

#include <optional>
#include <string>

#include "platform/xml/Tree.h"

namespace xml {

struct ValidationError {
    HRESULT code;
    std::wstring reason;
    const Node* node;  // the element at fault, or the one that has or lacks the attribute
};

// Checks a document that has just been loaded, and adds the default attributes of its schemas. A document in
// no namespace passes; one that names a schema which the collection does not have fails. Gives the first
// error.
std::optional<ValidationError> ValidateDocument(Tree& document, IXMLDOMSchemaCollection* schemas);

}  // namespace xml
