// The actuator's place on the bus: its address, its modules and user parameters, and the busmaster
// configuration part that is made of them. The device model's export service keeps them; the data set holds
// the last valid state in items of its own.

#include "DeviceModel/IAuditService.h"
#include "DeviceModel/IParameters.h"
#include "DeviceModel/Profibus/ProfibusExportService.h"
#include "dtm/DtmSpecific/DeviceTypes.h"
#include "dtm/core/DTMCoreImpl.h"
#include "dtm/documents/DTMParameterDocumentImpl.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/Logger.h"
#include "dtm/runtime/XMLComparer.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"
#include "platform/system/FormatText.h"
#include "platform/system/Text.h"

namespace {

constexpr wchar_t configurationUserInterface[] = L"TalvexDPV0Config.UICtrl";

// A text that is no document is not the same as any other one.
bool IsSameConfiguration(const std::wstring& text, const std::wstring& other) {
    if (text == other) return true;
    try {
        const auto load = [](const std::wstring& document) {
            return GetXMLLoader()
                .LoadFromString(document, false, GetNullNamespaceManager())
                ->selectSingleNode(L"//DPV0Configuration");
        };
        return CXMLComparer::Compare(load(text), load(other));
    } catch (const CBaseException&) {
        return false;
    }
}

}  // namespace

CProfibusExportService* CDTMCoreImpl::GetExportService() {
    return unreadableGsdFile_ ? nullptr
                              : dynamic_cast<CProfibusExportService*>(deviceModel_->GetExportService());
}

// --- The start ---

void CDTMCoreImpl::CheckExportService(CDeviceType& deviceType) {
    auto& service = dynamic_cast<CProfibusExportService&>(*deviceModel_->GetExportService());
    const std::wstring path = branding_.GetGSDFilePath(deviceType.GetVerInfo_Name());
    if (gsd_.ReadGsdFile(path)) {
        unreadableGsdFile_ = std::nullopt;
        service.InitializeChannelsAndUserParameters(gsd_);
        service.SetLumcorBlock(GetDeviceTypeRow(deviceType.GetVerInfo_Name()).hasLumcorBlock);
        service.SetSelectedModule(1, 1);
        busInformation_.SetBusMasterConfigurationPart(service.CreateBMCPBinHex());
    } else {
        unreadableGsdFile_ = path;  // what is stored stays as it is
    }
    GetPersistenceManager()->AddItem(&service);
}

bool CDTMCoreImpl::CheckModuleConfigurationAgainstGsd() {
    CProfibusExportService* service = GetExportService();
    if (!service) {
        SignalError(FormatText(TranslateText(L"DTMCOREIMPL_GSD_FILE_UNREADABLE"), *unreadableGsdFile_));
        return true;  // nothing is known of the modules
    }
    const std::wstring modules = moduleConfiguration_.GetString();
    const std::wstring part = busInformation_.GetBusMasterConfigurationPart();
    if (modules.empty()) {
        service->RefreshChannels(false);
        moduleConfiguration_.SetString(GetModuleConfigurationText());
    } else {
        const bool isRead = service->ReadModuleConfiguration(modules);
        if (!part.empty() && part != service->CreateBMCPBinHex()) service->UpdateBMCP(part);
        // A module that there is not has no channels.
        if (!service->RefreshChannels(true) || !isRead) {
            GetLogger().Log(LogLevel::Error, GetTag(), FormatSourceLocation(),
                            L"Persistent module configuration data does not match with GSD information.");
            return false;
        }
    }
    // The DTM was set up while the file could not be read.
    if (part.empty()) busInformation_.SetBusMasterConfigurationPart(service->CreateBMCPBinHex());
    // What is new belongs to the next save, whoever asks for it.
    if (modules.empty() || part.empty()) GetPersistenceManager()->Publish({.notifyFrame = false});
    return true;
}

// --- The frame's parameter document ---

void CDTMCoreImpl::Callback_FillExportDocument(CDTMParameterDocumentImpl& document) {
    if (CProfibusExportService* service = GetExportService()) {
        service->FillExportDocument(document.GetDocument());
    }
    deviceModel_->GetExportService()->WriteExportedVariables(document);
    document.SetBusInformation(busInformation_);
}

// All of it is taken, or nothing.
bool CDTMCoreImpl::Callback_ApplyParameterDocument(CDTMParameterDocumentImpl& document) {
    CProfibusExportService* service = GetExportService();
    const std::wstring tag = tag_.GetString();
    const std::wstring busInformation = busInformation_.WriteToXML();
    const BYTE address = busInformation_.GetBusAddress();
    const std::wstring part = busInformation_.GetBusMasterConfigurationPart();
    bool hasNewPart = false;
    try {
        tag_.SetString(document.GetTag());
        ReadBusInformation(document);
        const std::wstring newPart = busInformation_.GetBusMasterConfigurationPart();
        if (ToUpper(newPart) == ToUpper(part)) {
            busInformation_.SetBusMasterConfigurationPart(part);
        } else {
            if (!service || !service->UpdateBMCP(newPart)) {
                throw CBaseException(FormatSourceLocation(),
                                     TranslateText(L"DTMCOREIMPL_BUSMASTER_PART_REFUSED"), newPart);
            }
            hasNewPart = true;
            // It may have been made for other modules than ours.
            busInformation_.SetBusMasterConfigurationPart(service->CreateBMCPBinHex());
        }
        const bool hasNewAddress = busInformation_.GetBusAddress() != address;
        deviceModel_->GetExportService()->ReadExportedParameters(document);
        if (hasNewAddress) LeaveOldAddress();
        return hasNewPart || hasNewAddress || tag_.GetString() != tag;
    } catch (...) {
        tag_.SetString(tag);
        busInformation_.Parse(busInformation);
        if (hasNewPart) service->UpdateBMCP(part);
        throw;
    }
}

// What the document lacks or leaves empty stays: without an address there is no way to the device.
void CDTMCoreImpl::ReadBusInformation(CDTMParameterDocumentImpl& document) {
    const IXMLDOMElementPtr bus =
        document.GetDocument()->selectSingleNode(L"//BusInformation/MasterSlaveBus");
    if (!bus) return;
    const auto complete = [&](const wchar_t* attribute, const std::wstring& present) {
        if (!CXMLUtilities::GetAttributeValue(bus, L"", attribute, false).empty()) return;
        bus->setAttribute(attribute, _bstr_t(present));
    };
    complete(L"busAddress", std::to_wstring(busInformation_.GetBusAddress()));
    complete(L"busMasterConfigurationPart", busInformation_.GetBusMasterConfigurationPart());
    document.ReadBusInformation(busInformation_);
}

// --- The modules ---

std::wstring CDTMCoreImpl::GetModuleConfigurationText() {
    CProfibusExportService* service = GetExportService();
    return service ? service->GetDPV0Configuration() : L"";
}

HRESULT CDTMCoreImpl::GetDPV0ConfigurationXML(BSTR* document) {
    return AnswerText(document, [&](std::wstring& text) { text = GetModuleConfigurationText(); });
}

HRESULT CDTMCoreImpl::GetSlotUserParameterLayout(BSTR, BSTR* layout) {
    return AnswerText(layout, [&](std::wstring& text) {
        if (CProfibusExportService* service = GetExportService()) text = service->BuildUserParameterLayout();
    });
}

HRESULT CDTMCoreImpl::SetDPV0ConfigurationXML(BSTR document, VARIANT_BOOL* result) {
    if (!result) return E_POINTER;
    *result = VARIANT_FALSE;
    return AnswerResult([&] { *result = ToVariantBool(TakeModuleConfiguration(ToText(document))); });
}

bool CDTMCoreImpl::TakeModuleConfiguration(const std::wstring& configuration) {
    if (IsSameConfiguration(configuration, moduleConfiguration_.GetString())) return true;
    CProfibusExportService* service = GetExportService();
    if (!service) return false;

    const std::wstring before = service->GetDPV0Configuration();
    const auto restore = [&] {
        service->ReadModuleConfiguration(before);
        service->RefreshChannels(true);
    };
    if (!service->ReadModuleConfiguration(configuration)) return false;
    try {
        if (!service->RefreshChannels(false)) {
            restore();
            return false;
        }
        busInformation_.SetBusMasterConfigurationPart(service->CreateBMCPBinHex());
    } catch (...) {
        restore();
        throw;
    }
    moduleConfiguration_.SetString(configuration);
    WriteAuditEntry(L"Module configuration is changed");
    StoreChanges();
    return true;
}

// --- What the user has edited ---

void CDTMCoreImpl::StoreAppliedEdits(LONG dataSet, bool hasChanged) {
    IAuditService& audit = *deviceModel_->GetAuditService();
    if (audit.BeginTransaction()) {
        audit.CommitCachedEvents();
        audit.EndTransaction();
    }
    if (!hasChanged) return;
    deviceModel_->GetParameters()->GetVirtualMemory(dataSet)->NotifyText(UI_NOTIFY_REFRESH, L"");
    StoreChanges();
}

// What the frame does not lock now goes with its next save, whoever asks for that.
void CDTMCoreImpl::StoreChanges() {
    CPersistenceManager& dataSet = *GetPersistenceManager();
    LogFailures(GetTag(), [&] { dataSet.Publish({.notifyFrame = false}); });
    if (!dataSet.LockForChange()) {
        const CBaseException refused(FormatSourceLocation(), ErrorCode::DataSetNotLocked);
        LogFailure(refused);
        SignalError(refused.GetErrorText());
        return;
    }
    LockPublishUnlockSequence();
    dataSet.Unlock();
}

// --- The channels ---

// The page of the modules may change them only while the frame has assigned none of their channels.
bool CDTMCoreImpl::OnSetChannelParameters(const std::wstring& channelId, const std::wstring&,
                                          const std::wstring& document) {
    LogFailures(GetTag(), [&] {
        const IXMLDOMNodePtr channel = GetXMLLoader()
                                           .LoadFromString(document, true, GetFdtCommonNamespaceManager())
                                           ->selectSingleNode(L"//(FDTBasicChannel|FDTChannel)");
        if (!channel) return;
        const bool isProtected =
            CXMLUtilities::GetAttributeValue(channel, L"", L"protectedByChannelAssignment", false) == L"1";
        if (!isProtected && IsOtherChannelProtected(channelId)) return;
        GetUIManager()->NotifyControl(configurationUserInterface, UI_NOTIFY_CHANNEL_PROTECTION,
                                      isProtected ? L"0" : L"1");
    });
    return true;
}

bool CDTMCoreImpl::IsOtherChannelProtected(const std::wstring& channelId) {
    const _com_ptr_t<IFdtChannelCollection> channels = GetChannelCollection();
    LONG count = 0;
    if (channels) channels->GetCount(&count);
    for (LONG position = 1; position <= count; ++position) {
        IUnknownPtr item;
        channels->GetItem(_variant_t(position), &item);
        const IChannelConfigurationPtr channel = item;
        _bstr_t id;
        VARIANT_BOOL isProtected = VARIANT_FALSE;
        if (!channel || FAILED(channel->GetChannelId(id.GetAddress())) || id.str() == channelId) continue;
        if (SUCCEEDED(channel->IsChannelProtected(&isProtected)) && isProtected == VARIANT_TRUE) return true;
    }
    return false;
}
