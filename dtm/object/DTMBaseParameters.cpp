// The parameter document.

#include "dtm/documents/DTMParameterDocumentImpl.h"
#include "dtm/documents/XMLTagFilter.h"
#include "dtm/object/DTMBase.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/Logger.h"
#include "dtm/runtime/XMLLoader.h"

HRESULT CDTMBase::_GetParameters(BSTR, BSTR* document) {
    return AnswerText(document, [&](std::wstring& text) {
        LogFailures(GetTag(), [&] {
            VerifyCondition(DtmOperation::DtmParameter);
            text = GetParameterDocument()->GetParameters();
            FitToFrame(text, &CXMLTagFilter::ParameterDocument);
        });
        GetLogger().Log(LogLevel::LibraryTrace, GetTag(), FormatSourceLocation(),
                        L"Returned parameter document", text);
    });
}

HRESULT CDTMBase::_SetParameters(BSTR, BSTR document, VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] {
        bool locked = false;
        bool accepted = false;
        CBaseException failure;
        try {
            VerifyCondition(DtmOperation::DtmParameter);
            accepted = ApplyParameterDocument(ToText(document), locked);
        } catch (...) {
            failure = GetCaughtException();
        }
        if (failure.IsSet()) {
            SignalError(failure.GetErrorText());
            SignalError(
                CBaseException(FormatSourceLocation(), ErrorCode::ParametersNotAccepted).GetErrorText());
            LogFailure(failure);
        }
        if (locked) GetPersistenceManager()->Unlock();
        return accepted;
    });
}

// False when the data set cannot be locked.
bool CDTMBase::ApplyParameterDocument(const std::wstring& text, bool& locked) {
    if (GetUserInfo()->GetUserLevel() == UserLevel::Observer) {
        throw CBaseException(FormatSourceLocation(), ErrorCode::PermissionDenied);
    }
    CDTMParameterDocumentImpl document;
    document.LoadTemplate(text);
    locked = GetPersistenceManager()->LockForChange();
    if (!locked) return false;

    const IXMLDOMDocument2Ptr validated =
        GetXMLLoader().LoadFromString(text, true, GetFdtCommonNamespaceManager());
    GetXMLLoader().CheckNamespace(validated, L"x-schema:DTMParameterSchema.xml");
    if (!Callback_ApplyParameterDocument(document)) return true;
    SetDataSetEdited();
    return GetPersistenceManager()->Publish();
}
