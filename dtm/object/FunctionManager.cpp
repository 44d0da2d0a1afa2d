#include "dtm/object/FunctionManager.h"

#include "dtm/object/IDTMBaseCallback.h"
#include "dtm/object/UIManager.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/IDTMNotification.h"
#include "dtm/runtime/Translator.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"
#include "platform/com/Registry.h"
#include "platform/system/Number.h"

namespace {

constexpr wchar_t functionsNamespace[] = L"x-schema:DTMFunctionsSchema.xml";

constexpr wchar_t functionsTemplate[] =
    L"<FDT xmlns='x-schema:DTMFunctionsSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml' "
    L"xmlns:appId='x-schema:FDTApplicationIdSchema.xml'><Functions label='---' fdt:name='' help=''/></FDT>";

constexpr wchar_t functionCallTemplate[] =
    L"<?xml version='1.0'?><FDT xmlns='x-schema:DTMFunctionCallSchema.xml' "
    L"xmlns:func='x-schema:DTMFunctionsSchema.xml' xmlns:appId='x-schema:FDTApplicationIdSchema.xml' "
    L"xmlns:ops='x-schema:FDTOperationPhaseSchema.xml'>"
    L"<FDTFunctionCall func:functionId='' ops:operationPhase=''/></FDT>";

const wchar_t* Flag(bool value) {
    return value ? L"1" : L"0";
}

void SetIfThere(IXMLDOMElement* element, const wchar_t* query, const std::wstring& value) {
    if (const IXMLDOMNodePtr node = element->selectSingleNode(query)) node->PutnodeValue(_bstr_t(value));
}

_bstr_t QueryElement(LONG functionId) {
    return L"//*[@functionId='" + std::to_wstring(functionId) + L"']";
}

IXMLDOMElementPtr AppendStatus(IXMLDOMDocument2* document, IXMLDOMElement* function) {
    const IXMLDOMElementPtr status = document->createNode(LONG{NODE_ELEMENT}, L"Status", functionsNamespace);
    for (const wchar_t* name : {L"toggle", L"checked", L"hidden", L"enabled", L"separator"}) {
        status->setAttribute(name, L"0");
    }
    function->appendChild(status);
    return status;
}

}  // namespace

void CFunctionManager::CreateFunctionsDocument(IDTMStatus* status, IDTMNotification* notification,
                                               CUIManager* userInterfaces, IDTMBaseCallback* callback) {
    status_ = status;
    notification_ = notification;
    userInterfaces_ = userInterfaces;
    callback_ = callback;
    RemoveFunctions();
}

void CFunctionManager::RemoveFunctions() {
    functions_.clear();
    document_ = GetXMLLoader().LoadFromString(functionsTemplate, false, GetNullNamespaceManager());
}

void CFunctionManager::LoadTemplate(const std::wstring& xml) {
    ConvertFailures(
        [&] { TakeTemplate(GetXMLLoader().LoadFromString(xml, false, GetFdtCommonNamespaceManager())); });
}

void CFunctionManager::LoadTemplateFromFile(const std::wstring& path) {
    ConvertFailures(
        [&] { TakeTemplate(GetXMLLoader().LoadFromFile(path, false, GetFdtCommonNamespaceManager())); });
}

void CFunctionManager::TakeTemplate(const IXMLDOMDocument2Ptr& document) {
    document_ = document;
    CTranslator::TranslateAttributeValues(document_);
}

// --- The entries ---

void CFunctionManager::CheckNew(LONG functionId) {
    if (functions_.contains(functionId)) throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidKey);
}

void CFunctionManager::RegisterFunction(std::unique_ptr<IFunction> function) {
    const LONG functionId = function->GetFunctionId();
    CheckNew(functionId);
    if (auto* base = dynamic_cast<CFunctionBase*>(function.get())) base->SetStatusSource(status_);
    functions_[functionId] = std::move(function);
}

IXMLDOMElementPtr CFunctionManager::AppendElement(const wchar_t* name, LONG functionId,
                                                  std::initializer_list<Attribute> attributes) {
    CheckNew(functionId);
    const IXMLDOMElementPtr element = document_->createNode(LONG{NODE_ELEMENT}, name, functionsNamespace);
    const _bstr_t id(std::to_wstring(functionId));
    element->setAttribute(L"fdt:name", id);
    element->setAttribute(L"help", L"");
    for (const auto& [attribute, value] : attributes) element->setAttribute(attribute, value);
    element->setAttribute(L"functionId", id);
    AppendStatus(document_, element);
    document_->selectSingleNode(L"//Functions")->appendChild(element);
    return element;
}

template <class Function>
Function* CFunctionManager::Add(std::unique_ptr<Function> function, const std::wstring& labelKey,
                                FunctionAvailability availability) {
    Function* added = function.get();
    added->SetAvailability(availability);
    added->SetLabel(labelKey);
    RegisterFunction(std::move(function));
    return added;
}

CFunctionBase* CFunctionManager::AddFunctionsElement(LONG functionId, const std::wstring& labelKey,
                                                     FunctionAvailability availability, bool printable) {
    AppendElement(L"Function", functionId,
                  {{L"printable", Flag(printable)}, {L"label", L""}, {L"hasGUI", L"0"}});
    return Add(std::make_unique<CFunctionBase>(functionId), labelKey, availability);
}

CFunctionActiveX* CFunctionManager::AddFunction(LONG functionId, const std::wstring& labelKey,
                                                const std::wstring& progId, FunctionAvailability availability,
                                                bool printable) {
    AppendElement(
        L"Function", functionId,
        {{L"printable", Flag(printable)}, {L"label", L""}, {L"hasGUI", L"1"}, {L"resizable", L"1"}});
    return Add(std::make_unique<CFunctionActiveX>(functionId, progId, userInterfaces_), labelKey,
               availability);
}

// It has the label of its application.
CFunctionActiveX* CFunctionManager::AddStandardFunction(LONG functionId, LONG applicationId,
                                                        const std::wstring& progId,
                                                        FunctionAvailability availability, bool printable) {
    const IXMLDOMElementPtr element =
        AppendElement(L"StandardFunction", functionId, {{L"printableStandardFunction", Flag(printable)}});
    const IXMLDOMElementPtr application = document_->createElement(L"appId:ApplicationId");
    application->setAttribute(L"applicationId", _bstr_t(ApplicationIdToText(applicationId)));
    element->appendChild(application);
    return Add(std::make_unique<CFunctionActiveX>(functionId, progId, userInterfaces_), {}, availability);
}

IFunction* CFunctionManager::FindFunctionById(LONG functionId) {
    const auto found = functions_.find(functionId);
    return found == functions_.end() ? nullptr : found->second.get();
}

// --- The function list ---

void CFunctionManager::UpdateFunctionStatus(LONG operationPhase) {
    for (const auto& [functionId, function] : functions_) {
        const IXMLDOMNodeListPtr elements = document_->selectNodes(QueryElement(functionId));
        while (const IXMLDOMElementPtr element = elements->nextNode()) {
            SetIfThere(element, L"Status/@enabled", Flag(function->IsAvailable(operationPhase)));
            SetIfThere(element, L"Status/@visible", Flag(function->IsVisible(operationPhase)));
            SetIfThere(element, L"Status/@checked", Flag(function->IsChecked(operationPhase)));
            if (function->HasLabel()) SetIfThere(element, L"./@label", function->GetLabel());
            if (function->HasName()) SetIfThere(element, L"./@fdt:name", function->GetName());
        }
    }
}

std::wstring CFunctionManager::GetXML(const std::wstring& operationPhaseDocument) {
    return ConvertFailures([&] {
        if (!document_) throw CBaseException(FormatSourceLocation(), ErrorCode::NotInitialized);
        const LONG phase = GetOperationPhase(operationPhaseDocument);
        UpdateFunctionStatus(phase);
        callback_->Callback_UpdateFunctionStatus(document_, phase);
        return document_->Getxml().str();
    });
}

LONG CFunctionManager::GetOperationPhase(const std::wstring& document) {
    return ConvertFailures([&] {
        const IXMLDOMDocument2Ptr phase =
            GetXMLLoader().LoadFromString(document, false, GetFdtCommonNamespaceManager());
        GetXMLLoader().CheckNamespace(phase, L"x-schema:FDTOperationPhaseSchema.xml");
        return TextToOperationPhase(CXMLUtilities::GetNodeValue(phase, L"//@operationPhase", false));
    });
}

void CFunctionManager::CheckFunctionAvailable(LONG functionId, bool printing) {
    bool available = false;
    LogFailures({}, [&] {
        const IXMLDOMElementPtr element = document_->selectSingleNode(QueryElement(functionId));
        const auto isSet = [&](const wchar_t* query) {
            return CXMLUtilities::GetNodeValue(element, query, false) == L"1";
        };
        available = element && (printing ? isSet(L"./@printable") || isSet(L"./@printableStandardFunction")
                                         : isSet(L"./Status/@enabled"));
    });
    if (!available) {
        throw CBaseException(FormatSourceLocation(), ErrorCode::FunctionNotFound,
                             std::to_wstring(functionId));
    }
}

// --- Function calls ---

LONG CFunctionManager::GetFunctionId(const std::wstring& functionCall) {
    return ConvertFailures([&]() -> LONG {
        const IXMLDOMDocument2Ptr call =
            GetXMLLoader().LoadFromString(functionCall, true, GetFdtCommonNamespaceManager());
        GetXMLLoader().CheckNamespace(call, L"x-schema:DTMFunctionCallSchema.xml");
        const std::wstring id = CXMLUtilities::GetNodeValue(call, L"//@func:functionId", false);
        return id.empty() ? 0 : static_cast<LONG>(_variant_t(_bstr_t(id)));
    });
}

std::wstring CFunctionManager::FindActiveXProgId(const std::wstring& functionCall) {
    auto* information = dynamic_cast<IFunctionActiveXInfo*>(FindFunctionById(GetFunctionId(functionCall)));
    if (!information) throw CBaseException(FormatSourceLocation(), ErrorCode::FunctionNotFound, functionCall);
    return information->GetProgId();
}

std::wstring CFunctionManager::FindActiveXClassId(const std::wstring& functionCall) {
    const std::wstring progId = FindActiveXProgId(functionCall);
    CLSID classId;
    if (FAILED(CLSIDFromProgID(progId.c_str(), &classId))) {
        throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidProgId, progId);
    }
    const std::wstring text = GuidToText(classId);
    return text.substr(1, text.size() - 2);
}

void CFunctionManager::ExecuteFunction(const std::wstring& invokeId, const std::wstring& functionCall) {
    const LONG functionId = GetFunctionId(functionCall);
    CheckFunctionAvailable(functionId, false);
    IFunction* function = FindFunctionById(functionId);
    if (dynamic_cast<IFunctionActiveXInfo*>(function)) {
        throw CBaseException(FormatSourceLocation(), ErrorCode::FunctionNotFound,
                             std::to_wstring(functionId) + L" (is user interface!)");
    }
    if (auto* command = dynamic_cast<IFunctionCommand*>(function)) {
        command->Execute(invokeId, notification_);
        return;
    }
    bool success = false;
    bool handled = false;
    CBaseException failure;
    try {
        std::wstring result;
        success = callback_->Callback_ExecuteFunction(functionId, invokeId, result, handled);
    } catch (...) {
        failure = GetCaughtException();
    }
    if (!handled) notification_->SignalFunctionFinished(invokeId, success);
    if (failure.IsSet()) throw failure;
}

std::wstring CFunctionManager::GetFunctionCall(LONG functionId, bool check, LONG operationPhase,
                                               LONG applicationId) {
    if (check) CheckFunctionAvailable(functionId, false);
    return BuildFunctionCall(functionId, operationPhase, applicationId);
}

std::wstring CFunctionManager::GetPrintFunctionCall(LONG functionId, bool check, LONG operationPhase,
                                                    LONG applicationId) {
    if (check) CheckFunctionAvailable(functionId, true);
    return BuildFunctionCall(functionId, operationPhase, applicationId);
}

std::wstring CFunctionManager::BuildFunctionCall(LONG functionId, LONG operationPhase, LONG applicationId) {
    const IXMLDOMDocument2Ptr document =
        GetXMLLoader().LoadFromString(functionCallTemplate, false, GetNullNamespaceManager());
    const IXMLDOMElementPtr call = document->selectSingleNode(L"//FDTFunctionCall");
    call->setAttribute(L"func:functionId", _bstr_t(std::to_wstring(functionId)));
    call->setAttribute(L"ops:operationPhase", _bstr_t(OperationPhaseToText(operationPhase)));
    if (applicationId != 0) {
        const IXMLDOMElementPtr application = document->createElement(L"appId:ApplicationId");
        application->setAttribute(L"applicationId", _bstr_t(ApplicationIdToText(applicationId)));
        call->insertBefore(application, call->GetfirstChild());
    }
    return document->Getxml().str();
}
