/*
 * Plays a DTM from XML strings and maps that the test sets. The interface methods defined here run
 * through Answer, some by way of AnswerYes or AnswerFile; Answer writes the call as text and lets
 * Enter note it, run onCall and decide whether it fails, and only after success does the method's
 * work fill the out arguments. Requests parse layout and viewData anew, and SetEngineeringValue
 * writes its change back into viewData, so later requests return it. Notify goes the other way, to
 * the controls that RegisterActiveXControl has stored in controls_.
 */
#include "ui/framework/testing/TestDtm.h"

#include <algorithm>
#include <stdexcept>

#include "platform/com/ErrorInfo.h"
#include "platform/system/Text.h"
#include "ui/framework/GlobalUtilities.h"
#include "ui/framework/model/EditSession.h"

namespace {

std::wstring ToText(BSTR text) {
    return std::wstring(BstrView(text));
}
std::wstring ToText(LONG number) {
    return std::to_wstring(number);
}
// Only VARIANT_TRUE, which is -1, counts as yes; a caller that passes 1 is noted as "no".
std::wstring ToText(VARIANT_BOOL flag) {
    return flag == VARIANT_TRUE ? L"yes" : L"no";
}
std::wstring ToText(const VARIANT& value) {
    return _bstr_t(_variant_t(value)).str();
}

// The copy belongs to the caller, who has to free it; the temporary _bstr_t frees its own string
// at the end of the statement.
void Give(BSTR* target, const std::wstring& text) {
    *target = _bstr_t(text).copy();
}

// Throws for text that cannot be parsed, so the functions below can use the document without a
// null check.
IXMLDOMDocument2Ptr Load(const std::wstring& text) {
    const auto document = CGlobalUtilities::LoadXml(text);
    if (!document) throw std::invalid_argument("no XML: " + ToUtf8(text));
    return document;
}

std::wstring AttributeOf(IXMLDOMNode* node, const wchar_t* name) {
    return CGlobalUtilities::GetNodeValue(node, std::wstring(L"./@") + name);
}

template <class Work>
void ForEach(const IXMLDOMNodeListPtr& nodes, Work work) {
    while (const IXMLDOMNodePtr node = nodes->nextNode()) work(node);
}

// Leaves the views that are not asked for out.
std::wstring LayoutWithViews(const std::wstring& layout, const std::wstring& viewId) {
    const auto document = Load(layout);
    ForEach(document->selectNodes(L"//GenericView"), [&](const IXMLDOMNodePtr& view) {
        if (AttributeOf(view, L"viewId") != viewId) view->GetparentNode()->removeChild(view);
    });
    return document->GetdocumentElement()->Getxml().str();
}

IXMLDOMNodePtr FindControlData(IXMLDOMDocument2* viewData, const std::wstring& tag) {
    IXMLDOMNodePtr found;
    // The walk does not stop at a match; !found keeps the first one when a tag occurs twice. Tags
    // are compared as text, so "010" is not "10".
    ForEach(viewData->selectNodes(L"//ControlData"), [&](const IXMLDOMNodePtr& controlData) {
        if (!found && AttributeOf(controlData, L"tag") == tag) found = controlData;
    });
    return found;
}

// The values of all tags that stand in the nodes.
std::wstring ValuesOf(const std::wstring& viewData, const IXMLDOMNodeListPtr& tags) {
    const auto document = Load(viewData);
    std::wstring values = L"<ViewData preEditActionFlag='0'>";
    ForEach(tags, [&](const IXMLDOMNodePtr& tag) {
        const IXMLDOMNodePtr controlData = FindControlData(document, tag->Gettext().str());
        // Each tag yields one element, so the answer keeps the order and number of the tags: for
        // 10, 99 and 11 with 99 unknown, the second of three is an empty ControlData.
        values += controlData ? controlData->Getxml().str() : L"<ControlData />";
    });
    return values + L"</ViewData>";
}

// The kind of description that goes with a value type.
LONG ParameterTypeOf(const std::wstring& valueType) {
    // Only the beginning is compared, so a type such as EUInt16 falls under EUInt and gives 0. The
    // first match wins: a new row must not be the beginning of one after it.
    constexpr struct {
        const wchar_t* beginning;
        LONG parameterType;
    } types[] = {
        {L"EUInt", 0},  {L"EInt", 0},     {L"EFloat", 0},     {L"EDouble", 0},      {L"EPackedAscii", 1},
        {L"EAscii", 1}, {L"EBitEnum", 3}, {L"EBitString", 1}, {L"EOctetString", 1}, {L"EEnum", 2},
        {L"EIndex", 2}, {L"EDate", 6},    {L"ETime", 6},      {L"ECustomDate", 6},  {L"EFFValueArray", 7},
    };
    const auto* const type = std::ranges::find_if(
        types, [&](const auto& candidate) { return valueType.starts_with(candidate.beginning); });
    // A type that fits no row gives 4.
    return type == std::end(types) ? 4 : type->parameterType;
}

}  // namespace

TestDtmPtr CTestDtm::Make(const std::wstring& pages) {
    TestDtmPtr dtm;
    CComObject<CTestDtm>::CreateInstance(dtm);
    if (pages.empty()) return dtm;
    const auto document = CGlobalUtilities::LoadXmlFile(pages);
    if (!document) throw std::invalid_argument("cannot read " + ToUtf8(pages));
    // Both elements must be in the file. They are kept as text, so a test can also replace them
    // directly.
    dtm->layout = document->selectSingleNode(L"//UILayoutDescription")->Getxml().str();
    dtm->viewData = document->selectSingleNode(L"//ViewData")->Getxml().str();
    return dtm;
}

std::vector<std::wstring> CTestDtm::CallsOf(const std::wstring& operation) const {
    std::vector<std::wstring> found;
    std::ranges::copy_if(calls, std::back_inserter(found), [&](const std::wstring& call) {
        // The space keeps longer names out: "GetViewData" finds "GetViewData 2 ..." but not
        // "GetViewDataForControls ...". A call without arguments, such as "LockDataSet", has no
        // space and needs the equality.
        return call == operation || call.starts_with(operation + L" ");
    });
    return found;
}

HRESULT CTestDtm::Notify(LONG kind, const std::wstring& payload) {
    HRESULT result = S_OK;
    // Walks a copy, because a control may unregister from within UpdateUI, and erasing from
    // controls_ would break the loop. The copy also holds a reference to each control until the
    // loop ends.
    for (const auto& [invokeId, control] : std::map(controls_)) {
        const HRESULT answer = control->UpdateUI(kind, _variant_t(payload.c_str()));
        // A failure does not keep the others from being told; of several, the last is returned.
        if (FAILED(answer)) result = answer;
    }
    return result;
}

HRESULT CTestDtm::Enter(const std::wstring& operation, const std::wstring& call) {
    // The order matters. The call is noted first, so it stands in calls even if it fails. onCall
    // comes before the checks, so it can set isGone or failures and change the outcome of this
    // very call. isGone is tested before failures and sets no error description.
    calls.push_back(call);
    if (onCall) onCall(operation);
    if (isGone) return RPC_E_DISCONNECTED;
    const auto failure = failures.find(operation);
    if (failure == failures.end()) return S_OK;
    ICreateErrorInfoPtr info;
    CreateErrorInfo(&info);
    info->SetDescription(failure->second.data());
    // SetErrorInfo wants IErrorInfo, the reading side of the object filled through
    // ICreateErrorInfo. COM keeps it per thread, so the caller has to fetch it on this one.
    SetErrorInfo(0, IErrorInfoPtr(info));
    return E_FAIL;
}

// The work runs after onCall, so it sees what onCall has changed. On failure it is skipped and the
// out arguments stay as they were.
template <class Work, class... Arguments>
HRESULT CTestDtm::Answer(const wchar_t* operation, Work work, const Arguments&... arguments) {
    // Each argument adds a space and its text: 2, "main", 10 and VARIANT_TRUE make
    // "RequestParameterRead 2 main 10 yes".
    std::wstring call = operation;
    ((call += L" " + ToText(arguments)), ...);
    const HRESULT result = Enter(operation, call);
    if (SUCCEEDED(result)) work();
    return result;
}

// The result is VARIANT_FALSE before the call, so a failure leaves a defined value. An operation
// in refused still returns S_OK; only *result says no.
template <class... Arguments>
HRESULT CTestDtm::AnswerYes(const wchar_t* operation, VARIANT_BOOL* result, const Arguments&... arguments) {
    *result = VARIANT_FALSE;
    return Answer(
        operation, [&] { *result = ToVariantBool(!refused.contains(operation)); }, arguments...);
}

// --- IDtm ---

HRESULT CTestDtm::Environment(BSTR systemTag, IFdtContainer*, VARIANT_BOOL* result) {
    // The container is neither kept nor noted; the call shows just the systemTag.
    return AnswerYes(L"Environment", result, systemTag);
}
HRESULT CTestDtm::InitNew(BSTR deviceType, VARIANT_BOOL* result) {
    return AnswerYes(L"InitNew", result, deviceType);
}
HRESULT CTestDtm::Config(BSTR userInformation, VARIANT_BOOL* result) {
    return AnswerYes(L"Config", result, userInformation);
}
HRESULT CTestDtm::SetCommunication(IFdtCommunication*, VARIANT_BOOL* result) {
    return AnswerYes(L"SetCommunication", result);
}
HRESULT CTestDtm::PrepareToRelease(VARIANT_BOOL* result) {
    return AnswerYes(L"PrepareToRelease", result);
}
HRESULT CTestDtm::PrepareToReleaseCommunication(VARIANT_BOOL* result) {
    return AnswerYes(L"PrepareToReleaseCommunication", result);
}
HRESULT CTestDtm::ReleaseCommunication(VARIANT_BOOL* result) {
    return AnswerYes(L"ReleaseCommunication", result);
}
HRESULT CTestDtm::PrepareToDelete(VARIANT_BOOL* result) {
    return AnswerYes(L"PrepareToDelete", result);
}
HRESULT CTestDtm::SetLanguage(LONG languageId, VARIANT_BOOL* result) {
    return AnswerYes(L"SetLanguage", result, languageId);
}
HRESULT CTestDtm::GetFunctions(BSTR operationPhase, BSTR* functions) {
    return Answer(
        L"GetFunctions", [&] { *functions = nullptr; }, operationPhase);
}
HRESULT CTestDtm::InvokeFunctionRequest(BSTR invokeId, BSTR functionCall, VARIANT_BOOL* result) {
    return AnswerYes(L"InvokeFunctionRequest", result, invokeId, functionCall);
}
HRESULT CTestDtm::PrivateDialogEnabled(VARIANT_BOOL enabled, VARIANT_BOOL* result) {
    return AnswerYes(L"PrivateDialogEnabled", result, enabled);
}

// --- IDTMBaseServices ---

HRESULT CTestDtm::CloseRequest(BSTR invokeId) {
    return Answer(
        L"CloseRequest", [] {}, invokeId);
}
HRESULT CTestDtm::TranslateText(BSTR key, BSTR* text) {
    return Answer(
        L"TranslateText",
        [&] {
            const auto found = texts.find(ToText(key));
            Give(text, found == texts.end() ? L"##" + ToText(key) : found->second);
        },
        key);
}
HRESULT CTestDtm::LockDataSet(VARIANT_BOOL* result) {
    return AnswerYes(L"LockDataSet", result);
}
HRESULT CTestDtm::UnlockDataSet(VARIANT_BOOL* result) {
    return AnswerYes(L"UnlockDataSet", result);
}
HRESULT CTestDtm::GetVersionInfo(BSTR* text) {
    return Answer(L"GetVersionInfo", [&] { Give(text, L"1.0"); });
}
HRESULT CTestDtm::GetDTMInfo(BSTR* document) {
    return Answer(L"GetDTMInfo", [&] { Give(document, info); });
}
HRESULT CTestDtm::GetItem(BSTR key, VARIANT* value) {
    return Answer(
        L"GetItem",
        [&] {
            // Detach hands the value to the caller, who has to clear it; otherwise the temporary
            // would free the string at the end of the statement. An unknown name gives an empty
            // VARIANT.
            const auto found = items.find(ToText(key));
            *value = (found == items.end() ? _variant_t() : _variant_t(found->second.c_str())).Detach();
        },
        key);
}
HRESULT CTestDtm::SetItem(BSTR key, VARIANT value, VARIANT_BOOL* result) {
    // Only noted: items is not changed, so GetItem answers as before.
    return AnswerYes(L"SetItem", result, key, value);
}
HRESULT CTestDtm::RegisterActiveXControl(BSTR controlId, BSTR invokeId, IDtmActiveXControl* control,
                                         VARIANT_BOOL lockDataSet, VARIANT_BOOL* result) {
    const HRESULT answer = AnswerYes(L"RegisterActiveXControl", result, controlId, invokeId, lockDataSet);
    // IUpdateUIPtr asks the control for the interface that Notify needs and holds a reference
    // until UnregisterActiveXControl. A second registration with the same invokeId replaces the
    // first.
    if (SUCCEEDED(answer)) controls_[ToText(invokeId)] = IUpdateUIPtr(control);
    return answer;
}
HRESULT CTestDtm::UnregisterActiveXControl(BSTR invokeId, VARIANT_BOOL unlockDataSet, VARIANT_BOOL* result) {
    const HRESULT answer = AnswerYes(L"UnregisterActiveXControl", result, invokeId, unlockDataSet);
    // Erased after the call has run, so onCall still finds the control registered. An unknown
    // invokeId changes nothing.
    if (SUCCEEDED(answer)) controls_.erase(ToText(invokeId));
    return answer;
}

// --- IParameterAccess ---

HRESULT CTestDtm::GetLayoutDescription(BSTR progId, LONG dataSet, BSTR* description) {
    // No view is asked for, so those with a viewId are taken out and the navigation entries stay.
    return Answer(
        L"GetLayoutDescription", [&] { Give(description, LayoutWithViews(layout, {})); }, progId, dataSet);
}
HRESULT CTestDtm::GetLayoutDescriptionAlt(BSTR progId, LONG dataSet, LONG viewId, BSTR* description) {
    return Answer(
        L"GetLayoutDescriptionAlt",
        [&] {
            const auto document = Load(LayoutWithViews(layout, std::to_wstring(viewId)));
            // The answer is for a single view, so the navigation goes. Only entries directly below
            // NavigationArea are selected; nested ones leave with their parent.
            ForEach(document->selectNodes(L"//NavigationArea/Entry"),
                    [](const IXMLDOMNodePtr& entry) { entry->GetparentNode()->removeChild(entry); });
            Give(description, document->GetdocumentElement()->Getxml().str());
        },
        progId, dataSet, viewId);
}
HRESULT CTestDtm::GetViewDataForControls(BSTR progId, LONG dataSet, LONG viewId, BSTR* values) {
    return Answer(
        L"GetViewDataForControls",
        [&] {
            const auto view = Load(LayoutWithViews(layout, std::to_wstring(viewId)));
            // The layout says which tags the view has, viewData what they hold. Only direct
            // children of the GenericView count; tags further down are not collected.
            Give(values, ValuesOf(viewData, view->selectNodes(L"//GenericView/*/@tag")));
        },
        progId, dataSet, viewId);
}
HRESULT CTestDtm::GetViewData(LONG dataSet, BSTR controls, BSTR* values) {
    return Answer(
        L"GetViewData",
        [&] {
            const auto list = Load(ToText(controls));
            // Here the caller names the tags. The path starts at the root, so ListOfControls must
            // be the root element.
            Give(values, ValuesOf(viewData, list->selectNodes(L"/ListOfControls/Control/@tag")));
        },
        dataSet, controls);
}
HRESULT CTestDtm::GetParameterDescription(LONG dataSet, LONG parameterId, LONG* parameterType,
                                          BSTR* controlData) {
    return Answer(
        L"GetParameterDescription",
        [&] {
            const auto found = FindControlData(Load(viewData), std::to_wstring(parameterId));
            *parameterType = ParameterTypeOf(found ? AttributeOf(found, L"valueType") : L"");
            Give(controlData, found ? found->Getxml().str() : L"<ControlData />");
        },
        dataSet, parameterId);
}
HRESULT CTestDtm::SetEngineeringValue(LONG dataSet, LONG parameterId, BSTR value, BSTR* errorText) {
    return Answer(
        L"SetEngineeringValue",
        [&] {
            // A refusal is no failed call: the HRESULT stays S_OK, the reason goes into errorText,
            // and viewData and items keep their state.
            const auto refusal = refusals.find(parameterId);
            Give(errorText, refusal == refusals.end() ? L"" : refusal->second);
            if (refusal != refusals.end()) return;
            const auto document = Load(viewData);
            if (const auto found = FindControlData(document, std::to_wstring(parameterId))) {
                // For parameter 10 and value 50, the element tagged 10 gets value='50' and
                // modified='1'; a parameter without an element adds none.
                CGlobalUtilities::SetNodeAttribute(found, L"", L"value", ToText(value));
                CGlobalUtilities::SetNodeAttribute(found, L"", L"modified", L"1");
            }
            // The document is a parsed copy, so the change counts only once its XML is stored
            // again.
            viewData = document->GetdocumentElement()->Getxml().str();
            items[L"HasUnappliedEdits"] = L"1";
        },
        dataSet, parameterId, value);
}
HRESULT CTestDtm::RequestParameterRead(LONG dataSet, BSTR requester, LONG parameterId, VARIANT_BOOL front) {
    // Nothing is read or queued; a test that wants a control to hear of a value calls Notify
    // itself.
    return Answer(
        L"RequestParameterRead", [] {}, dataSet, requester, parameterId, front);
}
HRESULT CTestDtm::RequestParameterWrite(LONG dataSet, BSTR requester, LONG parameterId, VARIANT_BOOL front) {
    return Answer(
        L"RequestParameterWrite", [] {}, dataSet, requester, parameterId, front);
}
HRESULT CTestDtm::CancelParameterReadRequests(BSTR requester, VARIANT_BOOL all, VARIANT_BOOL* result) {
    return AnswerYes(L"CancelParameterReadRequests", result, requester, all);
}
HRESULT CTestDtm::CancelParameterWriteRequests(BSTR requester, VARIANT_BOOL all, VARIANT_BOOL* result) {
    return AnswerYes(L"CancelParameterWriteRequests", result, requester, all);
}
HRESULT CTestDtm::ManageEditSession(LONG dataSet, LONG code, BSTR text, VARIANT_BOOL* result) {
    const HRESULT answer = AnswerYes(L"ManageEditSession", result, dataSet, code, text);
    const bool isEnd = code == EditSession::Apply || code == EditSession::Discard;
    // AnswerYes leaves VARIANT_FALSE on failure, so testing *result covers failed and refused
    // calls; both keep the flag.
    if (*result == VARIANT_TRUE && isEnd) items[L"HasUnappliedEdits"] = L"0";
    return answer;
}
HRESULT CTestDtm::EvaluateFunctionXML(BSTR functionCall, LONG* dataSet) {
    return Answer(
        L"EvaluateFunctionXML", [&] { *dataSet = functionDataSet; }, functionCall);
}

// --- IUserInteraction ---

HRESULT CTestDtm::ShowUserMessage(LONG messageType, BSTR title, BSTR text) {
    return Answer(
        L"ShowUserMessage", [] {}, messageType, title, text);
}
HRESULT CTestDtm::AskUserQuestion(LONG messageType, BSTR title, BSTR text, LONG buttons, LONG defaultButton,
                                  LONG* given) {
    // The member answer is what the test has set; the out argument is called given so that it does
    // not hide it.
    return Answer(
        L"AskUserQuestion", [&] { *given = answer; }, messageType, title, text, buttons, defaultButton);
}

// --- IMethodInteraction ---

HRESULT CTestDtm::QueueMethodRequest(BSTR requester, BSTR method, VARIANT_BOOL* result) {
    return AnswerYes(L"QueueMethodRequest", result, requester, method);
}
HRESULT CTestDtm::CancelMethod(BSTR method, VARIANT_BOOL* result) {
    return AnswerYes(L"CancelMethod", result, method);
}
HRESULT CTestDtm::SendMethodAnswer(BSTR page, VARIANT_BOOL* result) {
    return AnswerYes(L"SendMethodAnswer", result, page);
}

// --- ITalvexActuatorDTMAccess ---

HRESULT CTestDtm::UploadDataloggerRequest(BSTR filename, VARIANT_BOOL* result) {
    // Only noted; nothing is added to files, which the test fills itself.
    return AnswerYes(L"UploadDataloggerRequest", result, filename);
}
HRESULT CTestDtm::ResetDataloggerRequest(VARIANT_BOOL* result) {
    return AnswerYes(L"ResetDataloggerRequest", result);
}
HRESULT CTestDtm::UploadEepromRequest(BSTR filename, VARIANT_BOOL* result) {
    return AnswerYes(L"UploadEepromRequest", result, filename);
}
HRESULT CTestDtm::ViewDataloggerFileRequest(BSTR filename, BSTR* fileContent, VARIANT_BOOL* result) {
    return AnswerFile(L"ViewDataloggerFileRequest", filename, fileContent, result);
}
HRESULT CTestDtm::ViewEepromFileRequest(BSTR filename, BSTR* fileContent, VARIANT_BOOL* result) {
    return AnswerFile(L"ViewEepromFileRequest", filename, fileContent, result);
}
HRESULT CTestDtm::RequestDefaultDataloggerFilename(VARIANT_BOOL* result) {
    return AnswerYes(L"RequestDefaultDataloggerFilename", result);
}
HRESULT CTestDtm::RequestDefaultEepromFilename(VARIANT_BOOL* result) {
    return AnswerYes(L"RequestDefaultEepromFilename", result);
}
HRESULT CTestDtm::CancelUploadDatalogger(VARIANT_BOOL* result) {
    return AnswerYes(L"CancelUploadDatalogger", result);
}
HRESULT CTestDtm::CancelUploadEeprom(VARIANT_BOOL* result) {
    return AnswerYes(L"CancelUploadEeprom", result);
}

HRESULT CTestDtm::AnswerFile(const wchar_t* operation, BSTR filename, BSTR* fileContent,
                             VARIANT_BOOL* result) {
    const HRESULT answer = AnswerYes(operation, result, filename);
    if (FAILED(answer)) return answer;
    const auto file = files.find(ToText(filename));
    // An unknown path is answered with S_OK, VARIANT_FALSE and a message in place of the content.
    if (file == files.end()) *result = VARIANT_FALSE;
    Give(fileContent, file == files.end() ? L"The file cannot be opened." : file->second);
    return answer;
}

// --- IEnhancedDTMAccess ---

HRESULT CTestDtm::RequestWriteParameterList(LONG dataSet, BSTR requester, BSTR list, VARIANT_BOOL front) {
    // The list is noted as one text, unparsed. Its counterpart for reading answers E_NOTIMPL in
    // the class and is not noted.
    return Answer(
        L"RequestWriteParameterList", [] {}, dataSet, requester, list, front);
}
