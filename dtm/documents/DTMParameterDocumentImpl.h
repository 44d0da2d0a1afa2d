#pragma once

#include <string>

#include "platform/xml/Dom.h"

class CDTMBase;

// The document of the DTM's parameters that the frame reads and writes.
class CDTMParameterDocumentImpl {
public:
    virtual ~CDTMParameterDocumentImpl() = default;

    // An empty template stands for the built-in one.
    void Initialize(CDTMBase* owner, const std::wstring& templateText);
    void LoadTemplate(const std::wstring& text);
    // Filled anew from the DTM's present data.
    std::wstring GetParameters();
};
