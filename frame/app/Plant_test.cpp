// What a plant may be like: actuators of every kind, set up by people who were there before, and connections
// that get lost in every way.

#include "frame/FdtDocuments.h"
#include "frame/app/OperatorTest.h"
#include "interfaces/ActuatorParameters.h"
#include "platform/system/FormatText.h"
#include "platform/xml/Dom.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using Kind = DeviceRequest::Kind;

constexpr BYTE commandRecord = 26;
constexpr BYTE deadbandRecord = 3;
constexpr LONG offlineDataSet = 1;
constexpr LONG onlineDataSet = 2;

}  // namespace

// --- Kinds ---

namespace {

struct ActuatorCase {
    const char* name;
    BYTE type;
    const char* card = "VORT 1.23";
    bool hasOptions = true;
    const wchar_t* deviceType = ActuatorSession::deviceType;
};
constexpr ActuatorCase actuators[] = {
    {"Type8", 8},
    {"Type8WithoutOptions", 8, "VORT 1.23", false},
    {"Type6", 6},
    {"Type6WithoutOptions", 6, "VORT 1.23", false},
    {"Type17", 17},
    {"Type5", 5},
    {"Type20", 20},
    {"OlderCard", 8, "VORT 1.22"},
    {"Dual", 8, "VORT 1.41", true, L"TALVEX DP_V1 Simple Dual Device"},
};

class EveryKind : public OperatorTest, public testing::WithParamInterface<ActuatorCase> {
protected:
    EveryKind() {
        const ActuatorCase& actuator = GetParam();
        Device().SetType(actuator.type);
        Device().SetCard(actuator.card);
        Device().SetOptions(actuator.hasOptions, actuator.hasOptions);
        Channel().onRequest = [this](DeviceRequest& request) {
            if (request.kind != Kind::Read && request.kind != Kind::Write) return;
            try {
                Device().Read(request.slot, request.index);
            } catch (DeviceError) {
                ADD_FAILURE() << "it lacks record " << int{request.index} << " of slot " << int{request.slot};
            }
        };
        EXPECT_TRUE(session->StartNew(actuator.deviceType));
    }
};

}  // namespace

TEST_P(EveryKind, IsWatchedSetUpAndPrinted) {
    ASSERT_TRUE(session->Connect());
    OpenPage(Observe);
    OpenPage(Control);
    Pass(11);
    for (const wchar_t* flag : {L"Remote selected", L"GSD parameterisation"}) {
        EXPECT_NE(Toggle(Observe, flag), L"") << ToUtf8(flag);
    }
    ASSERT_TRUE(Run(Transfer::Upload));
    Pass(6);

    auto settings = Device().GetSettings();
    EXPECT_EQ(Dtm().Read(&IParameterAccess::SetEngineeringValue, offlineDataSet, ActuatorParameter::deadband,
                         L"6.5"),
              L"");
    constexpr LONG apply = 2;
    EXPECT_TRUE(Dtm().Ask(&IParameterAccess::ManageEditSession, offlineDataSet, apply, L""));
    ASSERT_TRUE(Run(Transfer::Download));
    settings[deadbandRecord] = {65};
    EXPECT_EQ(Device().GetSettings(), settings);

    for (const LONG function : {2, 3}) {
        const std::wstring document =
            Dtm().Read(&IDtmDocumentation::GetDocumentation, FunctionCallDocument(function));
        EXPECT_THAT(document, HasSubstr(L"name=\"Deadband\" fdt:display=\"6.5\""));
        EXPECT_THAT(document, Not(HasSubstr(L"Unknown value")));
    }
    EXPECT_THAT(messages, ElementsAre("Upload finished", "Download finished"));
}

INSTANTIATE_TEST_SUITE_P(Plant, EveryKind, testing::ValuesIn(actuators),
                         [](const auto& test) { return test.param.name; });

// --- Writes ---

namespace {

class SingleWrites : public OperatorTest {
protected:
    SingleWrites() {
        Device().SetRecord(0, 14, {3});  // so that no neighbour has its default
        Device().SetRecord(0, 17, {0x81, 0x2C});
    }

    static constexpr LONG firstSetting = 5;
    static constexpr LONG lastSetting = 175;
    // Its type, commands and outputs, and what is made of other values.
    static constexpr LONG notWritten[] = {24, 31, 32, 33, 34, 35, 36, 37, 38, 81, 82, 83, 84, 151};

    IXMLDOMDocument2Ptr Describe(LONG parameter) {
        LONG type = 0;
        IXMLDOMDocument2Ptr description;
        description.CreateInstance(CLSID_DOMDocument30);
        description->loadXML(
            _bstr_t(Dtm().Read(&IParameterAccess::GetParameterDescription, onlineDataSet, parameter, &type)));
        return description;
    }
    static std::wstring Get(const IXMLDOMDocument2Ptr& description, const wchar_t* query) {
        const IXMLDOMNodePtr found = description->selectSingleNode(_bstr_t(query));
        return found ? found->Gettext().str() : std::wstring();
    }
    // Two that it may have, so that one of them is another than the present one; none when it cannot be
    // written.
    std::vector<std::wstring> GetValues(LONG parameter) {
        const IXMLDOMDocument2Ptr description = Describe(parameter);
        if (Get(description, L"//@handling") != L"ParameterHandlingBoth" ||
            Get(description, L"//@visible") != L"1") {
            return {};
        }
        if (!Get(description, L"//@stringLength").empty()) return {L"new"};
        const std::wstring first = Get(description, L"//Choice[0]/@tag");
        if (!first.empty()) return {first, Get(description, L"//Choice[1]/@tag")};
        return {Get(description, L"//@min"), Get(description, L"//@max")};
    }
    static std::wstring Item(LONG parameter, const std::wstring& value) {
        return FormatText(L"<Parameter id='%d' engineeringValue='%s'/>", parameter, value);
    }
    void Write(const std::wstring& items) {
        Dtm().As<IEnhancedDTMAccess>()->RequestWriteParameterList(
            onlineDataSet, _bstr_t(L"").GetBSTR(), _bstr_t(L"<List>" + items + L"</List>").GetBSTR(),
            VARIANT_FALSE);
        Settle();
    }
    // The bits that carry a parameter, where others share its record.
    static ULONG GetMask(LONG parameter) {
        switch (parameter) {
            case 18: return 0x02;
            case 19: return 0x01;
            case 22: return 0x8000;
            case 23: return 0x7FFF;
        }
        const bool isRelay = (parameter >= 118 && parameter <= 125) || (parameter >= 130 && parameter <= 137);
        return !isRelay ? ~0u : parameter % 2 == 0 ? 0x00FE : 0x0001;
    }
};

}  // namespace

// Right after the DTM has been connected, when it has read nothing of the others.
TEST_F(SingleWrites, ChangeOneValueEach) {
    const auto connect = [this] {
        EXPECT_TRUE(session->StartNew());
        EXPECT_TRUE(session->Connect());
    };
    for (const BYTE type : {8, 6}) {
        Device().SetType(type);
        connect();
        Write({});  // so that the DTM learns what the actuator has
        std::map<LONG, std::vector<std::wstring>> parameters;
        for (LONG id = firstSetting; id <= lastSetting; ++id) parameters[id] = GetValues(id);
        for (const LONG id : notWritten) parameters.erase(id);
        std::erase_if(parameters, [](const auto& parameter) { return parameter.second.empty(); });
        EXPECT_GT(parameters.size(), 50u);
        Dtm().End();

        for (const auto& [id, values] : parameters) {
            SCOPED_TRACE(testing::Message() << "type " << int{type} << ", parameter " << id);
            const auto before = Device().GetSettings();
            connect();
            for (const std::wstring& value : values) {
                if (Device().GetSettings() == before) Write(Item(id, value));
            }
            Dtm().End();
            int changes = 0;
            for (const auto& [index, bytes] : Device().GetSettings()) {
                if (bytes == before.at(index)) continue;
                ++changes;
                EXPECT_EQ((ToNumber(bytes) ^ ToNumber(before.at(index))) & ~GetMask(id), 0u) << int{index};
                Device().SetRecord(0, index, before.at(index));
            }
            EXPECT_EQ(changes, 1);
        }
    }
}

// The actuator is replaced, and nobody notices that the connection was lost.
TEST_F(SingleWrites, ReachTheRelaysOfANewerCardAfterAnUpload) {
    constexpr LONG relay5Position = 138;
    Device().SetCard("VORT 1.22");
    EXPECT_TRUE(session->StartNew());
    EXPECT_TRUE(session->Connect());
    Write({});  // so that the DTM learns what the actuator has
    Device().SetCard("VORT 1.23");
    EXPECT_TRUE(Run(Transfer::Upload));
    Write(Item(relay5Position, L"44"));
    EXPECT_EQ(ToNumber(Device().Read(0, 90)), 44u);
}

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

}  // namespace

// Pages and functions belong to the one that is there now.
TEST_F(LostConnection, MayLeadToAnotherActuator) {
    constexpr LONG torqueData = 1003;
    const auto canMeasure = [&] {
        const auto functions = session->GetFunctions();
        return std::ranges::find(functions, torqueData, &DtmFunction::id)->obstacle.empty();
    };
    const struct {
        const char* name;
        BYTE type;
        const char* card;
        bool canMeasure;
    } actuators[] = {
        {"another type", 5, "VORT 1.23", false},
        {"an older card", 8, "VORT 1.22", false},
        {"a newer card", 8, "VORT 1.23", true},
    };
    for (const bool isNoticed : {true, false}) {
        for (const auto& actuator : actuators) {
            SCOPED_TRACE(testing::Message() << actuator.name << ", after a lost connection: " << isNoticed);
            Device().SetType(actuator.type);
            Device().SetCard(actuator.card);
            isNoticed ? Channel().AbortConnections() : void(Run(Transfer::Upload));
            Pass(6);
            EXPECT_EQ(canMeasure(), actuator.canMeasure);
            EXPECT_EQ(IsEnabled(Observe, L"Torque feedback"), actuator.type == 8);
            ExpectPagesAtWork();
        }
    }
}

namespace {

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
        EXPECT_EQ(Toggle(Observe, L"Remote selected"), L"") << "nothing old";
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
    // The frame takes its channel back.
    Disconnect();
    Advance(5000);
    EXPECT_FALSE(IsEnabled(Control, L"Stop"));
    EXPECT_EQ(Toggle(Observe, L"Remote selected"), L"");
    EXPECT_TRUE(session->Connect());
    ExpectPagesAtWork();
}
