#include <gmock/gmock.h>

#include "interfaces/Instruments.h"
#include "interfaces/UINotifications.h"
#include "ui/framework/testing/UserInterfaceTest.h"
#include "ui/observe/ObserveValues.h"

namespace {

using testing::ElementsAre;

class ObservePage : public UserInterfaceTest {
protected:
    ObservePage() : UserInterfaceTest(vintrelUI, L"Vintrel.dll") {
        dtm->items = {{L"IsIdentityCheckNeeded", L"0"}, {L"IsConsistencyUploadNeeded", L"0"}};
        EXPECT_TRUE(Open());
        page = GetParent(Find(L"Position and movement status"));
    }

    HWND Control(int id) const { return GetDlgItem(page, id); }
    template <class Interface>
    _com_ptr_t<Interface> Display(LONG parameter) const {
        _com_ptr_t<Interface> display;
        CAxWindow(Control(FindObserveValue(parameter)->display)).QueryControl(&display);
        return display;
    }
    // The actuator has answered with this value.
    void Store(LONG parameter, const std::wstring& value, const std::wstring& unit = {}) {
        const std::wstring id = std::to_wstring(parameter);
        dtm->viewData = L"<ViewData><ControlData tag='" + id + L"' value='" + value + L"' unit='" + unit +
                        L"'/></ViewData>";
        dtm->Notify(UI_NOTIFY_VALUE_STORED, id);
        PumpMessages();
    }
    std::vector<std::wstring> Reads() const {
        std::vector<std::wstring> ids;
        for (const std::wstring& call : dtm->CallsOf(L"RequestParameterRead")) {
            constexpr std::wstring_view before = L"RequestParameterRead 2 Vintrel.UICtrl ";
            EXPECT_TRUE(call.starts_with(before)) << "in the background, for the connected device";
            ids.push_back(call.substr(before.size(), 2));
        }
        return ids;
    }

    HWND page = nullptr;
};

TEST_F(ObservePage, ReadsWhatTheActuatorHasEveryFiveSeconds) {
    EXPECT_THAT(Reads(), ElementsAre(L"24", L"72", L"75", L"70", L"38", L"41"));
    dtm->calls.clear();
    Advance(5000);
    EXPECT_THAT(Reads(), ElementsAre(L"24", L"72", L"75", L"70", L"38", L"41")) << "until it is answered";

    EXPECT_FALSE(IsWindowEnabled(Control(FindObserveValue(71)->label)));
    Store(24, L"17");
    EXPECT_TRUE(IsWindowEnabled(Control(FindObserveValue(71)->label)));
    dtm->calls.clear();
    Advance(5000);
    EXPECT_THAT(Reads(), ElementsAre(L"71", L"73", L"72", L"75", L"70", L"38", L"41"));
    dtm->calls.clear();
    dtm->Notify(UI_NOTIFY_VALUE_CHANGED, L"70");
    PumpMessages();
    EXPECT_THAT(Reads(), ElementsAre(L"24", L"71", L"73", L"72", L"75", L"70", L"38", L"41"))
        << "all at once";
    Store(24, L"5");
    EXPECT_FALSE(IsWindowEnabled(Control(FindObserveValue(71)->label)));
    dtm->calls.clear();
    Advance(5000);
    EXPECT_THAT(Reads(), ElementsAre(L"72", L"75", L"70", L"38", L"41"));
}

TEST_F(ObservePage, ShowsWhatTheActuatorTells) {
    Store(72, L"42.5", L"%");
    double number = 0;
    Display<ISevenSegmentAnalog>(72)->GetValue(&number);
    EXPECT_EQ(number, 42.5);

    VARIANT_BOOL on = VARIANT_FALSE;
    Store(38, L"1");
    Display<ILedRound>(38)->GetOn(&on);
    EXPECT_TRUE(on);

    // A toggle points to the text that holds, and to none before the actuator has told it.
    std::set<LONG> shown;
    struct Case {
        LONG parameter;
        const wchar_t* value;
        const wchar_t* text;
    };
    for (const Case& each : {Case{51, L"1", L"Yes"}, Case{51, L"0", L"No"}, Case{46, L"1", L"Yes"},
                             Case{64, L"0", L"1 channel available"}, Case{64, L"1", L"2 channels available"},
                             Case{60, L"1", L"No"}}) {
        const ObserveValue& value = *FindObserveValue(each.parameter);
        if (shown.insert(each.parameter).second) {
            EXPECT_FALSE(IsWindowVisible(Control(value.display)));
        }
        Store(each.parameter, each.value);
        EXPECT_TRUE(IsWindowVisible(Control(value.display)));
        Display<ISwitchToggle>(each.parameter)->GetOn(&on);
        EXPECT_EQ(TextOf(Control(on ? value.secondText : value.firstText)), each.text) << each.parameter;
    }
}

TEST_F(ObservePage, KeepsItsValuesWhenAnAnswerIsNone) {
    Store(72, L"42.5", L"%");
    Store(72, L"");
    double number = 0;
    Display<ISevenSegmentAnalog>(72)->GetValue(&number);
    EXPECT_EQ(number, 42.5);
    Store(73, L"20");
    Display<ISevenSegmentAnalog>(73)->GetValue(&number);
    EXPECT_EQ(number, 20) << "the next one counts again";
}

TEST_F(ObservePage, ShowsOnlyPresentValues) {
    const auto isShown = [this](LONG parameter) {
        OLE_COLOR color = 1;
        if (const auto number = Display<ISevenSegmentAnalog>(parameter)) number->GetSegmentColor(&color);
        return IsWindowVisible(Control(FindObserveValue(parameter)->display)) && color != 0;
    };
    const auto say = [this](const wchar_t* attribute) {
        dtm->viewData.replace(dtm->viewData.find(L"unit"), 0, attribute);
    };
    for (const LONG parameter : {72, 38, 51}) {
        EXPECT_FALSE(isShown(parameter)) << parameter;
        Store(parameter, L"1");
        EXPECT_TRUE(isShown(parameter)) << parameter;
        say(L"available='0' ");
        Advance(5000);
        EXPECT_FALSE(isShown(parameter)) << parameter;

        Store(parameter, L"1");
        say(L"visible='0' ");
        dtm->Notify(UI_NOTIFY_VALUE_STORED, std::to_wstring(parameter));
        PumpMessages();
        EXPECT_FALSE(isShown(parameter)) << "the actuator lacks " << parameter;
    }
}

TEST_F(ObservePage, SpeaksANewLanguage) {
    dtm->texts[L"OBSERVE_GROUP_BUS"] = L"Feldbus";
    dtm->Notify(UI_NOTIFY_DTMINFO, L"<DTMInfo languageChanged='1'/>");
    PumpMessages();
    EXPECT_TRUE(Find(L"Feldbus"));
    EXPECT_FALSE(Find(L"Bus"));
}

}  // namespace
