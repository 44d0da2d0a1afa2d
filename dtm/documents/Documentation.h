#pragma once

#include <string>

#include "platform/xml/Dom.h"

// Writes the documentation of a device: lists of variables, in the order of the calls. Lists may be nested; a
// list stands in front of the variables of the list around it.
//
// An operation without the document, list or variable that it works on throws NotInitialized.
class CDocumentation {
public:
    virtual ~CDocumentation() = default;

    void Initialize(const std::wstring& title, const std::wstring& name, const std::wstring& vendor,
                    const std::wstring& version, const std::wstring& date, const std::wstring& listName);

    void PushVariableList(const std::wstring& name);
    void PopVariableList();

    void AddDocumentVariable(const std::wstring& name, const std::wstring& display, LONG statusFlag);
    // These belong to the variable added last. Empty texts write nothing.
    void AddUnit(const std::wstring& unit);
    void AddRange(const std::wstring& lower, const std::wstring& upper);  // the newest comes first
    // 0 ok, which is not written, 1 warning, 2 error, 3 invalid.
    void AddStatusFlag(LONG statusFlag);

    std::wstring GetXML();

private:
    IXMLDOMDocument2Ptr document_;
    IXMLDOMNodePtr list_;
    IXMLDOMElementPtr variable_;
};
