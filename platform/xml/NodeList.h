#pragma once

#include <vector>

#include "platform/xml/Document.h"

namespace xml {

// The lists and maps that nodes hand out.

IXMLDOMNodeListPtr ListOfNodes(CDOMDocument& document, const std::vector<Node*>& nodes);  // stays as it is
IXMLDOMNodeListPtr ListOfChildren(IXMLDOMNode* parent);        // follows every change
IXMLDOMNamedNodeMapPtr MapOfAttributes(IXMLDOMNode* element);  // follows every change

}  // namespace xml
