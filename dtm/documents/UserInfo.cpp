#include "dtm/documents/UserInfo.h"

#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"

void CUserInfo::LoadFromXML(const std::wstring& text) {
    ConvertFailures([&] {
        const IXMLDOMDocument2Ptr document =
            GetXMLLoader().LoadFromString(text, true, GetFdtCommonNamespaceManager());
        GetXMLLoader().CheckNamespace(document, L"x-schema:FDTUserInformationSchema.xml");
        document_ = document;
    });
}

LONG CUserInfo::GetUserLevel() {
    if (!document_) return UserLevel::Observer;
    return TextToUserLevel(CXMLUtilities::GetNodeValue(document_, L"//@userLevel", false));
}

bool CUserInfo::IsAdministrator() {
    return IsSet(L"//@administrator");
}

bool CUserInfo::IsOEMService() {
    return IsSet(L"//@oemService");
}

bool CUserInfo::IsSet(const wchar_t* query) {
    if (!document_) throw CBaseException(FormatSourceLocation(), ErrorCode::NotInitialized);
    return CXMLUtilities::GetNodeValue(document_, query, false) == L"1";
}
