#include "DeviceModel/DocumentationService.h"

#include <limits>

#include "DeviceModel/BitEnumParameter.h"
#include "DeviceModel/CommunicationOptimizer.h"
#include "DeviceModel/EnumParameter.h"
#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/ICommunication.h"
#include "DeviceModel/IParameters.h"
#include "DeviceModel/IUIService.h"
#include "DeviceModel/NumericParameter.h"
#include "dtm/documents/Documentation.h"
#include "dtm/object/DTMBase.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/ProgressTicker.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"
#include "platform/system/Number.h"

namespace {

bool IsOnlineLayout(LONG kind) {
    return kind == 0 || kind == 2 || kind == 4 || kind == 11;
}

}  // namespace

// --- What is documented ---

CDMDocumentation* CDocumentationService::FindModel(LONG functionId) {
    const auto found = models_.find(functionId);
    return found == models_.end() ? nullptr : &found->second;
}

bool CDocumentationService::RegisterUserDocumentation(LONG functionId, const std::wstring& xml) {
    return userDocumentation_.try_emplace(functionId, xml).second;
}

bool CDocumentationService::RemoveUserDocumentation(LONG functionId) {
    return userDocumentation_.erase(functionId) > 0;
}

bool CDocumentationService::AddFunctionDocumentation(LONG functionId, const std::wstring& title,
                                                     const std::wstring& defaultSection) {
    return models_.try_emplace(functionId, title, defaultSection).second;
}

bool CDocumentationService::AddLayoutFunctionDocumentation(LONG functionId, LONG layoutKind,
                                                           const std::wstring& title,
                                                           const std::wstring& defaultSection) {
    if (!AddFunctionDocumentation(functionId, title, defaultSection)) return false;
    layoutKinds_[functionId] = layoutKind;
    return true;
}

bool CDocumentationService::AddSection(LONG sectionId, const std::wstring& name, LONG functionId) {
    CDMDocumentation* model = FindModel(functionId);
    return model && model->AddSection(sectionId, name);
}

bool CDocumentationService::RemoveSection(LONG sectionId, LONG functionId) {
    CDMDocumentation* model = FindModel(functionId);
    return model && model->RemoveSection(sectionId);
}

void CDocumentationService::SetDefaultSectionName(const std::wstring& name, LONG functionId) {
    if (CDMDocumentation* model = FindModel(functionId)) model->RenameDefaultSection(name);
}

// A missing section is no failure.
bool CDocumentationService::AddParameterToSection(LONG parameterId, LONG functionId, LONG sectionId) {
    CDMDocumentation* model = FindModel(functionId);
    if (!model) return false;
    if (CDocumentSection* section = model->FindSection(sectionId)) {
        section->parameterIds.push_back(parameterId);
    }
    return true;
}

bool CDocumentationService::RemoveParameterFromSection(LONG parameterId, LONG functionId, LONG sectionId) {
    CDMDocumentation* model = FindModel(functionId);
    CDocumentSection* section = model ? model->FindSection(sectionId) : nullptr;
    if (!section) return false;
    std::erase(section->parameterIds, parameterId);
    return true;
}

// --- Requests ---

void CDocumentationService::RequestPrinting(LONG functionId) {
    try {
        dtm_.GetFunctionManager()->CheckFunctionAvailable(functionId, true);
        dtm_.SignalPrint(functionId, true);
    } catch (...) {
        commonServices_.GetLogger()->Log(0, L"Error requesting printing.",
                                         GetCaughtException().GetErrorText());
    }
}

LONG CDocumentationService::GetFunctionIdFromCall(const std::wstring& functionCall) {
    const IXMLDOMDocument2Ptr call =
        GetXMLLoader().LoadFromString(functionCall, true, GetFdtCommonNamespaceManager());
    return CConversions::to_int(CXMLUtilities::GetNodeValue(call, L"//@func:functionId", false));
}

std::wstring CDocumentationService::GetDocumentationForFunctionCall(const std::wstring& functionCall,
                                                                    bool online) {
    LONG functionId = 0;
    if (!LogFailures(dtm_.GetTag(), [&] { functionId = GetFunctionIdFromCall(functionCall); })) return {};
    return GetDocumentation(functionId, online);
}

std::wstring CDocumentationService::GetDocumentation(LONG functionId, bool online) {
    const auto user = userDocumentation_.find(functionId);
    if (user != userDocumentation_.end()) return CheckUserDocumentation(user->second);
    CDMDocumentation* model = FindModel(functionId);
    if (!model) return {};

    std::wstring text;
    const bool success = LogFailures(dtm_.GetTag(), [&] {
        CDeviceType& deviceType = *dtm_.GetDeviceType();
        const std::wstring name = deviceType.GetVerInfo_Name();
        const std::wstring version = deviceType.GetVerInfo_Version();
        const auto layout = layoutKinds_.find(functionId);
        const std::vector<LONG>& sections = model->GetSectionOrder();
        const bool hasOneList = layout == layoutKinds_.end() && sections.size() == 1;
        CDocumentation document;
        document.Initialize(model->GetTitle().empty() ? name + L" " + version : model->GetTitle(), name,
                            deviceType.GetVerInfo_Vendor(), version, deviceType.GetVerInfo_Date(false),
                            hasOneList ? model->FindSection(sections[0])->name : L"");
        text = layout == layoutKinds_.end() ? BuildFromSections(*model, document)
                                            : BuildFromLayout(functionId, layout->second, document, online);
    });
    if (!success) dtm_.SignalError(TranslateText(L"DOCUMENTATION_SERVICE_CONSTRUCTING_ERROR"));
    return text;
}

// What the user has written is printed as it is.
std::wstring CDocumentationService::CheckUserDocumentation(const std::wstring& xml) {
    try {
        GetXMLLoader().LoadFromString(xml, true, GetNullNamespaceManager());
    } catch (...) {
        commonServices_.GetLogger()->Log(0, L"Failed to validate user documentation XML",
                                         GetCaughtException().GetDescription());
    }
    return xml;
}

// --- The pages of a user interface ---

std::wstring CDocumentationService::BuildFromLayout(LONG functionId, LONG layoutKind,
                                                    CDocumentation& document, bool online) {
    // Not the function list, which belongs to the frame's thread: the functions themselves stay as they are
    // from the start on.
    CFunctionManager& functions = *dtm_.GetFunctionManager();
    const bool isOnline = IsOnlineLayout(layoutKind);
    LayoutRun run{document, *parameters_.GetVirtualMemory(isOnline ? DATASET_ONLINE : DATASET_OFFLINE),
                  layoutKind, functions.FindActiveXProgId(functions.GetFunctionCall(functionId, false, 0, 0)),
                  online && isOnline};
    if (!uiService_) throw CBaseException(FormatSourceLocation(), ErrorCode::NotInitialized);
    const IXMLDOMDocument2Ptr layout = GetXMLLoader().LoadFromString(
        uiService_->GetLayoutDescription(*dtm_.GetUserInfo(), run.progId, layoutKind), false,
        GetNullNamespaceManager());

    CProgressTicker ticker;
    ticker.Initialize(&dtm_, {}, true);
    ticker.RunProgress(1500, 1, TranslateText(L"DOCUMENTATION_PREPARE_DOCUMENTATION_PROGRESS_TITLE"));
    const IXMLDOMNodeListPtr entries = layout->selectNodes(L"//NavigationArea/Entry");
    while (const IXMLDOMNodePtr entry = entries->nextNode()) DocumentLayoutEntry(entry, run);
    ticker.Stop(true);
    return document.GetXML();
}

void CDocumentationService::DocumentLayoutEntry(IXMLDOMNode* entry, LayoutRun& run) {
    run.document.PushVariableList(CXMLUtilities::GetAttributeValue(entry, L"", L"label", false));
    const std::vector<LONG> ids = GetViewParameterIds(entry, run);
    if (run.readsDevice && CDTMStateMachine::IsCommunicatingState(dtm_.GetState())) {
        run.readsDevice = ReadParameters(ids, run.memory);
    }
    for (const LONG id : ids) InsertDocumentVariable(run.memory, run.document, id);

    const IXMLDOMNodeListPtr children = entry->selectNodes(L"./Entry");
    while (const IXMLDOMNodePtr child = children->nextNode()) DocumentLayoutEntry(child, run);
    run.document.PopVariableList();
}

// In the order of the page. Controls of other kinds have tags that are no numbers.
std::vector<LONG> CDocumentationService::GetViewParameterIds(IXMLDOMNode* entry, const LayoutRun& run) {
    std::wstring viewId = CXMLUtilities::GetAttributeValue(entry, L"", L"assignedApplicationViewId", false);
    if (viewId.empty()) viewId = L"0";
    const IXMLDOMDocument2Ptr layout = GetXMLLoader().LoadFromString(
        uiService_->GetViewLayoutDescription(*dtm_.GetUserInfo(), run.progId, run.layoutKind,
                                             static_cast<LONG>(CConversions::to_unsigned_long(viewId))),
        false, GetNullNamespaceManager());

    std::vector<LONG> ids;
    const IXMLDOMNodeListPtr views = layout->selectNodes(L"//GenericView");
    while (const IXMLDOMNodePtr view = views->nextNode()) {
        if (CXMLUtilities::GetAttributeValue(view, L"", L"viewId", false) != viewId) continue;
        const IXMLDOMNodeListPtr tags = view->selectNodes(L"./*/@tag");
        while (const IXMLDOMNodePtr tag = tags->nextNode()) {
            const auto id = ParseUnsignedLong(tag->Gettext().str());
            if (id.error == NumberError::None) ids.push_back(static_cast<LONG>(id.value));
        }
        break;
    }
    return ids;
}

// False after the first failure, which the frame is told.
bool CDocumentationService::ReadParameters(const std::vector<LONG>& ids, IVirtualMemory& memory) {
    ICommunicationOptimizer* optimizer = communication_.GetCommunicationOptimizer();
    const bool success = LogFailures(dtm_.GetTag(), [&] {
        for (const LONG id : ids) {
            auto* parameter = dynamic_cast<CPrimitiveParameter*>(memory.FindParameter(id));
            if (!parameter || !parameter->IsTransmittable()) continue;
            if (optimizer && (!parameter->CanBeRead() || !optimizer->MarkReadCommandParameters(id))) continue;
            communication_.ReadParameter(id);
        }
    });
    if (!success) dtm_.SignalError(TranslateText(L"ERROR_UPLOAD_PRINT"));
    return success;
}

// --- Sections of parameters ---

std::wstring CDocumentationService::BuildFromSections(CDMDocumentation& model, CDocumentation& document) {
    IVirtualMemory& memory = *parameters_.GetVirtualMemory(DATASET_OFFLINE);
    const bool hasLists = model.GetSectionOrder().size() > 1;
    if (hasLists && model.FindSection(0) && model.FindSection(0)->name.empty()) {
        model.RenameDefaultSection(L"General");
    }
    for (const LONG sectionId : model.GetSectionOrder()) {
        const CDocumentSection& section = *model.FindSection(sectionId);
        if (hasLists) document.PushVariableList(section.name);
        for (const LONG id : section.parameterIds) InsertDocumentVariable(memory, document, id);
        if (hasLists) document.PopVariableList();
    }
    return document.GetXML();
}

// --- One parameter ---

void CDocumentationService::InsertDocumentVariable(IVirtualMemory& memory, CDocumentation& document,
                                                   LONG id) {
    auto* parameter = dynamic_cast<CPrimitiveParameter*>(memory.FindParameter(id));
    if (!parameter || !parameter->IsVisible()) return;
    try {
        // Of the connected device only what it has told itself.
        const bool isKnown = !memory.IsOnline() || parameter->IsValueValid();
        document.AddDocumentVariable(
            TranslateText(parameter->GetLabel()),
            isKnown ? GetDisplayedValue(*parameter) : TranslateText(L"UNKNOWN_VALUE"), 0);
        document.AddUnit(parameter->GetDisplayUnit());
        if (auto* numeric = dynamic_cast<CNumericParameter*>(parameter)) InsertRanges(document, *numeric);
    } catch (...) {
        commonServices_.GetLogger()->Log(0,
                                         L"CDocumentationService::InsertDocumentVariable - failed to create "
                                         L"<DocumentVariable> for Parameter",
                                         std::to_wstring(id));
    }
}

std::wstring CDocumentationService::GetDisplayedValue(CPrimitiveParameter& parameter) {
    if (auto* enumeration = dynamic_cast<CEnumParameter*>(&parameter)) {
        return TranslateText(enumeration->GetCurrentValueDescription());
    }
    auto* bits = dynamic_cast<CBitEnumParameter*>(&parameter);
    if (!bits) return parameter.GetEngineeringValue();
    const ULONG value = bits->GetValue();
    std::wstring text;
    ULONG mask = 0;
    for (ULONG i = 0; bits->TryGetPossibleValueAt(i, mask); ++i) {
        if (!(mask & value)) continue;
        if (!text.empty()) text += L" | ";
        text += TranslateText(bits->GetValueDescription(mask));
    }
    return text;
}

void CDocumentationService::InsertRanges(CDocumentation& document, const CNumericParameter& parameter) {
    constexpr double unlimited = std::numeric_limits<double>::max();
    if (parameter.HasTypeRangeOnly()) return;
    for (const CNumericRange& range : parameter.GetRanges()) {
        if (range.GetMin() == -unlimited && range.GetMax() == unlimited) continue;
        document.AddRange(parameter.GetMinimumText(range), parameter.GetMaximumText(range));
    }
}
