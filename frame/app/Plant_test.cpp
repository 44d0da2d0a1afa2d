// What a plant may be like: actuators of other kinds, and connections that get lost in every way.

#include "frame/app/OperatorTest.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Kind = DeviceRequest::Kind;

constexpr BYTE commandRecord = 26;

}  // namespace

// --- Losses ---

namespace {

class LostConnection : public OperatorTest {
protected:
    LostConnection() {
        Channel().onRequest = [this](DeviceRequest& request) {
            if (onRequest) onRequest(request);
            if (request.kind == Kind::Write && request.index == commandRecord && request.accepted)
                commands.push_back(ToNumber(request.data));
        };
        EXPECT_TRUE(session->StartNew());
        EXPECT_TRUE(session->Connect());
        OpenPage(Observe);
        OpenPage(Control);
    }

    void Disconnect() {
        EXPECT_TRUE(session->Disconnect());
        EXPECT_TRUE(Wait([this] { return !session->IsConnected(); }));
    }
    bool ShowsPresentValues() {
        return Status(Observe, Connection) == L"Connected" && IsEnabled(Control, L"Stop") &&
               std::abs(Number(Observe, L"Position feedback") - Position()) < 20;
    }
    void ExpectPagesAtWork() {
        onRequest = nullptr;
        Device().Write(0, commandRecord, {0, 4});
        Pass(6);
        for (int i = 0; i < 40 && !ShowsPresentValues(); ++i) {  // between two checks there is a pause
            host.RunFor(100);
            Pass(1);
        }
        EXPECT_TRUE(ShowsPresentValues());
        EXPECT_GT(Number(Observe, L"Position feedback"), 0);
        commands.clear();
        ClickOn(Find(Control, L"Stop"));
        Settle();
        EXPECT_THAT(commands, ElementsAre(1));
    }

    std::function<void(DeviceRequest&)> onRequest;
    std::vector<ULONG> commands;
};

struct LostAnswer {
    const char* name;
    void (*spoil)(DeviceRequest& request);
};
constexpr LostAnswer lostAnswers[] = {
    {"refused", [](DeviceRequest& request) { request.accepted = false; }},
    {"failed", [](DeviceRequest& request) { request.result = E_FAIL; }},
    {"error", [](DeviceRequest& request) { request.errorCode = L"00A0"; }},
    {"timeout", [](DeviceRequest& request) { request.communicationError = L"timeout"; }},
    {"garbage", [](DeviceRequest& request) { request.document = L"no document"; }},
};

class LostAnswerTest : public LostConnection, public testing::WithParamInterface<LostAnswer> {};

}  // namespace

// At whichever moment of a new connection, which the frame makes, or the DTM itself.
TEST_P(LostAnswerTest, KeepsNoPageFromItsWork) {
    for (int lost = 1; lost <= 8; ++lost) {
        for (const bool isByFrame : {true, false}) {
            SCOPED_TRACE(testing::Message() << "answer " << lost << ", by the frame: " << isByFrame);
            if (isByFrame) Disconnect();
            onRequest = [&, count = 0](DeviceRequest& request) mutable {
                if (++count == lost) GetParam().spoil(request);
            };
            isByFrame ? void(session->Connect()) : Channel().AbortConnections();
            Pass(2);
            ExpectPagesAtWork();
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Plant, LostAnswerTest, testing::ValuesIn(lostAnswers),
                         [](const auto& test) { return test.param.name; });

TEST_F(LostConnection, ComesBackWithThePages) {
    const struct {
        const char* name;
        std::function<void()> begin;
        std::function<void()> end = [] {};
    } losses[] = {
        {"the bus is cut", [&] { Channel().SetBusCut(true); }, [&] { Channel().SetBusCut(false); }},
        {"the frame connects over a cut bus",
         [&] {
             Channel().SetBusCut(true);
             Disconnect();
             EXPECT_TRUE(session->Connect());
         },
         [&] { Channel().SetBusCut(false); }},
        {"another actuator stands there",
         [&] {
             Channel().AbortConnections();
             Device().SetCard("VORT 1.42");
         },
         [&] { Device().SetCard("VORT 1.23"); }},
        {"it refuses to tell its type",
         [&] {
             Channel().AbortConnections();
             onRequest = [](DeviceRequest& request) {
                 if (request.kind == Kind::Read && request.index == 18) request.errorCode = L"00A0";
             };
         }},
    };
    for (const auto& loss : losses) {
        SCOPED_TRACE(loss.name);
        loss.begin();
        Pass(8);
        for (const Page page : {Control, Observe}) EXPECT_NE(Status(page, Connection), L"Connected");
        EXPECT_FALSE(IsEnabled(Control, L"Stop"));
        messages.clear();
        host.RunFor(2100);  // then it is checked again
        Pass(2);
        EXPECT_FALSE(IsEnabled(Control, L"Stop"));
        EXPECT_THAT(messages, IsEmpty()) << "the user knows";
        loss.end();
        ExpectPagesAtWork();
    }
    // The channel says nothing, and refuses whatever comes on the old connection.
    onRequest = [isForgotten = true](DeviceRequest& request) mutable {
        isForgotten = isForgotten && request.kind != Kind::Connect;
        request.accepted = !isForgotten;
    };
    Pass(2);
    ExpectPagesAtWork();
}
