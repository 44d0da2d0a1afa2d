#include "dtm/documents/DTMInformationDocumentImpl.h"

#include "dtm/documents/DeviceType.h"
#include "dtm/object/IDTMStatus.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/Translator.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"

void CDTMInformationDocumentImpl::LoadTemplate(const std::wstring& text) {
    ConvertFailures([&] {
        document_ = nullptr;
        TakeTemplate(GetXMLLoader().LoadFromString(text, false, GetFdtCommonNamespaceManager()));
    });
}

void CDTMInformationDocumentImpl::LoadTemplateFromFile(const std::wstring& path) {
    ConvertFailures([&] {
        document_ = nullptr;
        TakeTemplate(GetXMLLoader().LoadFromFile(path, false, GetFdtCommonNamespaceManager()));
    });
}

void CDTMInformationDocumentImpl::TakeTemplate(const IXMLDOMDocument2Ptr& document) {
    document_ = document;
    CTranslator::TranslateAttributeValues(document_);
}

std::wstring CDTMInformationDocumentImpl::GetXML() {
    if (!document_) throw CBaseException(FormatSourceLocation(), ErrorCode::NotInitialized);
    return document_->Getxml().str();
}

void CDTMInformationDocumentImpl::SetValue(const wchar_t* query, const wchar_t* attribute,
                                           const std::wstring& value) {
    CXMLUtilities::SetAttributeValue(document_, query, attribute, value);
}

ULONG CDTMInformationDocumentImpl::GetNumber(const wchar_t* query) {
    return CConversions::to_unsigned_long(CXMLUtilities::GetNodeValue(document_, query, false));
}

bool CDTMInformationDocumentImpl::IsForFdt_1_2_1() {
    return status_ && status_->GetFdtVersion() >= FdtVersion::Fdt_1_2_1;
}

// --- Versions and schema paths ---

void CDTMInformationDocumentImpl::SetFdtVersion(ULONG major, ULONG minor, ULONG release, ULONG build) {
    ConvertFailures([&] {
        constexpr wchar_t version[] = L"//FDTVersion";
        SetValue(version, L"major", std::to_wstring(major));
        SetValue(version, L"minor", std::to_wstring(minor));
        if (!IsForFdt_1_2_1()) return;
        SetValue(version, L"release", std::to_wstring(release));
        SetValue(version, L"build", std::to_wstring(build));
    });
}

void CDTMInformationDocumentImpl::GetFdtVersion(ULONG& major, ULONG& minor, ULONG& release, ULONG& build) {
    ConvertFailures([&] {
        major = GetNumber(L"//FDTVersion/@major");
        minor = GetNumber(L"//FDTVersion/@minor");
        release = IsForFdt_1_2_1() ? GetNumber(L"//FDTVersion/@release") : 0;
        build = IsForFdt_1_2_1() ? GetNumber(L"//FDTVersion/@build") : 0;
    });
}

void CDTMInformationDocumentImpl::SetVersionInformation(const std::wstring& name, const std::wstring& vendor,
                                                        const std::wstring& version,
                                                        const std::wstring& date) {
    ConvertFailures([&] {
        constexpr wchar_t information[] = L"//DtmInfo/fdt:VersionInformation";
        SetValue(information, L"name", name);
        SetValue(information, L"vendor", vendor);
        SetValue(information, L"version", version);
        SetValue(information, L"date", date);
    });
}

void CDTMInformationDocumentImpl::AddSchemaPath(const std::wstring& protocolId, const std::wstring& path) {
    ConvertFailures([&] {
        constexpr wchar_t schemaPaths[] = L"//DtmSchemaPaths";
        const _bstr_t ownNamespace = document_->GetdocumentElement()->GetnamespaceURI();
        if (!document_->selectSingleNode(schemaPaths)) {
            CXMLUtilities::InsertChildInOrder(
                document_->selectSingleNode(L"//DtmInfo"),
                CXMLUtilities::CreateElement(document_, L"DtmSchemaPaths", ownNamespace),
                {L"FDTVersion", L"fdt:VersionInformation"});
        }
        const IXMLDOMNodePtr paths = document_->selectSingleNode(schemaPaths);
        if (!paths) throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidXmlFormat);
        paths->insertBefore(
            CXMLUtilities::CreateElement(document_, L"DtmSchemaPath", ownNamespace,
                                         {{L"fdt:busCategory", protocolId}, {L"fdt:path", path}}),
            paths->GetfirstChild());
    });
}

// --- Device types ---

void CDTMInformationDocumentImpl::AddDeviceType(CDeviceType* deviceType) {
    if (!deviceType) return;
    ConvertFailures([&] {
        const IXMLDOMNodePtr copy = deviceType->GetNode();
        document_->selectSingleNode(L"//DtmDeviceTypes")->appendChild(copy);
    });
}

LONG CDTMInformationDocumentImpl::GetDeviceTypeCount() {
    return ConvertFailures([&] { return document_->selectNodes(L"//fdt:DtmDeviceType")->Getlength(); });
}

bool CDTMInformationDocumentImpl::GetDeviceType(LONG index, CDeviceType& deviceType) {
    return ConvertFailures([&] {
        if (index < 0) return false;
        const IXMLDOMElementPtr element =
            document_->selectNodes(L"//DtmDeviceTypes/fdt:DtmDeviceType")->Getitem(index);
        if (element) deviceType.Attach(document_, element, status_);
        return static_cast<bool>(element);
    });
}

bool CDTMInformationDocumentImpl::ContainsDeviceType(CDeviceType& deviceType) {
    CDeviceType own;
    for (LONG index = 0; GetDeviceType(index, own); ++index) {
        if (own.HasSameName(deviceType)) return true;
    }
    return false;
}
