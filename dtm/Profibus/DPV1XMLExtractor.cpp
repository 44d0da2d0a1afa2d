#include "dtm/Profibus/DPV1XMLExtractor.h"

#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/XMLLoader.h"

namespace {

constexpr CNamespaceManager responseNamespaces(L"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'");

}  // namespace

void CDPV1XMLExtractor::LoadXML(const _bstr_t& text) {
    ConvertFailures([&] { response_ = GetXMLLoader().LoadFromString(text, false, responseNamespaces); });
}

IXMLDOMNodePtr CDPV1XMLExtractor::GetNode(const wchar_t* query, bool required) const {
    if (!response_) throw CBaseException(FormatSourceLocation(), ErrorCode::NotInitialized);
    const IXMLDOMNodePtr node = response_->selectSingleNode(query);
    if (!node && required) {
        throw CBaseException(FormatSourceLocation(), ErrorCode::MissingAttribute, query);
    }
    return node;
}

std::wstring CDPV1XMLExtractor::GetByteArray() const {
    return GetNode(L"//@byteArray", true)->Gettext().str();
}

std::wstring CDPV1XMLExtractor::GetErrorCode() const {
    const IXMLDOMNodePtr errorCode = GetNode(L"//@errorCode", false);
    return errorCode ? errorCode->Gettext().str() : std::wstring();
}
