#include "dtm/documents/DeviceType.h"

#include <algorithm>

#include "dtm/object/IDTMStatus.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/Logger.h"
#include "dtm/runtime/XMLComparer.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"
#include "platform/system/Clock.h"
#include "platform/system/File.h"
#include "platform/system/Text.h"

namespace {

constexpr wchar_t nameQuery[] = L"fdt:VersionInformation/@name";

// The children of a device type, in the order that the schema demands.
constexpr const wchar_t* childOrder[] = {
    L"fdt:VersionInformation", L"fdt:SupportedLanguages", L"fdt:BusCategories",     L"fdt:DeviceIcon",
    L"fdt:DtmDocuments",       L"fdt:DeviceBitmap",       L"fdt:ClassificationIds", L"fdt:DataSetFormats",
};

std::wstring FormatShortDate(const std::wstring& text) {
    _variant_t date{_bstr_t(text)};
    date.ChangeType(VT_DATE);
    SYSTEMTIME time;
    VariantTimeToSystemTime(date.date, &time);
    return GetDateFormatW(time);
}

}  // namespace

CDeviceType::CDeviceType(const std::wstring& xml, IDTMStatus* status) : status_(status) {
    LoadFromXML(xml);
    modified_ = true;
}

void CDeviceType::LoadFromXML(const std::wstring& text) {
    GetLogger().Log(LogLevel::LibraryTrace, {}, FormatSourceLocation(), {});
    ConvertFailures([&] {
        const IXMLDOMDocument2Ptr document =
            GetXMLLoader().LoadFromString(text, false, GetFdtCommonNamespaceManager());
        const IXMLDOMElementPtr element = document->selectSingleNode(L"//fdt:DtmDeviceType");
        if (!element) throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidXmlFormat, text);
        Attach(document, element, status_);
    });
}

void CDeviceType::Attach(IXMLDOMDocument2* document, IXMLDOMElement* element, IDTMStatus* status) {
    content_ = std::make_shared<Content>();
    content_->document = document;
    content_->element = element;
    status_ = status;
    modified_ = false;
}

void CDeviceType::RequireElement(const Place& place) const {
    if (!content_->element) throw CBaseException(FormatSourceLocation(place), ErrorCode::NotInitialized);
}

CDeviceType::LockedElement CDeviceType::LockElement(const Place& place) const {
    RequireElement(place);
    return LockedElement(*content_);
}

bool CDeviceType::IsModified() {
    const CAutoLock lock(content_->lock);
    return modified_;
}

void CDeviceType::ClearModified() {
    const CAutoLock lock(content_->lock);
    modified_ = false;
}

std::wstring CDeviceType::WriteToXML() {
    return LockElement()->Getxml().str();
}

// From the text: a clone would belong to the shared document until it is moved, outside the lock.
IXMLDOMNodePtr CDeviceType::GetNode() {
    return GetXMLLoader()
        .LoadFromString(WriteToXML(), false, GetFdtCommonNamespaceManager())
        ->GetdocumentElement();
}

// One after the other: the lock of two copies is the same, that of two others has no order.
bool CDeviceType::IsEqual(const CDeviceType& other) const {
    const auto read = [](CDeviceType type) { return type.GetDocument() ? type.GetNode() : nullptr; };
    return CXMLComparer::Compare(read(*this), read(other));
}

bool CDeviceType::HasSameName(CDeviceType& other) {
    return GetDtmDevTypeID() == other.GetDtmDevTypeID() && GetValue(nameQuery) == other.GetValue(nameQuery);
}

std::wstring CDeviceType::GetValue(const wchar_t* query, const Place& place) {
    return CXMLUtilities::GetNodeValue(LockElement(place), query, false);
}

ULONG CDeviceType::GetNumber(const wchar_t* query, const Place& place) {
    return CConversions::to_unsigned_long(GetValue(query, place));
}

void CDeviceType::SetAttribute(const wchar_t* name, const std::wstring& value, const Place& place) {
    const LockedElement element = LockElement(place);
    element->setAttribute(name, _bstr_t(value));
    modified_ = true;
}

// --- The order of the children ---

void CDeviceType::InsertInOrder(const LockedElement& element, IXMLDOMNode* child) {
    const std::wstring name = child->GetnodeName().str();
    const auto* const end = std::find(std::begin(childOrder), std::end(childOrder), name);
    CXMLUtilities::InsertChildInOrder(element, child, {std::begin(childOrder), end});
}

IXMLDOMNodePtr CDeviceType::RequireContainer(const LockedElement& element, const wchar_t* name) {
    const _bstr_t query = _bstr_t(L"./") + name;
    if (IXMLDOMNodePtr present = element->selectSingleNode(query)) return present;
    InsertInOrder(element, CXMLUtilities::CreateElement(element.GetDocument(), name, FDT_DATA_TYPES));
    if (IXMLDOMNodePtr made = element->selectSingleNode(query)) return made;
    throw CBaseException(FormatSourceLocation(), ErrorCode::OutOfMemory);
}

// --- Version information ---

void CDeviceType::SetVersionInfo(const std::wstring& name, const std::wstring& vendor,
                                 const std::wstring& version, const std::wstring& date) {
    const LockedElement element = LockElement();
    ConvertFailures([&] {
        const IXMLDOMElementPtr information = RequireContainer(element, L"fdt:VersionInformation");
        information->setAttribute(L"name", _bstr_t(name));
        information->setAttribute(L"vendor", _bstr_t(vendor));
        information->setAttribute(L"version", _bstr_t(version));
        information->setAttribute(L"date", _bstr_t(date));
        modified_ = true;
    });
}

std::wstring CDeviceType::GetVerInfo_Name() {
    return CXMLUtilities::GetNodeValue(LockElement(), nameQuery, true);
}

std::wstring CDeviceType::GetVerInfo_Vendor() {
    return GetValue(L"fdt:VersionInformation/@vendor");
}

std::wstring CDeviceType::GetVerInfo_Version() {
    return GetValue(L"fdt:VersionInformation/@version");
}

std::wstring CDeviceType::GetVerInfo_Date(bool formatted) {
    const std::wstring date = GetValue(L"fdt:VersionInformation/@date");
    return formatted && !date.empty() ? FormatShortDate(date) : date;
}

// --- Identifiers ---

std::wstring CDeviceType::GetDtmDevTypeID() {
    return GetValue(L"@dtmDevTypeID");
}

void CDeviceType::SetDtmDevTypeID(const std::wstring& id) {
    RequireElement();
    LogFailures({}, [&] { SetAttribute(L"dtmDevTypeID", id); });
}

ULONG CDeviceType::GetDtmDevTypeIDVersion() {
    return GetNumber(L"@dtmDevTypeIDVersion");
}

void CDeviceType::SetDtmDevTypeIDVersion(LONG version) {
    RequireElement();
    LogFailures({}, [&] { SetAttribute(L"dtmDevTypeIDVersion", std::to_wstring(version)); });
}

ULONG CDeviceType::GetDeviceTypeId() {
    return GetNumber(L"@deviceTypeId");
}

void CDeviceType::SetDeviceTypeId(ULONG id) {
    SetAttribute(L"deviceTypeId", std::to_wstring(id));
}

ULONG CDeviceType::GetManufacturerId() {
    return GetNumber(L"@manufacturerId");
}

std::wstring CDeviceType::GetSubDeviceType() {
    return GetValue(L"@subDeviceType");
}

void CDeviceType::SetSubDeviceType(const std::wstring& subDeviceType) {
    SetAttribute(L"subDeviceType", subDeviceType);
}

// --- The device description ---

std::wstring CDeviceType::GetDeviceTypeInformation() {
    return GetValue(L"@deviceTypeInformation");
}

void CDeviceType::SetDeviceTypeInformationFromString(const std::wstring& text) {
    RequireElement();
    LogFailures({}, [&] { SetAttribute(L"deviceTypeInformation", text); });
}

void CDeviceType::SetDeviceTypeInformationFromFile(const std::wstring& path) {
    RequireElement();
    LogFailures({}, [&] {
        std::string bytes;
        if (ReadWholeFile(path, bytes) != 0) {
            throw CBaseException(FormatSourceLocation(), ErrorCode::MissingFile, path);
        }
        if (!bytes.empty()) SetAttribute(L"deviceTypeInformation", FromWindows1252(bytes));
        if (status_ && status_->GetFdtVersion() != FdtVersion::Fdt_1_2) {
            SetAttribute(L"deviceTypeInformationPath", path);
        }
    });
}

std::wstring CDeviceType::GetDeviceTypeInformationPath() {
    return GetValue(L"@deviceTypeInformationPath");
}
