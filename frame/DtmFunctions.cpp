/*
 * Turns the XML documents in which a DTM describes its functions, or a call to one, into plain
 * values. Both readers parse the text with Load, bind the namespace prefix that their queries use,
 * and then pick out values with Find, which gives an empty string for whatever is missing. Each
 * gap has its default: an id becomes 0, a function counts as visible and enabled, and a label
 * comes from the purpose.
 */
#include "frame/DtmFunctions.h"

#include <algorithm>
#include <utility>

#include "platform/xml/Dom.h"

namespace {

// How this host names the functions that every frame knows by their purpose.
constexpr std::pair<std::wstring_view, const wchar_t*> purposes[] = {
    {L"fdtAdjustSetValue", L"Set Value"},
    {L"fdtAssetManagement", L"Asset Management"},
    {L"fdtAuditTrail", L"Audit Trail"},
    {L"fdtCalibration", L"Calibration"},
    {L"fdtConfiguration", L"Configuration"},
    {L"fdtDiagnosis", L"Diagnosis"},
    {L"fdtForce", L"Force"},
    {L"fdtIdentify", L"Identify"},
    {L"fdtMainOperation", L"Main Operation"},
    {L"fdtManagement", L"Management"},
    {L"fdtNetworkManagement", L"Network Management"},
    {L"fdtObserve", L"Observe"},
    {L"fdtOfflineCompare", L"Offline Compare"},
    {L"fdtOfflineParameterize", L"Offline Parameters"},
    {L"fdtOnlineCompare", L"Online Compare"},
    {L"fdtOnlineParameterize", L"Online Parameters"},
};

IXMLDOMDocument2Ptr Load(const std::wstring& text) {
    IXMLDOMDocument2Ptr document;
    document.CreateInstance(CLSID_DOMDocument30);
    // The result is not looked at. Text that does not parse leaves an empty document, in which the
    // queries find nothing.
    document->loadXML(_bstr_t(text));
    return document;
}

std::wstring Find(IXMLDOMNode* node, const wchar_t* query) {
    const IXMLDOMNodePtr found = node->selectSingleNode(query);
    return found ? found->Gettext().str() : std::wstring();
}

LONG ToId(const std::wstring& text) {
    // An empty string does not convert to a number, so a missing id has to be caught before the
    // conversion.
    return text.empty() ? 0 : static_cast<LONG>(_variant_t(_bstr_t(text)));
}

// Tries the function's own label, then the name of its purpose: without a label, "fdtObserve"
// gives "Observe". A purpose that is not in the table is shown as it stands.
std::wstring ReadLabel(IXMLDOMNode* function) {
    const std::wstring label = Find(function, L"@label");
    if (!label.empty()) return label;
    const std::wstring purpose = Find(function, L"appId:ApplicationId/@applicationId");
    const auto* named =
        std::ranges::find(purposes, purpose, &std::pair<std::wstring_view, const wchar_t*>::first);
    return named == std::end(purposes) ? purpose : named->second;
}

}  // namespace

std::vector<DtmFunction> ReadDtmFunctions(const std::wstring& functionList) {
    std::vector<DtmFunction> functions;
    const IXMLDOMDocument2Ptr document = Load(functionList);
    // ReadLabel's query on the single nodes relies on this prefix, too.
    document->setProperty(L"SelectionNamespaces", L"xmlns:appId='x-schema:FDTApplicationIdSchema.xml'");
    const IXMLDOMNodeListPtr nodes = document->selectNodes(L"//(Function|StandardFunction)");
    while (const IXMLDOMNodePtr node = nodes->nextNode()) {
        if (Find(node, L"Status/@hidden") == L"1") continue;
        // Only "0" disables a function, so one without a Status element is enabled.
        functions.push_back({.id = ToId(Find(node, L"@functionId")),
                             .label = ReadLabel(node),
                             .isEnabled = Find(node, L"Status/@enabled") != L"0"});
    }
    return functions;
}

LONG ReadFunctionId(const std::wstring& functionCall) {
    const IXMLDOMDocument2Ptr document = Load(functionCall);
    document->setProperty(L"SelectionNamespaces", L"xmlns:func='x-schema:DTMFunctionsSchema.xml'");
    return ToId(Find(document, L"//@func:functionId"));
}
