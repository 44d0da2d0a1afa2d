#pragma once

#include "platform/xml/Dom.h"

class CTranslator {
public:
    enum Scope { Everything, KnownKeys };

    // Replaces every attribute value of the form "{KEY}" in the node's whole document by the text of KEY. A
    // key that the language does not have gets the mark of a missing text, or is left alone when only known
    // keys are wanted.
    static void TranslateAttributeValues(IXMLDOMNode* node, Scope scope = Everything);
};
