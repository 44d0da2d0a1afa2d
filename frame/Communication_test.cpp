// What can go wrong on the road to the device, and what is left of the connection then.

#include <random>
#include <set>

#include "dtm/communication/ProtocolId.h"
#include "dtm/runtime/ComApartment.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/FailureOf.h"
#include "dtm/runtime/XMLLoader.h"
#include "frame/testing/CountThreads.h"
#include "frame/testing/TestDevice.h"
#include "platform/system/Clock.h"
#include "platform/system/ThreadQueue.h"
#include "platform/system/Wait.h"
#include "platform/window/Message.h"
#include "platform/window/WindowTest.h"

namespace {

using Kind = DeviceRequest::Kind;

const std::wstring noAnswer = L"568 0";

class Communication : public DeviceTest {
protected:
    // Does this to requests of one kind only.
    void On(Kind kind, std::function<void(DeviceRequest&)> change) {
        channel->onRequest = [kind, change = std::move(change)](DeviceRequest& request) {
            if (request.kind == kind) change(request);
        };
    }
    std::wstring TryToConnect() {
        std::wstring failure;
        OnDeviceThread([&] { failure = FailureOf([&] { access.Reconnect(); }); });
        return failure;
    }
};

TEST_F(Communication, ComesBackFromAFailedConnect) {
    const std::wstring noReference =
        L"<FDT><ConnectResponse communicationReference="
        L"'00000000-0000-0000-0000-000000000000'/></FDT>";
    struct Case {
        std::function<void(DeviceRequest&)> change;
        std::wstring failure;
        ConnectionState state;
    };
    const Case cases[] = {
        {[](auto& request) { request.accepted = false; }, L"567", ConnectionState::Failed},
        {[](auto& request) { request.result = E_FAIL; }, L"549 -2147467259", ConnectionState::Failed},
        {[](auto& request) { request.count = 0; }, noAnswer, ConnectionState::Closed},
        {[&](auto& request) { request.document = noReference; }, L"578", ConnectionState::Failed},
    };
    for (const Case& each : cases) {
        On(Kind::Connect, each.change);
        access.SetTimeouts(each.failure == noAnswer ? 10 : 5000, 5000, 5000);
        EXPECT_EQ(TryToConnect(), each.failure);
        EXPECT_EQ(provider.GetConnectionState(), each.state);
        ExpectConnected(false);
    }
    EXPECT_EQ(dtm.GetInfo(), noReference);

    channel->onRequest = nullptr;
    channel->actuator.busAddress = 5;
    EXPECT_TRUE(TryToConnect().starts_with(L"563 "));
    OnDeviceThread([&] { access.Connect(5, 0, {}); });
    ExpectConnected(true);
}

TEST_F(Communication, StaysConnectedAfterAFailedDisconnect) {
    EXPECT_EQ(TryToConnect(), L"");
    const std::pair<std::function<void(DeviceRequest&)>, std::wstring> cases[] = {
        {[](auto& request) { request.accepted = false; }, L"567"},
        {[](auto& request) { request.result = E_FAIL; }, L"549"},
        {[](auto& request) { request.communicationError = L"busy"; }, L"563"},
        {[](auto& request) { request.count = 0; }, L"568"},
    };
    for (const auto& [change, failure] : cases) {
        On(Kind::Disconnect, change);
        access.SetTimeouts(5000, 5000, failure == L"568" ? 10 : 5000);
        OnDeviceThread([&] { EXPECT_EQ(FailureOf([&] { access.Disconnect(); }).substr(0, 3), failure); });
        ExpectConnected(true);
    }
    // Only one connection at a time.
    OnDeviceThread([&] { EXPECT_EQ(FailureOf([&] { provider.ConnectRequest(L"id", {}, {}); }), L"2402"); });
    ExpectConnected(true);
}

TEST_F(Communication, NeedsAConnectionAndAnInvokeId) {
    OnDeviceThread([&] {
        EXPECT_EQ(FailureOf([&] { provider.TransactionRequest(L"id", L"<FDT/>"); }), L"546");
        EXPECT_EQ(FailureOf([&] { provider.SequenceBegin(L"<FDT/>"); }), L"546");
        access.Reconnect();
        EXPECT_EQ(FailureOf([&] { provider.TransactionRequest({}, L"<FDT/>"); }), L"551");
        EXPECT_EQ(FailureOf([&] { provider.SequenceBegin(L"<FDT/>"); }), L"549 -2147467263");  // E_NOTIMPL
        EXPECT_NE(provider.GetSupportedProtocols().view().find(L"036D1499"), std::wstring::npos);
    });
    provider.Stop();
    OnDeviceThread([&] { EXPECT_EQ(FailureOf([&] { access.Reconnect(); }), L"528"); });
}

// The answer to a connect request and the end of its wait come at the same moment, on two threads.
TEST_F(Communication, SettlesTheStatesWhenAConnectAnswerComesLate) {
    constexpr DWORD delay = 12;
    On(Kind::Connect, [](DeviceRequest& request) { request.delay = delay; });
    dtm.onOnline = [] { Sleep(2); };  // so that the wait often ends in the middle of an answer
    int connected = 0;
    for (int i = 0; i < 100; ++i) {
        constexpr DWORD timeouts[] = {1, delay - 1, delay, delay + 1, 500};
        access.SetTimeouts(timeouts[i % 5], 5000, 5000);
        const std::wstring failure = TryToConnect();
        host.RunFor(i % 3);
        EXPECT_TRUE(failure.empty() || failure == noAnswer);
        ExpectConnected(failure.empty());
        if (!failure.empty()) continue;
        ++connected;
        OnDeviceThread([&] { access.Disconnect(); });
    }
    EXPECT_GT(connected, 0);
    EXPECT_LT(connected, 100);
}

TEST_F(Communication, GivesBackAConnectionThatComesUpTooLate) {
    access.SetTimeouts(1, 5000, 5000);
    const auto connectTooLate = [&] {
        On(Kind::Connect, [](DeviceRequest& request) { request.delay = 500; });
        EXPECT_EQ(TryToConnect(), noAnswer);
        OnDeviceThread([&] { provider.AwaitLateConnections(5000); });
        EXPECT_EQ(channel->GetConnectionCount(), 1u);
        channel->onRequest = nullptr;
    };
    connectTooLate();
    access.SetTimeouts(5000, 5000, 5000);
    EXPECT_EQ(TryToConnect(), L"");
    EXPECT_EQ(channel->GetConnectionCount(), 1u);
    OnDeviceThread([&] { EXPECT_EQ(FailureOf([&] { access.Read(0, 1); }), L""); });
    OnDeviceThread([&] { access.Disconnect(); });

    access.SetTimeouts(1, 5000, 5000);
    connectTooLate();
    provider.Stop();
    EXPECT_EQ(channel->GetConnectionCount(), 0u);
}

TEST_F(Communication, GivesBackConnectionsThatComeUpDuringARelease) {
    access.SetTimeouts(1, 5000, 5000);
    On(Kind::Connect, [](DeviceRequest& request) { request.delay = 500; });
    EXPECT_EQ(TryToConnect(), noAnswer);
    EXPECT_EQ(TryToConnect(), noAnswer);
    OnDeviceThread([&] {
        provider.AwaitLateConnections(5000);
        provider.Stop();
    });
    EXPECT_EQ(channel->GetConnectionCount(), 0u);
}

TEST_F(Communication, DoesNotWaitForAnAnswerThatIsLongOverdue) {
    constexpr DWORD patience = 1000;
    access.SetTimeouts(1, 5000, 5000);
    On(Kind::Connect, [](DeviceRequest& request) { request.count = 0; });
    EXPECT_EQ(TryToConnect(), noAnswer);
    host.RunFor(patience);
    const DWORD start = GetTickCount();
    OnDeviceThread([&] { provider.AwaitLateConnections(patience); });
    EXPECT_LT(GetTickCount() - start, patience);
}

TEST_F(Communication, WakesTheWaitingThreadWhenTheParentAborts) {
    EXPECT_EQ(TryToConnect(), L"");
    On(Kind::Read, [&](DeviceRequest& request) {
        request.count = 0;
        host.Post([&] { channel->AbortConnections(); });
    });
    OnDeviceThread([&] { EXPECT_EQ(FailureOf([&] { access.Read(0, 1); }), L"568 3"); });
    ExpectConnected(false);
    EXPECT_EQ(provider.GetConnectionState(), ConnectionState::Failed);
    EXPECT_NE(dtm.GetInfo().find(L"abort"), std::wstring::npos);

    // Before there is a connection the parent has no reference to tell.
    On(Kind::Connect, [&](DeviceRequest& request) {
        request.count = 0;
        request.events->OnAbort(_bstr_t(L"of another connection").GetBSTR());
        EXPECT_EQ(dtm.GetState(), DtmState::GoingOnline);
        request.events->OnAbort(nullptr);
    });
    EXPECT_EQ(TryToConnect(), L"568 3");
    ExpectConnected(false);
}

TEST_F(Communication, EndsEveryWaitWhenItStops) {
    const auto stop = [&](DeviceRequest& request) {
        request.count = 0;
        host.Post([&] { provider.Stop(); });
    };
    On(Kind::Connect, stop);
    EXPECT_EQ(TryToConnect(), L"568 1");
    EXPECT_EQ(provider.GetConnectionState(), ConnectionState::Closed);
    EXPECT_EQ(dtm.GetState(), DtmState::CommunicationSet);

    provider.Initialize(&dtm);
    On(Kind::Read, stop);
    channel->AbortConnections();
    EXPECT_EQ(TryToConnect(), L"");
    OnDeviceThread([&] { EXPECT_TRUE(FailureOf([&] { access.Read(0, 1); }).starts_with(L"568 ")); });
    EXPECT_EQ(provider.GetConnectionState(), ConnectionState::Closed);
    EXPECT_EQ(dtm.GetState(), DtmState::CommunicationSet);
    EXPECT_EQ(channel->GetConnectionCount(), 0u);  // it was told
}

TEST_F(Communication, EndsAWaitAlsoWhenItStartsAgainAtOnce) {
    EXPECT_EQ(TryToConnect(), L"");
    On(Kind::Read, [&](DeviceRequest& request) {
        request.count = 0;
        host.Post([&] {
            provider.Stop();
            provider.Initialize(&dtm);
        });
    });
    OnDeviceThread([&] { EXPECT_TRUE(FailureOf([&] { access.Read(0, 1); }).starts_with(L"568 ")); });

    // The same before the wait has begun.
    EXPECT_EQ(TryToConnect(), L"");
    On(Kind::Read, [](DeviceRequest& request) { request.count = 0; });
    OnDeviceThread([&] {
        const _bstr_t reference = provider.GetCurrentCommunicationReference();
        provider.TransactionRequest(L"1", CDPV1XMLBuilder().BuildReadRequest(0, 1, reference));
        provider.Stop();
        provider.Initialize(&dtm);
        PendingRequest answer;
        EXPECT_EQ(provider.WaitForResponse(L"1", answer, INFINITE), WaitResult::Stopped);
    });
}

TEST_F(Communication, RefusesARequestInTheMiddleOfAWait) {
    EXPECT_EQ(TryToConnect(), L"");
    provider.GetPendingQueue().SetMessagePumping(true);
    int reads = 0;
    On(Kind::Read, [&](DeviceRequest& request) {
        ++reads;
        request.delay = 20;
    });
    OnDeviceThread([&] {
        std::wstring second;
        TestWindow window({.style = 0}, [&](UINT message, WPARAM, LPARAM) -> std::optional<LRESULT> {
            if (message != WM_APP) return std::nullopt;
            second = FailureOf([&] { access.Read(0, 1); });
            return 0;
        });
        PostMessageW(window, WM_APP, 0, 0);
        EXPECT_EQ(FailureOf([&] { access.Read(0, 1); }), L"");
        EXPECT_EQ(second, L"568 2");
        EXPECT_EQ(FailureOf([&] { access.Read(0, 1); }), L"");
    });
    EXPECT_EQ(reads, 2);
}

TEST_F(Communication, TakesNoOtherAnswerForAConnection) {
    On(Kind::Connect, [](DeviceRequest& request) {
        request.count = 0;
        request.events->OnTransactionResponse(_bstr_t(request.invokeId).GetBSTR(),
                                              _bstr_t(L"<FDT><ReadResponse/></FDT>").GetBSTR());
    });
    EXPECT_EQ(TryToConnect(), L"578");
    ExpectConnected(false);
    EXPECT_EQ(dtm.GetState(), DtmState::CommunicationSet);
    channel->onRequest = nullptr;
    EXPECT_EQ(TryToConnect(), L"");
}

// The answer is in the middle of its work then, on the communication thread.
TEST_F(Communication, EndsAfterTheAnswerThatIsBeingTaken) {
    auto ending = std::make_unique<CCommunicationProvider>();
    const auto stop = [&] {
        ending->Stop();
        EXPECT_EQ(ending->GetConnectionState(), ConnectionState::Closed);
        EXPECT_EQ(dtm.GetState(), DtmState::CommunicationSet);
    };
    const auto destroy = [&] { ending = nullptr; };
    for (const std::function<void()>& end : {std::function<void()>(stop), std::function<void()>(destroy)}) {
        const EventHandle answering(EventHandle::ManualReset);
        std::atomic<bool> isAnswered = false;
        dtm.onOnline = [&] {
            answering.Set();
            Sleep(20);
            isAnswered = true;
        };
        ending->Initialize(&dtm);
        OnDeviceThread([&] {
            ending->ConnectRequest(
                L"id", ProtocolId::ProfibusDPV1,
                CDPV1XMLBuilder().BuildConnectRequest(channel->actuator.busAddress, 0, {}));
            WaitForSingleObject(answering.Get(), INFINITE);
            end();
            EXPECT_TRUE(isAnswered);
        });
    }
}

TEST_F(Communication, DoesNotConnectWhenNoAnswerCouldArrive) {
    DWORD communicationThread = 0;
    dtm.onOnline = [&] { communicationThread = GetCurrentThreadId(); };
    EXPECT_EQ(TryToConnect(), L"");
    PostThreadMessageW(communicationThread, WM_QUIT, 0, 0);
    OnDeviceThread([&] { access.Disconnect(); });
    for (int i = 0; i < 500 && ThreadQueue::Of(communicationThread); ++i) Sleep(10);

    EXPECT_EQ(TryToConnect(), L"542");
    EXPECT_EQ(provider.GetConnectionState(), ConnectionState::Failed);
    ExpectConnected(false);
}

TEST_F(Communication, FailsWhenTheDtmCannotGoOnline) {
    On(Kind::Connect, [&](DeviceRequest&) { dtm.SetState(DtmState::Configured, StateChange::Forced, {}); });
    EXPECT_EQ(TryToConnect(), L"568 3");
    EXPECT_EQ(provider.GetConnectionState(), ConnectionState::Failed);
    EXPECT_EQ(dtm.GetState(), DtmState::Configured);

    channel->onRequest = nullptr;
    dtm.SetState(DtmState::CommunicationSet, StateChange::Forced, {});
    EXPECT_EQ(TryToConnect(), L"");
    ExpectConnected(true);
}

TEST_F(Communication, KeepsARequestForManyAnswers) {
    EXPECT_EQ(TryToConnect(), L"");
    On(Kind::Read, [](DeviceRequest& request) { request.count = 2; });
    OnDeviceThread([&] {
        const _bstr_t reference = provider.GetCurrentCommunicationReference();
        provider.TransactionRequest(L"Id", CDPV1XMLBuilder().BuildReadRequest(0, 1, reference), true);
        for (const WaitResult result : {WaitResult::Answered, WaitResult::Answered, WaitResult::Timeout}) {
            PendingRequest answer;
            EXPECT_EQ(provider.WaitForResponse(L"Id", answer, result == WaitResult::Timeout ? 5 : 5000),
                      result);
        }
    });
}

TEST_F(Communication, GivesTheDeviceToOneThread) {
    EXPECT_TRUE(utilities.ObtainOwnership(0));
    EXPECT_TRUE(utilities.ObtainOwnership(0));
    EXPECT_TRUE(utilities.ReleaseOwnership());
    OnDeviceThread([&] { EXPECT_FALSE(utilities.ObtainOwnership(1)); });
    EXPECT_TRUE(utilities.ReleaseOwnership());
    OnDeviceThread([&] { EXPECT_TRUE(utilities.ObtainOwnership(1)); });  // and never gives it back
    EXPECT_TRUE(utilities.ObtainOwnership(0));
    EXPECT_FALSE(utilities.ReleaseOwnership() && utilities.ReleaseOwnership());
}

void LoadSchemas(const Host& host) {
    _bstr_t path;
    host.Container()->GetXMLSchemaPath(path.GetAddress());
    ASSERT_TRUE(GetXMLLoader().AddSchemasFromDirectory(path.str(), false));
}

// The request says who is asked only where both sides know how.
TEST(CommunicationOfBothVersions, AgreesOnTheSchemas) {
    for (const FrameVersion version : {FrameVersion::v1_2, FrameVersion::v1_2_1}) {
        const bool isLater = version == FrameVersion::v1_2_1;
        TestDevice device(version);
        LoadSchemas(device.host);
        device.channel->onRequest = [isLater](DeviceRequest& request) {
            EXPECT_TRUE(GetXMLLoader().IsValid({}, request.text, true));
            EXPECT_EQ(request.text.find(L"systemTag") != std::wstring::npos,
                      isLater && request.kind == Kind::Connect);
        };
        SchemaVersion wanted;
        wanted.Set(1, 2, 1, 0);
        device.OnDeviceThread([&] {
            device.access.Connect(device.channel->actuator.busAddress, 0, L"it's", wanted);
            device.access.Write(0, 1, device.access.Read(0, 1));
            device.access.Disconnect();
        });
        EXPECT_EQ(device.provider.GetParentVersion().Compare(wanted) == 0, isLater);
        GetXMLLoader().Reset();
    }
}

TEST(CommunicationOfBothVersions, GetsTheAnswersOfTheSchemas) {
    for (const FrameVersion version : {FrameVersion::v1_2, FrameVersion::v1_2_1}) {
        TestDevice device(version);
        CCommunicationProvider& provider = device.provider;
        LoadSchemas(device.host);
        const auto checkAnswer = [&] {
            PendingRequest answer;
            EXPECT_EQ(provider.WaitForResponse(L"id", answer, 5000), WaitResult::Answered);
            EXPECT_TRUE(GetXMLLoader().IsValid({}, answer.response.str(), true));
        };
        device.OnDeviceThread([&] {
            const CDPV1XMLBuilder builder;
            const BYTE address = device.channel->actuator.busAddress;
            for (const BYTE each : {BYTE{5}, address}) {  // nobody has the first one
                provider.ConnectRequest(L"id", ProtocolId::ProfibusDPV1,
                                        builder.BuildConnectRequest(each, 0, {}));
                checkAnswer();
            }
            const _bstr_t reference = provider.GetCurrentCommunicationReference();
            for (const BYTE index : {1, 19}) {  // the second one is refused
                provider.TransactionRequest(L"id", builder.BuildReadRequest(0, index, reference));
                checkAnswer();
                provider.TransactionRequest(L"id", builder.BuildWriteRequest(0, index, reference, L"00"));
                checkAnswer();
            }
            provider.DisconnectRequest(L"id", builder.BuildDisconnectRequest(address, 0, reference));
            checkAnswer();
        });
        GetXMLLoader().Reset();
    }
}

TEST(CommunicationOfBothVersions, ConnectsWhateverTheParentTellsOfItsVersion) {
    const std::pair<const wchar_t*, std::pair<LONG, LONG>> cases[] = {{L"major='1' minor='2'", {1, 2}},
                                                                      {L"major='1' minor='x'", {0, 0}}};
    for (const auto& [told, version] : cases) {
        TestDevice device(FrameVersion::v1_2_1);
        device.channel->onRequest = [&](DeviceRequest& request) { request.parentVersion = told; };
        device.OnDeviceThread([&] { device.access.Reconnect(); });
        EXPECT_EQ(device.provider.GetConnectionState(), ConnectionState::Connected);
        EXPECT_EQ(device.provider.GetParentVersion().Compare(version.first, version.second, 0, 0), 0);
    }
}

// --- A thousand connections with faults of all kinds ---

// Lets a third of the requests go wrong.
class RandomFaults {
public:
    explicit RandomFaults(TestDevice& device) : device_(device) {}

    void operator()(DeviceRequest& request) {
        switch (random_() % 33) {
            case 0: request.accepted = false; break;
            case 1: request.result = E_FAIL; break;
            case 2: request.count = 0; break;
            case 3: request.count = 2; break;
            case 4: request.errorCode = L"00A0"; break;
            case 5: request.communicationError = L"timeout"; break;
            case 6: request.document = L"<FDT"; break;
            case 7: device_.channel->AbortConnections(); break;
            case 8: device_.host.Post([this] { device_.channel->AbortConnections(); }); break;
            case 9: request.delay = 1 + random_() % 6; break;
            case 10: request.delay = 3; break;
            default: request.duringCall = random_() % 2 == 0;
        }
    }

private:
    TestDevice& device_;
    std::mt19937 random_{20240229};
};

TEST(CommunicationWithFaults, GivesTheBytesOrOneFailure) {
    std::thread([] {}).join();  // with the first thread a sanitizer starts its own
    const std::ptrdiff_t threads = CountThreads();
    {
        TestDevice device;
        CDPV1AccessSynchron& access = device.access;
        access.SetTimeouts(3, 3, 3);
        device.channel->onRequest = RandomFaults(device);
        device.OnDeviceThread([&] {
            int reads = 0;
            std::set<std::wstring> possible = {L"0000"};  // a write that failed may have come through
            for (int round = 0; round < 1000; ++round) {
                if (!FailureOf([&] { access.Reconnect(); }).empty()) {
                    device.ExpectConnected(false);
                    continue;
                }
                const BYTE bytes[] = {static_cast<BYTE>(round >> 8), static_cast<BYTE>(round)};
                const std::wstring data = CConversions::to_hex_string(bytes, 2);
                const bool isWritten = FailureOf([&] { access.Write(0, 25, data); }).empty();
                if (isWritten) possible.clear();
                possible.insert(data);
                std::wstring read;
                if (FailureOf([&] { read = access.Read(0, 25); }).empty()) {
                    EXPECT_TRUE(possible.contains(read));
                    possible = {read};
                    ++reads;
                }
                if (!FailureOf([&] { access.Disconnect(); }).empty()) access.Abort();
                device.ExpectConnected(false);
            }
            EXPECT_GT(reads, 0);

            // Whatever request is still registered would now get a failed answer.
            access.Abort();
            PendingRequest any;
            EXPECT_FALSE(device.provider.GetPendingQueue().TakeQueuedResponse(any));
        });
    }
    for (int i = 0; i < 500 && (CountThreads() > threads || com::moduleLocks != 0); ++i) Sleep(10);
    EXPECT_LE(CountThreads(), threads);
    EXPECT_EQ(com::moduleLocks, 0);
}

// As when the frame takes the communication away from a DTM that is working with its device.
TEST(CommunicationWithFaults, StopsAtAnyMoment) {
    TestDevice device;
    CCommunicationProvider& provider = device.provider;
    CDPV1AccessSynchron& access = device.access;
    access.SetTimeouts(3, 3, 3);
    device.channel->onRequest = RandomFaults(device);
    device.OnDeviceThread([&] {
        std::atomic<bool> isDone = false;
        std::thread stopping([&] {
            const ComApartment apartment;
            while (!isDone) {
                Sleep(2);
                provider.Stop();
                EXPECT_NE(provider.GetConnectionState(), ConnectionState::Connected);
                EXPECT_FALSE(provider.IsConnected());
                provider.Initialize(&device.dtm);
            }
        });
        for (int round = 0; round < 300; ++round) {
            FailureOf([&] { access.Reconnect(); });
            FailureOf([&] { access.Read(0, 25); });
            if (!FailureOf([&] { access.Disconnect(); }).empty()) access.Abort();
        }
        isDone = true;
        stopping.join();
    });
    provider.Stop();
    device.ExpectConnected(false);
}

}  // namespace
