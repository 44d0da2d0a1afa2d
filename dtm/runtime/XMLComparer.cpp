#include "dtm/runtime/XMLComparer.h"

#include <algorithm>
#include <string>
#include <vector>

namespace {

// One entry for each attribute: where it is, its name and its value. `path` leads from the root, for which it
// is empty, to the node. So the name of a root counts only where the root itself has attributes.
void AddAttributes(IXMLDOMNode* node, const std::wstring& path, std::vector<std::wstring>& entries) {
    if (const IXMLDOMNamedNodeMapPtr attributes = node->Getattributes()) {
        const std::wstring prefix = path + node->GetnodeName().str() + L"/";
        const LONG count = attributes->Getlength();
        for (LONG i = 0; i < count; ++i) {
            const IXMLDOMNodePtr attribute = attributes->Getitem(i);
            const std::wstring name = attribute->GetnodeName().str();
            if (name.find(L"xmlns") != std::wstring::npos) continue;
            entries.push_back(prefix + name + L":" + _bstr_t(attribute->GetnodeValue()).str());
        }
    }
    for (IXMLDOMNodePtr child = node->GetfirstChild(); child; child = child->GetnextSibling()) {
        if (child->GetnodeType() == NODE_ELEMENT) {
            AddAttributes(child, path + L"/" + child->GetnodeName().str(), entries);
        }
    }
}

std::vector<std::wstring> Flatten(IXMLDOMNode* node) {
    std::vector<std::wstring> entries;
    if (node) AddAttributes(node, L"", entries);
    std::ranges::sort(entries);
    return entries;
}

}  // namespace

bool CXMLComparer::Compare(IXMLDOMNode* a, IXMLDOMNode* b) {
    return Flatten(a) == Flatten(b);
}
