#include "DeviceModel/UILayoutDescriptionWriter.h"

#include "dtm/runtime/XMLUtilities.h"

namespace {

IXMLDOMElementPtr ChildOf(IXMLDOMNode* control, const wchar_t* name) {
    const IXMLDOMElementPtr found = control->selectSingleNode(std::wstring(L"./") + name);
    return found ? found : AppendElement(control, name);
}

}  // namespace

IXMLDOMElementPtr AppendElement(IXMLDOMNode* parent, const wchar_t* name,
                                std::initializer_list<std::pair<const wchar_t*, std::wstring>> attributes) {
    if (!parent) throw _com_error(E_POINTER);
    const IXMLDOMDocument2Ptr document = parent->GetownerDocument();
    return parent->appendChild(CXMLUtilities::CreateElement(document, name, L"", attributes));
}

CUILayoutDescriptionWriter::CUILayoutDescriptionWriter(IXMLDOMDocument2* document) : document_(document) {
    if (!document_) throw _com_error(E_POINTER);
    root_ = FindOrAppend(L"UILayoutDescription", document_);
}

IXMLDOMElementPtr CUILayoutDescriptionWriter::FindOrAppend(const wchar_t* name, IXMLDOMNode* parent) {
    const IXMLDOMElementPtr found = document_->selectSingleNode(std::wstring(L"//") + name);
    if (found) return found;
    return parent->appendChild(CXMLUtilities::CreateElement(document_, name, L""));
}

IXMLDOMElementPtr CUILayoutDescriptionWriter::AddGenericView(ULONG viewId, LONG layout, bool autoSizeLabels,
                                                             ULONG helpContextId) {
    if (!applicationArea_) applicationArea_ = FindOrAppend(L"ApplicationArea", root_);
    view_ = AppendElement(applicationArea_, L"GenericView",
                          {{L"layoutManager", layout == Dummy ? L"DummyLayout" : L"SingleColumnLayout"}});
    if (autoSizeLabels) view_->setAttribute(L"autoSizeLables", L"1");
    if (helpContextId) view_->setAttribute(L"helpContextId", _bstr_t(std::to_wstring(helpContextId)));
    view_->setAttribute(L"viewId", _bstr_t(std::to_wstring(viewId)));
    return view_;
}

IXMLDOMElementPtr CUILayoutDescriptionWriter::AddControl(const wchar_t* name, ULONG controlId,
                                                         const std::wstring& label) {
    control_ = AppendElement(view_, name, {{L"controlId", std::to_wstring(controlId)}, {L"label", label}});
    return control_;
}

IXMLDOMElementPtr CUILayoutDescriptionWriter::AddStaticTextControl(ULONG controlId, const std::wstring& tag,
                                                                   const std::wstring& label) {
    AddControl(L"FdtStaticTextControl", controlId, label);
    if (!tag.empty()) control_->setAttribute(L"tag", _bstr_t(tag));
    return control_;
}

IXMLDOMElementPtr CUILayoutDescriptionWriter::AddButtonControl(ULONG controlId, const std::wstring& tag,
                                                               const std::wstring& label, ULONG actionId) {
    AddControl(L"FdtButtonControl", controlId, label);
    control_->setAttribute(L"tag", _bstr_t(tag));
    control_->setAttribute(L"actionId", _bstr_t(std::to_wstring(actionId)));
    return control_;
}

IXMLDOMElementPtr CUILayoutDescriptionWriter::AddCaptionControl(ULONG controlId, const std::wstring& label) {
    return AddControl(L"FdtCaptionControl", controlId, label);
}

void CUILayoutDescriptionWriter::AddOverwriteSize(LONG width, LONG height) {
    if (!control_) return;
    AppendElement(control_, L"OverwriteSize",
                  {{L"controlWidth", std::to_wstring(width)}, {L"controlHeight", std::to_wstring(height)}});
}

bool CUILayoutDescriptionWriter::SetGroupType(LONG group) {
    if (!control_) return false;
    control_->setAttribute(L"groupType", _bstr_t(std::to_wstring(group)));
    return true;
}

std::wstring CUILayoutDescriptionWriter::GetXml() {
    return document_->Getxml().str();
}

// --- Inside a control ---

void AppendValidatorElement(IXMLDOMNode* control, bool isDouble, const std::wstring& minimum,
                            const std::wstring& maximum) {
    const IXMLDOMElementPtr validator = ChildOf(control, L"Validator");
    validator->setAttribute(L"type", isDouble ? L"numericRange_double" : L"numericRange");
    validator->setAttribute(L"min", _bstr_t(minimum));
    validator->setAttribute(L"max", _bstr_t(maximum));
}

void AppendChoiceCollection(IXMLDOMNode* control, const std::wstring& caption, const std::wstring& tag) {
    AppendElement(ChildOf(control, L"ChoiceCollection"), L"Choice", {{L"caption", caption}, {L"tag", tag}});
}

void AppendBitEnumeratorList(IXMLDOMNode* control, const std::wstring& label, const std::wstring& value,
                             const std::wstring& tooltip, const std::wstring& status) {
    AppendElement(ChildOf(control, L"BitEnumeratorList"), L"BitEnumerator",
                  {{L"label", label}, {L"value", value}, {L"tooltip", tooltip}, {L"status", status}});
}
