// A frame that lets go of the DTM of the actuators in the middle of a call: the DTM refuses or does it, and
// never hangs.

#include <gtest/gtest.h>

#include "frame/FdtDocuments.h"
#include "frame/testing/ActuatorDtmHost.h"
#include "interfaces/ActuatorParameters.h"
#include "interfaces/PlendorSatellite.h"
#include "platform/com/ClassObject.h"
#include "platform/system/Clock.h"
#include "platform/system/Module.h"
#include "platform/system/Text.h"

namespace {

constexpr LONG offline = 1;
using ActuatorParameter::deadband;
constexpr wchar_t harnoth[] = L"Harnoth.UICtrl";

// No object of the DTM's module is left.
bool IsModuleUnused() {
    const HMODULE module = LoadLibraryW(L"Quorvane.dll");
    const auto canUnload = reinterpret_cast<HRESULT (*)()>(GetProcAddress(module, "DllCanUnloadNow"));
    const bool isUnused = canUnload() == S_OK;
    FreeLibrary(module);
    return isUnused;
}

class ActuatorDtmRelease : public testing::Test {
protected:
    // Everything that a frame can try, whatever state the DTM is in.
    void TryToRelease() {
        dtm.preparedToReleaseCommunication = false;
        if (dtm.Ask(&IDtm::PrepareToReleaseCommunication)) {
            host.RunUntil([&] { return dtm.preparedToReleaseCommunication; }, 100);
        }
        dtm.Ask(&IDtm::ReleaseCommunication);
        dtm.Read(&IDtmDocumentation::GetDocumentation, FunctionCallDocument(2));
        if (dtm.Ask(&IDtm::PrepareToRelease)) dtm.Drop();
    }

    // What a frame does with a DTM from one connection to the next. Steps that a DTM on its way out refuses
    // are passed over.
    void WorkWithIt() {
        host.Connect();
        host.WaitForWorker();
        const auto transfer = [&](auto method, const wchar_t* finished) {
            const std::size_t before = host.CallsOf(finished).size();
            if (dtm.Ask(method, L"id", L"FDT")) host.WaitForCall(finished, before + 1);
        };
        const auto edit = [&](const wchar_t* value) {
            dtm.Read(&IParameterAccess::SetEngineeringValue, offline, deadband, value);
        };
        transfer(&IDtmOnlineParameter::UploadRequest, L"OnUploadFinished");
        host.channel->onRequest = [](DeviceRequest& request) { request.errorCode = L"00A0"; };
        transfer(&IDtmOnlineParameter::UploadRequest, L"OnUploadFinished");
        host.channel->onRequest = nullptr;
        edit(L"4.1");
        transfer(&IDtmOnlineParameter::DownloadRequest, L"OnDownloadFinished");
        edit(L"4.2");
        dtm.Ask(&IParameterAccess::ManageEditSession, offline, 2, L"");
        host.WaitForWorker();
        if (const auto services = dtm.As<IDTMBaseServices>()) {
            VARIANT_BOOL isTaken = VARIANT_FALSE;
            services->SetItem(_bstr_t(L"PrintRequest").GetBSTR(), _variant_t(L"2"), &isTaken);
            host.RunFor(20);
        }
        dtm.Read(&IDtmDocumentation::GetDocumentation, FunctionCallDocument(3));
        dtm.Ask(&IMethodInteraction::QueueMethodRequest, harnoth, L"method_set_calibrate");
        host.RunFor(20);
        dtm.ReleaseCommunication();
        dtm.Ask(&IMethodInteraction::CancelMethod, L"");  // it may run without a connection, too
        edit(L"4.3");
        dtm.Ask(&IParameterAccess::ManageEditSession, offline, 2, L"");
    }

    // In the end each DTM can be released as it should be, as soon as it is done with what it was asked for
    // before.
    void ExpectGone() {
        dtm.ReleaseCommunication();
        EXPECT_TRUE(host.RunUntil([&] { return !dtm.As<IDtm>() || dtm.Release(); }));
        control = nullptr;
        EXPECT_TRUE(host.RunUntil(IsModuleUnused, 2000));
        EXPECT_EQ(dtm.lockCount, 0);
    }

    ActuatorDtmHost host;
    HostedDtm& dtm = host.dtm;
    ActuatorDtmHost::Control control = host.Open(1001, harnoth);
};

// Which call, and the how many-th of the session; 0 for each one.
using Moment = std::pair<const wchar_t*, int>;

class ActuatorDtmReleaseInCall : public ActuatorDtmRelease, public testing::WithParamInterface<Moment> {};

}  // namespace

TEST_P(ActuatorDtmReleaseInCall, IsRefusedOrDone) {
    const auto [method, number] = GetParam();
    int count = 0;
    const auto answerDialog = [](FrameCall& call) {
        call.text =
            L"<FDT xmlns='x-schema:FDTUserMessageSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
            L"<FDTUserMessage resultMessage='buttonOk'/></FDT>";
    };
    host.OnCall(L"UserDialog", answerDialog);
    host.OnCall(method, [&](FrameCall& call) {
        ++count;
        if (number == 0 || count == number) TryToRelease();
        if (call.method == L"UserDialog") answerDialog(call);
    });
    const DWORD start = GetTickCount();
    WorkWithIt();
    WorkWithIt();
    dtm.Release();
    host.OnCall(method, nullptr);
    EXPECT_GE(count, number) << "the call has not come";
    ExpectGone();
    EXPECT_LT(GetTickCount() - start, 15000u);
}

INSTANTIATE_TEST_SUITE_P(
    Calls, ActuatorDtmReleaseInCall,
    testing::Values(Moment{L"OnErrorMessage", 0}, Moment{L"OnErrorMessage", 1}, Moment{L"OnErrorMessage", 5},
                    Moment{L"OnPrint", 1}, Moment{L"OnPrint", 2}, Moment{L"OnProgress", 1},
                    Moment{L"OnProgress", 50}, Moment{L"OnProgress", 150}, Moment{L"OnUploadFinished", 1},
                    Moment{L"OnUploadFinished", 2}, Moment{L"OnDownloadFinished", 1},
                    Moment{L"OnFunctionChanged", 1}, Moment{L"OnFunctionChanged", 2},
                    Moment{L"OnFunctionChanged", 4}, Moment{L"UserDialog", 1}, Moment{L"UserDialog", 2},
                    Moment{L"LockDataSet", 0}, Moment{L"LockDataSet", 3}, Moment{L"LockDataSet", 5},
                    Moment{L"UnlockDataSet", 1}, Moment{L"UnlockDataSet", 4}, Moment{L"SaveRequest", 0},
                    Moment{L"SaveRequest", 3}, Moment{L"SaveRequest", 5},
                    Moment{L"CloseActiveXControlRequest", 1}, Moment{L"OnPreparedToReleaseCommunication", 1},
                    Moment{L"OnPreparedToReleaseCommunication", 2}),
    [](const auto& test) { return ToUtf8(test.param.first) + std::to_string(test.param.second); });

TEST_F(ActuatorDtmRelease, GoesOnWhileTheCommunicationIsReleased) {
    ASSERT_TRUE(host.Connect());
    ASSERT_TRUE(host.WaitForWorker());
    ASSERT_TRUE(dtm.Ask(&IDtmOnlineParameter::UploadRequest, L"up", L"FDT"));
    EXPECT_TRUE(dtm.Ask(&IDtm::PrepareToReleaseCommunication));
    EXPECT_TRUE(dtm.Ask(&IDtm::PrepareToReleaseCommunication)) << "which starts nothing";
    EXPECT_FALSE(dtm.Ask(&IMethodInteraction::QueueMethodRequest, harnoth, L"method_set_calibrate"));
    EXPECT_TRUE(dtm.Ask(&IParameterAccess::ManageEditSession, offline, 2, L""));
    ASSERT_TRUE(host.WaitForCall(L"OnPreparedToReleaseCommunication"));
    EXPECT_EQ(host.CallsOf(L"OnUploadFinished").at(0).arguments[1], L"1");
    host.RunFor(50);
    EXPECT_EQ(host.CallsOf(L"OnPreparedToReleaseCommunication").size(), 1u);
    EXPECT_TRUE(dtm.Ask(&IDtm::ReleaseCommunication));

    // A frame that does not wait for it keeps its channel until then, and the DTM.
    ASSERT_TRUE(host.Connect());
    EXPECT_TRUE(dtm.Ask(&IDtm::PrepareToReleaseCommunication));
    EXPECT_FALSE(dtm.Ask(&IDtm::ReleaseCommunication));
    EXPECT_FALSE(host.Connect());
    EXPECT_FALSE(dtm.Ask(&IDtm::PrepareToRelease));
    ASSERT_TRUE(host.WaitForCall(L"OnPreparedToReleaseCommunication", 2));
    EXPECT_TRUE(dtm.Ask(&IDtm::ReleaseCommunication));
    EXPECT_EQ(host.channel->GetConnectionCount(), 0u);
    ASSERT_TRUE(host.Connect());
    EXPECT_TRUE(host.WaitForWorker());
    ExpectGone();
}

// An actuator has few connections, and this one takes longer to connect than the DTM waits.
TEST_F(ActuatorDtmRelease, LeavesNoConnectionThatComesUpMeanwhile) {
    DWORD delay = 7000;
    host.channel->onRequest = [&](DeviceRequest& request) { request.delay = std::exchange(delay, 0); };
    ASSERT_TRUE(host.Connect());
    ASSERT_TRUE(host.RunUntil([&] { return !host.CallsOf(L"OnErrorMessage").empty(); }, 10000));
    EXPECT_EQ(host.channel->GetConnectionCount(), 1u);
    EXPECT_TRUE(dtm.ReleaseCommunication());
    EXPECT_EQ(host.channel->GetConnectionCount(), 0u);
    ExpectGone();
}

TEST_F(ActuatorDtmRelease, CancelsAMethodThatWaitsForItsUser) {
    ASSERT_TRUE(host.Connect());
    for (int i = 0; i < 3; ++i) {
        dtm.Ask(&IMethodInteraction::QueueMethodRequest, harnoth, L"method_set_calibrate");
    }
    host.RunFor(50);
    EXPECT_TRUE(dtm.ReleaseCommunication());

    // One that was started without a connection ends with the DTM.
    EXPECT_TRUE(dtm.Ask(&IParameterAccess::ManageEditSession, offline, 2, L""));
    dtm.Ask(&IMethodInteraction::QueueMethodRequest, harnoth, L"method_set_calibrate");
    host.RunFor(50);
    EXPECT_TRUE(dtm.Release());
    ExpectGone();
}

// The worker's call lies below that of another thread, so nothing tells that the wait is in vain.
TEST_F(ActuatorDtmRelease, GivesUpWaitingForAWorkerThatWaitsForTheFrame) {
    const std::wstring page = dtm.SystemTag() + L"#2";
    ASSERT_TRUE(dtm.FindControl(page));
    dtm.Read(&IParameterAccess::SetEngineeringValue, offline, deadband, L"4.1");
    bool isRefused = false;
    host.OnCall(L"CloseActiveXControlRequest", [&](FrameCall& call) {
        host.OnCall(L"CloseActiveXControlRequest", nullptr);
        isRefused = !dtm.Ask(&IDtm::PrepareToRelease);
        call.accepted = false;
    });
    host.OnCall(L"LockDataSet", [&](FrameCall&) {
        host.OnCall(L"LockDataSet", nullptr);
        dtm.As<IDTMBaseServices>()->CloseRequest(_bstr_t(page).GetBSTR());
        host.RunUntil([&] { return isRefused; }, 10000);
    });
    ASSERT_TRUE(dtm.Ask(&IParameterAccess::ManageEditSession, offline, 2, L""));
    ASSERT_TRUE(host.RunUntil([&] { return isRefused; }, 10000));
    EXPECT_TRUE(host.WaitForWorker()) << "the DTM works on";
    EXPECT_TRUE(dtm.Release());
    ExpectGone();
}
