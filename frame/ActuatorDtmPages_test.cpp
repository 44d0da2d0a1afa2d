// What pages ask the DTM of the actuators for: descriptions, and the codes of their edit sessions.

#include <algorithm>
#include <gmock/gmock.h>

#include "frame/FdtDocuments.h"
#include "frame/testing/ActuatorDtmHost.h"
#include "interfaces/ActuatorParameters.h"
#include "interfaces/PlendorSatellite.h"
#include "interfaces/UINotifications.h"
#include "platform/system/FormatText.h"

namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;
using Kind = DeviceRequest::Kind;
using Bytes = Actuator::Bytes;

constexpr LONG offline = 1;
constexpr LONG online = 2;
constexpr LONG userParameters = 10;
using ActuatorParameter::deadband;  // 0.1 percent in the first byte of record 3
constexpr wchar_t harnoth[] = L"Harnoth.UICtrl";
constexpr wchar_t other[] = L"Pemrith.UICtrl";
constexpr wchar_t list[] = L"<List><Parameter id='7' engineeringValue='4.1'/></List>";

class ActuatorDtmPages : public testing::Test {
protected:
    ActuatorDtmPages() {
        actuator.SetRecord(0, 3, Bytes{32});
        host.channel->onRequest = [this](DeviceRequest& request) {
            reads += request.kind == Kind::Read;
            writes += request.kind == Kind::Write;
            if (onRequest) onRequest(request);
        };
    }

    void Connect() {
        ASSERT_TRUE(host.Connect());
        ASSERT_TRUE(Session(online, 0));
        ASSERT_TRUE(host.WaitForWorker());
        ASSERT_EQ(control->CountUpdates(UI_NOTIFY_CONSISTENCY_RESULT, L"success"), 1u);
        Forget();
    }
    void Forget() {
        control->allUpdates.clear();
        host.ForgetCalls();
        reads = writes = 0;
    }

    bool Session(LONG context, LONG code, const wchar_t* text = L"") {
        return dtm.Ask(&IParameterAccess::ManageEditSession, context, code, text);
    }
    void Read(const wchar_t* requester, LONG id, VARIANT_BOOL front = VARIANT_FALSE) {
        EXPECT_EQ(
            dtm.As<IParameterAccess>()->RequestParameterRead(online, _bstr_t(requester).GetBSTR(), id, front),
            S_OK);
    }
    void WriteList(const wchar_t* requester, const wchar_t* text, VARIANT_BOOL front = VARIANT_FALSE) {
        EXPECT_EQ(dtm.As<IEnhancedDTMAccess>()->RequestWriteParameterList(
                      online, _bstr_t(requester).GetBSTR(), _bstr_t(text).GetBSTR(), front),
                  S_OK);
    }
    void Command(const wchar_t* requester, const wchar_t* value, VARIANT_BOOL front = VARIANT_FALSE) {
        WriteList(requester,
                  FormatText(L"<List><Parameter id='30' engineeringValue='%s'/></List>", value).c_str(),
                  front);
    }
    std::wstring Edit(LONG dataSet, LONG id, const wchar_t* value) {
        return dtm.Read(&IParameterAccess::SetEngineeringValue, dataSet, id, value);
    }
    std::wstring Describe(LONG dataSet, LONG id) {
        LONG type = 0;
        _bstr_t text;
        dtm.As<IParameterAccess>()->GetParameterDescription(dataSet, id, &type, text.GetAddress());
        return text.str();
    }

    // The worker waits for its user.
    void BlockWorker() {
        control->allUpdates.clear();
        ASSERT_TRUE(dtm.Ask(&IMethodInteraction::QueueMethodRequest, harnoth, L"method_set_calibrate"));
        ASSERT_TRUE(host.RunUntil([&] {
            return std::ranges::any_of(control->allUpdates, [](const auto& update) {
                return update.first == UI_NOTIFY_METHOD_PAGE;
            });
        }));
        reads = writes = 0;
    }
    void UnblockWorker() {
        EXPECT_TRUE(dtm.Ask(&IMethodInteraction::CancelMethod, L""));
        ASSERT_TRUE(host.WaitForWorker());
    }

    // Whether the DTM has accepted the code, and what came of it.
    std::wstring Run(LONG context, LONG code, const wchar_t* text) {
        EXPECT_TRUE(Session(offline, 2));  // which tells the frame of the edits before
        EXPECT_TRUE(host.WaitForWorker());
        Forget();
        std::wstring effects = Session(context, code, text) ? L"accepted" : L"refused";
        EXPECT_TRUE(host.WaitForWorker());
        host.RunFor(5);  // what is posted to the frame's thread
        if (writes || reads) effects += writes ? L" write" : L" read";
        if (!host.CallsOf(L"OnPrint").empty()) effects += L" print";
        if (!host.CallsOf(L"OnAuditTrailEvent").empty()) effects += L" audit";
        for (const auto& [kind, payload] : control->allUpdates) {
            switch (kind) {
                case UI_NOTIFY_CONSISTENCY_RESULT: effects += L" " + payload; break;
                case UI_NOTIFY_WRITE_LIST_FAILED: effects += L" failed"; break;
                case UI_NOTIFY_WRITE_LIST_DONE: effects += L" done"; break;
                case UI_NOTIFY_EDIT_ACTION:
                case UI_NOTIFY_DISCONNECT_ACTION: effects += L" action"; break;
            }
        }
        return effects;
    }

    ActuatorDtmHost host;
    HostedDtm& dtm = host.dtm;
    Actuator& actuator = host.channel->actuator;
    ActuatorDtmHost::Control control = host.Open(1001, harnoth);
    std::function<void(DeviceRequest&)> onRequest;
    int reads = 0;
    int writes = 0;
};

}  // namespace

// --- Descriptions ---

TEST_F(ActuatorDtmPages, DescribesTheUserInterfaces) {
    const auto access = dtm.As<IParameterAccess>();
    EXPECT_THAT(dtm.Read(&IParameterAccess::GetLayoutDescription, L"Dravik.UICtrl", offline),
                HasSubstr(L"<Entry"));
    EXPECT_THAT(Describe(offline, deadband), HasSubstr(L"name=\"var_Deadband\""));
    EXPECT_THAT(dtm.Read(&IParameterAccess::GetViewData, offline,
                         L"<ListOfControls><Control tag='7'/></ListOfControls>"),
                HasSubstr(L"name=\"var_Deadband\""));
    EXPECT_EQ(access->SetEngineeringValue(offline, deadband, _bstr_t(L"4.1").GetBSTR(), nullptr), S_OK);
    EXPECT_THAT(Describe(offline, deadband), HasSubstr(L" value=\"4.1\""));
    EXPECT_NE(Edit(offline, deadband, L"99"), L"");

    _bstr_t untouched;
    EXPECT_EQ(access->GetLayoutDescription(nullptr, 5, untouched.GetAddress()), E_FAIL);
    HostedDtm& fresh = host.AddDtm(L"Quorvane.DTMCore");
    EXPECT_EQ(fresh.As<IParameterAccess>()->GetViewData(offline, nullptr, untouched.GetAddress()), E_FAIL)
        << "it has no device type yet";
    EXPECT_FALSE(fresh.Ask(&IParameterAccess::ManageEditSession, offline, 2, L""));
}

// Until then the offline page stays as it is, also under whoever types there.
TEST_F(ActuatorDtmPages, ShowsWhatANewerCardHasAfterTheUpload) {
    const ActuatorDtmHost::Control offlinePage = host.Open(2, L"Dravik.UICtrl");
    const auto expectProtection = [this](bool inOffline, bool inOnline) {
        ASSERT_TRUE(host.WaitForWorker());
        const auto find = [&](const wchar_t* page, LONG dataSet) {
            const std::wstring layout = dtm.Read(&IParameterAccess::GetLayoutDescription, page, dataSet);
            return layout.find(L"\"Protection\"") != layout.npos;
        };
        EXPECT_EQ(find(L"Dravik.UICtrl", offline), inOffline);
        EXPECT_EQ(find(L"TalvexOnline.UICtrl", online), inOnline);
    };
    actuator.SetCard("VORT 1.22");
    ASSERT_TRUE(host.Connect());
    expectProtection(false, false);
    ASSERT_TRUE(dtm.ReleaseCommunication());

    offlinePage->allUpdates.clear();
    actuator.SetCard("VORT 1.23");
    ASSERT_TRUE(host.Connect());
    expectProtection(false, true);
    EXPECT_EQ(offlinePage->CountUpdates(UI_NOTIFY_VALUE_CHANGED, L""), 0u);
    EXPECT_TRUE(dtm.Ask(&IDtmOnlineParameter::UploadRequest, L"upload", L"FDT"));
    expectProtection(true, true);
}

TEST_F(ActuatorDtmPages, TellsWhichDataSetAFunctionEdits) {
    const auto evaluate = [&](const std::wstring& call, HRESULT expected) {
        LONG dataSet = 77;
        EXPECT_EQ(dtm.As<IParameterAccess>()->EvaluateFunctionXML(_bstr_t(call).GetBSTR(), &dataSet),
                  expected);
        return dataSet;
    };
    EXPECT_EQ(evaluate(FunctionCallDocument(2), S_OK), offline);
    EXPECT_EQ(evaluate(FunctionCallDocument(3), S_OK), online);
    EXPECT_EQ(evaluate(FunctionCallDocument(1000), S_OK), 77);
    EXPECT_EQ(evaluate(L"<FDT/>", E_FAIL), 77);
    EXPECT_EQ(evaluate(L"no XML", E_FAIL), 77);
}

// --- Edit sessions ---

TEST_F(ActuatorDtmPages, DoesWhatEachCodeMeansInEachContext) {
    constexpr wchar_t documentation[] =
        L"<UserDocumentation functionId='10'><DocumentationData><a/></DocumentationData></UserDocumentation>";
    const struct {
        LONG code;
        const wchar_t* text;
        const wchar_t* online;
        const wchar_t* offline;
        const wchar_t* disconnected;  // in the online context
    } cases[] = {
        {0, L"", L"accepted canceled", L"accepted", L"accepted canceled"},
        {1, L"other", L"accepted", L"accepted", L"accepted"},
        {2, L"", L"accepted", L"accepted", L"accepted"},
        {2, list, L"accepted write done", L"accepted", L"accepted"},
        {3, L"", L"accepted", L"accepted", L"accepted"},
        {4, L"7", L"accepted read", L"accepted", L"accepted"},
        {4, L"seven", L"refused", L"refused", L"refused"},
        {5, L"7", L"accepted write", L"accepted", L"accepted"},
        {6, L"", L"accepted", L"accepted", L"accepted"},
        {7, L"", L"accepted", L"accepted", L"accepted"},
        {8, L"2", L"accepted print", L"accepted print", L"accepted print"},
        {9, documentation, L"accepted done", L"accepted", L"accepted"},
        {11, L"It has failed.", L"accepted audit", L"accepted audit", L"accepted audit"},
        {12, L"<ListOfControls><Control tag='7'/></ListOfControls>", L"refused", L"refused", L"refused"},
        {13, L"7", L"refused", L"refused", L"refused"},
        {14, list, L"accepted write done", L"accepted", L"accepted failed"},
        {14, L"", L"accepted failed", L"accepted", L"accepted failed"},
        {77, list, L"accepted write done", L"accepted", L"accepted"},
        {77, L"", L"accepted", L"accepted", L"accepted"},
        {1, L"CancelConsistencyUpload", L"refused", L"refused",
         L"refused"},  // last, since it forgets the check
    };
    Connect();
    for (const bool isConnected : {true, false}) {
        for (const auto& row : cases) {
            SCOPED_TRACE(testing::Message() << "code " << row.code << ", connected: " << isConnected);
            const wchar_t* expected = isConnected ? row.online : row.disconnected;
            EXPECT_EQ(Run(0, row.code, row.text), expected);
            EXPECT_EQ(Run(online, row.code, row.text), expected);
            EXPECT_EQ(Run(offline, row.code, row.text), row.offline);
            EXPECT_EQ(Run(userParameters, row.code, row.text), row.offline);
        }
        if (isConnected) {
            ASSERT_TRUE(dtm.ReleaseCommunication());
        }
    }
}

TEST_F(ActuatorDtmPages, AppliesOrDropsTheEdits) {
    const ActuatorDtmHost::Control offlinePage = host.Open(2, L"Dravik.UICtrl");
    EXPECT_EQ(Edit(offline, deadband, L"4.1"), L"");
    ASSERT_TRUE(Session(offline, 3));
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_THAT(Describe(offline, deadband), Not(HasSubstr(L" value=\"4.1\"")));

    // A refused lock is told; the value stays, and goes with the next one.
    Edit(offline, deadband, L"4.2");
    Forget();
    host.OnCall(L"LockDataSet", [](FrameCall& call) { call.accepted = false; });
    ASSERT_TRUE(Session(offline, 2));
    ASSERT_TRUE(host.WaitForWorker());
    host.OnCall(L"LockDataSet", nullptr);
    EXPECT_EQ(host.CallsOf(L"OnErrorMessage").size(), 1u);
    EXPECT_TRUE(host.CallsOf(L"SaveRequest").empty());
    EXPECT_FALSE(host.CallsOf(L"OnAuditTrailEvent").empty());
    ASSERT_EQ(dtm.Save(), S_OK);
    const auto saved = dtm.dataSet;
    Edit(offline, 8, L"3.0");
    ASSERT_TRUE(Session(offline, 2));
    ASSERT_TRUE(host.WaitForCall(L"SaveRequest"));
    ASSERT_TRUE(host.RunUntil([&] { return dtm.lockCount == 0; }));
    EXPECT_TRUE(host.RunUntil([&] { return offlinePage->CountUpdates(UI_NOTIFY_REFRESH, L"") == 2; }));
    ASSERT_TRUE(dtm.Release());
    ASSERT_TRUE(dtm.Load());
    EXPECT_THAT(Describe(offline, deadband), HasSubstr(L" value=\"4.2\""));
    EXPECT_THAT(Describe(offline, 8), HasSubstr(L" value=\"3.0\""));
    ASSERT_TRUE(dtm.Release());
    dtm.dataSet = saved;
    ASSERT_TRUE(dtm.Load());
    EXPECT_THAT(Describe(offline, deadband), HasSubstr(L" value=\"4.2\"")) << "lock or not, a save has it";
}

TEST_F(ActuatorDtmPages, PrintsWhatTheUserHasWrittenLast) {
    for (const wchar_t* text : {L"first", L"second"}) {
        const std::wstring document = L"<UserDocumentation functionId='2'><DocumentationData>" +
                                      std::wstring(text) + L"</DocumentationData></UserDocumentation>";
        ASSERT_TRUE(Session(offline, 9, document.c_str()));
    }
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_THAT(dtm.Read(&IDtmDocumentation::GetDocumentation, FunctionCallDocument(2)),
                HasSubstr(L"second"));
}

// --- Reads and writes ---

TEST_F(ActuatorDtmPages, KeepsRoomInTheQueueWhilePagesAskOnAndOn) {
    Connect();
    BlockWorker();
    for (int i = 0; i < 200; ++i) {
        Read(harnoth, deadband);
        Read(other, deadband);
    }
    EXPECT_TRUE(Session(offline, 2)) << "the offline page's OK";
    UnblockWorker();
    EXPECT_EQ(reads, 2);

    BlockWorker();
    for (int i = 0; i < 100; ++i) Read(harnoth, deadband, VARIANT_TRUE);
    EXPECT_FALSE(Session(offline, 2));
    VARIANT_BOOL isTaken = VARIANT_FALSE;
    dtm.As<IDTMBaseServices>()->SetItem(_bstr_t(L"MaxNumberOfWorkerQueueItems").GetBSTR(), _variant_t(L"101"),
                                        &isTaken);
    EXPECT_TRUE(Session(offline, 2));
    EXPECT_FALSE(Session(offline, 2));
    EXPECT_TRUE(dtm.Ask(&IParameterAccess::CancelParameterReadRequests, other, VARIANT_FALSE));
    EXPECT_FALSE(Session(offline, 2));
    EXPECT_TRUE(dtm.Ask(&IParameterAccess::CancelParameterReadRequests, other, VARIANT_TRUE));
    EXPECT_TRUE(Session(offline, 2));
    UnblockWorker();
    EXPECT_EQ(reads, 0);
}

TEST_F(ActuatorDtmPages, TellsTheEndOfAWriteListUnlessItsPageTakesItBack) {
    Connect();
    BlockWorker();
    WriteList(harnoth, list);
    WriteList(other, list);
    dtm.As<IParameterAccess>()->RequestParameterWrite(online, _bstr_t(harnoth).GetBSTR(), deadband,
                                                      VARIANT_FALSE);
    EXPECT_TRUE(dtm.Ask(&IParameterAccess::CancelParameterWriteRequests, harnoth, VARIANT_FALSE));
    host.RunFor(20);
    EXPECT_EQ(control->CountUpdates(UI_NOTIFY_WRITE_LIST_FAILED, harnoth), 0u);
    EXPECT_TRUE(dtm.Ask(&IParameterAccess::CancelParameterWriteRequests, harnoth, VARIANT_TRUE));
    UnblockWorker();
    EXPECT_EQ(control->CountUpdates(UI_NOTIFY_WRITE_LIST_FAILED, other), 1u);
    EXPECT_EQ(writes, 0);
}

TEST_F(ActuatorDtmPages, WritesWhatWasEditedWhateverIsReadBeforeThat) {
    Connect();
    BlockWorker();
    EXPECT_EQ(Edit(online, deadband, L"4.1"), L"");
    Read(harnoth, deadband);
    dtm.As<IParameterAccess>()->RequestParameterWrite(online, _bstr_t(harnoth).GetBSTR(), deadband,
                                                      VARIANT_FALSE);
    UnblockWorker();
    EXPECT_EQ(actuator.Read(0, 3), Bytes{41});
    EXPECT_TRUE(Session(offline, 2));
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_EQ(host.CallsOf(L"OnAuditTrailEvent").size(), 1u);
}

TEST_F(ActuatorDtmPages, WritesNothingBesideValuesThatCannotBeRead) {
    Connect();
    const std::function<Bytes()> answers[] = {
        []() -> Bytes { throw DeviceError::InvalidRange; },
        [] { return Bytes(); },
    };
    for (const auto& answer : answers) {
        Forget();
        actuator.SetRecord(0, 17, Actuator::Record{.read = answer, .write = [](const Bytes&) {}});
        WriteList(harnoth, L"<List><Parameter id='22' engineeringValue='0'/></List>");
        ASSERT_TRUE(host.WaitForWorker());
        EXPECT_EQ(control->CountUpdates(UI_NOTIFY_WRITE_LIST_FAILED, harnoth), 1u);
        EXPECT_EQ(writes, 0);
    }
}

// Somebody may have stopped the valve since the click.
TEST_F(ActuatorDtmPages, CarriesOutNoMovementThatHasWaitedTooLong) {
    const auto goTo = [this](int percent) {
        WriteList(harnoth, FormatText(L"<List><Parameter id='31' engineeringValue='%d'/>"
                                      L"<Parameter id='30' engineeringValue='16'/></List>",
                                      percent)
                               .c_str());
    };
    Connect();
    goTo(30);
    ASSERT_TRUE(host.WaitForWorker());
    Forget();
    BlockWorker();
    for (const wchar_t* value : {L"4", L"1", L"8", L"32"}) Command(harnoth, value);
    EXPECT_EQ(Edit(online, 30, L"2"), L"");
    EXPECT_TRUE(Session(online, 5, L"30"));
    goTo(80);  // the position alone might move it: it stands on positioning already
    std::vector<ULONG> commands;
    onRequest = [&](DeviceRequest& request) {
        if (request.kind == Kind::Write) commands.push_back(ToNumber(request.data));
    };
    host.RunFor(6100);
    UnblockWorker();
    EXPECT_THAT(commands, testing::ElementsAre(1, 8));
    EXPECT_EQ(control->CountUpdates(UI_NOTIFY_WRITE_LIST_FAILED, harnoth), 3u);
    EXPECT_EQ(control->CountUpdates(UI_NOTIFY_WRITE_LIST_DONE, harnoth), 2u);
}

// The movement that is asked for after it may come too late, and the valve has to stand by then.
TEST_F(ActuatorDtmPages, StopsTheValveBeforeAllElse) {
    const auto click = [this](const wchar_t* page, const wchar_t* value) {
        EXPECT_TRUE(dtm.Ask(&IParameterAccess::CancelParameterWriteRequests, page, VARIANT_FALSE));
        Command(page, value, VARIANT_TRUE);
    };
    const std::function<void(const wchar_t* value)> ways[] = {
        [&](const wchar_t* value) { click(harnoth, value); },
        [&](const wchar_t* value) { click(other, value); },
        [&](const wchar_t* value) { Command(L"", value); },
        [&](const wchar_t* value) {
            EXPECT_EQ(Edit(online, 30, value), L"");
            EXPECT_TRUE(Session(online, 5, L"30"));
        },
        [&](const wchar_t* value) {
            EXPECT_EQ(Edit(online, 30, value), L"");
            dtm.As<IParameterAccess>()->RequestParameterWrite(online, _bstr_t(other).GetBSTR(), 30,
                                                              VARIANT_FALSE);
        },
    };
    Connect();
    std::vector<ULONG> commands;
    onRequest = [&](DeviceRequest& request) {
        if (request.kind == Kind::Write) commands.push_back(ToNumber(request.data));
    };
    for (std::size_t first = 0; first < std::size(ways); ++first) {
        for (std::size_t next = 0; next < std::size(ways); ++next) {
            SCOPED_TRACE(testing::Message() << first << " then " << next);
            BlockWorker();
            for (const wchar_t* value : {L"4", L"8", L"1"}) ways[first](value);
            for (const wchar_t* value : {L"2", L"32"}) ways[next](value);
            UnblockWorker();
            EXPECT_THAT(std::exchange(commands, {}), testing::ElementsAre(8, 1, 32));
            EXPECT_EQ(control->CountUpdates(UI_NOTIFY_WRITE_LIST_FAILED, harnoth), 0u);
        }
    }

    BlockWorker();
    Command(harnoth, L"0");  // "Stop", too
    host.RunFor(6100);
    Command(harnoth, L"4");
    UnblockWorker();
    EXPECT_THAT(std::exchange(commands, {}), testing::ElementsAre(0, 4));

    BlockWorker();
    for (const wchar_t* value : {L"8", L"1", L"1"}) Command(harnoth, value);
    WriteList(harnoth,
              L"<List><Parameter id='9999' engineeringValue='1'/>"
              L"<Parameter id='30' engineeringValue='1'/></List>");
    UnblockWorker();
    EXPECT_THAT(std::exchange(commands, {}), testing::ElementsAre(8, 1)) << "the last list cannot be written";

    BlockWorker();
    click(harnoth, L"8");
    EXPECT_TRUE(dtm.Ask(&IParameterAccess::CancelParameterWriteRequests, other, VARIANT_TRUE));
    EXPECT_TRUE(dtm.Ask(&IDtmOnlineParameter::UploadRequest, L"upload", L"FDT"));
    Read(harnoth, deadband, VARIANT_TRUE);
    onRequest = [&](DeviceRequest& request) {
        if (request.kind != Kind::Write) return;
        commands.push_back(ToNumber(request.data));
        EXPECT_EQ(reads, 0);
    };
    UnblockWorker();
    EXPECT_THAT(commands, testing::ElementsAre(8));
    EXPECT_GT(reads, 1);
}

TEST_F(ActuatorDtmPages, WritesTheLastEditOfAValue) {
    Connect();
    BlockWorker();
    for (const wchar_t* value : {L"1.1", L"2.2"}) {
        EXPECT_EQ(Edit(online, deadband, value), L"");
        EXPECT_TRUE(Session(online, 5, L"7"));
    }
    UnblockWorker();
    EXPECT_EQ(actuator.Read(0, 3), Bytes{22});
}

// Each attempt may take seconds, and whatever else is asked for waits behind them.
TEST_F(ActuatorDtmPages, TriesSeldomToConnectOverACutBus) {
    Connect();
    int connects = 0;
    onRequest = [&](DeviceRequest& request) { connects += request.kind == Kind::Connect; };
    host.channel->SetBusCut(true);
    for (LONG id = 5; id < 25; ++id) Read(harnoth, id);
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_THAT(connects, testing::AllOf(testing::Ge(1), testing::Le(2)));
    onRequest = nullptr;
}

TEST_F(ActuatorDtmPages, EndsAWriteListAtTheFirstFailure) {
    Connect();
    const wchar_t* faults[] = {
        L"<Parameter id='7' engineeringValue='99'/>", L"<Parameter id='9999' engineeringValue='1'/>",
        L"<Parameter engineeringValue='1'/>",         L"<Parameter id='25'/>",
        L"<Parameter id='x' engineeringValue='1'/>",
        L"<Parameter id='20' engineeringValue='1'/>",  // which this actuator lacks
    };
    for (const wchar_t* fault : faults) {
        SCOPED_TRACE(fault);
        Forget();
        actuator.SetRecord(0, 3, Bytes{32});
        const std::wstring text = L"<List><Parameter id='7' engineeringValue='4.1'/>" + std::wstring(fault) +
                                  L"<Parameter id='7' engineeringValue='4.2'/></List>";
        WriteList(harnoth, text.c_str());
        ASSERT_TRUE(host.WaitForWorker());
        EXPECT_EQ(control->CountUpdates(UI_NOTIFY_WRITE_LIST_FAILED, harnoth), 1u);
        EXPECT_EQ(control->CountUpdates(UI_NOTIFY_WRITE_LIST_DONE, harnoth), 0u);
        EXPECT_EQ(actuator.Read(0, 3), Bytes{41});
    }
}

// --- The gate in front of the actuator ---

TEST_F(ActuatorDtmPages, TriesAFailedStartOnlyAgainWhenItIsAsked) {
    ASSERT_TRUE(host.Connect());
    ASSERT_TRUE(host.WaitForWorker());
    onRequest = [](DeviceRequest& request) {
        if (request.kind == Kind::Read && request.index != 0) request.errorCode = L"00A0";
    };
    Forget();
    ASSERT_TRUE(Session(online, 0));
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_EQ(control->CountUpdates(UI_NOTIFY_CONSISTENCY_RESULT, L"error"), 1u);

    // The page tells its user, reports it, and reads on.
    Forget();
    EXPECT_TRUE(Session(online, 11, L"It has failed."));
    Read(harnoth, deadband);
    WriteList(harnoth, list);
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_EQ(reads + writes, 0);
    EXPECT_THAT(host.CallsOf(L"OnAuditTrailEvent").at(0).arguments[1], HasSubstr(L"It has failed."));
    EXPECT_EQ(control->CountUpdates(UI_NOTIFY_WRITE_LIST_FAILED, harnoth), 1u);

    onRequest = nullptr;
    ASSERT_TRUE(Session(online, 0));
    Read(harnoth, deadband);
    ASSERT_TRUE(host.WaitForWorker());
    EXPECT_EQ(control->CountUpdates(UI_NOTIFY_CONSISTENCY_RESULT, L"success"), 1u);
    EXPECT_THAT(Describe(online, deadband), HasSubstr(L" value=\"3.2\""));
}
