#include "ui/framework/model/AuditTrailEventBuilder.h"

#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/XMLNodeBuilder.h"
#include "dtm/runtime/XMLUtilities.h"
#include "ui/framework/GlobalUtilities.h"

namespace {

std::wstring StatusToText(LONG status) {
    return StatusFlagToText(status + StatusFlag::Ok);
}

std::wstring QueryOf(CAuditTrailEventBuilder::Side side) {
    return side == CAuditTrailEventBuilder::Side::Before ? L"//ChangedFrom/AuditTrailVariable"
                                                         : L"//ChangedTo/AuditTrailVariable";
}

}  // namespace

void CAuditTrailEventBuilder::Create(const std::wstring& event) {
    document_ = CGlobalUtilities::LoadXml(
        L"<?xml version='1.0'?><FDT xmlns='x-schema:DTMAuditTrailSchema.xml' "
        L"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><AuditTrailEvent>" +
        event + L"</AuditTrailEvent></FDT>");
}

void CAuditTrailEventBuilder::MakeFunctionEvent(const std::wstring& display) {
    Create(L"<AuditTrailFunctionEvent/>");
    SetAttribute(L"//AuditTrailFunctionEvent", L"fdt:display", display);
}

void CAuditTrailEventBuilder::MakeVariableEvent(const std::wstring& name, const std::wstring& before,
                                                const std::wstring& after) {
    Create(
        L"<AuditTrailVariableEvent><ChangedFrom><AuditTrailVariable/></ChangedFrom>"
        L"<ChangedTo><AuditTrailVariable/></ChangedTo></AuditTrailVariableEvent>");
    SetAttribute(L"//AuditTrailVariableEvent", L"fdt:name", name);
    SetAttribute(QueryOf(Side::Before), L"fdt:display", before);
    SetAttribute(QueryOf(Side::After), L"fdt:display", after);
}

void CAuditTrailEventBuilder::MakeDeviceStatusEvent(LONG status) {
    Create(L"<AuditTrailDeviceStatusEvent/>");
    SetAttribute(L"//AuditTrailDeviceStatusEvent", L"fdt:statusFlag", StatusToText(status));
}

void CAuditTrailEventBuilder::Load(const std::wstring& document) {
    document_ = CGlobalUtilities::LoadXml(document);
}

std::wstring CAuditTrailEventBuilder::GetXml() const {
    return document_ ? document_->Getxml().str() : L"";
}

void CAuditTrailEventBuilder::SetAttribute(const std::wstring& query, const wchar_t* name,
                                           const std::wstring& value) {
    CGlobalUtilities::SetNodeAttribute(document_, query, name, value);
}

void CAuditTrailEventBuilder::SetDescriptor(const std::wstring& text) {
    SetAttribute(L"//AuditTrailEvent", L"fdt:descriptor", text);
}

void CAuditTrailEventBuilder::SetVariableDescriptor(const std::wstring& text) {
    SetAttribute(L"//AuditTrailVariableEvent", L"fdt:descriptor", text);
}

void CAuditTrailEventBuilder::SetVariableStatusFlags(Side side, LONG status) {
    SetAttribute(QueryOf(side), L"fdt:statusFlag", StatusToText(status));
}

// --- elements ---

IXMLDOMNodePtr CAuditTrailEventBuilder::FindOrAdd(const std::wstring& parent, const wchar_t* name,
                                                  const std::vector<std::wstring>& before) {
    const IXMLDOMNodePtr owner = document_ ? document_->selectSingleNode(parent) : nullptr;
    if (!owner) return nullptr;
    if (const IXMLDOMNodePtr found = owner->selectSingleNode(name)) return found;
    const IXMLDOMElementPtr element = CXMLUtilities::CreateElement(document_, name, FDT_DATA_TYPES);
    CXMLUtilities::InsertChildInOrder(owner, element, before);
    return element;
}

void CAuditTrailEventBuilder::SetEnumeratorValue(Side side, const std::wstring& name) {
    const IXMLDOMNodePtr unit = FindOrAdd(QueryOf(side), L"fdt:Unit", {});
    if (!unit) return;
    while (const IXMLDOMNodePtr old = unit->GetfirstChild()) unit->removeChild(old);
    XMLNodeBuilder builder(document_, unit);
    for (const wchar_t* element : {L"fdt:EnumeratorVariable", L"fdt:Variable", L"fdt:EnumeratorEntry"}) {
        builder.AddElement(element, FDT_DATA_TYPES);
    }
    builder.SetAttribute(L"index", L"1");
    builder.SetAttribute(L"name", name);
}

void CAuditTrailEventBuilder::AddRange(Side side, const std::wstring& lower, const std::wstring& upper) {
    const IXMLDOMNodePtr ranges = FindOrAdd(QueryOf(side), L"fdt:Ranges", {L"fdt:Unit"});
    if (!ranges) return;
    XMLNodeBuilder builder(document_, ranges);
    builder.AddElement(L"fdt:Range", FDT_DATA_TYPES);
    for (const auto& [element, value] : {std::pair(L"fdt:LowerRange", lower), {L"fdt:UpperRange", upper}}) {
        builder.AddElement(element, FDT_DATA_TYPES);
        builder.AddElement(L"fdt:NumberData", FDT_DATA_TYPES);
        builder.SetAttribute(L"number", value);
        builder.MoveToParent();
        builder.MoveToParent();
    }
}

void CAuditTrailEventBuilder::AddStatusInformation(const std::wstring& parent, const std::wstring& name) {
    const IXMLDOMNodePtr information =
        FindOrAdd(parent, L"fdt:StatusInformation", {L"fdt:Unit", L"fdt:Ranges"});
    if (!information) return;
    const LONG index = information->GetchildNodes()->Getlength();
    XMLNodeBuilder builder(document_, information);
    builder.AddElement(L"fdt:EnumeratorEntry", FDT_DATA_TYPES);
    builder.SetAttribute(L"index", std::to_wstring(index));
    builder.SetAttribute(L"name", name);
}

void CAuditTrailEventBuilder::AddVariableStatusInformation(Side side, const std::wstring& name) {
    AddStatusInformation(QueryOf(side), name);
}

void CAuditTrailEventBuilder::AddDeviceStatusInformation(const std::wstring& name) {
    AddStatusInformation(L"//AuditTrailDeviceStatusEvent", name);
}
