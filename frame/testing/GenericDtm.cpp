/*
 * Gives tests a DTM whose public fields decide whether a callback succeeds, throws, stops half-way
 * or runs a hook. The callbacks that end in Succeed throw a CBaseException as long as `failure`
 * holds a text, and accept otherwise. The bus address that is set with the device type goes into
 * an exported document and can be replaced from an applied one.
 */
#include "frame/testing/GenericDtm.h"

#include <stdexcept>

#include "dtm/documents/DTMParameterDocumentImpl.h"
#include "dtm/documents/DeviceType.h"
#include "frame/testing/TestControl.h"

// The text is made before the hook runs, so what the hook changes in the item does not show in
// this result. The hook is taken out of its member first and may therefore write the item again
// without calling itself.
std::wstring FragileText::WriteToXML() {
    if (broken) throw std::runtime_error("broken");
    const std::wstring text = CStringObject::WriteToXML();
    if (onWritten) std::exchange(onWritten, nullptr)();
    return text;
}

bool CGenericDtm::Succeed() const {
    if (!failure.empty()) throw CBaseException(FormatSourceLocation(), ErrorCode::InternalError, failure);
    return true;
}

bool CGenericDtm::Callback_AcceptDeviceType(CDeviceType& deviceType) {
    return deviceType.GetVerInfo_Name() == deviceTypeName;
}

void CGenericDtm::Callback_SetDeviceType(CDeviceType&) {
    GetFunctionManager()->AddStandardFunction(controlFunction, 10, CTestControl::progId,
                                              FunctionAvailability::Always, true);
    GetFunctionManager()->AddFunctionsElement(plainFunction, L"OK_KEY", FunctionAvailability::Always, false);
    GetPersistenceManager()->AddItem(&first);
    // The flag clears itself, so only one attempt throws: `first` has been added by then, `second`
    // and the bus address have not.
    if (std::exchange(stumbles, false)) throw std::runtime_error("stumbled");
    GetPersistenceManager()->AddItem(&second);
    busInformation.SetBusAddress(1);
}

void CGenericDtm::Callback_FillExportDocument(CDTMParameterDocumentImpl& document) {
    document.SetBusInformation(busInformation);
}

bool CGenericDtm::Callback_ApplyParameterDocument(CDTMParameterDocumentImpl& document) {
    // This comes before Succeed, so the bus information has already been read when a set `failure`
    // makes the callback throw.
    if (movesOnBus) document.ReadBusInformation(busInformation);
    return Succeed();
}

std::wstring CGenericDtm::Callback_GetInformationXML() {
    return information.empty() ? GetSmallDeviceInformation() : information;
}

std::wstring GetSmallDeviceInformation() {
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
