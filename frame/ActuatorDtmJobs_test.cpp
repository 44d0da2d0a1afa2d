// What the DTM of the actuators does on its worker, as the frame and the user interfaces see it.

#include <chrono>
#include <filesystem>
#include <gmock/gmock.h>

#include "frame/FdtDocuments.h"
#include "frame/testing/ActuatorDtmHost.h"
#include "interfaces/ActuatorParameters.h"
#include "interfaces/PlendorSatellite.h"
#include "interfaces/Quorvane.h"
#include "interfaces/UINotifications.h"
#include "platform/system/File.h"
#include "platform/system/FormatText.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Pair;
using testing::SizeIs;
using Bytes = Actuator::Bytes;
using Kind = DeviceRequest::Kind;

constexpr LONG offline = 1;
constexpr LONG online = 2;
using ActuatorParameter::deadband;  // 0.1 percent in the first byte of record 3
constexpr int inTheMiddle = 20;     // of a transfer's requests
constexpr wchar_t calibrate[] = L"method_set_calibrate";
constexpr wchar_t harnoth[] = L"Harnoth.UICtrl";
constexpr wchar_t datalogger[] = L"PemrithExtract.UICtrl.Upload";
constexpr wchar_t eeprom[] = L"Simbrel.UICtrl.Upload";

class ActuatorDtmJobs : public testing::Test {
protected:
    ActuatorDtmJobs() {
        actuator.SetRecord(0, 3, Bytes{32});
        host.channel->onRequest = [this](DeviceRequest& request) {
            if (request.kind == Kind::Write) writes.push_back(request.index);
            if (onRequest) onRequest(request);
        };
    }
    void Connect() {
        ASSERT_TRUE(host.Connect());
        ASSERT_TRUE(host.WaitForWorker());
        control->allUpdates.clear();
        host.ForgetCalls();
    }

    bool RequestUpload(const wchar_t* id) { return dtm.Ask(&IDtmOnlineParameter::UploadRequest, id, L"FDT"); }
    bool RequestDownload(const wchar_t* id) {
        return dtm.Ask(&IDtmOnlineParameter::DownloadRequest, id, L"FDT");
    }
    // The invoke ids of the transfers that the frame has heard the end of, each with its success.
    std::vector<std::wstring> Ends() {
        std::vector<std::wstring> ends;
        for (const FrameCall& call : host.Calls()) {
            if (call.method == L"OnUploadFinished" || call.method == L"OnDownloadFinished")
                ends.push_back(call.arguments[0] + L" " + call.arguments[1]);
        }
        return ends;
    }
    std::vector<std::wstring> Errors() {
        std::vector<std::wstring> errors;
        for (const FrameCall& call : host.CallsOf(L"OnErrorMessage")) errors.push_back(call.arguments[1]);
        return errors;
    }

    // The new values that the frame's audit trail has.
    std::vector<std::wstring> AuditedEdits() {
        const std::wstring begin = L"<ChangedTo><AuditTrailVariable fdt:display=\"";
        std::vector<std::wstring> values;
        for (const FrameCall& call : host.CallsOf(L"OnAuditTrailEvent")) {
            const std::wstring& event = call.arguments[1];
            const std::size_t place = event.find(begin);
            if (place == event.npos) continue;
            const std::size_t value = place + begin.size();
            values.push_back(event.substr(value, event.find(L'"', value) - value));
        }
        return values;
    }

    std::wstring Value(LONG dataSet) {
        LONG type = 0;
        _bstr_t description;
        dtm.As<IParameterAccess>()->GetParameterDescription(dataSet, deadband, &type,
                                                            description.GetAddress());
        const std::wstring text = description.str();
        const std::size_t begin = text.find(L" value=\"") + 8;
        return text.substr(begin, text.find(L'"', begin) - begin);
    }
    void Edit(const wchar_t* value) {
        EXPECT_EQ(dtm.Read(&IParameterAccess::SetEngineeringValue, offline, deadband, value), L"");
    }
    bool Session(LONG dataSet, LONG code, const wchar_t* text = L"") {
        return dtm.Ask(&IParameterAccess::ManageEditSession, dataSet, code, text);
    }

    // Where the actuator is, and the frame tells the DTM that it is.
    void SetAddress(int address) {
        std::wstring document = dtm.Read(&IDtmParameter::GetParameters, L"FDT");
        const std::size_t begin = document.find(L"busAddress=\"") + 12;
        document.replace(begin, document.find(L'"', begin) - begin, std::to_wstring(address));
        EXPECT_TRUE(dtm.Ask(&IDtmParameter::SetParameters, L"FDT", document));
        actuator.busAddress = static_cast<BYTE>(address);
    }
    // That are offered only once the actuator is known.
    bool HasActuatorFunctions() {
        return std::ranges::count_if(dtm.GetFunctions(), [](const DtmFunction& function) {
                   return function.isEnabled && function.id >= 1002 && function.id <= 1004;
               }) == 3;
    }

    // The worker waits for its user from now on.
    void StartMethod() {
        ASSERT_TRUE(dtm.Ask(&IMethodInteraction::QueueMethodRequest, harnoth, calibrate));
        ASSERT_TRUE(host.RunUntil([&] {
            return std::ranges::any_of(control->allUpdates, [](const auto& update) {
                return update.first == UI_NOTIFY_METHOD_PAGE;
            });
        }));
    }

    ActuatorDtmHost host;
    HostedDtm& dtm = host.dtm;
    Actuator& actuator = host.channel->actuator;
    ActuatorDtmHost::Control control = host.Open(1001, harnoth);
    std::function<void(DeviceRequest&)> onRequest;
    std::vector<int> writes;
};

}  // namespace

// --- The connected actuator ---

TEST_F(ActuatorDtmJobs, ChecksTheActuatorWhenItIsConnected) {
    ASSERT_TRUE(host.Connect());
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_THAT(control->allUpdates, Contains(Pair(UI_NOTIFY_IDENTITY_CHECK_START, L"")));
    EXPECT_THAT(control->allUpdates, Contains(Pair(UI_NOTIFY_IDENTITY_CHECK_END, L"1")));
    EXPECT_THAT(host.CallsOf(L"OnFunctionChanged"), testing::Not(IsEmpty()));
    EXPECT_THAT(host.CallsOf(L"UserDialog"), IsEmpty());
    EXPECT_EQ(host.channel->GetConnectionCount(), 1u);

    ASSERT_TRUE(dtm.ReleaseCommunication());
    EXPECT_EQ(host.channel->GetConnectionCount(), 0u);
    actuator.SetCard("VORT 1.42");
    ASSERT_TRUE(host.Connect());
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_THAT(control->allUpdates, Contains(Pair(UI_NOTIFY_IDENTITY_CHECK_END, L"2")));
    EXPECT_THAT(host.CallsOf(L"UserDialog"), SizeIs(1));
    EXPECT_EQ(host.channel->GetConnectionCount(), 0u);
}

// It comes to the pages' questions at about that time, and wants to connect by itself.
TEST_F(ActuatorDtmJobs, IsConnectedWhileItsWorkerIsBusy) {
    const auto pages = dtm.As<IParameterAccess>();
    for (int i = 0; i < 200; ++i) {
        ASSERT_TRUE(Session(offline, 2));
        control->allUpdates.clear();
        StartMethod();
        for (LONG id = 39; id < 80; ++id) {
            pages->RequestParameterRead(online, _bstr_t(harnoth).GetBSTR(), id, VARIANT_FALSE);
        }
        EXPECT_TRUE(dtm.Ask(&IMethodInteraction::CancelMethod, L""));
        const auto moment = std::chrono::steady_clock::now() + std::chrono::nanoseconds(100 * i);
        while (std::chrono::steady_clock::now() < moment) {
        }
        ASSERT_TRUE(host.Connect()) << i;
        ASSERT_TRUE(dtm.ReleaseCommunication());
    }
}

TEST_F(ActuatorDtmJobs, RunsNoMethodOnAnActuatorThatItHasRefused) {
    actuator.SetCard("VORT 1.42");
    Connect();
    EXPECT_TRUE(dtm.Ask(&IMethodInteraction::QueueMethodRequest, harnoth, calibrate));
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_EQ(control->CountUpdates(UI_NOTIFY_METHOD_END, L""), 1u);
    EXPECT_THAT(Errors(), ElementsAre(L"The connected device could not be identified."));
    EXPECT_THAT(writes, IsEmpty());
    // Without the actuator it can do no harm.
    ASSERT_TRUE(dtm.ReleaseCommunication());
    EXPECT_TRUE(Session(offline, 2));
    StartMethod();
}

TEST_F(ActuatorDtmJobs, MakesNoFileOfAnActuatorThatItHasRefused) {
    actuator.SetCard("VORT 1.42");
    actuator.SetTag("Valve 13");
    Connect();
    const auto page = host.Open(1004, eeprom);
    EXPECT_TRUE(dtm.Ask(&ITalvexActuatorDTMAccess::RequestDefaultEepromFilename));
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_EQ(page->CountUpdates(UI_NOTIFY_EEPROM_DEFAULT_NAME, L"Actuator EEPROM File"), 1u);
    EXPECT_TRUE(dtm.Ask(&ITalvexActuatorDTMAccess::UploadEepromRequest, L"C:\\tmp\\refused.ucf"));
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_EQ(page->CountUpdates(UI_NOTIFY_EEPROM_UPLOAD_FAILED, L"C:\\tmp\\refused.ucf"), 1u);
    EXPECT_EQ(host.channel->GetConnectionCount(), 0u);
}

TEST_F(ActuatorDtmJobs, CatchesUpTheCheckOfAnActuatorThatHadNoPower) {
    onRequest = [](DeviceRequest& request) { request.errorCode = L"00A0"; };
    Connect();
    onRequest = nullptr;
    EXPECT_FALSE(HasActuatorFunctions());
    EXPECT_TRUE(RequestUpload(L"first"));
    ASSERT_TRUE(host.WaitForWorker());
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_TRUE(HasActuatorFunctions());
}

// Nobody is at the address that the project has.
TEST_F(ActuatorDtmJobs, ChecksTheActuatorAtACorrectedAddress) {
    actuator.busAddress = 17;
    onRequest = [&, isCorrected = false](DeviceRequest&) mutable {
        if (!std::exchange(isCorrected, true)) SetAddress(17);
    };
    ASSERT_TRUE(host.Connect());
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_TRUE(HasActuatorFunctions());
    EXPECT_THAT(host.CallsOf(L"UserDialog"), IsEmpty()) << "nothing is said of the old one";
}

TEST_F(ActuatorDtmJobs, GivesAnOldAddressUpWhereNobodyAnswers) {
    Connect();
    host.channel->AbortConnections();
    actuator.busAddress = 17;
    // Before the upload tries to connect.
    host.OnCall(L"OnProgress", [this](FrameCall&) {
        host.OnCall(L"OnProgress", nullptr);
        SetAddress(17);
    });
    EXPECT_TRUE(RequestUpload(L"up"));
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_THAT(Ends(), ElementsAre(L"up 0"));
    EXPECT_EQ(host.channel->GetConnectionCount(), 1u) << "at the new one";
}

TEST_F(ActuatorDtmJobs, ChecksANewAddressOnce) {
    onRequest = [](DeviceRequest& request) { request.errorCode = L"00A0"; };
    Connect();
    onRequest = nullptr;
    host.OnCall(L"OnUploadFinished", [this](FrameCall&) {
        SetAddress(17);
        actuator.SetCard("VORT 1.42");  // another actuator
    });
    EXPECT_TRUE(RequestUpload(L"up"));
    ASSERT_TRUE(host.WaitForWorker());
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_THAT(host.CallsOf(L"UserDialog"), SizeIs(1));
}

// What was meant for the one at the old address goes nowhere.
TEST_F(ActuatorDtmJobs, FollowsTheAddressThatTheFrameSets) {
    const auto open = [&] {
        dtm.As<IEnhancedDTMAccess>()->RequestWriteParameterList(
            online, _bstr_t(harnoth).GetBSTR(),
            _bstr_t(L"<List><Parameter id='30' engineeringValue='4'/></List>").GetBSTR(), VARIANT_TRUE);
    };
    Connect();
    StartMethod();
    writes.clear();
    open();
    EXPECT_TRUE(RequestDownload(L"waiting"));
    SetAddress(17);
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_THAT(writes, IsEmpty());
    EXPECT_EQ(control->CountUpdates(UI_NOTIFY_WRITE_LIST_FAILED, harnoth), 1u);
    EXPECT_THAT(Ends(), ElementsAre(L"waiting 0"));
    EXPECT_EQ(host.channel->GetConnectionCount(), 1u);
    open();
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_THAT(writes, ElementsAre(26));

    // Nor does the data set get the values of another valve.
    host.ForgetCalls();
    Edit(L"4.1");
    onRequest = [&, count = 0](DeviceRequest&) mutable {
        if (++count == inTheMiddle) SetAddress(18);
    };
    EXPECT_TRUE(RequestUpload(L"running"));
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_THAT(Ends(), ElementsAre(L"running 0"));
    EXPECT_EQ(Value(offline), L"4.1");
}

// --- Transfers ---

TEST_F(ActuatorDtmJobs, TellsTheEndOfEachTransferWithItsOwnId) {
    Connect();
    EXPECT_TRUE(RequestUpload(L"up"));
    EXPECT_FALSE(RequestUpload(L"second")) << "one at a time";
    EXPECT_TRUE(RequestDownload(L"down"));
    EXPECT_FALSE(RequestDownload(L"second"));
    bool isNextAccepted = false;
    host.OnCall(L"OnDownloadFinished", [&](FrameCall&) { isNextAccepted = RequestDownload(L"next"); });
    ASSERT_TRUE(host.WaitForCall(L"OnDownloadFinished"));
    host.OnCall(L"OnDownloadFinished", nullptr);
    EXPECT_TRUE(isNextAccepted);
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_THAT(Ends(), ElementsAre(L"up 1", L"down 1", L"next 1"));
    EXPECT_EQ(Value(offline), L"3.2");
    EXPECT_EQ(control->CountUpdates(UI_NOTIFY_UPLOAD_STARTED, L""), 1u);
    EXPECT_EQ(control->CountUpdates(UI_NOTIFY_UPLOAD_FINISHED, L"Success"), 1u);
    EXPECT_EQ(control->CountUpdates(UI_NOTIFY_DOWNLOAD_FINISHED, L"Success"), 2u);
}

TEST_F(ActuatorDtmJobs, TellsTheEndOfATransferThatIsAskedForAtTheEndOfTheOneBefore) {
    Connect();
    for (const bool isUpload : {true, false}) {
        SCOPED_TRACE(isUpload);
        const auto request = [&](const wchar_t* id) {
            return isUpload ? RequestUpload(id) : RequestDownload(id);
        };
        host.ForgetCalls();
        const wchar_t* const end = isUpload ? L"OnUploadFinished" : L"OnDownloadFinished";
        host.OnCall(end, [&](FrameCall&) {
            host.OnCall(end, nullptr);
            EXPECT_TRUE(request(L"second"));
            SetAddress(actuator.busAddress + 1);
        });
        ASSERT_TRUE(request(L"first"));
        EXPECT_TRUE(host.WaitForCall(end, 2));
        // What a download writes was meant for another valve.
        EXPECT_THAT(Ends(), ElementsAre(L"first 1", isUpload ? L"second 1" : L"second 0"));
    }
}

TEST_F(ActuatorDtmJobs, NeverLetsAnUploadOvertakeADownload) {
    Connect();
    ASSERT_TRUE(RequestUpload(L"up"));
    ASSERT_TRUE(host.WaitForWorker());
    Edit(L"4.1");
    ASSERT_TRUE(Session(offline, 2));
    ASSERT_TRUE(host.WaitForWorker());

    StartMethod();
    ASSERT_TRUE(RequestDownload(L"down"));
    ASSERT_TRUE(RequestUpload(L"up"));
    EXPECT_TRUE(dtm.Ask(&IMethodInteraction::CancelMethod, L""));
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_EQ(actuator.Read(0, 3), Bytes{41});
    EXPECT_EQ(Value(offline), L"4.1");
}

TEST_F(ActuatorDtmJobs, DownloadsWhatIsAppliedHoweverLongItWaits) {
    Connect();
    StartMethod();
    Edit(L"4.1");
    EXPECT_TRUE(Session(offline, 2));
    Edit(L"9.9");
    EXPECT_TRUE(Session(offline, 3));
    EXPECT_TRUE(Session(offline, 2)) << "without an edit";
    EXPECT_TRUE(RequestDownload(L"down"));
    EXPECT_THAT(host.CallsOf(L"UserDialog"), IsEmpty()) << "nothing is left to apply";
    Edit(L"8.8");
    EXPECT_TRUE(dtm.Ask(&IMethodInteraction::CancelMethod, L""));
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_EQ(actuator.Read(0, 3), Bytes{41});
    EXPECT_TRUE(Session(offline, 3));
    EXPECT_EQ(Value(offline), L"4.1");
    EXPECT_THAT(AuditedEdits(), ElementsAre(L"4.1"));
}

// Before a download the DTM asks whether it may drop the edits. That is no reason to let others wait.
TEST_F(ActuatorDtmJobs, HeedsWhatIsDoneWhileItAsks) {
    const auto whileAsked = [this](const std::function<void()>& act) {
        host.OnCall(L"UserDialog", [act](FrameCall& call) {
            act();
            call.text = UserAnswerDocument(L"buttonOk");
        });
    };
    Connect();
    ASSERT_TRUE(RequestUpload(L"up"));
    ASSERT_TRUE(host.WaitForWorker());
    Edit(L"4.1");
    whileAsked([this] { EXPECT_TRUE(dtm.Ask(&IDtmOnlineParameter::CancelAction, L"cancelled")); });
    EXPECT_FALSE(RequestDownload(L"cancelled"));
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_THAT(writes, IsEmpty());
    EXPECT_EQ(Value(offline), L"4.1") << "there is nothing to drop it for";
    whileAsked([this] { EXPECT_TRUE(dtm.ReleaseCommunication()); });
    EXPECT_FALSE(RequestDownload(L"without a channel"));
    EXPECT_EQ(Value(offline), L"4.1");
    Connect();
    whileAsked([this] { dtm.As<IFdtEvents>()->OnLockDataSet(nullptr, nullptr); });
    EXPECT_TRUE(RequestDownload(L"of somebody else's data set"));
    ASSERT_TRUE(host.WaitForWorker());
    dtm.Ask(&IFdtEvents::OnUnlockDataSet, L"", L"");
    EXPECT_THAT(writes, IsEmpty());
    EXPECT_EQ(Value(offline), L"4.1");

    StartMethod();
    Edit(L"4.1");
    whileAsked([this] { EXPECT_TRUE(Session(offline, 2)); });
    EXPECT_TRUE(RequestDownload(L"down"));
    EXPECT_TRUE(dtm.Ask(&IMethodInteraction::CancelMethod, L""));
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_EQ(actuator.Read(0, 3), Bytes{41});
    EXPECT_EQ(Value(offline), L"4.1");
}

TEST_F(ActuatorDtmJobs, SavesWhatIsAppliedHoweverLongTheWorkerIsBusy) {
    const auto isModified = [this] { return dtm.As<IPersistStreamInit>()->IsDirty() == S_OK; };
    Connect();
    StartMethod();
    Edit(L"4.1");
    EXPECT_TRUE(Session(offline, 2));
    ASSERT_EQ(dtm.Save(), S_OK);
    const auto saved = dtm.dataSet;
    EXPECT_TRUE(Session(offline, 2)) << "without an edit";
    EXPECT_FALSE(isModified());
    EXPECT_TRUE(dtm.Ask(&IMethodInteraction::CancelMethod, L""));
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_FALSE(isModified());
    ASSERT_TRUE(dtm.ReleaseCommunication());
    ASSERT_TRUE(dtm.Release());
    dtm.dataSet = saved;
    ASSERT_TRUE(dtm.Load());
    EXPECT_EQ(Value(offline), L"4.1");
}

TEST_F(ActuatorDtmJobs, KeepsTheOrderOfApplyAndCancelBehindATransfer) {
    Connect();
    StartMethod();
    EXPECT_TRUE(RequestUpload(L"waiting"));
    Edit(L"4.1");
    EXPECT_TRUE(Session(offline, 2));
    EXPECT_TRUE(dtm.Ask(&IDtmOnlineParameter::CancelAction, L"waiting"));
    EXPECT_TRUE(Session(offline, 3));
    EXPECT_TRUE(dtm.Ask(&IMethodInteraction::CancelMethod, L""));
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_EQ(Value(offline), L"4.1");
}

// Neither a cancel nor a transfer lets the frame hear of edits that it has dropped, nor takes others away.
TEST_F(ActuatorDtmJobs, RecordsTheEditsThatHold) {
    Connect();
    EXPECT_EQ(dtm.Read(&IParameterAccess::SetEngineeringValue, online, deadband, L"1.1"), L"");
    Edit(L"2.2");
    EXPECT_TRUE(Session(offline, 3));
    Edit(L"3.3");
    EXPECT_TRUE(RequestUpload(L"up"));
    ASSERT_TRUE(host.WaitForWorker());
    Edit(L"4.4");
    host.OnCall(L"UserDialog", [](FrameCall& call) { call.text = UserAnswerDocument(L"buttonOk"); });
    EXPECT_TRUE(RequestDownload(L"down"));
    ASSERT_TRUE(host.WaitForWorker());
    Edit(L"5.5");
    EXPECT_TRUE(Session(offline, 2));
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_THAT(AuditedEdits(), ElementsAre(L"1.1", L"5.5"));
}

TEST_F(ActuatorDtmJobs, TellsHowATransferHasFailed) {
    Connect();
    ASSERT_TRUE(RequestUpload(L"first"));
    for (int i = 0; i < 2; ++i) ASSERT_TRUE(host.WaitForWorker());  // also for the check that follows it
    actuator.SetRecord(0, 3, Bytes{77});
    const auto cut = [this](Kind kind) {
        return [this, kind, count = 0](DeviceRequest& request) mutable {
            if (request.kind == kind && ++count == inTheMiddle) host.channel->SetBusCut(true);
        };
    };
    const auto refuse = [](FrameCall& call) { call.accepted = false; };
    const auto tellOther = [this](FrameCall&) { dtm.As<IFdtEvents>()->OnLockDataSet(nullptr, nullptr); };
    const struct {
        const char* failure;
        bool isUpload;
        std::function<void(DeviceRequest&)> onRequest;
        std::size_t errors;
        std::function<void(FrameCall&)> onLock = nullptr;
    } cases[] = {
        {"the connection is lost during an upload", true, cut(Kind::Read), 2},
        {"the connection is lost during a download", false, cut(Kind::Write), 1},
        {"the frame refuses its lock for an upload", true, {}, 2, refuse},
        {"the frame refuses its lock for a download", false, {}, 1, refuse},
        {"somebody else has the data set for an upload", true, {}, 2, tellOther},
        {"somebody else has the data set for a download", false, {}, 1, tellOther},
    };
    for (const auto& [failure, isUpload, onFailure, errors, onLock] : cases) {
        SCOPED_TRACE(failure);
        host.RunUntil([&] { return dtm.lockCount == 0; });
        host.ForgetCalls();
        control->allUpdates.clear();
        onRequest = onFailure;
        host.OnCall(L"LockDataSet", onLock);
        ASSERT_TRUE(isUpload ? RequestUpload(L"id") : RequestDownload(L"id"));
        ASSERT_TRUE(host.WaitForWorker());
        onRequest = nullptr;
        host.channel->SetBusCut(false);
        host.OnCall(L"LockDataSet", nullptr);
        dtm.Ask(&IFdtEvents::OnUnlockDataSet, L"", L"");
        EXPECT_THAT(Ends(), ElementsAre(L"id 0"));
        EXPECT_GE(Errors().size(), errors);
        EXPECT_EQ(control->CountUpdates(isUpload ? UI_NOTIFY_UPLOAD_FINISHED : UI_NOTIFY_DOWNLOAD_FINISHED,
                                        L"Error"),
                  1u);
        EXPECT_EQ(Value(offline), L"3.2") << "the values from before";
    }
    ASSERT_TRUE(RequestDownload(L"again"));
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_EQ(actuator.Read(0, 3), Bytes{32}) << "everything is written again";
}

TEST_F(ActuatorDtmJobs, EndsACancelledTransferWithoutTellingTheFrame) {
    Connect();
    ASSERT_TRUE(RequestUpload(L"first"));
    ASSERT_TRUE(host.WaitForWorker());
    for (const bool isUpload : {true, false}) {
        SCOPED_TRACE(isUpload);
        host.ForgetCalls();
        onRequest = [&, count = 0](DeviceRequest& request) mutable {
            if (request.kind != (isUpload ? Kind::Read : Kind::Write) || ++count != inTheMiddle) return;
            EXPECT_TRUE(dtm.Ask(&IDtmOnlineParameter::CancelAction, L"id"));
        };
        ASSERT_TRUE(isUpload ? RequestUpload(L"id") : RequestDownload(L"id"));
        ASSERT_TRUE(host.WaitForWorker());
        onRequest = nullptr;
        EXPECT_THAT(Ends(), IsEmpty());
        EXPECT_EQ(control->CountUpdates(isUpload ? UI_NOTIFY_UPLOAD_FINISHED : UI_NOTIFY_DOWNLOAD_FINISHED,
                                        L"Canceled"),
                  1u);
        EXPECT_EQ(host.CallsOf(L"OnProgress").back().arguments[3], L"0");
    }
    // One that waits makes way for the next one.
    StartMethod();
    EXPECT_TRUE(RequestUpload(L"waiting"));
    EXPECT_TRUE(dtm.Ask(&IDtmOnlineParameter::CancelAction, L"waiting"));
    EXPECT_TRUE(RequestUpload(L"next"));
    EXPECT_TRUE(dtm.Ask(&IMethodInteraction::CancelMethod, L""));
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_EQ(control->CountUpdates(UI_NOTIFY_UPLOAD_FINISHED, L"Canceled"), 2u);
    EXPECT_THAT(Ends(), ElementsAre(L"next 1"));
}

// --- Methods ---

TEST_F(ActuatorDtmJobs, RunsAMethodWithItsUser) {
    Connect();
    StartMethod();
    EXPECT_TRUE(
        dtm.Ask(&IMethodInteraction::SendMethodAnswer, L"<MethodPage><Response clicked='ok'/></MethodPage>"));
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_THAT(writes, SizeIs(1));
    EXPECT_EQ(control->CountUpdates(UI_NOTIFY_METHOD_END, L""), 1u);

    EXPECT_TRUE(dtm.Ask(&IMethodInteraction::CancelMethod, L"")) << "none runs";
    EXPECT_TRUE(dtm.Ask(&IMethodInteraction::QueueMethodRequest, harnoth, L"unknown"));
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_EQ(control->CountUpdates(UI_NOTIFY_METHOD_END, L""), 2u) << "its page waits for the end";
}

// --- Requests that nobody serves any more ---

TEST_F(ActuatorDtmJobs, TellsTheEndOfWhatAReleaseTakesOutOfTheQueue) {
    Connect();
    ASSERT_TRUE(RequestUpload(L"first"));
    ASSERT_TRUE(host.WaitForWorker());
    host.ForgetCalls();
    Edit(L"4.1");
    const auto dataloggerPage = host.Open(1002, datalogger);
    const auto eepromPage = host.Open(1004, eeprom);
    StartMethod();
    EXPECT_TRUE(dtm.Ask(&IMethodInteraction::QueueMethodRequest, harnoth, calibrate));
    EXPECT_TRUE(dtm.Ask(&ITalvexActuatorDTMAccess::UploadDataloggerRequest, L"C:\\tmp\\a.dfg"));
    EXPECT_TRUE(dtm.Ask(&ITalvexActuatorDTMAccess::ResetDataloggerRequest));
    EXPECT_TRUE(dtm.Ask(&ITalvexActuatorDTMAccess::UploadEepromRequest, L"C:\\tmp\\a.ucf"));
    EXPECT_TRUE(Session(online, 14, L"<List/>"));
    EXPECT_TRUE(Session(online, 0));
    EXPECT_TRUE(Session(offline, 2));

    ASSERT_TRUE(dtm.ReleaseCommunication());
    EXPECT_TRUE(host.RunUntil([&] { return control->CountUpdates(UI_NOTIFY_METHOD_END, L"") == 2; }));
    host.RunFor(20);
    EXPECT_EQ(dataloggerPage->CountUpdates(UI_NOTIFY_DATALOGGER_UPLOAD_FAILED, L"C:\\tmp\\a.dfg"), 1u);
    EXPECT_EQ(dataloggerPage->CountUpdates(UI_NOTIFY_DATALOGGER_RESET_FAILED, L""), 1u);
    EXPECT_EQ(eepromPage->CountUpdates(UI_NOTIFY_EEPROM_UPLOAD_FAILED, L"C:\\tmp\\a.ucf"), 1u);
    EXPECT_EQ(control->CountUpdates(UI_NOTIFY_WRITE_LIST_FAILED, L""), 1u);
    EXPECT_EQ(control->CountUpdates(UI_NOTIFY_CONSISTENCY_RESULT, L"canceled"), 1u);
    EXPECT_THAT(writes, IsEmpty());
    EXPECT_EQ(Value(offline), L"4.1");

    // The user has pressed OK.
    EXPECT_EQ(dtm.Save(), S_OK);
    ASSERT_TRUE(dtm.Release());
    ASSERT_TRUE(dtm.Load());
    EXPECT_EQ(Value(offline), L"4.1");
}

// --- Datalogger and EEPROM ---

TEST_F(ActuatorDtmJobs, SavesTheDataloggerAndTheEeprom) {
    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / "ActuatorDtmJobs";
    std::filesystem::create_directories(folder);
    const auto path = [&](const char* name) { return L"C:" + (folder / name).wstring(); };
    const auto dataloggerPage = host.Open(1002, datalogger);
    const auto eepromPage = host.Open(1004, eeprom);
    using Jobs = ITalvexActuatorDTMAccess;

    EXPECT_FALSE(dtm.Ask(&Jobs::UploadDataloggerRequest, path("a.dfg"))) << "not connected";
    EXPECT_FALSE(dtm.Ask(&Jobs::RequestDefaultEepromFilename));
    EXPECT_THAT(Errors(), SizeIs(1));

    Connect();
    EXPECT_FALSE(dtm.Ask(&Jobs::UploadDataloggerRequest, path("a.txt")));
    EXPECT_FALSE(dtm.Ask(&Jobs::UploadEepromRequest, L""));
    EXPECT_THAT(Errors(), SizeIs(2));

    EXPECT_TRUE(dtm.Ask(&Jobs::CancelUploadDatalogger)) << "of none";
    EXPECT_TRUE(dtm.Ask(&Jobs::RequestDefaultDataloggerFilename));
    EXPECT_TRUE(dtm.Ask(&Jobs::UploadDataloggerRequest, path("a.DFG")));
    EXPECT_TRUE(dtm.Ask(&Jobs::UploadEepromRequest, path("a.ucf")));
    EXPECT_TRUE(dtm.Ask(&Jobs::ResetDataloggerRequest));
    ASSERT_TRUE(host.WaitForWorker(20000));
    EXPECT_EQ(dataloggerPage->CountUpdates(UI_NOTIFY_DATALOGGER_UPLOAD_DONE, path("a.DFG")), 1u);
    EXPECT_EQ(dataloggerPage->CountUpdates(UI_NOTIFY_DATALOGGER_RESET_DONE, L""), 1u);
    EXPECT_EQ(eepromPage->CountUpdates(UI_NOTIFY_EEPROM_UPLOAD_DONE, path("a.ucf")), 1u);

    _bstr_t content;
    VARIANT_BOOL isShown = VARIANT_FALSE;
    EXPECT_EQ(dtm.As<Jobs>()->ViewEepromFileRequest(_bstr_t(path("a.ucf")).GetBSTR(), content.GetAddress(),
                                                    &isShown),
              S_OK);
    EXPECT_EQ(isShown, VARIANT_TRUE);
    host.ForgetCalls();
    EXPECT_EQ(dtm.As<Jobs>()->ViewDataloggerFileRequest(_bstr_t(path("none.dfg")).GetBSTR(),
                                                        content.GetAddress(), &isShown),
              S_OK);
    EXPECT_EQ(isShown, VARIANT_FALSE);
    EXPECT_THAT(Errors(), ElementsAre(content.str()));
    EXPECT_THAT(host.CallsOf(L"UserDialog"), SizeIs(1));

    // Cancelled in the middle: the next one is not.
    onRequest = [&](DeviceRequest& request) {
        if (request.slot != 2) return;
        EXPECT_TRUE(dtm.Ask(&Jobs::CancelUploadDatalogger));
    };
    EXPECT_TRUE(dtm.Ask(&Jobs::UploadDataloggerRequest, path("b.dfg")));
    ASSERT_TRUE(host.WaitForWorker(20000));
    onRequest = nullptr;
    EXPECT_EQ(dataloggerPage->CountUpdates(UI_NOTIFY_DATALOGGER_UPLOAD_CANCELLED, path("b.dfg")), 1u);
    std::filesystem::remove_all(folder);
}

// --- Documentation ---

TEST_F(ActuatorDtmJobs, DocumentsUnlessTheWorkerMayNeverComeToIt) {
    const std::wstring functionCall = FunctionCallDocument(2);
    const auto document = [&] { return dtm.Read(&IDtmDocumentation::GetDocumentation, functionCall); };
    EXPECT_THAT(document(), HasSubstr(L"DocumentVariable"));
    EXPECT_EQ(dtm.Read(&IDtmDocumentation::GetDocumentation, FunctionCallDocument(1001)), L"");
    EXPECT_EQ(dtm.Read(&IDtmDocumentation::GetDocumentation, L"no XML"), L"");

    Connect();
    EXPECT_THAT(dtm.Read(&IDtmDocumentation::GetDocumentation, FunctionCallDocument(3)),
                HasSubstr(L"DocumentVariable"));
    StartMethod();
    EXPECT_EQ(document(), L"");
    EXPECT_TRUE(dtm.Ask(&IMethodInteraction::CancelMethod, L""));
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_THAT(document(), HasSubstr(L"DocumentVariable"));
}

TEST_F(ActuatorDtmJobs, DocumentsOfTheActuatorOnlyWhatItHasTold) {
    const auto expect = [&](const wchar_t* display) {
        EXPECT_THAT(dtm.Read(&IDtmDocumentation::GetDocumentation, FunctionCallDocument(3)),
                    HasSubstr(FormatText(L"name=\"Maximum position\" fdt:display=\"%s\"", display)));
    };
    const auto expectNothing = [&] {
        host.ForgetCalls();
        expect(L"Unknown value");
        EXPECT_THAT(Errors(), testing::Contains(HasSubstr(L"could not be read from the device")));
    };
    expectNothing();
    Connect();
    expect(L"95");
    EXPECT_THAT(Errors(), IsEmpty());
    const std::function<void()> reasonsNotToTell[] = {
        [&] {
            onRequest = [](DeviceRequest& request) {
                if (request.index == 2) request.errorCode = L"00A0";
            };
            host.channel->AbortConnections();
        },
        [&] { host.channel->SetBusCut(true); },
    };
    for (const auto& reason : reasonsNotToTell) {
        reason();
        expectNothing();
    }
}
