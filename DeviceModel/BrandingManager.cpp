/*
 * Reads the branding file into plain strings and answers questions from them, so that no answer
 * touches the XML again. Initialize collects the device types, the paths and the information
 * document, and sets isLoaded_ last. The getters for paths and the GSD flag run through Answer,
 * which turns an exception from Require or GetDeviceType into a log record and an empty text.
 * Paths are made absolute at each question, not at loading.
 */
#include "DeviceModel/BrandingManager.h"

#include <algorithm>

#include "DeviceModel/DirectoryHelper.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"

namespace {

// An attribute that is there but empty passes; only a missing one throws. The result refers into
// the argument, which must outlive its use.
const std::wstring& Require(const std::optional<std::wstring>& value) {
    if (!value) throw CBaseException(FormatSourceLocation(), ErrorCode::MissingAttribute);
    return *value;
}

}  // namespace

// --- Loading ---

bool CBrandingManager::Initialize(const std::wstring& path) {
    LogFailures({}, [&] {
        const IXMLDOMDocument2Ptr document = GetXMLLoader().LoadFromFile(
            CDirectoryHelper::MakeAbsolutePath(path), false, GetFdtCommonNamespaceManager());
        // A file without this root element changes nothing; what an earlier file loaded stays in
        // use.
        if (!document->selectSingleNode(L"/DTMBrandingData")) return;
        // Filled apart from deviceTypes_: if reading one entry throws, the types of an earlier
        // file are still whole.
        std::vector<DeviceType> deviceTypes;
        const IXMLDOMNodeListPtr nodes = document->selectNodes(L"//SupportedDeviceTypes/DeviceType");
        while (const IXMLDOMNodePtr node = nodes->nextNode()) deviceTypes.push_back(ReadDeviceType(node));

        deviceTypes_ = std::move(deviceTypes);
        aboutPath_ = ReadAttribute(document, L"/DTMBrandingData/AboutFile", L"path");
        logoPath_ = ReadAttribute(document, L"/DTMBrandingData/CompanyLogo", L"path");
        information_ = BuildInformation(document);
        isLoaded_ = true;
    });
    return isLoaded_;
}

CBrandingManager::Value CBrandingManager::ReadAttribute(IXMLDOMNode* node, const wchar_t* query,
                                                        const wchar_t* name) {
    const IXMLDOMElementPtr element = node->selectSingleNode(query);
    // getAttribute gives VT_NULL for a missing attribute, which is no text; a missing element
    // counts the same.
    if (!element || element->getAttribute(name).vt == VT_NULL) return {};
    return _bstr_t(element->getAttribute(name)).str();
}

CBrandingManager::DeviceType CBrandingManager::ReadDeviceType(IXMLDOMNode* node) {
    DeviceType type{.name = CXMLUtilities::GetAttributeValue(node, L"", L"name", false),
                    .gsdPath = ReadAttribute(node, L"./GSDFile", L"path"),
                    .gsdPathKey = ReadAttribute(node, L"./GSDFile", L"pathInNLS"),
                    .overwriteFromGSD = ReadAttribute(node, L"./GSDFile", L"overwriteFromGSD"),
                    .iconPath = ReadAttribute(node, L"./DeviceIcon", L"path"),
                    .picturePath = ReadAttribute(node, L"./LargeDevicePicture", L"path"),
                    .identifications = {}};
    const IXMLDOMNodeListPtr documents = node->selectNodes(L"./DTMDeviceIdentInfoXML/FDT");
    while (const IXMLDOMNodePtr document = documents->nextNode()) {
        // The protocol stands on the element around FDT, so several documents inside one element
        // share its protocolId.
        type.identifications.push_back(
            {CXMLUtilities::GetAttributeValue(document->GetparentNode(), L"", L"protocolId", false),
             document->Getxml().str()});
    }
    return type;
}

// The device types of the file stand behind those that its information document has already. What is missing
// is logged; the rest is used.
std::wstring CBrandingManager::BuildInformation(IXMLDOMDocument2* document) {
    const IXMLDOMNodePtr information = document->selectSingleNode(L"/DTMBrandingData/DTMInformationXML/FDT");
    LogFailures({}, [&] {
        IXMLDOMNodePtr list = information->selectSingleNode(L"./DtmInfo/DtmDeviceTypes");
        if (!list) {
            list = information->selectSingleNode(L"./DtmInfo")
                       ->appendChild(CXMLUtilities::CreateElement(document, L"DtmDeviceTypes",
                                                                  L"x-schema:DTMInformationSchema.xml"));
        }
        const IXMLDOMNodeListPtr types = document->selectNodes(L"//SupportedDeviceTypes/DeviceType");
        while (const IXMLDOMNodePtr type = types->nextNode()) {
            CXMLUtilities::InsertChild(list, type->selectSingleNode(L"./DeviceTypeInfoXML/fdt:DtmDeviceType"),
                                       true, false);
        }
    });
    // Stands outside the logged part, so that a failure on the way still returns the document with
    // the device types added until then.
    return information ? information->Getxml().str() : L"";
}

// --- Answers ---

template <class Get>
std::wstring CBrandingManager::Answer(Get get, const std::source_location& place) const {
    // A throw leaves the text empty. The default of place is taken where a getter calls Answer, so
    // it points to that getter and not to this helper.
    std::wstring text;
    if (isLoaded_)
        LogFailures(
            {}, [&] { text = get(); }, place);
    return text;
}

// Takes the first entry of that name. The reference points into deviceTypes_ and holds until
// Initialize replaces the list.
const CBrandingManager::DeviceType& CBrandingManager::GetDeviceType(const std::wstring& name) const {
    const auto found = std::ranges::find(deviceTypes_, name, &DeviceType::name);
    if (found == deviceTypes_.end()) {
        throw CBaseException(FormatSourceLocation(), ErrorCode::DeviceTypeNotSupported, name);
    }
    return *found;
}

std::wstring CBrandingManager::GetAboutFilePath() const {
    return Answer([&] { return CDirectoryHelper::MakeAbsolutePath(Require(aboutPath_)); });
}

std::wstring CBrandingManager::GetCompanyLogoPath() const {
    return Answer([&] { return CDirectoryHelper::MakeAbsolutePath(Require(logoPath_)); });
}

std::wstring CBrandingManager::GetGSDFilePath(const std::wstring& deviceType) const {
    return Answer([&] {
        const DeviceType& type = GetDeviceType(deviceType);
        // An empty path counts like a missing one, and the text behind the key is used; with no
        // key either, Require throws.
        const std::wstring path = type.gsdPath.value_or(L"");
        return CDirectoryHelper::MakeAbsolutePath(path.empty() ? TranslateText(Require(type.gsdPathKey))
                                                               : path);
    });
}

std::wstring CBrandingManager::GetOverwriteFromGSDFlag(const std::wstring& deviceType) const {
    return Answer([&] { return Require(GetDeviceType(deviceType).overwriteFromGSD); });
}

std::wstring CBrandingManager::GetDeviceIconPath(const std::wstring& deviceType) const {
    return Answer(
        [&] { return CDirectoryHelper::MakeAbsolutePath(Require(GetDeviceType(deviceType).iconPath)); });
}

std::wstring CBrandingManager::GetLargeDevicePicturePath(const std::wstring& deviceType) const {
    return Answer([&] {
        // A named type without a picture does not fall back to another type's; only an empty name
        // asks for the first picture.
        if (!deviceType.empty()) {
            return CDirectoryHelper::MakeAbsolutePath(Require(GetDeviceType(deviceType).picturePath));
        }
        const auto first = std::ranges::find_if(
            deviceTypes_, [](const DeviceType& type) { return type.picturePath.has_value(); });
        // With no picture anywhere the conditional yields an empty optional, and Require throws.
        // The temporary lives until the return statement has built the path, so the reference into
        // it stays valid.
        return CDirectoryHelper::MakeAbsolutePath(
            Require(first == deviceTypes_.end() ? std::nullopt : first->picturePath));
    });
}

std::wstring CBrandingManager::GetDeviceIdentInformation(const std::wstring& deviceType,
                                                         const std::wstring& protocolId) const {
    // Does without GetDeviceType and Answer, since an unknown type or protocol is an ordinary case
    // here and is not logged.
    const auto type = std::ranges::find(deviceTypes_, deviceType, &DeviceType::name);
    if (type == deviceTypes_.end()) return {};
    const auto found = std::ranges::find(type->identifications, protocolId, &Identification::protocolId);
    return found == type->identifications.end() ? L"" : found->document;
}
