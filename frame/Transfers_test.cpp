// Uploads, downloads and methods of a small DTM on the simulated actuator.

#include <algorithm>
#include <gmock/gmock.h>
#include <random>
#include <thread>

#include "DeviceModel/IAuditService.h"
#include "DeviceModel/IMethod.h"
#include "DeviceModel/IPersistenceService.h"
#include "DeviceModel/IUIService.h"
#include "DeviceModel/IUploadService.h"
#include "DeviceModel/Operations.h"
#include "DeviceModel/PrimitiveParameter.h"
#include "dtm/runtime/ComApartment.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/LanguageSupport.h"
#include "frame/FdtDocuments.h"
#include "frame/testing/GenericDtm.h"
#include "frame/testing/ModelDtmHost.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using Kind = DeviceRequest::Kind;
using Small = SmallDeviceDescription;

// Starts a small DTM on the host, gives the simulated actuator known records and connects. A test
// then edits the data set, runs transfers and looks at what went over the channel, which it can
// disturb through onRequest.
class TransfersTest : public testing::Test {
protected:
    TransfersTest() {
        host.Start();
        // Notes the request before the test's own handler sees it, so a write that the handler
        // makes fail is still found in writes.
        channel->onRequest = [this](DeviceRequest& request) {
            if (request.kind == Kind::Read) reads.push_back(request.index);
            if (request.kind == Kind::Write) writes.emplace_back(request.index, request.data);
            if (onRequest) onRequest(request);
        };
        SetRecords();
        EXPECT_TRUE(host.Connect());
    }

    // Some records hold two parameters: 0x0AB2 in 42 is 2738, or 21 * 128 + 50, for
    // TorqueProfiling and TorqueSet; 0x002B in 78 is 43, or 21 * 2 + 1, for RelayFunction and
    // RelayOpener. Tests that damage records call this again to repair them.
    void SetRecords() {
        channel->actuator.SetRecord(0, 3, {40});
        channel->actuator.SetRecord(0, 14, {0x01});
        channel->actuator.SetRecord(0, 15, {0x12, 0x34});
        channel->actuator.SetRecord(0, 18, {8});
        channel->actuator.SetRecord(0, 20, {'V', 'a', 'l', 'v', 'e', ' ', '1', '2', ' ', ' ', ' ', ' '});
        channel->actuator.SetRecord(0, 42, {0x0A, 0xB2});
        channel->actuator.SetRecord(0, 78, {0x00, 0x2B});
    }

    IVirtualMemory& Memory(LONG dataSet = DATASET_OFFLINE) {
        return *dtm->model->GetParameters()->GetVirtualMemory(dataSet);
    }
    std::wstring Value(LONG id) { return Memory().GetPrimitiveParameter(id)->GetEngineeringValue(); }
    // Changes the working copy of the offline data set, where Value sees it at once. Without Apply
    // a download does not send it and asks before dropping it.
    void Edit(LONG id, const wchar_t* value) {
        std::wstring error;
        EXPECT_TRUE(Memory().GetPrimitiveParameter(id)->SetFromEngineeringValue(value, error)) << value;
    }
    void Apply() { Memory().GetBufferAdministration()->CommitWorkingCopy(); }
    // The committed bytes, without open edits; Edits gives the working copy. Comparing both shows
    // whether a failed transfer has touched either.
    std::wstring Bytes() { return Memory().GetBuffer(false)->ToHexString(); }
    std::wstring Edits() { return Memory().GetBuffer(true)->ToHexString(); }

    // Carries out one transfer; "1" or "0" as the frame hears of its end, or empty after a cancel.
    std::wstring Run(bool (CModelDtm::*request)(const std::wstring&), const wchar_t* finished) {
        // Forgets what came before, so that the first matching call and the two lists belong to
        // this transfer.
        host.ForgetCalls();
        reads.clear();
        writes.clear();
        // A refused request puts nothing into the worker's queue, so there is no end to wait for.
        if (!(dtm->*request)(L"transfer")) return L"refused";
        host.WaitForWorker();
        const auto calls = host.CallsOf(finished);
        return calls.empty() ? L"" : calls[0].arguments[1];
    }
    std::wstring Upload() { return Run(&CModelDtm::RequestUpload, L"OnUploadFinished"); }
    std::wstring Download() { return Run(&CModelDtm::RequestDownload, L"OnDownloadFinished"); }
    std::wstring LastProgress() {
        const auto calls = host.CallsOf(L"OnProgress");
        return calls.empty() ? L"" : calls.back().arguments[2] + L" " + calls.back().arguments[3];
    }
    // Also true when no transaction was started, as after a transfer that fails early.
    bool IsTransactionClosed() {
        return host.CallsOf(L"OnStartTransaction").size() == host.CallsOf(L"OnEndTransaction").size();
    }

    ModelDtmHost host;
    // References to the host's own pointers, so they show the present DTM even after Release and
    // Load in the upload test. The host has to be declared above them, as they are bound to its
    // members.
    CModelDtm*& dtm = host.dtm;
    HostedDtm*& hosted = host.hosted;
    const ActuatorChannelPtr& channel = host.channel;
    const _com_ptr_t<CComObject<CTestControl>>& control = host.control;
    std::function<void(DeviceRequest&)> onRequest;
    std::vector<int> reads;
    std::vector<std::pair<int, Actuator::Bytes>> writes;
};

}  // namespace

TEST_F(TransfersTest, UploadTakesTheRecordsOfItsList) {
    Edit(Small::Deadband, L"99");  // gives way to the device's value
    EXPECT_EQ(Upload(), L"1");
    // 14, 42 and 78 come twice: two parameters lie in each of these records, and the list goes by
    // parameter.
    EXPECT_THAT(reads, ElementsAre(3, 14, 14, 15, 18, 20, 42, 42, 78, 78));
    EXPECT_EQ(Value(Small::Deadband), L"40");
    EXPECT_EQ(Value(Small::EmergencyStop) + Value(Small::DataloggerOff), L"10");
    // The high byte comes first: 0x12, 0x34 is 0x1234, or 4660.
    EXPECT_EQ(Value(Small::Redundancy), L"4660");
    EXPECT_EQ(Value(Small::TorqueProfiling) + L" " + Value(Small::TorqueSet), L"21 50");
    EXPECT_EQ(Value(Small::RelayFunction) + L" " + Value(Small::RelayOpener), L"21 1");
    EXPECT_EQ(dtm->GetDataSetState(), DataSetState::AllDataLoaded);
    EXPECT_EQ(LastProgress(), L"100 0");

    // Saved, and read again by another DTM.
    const std::wstring bytes = Bytes();
    // The lock on the data set may outlast the transfer, so saving waits until it is gone.
    EXPECT_TRUE(host.RunUntil([&] { return hosted->lockCount == 0; }));
    EXPECT_EQ(hosted->Save(), S_OK);
    hosted->ReleaseCommunication();
    EXPECT_TRUE(hosted->Release());
    EXPECT_TRUE(hosted->Load());
    EXPECT_EQ(Bytes(), bytes);
    EXPECT_EQ(Value(Small::Tag), L"Valve 12    ");

    // What has changed in the actuator since counts as modified.
    EXPECT_TRUE(host.Connect());
    channel->actuator.SetRecord(0, 3, {41});
    host.ForgetCalls();
    EXPECT_EQ(Upload(), L"1");
    EXPECT_EQ(Value(Small::Deadband), L"41");
    EXPECT_THAT(host.CallsOf(L"SaveRequest"), testing::Not(IsEmpty()));
}

TEST_F(TransfersTest, DownloadWritesTheBytesOfTheDataSet) {
    EXPECT_EQ(Upload(), L"1");
    Edit(Small::Deadband, L"65");
    Edit(Small::DataloggerOff, L"1");
    Edit(Small::RelayFunction, L"3");
    Apply();
    EXPECT_EQ(Download(), L"1");
    const Actuator::Bytes tag = {'V', 'a', 'l', 'v', 'e', ' ', '1', '2', ' ', ' ', ' ', ' '};
    // Record 14 held 1, and DataloggerOff sets the second bit, which gives 3. Record 78 becomes 3
    // * 2 + 1 = 7, with RelayOpener kept in the lowest bit. Record 42 is not among the writes,
    // though the upload reads it.
    EXPECT_THAT(writes,
                ElementsAre(std::pair{3, Actuator::Bytes{65}}, std::pair{14, Actuator::Bytes{3}},
                            std::pair{14, Actuator::Bytes{3}}, std::pair{15, Actuator::Bytes{0x12, 0x34}},
                            std::pair{18, Actuator::Bytes{8}}, std::pair{20, tag},
                            std::pair{78, Actuator::Bytes{0, 7}}, std::pair{78, Actuator::Bytes{0, 7}}));
    EXPECT_EQ(channel->actuator.Read(0, 42), (Actuator::Bytes{0x0A, 0xB2}));
    EXPECT_EQ(LastProgress(), L"100 0");
}

TEST_F(TransfersTest, AsksBeforeADownloadDropsEdits) {
    EXPECT_EQ(Upload(), L"1");
    Edit(Small::Deadband, L"65");
    std::wstring button;
    host.OnCall(L"UserDialog", [&](FrameCall& call) {
        call.text =
            L"<FDT xmlns='x-schema:FDTUserMessageSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
            L"<FDTUserMessage resultMessage='" +
            button + L"'/></FDT>";
    });
    // An answer without a button counts as a refusal, just like cancel, and the edit has to
    // survive both. After buttonOk the committed 40 is sent, not the edited 65.
    for (const wchar_t* refusal : {L"", L"buttonCancel"}) {
        button = refusal;
        EXPECT_EQ(Download(), L"refused");
        EXPECT_EQ(Value(Small::Deadband), L"65");
    }
    button = L"buttonOk";
    EXPECT_EQ(Download(), L"1");
    EXPECT_EQ(writes.at(0).second, Actuator::Bytes{40});
}

// After each of these ends everything is as before, and the next transfer runs.
TEST_F(TransfersTest, PutsEverythingBackAfterAnUploadThatDidNotSucceed) {
    EXPECT_EQ(Upload(), L"1");
    // The device now differs from the data set in two records, so a half-finished upload that was
    // kept would show in the bytes.
    channel->actuator.SetRecord(0, 3, {77});
    channel->actuator.SetRecord(0, 15, {0, 1});
    // An open edit makes the working copy differ from the committed bytes, so the upload has to
    // restore the two separately.
    Edit(Small::Redundancy, L"5");
    const std::wstring bytes = Bytes();
    const std::wstring edits = Edits();
    dtm->SetDataSetState(DataSetState::ValidModified);

    const auto cancel = [&] { dtm->model->GetUploadService()->Cancel({}); };
    // The fields also steer the loop: a missing onRequest means that the frame refuses the lock,
    // and a handler with 0 reads means that connecting is to fail. Four reads are 3, 14, 14 and
    // 15, so the upload ends at the request that is disturbed.
    const struct {
        const char* end;
        std::function<void(DeviceRequest&)> onRequest;
        std::wstring result;
        std::size_t reads;
    } cases[] = {
        {"cancelled while it runs",
         [&](DeviceRequest& request) {
             if (request.index == 15) cancel();
         },
         L"", 4},
        {"the third parameter fails",
         [&](DeviceRequest& request) {
             if (request.index == 15) request.errorCode = L"00A0";
         },
         L"0", 4},
        {"an answer that is too short",
         [&](DeviceRequest& request) {
             if (request.index == 15) channel->actuator.SetRecord(0, 15, Actuator::Bytes{1});
         },
         L"0", 4},
        {"the device cannot be reached",
         [&](DeviceRequest& request) {
             if (request.kind == Kind::Connect) request.accepted = false;
         },
         L"0", 0},
        {"the frame refuses its lock", {}, L"0", 0},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.end);
        onRequest = each.onRequest;
        // With the old connection still open no Connect request would come, and the handler would
        // have nothing to refuse.
        if (each.onRequest && each.reads == 0) channel->AbortConnections();
        if (!each.onRequest) host.OnCall(L"LockDataSet", [](FrameCall& call) { call.accepted = false; });
        EXPECT_EQ(Upload(), each.result);
        EXPECT_EQ(reads.size(), each.reads);
        EXPECT_EQ(Bytes(), bytes);
        EXPECT_EQ(Edits(), edits);
        EXPECT_EQ(dtm->GetDataSetState(), DataSetState::ValidModified);
        EXPECT_EQ(dtm->model->GetParameters()->GetSelectedDataSetNumber(), DATASET_ONLINE);
        EXPECT_TRUE(IsTransactionClosed());
        if (each.onRequest) {
            EXPECT_EQ(LastProgress(), L"100 0");
        }
        onRequest = nullptr;
        host.OnCall(L"LockDataSet", [](FrameCall&) {});
        // The case with the short answer has left a single byte here, and the next upload needs
        // two.
        channel->actuator.SetRecord(0, 15, {0, 1});
    }

    // Cancelled while it waits; a cancel that comes too late does not reach the next one.
    ASSERT_TRUE(dtm->RequestWork([] { Sleep(50); }));
    ASSERT_TRUE(dtm->RequestUpload(L"waits"));
    cancel();
    host.WaitForWorker();
    EXPECT_EQ(Edits(), edits);
    cancel();
    EXPECT_EQ(Upload(), L"1");
    EXPECT_EQ(Value(Small::Deadband), L"77");
}

TEST_F(TransfersTest, FailsAsAWholeWhenTheValuesCannotBeStored) {
    EXPECT_EQ(Upload(), L"1");
    FragileText item;
    dtm->model->GetPersistenceService()->RegisterAdditionalData(&item, L"Item");
    const std::wstring bytes = Bytes();
    channel->actuator.SetRecord(0, 3, {77});
    item.broken = true;
    EXPECT_EQ(Upload(), L"0");
    EXPECT_EQ(Bytes(), bytes);
    EXPECT_TRUE(IsTransactionClosed());
    EXPECT_EQ(Download(), L"1");  // the device has its values, whatever became of the data set
    item.broken = false;
    EXPECT_EQ(Upload(), L"1");
    // The download has replaced the 77 in the actuator by 40, so this upload finds 40 there.
    EXPECT_EQ(Value(Small::Deadband), L"40");
}

TEST_F(TransfersTest, LeaveADataSetThatSomebodyElseHas) {
    EXPECT_EQ(Upload(), L"1");
    ASSERT_TRUE(host.RunUntil([&] { return hosted->lockCount == 0; }));
    ASSERT_EQ(hosted->Save(), S_OK);
    const std::vector<BYTE> saved = hosted->dataSet;
    channel->actuator.SetRecord(0, 3, {77});
    const auto lock = [&] { hosted->As<IFdtEvents>()->OnLockDataSet(nullptr, nullptr); };
    // Locked beforehand, the upload fails without a single read. Locked at record 15, it has read
    // and even published something, which has to be taken back. Either way the value stays 40 and
    // a new save gives the same bytes as before.
    for (const bool isLockedBefore : {true, false}) {
        SCOPED_TRACE(isLockedBefore);
        if (isLockedBefore) lock();
        onRequest = [&](DeviceRequest& request) {
            if (request.index != 15) return;
            dtm->GetPersistenceManager()->Publish({.notifyFrame = false});  // half of the upload
            lock();
        };
        EXPECT_EQ(Upload(), L"0");
        EXPECT_EQ(reads.empty(), isLockedBefore);
        EXPECT_EQ(Value(Small::Deadband), L"40");
        ASSERT_EQ(hosted->Save(), S_OK);
        EXPECT_TRUE(hosted->dataSet == saved);
        // Without this the next round would begin with the lock still held.
        hosted->Ask(&IFdtEvents::OnUnlockDataSet, L"", L"");
    }
}

// The frame and pages go on while the worker transfers.
TEST_F(TransfersTest, RunBesideEverythingElse) {
    std::atomic<bool> done = false;
    std::jthread other([&] {
        const ComApartment apartment;
        IAuditService& audit = *dtm->model->GetAuditService();
        while (!done) {
            audit.CacheEvent(L"event", DATASET_ONLINE);
            audit.DiscardCachedEvents(DATASET_ONLINE);
            dtm->model->GetPersistenceService()->GetPersistence()->WriteToXML();
        }
    });
    // Rounds 2, 5 and 8 download, the other seven upload. Their results are not looked at, since a
    // cancel may or may not hit them; the upload after the loop shows that the DTM still works.
    for (int i = 0; i < 10; ++i) {
        ASSERT_TRUE(i % 3 == 2 ? dtm->RequestDownload(L"d") : dtm->RequestUpload(L"u"));
        bool idle = false;
        // Queued behind the transfer, this work runs when the transfer is over and ends the loop
        // below through the host.
        ASSERT_TRUE(dtm->RequestWork([&] { host.Post([&] { idle = true; }); }));
        for (int n = 0; !idle; ++n) {
            host.RunFor(1);
            hosted->Read(&IDtmParameter::GetParameters, L"");
            std::wstring error;
            Memory()
                .GetPrimitiveParameter(Small::Deadband)
                ->SetFromEngineeringValue(std::to_wstring(n % 200), error);
            if (n % 20 == 5) dtm->model->GetUploadService()->Cancel({});
        }
        // Drops the edits made meanwhile; otherwise the next download would ask about them first.
        Memory().GetBufferAdministration()->ResetWorkingCopy();
    }
    done = true;
    other.join();
    EXPECT_EQ(Upload(), L"1");
}

// Each answer is taken whole or fails the upload, which then changes nothing.
TEST_F(TransfersTest, SurviveDamagedAnswers) {
    EXPECT_EQ(Upload(), L"1");
    // A fixed seed gives the same series of numbers in each run.
    std::mt19937 random(7);
    onRequest = [&](DeviceRequest& request) {
        // Disturbs about one read in 20. Half of those find a record of 0 to 3 zero bytes; the
        // others get a document made of up to 49 repetitions of one character.
        if (request.kind != Kind::Read || random() % 20) return;
        if (random() % 2) {
            channel->actuator.SetRecord(0, request.index, Actuator::Bytes(random() % 4));
        } else {
            request.document = std::wstring(random() % 50, L"<0G' "[random() % 5]);
        }
    };
    for (int i = 0; i < 20; ++i) {
        const std::wstring bytes = Bytes();
        if (Upload() != L"1") {
            EXPECT_EQ(Bytes(), bytes);
        }
        // A damaged record stays in the actuator, so it is repaired before the next upload.
        SetRecords();
    }
    onRequest = nullptr;
    EXPECT_EQ(Upload(), L"1");
}

TEST_F(TransfersTest, EndsADownloadAtTheFirstFailure) {
    EXPECT_EQ(Upload(), L"1");
    onRequest = [&](DeviceRequest& request) {
        if (request.kind == Kind::Write && request.index == 15) request.errorCode = L"00A1";
    };
    EXPECT_EQ(Download(), L"0");
    // These are 3, 14, 14 and 15: the failing write counts, and the records after it are not
    // tried.
    EXPECT_EQ(writes.size(), 4u);
    EXPECT_EQ(LastProgress(), L"100 0");
    EXPECT_TRUE(IsTransactionClosed());

    onRequest = [&](DeviceRequest& request) {
        if (request.kind != Kind::Connect) request.accepted = false;
    };
    EXPECT_EQ(Download(), L"0");  // nothing has reached the valve
    onRequest = nullptr;
    EXPECT_EQ(Download(), L"1");
}

// --- Methods ---

namespace {

// Runs the calibration method with a control open to show its pages. The method runs in the
// worker, so the test's thread stays free to wait for a page and answer it. The upload in the
// constructor gives it values to work on.
class MethodsTest : public TransfersTest {
protected:
    MethodsTest() {
        OpenControl();
        EXPECT_EQ(Upload(), L"1");
        control->updates.clear();
    }

    void OpenControl() { invokeId = hosted->OpenControl(FunctionCallDocument(CModelDtm::controlFunction)); }
    IOperations& Operations() { return *dtm->model->GetOperations(); }
    void Start() {
        writes.clear();
        // Cleared so that WaitForPage cannot take a page of the run before for one of this run.
        control->updates.clear();
        ASSERT_TRUE(dtm->RequestWork(
            [this] { Operations().StartMethodByName(Small::calibrateName, CTestControl::progId); }));
    }
    bool WaitForPage() {
        return host.RunUntil([this] {
            return std::ranges::any_of(
                control->updates, [](const std::wstring& page) { return page.starts_with(L"<MethodPage"); });
        });
    }
    void Answer(const wchar_t* clicked) {
        Operations().SetResponse(std::wstring(L"<MethodPage><Response clicked='") + clicked +
                                 L"'/></MethodPage>");
    }
    // The worker takes the next request, and nothing is left of the run before.
    void ExpectIdle() {
        host.WaitForWorker();
        EXPECT_FALSE(Operations().IsMethodRunning());
    }

    std::wstring invokeId;
};

}  // namespace

TEST_F(MethodsTest, ShowsAPageAndWritesItsCommand) {
    std::wstring error;  // it works on the data set that is selected
    Memory(DATASET_ONLINE).GetPrimitiveParameter(Small::Deadband)->SetFromEngineeringValue(L"33", error);
    Start();
    ASSERT_TRUE(WaitForPage());
    EXPECT_THAT(control->updates, testing::Contains(HasSubstr(L"tag=\"ok\"")));
    // Text that cannot be parsed is thrown back at the caller, and the method goes on waiting for
    // a proper answer.
    EXPECT_THROW(Operations().SetResponse(L"no XML"), CBaseException);
    EXPECT_TRUE(Operations().IsMethodRunning());
    Answer(L"ok");
    Answer(L"cancel");  // a second click comes too late
    ExpectIdle();
    EXPECT_THAT(writes, ElementsAre(std::pair{3, Actuator::Bytes{33}}));
    // The control gets an empty update when the method is over.
    EXPECT_TRUE(host.RunUntil([&] { return std::ranges::count(control->updates, L"") > 0; }))
        << "the method's end";
}

TEST_F(MethodsTest, HaveAButtonOnTheirPage) {
    IUIService& service = *dtm->model->GetUIService();
    const auto getPage = [&] {
        return service.GetViewLayoutDescription(*dtm->GetUserInfo(), CTestControl::progId, DATASET_ONLINE,
                                                Small::page);
    };
    // Without a text of its own the button is a plain control whose label comes with the view
    // data. After SetButtonText the layout uses another control, which carries the text itself.
    EXPECT_THAT(getPage(), HasSubstr(L"<FdtButtonControl tag=\"method_calibrate\" actionId=\"20000\"/>"));
    const std::wstring data =
        service.GetViewData(*dtm->GetUserInfo(), CTestControl::progId, DATASET_ONLINE, Small::page);
    EXPECT_THAT(data, HasSubstr(L"name=\"var_Deadband\""));
    EXPECT_THAT(data, HasSubstr(L"tag=\"method_calibrate\" label=\"" + TranslateText(L"OK_KEY") + L"\""));

    IMethod* method = Operations().GetMethodByName(Small::calibrateName);
    method->SetButtonText(L"OK_KEY");
    EXPECT_THAT(getPage(), HasSubstr(L"<FdtLabelButtonControl tag=\"method_calibrate\" buttonText="));
    method->SetVisible(false);
    EXPECT_THAT(getPage(), Not(HasSubstr(L"method_calibrate")));
}

TEST_F(MethodsTest, EndsHoweverItsUserLeavesIt) {
    // The order counts: the third way closes the control, so the fourth run starts without one and
    // has to end by itself. Its function is empty because there is no page to wait for.
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"cancelled on the page", [&] { Answer(L"cancel"); }},
        {"cancelled as a whole", [&] { EXPECT_TRUE(Operations().CancelMethod()); }},
        {"its user interface is closed", [&] { EXPECT_TRUE(hosted->CloseControl(invokeId)); }},
        {"its user interface was never there", {}},
    };
    for (const auto& [end, leave] : ends) {
        SCOPED_TRACE(end);
        Start();
        if (leave) {
            ASSERT_TRUE(WaitForPage());
            leave();
        }
        ExpectIdle();
        EXPECT_THAT(writes, IsEmpty());
    }

    // Cancelled during the write: the next run begins clean.
    OpenControl();
    // The cancel arrives when the write is already under way, hence one write in each run. A
    // cancel left over from the first run would end the second before it writes.
    onRequest = [&](DeviceRequest& request) {
        if (request.kind == Kind::Write) Operations().CancelMethod();
    };
    for (int run = 0; run < 2; ++run) {
        Start();
        ASSERT_TRUE(WaitForPage());
        Answer(L"ok");
        ExpectIdle();
        EXPECT_EQ(writes.size(), 1u);
    }
}
