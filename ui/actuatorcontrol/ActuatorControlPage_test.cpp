#include <gmock/gmock.h>
#include <set>

#include "interfaces/Instruments.h"
#include "interfaces/UINotifications.h"
#include "platform/system/FormatText.h"
#include "ui/actuatorcontrol/ControlTemplate.h"
#include "ui/framework/testing/UserInterfaceTest.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class ActuatorControlPage : public UserInterfaceTest {
protected:
    ActuatorControlPage() : UserInterfaceTest(harnothUI, L"Harnoth.dll") {
        dtm->items = {{L"IsIdentityCheckNeeded", L"0"}, {L"IsConsistencyUploadNeeded", L"0"}};
        values = {{7, L"1.0"}, {24, L"8"}, {41, L"1"}, {72, L"0"}, {71, L"0"},
                  {35, L"0"},  {36, L"0"}, {37, L"0"}, {38, L"0"}};
        Tell();
        EXPECT_TRUE(Open());
        page = GetParent(Find(L"Stop"));
        dtm->calls.clear();
    }

    // What the DTM has of the actuator.
    void Tell() {
        dtm->viewData = L"<ViewData>";
        for (const auto& [parameter, value] : values) {
            dtm->viewData += L"<ControlData tag='" + std::to_wstring(parameter) +
                             L"' valueType='EUInt16' value='" + value + L"' available='" +
                             (old.contains(parameter) ? L"0" : L"1") + L"'/>";
        }
        dtm->viewData += L"</ViewData>";
    }
    void Store(LONG parameter, const std::wstring& value) {
        values[parameter] = value;
        Tell();
        dtm->Notify(UI_NOTIFY_VALUE_STORED, std::to_wstring(parameter));
        PumpMessages();
    }

    HWND Control(int id) const { return GetDlgItem(page, id); }
    bool IsEnabled(int id) const { return IsWindowEnabled(Control(id)); }
    bool IsChecked(int id) const { return SendMessageW(Control(id), BM_GETCHECK, 0, 0) == BST_CHECKED; }
    void Demand(LONG percent) {
        if (!IsChecked(PositionEnabled)) Click(Control(PositionEnabled));
        SetFocus(Control(PositionTrack));
        Press(VK_HOME);
        for (LONG i = 0; i < percent; ++i) Press(VK_RIGHT);
        Click(Control(GoToButton));
    }
    // What was to be written, newest last: "30=4".
    std::vector<std::wstring> Commands() const {
        std::vector<std::wstring> commands;
        for (const std::wstring& call : dtm->CallsOf(L"RequestWriteParameterList")) {
            const IXMLDOMDocument2Ptr list = CGlobalUtilities::LoadXml(
                call.substr(call.find(L'<'), call.rfind(L'>') + 1 - call.find(L'<')));
            std::wstring command;
            const IXMLDOMNodeListPtr parameters = list->selectNodes(L"//Parameter");
            while (const IXMLDOMNodePtr parameter = parameters->nextNode()) {
                command += (command.empty() ? L"" : L" ") +
                           CGlobalUtilities::GetNodeValue(parameter, L"@id") + L"=" +
                           CGlobalUtilities::GetNodeValue(parameter, L"@engineeringValue");
            }
            commands.push_back(command);
        }
        return commands;
    }

    HWND page = nullptr;
    std::map<LONG, std::wstring> values;
    std::set<LONG> old;  // the actuator has not told them lately
};

TEST_F(ActuatorControlPage, SendsOneCommandForEachButton) {
    for (const int button : {OpenButton, StopButton, CloseButton, EmergencyButton, PartialStrokeButton})
        Click(Control(button));
    EXPECT_THAT(Commands(), ElementsAre(L"30=4", L"30=1", L"30=2", L"30=8", L"30=32"));
    // Each first takes back what the page had asked for and still waits.
    EXPECT_THAT(dtm->calls[0], testing::HasSubstr(L"CancelParameterWriteRequests Harnoth.UICtrl"));
    EXPECT_EQ(dtm->CallsOf(L"CancelParameterWriteRequests").size(), 5u);
    EXPECT_THAT(Written(), IsEmpty()) << "a value that waits in the data set could become another command";
}

TEST_F(ActuatorControlPage, AReturnTooManyStopsTheValve) {
    SetFocus(Control(OpenButton));
    Press(VK_RETURN);
    SetFocus(GetParent(page));
    Press(VK_TAB);
    EXPECT_EQ(GetFocus(), Control(StopButton));
}

// Else a key that is meant for Stop presses the button that closes the page.
TEST_F(ActuatorControlPage, GivesTheFocusBackToStopAfterAnOutage) {
    const HWND other = CreateWindowExW(0, L"STATIC", nullptr, WS_POPUP | WS_VISIBLE, 0, 0, 9, 9, nullptr,
                                       nullptr, nullptr, nullptr);
    for (const bool isActive : {true, false}) {
        SetFocus(Control(OpenButton));
        if (!isActive) SetFocus(other);
        Store(41, L"0");
        SetActiveWindow(GetAncestor(page, GA_ROOT));
        EXPECT_EQ(GetFocus(), page);
        Store(41, L"1");
        EXPECT_EQ(GetFocus(), Control(StopButton));
    }
    DestroyWindow(other);
}

TEST_F(ActuatorControlPage, DrivesToAPositionAndEndsThere) {
    Demand(50);
    EXPECT_THAT(Commands(), ElementsAre(L"31=50 30=16"));
    EXPECT_FALSE(IsEnabled(PositionTrack)) << "it shows what was ordered";
    Store(72, L"43.9");
    Store(41, L"1");
    Advance(500);
    EXPECT_FALSE(IsEnabled(PositionTrack)) << "not there yet";
    Store(72, L"44");
    Advance(500);
    EXPECT_TRUE(IsEnabled(PositionTrack));

    Demand(80);
    for (int i = 0; i < 2; ++i) Click(Control(PositionEnabled));
    EXPECT_TRUE(IsEnabled(PositionTrack)) << "a jammed valve never gets there";
    Demand(20);
    Click(Control(StopButton));
    EXPECT_EQ(Commands().back(), L"30=1");
    EXPECT_FALSE(IsChecked(PositionEnabled));
    EXPECT_FALSE(IsEnabled(GoToButton));
}

TEST_F(ActuatorControlPage, TellsOfACommandThatWasNotCarriedOut) {
    const std::wstring failure = L"The actuator has not confirmed the command.";
    Demand(50);
    dtm->Notify(UI_NOTIFY_WRITE_LIST_FAILED, harnothUI.progId);
    PumpMessages();
    EXPECT_EQ(Message(), failure);
    EXPECT_TRUE(IsEnabled(PositionTrack)) << "it does not wait for that position";
    Store(41, L"1");
    EXPECT_EQ(Message(), failure);
    Click(Control(StopButton));
    EXPECT_EQ(Message(), L"");
    Advance(1000);
    EXPECT_EQ(Message(), L"The command is waiting for the actuator.");
    dtm->Notify(UI_NOTIFY_WRITE_LIST_DONE, harnothUI.progId);
    PumpMessages();
    EXPECT_EQ(Message(), L"");

    dtm->failures[L"RequestWriteParameterList"] = L"No way to the DTM";
    Click(Control(OpenButton));
    EXPECT_EQ(Message(), L"No way to the DTM");
}

TEST_F(ActuatorControlPage, GivesUpAMovementThatWaitsTooLong) {
    for (const int button : {OpenButton, StopButton}) {
        Click(Control(button));
        Advance(5000);
        EXPECT_EQ(Message(), L"The command is waiting for the actuator.");
        Advance(1000);
        EXPECT_EQ(Message(), button == StopButton ? L"The command is waiting for the actuator."
                                                  : L"The actuator has not confirmed the command.");
    }
}

TEST_F(ActuatorControlPage, ShowsOnlyPresentValues) {
    const auto isLit = [this](int id) {
        CAxWindow window(Control(id));
        _com_ptr_t<ISevenSegmentAnalog> display;
        window.QueryControl(&display);
        OLE_COLOR color = 0;
        display->GetSegmentColor(&color);
        return color != 0;
    };
    for (const auto& [parameter, display] : {std::pair{72, PositionDisplay}, {71, TorqueDisplay}}) {
        EXPECT_FALSE(isLit(display));
        Store(parameter, L"50");
        EXPECT_TRUE(isLit(display));
        old = {parameter};
        Tell();
        Advance(1000);
        EXPECT_FALSE(isLit(display));
        old = {};
    }
}

// Another actuator may be at the end of a new connection.
TEST_F(ActuatorControlPage, OpensAfterAnOutageWhenTheSelectorHasBeenRead) {
    const auto tell = [this](const wchar_t* state) {
        dtm->Notify(UI_NOTIFY_DTMINFO, FormatText(L"<DTMInfo state='%s'/>", state));
        PumpMessages();
    };
    EXPECT_TRUE(IsEnabled(StopButton));
    tell(L"CommunicationSet");
    EXPECT_FALSE(IsEnabled(StopButton));
    dtm->calls.clear();
    tell(L"Online");
    EXPECT_FALSE(IsEnabled(StopButton));
    const auto isRead = testing::Contains(testing::HasSubstr(L" 41 "));
    EXPECT_THAT(dtm->CallsOf(L"RequestParameterRead"),
                ElementsAre(testing::HasSubstr(L" 38 "), testing::HasSubstr(L" 41 ")))
        << "what the relays' boxes show is right by then";
    dtm->calls.clear();
    Advance(1000);
    EXPECT_THAT(dtm->CallsOf(L"RequestParameterRead"), isRead) << "until it is answered";
    Store(41, L"1");
    EXPECT_TRUE(IsEnabled(StopButton));
}

TEST_F(ActuatorControlPage, CanBeOperatedOnlyOnRemoteByWhoMayEdit) {
    const int operating[] = {StopButton,          OpenButton, CloseButton,     EmergencyButton,
                             PartialStrokeButton, Relay1,     PositionEnabled, Relay4};
    const auto expect = [&](bool enabled) {
        for (const int id : operating) EXPECT_EQ(IsEnabled(id), enabled) << id;
    };
    expect(true);
    Demand(50);
    for (const wchar_t* notRemote : {L"0", L"", L"2"}) {
        Store(41, notRemote);
        expect(false);
        EXPECT_FALSE(IsEnabled(GoToButton));
        EXPECT_EQ(Message(), L"Remote operation not activated.");
        Store(24, L"8");  // must not open anything
        expect(false);
        Store(41, L"1");
        expect(true);
        EXPECT_EQ(Message(), L"");
    }
    dtm->Notify(UI_NOTIFY_DTMINFO, L"<DTMInfo userLevel='observer'/>");
    PumpMessages();
    expect(false);
}

// An upload may keep the first read waiting.
TEST_F(ActuatorControlPage, TellsOfTheSelectorOnceItIsRead) {
    ASSERT_TRUE(Close());
    values[41] = L"0";
    Tell();
    ASSERT_TRUE(Open());
    page = GetParent(Find(L"Stop"));
    EXPECT_FALSE(IsEnabled(StopButton));
    EXPECT_EQ(Message(), L"");
    Store(41, L"0");
    EXPECT_EQ(Message(), L"Remote operation not activated.");
}

TEST_F(ActuatorControlPage, SwitchesTheRelaysThatTheActuatorHas) {
    Click(Control(Relay2));
    Click(Control(Relay3));
    Click(Control(Relay2));
    EXPECT_THAT(Commands(), ElementsAre(L"37=1", L"36=1", L"37=0"));
    EXPECT_THAT(Written(), IsEmpty()) << "a read would undo it before its turn";
    EXPECT_THAT(dtm->CallsOf(L"RequestWriteParameterList"),
                testing::Each(testing::Not(testing::HasSubstr(L"Harnoth"))))
        << "the next command would take it back";
    const std::function<void()> reasonsToRead[] = {
        [&] { Advance(10000); },
        [&] { dtm->Notify(UI_NOTIFY_WRITE_LIST_FAILED, L""); },
    };
    for (const auto& reason : reasonsToRead) {
        dtm->calls.clear();
        reason();
        PumpMessages();
        EXPECT_THAT(dtm->CallsOf(L"RequestParameterRead"), testing::Contains(testing::HasSubstr(L" 38 ")));
    }
    Store(36, L"0");
    EXPECT_FALSE(IsChecked(Relay3)) << "it was not carried out";

    for (const wchar_t* type : {L"20", L"5"}) {
        Store(24, type);
        EXPECT_FALSE(IsEnabled(Relay1)) << type;
        EXPECT_TRUE(IsEnabled(StopButton));
    }
}

}  // namespace
