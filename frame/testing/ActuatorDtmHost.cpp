#include "frame/testing/ActuatorDtmHost.h"

#include <gtest/gtest.h>

#include "frame/FdtDocuments.h"
#include "interfaces/PlendorSatellite.h"
#include "interfaces/Quorvane.h"
#include "interfaces/UINotifications.h"
#include "platform/com/ClassObject.h"
#include "platform/system/Module.h"

namespace {

constexpr wchar_t deviceType[] = L"TALVEX DP_V1 Device";
constexpr LONG observeFunction = 1000;
constexpr wchar_t watcherId[] = L"Vintrel.UICtrl";

const wchar_t* InstallModule() {
    const std::wstring program = GetModuleFileNameW(nullptr);
    SetSystemDirectory(program.substr(0, program.rfind(L'\\')));
    EXPECT_EQ(RegisterModule(L"Quorvane.dll"), S_OK);
    return dtmCoreProgId;
}

}  // namespace

ActuatorDtmHost::ActuatorDtmHost() : dtm(AddDtm(InstallModule())) {
    onCallWithLock = [](const FrameCall& call) { ADD_FAILURE() << call.method << " came with a lock held"; };
    channel->actuator.busAddress = 1;  // where a new DTM looks for it
    channel->actuator.SetType(8);
    channel->actuator.SetCard("VORT 1.23");
    EXPECT_TRUE(dtm.Enter());
    EXPECT_TRUE(dtm.Start(dtm.FindDeviceType(deviceType)));
    watcher_ = Open(observeFunction, watcherId);
}

bool ActuatorDtmHost::Load() {
    if (!dtm.Load()) return false;
    watcher_ = Open(observeFunction, watcherId);
    return true;
}

ActuatorDtmHost::Control ActuatorDtmHost::Open(LONG functionId, const std::wstring& controlId,
                                               bool locksDataSet) {
    Control control;
    CComObject<CTestControl>::CreateInstance(control);
    control->controlId = controlId;
    control->locksDataSet = locksDataSet;
    const std::wstring functionCall = FunctionCallDocument(functionId);
    Offer(dtm.Read(&IDtmActiveXInformation::GetActiveXProgId, functionCall),
          [control]() -> IUnknownPtr { return control->GetUnknown(); });
    EXPECT_NE(dtm.OpenControl(functionCall), L"");
    return control;
}

// A method that does not exist ends as soon as it has its turn.
bool ActuatorDtmHost::WaitForWorker(DWORD milliseconds) {
    const std::size_t before = watcher_->CountUpdates(UI_NOTIFY_METHOD_END, L"");
    return dtm.Ask(&IMethodInteraction::QueueMethodRequest, watcherId, L"none") &&
           RunUntil([&] { return watcher_->CountUpdates(UI_NOTIFY_METHOD_END, L"") > before; }, milliseconds);
}
