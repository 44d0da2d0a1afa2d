#pragma once

#include <string>

#include "platform/xml/Dom.h"

// Answers questions about one DP-V1 response after the other. Before the first one they throw NotInitialized.
class CDPV1XMLExtractor {
public:
    // Throws InvalidXmlFormat and keeps the document before when the text is no XML.
    void LoadXML(const _bstr_t& text);

    // The bytes as hexadecimal text, as they came. Throws MissingAttribute when there are none.
    std::wstring GetByteArray() const;
    // Empty when the response has none, which means success.
    std::wstring GetErrorCode() const;

private:
    IXMLDOMNodePtr GetNode(const wchar_t* query, bool required) const;

    IXMLDOMDocument2Ptr response_;
};
