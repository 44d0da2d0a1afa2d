#pragma once

#include <initializer_list>
#include <string>
#include <utility>
#include <vector>

#include "platform/xml/Dom.h"

inline constexpr wchar_t FDT_DATA_TYPES[] = L"x-schema:FDTDataTypesSchema.xml";  // the namespace of "fdt:"

// Small operations on XML nodes. A null node throws InvalidArgument, a required node that is not there
// InvalidXPath, a required attribute MissingAttribute; what creates or inserts raises E_POINTER for a
// document or parent that is not there. For an attribute an empty query means the node itself.
class CXMLUtilities {
public:
    // The value of the first node that the query selects, or an empty text.
    static std::wstring GetNodeValue(IXMLDOMNode* node, const _bstr_t& query, bool required);
    // Does nothing when the node is null or nothing is selected.
    static void SetNodeValueByXPath(IXMLDOMNode* node, const _bstr_t& query, const _bstr_t& value);

    // The attribute of the selected element; `name` is its full name or its name without prefix.
    static std::wstring GetAttributeValue(IXMLDOMNode* node, const _bstr_t& query, const _bstr_t& name,
                                          bool required);
    // Adds the attribute when the selected element has none of that full name.
    static void SetAttributeValue(IXMLDOMNode* node, const _bstr_t& query, const _bstr_t& name,
                                  const _bstr_t& value);
    static void RemoveXMLAttribute(IXMLDOMNode* element, const _bstr_t& name);

    // A new element that stands nowhere yet.
    static IXMLDOMElementPtr CreateElement(
        IXMLDOMDocument2* document, const _bstr_t& name, const _bstr_t& namespaceUri,
        std::initializer_list<std::pair<const wchar_t*, std::wstring>> attributes = {});

    static void RemoveXMLElement(IXMLDOMNode* node);
    static void ReplaceXMLElement(IXMLDOMNode* old, IXMLDOMNode* replacement);

    // Inserts the child, or a deep copy of it, before the parent's first child or behind its last one, and
    // returns the node that now stands there.
    static IXMLDOMNodePtr InsertChild(IXMLDOMNode* parent, IXMLDOMNode* child, bool deepCopy, bool asFirst);
    static IXMLDOMNodePtr InsertChildAt(IXMLDOMNode* node, const _bstr_t& query, IXMLDOMNode* child,
                                        bool deepCopy, bool asFirst);
    // Keeps the order that a schema demands: the element goes behind the leading children that have one of
    // these names, full or without prefix. They are the names of what may stand before it, its own among
    // them.
    static void InsertChildInOrder(IXMLDOMNode* parent, IXMLDOMNode* element,
                                   const std::vector<std::wstring>& names);

    // A copy of an element whose children are all elements, under another name unless that is empty; it
    // belongs to the same document and stands nowhere yet.
    static IXMLDOMNodePtr CloneNode(IXMLDOMNode* source, const _bstr_t& name);
};
