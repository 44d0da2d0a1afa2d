#include "DeviceModel/BuiltInUIBase.h"

#include <algorithm>

#include "DeviceModel/EnumParameter.h"
#include "DeviceModel/ICommunication.h"
#include "DeviceModel/IParameters.h"
#include "DeviceModel/MethodEnvironment.h"
#include "DeviceModel/MethodVariableVM.h"
#include "DeviceModel/UILayoutDescriptionWriter.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/StringUtilities.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"
#include "platform/system/Number.h"

namespace {

constexpr wchar_t pageTemplate[] =
    L"<MethodPage>\t<UILayoutDescription>\t</UILayoutDescription>\t<ControlData>\t</ControlData>"
    L"\t<Response>\t</Response></MethodPage>";

constexpr wchar_t messageTag[] = L"static_control";

LONG GetMessageHeight(const std::wstring& message) {
    constexpr LONG lineHeight = 16;
    return std::max<LONG>(100, lineHeight * (1 + static_cast<LONG>(std::ranges::count(message, L'\n'))));
}

}  // namespace

// --- The page ---

CBuiltInUIBase::CBuiltInUIBase(const std::wstring& title)
    : title_(title),
      document_(GetXMLLoader().LoadFromString(pageTemplate, false, GetNullNamespaceManager())) {}

CUILayoutDescriptionWriter CBuiltInUIBase::BuildCaption() {
    CUILayoutDescriptionWriter layout(document_);
    layout.AddGenericView(1, CUILayoutDescriptionWriter::SingleColumn, false, 0);
    layout.AddCaptionControl(1, CStringUtilities::Trim(TranslateText(title_)));
    return layout;
}

void CBuiltInUIBase::BuildPage(const std::wstring& message) {
    CUILayoutDescriptionWriter layout = BuildCaption();
    layout.AddStaticTextControl(2, messageTag, L"");
    layout.AddOverwriteSize(600, 0);
    layout.AddButtonControl(3, L"ok", TranslateText(L"METHOD_LABEL_OK"), 0);
    layout.SetGroupType(1);
    layout.AddButtonControl(4, L"cancel", TranslateText(L"METHOD_LABEL_CANCEL"), 0);
    layout.SetGroupType(1);
    CXMLUtilities::SetAttributeValue(document_, L"//ControlData", L"tag", messageTag);
    SetMessage(message);
    CXMLUtilities::SetAttributeValue(document_, L"//Response", L"clicked", L"ok");
}

void CBuiltInUIBase::SetMessage(const std::wstring& message) {
    const std::wstring text = message.substr(CStringUtilities::StartsWith(message, L"\n"));
    CXMLUtilities::SetAttributeValue(document_, L"//ControlData", L"label", text);
    CXMLUtilities::SetAttributeValue(document_, L"//OverwriteSize", L"controlHeight",
                                     std::to_wstring(GetMessageHeight(text)));
}

// --- The answer ---

void CBuiltInUIBase::SetResponse(const std::wstring& response) {
    constexpr const wchar_t* clicked[] = {L"cancel", L"ok", L"yes", L"No"};  // in the order of Response
    const IXMLDOMDocument2Ptr answer =
        GetXMLLoader().LoadFromString(response, false, GetNullNamespaceManager());
    const std::wstring button = CXMLUtilities::GetNodeValue(answer, L"//@clicked", false);
    document_ = answer;
    response_ = static_cast<LONG>(std::ranges::find(clicked, button) - clicked);
}

std::wstring CBuiltInUIBase::GetResponseValue() {
    const IXMLDOMNodePtr value = document_->selectSingleNode(L"//Response/Value/@value");
    if (!value) throw _com_error(E_POINTER);
    return value->Gettext().str();
}

// --- Values in messages ---

std::wstring CBuiltInEmbedVarBase::ExpandMessage(const std::wstring& message) {
    std::wstring text;
    std::size_t position = 0;
    for (;;) {
        const std::size_t percent = message.find(L'%', position);
        const std::size_t open = message.find(L'{', percent);
        const std::size_t close = message.find(L'}', open);
        if (percent == std::wstring::npos || open == std::wstring::npos || close == std::wstring::npos) break;
        if (message.find(L'%', percent + 1) < open) {
            text += message.substr(position, percent + 1 - position);
            position = percent + 1;
            continue;
        }
        text += message.substr(position, percent - position);
        text += GetValue(message.substr(open + 1, close - open - 1));
        position = close + 1;
    }
    return text + message.substr(position);
}

std::wstring CBuiltInEmbedVarBase::GetValue(const std::wstring& key) {
    try {
        const auto index = ParseUnsignedLong(key);
        if (index.error == NumberError::None) return GetParameterValue(index.value);
        CParameterBase* variable = variables_ ? variables_->GetVariable(key) : nullptr;
        if (variable) return variable->GetEngineeringValue();
    } catch (...) {
        LogCaughtException({});
    }
    throw invalid_message_exception();
}

std::wstring CBuiltInEmbedVarBase::GetParameterValue(ULONG index) {
    if (index >= parameterIds_.size()) throw invalid_message_exception();
    const LONG id = parameterIds_[index];
    if (readFromDevice_) environment_.GetCommunication()->ReadParameter(id);
    CPrimitiveParameter& parameter =
        *environment_.GetParameters().GetVirtualMemory(DATASET_ONLINE)->GetPrimitiveParameter(id);
    if (auto* enumeration = dynamic_cast<CEnumParameter*>(&parameter)) {
        return TranslateText(enumeration->GetCurrentValueDescription());
    }
    return parameter.GetEngineeringValue();
}

// --- The pages ---

CBuiltInAcknowledge::CBuiltInAcknowledge(const std::wstring& title, CMethodEnvironment& environment,
                                         ILocalVariableAccess* variables, const std::wstring& message,
                                         std::span<const LONG> parameterIds)
    : CBuiltInUIBase(title), CBuiltInEmbedVarBase(environment, variables, parameterIds) {
    BuildPage(ExpandMessage(message));
}

std::optional<std::wstring> CBuiltInDelayMessage::GetNextMessage() {
    if (--seconds_ == 0) return {};
    return ExpandMessage(message_) + L"\nDelay for " + std::to_wstring(seconds_) + L" s";
}

void CBuiltInInputValue::Execute() {
    CParameterBase* variable = GetVariables() ? GetVariables()->GetVariable(variable_) : nullptr;
    std::wstring error;
    if (variable && variable->SetFromEngineeringValue(GetResponseValue(), error)) status_ = 0;
}
