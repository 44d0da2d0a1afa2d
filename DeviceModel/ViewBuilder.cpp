#include "DeviceModel/ViewBuilder.h"

#include "DeviceModel/IMethod.h"
#include "DeviceModel/IOperations.h"
#include "DeviceModel/PrimitiveParameter.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/StringUtilities.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"

namespace {

constexpr wchar_t noData[] = L"<ViewData />";

std::wstring GetAttribute(IXMLDOMNode* control, const wchar_t* name) {
    return CXMLUtilities::GetAttributeValue(control, L"", name, false);
}

}  // namespace

IXMLDOMNodeListPtr CViewBuilder::SelectControls(const std::wstring& listOfControls) {
    return GetXMLLoader()
        .LoadFromString(listOfControls, false, GetNullNamespaceManager())
        ->selectNodes(L"/ListOfControls/Control");
}

// Only the controls themselves: the entries of a list have tags, too.
IXMLDOMNodeListPtr CViewBuilder::SelectControls(const std::wstring& layout, LONG viewId) {
    return GetXMLLoader()
        .LoadFromString(layout, false, GetNullNamespaceManager())
        ->selectNodes(L"//UILayoutDescription/ApplicationArea/GenericView[@viewId='" +
                      std::to_wstring(viewId) + L"']/*[@tag]");
}

std::wstring CViewBuilder::GetViewData(const std::wstring& listOfControls) {
    std::wstring text = noData;
    LogFailures({}, [&] {
        const IXMLDOMDocument2Ptr document =
            GetXMLLoader().LoadFromString(noData, false, GetNullNamespaceManager());
        const IXMLDOMElementPtr viewData = document->GetdocumentElement();
        bool hasPreEditAction = false;
        const IXMLDOMNodeListPtr controls = SelectControls(listOfControls);
        while (const IXMLDOMNodePtr control = controls->nextNode()) {
            const std::wstring tag = GetAttribute(control, L"tag");
            const bool isOffline = CConversions::to_bool(GetAttribute(control, L"showInstanceDatasetIcon"));
            if (HasOnlyDigits(tag)) {
                const auto id = static_cast<LONG>(CConversions::to_unsigned_long(tag));
                hasPreEditAction = hasPreEditAction || HasPreEditAction(id);
                viewData->appendChild(
                    (isOffline ? offlineBuilder_ : builder_).CreateDescription(document, id, true));
            } else if (!tag.empty() && operations_) {
                viewData->appendChild(CreateMethodDescription(document, tag));
            }
        }
        viewData->setAttribute(L"preEditActionFlag", hasPreEditAction ? L"1" : L"0");
        text = document->Getxml().str();
    });
    return text;
}

std::wstring CViewBuilder::GetViewData(const std::wstring& layout, LONG viewId) {
    std::wstring text = noData;
    LogFailures({}, [&] {
        const IXMLDOMDocument2Ptr document =
            GetXMLLoader().LoadFromString(noData, false, GetNullNamespaceManager());
        const IXMLDOMElementPtr viewData = document->GetdocumentElement();
        const IXMLDOMNodeListPtr controls = SelectControls(layout, viewId);
        while (const IXMLDOMNodePtr control = controls->nextNode()) {
            const std::wstring tag = GetAttribute(control, L"tag");
            if (HasOnlyDigits(tag)) {
                const std::wstring enabled = GetAttribute(control, L"enabled");
                viewData->appendChild(builder_.CreateDescription(
                    document, static_cast<LONG>(CConversions::to_unsigned_long(tag)),
                    enabled.empty() || CConversions::to_bool(enabled)));
            } else if (!tag.empty() && operations_) {  // a picture's tag is empty
                viewData->appendChild(CreateMethodDescription(document, tag));
            }
        }
        text = document->Getxml().str();
    });
    return text;
}

bool CViewBuilder::HasPreEditAction(LONG id) {
    auto* parameter = dynamic_cast<CPrimitiveParameter*>(memory_.FindParameter(id));
    return parameter && parameter->GetPreEditAction() != 0;
}

IXMLDOMElementPtr CViewBuilder::CreateMethodDescription(IXMLDOMDocument2* document,
                                                        const std::wstring& name) {
    IMethod* method = operations_->GetMethodByName(name);
    if (!method) throw CBaseException(FormatSourceLocation(), ErrorCode::ItemNotFound, name);
    const std::wstring help = method->GetHelp();
    return CXMLUtilities::CreateElement(document, L"ControlData", L"",
                                        {{L"tag", name},
                                         {L"label", TranslateText(method->GetLabel())},
                                         {L"name", L""},
                                         {L"tooltip", help.empty() ? L"" : TranslateText(help)},
                                         {L"onlineMethod", L"1"}});
}
