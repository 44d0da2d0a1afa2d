#pragma once

#include <functional>
#include <string>
#include <vector>

#include "dtm/Profibus/MasterSlaveBusInfo.h"
#include "dtm/object/DTMObject.h"
#include "dtm/object/StringObject.h"

// An item of the data set that cannot always be written.
class FragileText : public CStringObject {
public:
    std::wstring WriteToXML() override;

    bool broken = false;
    std::function<void()> onWritten;  // once, before anything else is done
};

// What a DTM of the tests tells of itself: one device type, on PROFIBUS.
std::wstring GetSmallDeviceInformation();

// A small DTM on the generic DTM object, for tests: it has one device type, two texts as its data set, a
// place on PROFIBUS and two functions.
class CGenericDtm : public CDTMBase {
public:
    static constexpr wchar_t progId[] = L"Test.GenericDtm";
    static constexpr wchar_t deviceTypeName[] = L"Small Device";
    static constexpr LONG controlFunction = 2;  // served by CTestControl
    static constexpr LONG plainFunction = 7;

    std::wstring Callback_GetTag() override { return L"small"; }
    bool Callback_AcceptDeviceType(CDeviceType& deviceType) override;
    void Callback_SetDeviceType(CDeviceType&) override;
    std::wstring Callback_GetInformationXML() override;
    bool Callback_ExecuteFunction(LONG, const std::wstring&, std::wstring&, bool&) override {
        return Succeed();
    }
    void Callback_FillExportDocument(CDTMParameterDocumentImpl& document) override;
    bool Callback_ApplyParameterDocument(CDTMParameterDocumentImpl& document) override;
    bool Callback_OnCommunicationSet() override { return Succeed(); }
    bool Callback_PrepareToRelease() override {
        if (onRelease) onRelease();
        return true;
    }
    void Callback_OnDataSetEvent(DataSetEvent event) override { events.push_back(event); }
    bool Callback_SetItem(const std::wstring&, const _variant_t&) override { return Succeed(); }

    std::wstring failure;      // of the next callbacks
    std::wstring information;  // in place of the usual document
    std::vector<DataSetEvent> events;
    bool stumbles = false;            // in the middle of taking its device type
    std::function<void()> onRelease;  // where other DTMs wait for their worker
    FragileText first;
    CStringObject second;
    CMasterSlaveBusInfo busInformation;
    bool movesOnBus = true;  // else it takes parameters, but not the bus information among them

private:
    bool Succeed() const;
};

class CGenericDtmObject : public CDTMObject<CGenericDtm> {
public:
    CGenericDtm& GetDtm() { return dtm_; }

protected:
    ~CGenericDtmObject() = default;
};
