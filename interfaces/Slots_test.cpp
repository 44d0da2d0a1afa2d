#include <cstring>
#include <gtest/gtest.h>

#include "interfaces/FdtFrame.h"
#include "interfaces/NorvixSatellite.h"
#include "interfaces/PlendorSatellite.h"
#include "interfaces/Quorvane.h"

// Modules that were built apart meet through these tables, so a method that changes its place breaks them.

namespace {

// A pointer to a virtual method begins with the method's offset in the table; its lowest bits are marks.
template <class Method>
std::size_t SlotOf(Method method) {
    std::uintptr_t offset = 0;
    std::memcpy(&offset, &method, sizeof offset);
    return offset / sizeof(void*);
}

// IUnknown and IDispatch have the slots 0 to 6.
template <class... Methods>
void ExpectFromSlot7(const char* interface, Methods... methods) {
    std::size_t expected = 7;
    for (const std::size_t slot : {SlotOf(methods)...}) EXPECT_EQ(slot, expected++) << interface;
}

TEST(Interfaces, MethodsKeepTheirSlots) {
    ExpectFromSlot7("IDtm", &IDtm::Environment, &IDtm::InitNew, &IDtm::Config, &IDtm::SetCommunication,
                    &IDtm::PrepareToRelease, &IDtm::PrepareToReleaseCommunication,
                    &IDtm::ReleaseCommunication, &IDtm::PrepareToDelete, &IDtm::SetLanguage,
                    &IDtm::GetFunctions, &IDtm::InvokeFunctionRequest, &IDtm::PrivateDialogEnabled);
    ExpectFromSlot7("IDtmOnlineParameter", &IDtmOnlineParameter::CancelAction,
                    &IDtmOnlineParameter::DownloadRequest, &IDtmOnlineParameter::UploadRequest);
    ExpectFromSlot7("IFdtEvents", &IFdtEvents::OnChildParameterChanged, &IFdtEvents::OnParameterChanged,
                    &IFdtEvents::OnLockDataSet, &IFdtEvents::OnUnlockDataSet);
    ExpectFromSlot7("IDtmActiveXControl", &IDtmActiveXControl::Init, &IDtmActiveXControl::PrepareToRelease);
    ExpectFromSlot7("IUpdateUI", &IUpdateUI::UpdateUI);
    ExpectFromSlot7("IDTMBaseServices", &IDTMBaseServices::CloseRequest, &IDTMBaseServices::TranslateText,
                    &IDTMBaseServices::LockDataSet, &IDTMBaseServices::UnlockDataSet,
                    &IDTMBaseServices::GetVersionInfo, &IDTMBaseServices::GetDTMInfo,
                    &IDTMBaseServices::GetItem, &IDTMBaseServices::SetItem,
                    &IDTMBaseServices::RegisterActiveXControl, &IDTMBaseServices::UnregisterActiveXControl);
    EXPECT_EQ(SlotOf(&IDtmUIServicesEx::RegisterActiveXControl), 7u);
    EXPECT_EQ(SlotOf(&IDtmUIServicesEx::UnregisterActiveXControl), 8u);
    EXPECT_EQ(SlotOf(&IDtmUIServicesEx::GetDTMInfo), 14u);
    ExpectFromSlot7("IChannelConfiguration", &IChannelConfiguration::SetParameterXML,
                    &IChannelConfiguration::GetParameterXML, &IChannelConfiguration::IsChannelProtected,
                    &IChannelConfiguration::GetChannelKind, &IChannelConfiguration::GetChannelId,
                    &IChannelConfiguration::SetChannelId, &IChannelConfiguration::GetChannelTag,
                    &IChannelConfiguration::SetChannelTag, &IChannelConfiguration::GetSupportedProtocolsXML,
                    &IChannelConfiguration::AddSupportedProtocol);
    ExpectFromSlot7("IParameterAccess", &IParameterAccess::GetLayoutDescription,
                    &IParameterAccess::GetViewDataForControls, &IParameterAccess::GetViewData,
                    &IParameterAccess::GetParameterDescription, &IParameterAccess::SetEngineeringValue,
                    &IParameterAccess::RequestParameterRead, &IParameterAccess::RequestParameterWrite,
                    &IParameterAccess::CancelParameterReadRequests,
                    &IParameterAccess::CancelParameterWriteRequests, &IParameterAccess::ManageEditSession,
                    &IParameterAccess::EvaluateFunctionXML, &IParameterAccess::GetLayoutDescriptionAlt);
    ExpectFromSlot7("IMethodInteraction", &IMethodInteraction::QueueMethodRequest,
                    &IMethodInteraction::CancelMethod, &IMethodInteraction::SendMethodAnswer);
    ExpectFromSlot7(
        "ITalvexActuatorDTMAccess", &ITalvexActuatorDTMAccess::UploadDataloggerRequest,
        &ITalvexActuatorDTMAccess::ResetDataloggerRequest, &ITalvexActuatorDTMAccess::UploadEepromRequest,
        &ITalvexActuatorDTMAccess::ViewDataloggerFileRequest,
        &ITalvexActuatorDTMAccess::ViewEepromFileRequest,
        &ITalvexActuatorDTMAccess::RequestDefaultDataloggerFilename,
        &ITalvexActuatorDTMAccess::RequestDefaultEepromFilename,
        &ITalvexActuatorDTMAccess::CancelUploadDatalogger, &ITalvexActuatorDTMAccess::CancelUploadEeprom);
    EXPECT_EQ(SlotOf(&IFdtExplorer::View4), 10u);
}

}  // namespace
