/*
 * Reads a user's level and rights from a document in the user information namespace and keeps them
 * as one value, which the getters read.
 */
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
        const auto isSet = [&](const wchar_t* query) {
            // Only "1" counts as set; any other text, "true" included, does not.
            return CXMLUtilities::GetNodeValue(document, query, false) == L"1";
        };
        // Assigned as a whole after the checks, so a document that fails keeps the earlier rights.
        rights_ = {
            .userLevel = TextToUserLevel(CXMLUtilities::GetNodeValue(document, L"//@userLevel", false)),
            .isKnown = true,
            .isAdministrator = isSet(L"//@administrator"),
            .isOEMService = isSet(L"//@oemService")};
    });
}

LONG CUserInfo::GetUserLevel() const {
    return rights_.load().userLevel;
}

bool CUserInfo::IsAdministrator() const {
    return GetKnownRights().isAdministrator;
}

bool CUserInfo::IsOEMService() const {
    return GetKnownRights().isOEMService;
}

CUserInfo::Rights CUserInfo::GetKnownRights() const {
    // Works on one copy, so the check and the returned rights belong to the same load.
    const Rights rights = rights_;
    if (!rights.isKnown) throw CBaseException(FormatSourceLocation(), ErrorCode::NotInitialized);
    return rights;
}
