// What becomes of the pages, and of the valve, when something goes wrong.

#include "frame/app/OperatorTest.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using Kind = DeviceRequest::Kind;

constexpr BYTE commandRecord = 26;
constexpr BYTE demandRecord = 27;
constexpr BYTE positionRecord = 33;

class Trouble : public OperatorTest {
protected:
    Trouble() {
        Channel().onRequest = [this](DeviceRequest& request) {
            if (request.kind == Kind::Write && request.index == commandRecord)
                commands.push_back(ToNumber(request.data));
            if (onRequest) onRequest(request);
        };
        EXPECT_TRUE(session->StartNew());
        EXPECT_TRUE(session->Connect());
        OpenPage(Control);
    }

    double ShownPosition() { return Number(Observe, L"Position feedback"); }

    // The next answer of this kind comes a second late, and all that is clicked meanwhile has to wait.
    void HoldBack(Kind kind, BYTE index) {
        isHeld = false;
        onRequest = [this, kind, index](DeviceRequest& request) {
            if (isHeld || request.kind != kind || request.index != index) return;
            isHeld = true;
            request.delay = 1000;
        };
    }
    void HoldBackPoll() {
        HoldBack(Kind::Read, positionRecord);
        Advance(1000);
        ASSERT_TRUE(Wait([this] { return isHeld; }));
    }

    bool isHeld = false;
    std::vector<ULONG> commands;  // that the actuator was given
    std::function<void(DeviceRequest&)> onRequest;
};

}  // namespace

TEST_F(Trouble, PagesGoOnWhenTheBusIsBack) {
    OpenPage(Observe);
    ClickOn(Control, L"Open");
    Pass(6);
    EXPECT_GT(ShownPosition(), 0);
    EXPECT_EQ(Status(Control, Connection), L"Connected");
    Channel().SetBusCut(true);
    Pass(6);
    for (const Page page : {Control, Observe}) EXPECT_NE(Status(page, Connection), L"Connected");
    for (const wchar_t* button : {L"Open", L"Stop", L"Close"}) EXPECT_FALSE(IsEnabled(Control, button));
    Channel().SetBusCut(false);
    host.RunFor(2000);  // between two attempts to connect
    Pass(10);
    for (const Page page : {Control, Observe}) EXPECT_EQ(Status(page, Connection), L"Connected");
    EXPECT_NEAR(ShownPosition(), Position(), 20);
    EXPECT_GT(ShownPosition(), 50);
    EXPECT_TRUE(IsEnabled(Control, L"Stop"));
    EXPECT_THAT(commands, ElementsAre(4)) << "it was given once";
}

TEST_F(Trouble, PagesGoOnAtAnotherBusAddress) {
    OpenPage(Observe);
    std::wstring document = Dtm().Read(&IDtmParameter::GetParameters, L"FDT");
    const std::wstring present = L"busAddress=\"1\"";
    document.replace(document.find(present), present.size(), L"busAddress=\"17\"");
    EXPECT_TRUE(Dtm().Ask(&IDtmParameter::SetParameters, L"FDT", document));
    Device().busAddress = 17;
    Pass(2);
    EXPECT_EQ(Status(Control, Connection), L"Connected");
    ClickOn(Control, L"Open");
    Pass(6);
    EXPECT_NEAR(ShownPosition(), Position(), 5);
    EXPECT_GT(ShownPosition(), 0);
    EXPECT_THAT(commands, ElementsAre(4));
}

// Whatever the DTM waits for when they are clicked, Stop comes after the command before it.
TEST_F(Trouble, StopIsTheLastCommand) {
    for (const bool isWriting : {false, true}) {
        SCOPED_TRACE(isWriting);
        commands.clear();
        isWriting ? HoldBack(Kind::Write, demandRecord) : HoldBackPoll();
        GoTo(50);
        ASSERT_TRUE(Wait([this] { return isHeld; }));
        ClickOn(Control, L"Stop");
        Pass(5);
        EXPECT_EQ(Position(), 0);
        ASSERT_FALSE(commands.empty());
        EXPECT_EQ(commands.back(), 1u);
    }
}

TEST_F(Trouble, ARefusedCommandIsToldUntilTheNext) {
    constexpr wchar_t failure[] = L"The actuator has not confirmed the command.";
    Device().SetSelector(Actuator::Selector::Local);
    ClickOn(Control, L"Open");
    Settle();
    EXPECT_EQ(Status(Control, Message), failure);
    Device().SetSelector(Actuator::Selector::Remote);
    Pass(1);
    EXPECT_EQ(Status(Control, Message), failure);
    ClickOn(Control, L"Open");
    Settle();
    EXPECT_EQ(Status(Control, Message), L"");
    Pass(5);
    EXPECT_GT(Position(), 0);
}

TEST_F(Trouble, SwitchesOnlyWhatWasClicked) {
    OpenPage(Torque);
    const Actuator::Bytes log = Device().Read(2, 254);
    HoldBackPoll();
    Device().SetRelay(2, true);
    ClickOn(Torque, L"Clear");
    ClickOn(Control, L"DO1");
    Pass(1);
    EXPECT_EQ(Device().Read(0, 66), Actuator::Bytes(4));
    EXPECT_EQ(Device().Read(0, 29), (Actuator::Bytes{0, 3})) << "the control system has switched DO2 on";
    EXPECT_TRUE(IsChecked(Control, L"DO1") && IsChecked(Control, L"DO2"));
    EXPECT_EQ(Device().Read(2, 254), log);
}

TEST_F(Trouble, TheValveGoesToItsPositionWithoutThePage) {
    GoTo(50);
    Pass(1);
    EXPECT_TRUE(ClosePage(Control));
    Pass(20);
    EXPECT_EQ(Position(), 50);
}

TEST_F(Trouble, PagesAreUpToDateAfterALongSilence) {
    for (const Page page : {Offline, Observe, Torque, Eeprom}) OpenPage(page);
    // The channel would keep a connection of which the DTM never hears.
    onRequest = [](DeviceRequest& request) { request.count = request.kind == Kind::Connect; };
    Device().Write(0, commandRecord, {0, 4});
    Advance(600000);
    Choose(Offline, L"Positioning");
    Replace(Behind(Offline, L"Deadband", 2), L"6.5");
    Press(VK_TAB);
    ClickOn(Offline, L"Apply");
    EXPECT_FALSE(IsEnabled(Offline, L"Apply"));
    EXPECT_EQ(Status(Offline, Message), L"");

    onRequest = nullptr;
    Settle();
    host.RunFor(2000);  // between two attempts to connect
    Pass(5);
    EXPECT_EQ(ShownPosition(), 100);
    EXPECT_TRUE(IsEnabled(Control, L"Stop"));
    Pass(10);
    EXPECT_TRUE(Find(Torque, std::to_wstring(ToNumber(Device().Read(0, 67)))));
    ExpectNothingLeft();
}

// The DTM checks the actuator again, which is no reason to build the page anew.
TEST_F(Trouble, AValueIsTypedOnAfterALostConnection) {
    OpenPage(Offline);
    Choose(Offline, L"Positioning");
    Replace(Behind(Offline, L"Deadband", 2), L"6");
    Channel().AbortConnections();
    Pass(2);
    EXPECT_EQ(Status(Control, Connection), L"Connected");
    Type(L".5");
    Press(VK_TAB);
    EXPECT_EQ(TextOf(Behind(Offline, L"Deadband", 2)), L"6.5");
}

TEST_F(Trouble, AShortAnswerChangesNothing) {
    OpenPage(Observe);
    ClickOn(Control, L"Open");
    Pass(6);
    const double shown = ShownPosition();
    EXPECT_GT(shown, 0);
    Device().SetRecord(0, positionRecord, Actuator::Bytes{1});
    Pass(6);
    EXPECT_EQ(ShownPosition(), shown);
    EXPECT_THAT(messages, Contains(HasSubstr("Position feedback")));
}
