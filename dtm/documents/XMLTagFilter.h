#pragma once

#include <string>

#include "platform/xml/Dom.h"

class IDTMStatus;

// Fits a document's text to the frame's FDT version: the one of FDT 1.2.1 leaves everything as it is.
class CXMLTagFilter {
public:
    virtual ~CXMLTagFilter() = default;

    virtual void ParameterDocument(std::wstring&) {}
    virtual void InformationDocument(std::wstring&) {}
    virtual void FunctionsDocument(std::wstring&) {}
};

// Takes out what the schemas of FDT 1.2 do not know, or says it in their way. Every change is logged. Nothing
// fails: a text that cannot be read stays as it is.
class CXMLTagFilter_1_2 : public CXMLTagFilter {
public:
    explicit CXMLTagFilter_1_2(IDTMStatus* status) : status_(status) {}

    void ParameterDocument(std::wstring& text) override;
    void InformationDocument(std::wstring& text) override;
    void FunctionsDocument(std::wstring& text) override;

private:
    class Editor;

    IDTMStatus* status_;
};
