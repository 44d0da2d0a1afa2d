// What the DTM's own user interfaces ask, and what the frame tells of other DTMs.

#include "dtm/documents/DeviceType.h"
#include "dtm/object/DTMBase.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/XMLLoader.h"

namespace {

constexpr wchar_t dtmInfoTemplate[] = L"<DTMInfo/>";

}  // namespace

HRESULT CDTMBase::_CloseRequest(BSTR invokeId) {
    return Answer([&] { GetUIManager()->PostCloseRequest(ToText(invokeId)); });
}

HRESULT CDTMBase::_TranslateText(BSTR key, BSTR* text) {
    if (!text) return E_POINTER;
    *text = nullptr;
    return AnswerErrorInfo([&] { *text = _bstr_t(TranslateText(ToText(key))).copy(); });
}

HRESULT CDTMBase::_GetVersionInfo(BSTR* text) {
    return AnswerText(text, [&](std::wstring& answer) { answer = GetVersionInfo(); });
}

std::wstring CDTMBase::BuildDTMInfo() {
    const IXMLDOMDocument2Ptr document =
        GetXMLLoader().LoadFromString(dtmInfoTemplate, false, GetNullNamespaceManager());
    const std::pair<const wchar_t*, std::wstring> attributes[] = {
        {L"state", CDTMStateMachine::GetStateName(GetState())},
        {L"dataSetState", DataSetStateToText(GetDataSetState())},
        {L"tag", GetTag()},
        {L"deviceDescription", GetDTMInfoText()},
        {L"name", GetDeviceType()->GetVerInfo_Name()},
        {L"userLevel", UserLevelToText(GetUserInfo()->GetUserLevel())},
        {L"isPrivateDialogEnabled", CConversions::to_string(IsPrivateDialogEnabled())},
        {L"modifiedInDevice", CConversions::to_string(GetIsModifiedInDevice())},
    };
    for (const auto& [name, value] : attributes)
        document->GetdocumentElement()->setAttribute(name, _bstr_t(value));
    return document->Getxml().str();
}

HRESULT CDTMBase::_GetDTMInfo(BSTR* document) {
    const RunningMethod method(*this, Place::current());
    if (!document) return E_POINTER;
    std::wstring text = dtmInfoTemplate;
    const HRESULT result = AnswerErrorInfo([&] { text = BuildDTMInfo(); });
    *document = _bstr_t(text).copy();
    return result;
}

HRESULT CDTMBase::_GetItem(BSTR key, VARIANT* value) {
    if (!value) return E_POINTER;
    return AnswerErrorInfo([&] {
        _variant_t item;
        Callback_GetItem(ToText(key), item);
        *value = item.Detach();
    });
}

HRESULT CDTMBase::_SetItem(BSTR key, const VARIANT& value, VARIANT_BOOL* result) {
    if (!result) return E_POINTER;
    *result = VARIANT_FALSE;
    return AnswerErrorInfo([&] { *result = ToVariantBool(Callback_SetItem(ToText(key), value)); });
}

HRESULT CDTMBase::_RegisterActiveXControl(BSTR controlId, BSTR invokeId, IDtmActiveXControl* control,
                                          VARIANT_BOOL lockDataSet, VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] {
        GetUIManager()->RegisterControl(ToText(controlId), ToText(invokeId), control);
        return lockDataSet != VARIANT_TRUE || GetPersistenceManager()->Lock();
    });
}

HRESULT CDTMBase::_UnregisterActiveXControl(BSTR invokeId, VARIANT_BOOL unlockDataSet, VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] {
        GetUIManager()->UnregisterControl(ToText(invokeId));
        if (unlockDataSet == VARIANT_TRUE) GetPersistenceManager()->Unlock();
        return true;
    });
}

HRESULT CDTMBase::_OnChildParameterChanged(BSTR systemTag) {
    return Answer([&] { Callback_OnChildParameterChanged(ToText(systemTag)); });
}

HRESULT CDTMBase::_OnParameterChanged(BSTR, BSTR) {
    return Answer([] {});
}
