#include "dtm/documents/DTMParameterDocumentImpl.h"

#include "dtm/communication/BusInformation.h"
#include "dtm/object/DTMBase.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/Logger.h"
#include "dtm/runtime/StringUtilities.h"
#include "dtm/runtime/Translator.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"
#include "interfaces/NorvixSatellite.h"

namespace {

constexpr wchar_t builtInTemplate[] =
    L"<?xml version='1.0' ?>\n"
    L"<FDT xmlns='x-schema:DTMParameterSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'\n"
    L" fdt:storageState='persistent' fdt:dataSetState='default' >\n"
    L"<fdt:DtmDeviceType>\n"
    L"</fdt:DtmDeviceType>\n"
    L"<DtmDevice fdt:tag=''>\n"
    L"</DtmDevice>\n"
    L"</FDT>\n";

// The bits of a channel's kind, and what the document calls them.
constexpr std::pair<LONG, const wchar_t*> channelModes[] = {
    {1, L"communication"},
    {2, L"moduleSlot"},
    {4, L"processValue"},
};

void RemoveIfThere(const IXMLDOMDocument2Ptr& document, const wchar_t* query) {
    if (const IXMLDOMNodePtr node = document->selectSingleNode(query)) CXMLUtilities::RemoveXMLElement(node);
}

}  // namespace

void CDTMParameterDocumentImpl::Initialize(CDTMBase* owner, const std::wstring& templateText) {
    owner_ = owner;
    LoadTemplate(templateText.empty() ? builtInTemplate : templateText);
}

void CDTMParameterDocumentImpl::LoadTemplate(const std::wstring& text) {
    ConvertFailures([&] {
        document_ = nullptr;
        TakeDocument(GetXMLLoader().LoadFromString(text, false, GetFdtCommonNamespaceManager()));
    });
}

void CDTMParameterDocumentImpl::LoadTemplateFromFile(const std::wstring& path) {
    ConvertFailures([&] {
        document_ = nullptr;
        TakeDocument(GetXMLLoader().LoadFromFile(path, false, GetNullNamespaceManager()));
    });
}

void CDTMParameterDocumentImpl::TakeDocument(const IXMLDOMDocument2Ptr& document) {
    document_ = document;
    // What others wrote may have braces of its own.
    CTranslator::TranslateAttributeValues(document_,
                                          owner_ ? CTranslator::Everything : CTranslator::KnownKeys);
}

std::wstring CDTMParameterDocumentImpl::GetParameters() {
    return ConvertFailures([&] {
        if (owner_) FillTemplate();
        return GetXML();
    });
}

std::wstring CDTMParameterDocumentImpl::GetXML() {
    return document_ ? document_->Getxml().str() : std::wstring();
}

// --- Values ---

std::wstring CDTMParameterDocumentImpl::GetValue(const wchar_t* query) {
    return CXMLUtilities::GetNodeValue(document_, query, false);
}

void CDTMParameterDocumentImpl::SetValue(const wchar_t* query, const std::wstring& value) {
    CXMLUtilities::SetNodeValueByXPath(document_, query, value);
}

std::wstring CDTMParameterDocumentImpl::GetTag() {
    return GetValue(L"//FDT/DtmDevice/@fdt:tag");
}

void CDTMParameterDocumentImpl::SetTag(const std::wstring& tag) {
    SetValue(L"//FDT/DtmDevice/@fdt:tag", tag);
}

LONG CDTMParameterDocumentImpl::GetDataSetState() {
    return TextToDataSetState(GetValue(L"//FDT/@fdt:dataSetState"));
}

void CDTMParameterDocumentImpl::SetDataSetState(LONG state) {
    SetValue(L"//FDT/@fdt:dataSetState", DataSetStateToText(state));
}

bool CDTMParameterDocumentImpl::GetModifiedInDevice() {
    return CConversions::to_bool(GetValue(L"//FDT/@fdt:modifiedInDevice"));
}

void CDTMParameterDocumentImpl::SetModifiedInDevice(bool modified) {
    CXMLUtilities::SetAttributeValue(document_, L"//FDT", L"fdt:modifiedInDevice",
                                     CConversions::to_string(modified));
}

void CDTMParameterDocumentImpl::SetBusInformation(CBusInformation& busInformation) {
    const IXMLDOMNodePtr element = busInformation.GetNode();
    RemoveIfThere(document_, L"//BusInformation");
    CXMLUtilities::InsertChildInOrder(document_->selectSingleNode(L"//DtmDevice"), element,
                                      {L"fdt:ChannelReferences"});
}

void CDTMParameterDocumentImpl::ReadBusInformation(CBusInformation& busInformation) {
    busInformation.Parse(GetXML());
}

bool CDTMParameterDocumentImpl::HasExportedVariables() {
    return static_cast<bool>(document_->selectSingleNode(L"/FDT/DtmDevice/ExportedVariables"));
}

// --- Filling ---

void CDTMParameterDocumentImpl::FillTemplate() {
    ConvertFailures([&] {
        GetLogger().Log(LogLevel::LibraryTrace, {}, FormatSourceLocation(), {});
        if (!document_) throw CBaseException(FormatSourceLocation(), ErrorCode::NotInitialized);
        SetTag(owner_->Callback_GetTag());
        SetValue(L"//FDT/@fdt:storageState",
                 owner_->GetPersistenceManager()->IsDirty() ? L"transient" : L"persistent");
        SetDataSetState(owner_->GetDataSetState());
        FillDeviceType();
        FillChannels();
        if (owner_->GetFdtVersion() >= FdtVersion::Fdt_1_2_1)
            SetModifiedInDevice(owner_->GetIsModifiedInDevice());
        owner_->Callback_FillExportDocument(*this);
    });
}

void CDTMParameterDocumentImpl::FillDeviceType() {
    RemoveIfThere(document_, L"//fdt:DtmDeviceType");
    CXMLUtilities::InsertChildAt(document_, L"//FDT", owner_->GetDeviceType()->GetNode(), false, true);
}

bool CDTMParameterDocumentImpl::IsInInternalTopology(const std::wstring& channelId) {
    if (!document_->selectSingleNode(L"//InternalTopology")) return false;
    const IXMLDOMNodeListPtr references = document_->selectNodes(L"//fdt:ChannelReference");
    while (const IXMLDOMNodePtr reference = references->nextNode()) {
        if (CXMLUtilities::GetNodeValue(reference, L"./@idref", false) == channelId) return true;
    }
    return false;
}

void CDTMParameterDocumentImpl::FillChannels() {
    RemoveIfThere(document_, L"//DtmDevice/fdt:ChannelReferences");
    const _com_ptr_t<IFdtChannelCollection> channels = owner_->GetChannelCollection();
    LONG count = 0;
    if (channels) channels->GetCount(&count);
    IXMLDOMNodePtr references;
    for (LONG index = 1; index <= count; ++index) {
        IUnknownPtr item;
        channels->GetItem(_variant_t(index), &item);
        const IFdtChannelPtr channel = item;
        if (!channel) continue;
        _bstr_t path;
        channel->GetChannelPath(path.GetAddress());
        const std::wstring id = CStringUtilities::GetAfterLast(path.view(), L"/");
        if (IsInInternalTopology(id)) continue;
        if (!references) {
            references = CXMLUtilities::InsertChildAt(
                document_, L"//DtmDevice",
                CXMLUtilities::CreateElement(document_, L"fdt:ChannelReferences", FDT_DATA_TYPES), false,
                true);
        }
        const IXMLDOMElementPtr reference = CXMLUtilities::CreateElement(document_, L"fdt:ChannelReference",
                                                                         FDT_DATA_TYPES, {{L"idref", id}});
        AddChannelInformation(channel, reference);
        references->appendChild(reference);
    }
}

void CDTMParameterDocumentImpl::AddChannelInformation(IFdtChannel* channel, IXMLDOMElement* reference) {
    const IChannelConfigurationPtr configuration = channel;
    if (!configuration) return;
    LONG kind = 0;
    configuration->GetChannelKind(&kind);
    _bstr_t protocols;
    configuration->GetSupportedProtocolsXML(protocols.GetAddress());
    if (!protocols) return;

    const auto create = [&](const wchar_t* name) {
        return CXMLUtilities::CreateElement(document_, name, FDT_DATA_TYPES);
    };
    const IXMLDOMElementPtr information = create(L"fdt:ChannelInformation");
    const IXMLDOMNodeListPtr supported = GetXMLLoader()
                                             .LoadFromString(protocols, true, GetNullNamespaceManager())
                                             ->selectNodes(L"//fdt:BusCategory");
    if (supported->Getlength() > 0) {
        const IXMLDOMElementPtr categories = create(L"fdt:BusCategories");
        while (const IXMLDOMNodePtr category = supported->nextNode()) {
            categories->appendChild(CXMLUtilities::CreateElement(
                document_, L"fdt:BusCategory", FDT_DATA_TYPES,
                {{L"busCategory", CXMLUtilities::GetNodeValue(category, L"./@busCategory", false)}}));
        }
        information->appendChild(categories);
    }
    const IXMLDOMElementPtr modes = create(L"fdt:ChannelModes");
    for (const auto& [bit, name] : channelModes) {
        if (kind & bit) {
            modes->appendChild(CXMLUtilities::CreateElement(document_, L"fdt:ChannelMode", FDT_DATA_TYPES,
                                                            {{L"channelMode", name}}));
        }
    }
    information->appendChild(modes);
    reference->appendChild(information);
}
