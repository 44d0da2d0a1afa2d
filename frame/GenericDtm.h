#pragma once

#include "dtm/documents/DeviceType.h"
#include "dtm/object/DTMObject.h"
#include "dtm/object/StringObject.h"
#include "frame/Host.h"

// A small DTM on the generic DTM object, for tests: it has one device type, two texts as its data set and a
// few functions.
class CGenericDtm : public CDTMBase {
public:
    static constexpr wchar_t progId[] = L"Test.GenericDtm";
    static constexpr wchar_t deviceTypeName[] = L"Small Device";
    static constexpr wchar_t protocolId[] = L"036D1499-387B-11D4-86E1-00E0987270B9";

    std::wstring Callback_GetTag() override { return L"small"; }
    bool Callback_AcceptDeviceType(CDeviceType& deviceType) override {
        return deviceType.GetVerInfo_Name() == deviceTypeName;
    }
    void Callback_SetDeviceType(CDeviceType&) override {
        GetFunctionManager()->AddStandardFunction(2, 10, L"Test.Control", FunctionAvailability::Always, true);
        GetFunctionManager()->AddFunctionsElement(7, L"OK_KEY", FunctionAvailability::Always, false);
        GetPersistenceManager()->AddItem(&first);
        GetPersistenceManager()->AddItem(&second);
    }
    std::wstring Callback_GetInformationXML() override {
        return L"<?xml version='1.0'?><FDT xmlns='x-schema:DTMInformationSchema.xml' "
               L"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><DtmInfo><FDTVersion major='1' minor='2'/>"
               L"<fdt:VersionInformation name='Small' vendor='V' version='1' "
               L"date='2026-01-31'/><DtmDeviceTypes>"
               L"<fdt:DtmDeviceType><fdt:VersionInformation name='Small Device' vendor='V' version='1' "
               L"date='2026-01-31'/><fdt:BusCategories><fdt:BusCategory busCategory='" +
               std::wstring(protocolId) +
               L"'><fdt:CommunicationTypeEntry "
               L"communicationType='required'/></fdt:BusCategory></fdt:BusCategories>"
               L"</fdt:DtmDeviceType></DtmDeviceTypes></DtmInfo></FDT>";
    }

    CStringObject first;
    CStringObject second;
};

class CGenericDtmObject : public CDTMObject<CGenericDtm> {
public:
    CGenericDtm& GetDtm() { return dtm_; }

protected:
    ~CGenericDtmObject() = default;
};

// A host that can create the small DTM; `dtm` is the one that it has created last, which the host owns.
class GenericDtmHost : public Host {
public:
    explicit GenericDtmHost(FrameVersion version);

    HostedDtm& AddRunningDtm();

    CGenericDtm* dtm = nullptr;
};
