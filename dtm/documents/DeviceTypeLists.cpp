// The lists inside a device type: protocols, pictures, documents and data-set formats.

#include "dtm/documents/DeviceType.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/Logger.h"
#include "dtm/runtime/StringUtilities.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"

namespace {

std::vector<IXMLDOMNodePtr> SelectAll(IXMLDOMNode* node, const wchar_t* query) {
    std::vector<IXMLDOMNodePtr> result;
    const IXMLDOMNodeListPtr nodes = node->selectNodes(query);
    while (IXMLDOMNodePtr found = nodes->nextNode()) result.push_back(std::move(found));
    return result;
}

std::wstring GetAttribute(IXMLDOMNode* node, const wchar_t* name) {
    return CXMLUtilities::GetNodeValue(node, _bstr_t(L"./@") + name, false);
}

IXMLDOMElementPtr CreateCommunicationType(IXMLDOMDocument2* document, LONG type) {
    return CXMLUtilities::CreateElement(document, L"fdt:CommunicationTypeEntry", FDT_DATA_TYPES,
                                        {{L"communicationType", CommunicationTypeToText(type)}});
}

std::wstring BuildProtocolDocument(const std::vector<IXMLDOMNodePtr>& categories) {
    if (categories.empty()) throw CBaseException(FormatSourceLocation(), ErrorCode::NoProtocols);
    std::wstring text =
        L"<?xml version='1.0'?><FDT xmlns='x-schema:DTMProtocolsSchema.xml' "
        L"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><fdt:BusCategories>";
    for (const IXMLDOMNodePtr& category : categories) text += category->Getxml().view();
    return text + L"</fdt:BusCategories></FDT>";
}

}  // namespace

// --- Bus categories and protocols ---

void CDeviceType::AddBusCategory(const std::wstring& protocolId, const std::wstring& name,
                                 LONG communicationType) {
    constexpr LONG both = 2;
    const LockedElement element = LockElement();
    const IXMLDOMNodePtr categories = RequireContainer(element, L"fdt:BusCategories");
    const IXMLDOMElementPtr category = CXMLUtilities::CreateElement(
        element.GetDocument(), L"fdt:BusCategory", FDT_DATA_TYPES, {{L"busCategory", protocolId}});
    if (!name.empty()) category->setAttribute(L"busCategoryName", _bstr_t(name));
    for (const LONG type : {CommunicationType::Supported, CommunicationType::Required}) {
        if (communicationType == type || communicationType == both) {
            category->appendChild(CreateCommunicationType(element.GetDocument(), type));
        }
    }
    categories->insertBefore(category, categories->GetfirstChild());
    modified_ = true;
}

bool CDeviceType::HasProtocol(const std::wstring& protocolId) {
    const LockedElement element = LockElement();
    for (const IXMLDOMNodePtr& id : SelectAll(element, L".//fdt:BusCategory/@busCategory")) {
        if (CStringUtilities::IsEqual(id->Gettext().view(), protocolId, true)) return true;
    }
    return false;
}

std::wstring CDeviceType::ExtractSupportedProtocols() {
    const LockedElement element = LockElement();
    return BuildProtocolDocument(
        SelectAll(element, L".//fdt:BusCategory[fdt:CommunicationTypeEntry/@communicationType='supported']"));
}

std::wstring CDeviceType::ExtractRequiredProtocols() {
    const std::wstring text = BuildRequiredProtocols();
    GetXMLLoader().Validate(L"CDeviceType::ExtractRequiredProtocols", text, true);
    return text;
}

std::wstring CDeviceType::BuildRequiredProtocols() {
    const LockedElement element = LockElement();
    std::vector<IXMLDOMNodePtr> categories =
        SelectAll(element, L".//fdt:BusCategory[fdt:CommunicationTypeEntry/@communicationType='required']");
    for (const IXMLDOMNodePtr& category :
         SelectAll(element, L".//fdt:BusCategory[not(fdt:CommunicationTypeEntry)]")) {
        category->insertBefore(CreateCommunicationType(element.GetDocument(), CommunicationType::Required),
                               category->GetfirstChild());
        categories.push_back(category);
    }
    return BuildProtocolDocument(categories);
}

// --- Icons and bitmaps ---

void CDeviceType::AddDeviceIcon(LONG graphicState, const std::wstring& path) {
    const LockedElement element = LockElement();
    const IXMLDOMElementPtr general =
        element->selectSingleNode(L".//fdt:DeviceIcon[not(@deviceGraphicState)]");
    if (graphicState == anyGraphicState && general) {
        general->setAttribute(L"path", _bstr_t(path));
    } else {
        const IXMLDOMElementPtr icon =
            CXMLUtilities::CreateElement(element.GetDocument(), L"fdt:DeviceIcon", FDT_DATA_TYPES);
        if (graphicState != anyGraphicState) {
            icon->setAttribute(L"deviceGraphicState", _bstr_t(DeviceGraphicStateToText(graphicState)));
        }
        icon->setAttribute(L"path", _bstr_t(path));
        InsertInOrder(element, icon);
    }
    modified_ = true;
}

std::wstring CDeviceType::GetDeviceIcon(LONG graphicState) {
    const LockedElement element = LockElement();
    std::wstring path;
    LogFailures({}, [&] {
        const std::wstring wanted = DeviceGraphicStateToText(graphicState);
        const std::vector<IXMLDOMNodePtr> icons = SelectAll(element, L".//fdt:DeviceIcon");
        for (const IXMLDOMNodePtr& icon : icons) {
            const std::wstring state = GetAttribute(icon, L"deviceGraphicState");
            // A single icon without a state stands for every state.
            if (state == wanted || (icons.size() == 1 && state.empty())) {
                path = GetAttribute(icon, L"path");
                return;
            }
        }
    });
    return path;
}

void CDeviceType::AddDeviceBitmap(LONG graphicState, const std::wstring& path) {
    const LockedElement element = LockElement();
    InsertInOrder(element,
                  CXMLUtilities::CreateElement(
                      element.GetDocument(), L"fdt:DeviceBitmap", FDT_DATA_TYPES,
                      {{L"deviceGraphicState", DeviceGraphicStateToText(graphicState)}, {L"path", path}}));
    modified_ = true;
}

std::wstring CDeviceType::GetDeviceBitmap(LONG graphicState) {
    const LockedElement element = LockElement();
    std::wstring path;
    LogFailures({}, [&] {
        const std::wstring wanted = DeviceGraphicStateToText(graphicState);
        for (const IXMLDOMNodePtr& bitmap : SelectAll(element, L".//fdt:DeviceBitmap")) {
            if (GetAttribute(bitmap, L"deviceGraphicState") != wanted) continue;
            path = GetAttribute(bitmap, L"path");
            return;
        }
    });
    return path;
}

// --- Documents ---

void CDeviceType::AddDtmDocument(LONG classification, ULONG languageId, LONG kind, const std::wstring& label,
                                 const std::wstring& target, const std::wstring& parameters) {
    const LockedElement element = LockElement();
    IXMLDOMElementPtr content;
    if (kind == File) {
        content = CXMLUtilities::CreateElement(element.GetDocument(), L"fdt:DocumentFile", FDT_DATA_TYPES,
                                               {{L"file", target}});
    } else if (kind == Url) {
        content = CXMLUtilities::CreateElement(element.GetDocument(), L"fdt:DocumentUrl", FDT_DATA_TYPES,
                                               {{L"url", target}});
    } else if (kind == Executable) {
        content = CXMLUtilities::CreateElement(element.GetDocument(), L"fdt:DocumentExe", FDT_DATA_TYPES,
                                               {{L"file", target}, {L"parameters", parameters}});
    } else {
        throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidArgument);
    }
    const IXMLDOMElementPtr document = CXMLUtilities::CreateElement(
        element.GetDocument(), L"fdt:DtmDocument", FDT_DATA_TYPES,
        {{L"label", label}, {L"documentClassification", DocumentClassificationToText(classification)}});
    if (languageId != 0) document->setAttribute(L"documentLanguageId", _bstr_t(std::to_wstring(languageId)));
    document->appendChild(content);
    const IXMLDOMNodePtr documents = RequireContainer(element, L"fdt:DtmDocuments");
    documents->insertBefore(document, documents->GetfirstChild());
    modified_ = true;
}

bool CDeviceType::GetDtmDocument(LONG classification, ULONG languageId, LONG& kind, std::wstring& label,
                                 std::wstring& target, std::wstring& parameters) {
    const LockedElement element = LockElement();
    bool found = false;
    LogFailures({}, [&] {
        const std::wstring wanted = DocumentClassificationToText(classification);
        const bool byLanguage =
            languageId != 0 && element->selectSingleNode(L".//fdt:DtmDocument[@documentLanguageId]");
        for (const IXMLDOMNodePtr& document :
             SelectAll(element, L".//fdt:DtmDocument[@documentClassification]")) {
            if (GetAttribute(document, L"documentClassification") != wanted) continue;
            if (byLanguage && GetAttribute(document, L"documentLanguageId") != std::to_wstring(languageId))
                continue;
            label = GetAttribute(document, L"label");
            if (const IXMLDOMNodePtr file = document->selectSingleNode(L"fdt:DocumentFile")) {
                kind = File;
                target = GetAttribute(file, L"file");
            } else if (const IXMLDOMNodePtr url = document->selectSingleNode(L"fdt:DocumentUrl")) {
                kind = Url;
                target = GetAttribute(url, L"url");
            } else if (const IXMLDOMNodePtr program = document->selectSingleNode(L"fdt:DocumentExe")) {
                kind = Executable;
                target = GetAttribute(program, L"file");
                parameters = GetAttribute(program, L"parameters");
            } else {
                return;
            }
            found = true;
            return;
        }
    });
    return found;
}

// --- Data-set formats ---

void CDeviceType::AddCurrentDataSetFormat(const std::wstring& id, const std::wstring& description) {
    const LockedElement element = LockElement();
    const IXMLDOMNodePtr formats = RequireContainer(element, L"fdt:DataSetFormats");
    if (const IXMLDOMElementPtr current = element->selectSingleNode(L".//fdt:Current")) {
        current->setAttribute(L"dataSetID", _bstr_t(id));
        current->setAttribute(L"description", _bstr_t(description));
    } else {
        const IXMLDOMElementPtr added = CXMLUtilities::CreateElement(element.GetDocument(), L"fdt:Current",
                                                                     FDT_DATA_TYPES, {{L"dataSetID", id}});
        if (!description.empty()) added->setAttribute(L"description", _bstr_t(description));
        formats->insertBefore(added, formats->GetfirstChild());
    }
    modified_ = true;
}

void CDeviceType::AddSupportedDataSetFormat(const std::wstring& id, LONG levelOfSupport,
                                            const std::wstring& description) {
    const LockedElement element = LockElement();
    const IXMLDOMNodePtr formats = element->selectSingleNode(L".//fdt:DataSetFormats");
    if (!formats) {
        GetLogger().Log(LogLevel::Error, {}, FormatSourceLocation(),
                        L"You should call CDeviceType::AddCurrentDataSetFormat first.");
        return;
    }
    formats->appendChild(
        CXMLUtilities::CreateElement(element.GetDocument(), L"fdt:Supported", FDT_DATA_TYPES,
                                     {{L"dataSetID", id},
                                      {L"levelOfSupport", LevelOfSupportToText(levelOfSupport)},
                                      {L"description", description}}));
    modified_ = true;
}

std::wstring CDeviceType::GetCurrentDataSetFormat() {
    const LockedElement element = LockElement();
    std::wstring id;
    LogFailures({}, [&] {
        id = CXMLUtilities::GetAttributeValue(element, L".//fdt:DataSetFormats/fdt:Current", L"dataSetID",
                                              false);
    });
    return id;
}
