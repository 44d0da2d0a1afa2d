#include <cstdlib>
#include <filesystem>
#include <gmock/gmock.h>

#include "interfaces/Instruments.h"
#include "interfaces/UINotifications.h"
#include "platform/system/File.h"
#include "platform/window/ButtonMessages.h"
#include "platform/window/FileDialog.h"
#include "platform/window/MessageBox.h"
#include "ui/datalogger/DataloggerTemplate.h"
#include "ui/framework/testing/UserInterfaceTest.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

constexpr const TorqueDirection& closing = torqueDirections[0];
constexpr const TorqueDirection& opening = torqueDirections[1];

class DataloggerPage : public UserInterfaceTest {
protected:
    DataloggerPage() : UserInterfaceTest(pemrithUI, L"Pemrith.dll") {
        dtm->items = {{L"IsIdentityCheckNeeded", L"0"}, {L"IsConsistencyUploadNeeded", L"0"}};
        setenv("XDG_CONFIG_HOME", nativeFolder.c_str(), 1);
        SetFileDialogProvider([this](const FileDialogQuestion& question) {
            asked.push_back(question.folder + question.name);
            if (whileAsked) whileAsked();
            return answer;
        });
        SetMessageBoxProvider([](const MessageBoxQuestion&) { return IDYES; });  // create it, replace it
        EXPECT_TRUE(Open());
        page = GetParent(Find(L"Save data"));
    }
    ~DataloggerPage() override {
        SetFileDialogProvider(nullptr);
        SetMessageBoxProvider(nullptr);
        unsetenv("XDG_CONFIG_HOME");
        std::filesystem::remove_all(nativeFolder);
    }

    HWND Control(int id) const { return GetDlgItem(page, id); }
    bool IsEnabled(int id) const { return IsWindowEnabled(Control(id)); }
    bool IsChecked(int id) const { return SendMessageW(Control(id), BM_GETCHECK, 0, 0) == BST_CHECKED; }
    // The frame ends the control, whatever that is at.
    void DropControl() {
        control = nullptr;
        host.DestroyWindow();
    }

    double Bar(const TorqueDirection& direction, LONG bar) const {
        ISpectrumDisplayPtr display;
        CAxWindow(Control(direction.measuredDisplay)).QueryControl(&display);
        double value = -1;
        EXPECT_EQ(display->GetBarValue(bar, &value), S_OK);
        return value;
    }
    double Gauge(const TorqueDirection& direction) const {
        ILinearGaugePtr gauge;
        CAxWindow(Control(direction.settingGauge)).QueryControl(&gauge);
        double value = -1;
        EXPECT_EQ(gauge->GetPosition(&value), S_OK);
        return value;
    }

    // The actuator has answered with these values.
    void Store(const std::map<LONG, std::wstring>& values) {
        std::wstring data = L"<ViewData>";
        for (const auto& [parameter, value] : values) {
            data += L"<ControlData tag='" + std::to_wstring(parameter) + L"' valueType='EUInt16' value='" +
                    value + L"'/>";
        }
        dtm->viewData = data + L"</ViewData>";
        for (const auto& [parameter, value] : values) {
            dtm->Notify(UI_NOTIFY_VALUE_STORED, std::to_wstring(parameter));
        }
        PumpMessages();
    }
    void StoreAll() {
        std::map<LONG, std::wstring> values{{24, L"6"},   {77, L"1"},     {78, L"60"},         {79, L"0"},
                                            {80, L"110"}, {107, L"1234"}, {108, L"4294967295"}};
        for (int i = 0; i < 11; ++i) {
            values[closing.measured + i] = std::to_wstring(20 + 4 * i);
            values[opening.measured + i] = std::to_wstring(120 - 9 * i);
        }
        Store(values);
        dtm->calls.clear();
    }

    HWND page = nullptr;
    const std::string nativeFolder =
        testing::TempDir() + "datalogger " + testing::UnitTest::GetInstance()->current_test_info()->name();
    const std::wstring folder = FromNativePath(nativeFolder) + L"\\Talvex Doderuve Limited\\Logging\\";
    std::vector<std::wstring> asked;  // what the file dialogs began with
    std::optional<std::wstring> answer = L"";
    std::function<void()> whileAsked;
};

TEST_F(DataloggerPage, ReadsTheTypeOnceAndTheRestEveryFifteenSeconds) {
    const auto read = [this] {
        std::wstring parameters;
        for (const std::wstring& call : dtm->CallsOf(L"RequestParameterRead")) {
            constexpr std::wstring_view start = L"RequestParameterRead 2 Pemrith.UICtrl ";
            EXPECT_TRUE(call.starts_with(start) && call.ends_with(L" no")) << call;
            parameters += call.substr(start.size(), call.size() - start.size() - 2);
        }
        dtm->calls.clear();
        return parameters;
    };
    const std::wstring values =
        L"96 97 98 99 100 101 102 103 104 105 106 77 78 107 "
        L"85 86 87 88 89 90 91 92 93 94 95 79 80 108 ";
    EXPECT_EQ(read(), L"24 " + values);
    Advance(14900);
    EXPECT_EQ(read(), L"");
    Advance(100);
    EXPECT_EQ(read(), values);
    EXPECT_TRUE(Close());
    dtm->calls.clear();
    Advance(20000);
    EXPECT_EQ(read(), L"");
}

TEST_F(DataloggerPage, ShowsWhatTheActuatorHasRecorded) {
    EXPECT_FALSE(IsEnabled(closing.countsText) || IsEnabled(saveButton.id) || IsEnabled(clearLogButton.id));
    StoreAll();
    for (LONG bar = 0; bar < 11; ++bar) {
        const auto index = static_cast<std::size_t>(bar);
        EXPECT_EQ(Bar(closing, bar), 20 + 4 * bar);
        EXPECT_EQ(TextOf(Control(closing.measuredTexts[index])), std::to_wstring(20 + 4 * bar));
        EXPECT_EQ(Bar(opening, bar), 120 - 9 * bar);
        EXPECT_EQ(TextOf(Control(opening.measuredTexts[index])), std::to_wstring(120 - 9 * bar));
    }
    EXPECT_EQ(TextOf(Control(closing.settingText)), L"60");
    EXPECT_EQ(Gauge(closing), 60);
    EXPECT_EQ(Gauge(opening), 110);
    EXPECT_TRUE(IsChecked(closing.profilingBox));
    EXPECT_FALSE(IsChecked(opening.profilingBox));
    EXPECT_EQ(TextOf(Control(opening.countsText)), L"4294967295");

    EXPECT_TRUE(IsChecked(boostBox.id));
    Store({{80, L"100"}});
    EXPECT_FALSE(IsChecked(boostBox.id));
    Store({{80, L"101"}});
    EXPECT_TRUE(IsChecked(boostBox.id));
    Store({{78, L"?"}, {96, L""}});
    EXPECT_EQ(Gauge(closing), 60);
    EXPECT_EQ(Bar(closing, 0), 20);
    EXPECT_EQ(TextOf(Control(closing.measuredTexts[0])), L"20");

    Store({{24, L"0"}});
    EXPECT_EQ(Message(), L"The type of this actuator is not known.");
}

TEST_F(DataloggerPage, ClearsWhatTheButtonSays) {
    StoreAll();
    const auto calls = [this] { return std::exchange(dtm->calls, {}); };
    Click(Control(closing.clearButton.id));
    EXPECT_THAT(calls(), ElementsAre(L"SetEngineeringValue 2 33 1", L"ManageEditSession 2 5 33",
                                     L"RequestParameterRead 2 Pemrith.UICtrl 107 no"));
    Click(Control(opening.clearButton.id));
    EXPECT_THAT(calls(), ElementsAre(L"SetEngineeringValue 2 34 1", L"ManageEditSession 2 5 34",
                                     L"RequestParameterRead 2 Pemrith.UICtrl 108 no"));
    Click(Control(clearLogButton.id));
    EXPECT_THAT(calls(), ElementsAre(L"SetEngineeringValue 2 32 1", L"ManageEditSession 2 5 32"));

    dtm->refusals[33] = L"Not now";
    Click(Control(closing.clearButton.id));
    EXPECT_THAT(calls(), ElementsAre(L"SetEngineeringValue 2 33 1"));
    EXPECT_EQ(Message(), L"Not now");
    dtm->refused.insert(L"ManageEditSession");
    Click(Control(opening.clearButton.id));
    EXPECT_EQ(Message(), L"The actuator has not confirmed the command.");
    EXPECT_THAT(dtm->CallsOf(L"RequestParameterRead"), IsEmpty());
    dtm->failures[L"SetEngineeringValue"] = L"The data set is locked";
    Click(Control(clearLogButton.id));
    EXPECT_EQ(Message(), L"The data set is locked");

    dtm->failures.clear();
    dtm->refused.clear();
    Click(Control(clearLogButton.id));
    EXPECT_EQ(Message(), L"");
}

TEST_F(DataloggerPage, ClearsNothingWithoutConnectionAndForObservers) {
    const auto clearButtons = {closing.clearButton.id, opening.clearButton.id, clearLogButton.id};
    const auto canClear = [&] {
        return std::ranges::count_if(clearButtons, [this](int id) { return IsEnabled(id); });
    };
    StoreAll();
    EXPECT_EQ(canClear(), 3);
    dtm->Notify(UI_NOTIFY_DTMINFO, L"<DTMInfo state='CommunicationSet'/>");
    EXPECT_EQ(canClear(), 0);
    dtm->Notify(UI_NOTIFY_DTMINFO, L"<DTMInfo state='Online'/>");
    StoreAll();
    EXPECT_EQ(canClear(), 3);
    dtm->Notify(UI_NOTIFY_DTMINFO, L"<DTMInfo userLevel='observer'/>");
    EXPECT_EQ(canClear(), 0);
    StoreAll();
    EXPECT_EQ(canClear(), 0);
}

// There may be another one when the connection is back.
TEST_F(DataloggerPage, ShowsNoValuesOfAnActuatorThatIsNotConnectedAnyMore) {
    StoreAll();
    dtm->Notify(UI_NOTIFY_DTMINFO, L"<DTMInfo userLevel='observer'/>");
    dtm->Notify(UI_NOTIFY_DTMINFO, L"<DTMInfo state='Online'/>");
    EXPECT_EQ(Gauge(closing), 60) << "nothing has happened to it";
    dtm->Notify(UI_NOTIFY_DTMINFO, L"<DTMInfo userLevel='maintenance'/>");
    StoreAll();
    EXPECT_TRUE(IsEnabled(saveButton.id));

    dtm->Notify(UI_NOTIFY_DTMINFO, L"<DTMInfo state='Aborted'/>");
    dtm->Notify(UI_NOTIFY_DTMINFO, L"<DTMInfo state='Online'/>");
    dtm->Notify(UI_NOTIFY_DTMINFO, L"<DTMInfo isPrivateDialogEnabled='1'/>");
    EXPECT_FALSE(IsEnabled(saveButton.id));
    for (const TorqueDirection* const direction : {&closing, &opening}) {
        for (const int text : {direction->measuredTexts[0], direction->measuredTexts[10],
                               direction->settingText, direction->countsText}) {
            EXPECT_FALSE(IsEnabled(text)) << text;
        }
        EXPECT_EQ(Bar(*direction, 10), 0);
        EXPECT_EQ(Gauge(*direction), 0);
    }
    Store({{closing.measured, L"33"}});
    EXPECT_TRUE(IsEnabled(closing.measuredTexts[0]));
    EXPECT_FALSE(IsEnabled(closing.measuredTexts[1]));
}

TEST_F(DataloggerPage, ChangesItsLanguage) {
    dtm->texts[saveButton.key] = L"Daten speichern";
    dtm->texts[closing.group.key] = L"Drehmoment ZU";
    dtm->Notify(UI_NOTIFY_DTMINFO, L"<DTMInfo languageChanged='1'/>");
    PumpMessages();
    EXPECT_EQ(TextOf(Control(saveButton.id)), L"Daten speichern");
    EXPECT_EQ(TextOf(Control(closing.group.id)), L"Drehmoment ZU");
}

TEST_F(DataloggerPage, SavesWhatItShows) {
    StoreAll();
    answer = L"Valve 7";
    Click(Control(saveButton.id));
    ASSERT_EQ(asked.size(), 1u);
    EXPECT_THAT(asked[0], testing::StartsWith(folder + L"Actuator Torque 20"));
    std::string bytes;
    ASSERT_EQ(ReadWholeFile(folder + L"Valve 7.csv", bytes), 0u);
    EXPECT_THAT(bytes, HasSubstr("\r\nClose Torque Setting;60\r\nOpen Torque Setting;110\r\n\r\n"
                                 "Close Contactor Counts;1234\r\nOpen Contactor Counts;4294967295\r\n"));
    EXPECT_THAT(bytes, HasSubstr("\r\nMeasured Closing Torque;20;24;28;32;36;40;44;48;52;56;60\r\n"
                                 "Measured Opening Torque;120;111;102;93;84;75;66;57;48;39;30\r\n"));
    EXPECT_EQ(Message(), L"");

    dtm->Notify(UI_NOTIFY_DTMINFO, L"<DTMInfo isPrivateDialogEnabled='0'/>");
    EXPECT_FALSE(IsEnabled(saveButton.id));
    dtm->Notify(UI_NOTIFY_DTMINFO, L"<DTMInfo isPrivateDialogEnabled='1'/>");
    EXPECT_TRUE(IsEnabled(saveButton.id));
}

TEST_F(DataloggerPage, NamesTheFileThatIsNotWrittenAndWorksOn) {
    StoreAll();
    std::filesystem::create_directories(nativeFolder);
    std::filesystem::create_symlink("/dev/full", nativeFolder + "/Full disk.csv");
    for (const std::wstring& path : {std::wstring(L"C:\\proc\\Nobody writes here.csv"),
                                     FromNativePath(nativeFolder) + L"\\Full disk.csv"}) {
        answer = path;
        Click(Control(saveButton.id));
        EXPECT_THAT(Message(), HasSubstr(path));
    }
    answer = L"";  // cancelled
    Click(Control(saveButton.id));
    EXPECT_EQ(Message(), L"");
    Store({{107, L"1235"}});
    EXPECT_EQ(TextOf(Control(closing.countsText)), L"1235");
}

TEST_F(DataloggerPage, IsNotClosedUnderItsFileDialog) {
    StoreAll();
    bool closed = true;
    whileAsked = [&] { closed = Close(); };
    Click(Control(saveButton.id));
    EXPECT_EQ(asked.size(), 1u);
    EXPECT_FALSE(closed);
    EXPECT_TRUE(IsEnabled(saveButton.id));
    EXPECT_TRUE(Close());
}

TEST_F(DataloggerPage, SavesWhatItHasShownWhenTheConnectionIsLostUnderItsFileDialog) {
    StoreAll();
    answer = L"Valve 8";
    whileAsked = [this] { dtm->Notify(UI_NOTIFY_DTMINFO, L"<DTMInfo state='Aborted'/>"); };
    Click(Control(saveButton.id));
    std::string bytes;
    ASSERT_EQ(ReadWholeFile(folder + L"Valve 8.csv", bytes), 0u);
    EXPECT_THAT(bytes, HasSubstr("Close Torque Setting;60"));
}

TEST_F(DataloggerPage, WritesNothingWhenItHasGoneUnderItsFileDialog) {
    StoreAll();
    answer = L"Late";
    whileAsked = [this] { DropControl(); };
    Click(Control(saveButton.id));
    EXPECT_EQ(asked.size(), 1u);
    std::string bytes;
    EXPECT_NE(ReadWholeFile(folder + L"Late.csv", bytes), 0u);
}

TEST_F(DataloggerPage, EndsInTheMiddleOfACallToTheDtm) {
    StoreAll();
    dtm->onCall = [this](const std::wstring&) { DropControl(); };
    Advance(15000);
    EXPECT_THAT(dtm->CallsOf(L"RequestParameterRead"), testing::Not(IsEmpty()));
}

}  // namespace
