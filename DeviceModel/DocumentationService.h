#pragma once

#include <map>
#include <optional>
#include <vector>

#include "DeviceModel/DMDocumentation.h"
#include "DeviceModel/IDocumentationService.h"
#include "platform/xml/Dom.h"

class CDTMBase;
class CDocumentation;
class CNumericParameter;
class CPrimitiveParameter;
class ICommonServices;
class ICommunication;
class IParameters;
class IVirtualMemory;

class CDocumentationService : public IDocumentationService {
public:
    // Everything stays the caller's.
    CDocumentationService(ICommonServices& commonServices, IParameters& parameters, CDTMBase& dtm,
                          ICommunication& communication)
        : commonServices_(commonServices),
          parameters_(parameters),
          dtm_(dtm),
          communication_(communication) {}

    void RequestPrinting(LONG functionId) override;
    bool RegisterUserDocumentation(LONG functionId, const std::wstring& xml) override;
    bool AddFunctionDocumentation(LONG functionId, const std::wstring& title,
                                  const std::wstring& defaultSection) override;
    bool AddSection(LONG sectionId, const std::wstring& name, LONG functionId) override;
    bool RemoveSection(LONG sectionId, LONG functionId) override;
    bool AddParameterToSection(LONG parameterId, LONG functionId, LONG sectionId) override;
    bool RemoveParameterFromSection(LONG parameterId, LONG functionId, LONG sectionId) override;
    std::wstring GetDocumentation(LONG functionId, bool online) override;
    std::wstring GetDocumentationForFunctionCall(const std::wstring& functionCall, bool online) override;
    void SetDefaultSectionName(const std::wstring& name, LONG functionId) override;
    bool RemoveUserDocumentation(LONG functionId) override;
    bool AddLayoutFunctionDocumentation(LONG functionId, LONG layoutKind, const std::wstring& title,
                                        const std::wstring& defaultSection) override;
    void SetUIService(IUIService* uiService) override { uiService_ = uiService; }

    // The function that a function call names; throws when it names none.
    static LONG GetFunctionIdFromCall(const std::wstring& functionCall);

private:
    // One run over the pages of a user interface.
    struct LayoutRun {
        CDocumentation& document;
        IVirtualMemory& memory;
        LONG layoutKind;
        std::wstring progId;
        bool readsDevice;  // until a read fails
    };

    CDMDocumentation* FindModel(LONG functionId);
    std::wstring CheckUserDocumentation(const std::wstring& xml);
    std::wstring BuildFromLayout(LONG functionId, LONG layoutKind, CDocumentation& document, bool online);
    void DocumentLayoutEntry(IXMLDOMNode* entry, LayoutRun& run);
    std::vector<LONG> GetViewParameterIds(IXMLDOMNode* entry, const LayoutRun& run);
    bool ReadParameters(const std::vector<LONG>& ids, IVirtualMemory& memory);
    std::wstring BuildFromSections(CDMDocumentation& model, CDocumentation& document);

    void InsertDocumentVariable(IVirtualMemory& memory, CDocumentation& document, LONG id);
    static std::wstring GetDisplayedValue(CPrimitiveParameter& parameter);
    static void InsertRanges(CDocumentation& document, const CNumericParameter& parameter);

    ICommonServices& commonServices_;
    IParameters& parameters_;
    CDTMBase& dtm_;
    ICommunication& communication_;
    IUIService* uiService_ = nullptr;

    // By function id. Filled at start-up.
    std::map<LONG, std::wstring> userDocumentation_;
    std::map<LONG, CDMDocumentation> models_;
    std::map<LONG, LONG> layoutKinds_;
};
