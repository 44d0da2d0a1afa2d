// The device types that the DTM offers, and what it makes of the one that the frame has chosen.

#include "DeviceModel/CommunicationService.h"
#include "DeviceModel/DocumentationService.h"
#include "DeviceModel/IParameters.h"
#include "DeviceModel/IPersistenceService.h"
#include "DeviceModel/MenuBuilder.h"
#include "DeviceModel/PrimitiveParameter.h"
#include "dtm/DtmSpecific/DeviceTypes.h"
#include "dtm/actuator/TalvexIdentificationService.h"
#include "dtm/core/DTMCoreImpl.h"
#include "dtm/documents/DTMInformationDocumentImpl.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"
#include "interfaces/ActuatorParameters.h"
#include "interfaces/Quorvane.h"
#include "platform/system/FormatText.h"

namespace {

constexpr wchar_t offlineUserInterface[] = L"Dravik.UICtrl";
constexpr wchar_t onlineUserInterface[] = L"TalvexOnline.UICtrl";

// The others that show values of the connected actuator.
constexpr const wchar_t* onlineTargets[] = {
    L"Harnoth.UICtrl",
    L"Vintrel.UICtrl",
    L"Pemrith.UICtrl",
    L"PemrithExtract.UICtrl.Upload",
    L"PemrithExtract.UICtrl.View",
    L"Simbrel.UICtrl",
};

constexpr LONG administrator = 32;  // a role that sees every menu
constexpr LONG maxValueAge = 10;    // seconds

// In hexadecimal digits, two for each byte.
std::wstring FormatIdentNumber(LONG number) {
    const std::wstring digits = FormatText(L"%X", number);
    return digits.size() % 2 == 0 ? digits : L"0" + digits;
}

}  // namespace

CLSID CDTMCoreImpl::Callback_GetClassId() {
    return CLSID_DTMCore;
}

// --- What the DTM offers ---

bool CDTMCoreImpl::Callback_AcceptDeviceType(CDeviceType& deviceType) {
    bool accepted = false;
    LogFailures(GetTag(), [&] {
        const std::wstring name = deviceType.GetVerInfo_Name();
        CDTMInformationDocumentImpl information;
        information.LoadTemplate(branding_.GetDTMInformation());
        CDeviceType offered;
        for (LONG i = 0; i < information.GetDeviceTypeCount() && !accepted; ++i) {
            accepted = information.GetDeviceType(i, offered) && offered.GetVerInfo_Name() == name;
        }
    });
    return accepted;
}

void CDTMCoreImpl::Callback_GetDeviceIdentity(CDTMInformationDocumentImpl& information) {
    information.LoadTemplate(branding_.GetDTMInformation());
    CDeviceType type;
    for (LONG i = 0; i < information.GetDeviceTypeCount(); ++i) {
        if (!information.GetDeviceType(i, type)) continue;
        const std::wstring name = type.GetVerInfo_Name();
        const std::wstring path = branding_.GetGSDFilePath(name);
        type.SetDeviceTypeInformationFromFile(path);
        CGsdExtractor gsd;
        if (branding_.GetOverwriteFromGSDFlag(name) == L"1" && gsd.ReadGsdFile(path)) {
            type.SetVersionInfo(gsd.GetValue(L"Model_Name"), gsd.GetValue(L"Vendor_Name"),
                                gsd.GetValue(L"Revision"), type.GetVerInfo_Date(false));
        }
        const std::wstring icon = branding_.GetDeviceIconPath(name);
        if (!icon.empty()) type.AddDeviceIcon(CDeviceType::anyGraphicState, icon);
    }
}

std::wstring CDTMCoreImpl::Callback_GetDeviceIdentificationInformation(CDeviceType& deviceType,
                                                                       const std::wstring& protocolId) {
    const std::wstring name = deviceType.GetVerInfo_Name();
    const IXMLDOMDocument2Ptr document = GetXMLLoader().LoadFromString(
        branding_.GetDeviceIdentInformation(name, protocolId), false, GetFdtCommonNamespaceManager());
    CGsdExtractor gsd;
    gsd.ReadGsdFile(branding_.GetGSDFilePath(name));
    CXMLUtilities::SetAttributeValue(document, L".//DevId:IdTypeID", L"profibusident:identNumber",
                                     FormatIdentNumber(gsd.GetIntValue(L"Ident_Number")));
    return document->Getxml().str();
}

// --- The chosen device type ---

void CDTMCoreImpl::Callback_OnDataSetEvent(DataSetEvent event) {
    if (event == DataSetEvent::BeginExport && GetExportService()) {
        moduleConfiguration_.SetString(GetModuleConfigurationText());
    }
}

void CDTMCoreImpl::Callback_SetDeviceType(CDeviceType& deviceType) {
    RegisterFunctions();
    tag_.SetString(deviceType.GetVerInfo_Name());
    busInformation_.SetBusAddress(1);
    SetupDeviceModelUserInterfaces(deviceType);

    // Their order is that of the stored data set.
    CPersistenceManager& dataSet = *GetPersistenceManager();
    dataSet.AddItem(&tag_);
    dataSet.AddItem(&busInformation_);
    dataSet.AddItem(&moduleConfiguration_);
    dataSet.AddItem(deviceModel_->GetPersistenceService()->GetPersistence());
    CheckExportService(deviceType);  // adds the last one

    CStateTracker& states = GetStateMachine()->GetTracker();
    states.SubscribeTransition(DtmState::CommunicationSet, DtmState::Configured, this);
    states.SubscribeTransition(DtmState::Configured, DtmState::CommunicationSet, this);
    states.SubscribeTransition(DtmState::Running, DtmState::Configured, this);
    states.SubscribeState(DtmState::Zombie, this);
}

void CDTMCoreImpl::SetupDeviceModelUserInterfaces(CDeviceType& deviceType) {
    // An attempt that has failed has left a model that is good for nothing.
    deviceModel_ = std::make_unique<CTalvexDeviceModel>();
    CTalvexDeviceModel& model = *deviceModel_;
    model.InitializeProfibus(*this, device_, CDeviceModelBase::GeneratedMenus, offlineUserInterface,
                             onlineUserInterface);
    for (const wchar_t* target : onlineTargets) {
        model.GetParameters()->GetVirtualMemory(DATASET_ONLINE)->AddNotificationTarget(target);
    }
    // Pages read the same values again and again, since the actuator moves.
    dynamic_cast<CCommunicationService&>(*model.GetCommunicationService()).SetCommunicationOptimizer(nullptr);
    model.ObserveActuatorType();
    model.InitializeDataloggerService();
    model.InitializeEepromService();

    auto& menus = dynamic_cast<CMenuBuilder&>(*model.GetUIService());
    menus.SetDevicePicturePlaceholder(false);
    menus.SetBrandingManager(&branding_);
    menus.SetMaxValueAge(maxValueAge);
    SetupDeviceModelForDeviceType(deviceType);
    ForgetValues();  // no actuator has told any yet

    IDocumentationService& documentation = *model.GetDocumentationService();
    documentation.AddLayoutFunctionDocumentation(2, DATASET_OFFLINE, L"Offline UI", L"offline section");
    documentation.AddLayoutFunctionDocumentation(3, DATASET_ONLINE, L"Online UI", L"online section");
    model.GetTalvexIdentification()->SetAcceptNewDevices(settings_.interactWithNewDevices);
    model.GetTalvexIdentification()->SetRetryCondition([this] { return !HasOtherAddress(); });
}

void CDTMCoreImpl::SetupDeviceModelForDeviceType(CDeviceType& deviceType) {
    const DeviceTypeRow& type = GetDeviceTypeRow(deviceType.GetVerInfo_Name());
    IVirtualMemory& online = *deviceModel_->GetParameters()->GetVirtualMemory(DATASET_ONLINE);
    IVirtualMemory& offline = *deviceModel_->GetParameters()->GetVirtualMemory(DATASET_OFFLINE);
    for (IVirtualMemory* memory : {&online, &offline}) {
        memory->GetPrimitiveParameter(ActuatorParameter::deviceType)
            ->GetValueWrapper()
            ->SetUInt32(type.value);
    }
    offline.GetBufferAdministration()->CommitWorkingCopy();

    auto& menus = dynamic_cast<CMenuBuilder&>(*deviceModel_->GetUIService());
    if (CMenuItemBase* page =
            menus.FindMenuItemByName(administrator, onlineUserInterface, L"AnalogueIPOnline")) {
        page->SetVisible(type.isSingle);
    }
    for (IVirtualMemory* memory : {&online, &offline}) {
        memory->GetPrimitiveParameter(ActuatorParameter::deviceType)->RunUpdaters();
    }
}
