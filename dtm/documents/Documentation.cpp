/*
 * Builds a documentation document in memory by adding elements to a template. Initialize has to
 * come first: it creates the document and makes its outer list the current one. PushVariableList
 * and PopVariableList move the current list down and up, AddDocumentVariable appends to that list
 * and makes its variable the current one, and the unit, range and status calls work on this
 * variable. Moving to another list forgets the variable, so these calls then throw until a new one
 * is added.
 */
#include "dtm/documents/Documentation.h"

#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"

namespace {

// Elements made without this namespace would not belong to the vocabulary of the template's root.
constexpr wchar_t documentationNamespace[] = L"x-schema:DTMDocumentationSchema.xml";

constexpr wchar_t documentationTemplate[] =
    L"<?xml version='1.0'?>"
    L"<FDT xmlns='x-schema:DTMDocumentationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml' "
    L"xmlns:dtmInfo='x-schema:DTMInformationSchema.xml' title=''>"
    L"<fdt:VersionInformation name='' vendor='' version='' date=''/>"
    L"<DocumentVariables fdt:name=''></DocumentVariables></FDT>";

// The default argument is evaluated where Require is called, so the exception names the calling
// method and not this helper.
template <class Node>
const Node& Require(const Node& node, const std::source_location& place = std::source_location::current()) {
    if (!node) throw CBaseException(FormatSourceLocation(place), ErrorCode::NotInitialized);
    return node;
}

}  // namespace

void CDocumentation::Initialize(const std::wstring& title, const std::wstring& name,
                                const std::wstring& vendor, const std::wstring& version,
                                const std::wstring& date, const std::wstring& listName) {
    document_ = GetXMLLoader().LoadFromString(documentationTemplate, true, GetNullNamespaceManager());
    CXMLUtilities::SetAttributeValue(document_, L"/FDT", L"title", title);
    const IXMLDOMElementPtr information = document_->selectSingleNode(L"/FDT/fdt:VersionInformation");
    information->setAttribute(L"name", _bstr_t(name));
    information->setAttribute(L"vendor", _bstr_t(vendor));
    information->setAttribute(L"version", _bstr_t(version));
    information->setAttribute(L"date", _bstr_t(date));
    CXMLUtilities::SetAttributeValue(document_, L"/FDT/DocumentVariables", L"fdt:name", listName);
    // The fresh template has a single DocumentVariables element, so this finds the outer list.
    list_ = document_->selectSingleNode(L"//DocumentVariables");
    variable_ = nullptr;
}

void CDocumentation::PushVariableList(const std::wstring& name) {
    Require(document_);
    const IXMLDOMElementPtr list = CXMLUtilities::CreateElement(
        document_, L"DocumentVariables", documentationNamespace, {{L"fdt:name", name}});
    // Goes behind the lists that are already there and in front of the variables, even if those
    // were added earlier.
    CXMLUtilities::InsertChildInOrder(list_, list, {L"DocumentVariables"});
    list_ = list;
    variable_ = nullptr;
}

void CDocumentation::PopVariableList() {
    if (list_) {
        // The parent of the outer list is FDT, which has another name, so surplus calls stay at
        // the outer list. Without any list nothing moves.
        const IXMLDOMNodePtr parent = list_->GetparentNode();
        if (parent->GetnodeName() == L"DocumentVariables") list_ = parent;
    }
    variable_ = nullptr;
}

void CDocumentation::AddDocumentVariable(const std::wstring& name, const std::wstring& display,
                                         LONG statusFlag) {
    Require(list_);
    variable_ = CXMLUtilities::CreateElement(document_, L"DocumentVariable", documentationNamespace,
                                             {{L"fdt:name", name}, {L"fdt:display", display}});
    // Naming both kinds puts the variable behind all lists and earlier variables, which keeps
    // variables in the order of the calls.
    CXMLUtilities::InsertChildInOrder(list_, variable_, {L"DocumentVariables", L"DocumentVariable"});
    AddStatusFlag(statusFlag);
}

void CDocumentation::AddStatusFlag(LONG statusFlag) {
    // Checked before the early return, so a missing variable throws even for the flag 0.
    Require(variable_);
    if (statusFlag == 0) return;
    // The parameter counts from Ok: 2 becomes Ok + 2, whose text is "error". A later 0 leaves a
    // flag that was already written.
    variable_->setAttribute(L"fdt:statusFlag", _bstr_t(StatusFlagToText(StatusFlag::Ok + statusFlag)));
}

void CDocumentation::AddUnit(const std::wstring& unit) {
    Require(variable_);
    if (unit.empty()) return;
    IXMLDOMNodePtr element = CXMLUtilities::CreateElement(document_, L"fdt:EnumeratorEntry", FDT_DATA_TYPES,
                                                          {{L"index", L"1"}, {L"name", unit}});
    // Wraps from the inside out: the entry goes into Variable, that into EnumeratorVariable and
    // that into Unit, which element holds at the end.
    for (const wchar_t* name : {L"fdt:Variable", L"fdt:EnumeratorVariable", L"fdt:Unit"}) {
        const IXMLDOMElementPtr around = CXMLUtilities::CreateElement(document_, name, FDT_DATA_TYPES);
        around->appendChild(element);
        element = around;
    }
    // With no names to follow, the unit becomes the first child, in front of ranges that were
    // added before it.
    CXMLUtilities::InsertChildInOrder(variable_, element, {});
}

void CDocumentation::AddRange(const std::wstring& lower, const std::wstring& upper) {
    Require(variable_);
    // One bound is enough. With "" and "99" both elements are still created, the lower one from an
    // empty number.
    if (lower.empty() && upper.empty()) return;
    const IXMLDOMElementPtr range = CXMLUtilities::CreateElement(document_, L"fdt:Range", FDT_DATA_TYPES);
    for (const auto& [name, number] :
         {std::pair(L"fdt:LowerRange", lower), std::pair(L"fdt:UpperRange", upper)}) {
        const IXMLDOMElementPtr bound = CXMLUtilities::CreateElement(document_, name, FDT_DATA_TYPES);
        bound->appendChild(CXMLUtilities::CreateElement(document_, L"fdt:NumberData", FDT_DATA_TYPES,
                                                        {{L"number", number}}));
        range->appendChild(bound);
    }
    const IXMLDOMElementPtr ranges = CXMLUtilities::CreateElement(document_, L"fdt:Ranges", FDT_DATA_TYPES);
    ranges->appendChild(range);
    // Each call adds its own Ranges element directly behind the unit, ahead of older ones.
    CXMLUtilities::InsertChildInOrder(variable_, ranges, {L"fdt:Unit"});
}

std::wstring CDocumentation::GetXML() {
    // Before Initialize this gives an empty text instead of throwing.
    return document_ ? document_->Getxml().str() : std::wstring();
}
