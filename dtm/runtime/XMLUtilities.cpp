/*
 * Reads, writes and rearranges nodes through the DOM interfaces, turning missing nodes into
 * exceptions with a code and the place of the failure. Reading and writing start from a node and
 * an optional query. The functions that move elements work on the parent instead, so they need a
 * node that stands in a tree. Nothing is kept between calls; changes go straight into the document
 * of the caller.
 */
#include "dtm/runtime/XMLUtilities.h"

#include <algorithm>

#include "dtm/runtime/BaseException.h"

namespace {

// The default argument is evaluated where Require is called, so the exception names the line of
// the failing function and not this one.
void Require(const void* node, const std::source_location& place = std::source_location::current()) {
    if (!node) throw CBaseException(FormatSourceLocation(place), ErrorCode::InvalidArgument);
}

// A node with a data type can carry a value that is no string, such as a number; _bstr_t converts
// it.
std::wstring ToText(const _variant_t& value) {
    return value.vt == VT_BSTR ? std::wstring(BstrView(value.bstrVal)) : _bstr_t(value).str();
}

IXMLDOMNodePtr SelectTarget(IXMLDOMNode* node, const _bstr_t& query) {
    return query.length() == 0 ? IXMLDOMNodePtr(node) : node->selectSingleNode(query);
}

// Whether a name as written ("func:functionId") is one of these two: itself or its part without prefix.
bool HasName(const _bstr_t& written, std::wstring_view name) {
    // For "func:functionId" the colon is at 4 and the part from 5 on is compared. Without a colon
    // find returns npos, and npos + 1 wraps to 0, so the whole name is compared again.
    const std::wstring_view full = written.view();
    return full == name || full.substr(full.find(L':') + 1) == name;
}

}  // namespace

std::wstring CXMLUtilities::GetNodeValue(IXMLDOMNode* node, const _bstr_t& query, bool required) {
    Require(node);
    if (const IXMLDOMNodePtr found = node->selectSingleNode(query)) return ToText(found->GetnodeValue());
    if (required) throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidXPath, query.str());
    return {};
}

void CXMLUtilities::SetNodeValueByXPath(IXMLDOMNode* node, const _bstr_t& query, const _bstr_t& value) {
    if (!node) return;
    if (const IXMLDOMNodePtr found = node->selectSingleNode(query)) found->PutnodeValue(_variant_t(value));
}

std::wstring CXMLUtilities::GetAttributeValue(IXMLDOMNode* node, const _bstr_t& query, const _bstr_t& name,
                                              bool required) {
    Require(node);
    const IXMLDOMNodePtr target = SelectTarget(node, query);
    if (!target) {
        if (required) throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidXPath, query.str());
        return {};
    }
    // Nodes that are no elements, such as the document, have no attribute map and count as lacking
    // the attribute.
    if (const IXMLDOMNamedNodeMapPtr attributes = target->Getattributes()) {
        const LONG count = attributes->Getlength();
        for (LONG i = 0; i < count; ++i) {
            // The first match wins. If an element has both "fdt:name" and "name", asking for
            // "name" returns whichever comes first in the map.
            const IXMLDOMNodePtr attribute = attributes->Getitem(i);
            if (HasName(attribute->GetnodeName(), name.view())) return ToText(attribute->GetnodeValue());
        }
    }
    if (required) throw CBaseException(FormatSourceLocation(), ErrorCode::MissingAttribute, name.str());
    return {};
}

void CXMLUtilities::SetAttributeValue(IXMLDOMNode* node, const _bstr_t& query, const _bstr_t& name,
                                      const _bstr_t& value) {
    Require(node);
    const IXMLDOMNodePtr target = SelectTarget(node, query);
    if (!target) return;
    // The query matches the name exactly, unlike HasName: setting "functionId" on an element that
    // has just "f:functionId" adds a second attribute, while GetAttributeValue would have found
    // the first.
    if (const IXMLDOMNodePtr existing = target->selectSingleNode(L"./@" + name)) {
        existing->PutnodeValue(_variant_t(value));
        return;
    }
    // A new attribute has to come from the document that owns the element, and it has no effect
    // until it is put into the attribute map.
    const IXMLDOMAttributePtr attribute = target->GetownerDocument()->createAttribute(name);
    attribute->PutnodeValue(_variant_t(value));
    target->Getattributes()->setNamedItem(attribute);
}

void CXMLUtilities::RemoveXMLAttribute(IXMLDOMNode* element, const _bstr_t& name) {
    // The conversion asks for the element interface and stays empty for other nodes, so the check
    // below covers both null and a node of the wrong kind.
    const IXMLDOMElementPtr target = element;
    Require(target);
    try {
        target->removeAttribute(name);
    } catch (const _com_error&) {
        throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidArgument);
    }
}

IXMLDOMElementPtr CXMLUtilities::CreateElement(
    IXMLDOMDocument2* document, const _bstr_t& name, const _bstr_t& namespaceUri,
    std::initializer_list<std::pair<const wchar_t*, std::wstring>> attributes) {
    const IXMLDOMDocument2Ptr owner = document;  // raises E_POINTER for null, as every counted pointer does
    const IXMLDOMElementPtr element = owner->createNode(_variant_t(LONG{NODE_ELEMENT}), name, namespaceUri);
    for (const auto& [attribute, value] : attributes) element->setAttribute(attribute, _bstr_t(value));
    return element;
}

void CXMLUtilities::RemoveXMLElement(IXMLDOMNode* node) {
    Require(node);
    // A node that was created but not inserted, or was removed before, has no parent and ends in
    // InvalidArgument.
    const IXMLDOMNodePtr parent = node->GetparentNode();
    Require(parent);
    Require(parent->removeChild(node));
}

void CXMLUtilities::ReplaceXMLElement(IXMLDOMNode* old, IXMLDOMNode* replacement) {
    Require(old);
    Require(replacement);
    const IXMLDOMNodePtr parent = old->GetparentNode();
    Require(parent);
    Require(parent->replaceChild(replacement, old));
}

IXMLDOMNodePtr CXMLUtilities::InsertChild(IXMLDOMNode* parent, IXMLDOMNode* child, bool deepCopy,
                                          bool asFirst) {
    // The counted pointer makes a null parent raise E_POINTER instead of being dereferenced.
    const IXMLDOMNodePtr target = parent;
    IXMLDOMNodePtr inserted = child;
    // Without the copy the child itself is moved and disappears from its old place, even from
    // another document.
    if (deepCopy) inserted = inserted->cloneNode(true);
    // A null reference node means "at the end". That also covers asFirst with a parent that has no
    // children.
    return target->insertBefore(inserted, asFirst ? target->GetfirstChild() : nullptr);
}

IXMLDOMNodePtr CXMLUtilities::InsertChildAt(IXMLDOMNode* node, const _bstr_t& query, IXMLDOMNode* child,
                                            bool deepCopy, bool asFirst) {
    // A query that selects nothing gives an empty parent, which InsertChild reports as E_POINTER.
    return InsertChild(IXMLDOMNodePtr(node)->selectSingleNode(query), child, deepCopy, asFirst);
}

void CXMLUtilities::InsertChildInOrder(IXMLDOMNode* parent, IXMLDOMNode* element,
                                       const std::vector<std::wstring>& names) {
    const IXMLDOMNodePtr target = parent;
    // Walks over the leading children with a listed name and stops at the first other one. With A,
    // x:B, C and the names A, B it stops at C. With A, C and the name C it stops at A at once, so
    // a listed child further back has no influence.
    IXMLDOMNodePtr next = target->GetfirstChild();
    const auto mayStandBefore = [&](const _bstr_t& written) {
        return std::ranges::any_of(names, [&](const std::wstring& name) { return HasName(written, name); });
    };
    while (next && mayStandBefore(next->GetnodeName())) next = next->GetnextSibling();
    // When all children were passed, or there are none, next is empty and the element goes to the
    // end.
    target->insertBefore(element, next);
}

IXMLDOMNodePtr CXMLUtilities::CloneNode(IXMLDOMNode* source, const _bstr_t& name) {
    Require(source);
    const IXMLDOMDocument2Ptr document = source->GetownerDocument();
    // The name of a DOM node cannot be changed, so the element is created anew. It keeps the
    // namespace of the source even under another name.
    const IXMLDOMNodePtr clone =
        document->createNode(_variant_t(LONG{NODE_ELEMENT}), name.length() > 0 ? name : source->GetnodeName(),
                             source->GetnamespaceURI());
    if (!clone) {
        throw CBaseException(FormatSourceLocation(), ErrorCode::UnknownError,
                             L"Fail to create new XML node.");
    }
    if (const IXMLDOMNamedNodeMapPtr attributes = source->Getattributes()) {
        const IXMLDOMNamedNodeMapPtr copies = clone->Getattributes();
        const LONG count = attributes->Getlength();
        for (LONG i = 0; i < count; ++i) {
            const IXMLDOMNodePtr attribute = attributes->Getitem(i);
            // Attributes are copied under their full names. Declarations such as xmlns:x are among
            // them, so prefixes in the copy keep their meaning.
            const IXMLDOMAttributePtr copy = document->createAttribute(attribute->GetnodeName());
            copy->PutnodeValue(attribute->GetnodeValue());
            copies->setNamedItem(copy);
        }
    }
    // The empty name lets the descendants keep theirs. Each child is created as an element, which
    // is why text or comments below the source are not supported.
    for (IXMLDOMNodePtr child = source->GetfirstChild(); child; child = child->GetnextSibling()) {
        clone->appendChild(CloneNode(child, L""));
    }
    return clone;
}
