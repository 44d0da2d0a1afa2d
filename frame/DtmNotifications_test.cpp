// What a running DTM tells the frame, and what it asks of the project.

#include <gtest/gtest.h>

#include "dtm/documents/AuditTrailEvent.h"
#include "dtm/runtime/FailureOf.h"
#include "dtm/runtime/LogCapture.h"
#include "frame/testing/GenericDtmHost.h"

namespace {

// Each test runs once per frame version, which it reads with GetParam(). The members are built in
// this order and destroyed in reverse, so the log exists before the host starts its DTM and is
// still there while the host goes down.
class DtmNotifications : public testing::TestWithParam<FrameVersion> {
protected:
    // The arguments of the only call of that method since the last time, or nothing.
    std::vector<std::wstring> TakeCall(const wchar_t* method) {
        // The calls are copied before ForgetCalls drops the record. More than one call fails the
        // test, but the arguments of the first are still returned, so the caller's comparison goes
        // on.
        const std::vector<FrameCall> calls = host.CallsOf(method);
        EXPECT_LE(calls.size(), 1u);
        host.ForgetCalls();
        return calls.empty() ? std::vector<std::wstring>() : calls[0].arguments;
    }

    LogCapture log{L"LOG_LEVEL_ERROR"};
    GenericDtmHost host{GetParam()};
    HostedDtm& hosted = host.AddRunningDtm();
};

INSTANTIATE_TEST_SUITE_P(BothVersions, DtmNotifications,
                         testing::Values(FrameVersion::v1_2, FrameVersion::v1_2_1));

using Arguments = std::vector<std::wstring>;

}  // namespace

TEST_P(DtmNotifications, AnswerAScanInTheFormThatTheFrameKnows) {
    // A document in the namespace of the topology scan schema goes out through OnScanResponse.
    // Anything else, whether other XML or no XML, goes unchanged through OnDtmScanResponse.
    const std::wstring known = L"<TopologyScan xmlns='x-schema:DTMTopologyScanSchema.xml'/>";
    host.dtm->SignalScanResponse(L"id", known);
    EXPECT_EQ(TakeCall(L"OnScanResponse"), (Arguments{L"id", known}));
    for (const wchar_t* other : {L"<Scan xmlns='x-schema:Other.xml'/>", L"nonsense"}) {
        host.dtm->SignalScanResponse(L"id", other);
        EXPECT_EQ(TakeCall(L"OnDtmScanResponse"), (Arguments{L"id", other}));
    }
    // QueryInterface now answers E_NOINTERFACE for the interface of OnDtmScanResponse. Under v1_2
    // the DTM falls back to OnScanResponse and wraps the text in a TopologyScan element; under
    // v1_2_1 no such call comes. Neither case counts as an error in the log.
    host.Withhold(IDtmScanEvents::iid);
    host.dtm->SignalScanResponse(L"id", L"nonsense");
    const Arguments answer = TakeCall(L"OnScanResponse");
    ASSERT_EQ(answer.size(), GetParam() == FrameVersion::v1_2 ? 2u : 0u);
    if (!answer.empty()) {
        EXPECT_NE(answer[1].find(L"<TopologyScan "), std::wstring::npos);
    }
    EXPECT_TRUE(log.GetRecords().empty());
}

TEST_P(DtmNotifications, ReachTheFrameOnlyWhenTheyMakeSense) {
    // The calls of the start are dropped, so that TakeCall and Calls() below see just what each
    // signal causes.
    host.ForgetCalls();
    host.dtm->SignalPrint(CGenericDtm::controlFunction, true);
    const Arguments printed = TakeCall(L"OnPrint");
    ASSERT_EQ(printed.size(), 2u);
    EXPECT_NE(printed[1].find(L"func:functionId=\"2\""), std::wstring::npos);
    host.dtm->SignalPrint(CGenericDtm::plainFunction, true);
    EXPECT_TRUE(host.Calls().empty()) << "it is not printable";

    CAuditTrailEvent event;
    event.Create(CAuditTrailEvent::FunctionEvent);
    event.InitFunctionEvent(L"opened");
    host.dtm->SignalAuditTrailEvent(event.GetXML());
    EXPECT_EQ(TakeCall(L"OnAuditTrailEvent"), (Arguments{hosted.SystemTag(), event.GetXML()}));
    // The element No makes the event unfit for the audit trail schema, so the DTM keeps it to
    // itself and no method of the frame is called.
    host.dtm->SignalAuditTrailEvent(L"<FDT xmlns='x-schema:DTMAuditTrailSchema.xml'><No/></FDT>");
    EXPECT_TRUE(host.Calls().empty());
}

TEST_P(DtmNotifications, LogWhatTheFrameRefuses) {
    // One notification with the log text expected for a failed call and for a call that succeeds
    // but is answered with no. The number -2147467259 is E_FAIL, 0x80004005, read as a signed
    // decimal; a refusal under S_OK is logged with 0.
    struct Case {
        const wchar_t* method;
        std::function<bool()> tell;  // whether the frame has taken it
        const wchar_t* failed;
        const wchar_t* refused = nullptr;  // only of those that the frame answers
    };
    CGenericDtm& dtm = *host.dtm;
    const Case cases[] = {
        {L"SaveRequest", [&] { return dtm.SignalSaveRequest(); }, L"SaveRequest failed!\n-2147467259",
         L"SaveRequest was not accepted!"},
        {L"OnStartTransaction", [&] { return dtm.SignalAuditTrailTransaction(true); },
         L"OnStartTransaction failed!\n-2147467259", L"OnStartTransaction failed!\n0"},
        {L"OnEndTransaction", [&] { return dtm.SignalAuditTrailTransaction(false); },
         L"OnEndTransaction failed!\n-2147467259", L"OnEndTransaction failed!\n0"},
        {L"OnErrorMessage", [&] { return dtm.SignalError(L"text"), false; },
         L"OnErrorMessage failed!\n-2147467259"},
    };
    for (const Case& each : cases) {
        // Sets the frame's answer, sends the notification and returns the newest log record, or an
        // empty text if none was added. For OnErrorMessage the expected outcome is false
        // throughout, because it has no flag and its refused text is null.
        const auto tell = [&](HRESULT result, bool accepted) {
            host.OnCall(each.method, [&](FrameCall& call) {
                call.result = result;
                call.accepted = accepted;
            });
            const std::size_t before = log.GetRecords().size();
            EXPECT_EQ(each.tell(), each.refused && result == S_OK && accepted) << each.method;
            const std::vector<std::wstring> records = log.GetRecords();
            return records.size() == before ? L"" : records.back();
        };
        EXPECT_EQ(tell(S_OK, true), L"");
        EXPECT_NE(tell(E_FAIL, true).find(each.failed), std::wstring::npos) << each.method;
        if (each.refused) {
            EXPECT_NE(tell(S_OK, false).find(each.refused), std::wstring::npos) << each.method;
        }
        // The handler refers to locals of tell that have ended, so it is removed before anything
        // else can call the method.
        host.OnCall(each.method, nullptr);
    }
}

TEST_P(DtmNotifications, ManageTheDtmsBelowAChannel) {
    IContainerServices& services = *host.dtm;
    host.dtm->AddChannel(L"/c", host.dtm->CreateChannel(0, host.dtm, nullptr, nullptr, 0));
    const std::wstring path = hosted.SystemTag() + L"/c";
    // The host keeps children by channel path. With one entry here, CreateChild names the new
    // child after the path with "/2" at the end.
    host.children[path] = {L"first"};
    const std::wstring created = services.CreateChild(L"/c", L"description");
    EXPECT_EQ(TakeCall(L"CreateChild"), (Arguments{L"description", path}));
    // GetChildren appends to the list: first and created from the first call, then created again
    // once first is deleted, all behind kept.
    Arguments tags = {L"kept"};
    services.GetChildren(L"/c", tags);
    services.DeleteChild(L"/c", L"first");
    services.GetChildren(L"/c", tags);
    EXPECT_EQ(tags, (Arguments{L"kept", L"first", created, created}));

    const auto getChildren = [&](const wchar_t* channel) {
        return FailureOf([&] { services.GetChildren(channel, tags); });
    };
    // The tag is no longer in the list, so the frame says no while the call itself succeeds; hence
    // hr=0 in the failure.
    EXPECT_EQ(FailureOf([&] { services.DeleteChild(L"/c", L"first"); }),
              L"583 IFdtTopology::DeleteChild hr=0");
    EXPECT_EQ(getChildren(L"/d"), L"582");
    host.OnCall(L"GetChildNodes", [](FrameCall& call) { call.result = E_FAIL; });
    EXPECT_EQ(getChildren(L"/c"), L"583 IFdtTopology::GetChildren hr=-2147467259");
    // GetChildNodes would still fail, but the missing interface is reported instead, since the DTM
    // has to get it before it can call.
    host.Withhold(IFdtTopology::iid);
    EXPECT_EQ(getChildren(L"/c"), L"540 IFdtTopology");
}
