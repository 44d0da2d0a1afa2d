#pragma once

#include <string>

#include "platform/system/Types.h"

class IUIService;

// Makes the printable documentation of the DTM's functions.
class IDocumentationService {
public:
    virtual ~IDocumentationService() = default;

    // Asks the frame to print the function. It reads the function list, so it belongs to the frame's thread.
    virtual void RequestPrinting(LONG functionId) = 0;

    // What a function's documentation holds: a text of the user's, sections of parameters, or the pages of a
    // user interface. False when there is something of that id already, or nothing to remove or extend.
    virtual bool RegisterUserDocumentation(LONG functionId, const std::wstring& xml) = 0;
    virtual bool AddFunctionDocumentation(LONG functionId, const std::wstring& title,
                                          const std::wstring& defaultSection) = 0;
    virtual bool AddSection(LONG sectionId, const std::wstring& name, LONG functionId) = 0;
    virtual bool RemoveSection(LONG sectionId, LONG functionId) = 0;
    virtual bool AddParameterToSection(LONG parameterId, LONG functionId, LONG sectionId) = 0;
    virtual bool RemoveParameterFromSection(LONG parameterId, LONG functionId, LONG sectionId) = 0;

    // The document, made on the command worker; empty when the function has none or it failed.
    virtual std::wstring GetDocumentation(LONG functionId, bool online) = 0;
    virtual std::wstring GetDocumentationForFunctionCall(const std::wstring& functionCall, bool online) = 0;

    virtual void SetDefaultSectionName(const std::wstring& name, LONG functionId) = 0;
    virtual bool RemoveUserDocumentation(LONG functionId) = 0;
    virtual bool AddLayoutFunctionDocumentation(LONG functionId, LONG layoutKind, const std::wstring& title,
                                                const std::wstring& defaultSection) = 0;
    virtual void SetUIService(IUIService* uiService) = 0;  // whose layouts are followed; stays the caller's
};
