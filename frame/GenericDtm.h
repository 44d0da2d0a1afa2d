#pragma once

#include <functional>
#include <ostream>
#include <stdexcept>
#include <string>
#include <vector>

#include "dtm/Profibus/MasterSlaveBusInfo.h"
#include "dtm/documents/DeviceType.h"
#include "dtm/object/DTMObject.h"
#include "dtm/object/StringObject.h"
#include "frame/Host.h"

// In the names of tests that run with both versions.
inline void PrintTo(FrameVersion version, std::ostream* text) {
    *text << (version == FrameVersion::v1_2 ? "FDT 1.2" : "FDT 1.2.1");
}

// An item of the data set that cannot always be written.
class FragileText : public CStringObject {
public:
    std::wstring WriteToXML() override {
        if (broken) throw std::runtime_error("broken");
        const std::wstring text = CStringObject::WriteToXML();
        if (onWritten) std::exchange(onWritten, nullptr)();
        return text;
    }
    bool broken = false;
    std::function<void()> onWritten;  // before anything else is done
};

// A small DTM on the generic DTM object, for tests: it has one device type, two texts as its data set, a
// place on its bus and two functions.
class CGenericDtm : public CDTMBase {
public:
    static constexpr wchar_t progId[] = L"Test.GenericDtm";
    static constexpr wchar_t deviceTypeName[] = L"Small Device";
    static constexpr wchar_t protocolId[] = L"036D1499-387B-11D4-86E1-00E0987270B9";
    static constexpr LONG controlFunction = 2;  // served by CTestControl
    static constexpr LONG plainFunction = 7;

    std::wstring Callback_GetTag() override { return L"small"; }
    bool Callback_AcceptDeviceType(CDeviceType& deviceType) override {
        return deviceType.GetVerInfo_Name() == deviceTypeName;
    }
    void Callback_SetDeviceType(CDeviceType&) override;
    std::wstring Callback_GetInformationXML() override;
    bool Callback_ExecuteFunction(LONG, const std::wstring&, std::wstring&, bool&) override {
        return Succeed();
    }
    void Callback_FillExportDocument(CDTMParameterDocumentImpl& document) override;
    bool Callback_ApplyParameterDocument(CDTMParameterDocumentImpl& document) override;
    bool Callback_OnCommunicationSet() override { return Succeed(); }
    void Callback_OnDataSetEvent(DataSetEvent event) override { events.push_back(event); }
    bool Callback_SetItem(const std::wstring&, const _variant_t&) override { return Succeed(); }

    std::wstring failure;      // of the next callbacks
    std::wstring information;  // in place of the usual document
    std::vector<DataSetEvent> events;
    FragileText first;
    CStringObject second;
    CMasterSlaveBusInfo busInformation;
    bool movesOnBus = true;  // else it takes parameters, but not the bus information among them

private:
    bool Succeed() const {
        if (!failure.empty()) throw CBaseException(FormatSourceLocation(), ErrorCode::InternalError, failure);
        return true;
    }
};

class CGenericDtmObject : public CDTMObject<CGenericDtm> {
public:
    CGenericDtm& GetDtm() { return dtm_; }

protected:
    ~CGenericDtmObject() = default;
};

// A user interface without a window: it registers with its DTM, with a lock of the data set, and takes
// notifications.
class CTestControl : public CComObjectRoot<IDispatchImpl<IDtmActiveXControl>, IDispatchImpl<IUpdateUI>> {
public:
    static constexpr wchar_t progId[] = L"Test.Control";

    HRESULT Init(BSTR invokeId, BSTR functionCall, IDtm* dtm, VARIANT_BOOL* result) override;
    HRESULT PrepareToRelease(VARIANT_BOOL* result) override;
    HRESULT UpdateUI(LONG kind, VARIANT payload) override;

    std::function<void()> onUpdate;  // in the middle of a notification
    std::vector<std::wstring> updates;

protected:
    ~CTestControl() = default;

private:
    IDTMBaseServicesPtr dtm_;
    _bstr_t invokeId_;
    bool locked_ = false;
};

// A host that can create the two. `dtm` and `control` are those that it has created last.
class GenericDtmHost : public Host {
public:
    explicit GenericDtmHost(FrameVersion version = FrameVersion::v1_2_1);

    HostedDtm& AddRunningDtm();
    std::wstring OpenControl(HostedDtm& hosted);  // its invoke id

    CGenericDtm* dtm = nullptr;  // the host owns it
    _com_ptr_t<CComObject<CTestControl>> control;
};
