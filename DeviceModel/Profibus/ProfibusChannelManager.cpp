#include "DeviceModel/Profibus/ProfibusChannelManager.h"

#include "DeviceModel/CommandAssembler.h"
#include "DeviceModel/ICommunication.h"
#include "DeviceModel/IParameters.h"
#include "DeviceModel/PrimitiveParameter.h"
#include "DeviceModel/Profibus/IProfibusModuleManager.h"
#include "DeviceModel/Profibus/ProfibusCommand.h"
#include "dtm/communication/ChannelCallbackBase.h"
#include "dtm/communication/ProtocolId.h"
#include "dtm/object/DTMBase.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"

namespace {

using Properties = CProfibusProcessChannel::StoredProperties;

constexpr wchar_t channelTemplate[] =
    L"<?xml version='1.0'?>"
    L"<FDT xmlns='x-schema:FDTProfibusChannelParameterSchema.xml' "
    L"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
    L"<FDTChannelType><fdt:VersionInformation name='' vendor='' version='1.0' date='2000-01-01'/>"
    L"</FDTChannelType>"
    L"<FDTChannel fdt:tag='' fdt:id='' protectedByChannelAssignment='0' number='0' fdt:dataType='' "
    L"fdt:signalType='output' frameApplicationTag=''>"
    L"<DpAddress bitPosition='' bitLength=''/><DpV1Address api='0' slotNumber='' index=''/>"
    L"</FDTChannel></FDT>";

constexpr wchar_t parameterDocument[] = L"x-schema:DTMParameterSchema.xml";

constexpr struct {
    const wchar_t* id;
    const wchar_t* name;
} protocols[] = {{ProtocolId::ProfibusDPV0, L"Profibus DP/V0"},
                 {ProtocolId::ProfibusDPV1, L"Profibus DP/V1"}};

LONG GetDataType(CPrimitiveParameter& parameter) {
    const LONG type = parameter.GetValueType();
    if (type < ValueType::Index8) {
        if (parameter.GetSize() == 1) return FdtDataType::Byte;
        // A word counts as unsigned, also where its type has a sign.
        return parameter.GetSize() == 2 || type <= ValueType::UInt32 ? FdtDataType::Unsigned
                                                                     : FdtDataType::Int;
    }
    switch (type) {
        case ValueType::Float: return FdtDataType::Float;
        case ValueType::Double: return FdtDataType::Double;
        case ValueType::Enum8:
        case ValueType::Enum16:
        case ValueType::Enum24:
        case ValueType::Enum32: return FdtDataType::Enumerator;
        case ValueType::BitEnum8:
        case ValueType::BitEnum16:
        case ValueType::BitEnum24:
        case ValueType::BitEnum32: return FdtDataType::BitEnumerator;
        case ValueType::PackedAscii: return FdtDataType::PackedAscii;
        case ValueType::Ascii: return FdtDataType::Ascii;
        case ValueType::Date: return FdtDataType::Date;
        case ValueType::Time: return FdtDataType::Time;
        default: return FdtDataType::DtmSpecific;
    }
}

bool IsInput(const CPrimitiveParameter& parameter) {
    return parameter.GetProcessDataDirection() == 1;
}

// Where the parameter begins in the module's input or output data.
ULONG GetBitPosition(const CProfibusModule& module, CPrimitiveParameter& parameter, IVirtualMemory& memory) {
    ULONG position = 0;
    for (const LONG id : module.GetParameters()) {
        if (id == parameter.GetID()) break;
        CPrimitiveParameter& other = *memory.GetPrimitiveParameter(id);
        if (IsInput(other) == IsInput(parameter)) position += other.GetSize() * 8;
    }
    return position;
}

void SetValue(IXMLDOMDocument2* channelDocument, const std::wstring& path, const std::wstring& value) {
    CXMLUtilities::SetNodeValueByXPath(channelDocument, L"/FDT/" + path, value);
}

struct RecordAddress {
    ULONG slot = 0;
    ULONG index = 0;
};
RecordAddress GetRecordAddress(const CCommand* command) {
    if (const auto* const record = dynamic_cast<const CProfibusCommandSlot*>(command)) {
        return {record->GetSlot(), record->GetIndex()};
    }
    if (const auto* const record = dynamic_cast<const CProfibusCommandBlock*>(command)) {
        return {1, record->GetRelativeIndex() + 16};
    }
    return {};
}

}  // namespace

CProfibusChannelManager::CProfibusChannelManager(CDTMBase& owner, IProfibusModuleManager& modules,
                                                 IParameters& parameters,
                                                 ICommandBasedCommunication& communication)
    : owner_(owner), modules_(modules), parameters_(parameters), communication_(communication) {}

// --- The channels ---

bool CProfibusChannelManager::RefreshChannels(bool restore) {
    IRepository& repository = *owner_.GetPersistenceManager()->GetRepository();
    const bool wasModified = repository.IsModified();
    owner_.ClearChannels();
    bool result = true;
    LONG count = 0;
    for (const auto& [number, slot] : modules_.GetSlots()) {
        if (!slot.HasSelectedModule()) continue;
        const CProfibusModule* const module = modules_.GetModule(slot.GetSelectedModule());
        if (!module) {
            result = false;
            continue;
        }
        for (const LONG id : module->GetParameters()) {
            if (!CreateProcessChannel(*module, id, count, restore)) {
                result = false;
                break;
            }
            ++count;
        }
    }
    if (restore && !wasModified) repository.ClearModified();
    return result;
}

bool CProfibusChannelManager::CreateProcessChannel(const CProfibusModule& module, LONG parameterId,
                                                   LONG number, bool restore) {
    bool created = false;
    LogFailures(owner_.GetTag(), [&] {
        CPrimitiveParameter& parameter =
            *parameters_.GetVirtualMemory(DATASET_ONLINE)->GetPrimitiveParameter(parameterId);
        const std::wstring& name = parameter.GetName();
        // Read before the new channel stores its first properties over them.
        const auto read = [&](const wchar_t* protocolId) -> Properties {
            if (!restore) return {name, L"0", {}};
            IRepository& repository = *owner_.GetPersistenceManager()->GetRepository();
            Properties stored = CProfibusProcessChannel::ReadStoredProperties(repository, name, protocolId);
            if (stored.protection.empty()) stored.protection = L"0";
            return stored;
        };
        const Properties common = read(CProfibusProcessChannel::defaultDocument);
        const Properties properties[] = {read(protocols[0].id), read(protocols[1].id)};

        _com_ptr_t<CComObject<CProfibusProcessChannel>> channel;
        if (FAILED(CComObject<CProfibusProcessChannel>::CreateInstance(channel))) return;
        channel->Init(&owner_, dynamic_cast<CChannelCallbackBase*>(&owner_));
        channel->SetChannelId(_bstr_t(name).GetBSTR());
        for (const auto& [id, protocolName] : protocols) {
            channel->AddSupportedProtocol(_bstr_t(id).GetBSTR(), _bstr_t(protocolName).GetBSTR());
        }
        const IXMLDOMDocument2Ptr document = BuildChannelDocument(module, parameter, number);
        for (std::size_t i = 0; i < std::size(protocols); ++i) {
            SetValue(document, L"FDTChannel/@fdt:tag", properties[i].tag);
            SetValue(document, L"FDTChannel/@protectedByChannelAssignment", properties[i].protection);
            SetValue(document, L"FDTChannel/@frameApplicationTag", properties[i].frameTag);
            if (!channel->InternalSetChannelParameters(protocols[i].id, document->Getxml().str())) return;
        }
        channel->StoreDefaultTag(common.tag);
        owner_.AddChannel(name, channel->GetUnknown());
        created = true;
    });
    return created;
}

IXMLDOMDocument2Ptr CProfibusChannelManager::BuildChannelDocument(const CProfibusModule& module,
                                                                  CPrimitiveParameter& parameter,
                                                                  LONG number) {
    const CCommandIdentifier command =
        communication_.GetCommandSelector()->GetCommandIdentifierForParameter(parameter.GetID(), false);
    const RecordAddress record =
        GetRecordAddress(communication_.GetCommandAssembler()->FindCommand(command.command));
    IVirtualMemory& memory = *parameters_.GetVirtualMemory(DATASET_ONLINE);
    CDeviceType& deviceType = *owner_.GetDeviceType();

    const IXMLDOMDocument2Ptr document =
        GetXMLLoader().LoadFromString(channelTemplate, false, GetNullNamespaceManager());
    const auto set = [&](const std::wstring& path, const std::wstring& value) {
        SetValue(document, path, value);
    };
    set(L"FDTChannelType/fdt:VersionInformation/@name", parameter.GetName());
    set(L"FDTChannelType/fdt:VersionInformation/@vendor", vendor_);
    set(L"FDTChannelType/fdt:VersionInformation/@version", deviceType.GetVerInfo_Version());
    set(L"FDTChannelType/fdt:VersionInformation/@date", deviceType.GetVerInfo_Date(false));
    set(L"FDTChannel/@fdt:id", parameter.GetName());
    set(L"FDTChannel/@number", CConversions::to_string(number));
    set(L"FDTChannel/@fdt:dataType", DataTypeToText(GetDataType(parameter)));
    set(L"FDTChannel/@fdt:signalType", IsInput(parameter) ? L"input" : L"output");
    set(L"FDTChannel/DpAddress/@bitPosition",
        CConversions::to_string(GetBitPosition(module, parameter, memory)));
    set(L"FDTChannel/DpAddress/@bitLength", CConversions::to_string(parameter.GetSize() * 8));
    set(L"FDTChannel/DpV1Address/@slotNumber", CConversions::to_string(record.slot));
    set(L"FDTChannel/DpV1Address/@index", CConversions::to_string(record.index));
    return document;
}

// --- Their collection ---

bool CProfibusChannelManager::IsAnyChannelProtected() {
    for (const IChannelConfigurationPtr& channel : GetChannels()) {
        VARIANT_BOOL isProtected = VARIANT_FALSE;
        if (channel) channel->IsChannelProtected(&isProtected);
        if (isProtected == VARIANT_TRUE) return true;
    }
    return false;
}

std::vector<IChannelConfigurationPtr> CProfibusChannelManager::GetChannels() {
    std::vector<IChannelConfigurationPtr> channels;
    const _com_ptr_t<IFdtChannelCollection> collection = owner_.GetChannelCollection();
    LONG count = 0;
    if (collection) collection->GetCount(&count);
    for (LONG position = 1; position <= count; ++position) {
        IUnknownPtr item;
        collection->GetItem(_variant_t(position), &item);
        channels.emplace_back(item);
    }
    return channels;
}

void CProfibusChannelManager::FillExportDocument(IXMLDOMDocument2* document) {
    const IXMLDOMNodePtr device = document->selectSingleNode(L"//DtmDevice");
    if (!device) return;
    for (const wchar_t* const old : {L"./fdt:ChannelReferences", L"./InternalTopology"}) {
        if (const IXMLDOMNodePtr node = device->selectSingleNode(old)) device->removeChild(node);
    }
    const IXMLDOMElementPtr topology =
        CXMLUtilities::CreateElement(document, L"InternalTopology", parameterDocument);
    CXMLUtilities::InsertChildInOrder(device, topology, {L"fdt:ChannelReferences", L"BusInformation"});
    const auto addChannel = [&] {
        return topology->appendChild(
            CXMLUtilities::CreateElement(document, L"InternalChannel", parameterDocument));
    };

    // The channels stand in the order in which RefreshChannels has gone through the slots.
    const std::vector<IChannelConfigurationPtr> channels = GetChannels();
    auto channel = channels.begin();
    if (channels.empty()) addChannel();
    for (const auto& [number, slot] : modules_.GetSlots()) {
        const CProfibusModule* const module = modules_.GetModule(slot.GetSelectedModule());
        if (channels.empty() || !slot.HasSelectedModule() || !module) continue;
        const IXMLDOMNodePtr element = addChannel()->appendChild(
            CXMLUtilities::CreateElement(document, L"Module", parameterDocument,
                                         {{L"moduleId", CConversions::to_string(module->GetNumber())},
                                          {L"slot", CConversions::to_string(number)},
                                          {L"configurationData", module->GetNormalizedConfiguration()}}));
        element->appendChild(CXMLUtilities::CreateElement(document, L"fdt:VersionInformation", FDT_DATA_TYPES,
                                                          {{L"name", module->GetName()}}));
        const IXMLDOMNodePtr references = element->appendChild(
            CXMLUtilities::CreateElement(document, L"fdt:ChannelReferences", FDT_DATA_TYPES));
        for (std::size_t i = 0; i < module->GetParameters().size() && channel != channels.end(); ++i) {
            _bstr_t id;
            if (*channel) (*channel)->GetChannelId(id.GetAddress());
            references->appendChild(CXMLUtilities::CreateElement(document, L"fdt:ChannelReference",
                                                                 FDT_DATA_TYPES, {{L"idref", id.str()}}));
            ++channel;
        }
    }
}
