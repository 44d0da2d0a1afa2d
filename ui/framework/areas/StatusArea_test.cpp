/*
 * Feeds a status area with states and DTM information and compares what arrives at each pane of
 * its bar. A window subclass notes the text, tip and icon messages on their way to the bar, and
 * Pane turns the notes for one pane into a string of icon number, text and tip, such as "5|Text
 * 0|". The notes thus show the last thing sent, not what is painted.
 */
#include "ui/framework/areas/StatusArea.h"

#include "ui/framework/areas/AreaTest.h"

namespace {

class StatusAreaTest : public AreaTest {
protected:
    StatusAreaTest() {
        area.SetTextProvider(&controller);
        SetWindowSubclass(bar, &Note, 1, reinterpret_cast<std::uintptr_t>(this));
    }
    // Note holds a pointer to this fixture, so it is taken off the bar before panes is destroyed.
    ~StatusAreaTest() override { RemoveWindowSubclass(bar, &Note, 1); }

    // What a pane shows: the number of its icon, its text and its tip.
    std::wstring Pane(int index) {
        const Shown& shown = panes[index];
        int icon = 0;
        // An icon is known only by its handle, so the number is found by comparing it with the
        // shared icons 1 to 37. Without an icon, or with one that is not shared, it stays 0.
        for (int id = 1; id <= 37 && shown.icon; ++id) {
            if (CSharedIcons::GetIcon(id) == shown.icon) icon = id;
        }
        return std::to_wstring(icon) + L"|" + shown.text + L"|" + shown.tip;
    }

    CStatusArea area;
    // This initializer runs after area is constructed and before the constructor body, which needs
    // the window for Note. The two members must keep this order.
    const HWND bar = area.Create(frame);

private:
    struct Shown {
        std::wstring text;
        std::wstring tip;
        HICON icon = nullptr;
    };

    // Only listens: each message is passed on to the bar. The whole wParam is taken as the pane
    // number, so a text sent with drawing flags would be noted under another number.
    static LRESULT Note(HWND window, UINT message, WPARAM wParam, LPARAM lParam, std::uintptr_t,
                        std::uintptr_t self) {
        Shown& pane = reinterpret_cast<StatusAreaTest*>(self)->panes[static_cast<int>(wParam)];
        if (message == SB_SETTEXTW) pane.text = reinterpret_cast<LPCWSTR>(lParam);
        if (message == SB_SETTIPTEXTW) pane.tip = reinterpret_cast<LPCWSTR>(lParam);
        if (message == SB_SETICON) pane.icon = reinterpret_cast<HICON>(lParam);
        return DefSubclassProc(window, message, wParam, lParam);
    }

    std::map<int, Shown> panes;
};

TEST_F(StatusAreaTest, ShowsWhatTheDtmTells) {
    area.OnUpdateUI(UI_NOTIFY_DTMINFO,
                    L"<DTMInfo state='Online' dataSetState='invalidModified' isCommunicating='1' "
                    L"modifiedInDevice='true'/>");
    EXPECT_EQ(Pane(0), L"5|Text 0|");
    EXPECT_EQ(Pane(1), L"16||Text 7");
    EXPECT_EQ(Pane(3), L"30||Text 4");
    EXPECT_EQ(Pane(4), L"37||Text 25");

    // A notice of another kind and a payload that cannot be read change nothing. The third has an
    // empty state, which leaves pane 0 alone, and no word on the data set, which leaves pane 3;
    // but a modifiedInDevice other than true empties pane 4.
    area.OnUpdateUI(UI_NOTIFY_VALUE_CHANGED, L"<DTMInfo state='Aborted'/>");
    area.OnUpdateUI(UI_NOTIFY_DTMINFO, L"no XML");
    area.OnUpdateUI(UI_NOTIFY_DTMINFO, L"<DTMInfo state='' modifiedInDevice='maybe'/>");
    EXPECT_EQ(Pane(0), L"5|Text 0|");
    EXPECT_EQ(Pane(3), L"30||Text 4");
    EXPECT_EQ(Pane(4), L"0||");

    const struct {
        const wchar_t* state;
        const wchar_t* pane;
    } cases[] = {{L"GoingOnline", L"4||"},
                 {L"GoingOffline", L"3||"},
                 {L"Aborted", L"1|Text 1|"},
                 {L"Offline", L"2|Text 1|"}};
    for (const auto& [state, pane] : cases) {
        area.ShowState(state);
        EXPECT_EQ(Pane(0), pane);
    }
}

TEST_F(StatusAreaTest, EmptiesAPaneForAStateThatIsNone) {
    area.SetLockState(LockState::DeviceLocked);
    area.SetDiagnosisState(DiagnosisState::Ok);
    area.SetDirectMode(true);
    EXPECT_EQ(Pane(2), L"9|Text 11|");
    EXPECT_EQ(Pane(6), L"36||Text 17");
    EXPECT_EQ(Pane(5), L"15||Text 26");
    // Neither -1 nor 6 is a known state, so both take icon and text away instead of keeping the
    // last ones.
    area.SetLockState(-1);
    area.SetDiagnosisState(6);
    area.SetDirectMode(false);
    for (const int pane : {2, 5, 6}) EXPECT_EQ(Pane(pane), L"0||");
}

TEST_F(StatusAreaTest, ShowsNoShortPausesOfTheCommunication) {
    area.SetCommunicating(true);
    // Each round looks 120 after the pause began, so the new start must have cancelled the wait
    // for emptying the pane. A single pause of 110 then does empty it.
    for (int i = 0; i < 5; ++i) {
        area.SetCommunicating(false);
        Advance(60);
        EXPECT_EQ(Pane(1), L"16||Text 7");
        area.SetCommunicating(true);
        Advance(60);
        EXPECT_EQ(Pane(1), L"16||Text 7");
    }
    area.SetCommunicating(false);
    Advance(110);
    EXPECT_EQ(Pane(1), L"0||");
}

TEST_F(StatusAreaTest, KeepsItsHeightWhenTheFrameLeavesItNone) {
    const int height = area.GetHeight();
    EXPECT_GT(height, 0);
    // The height is the one the bar needs, so a move to height 0 must not change it.
    area.Move(0, 0, 500, 0, true);
    EXPECT_EQ(area.GetHeight(), height);
}

}  // namespace
