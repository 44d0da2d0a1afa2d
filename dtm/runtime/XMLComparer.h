#pragma once

#include "platform/xml/Dom.h"

class CXMLComparer {
public:
    // True when both trees hold the same attributes with the same values at the same element paths below
    // their roots, in whatever order. Text and namespace declarations do not count; a null node holds
    // nothing.
    static bool Compare(IXMLDOMNode* a, IXMLDOMNode* b);
};
