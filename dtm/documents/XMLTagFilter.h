#pragma once

#include <string>

// Takes out of a document what the frame's FDT version does not know. A text that is no XML stays as it is.
class CXMLTagFilter {
public:
    virtual ~CXMLTagFilter() = default;

    virtual void ParameterDocument(std::wstring& text) = 0;
    virtual void InformationDocument(std::wstring& text) = 0;
    virtual void FunctionsDocument(std::wstring& text) = 0;
};
