#pragma once

#include <string>

#include "platform/com/Registry.h"
#include "platform/xml/Dom.h"

// Small helpers for the XML that the DTM sends, beside those of dtm/runtime: nothing found is no failure
// here.
class CGlobalUtilities {
public:
    // The digits that a text begins with, 0 without any; "-1" is the largest number, and so -1 as a LONG.
    static ULONG ToULong(const std::wstring& text);
    static double RoundToDecimals(double value, int decimals);  // halves away from zero

    // Null when it cannot be read or is no XML.
    static IXMLDOMDocument2Ptr LoadXml(const std::wstring& text);
    static IXMLDOMDocument2Ptr LoadXmlFile(const std::wstring& path);

    // Of the attribute or text node that the query selects first. An element has no value: that raises.
    static std::wstring GetNodeValue(IXMLDOMNode* node, const _bstr_t& query,
                                     const std::wstring& otherwise = {});
    static bool SetNodeValue(IXMLDOMNode* node, const _bstr_t& query, const std::wstring& value);
    // Adds the attribute where it is missing. An empty query is the node itself. False without such an
    // element.
    static bool SetNodeAttribute(IXMLDOMNode* node, const _bstr_t& query, const _bstr_t& name,
                                 const std::wstring& value);
    // Copies of the source's children take the place of the target's.
    static void ReplaceChildren(IXMLDOMNode* target, IXMLDOMNode* source);

    // Empty when there is none, or it has more than 254 characters.
    static std::wstring ReadRegistryString(HKEY root, const std::wstring& key, const std::wstring& name);
};
