#pragma once

#include <functional>

#include "DeviceModel/Profibus/ProfibusDeviceModel.h"
#include "dtm/Profibus/ProfibusPAUtilities.h"
#include "dtm/object/DTMObject.h"
#include "dtm/runtime/WorkerQueue.h"
#include "frame/testing/SmallDeviceDescription.h"

// A small DTM with a device model, for tests. It talks to its device on a worker thread of its own.
class CModelDtm : public CDTMBase {
public:
    static constexpr wchar_t progId[] = L"Test.ModelDtm";
    static constexpr wchar_t deviceTypeName[] = L"Small Device";
    static constexpr LONG controlFunction = 2;  // served by CTestControl

    ~CModelDtm() override { worker_.Stop(true); }

    // Each is accepted and carried out on the worker, which then tells the frame and the user interfaces.
    bool RequestUpload(const std::wstring& invokeId);
    bool RequestDownload(const std::wstring& invokeId);
    bool RequestWork(std::function<void()> work);

    bool Callback_AcceptDeviceType(CDeviceType&) override { return true; }
    void Callback_SetDeviceType(CDeviceType& deviceType) override;
    std::wstring Callback_GetInformationXML() override;
    std::wstring Callback_GetTag() override { return L"model"; }
    bool Callback_OnCommunicationSet() override;
    bool Callback_PrepareToReleaseCommunication(bool& signalsLater) override;

    SmallDeviceDescription description;
    // Tests may put another one in its place before the DTM takes its device type.
    std::unique_ptr<CProfibusDeviceModel> model = std::make_unique<CProfibusDeviceModel>(description);

private:
    void Upload(const std::wstring& invokeId);
    void Download(const std::wstring& invokeId);

    CCommunicationProvider provider_;
    CDPV1AccessSynchron access_;
    CProfibusPAUtilities device_;
    Threading::CWorkerQueue<std::function<void()>> worker_;
};

class CModelDtmObject : public CDTMObject<CModelDtm> {
public:
    CModelDtm& GetDtm() { return dtm_; }

protected:
    ~CModelDtmObject() = default;
};
