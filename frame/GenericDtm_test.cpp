/*
 * Gives a small DTM, its control and their host the behaviour that tests rely on. AddRunningDtm
 * creates the DTM through its ProgID, enters and starts it; taking on the device type registers
 * its functions and data items. A control registers with the DTM in Init and unregisters in
 * PrepareToRelease. The host notes the latest of each, so that a test can reach into them.
 */
#include "frame/GenericDtm.h"

#include <gtest/gtest.h>

#include "dtm/documents/DTMParameterDocumentImpl.h"
#include "frame/FdtDocuments.h"
#include "platform/system/Module.h"

void CGenericDtm::Callback_SetDeviceType(CDeviceType&) {
    GetFunctionManager()->AddStandardFunction(controlFunction, 10, CTestControl::progId,
                                              FunctionAvailability::Always, true);
    GetFunctionManager()->AddFunctionsElement(plainFunction, L"OK_KEY", FunctionAvailability::Always, false);
    GetPersistenceManager()->AddItem(&first);
    GetPersistenceManager()->AddItem(&second);
    busInformation.SetBusAddress(1);
}

void CGenericDtm::Callback_FillExportDocument(CDTMParameterDocumentImpl& document) {
    document.SetBusInformation(busInformation);
}

bool CGenericDtm::Callback_ApplyParameterDocument(CDTMParameterDocumentImpl& document) {
    if (movesOnBus) document.ReadBusInformation(busInformation);
    // A set `failure` throws only after the bus information was read, so the new values stay in
    // `busInformation`.
    return Succeed();
}

std::wstring CGenericDtm::Callback_GetInformationXML() {
    if (!information.empty()) return information;
    // The device type's name has to equal `deviceTypeName`, by which Callback_AcceptDeviceType
    // knows it.
    return LR"(<?xml version='1.0'?>
<FDT xmlns='x-schema:DTMInformationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><DtmInfo>
  <FDTVersion major='1' minor='2'/>
  <fdt:VersionInformation name='Small' vendor='V' version='1' date='2026-01-31'/>
  <DtmDeviceTypes><fdt:DtmDeviceType>
    <fdt:VersionInformation name='Small Device' vendor='V' version='1' date='2026-01-31'/>
    <fdt:BusCategories><fdt:BusCategory busCategory='036D1499-387B-11D4-86E1-00E0987270B9'>
      <fdt:CommunicationTypeEntry communicationType='required'/>
    </fdt:BusCategory></fdt:BusCategories>
  </fdt:DtmDeviceType></DtmDeviceTypes>
</DtmInfo></FDT>)";
}

HRESULT CTestControl::Init(BSTR invokeId, BSTR, IDtm* dtm, VARIANT_BOOL* result) {
    dtm_ = dtm;
    invokeId_ = invokeId;
    VARIANT_BOOL locked = VARIANT_FALSE;
    dtm_->RegisterActiveXControl(_bstr_t(progId).GetBSTR(), invokeId, this, VARIANT_TRUE, &locked);
    // A refused lock does not fail Init; it is remembered, so that PrepareToRelease can tell the
    // DTM whether this control had one.
    locked_ = locked == VARIANT_TRUE;
    *result = VARIANT_TRUE;
    return S_OK;
}

HRESULT CTestControl::PrepareToRelease(VARIANT_BOOL* result) {
    // Moving the pointer out first leaves `dtm_` empty, so a second call does not unregister
    // again.
    if (const IDTMBaseServicesPtr dtm = std::move(dtm_)) {
        dtm->UnregisterActiveXControl(invokeId_.GetBSTR(), ToVariantBool(locked_), result);
    }
    *result = VARIANT_TRUE;
    return S_OK;
}

HRESULT CTestControl::UpdateUI(LONG, VARIANT payload) {
    updates.emplace_back(BstrView(payload.bstrVal));
    // The hook is taken out before it runs, so it runs once, even if it causes another
    // notification.
    if (onUpdate) std::exchange(onUpdate, nullptr)();
    return S_OK;
}

GenericDtmHost::GenericDtmHost(FrameVersion version) : Host(version) {
    const std::wstring program = GetModuleFileNameW(nullptr);
    // For C:\bin\tests.exe this is C:\bin.
    SetSystemDirectory(program.substr(0, program.rfind(L'\\')));
    Offer(CGenericDtm::progId, [this]() -> IUnknownPtr {
        _com_ptr_t<CComObject<CGenericDtmObject>> object;
        if (FAILED(CComObject<CGenericDtmObject>::CreateInstance(object))) return nullptr;
        // This pointer holds no reference: it is good only while somebody else keeps the object.
        dtm = &object->GetDtm();
        return object->GetUnknown();
    });
    Offer(CTestControl::progId, [this]() -> IUnknownPtr {
        CComObject<CTestControl>::CreateInstance(control);
        return control->GetUnknown();
    });
}

HostedDtm& GenericDtmHost::AddRunningDtm() {
    HostedDtm& hosted = AddDtm(CGenericDtm::progId);
    EXPECT_TRUE(hosted.Enter());
    EXPECT_TRUE(hosted.Start(hosted.FindDeviceType(CGenericDtm::deviceTypeName)));
    return hosted;
}

std::wstring GenericDtmHost::OpenControl(HostedDtm& hosted) {
    const std::wstring invokeId = hosted.OpenControl(FunctionCallDocument(CGenericDtm::controlFunction));
    EXPECT_NE(invokeId, L"");
    return invokeId;
}
