#include "ui/framework/GlobalUtilities.h"

#include <cmath>

#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/XMLLoader.h"
#include "platform/system/Number.h"

ULONG CGlobalUtilities::ToULong(const std::wstring& text) {
    return ParseUnsignedLong(text).value;
}

double CGlobalUtilities::RoundToDecimals(double value, int decimals) {
    const double scale = std::pow(10, decimals);
    return std::trunc((value * scale * 10 + (value < 0 ? -5 : 5)) / 10) / scale;
}

IXMLDOMDocument2Ptr CGlobalUtilities::LoadXml(const std::wstring& text) {
    try {
        return GetXMLLoader().LoadFromString(text, false, GetNullNamespaceManager());
    } catch (const CBaseException&) {
        return nullptr;
    }
}

IXMLDOMDocument2Ptr CGlobalUtilities::LoadXmlFile(const std::wstring& path) {
    try {
        return GetXMLLoader().LoadFromFile(path, false, GetNullNamespaceManager());
    } catch (const CBaseException&) {
        return nullptr;
    }
}

std::wstring CGlobalUtilities::GetNodeValue(IXMLDOMNode* node, const _bstr_t& query,
                                            const std::wstring& otherwise) {
    if (!node) return otherwise;
    const IXMLDOMNodePtr found = node->selectSingleNode(query);
    return found ? _bstr_t(found->GetnodeValue()).str() : otherwise;
}

bool CGlobalUtilities::SetNodeValue(IXMLDOMNode* node, const _bstr_t& query, const std::wstring& value) {
    const IXMLDOMNodePtr found = node->selectSingleNode(query);
    if (found) found->PutnodeValue(_bstr_t(value));
    return found != nullptr;
}

bool CGlobalUtilities::SetNodeAttribute(IXMLDOMNode* node, const _bstr_t& query, const _bstr_t& name,
                                        const std::wstring& value) {
    if (!node) return false;
    const IXMLDOMElementPtr element = !query ? IXMLDOMNodePtr(node) : node->selectSingleNode(query);
    if (!element) return false;
    element->setAttribute(name, _bstr_t(value));
    return true;
}

void CGlobalUtilities::ReplaceChildren(IXMLDOMNode* target, IXMLDOMNode* source) {
    while (const IXMLDOMNodePtr child = target->GetfirstChild()) target->removeChild(child);
    for (IXMLDOMNodePtr child = source->GetfirstChild(); child; child = child->GetnextSibling()) {
        target->appendChild(child->cloneNode(true));
    }
}

std::wstring CGlobalUtilities::ReadRegistryString(HKEY root, const std::wstring& key,
                                                  const std::wstring& name) {
    HKEY opened = nullptr;
    if (RegOpenKeyExW(root, key.c_str(), 0, KEY_READ, &opened) != 0) return {};
    wchar_t text[255] = {};
    DWORD size = sizeof text;
    const LONG result =
        RegQueryValueExW(opened, name.c_str(), nullptr, nullptr, reinterpret_cast<BYTE*>(text), &size);
    RegCloseKey(opened);
    return result == 0 ? text : L"";
}
