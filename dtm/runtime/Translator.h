#pragma once

#include "platform/xml/Dom.h"

class CTranslator {
public:
    // Replaces every attribute value of the form "{KEY}" in the node's whole document by the text of KEY.
    static void TranslateAttributeValues(IXMLDOMNode* node);
};
