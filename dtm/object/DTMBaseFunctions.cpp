// Language, functions and the private dialog.

#include "dtm/documents/XMLTagFilter.h"
#include "dtm/object/DTMBase.h"

HRESULT CDTMBase::_SetLanguage(LONG languageId, VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] {
        VerifyCondition(DtmOperation::SetLanguage);
        const std::wstring language = std::to_wstring(languageId);
        if (language != GetLanguage()) {
            Callback_SetLanguage(language);
            SetLanguage(language);
            SignalFunctionChanged();
        }
        return true;
    });
}

HRESULT CDTMBase::_GetFunctions(BSTR operationPhase, BSTR* functions) {
    return AnswerText(functions, [&](std::wstring& text) {
        VerifyCondition(DtmOperation::GetFunctions);
        std::wstring list = GetFunctionManager()->GetXML(ToText(operationPhase));
        FitToFrame(list, &CXMLTagFilter::FunctionsDocument);
        text = list;
    });
}

HRESULT CDTMBase::_InvokeFunctionRequest(BSTR invokeId, BSTR functionCall, VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] {
        VerifyCondition(DtmOperation::InvokeFunctionRequest);
        GetFunctionManager()->ExecuteFunction(ToText(invokeId), ToText(functionCall));
        return true;
    });
}

HRESULT CDTMBase::_PrivateDialogEnabled(VARIANT_BOOL enabled, VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] {
        VerifyCondition(DtmOperation::PrivateDialogEnabled);
        CanOpenPrivateDialog(enabled == VARIANT_TRUE);
        return true;
    });
}

HRESULT CDTMBase::_GetActiveXGuid(BSTR functionCall, BSTR* classId) {
    return AnswerText(classId, [&](std::wstring& text) {
        VerifyCondition(DtmOperation::DtmActiveXInformation);
        text = GetFunctionManager()->FindActiveXClassId(ToText(functionCall));
    });
}

HRESULT CDTMBase::_GetActiveXProgId(BSTR functionCall, BSTR* progId) {
    return AnswerText(progId, [&](std::wstring& text) {
        VerifyCondition(DtmOperation::DtmActiveXInformation);
        text = GetFunctionManager()->FindActiveXProgId(ToText(functionCall));
    });
}
