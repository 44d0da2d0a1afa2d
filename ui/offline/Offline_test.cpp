#include <gmock/gmock.h>

#include "interfaces/UINotifications.h"
#include "platform/com/RegistryScript.h"
#include "platform/window/SystemValues.h"
#include "platform/window/ToolbarMessages.h"
#include "ui/framework/testing/UserInterfaceTest.h"
#include "ui/offline/HandleQuota.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

constexpr LONG navigationButton = 10;
constexpr LONG printButton = 11;
constexpr LONG yes = 6;
constexpr LONG no = 7;

class Offline : public UserInterfaceTest {
protected:
    Offline()
        : UserInterfaceTest(dravikUI, L"Dravik.dll",
                            L"C:" SOURCE_FOLDER "/ui/framework/testing/EveryControl.xml") {
        // Like those of the stored data set, its values are all there, valid and applied.
        for (const LPCWSTR state : {L" semanticError=\"Longer than the time limit\"", L" modified=\"1\"",
                                    L" modified=\"1\"", L" refreshing=\"1\"", L" available=\"0\""}) {
            Change(dtm->viewData, state, L"");
        }
        Change(dtm->viewData, L"value=\"-/-\"", L"value=\"20\"");
        Change(dtm->viewData, L"value=\"80\"", L"value=\"40\"");
    }

    static void Change(std::wstring& text, const std::wstring& from, const std::wstring& to) {
        const std::size_t at = text.find(from);
        ASSERT_NE(at, text.npos);
        text.replace(at, from.size(), to);
    }

    // --- what is seen ---

    // The buttons that can be used, those of the toolbar as "navigation" and "print".
    std::string Buttons() const {
        std::string usable;
        for (const char* const text : {"OK", "Cancel", "Apply"}) {
            if (IsWindowEnabled(Find(std::wstring(text, text + strlen(text)))))
                usable += text + std::string(" ");
        }
        if (SendMessageW(Toolbar(), TB_ISBUTTONENABLED, navigationButton, 0)) usable += "navigation ";
        if (SendMessageW(Toolbar(), TB_ISBUTTONENABLED, printButton, 0)) usable += "print ";
        return usable;
    }
    HWND Toolbar() const {
        const HWND splitter = GetParent(Tree());
        for (HWND area = GetWindow(splitter, GW_HWNDFIRST); area; area = GetWindow(area, GW_HWNDNEXT)) {
            if (SendMessageW(area, TB_COMMANDTOINDEX, printButton, 0) == 1) return area;
        }
        return nullptr;
    }
    std::vector<std::wstring> Messages() const { return dtm->CallsOf(L"ShowUserMessage"); }
    // What the DTM has heard of the edits, and the request to close.
    std::vector<std::wstring> Ends() const {
        std::vector<std::wstring> ends;
        for (const std::wstring& call : dtm->calls) {
            for (const auto& [text, end] : {std::pair{L"ManageEditSession 1 2 ", L"apply"},
                                            {L"ManageEditSession 1 3 ", L"discard"},
                                            {L"CloseRequest 1", L"close"}}) {
                if (call == text) ends.push_back(end);
            }
        }
        return ends;
    }

    // --- what a person does ---

    void OpenEightPages(const std::wstring& controls = {}) {
        std::wstring entries;
        std::wstring views;
        for (const std::wstring id : {L"1", L"2", L"3", L"4", L"5", L"6", L"7", L"8"}) {
            entries += L"<Entry label='Page " + id + L"' assignedApplicationViewId='" + id + L"'/>";
            views += L"<GenericView viewId='" + id + L"'>" + controls + L"</GenericView>";
        }
        dtm->layout = L"<UILayoutDescription><NavigationArea>" + entries +
                      L"</NavigationArea><ApplicationArea>" + views +
                      L"</ApplicationArea></UILayoutDescription>";
        ASSERT_TRUE(Open());
    }
    void Edit(std::wstring_view speed = L"60") {
        Replace(Field(L"Speed"), speed);
        Press(VK_RETURN);
    }
    void ClickToolbar(LONG command) {
        RECT place;
        const auto index = static_cast<WPARAM>(SendMessageW(Toolbar(), TB_COMMANDTOINDEX, command, 0));
        SendMessageW(Toolbar(), TB_GETITEMRECT, index, reinterpret_cast<LPARAM>(&place));
        WindowTest::Click(Toolbar(), place.left + 5, place.top + 5);
    }
    void Tell(LONG kind, const std::wstring& payload = {}) {
        dtm->Notify(kind, payload);
        PumpMessages();
    }
};

constexpr char everything[] = "OK Cancel Apply navigation print ";
constexpr char allButApply[] = "OK Cancel navigation print ";
constexpr char nothing[] = "";

// --- the edits ---

TEST_F(Offline, AppliesWhatWasEnteredOnce) {
    ASSERT_TRUE(Open());
    EXPECT_EQ(Buttons(), allButApply);
    Edit();
    EXPECT_EQ(Buttons(), everything);
    Click(Find(L"Apply"));
    EXPECT_THAT(Ends(), ElementsAre(L"apply"));
    EXPECT_EQ(Buttons(), allButApply);
    Press(VK_RETURN);
    Click(Find(L"OK"));
    EXPECT_THAT(Ends(), ElementsAre(L"apply", L"close")) << "nothing new to apply";
}

TEST_F(Offline, TakesWhatIsStillTypedWithOk) {
    ASSERT_TRUE(Open());
    Replace(Field(L"Speed"), L"60");
    Click(Find(L"OK"));
    EXPECT_THAT(Written(), ElementsAre(L"10=60"));
    EXPECT_THAT(Ends(), ElementsAre(L"apply", L"close"));
}

TEST_F(Offline, StaysOpenWithAValueThatIsNotValid) {
    ASSERT_TRUE(Open());
    Replace(Field(L"Speed"), L"105");
    Click(Find(L"OK"));
    EXPECT_THAT(Ends(), IsEmpty());
    EXPECT_EQ(Buttons(), "Cancel navigation print ");
    EXPECT_EQ(TextOf(Field(L"Speed")), L"105");
    Edit(L"95");
    EXPECT_EQ(Buttons(), everything);
}

TEST_F(Offline, HasNothingToApplyAfterARefusal) {
    ASSERT_TRUE(Open());
    dtm->refusals[10] = L"Too fast";
    Edit();
    Replace(Field(L"Speed"), L"50");
    dtm->refusals.clear();
    dtm->failures[L"SetEngineeringValue"] = L"Locked";
    Press(VK_RETURN);
    dtm->failures.clear();
    Choose(L"Displays");
    Choose(L"Values");
    EXPECT_EQ(Buttons(), "Cancel navigation print ") << "until it is corrected";
    Tell(UI_NOTIFY_VALUE_CHANGED);
    EXPECT_EQ(Buttons(), allButApply) << "a new page has the DTM's value";
}

TEST_F(Offline, AsksBeforeItDropsEdits) {
    ASSERT_TRUE(Open());
    Edit();
    dtm->answer = no;
    Click(Find(L"Cancel"));
    EXPECT_THAT(Ends(), IsEmpty());
    EXPECT_EQ(Buttons(), everything);
    dtm->answer = yes;
    Click(Find(L"Cancel"));
    EXPECT_THAT(Ends(), ElementsAre(L"discard", L"close"));
    Click(Find(L"Cancel"));
    EXPECT_THAT(dtm->CallsOf(L"AskUserQuestion"), SizeIs(2)) << "nothing is left to be dropped";
}

// The frame may leave the page usable while it asks.
TEST_F(Offline, DoesNothingElseWhileItAsks) {
    ASSERT_TRUE(Open());
    Edit();
    dtm->answer = yes;
    dtm->onCall = [this](const std::wstring& operation) {
        if (operation != L"AskUserQuestion") return;
        for (const LPCWSTR button : {L"OK", L"Cancel", L"Apply"}) Click(Find(button));
    };
    Click(Find(L"Cancel"));
    EXPECT_THAT(dtm->CallsOf(L"AskUserQuestion"), SizeIs(1));
    EXPECT_THAT(Ends(), ElementsAre(L"discard", L"close"));
    dtm->onCall = nullptr;
}

// It would take the value over, even when the edits are dropped then.
TEST_F(Offline, TakesNoValueForAnUploadThatBeginsWhileItAsks) {
    ASSERT_TRUE(Open());
    Edit();
    dtm->answer = no;
    dtm->onCall = [this](const std::wstring& operation) {
        if (operation != L"AskUserQuestion") return;
        dtm->items[L"IsUploading"] = L"1";
        Tell(UI_NOTIFY_UPLOAD_STARTED);
        Edit(L"70");
    };
    Click(Find(L"Cancel"));
    dtm->onCall = nullptr;
    EXPECT_THAT(Written(), ElementsAre(L"10=60"));
    EXPECT_EQ(TextOf(Field(L"Speed")), L"60");
}

TEST_F(Offline, HidesItsTreeWhileItAsks) {
    ASSERT_TRUE(Open());
    Edit();
    dtm->onCall = [this](const std::wstring& operation) {
        if (operation == L"AskUserQuestion") ClickToolbar(navigationButton);
    };
    Click(Find(L"Cancel"));
    dtm->onCall = nullptr;
    EXPECT_FALSE(IsWindowVisible(Tree())) << "as its button says";
}

TEST_F(Offline, TakesUpTheEditsOfAPageThatWasClosedWithoutAButton) {
    dtm->items[L"HasUnappliedEdits"] = L"1";
    ASSERT_TRUE(Open());
    EXPECT_EQ(Buttons(), everything) << "although their page has not been shown yet";
    dtm->answer = no;
    Click(Find(L"Cancel"));
    Click(Find(L"OK"));
    EXPECT_THAT(Ends(), ElementsAre(L"apply", L"close"));
}

TEST_F(Offline, TellsOfTheEditsThatAClosedWindowLeaves) {
    ASSERT_TRUE(Open());
    EXPECT_TRUE(Close());
    EXPECT_THAT(Messages(), IsEmpty());
    ASSERT_TRUE(Open());
    Replace(Field(L"Speed"), L"60");  // and no Return
    EXPECT_TRUE(Close());
    EXPECT_THAT(Messages(), SizeIs(1));
    EXPECT_THAT(Written(), ElementsAre(L"10=60"));
}

TEST_F(Offline, KeepsTheEditsThatTheDtmDoesNotApplyOrDrop) {
    ASSERT_TRUE(Open());
    Edit();
    dtm->answer = yes;
    const auto expectRefusal = [&](const wchar_t* button) {
        const std::size_t before = Messages().size();
        Click(Find(button));
        EXPECT_EQ(Messages().size(), before + 1);
        EXPECT_THAT(dtm->CallsOf(L"CloseRequest"), IsEmpty());
        EXPECT_EQ(Buttons(), everything);
    };
    for (const LPCWSTR button : {L"OK", L"Cancel", L"Apply"}) {
        dtm->refused = {L"ManageEditSession"};
        expectRefusal(button);
        dtm->refused.clear();
        dtm->failures = {{L"ManageEditSession", L"No memory"}};
        expectRefusal(button);
        dtm->failures.clear();
    }
    dtm->calls.clear();
    Click(Find(L"OK"));
    EXPECT_THAT(Ends(), ElementsAre(L"apply", L"close"));
}

// --- the buttons ---

TEST_F(Offline, LetsAnObserverOnlyLook) {
    dtm->info = L"<DTMInfo name='Actuator' userLevel='observer' state='Online'/>";
    ASSERT_TRUE(Open());
    Edit();
    EXPECT_EQ(Buttons(), "Cancel navigation print ");
    for (const LONG kind :
         {UI_NOTIFY_VALUE_CHANGED, UI_NOTIFY_DOWNLOAD_FINISHED, UI_NOTIFY_UPLOAD_FINISHED}) {
        Tell(kind);
        EXPECT_EQ(Buttons(), "Cancel navigation print ");
    }
    Tell(UI_NOTIFY_DTMINFO, L"<DTMInfo userLevel='maintenance'/>");
    EXPECT_EQ(Buttons(), allButApply);
}

TEST_F(Offline, LocksItsButtonsDuringTransfers) {
    ASSERT_TRUE(Open());
    Edit();
    const struct {
        LONG kind;
        const wchar_t* payload;
        const char* buttons;
    } steps[] = {
        {UI_NOTIFY_VALUE_CHANGED, L"10", everything},
        {UI_NOTIFY_UPLOAD_STARTED, L"", nothing},
        {UI_NOTIFY_VALUE_CHANGED, L"10", nothing},
        {UI_NOTIFY_DOWNLOAD_STARTED, L"", nothing},
        {UI_NOTIFY_UPLOAD_FINISHED, L"Canceled", nothing},
        {UI_NOTIFY_UPLOAD_FINISHED, L"Canceled", nothing},
        {UI_NOTIFY_DOWNLOAD_FINISHED, L"Error", everything},
        {UI_NOTIFY_UPLOAD_STARTED, L"", nothing},
        {UI_NOTIFY_UPLOAD_FINISHED, L"Success", allButApply},
    };
    for (const auto& step : steps) {
        if (step.payload == std::wstring(L"Success")) dtm->items[L"HasUnappliedEdits"] = L"0";
        Tell(step.kind, step.payload);
        EXPECT_EQ(Buttons(), step.buttons) << "step " << &step - steps;
    }
}

// The DTM has dropped the edits for it, and then the frame did not want it any more.
TEST_F(Offline, HasNothingToApplyAfterADownloadThatHasNotBegun) {
    ASSERT_TRUE(Open());
    Edit();
    dtm->items[L"HasUnappliedEdits"] = L"0";
    Tell(UI_NOTIFY_DOWNLOAD_FINISHED, L"Canceled");
    EXPECT_EQ(Buttons(), allButApply);
}

// The frame has asked for it before the DTM could tell the end of the one before.
TEST_F(Offline, StaysLockedForTheNextTransfer) {
    ASSERT_TRUE(Open());
    for (const auto& [item, end] : {std::pair{L"IsUploading", UI_NOTIFY_UPLOAD_FINISHED},
                                    {L"IsDownloading", UI_NOTIFY_DOWNLOAD_FINISHED}}) {
        dtm->items[item] = L"1";
        Tell(end, L"Error");
        EXPECT_EQ(Buttons(), nothing);
        dtm->items[item] = L"0";
        Tell(end, L"Success");
        EXPECT_EQ(Buttons(), allButApply);
    }
}

TEST_F(Offline, TakesNoValuesWhileThoseOfTheDeviceCome) {
    ASSERT_TRUE(Open());
    Tell(UI_NOTIFY_UPLOAD_STARTED);
    Edit();
    EXPECT_THAT(Written(), IsEmpty());
    dtm->failures[L"GetLayoutDescription"] = L"No layout";
    Tell(UI_NOTIFY_UPLOAD_FINISHED, L"Error");
    Edit();
    EXPECT_THAT(Written(), ElementsAre(L"10=60"));
}

TEST_F(Offline, KeepsPagesAndButtonsAliveWhenTheDtmFails) {
    dtm->failures[L"GetItem"] = L"No picture";
    ASSERT_TRUE(Open());
    Edit();
    Tell(UI_NOTIFY_DOWNLOAD_STARTED);
    dtm->failures[L"GetLayoutDescription"] = L"No layout";
    Tell(UI_NOTIFY_DOWNLOAD_FINISHED, L"Success");
    EXPECT_EQ(Buttons(), everything);
    EXPECT_EQ(Message(), L"No layout");
    EXPECT_TRUE(Field(L"Speed")) << "the page stays";
}

// --- the pages ---

TEST_F(Offline, ShowsThePageAgainThatWasOpenBefore) {
    ASSERT_TRUE(Open());
    Choose(L"Choices & dates");
    Tell(UI_NOTIFY_UPLOAD_FINISHED, L"Success");
    EXPECT_EQ(SelectedEntry(), L"Choices & dates");
    EXPECT_TRUE(Field(L"Direction"));
    Change(dtm->layout, L"<Entry label=\"Choices &amp; dates\" assignedApplicationViewId=\"2\"/>", L"");
    Tell(UI_NOTIFY_VALUE_CHANGED);
    EXPECT_EQ(SelectedEntry(), L"Values");
    EXPECT_TRUE(Field(L"Speed"));
    dtm->layout = L"<UILayoutDescription><NavigationArea/></UILayoutDescription>";
    Tell(UI_NOTIFY_VALUE_CHANGED);
    EXPECT_EQ(Buttons(), allButApply);
    EXPECT_TRUE(Close());
}

TEST(HandleQuota, IsShortWithLessThanFivePercentLeft) {
    constexpr wchar_t quota[] = L"val GDIProcessHandleQuota = d 1000";
    const struct {
        DWORD drawing;
        DWORD windows;
        const wchar_t* drawingQuota;
        bool isShort;
    } rows[] = {
        {959, 959, quota, false}, {960, 0, quota, true},
        {0, 960, quota, true},    {5000, 0, quota, true},
        {999, 999, L"", false},   {999, 999, L"val GDIProcessHandleQuota = d 0", false},
    };
    for (const auto& row : rows) {
        const com::RegistryScript script(
            std::wstring(
                L"HKLM { NoRemove SOFTWARE { Microsoft { 'Windows NT' { CurrentVersion { Windows { ") +
                row.drawingQuota + L" val USERProcessHandleQuota = d 1000 } } } } } }",
            {});
        script.Register();
        SetGuiResources(GuiHandleKind::Gdi, row.drawing);
        SetGuiResources(GuiHandleKind::User, row.windows);
        EXPECT_EQ(AreHandlesShort(), row.isShort) << "row " << &row - rows;
        script.Unregister();
    }
    SetGuiResources(GuiHandleKind::Gdi, std::nullopt);
    SetGuiResources(GuiHandleKind::User, std::nullopt);
}

TEST_F(Offline, KeepsTheLastPagesWhenThereAreTooMany) {
    OpenEightPages();
    // How many pages are built on the way.
    const auto walk = [&](UINT key, int steps) {
        const std::size_t before = dtm->CallsOf(L"GetLayoutDescriptionAlt").size();
        for (int i = 0; i < steps; ++i) Press(key);
        return dtm->CallsOf(L"GetLayoutDescriptionAlt").size() - before;
    };
    EXPECT_EQ(walk(VK_DOWN, 7), 7u);
    EXPECT_EQ(walk(VK_UP, 7), 0u);
    EXPECT_EQ(walk(VK_DOWN, 5), 0u);
    EXPECT_EQ(SelectedEntry(), L"Page 6");
    EXPECT_EQ(walk(VK_UP, 5), 0u) << "the last six stay";
    EXPECT_EQ(walk(VK_DOWN, 7), 2u);
}

// Only its page knows what is typed there, and nothing can be applied until it is corrected.
TEST_F(Offline, KeepsAWrongValueHoweverManyPagesAreOpened) {
    OpenEightPages(L"<FdtNumericControl tag='10'/>");
    Replace(Field(L"Speed"), L"105");
    Choose(L"Page 8");
    for (const UINT key : {VK_UP, VK_DOWN, VK_UP}) {
        for (int i = 0; i < 6; ++i) Press(key);
    }
    EXPECT_EQ(SelectedEntry(), L"Page 2");
    Choose(L"Page 1");
    EXPECT_EQ(TextOf(Field(L"Speed")), L"105");
    Edit(L"95");
    EXPECT_EQ(Buttons(), everything);
}

// While the user types, the DTM connects and finds that the actuator has one parameter more.
TEST_F(Offline, TypingGoesOnInTheSameFieldOfANewPage) {
    ASSERT_TRUE(Open());
    ::MoveWindow(host, 0, 0, 700, 400, TRUE);
    PumpMessages();
    Replace(Field(L"Position"), L"12");
    Press(VK_LEFT);
    Change(dtm->layout, L"<FdtNumericControl tag=\"11\" editFormat=\"%.2f\"/>",
           L"<FdtNumericControl tag=\"11\" editFormat=\"%.2f\"/><FdtNumericControl tag=\"41\"/>");
    Tell(UI_NOTIFY_VALUE_CHANGED);
    EXPECT_TRUE(Find(L"Opened"));
    EXPECT_EQ(GetFocus(), Field(L"Position"));
    Type(L"0");
    EXPECT_EQ(TextOf(Field(L"Position")), L"102");

    TestWindow other{{}};
    SetFocus(other);
    Tell(UI_NOTIFY_VALUE_CHANGED);
    EXPECT_EQ(GetFocus(), other) << "a page takes the focus from nobody";
}

TEST_F(Offline, SpeaksANewLanguageWithItsButtonsAsTheyStood) {
    ASSERT_TRUE(Open());
    Edit();
    ClickToolbar(navigationButton);
    EXPECT_FALSE(IsWindowVisible(Tree()));
    dtm->texts[L"TOOLBAR_PRINT_UI"] = L"Drucken";
    dtm->texts[L"BUTTON_LABEL_APPLY"] = L"Anwenden";
    Change(dtm->viewData, L"Speed", L"Drehzahl");
    Tell(UI_NOTIFY_DTMINFO, L"<DTMInfo languageChanged='1'/>");
    EXPECT_FALSE(IsWindowVisible(Tree()));
    EXPECT_TRUE(Field(L"Drehzahl"));
    EXPECT_TRUE(IsWindowEnabled(Find(L"Anwenden")));
    EXPECT_EQ(TipOf(Toolbar(), 35), L"Drucken");
    ClickToolbar(navigationButton);
    EXPECT_TRUE(IsWindowVisible(Tree()));
}

TEST_F(Offline, PrintsWhatTheDtmDocuments) {
    ASSERT_TRUE(Open());
    ClickToolbar(printButton);
    EXPECT_THAT(dtm->CallsOf(L"SetItem"), ElementsAre(L"SetItem PrintRequest 2"));
}

// --- device methods ---

constexpr wchar_t methodPage[] =
    L"<MethodPage><UILayoutDescription><ApplicationArea><GenericView viewId='0' "
    L"layoutManager='SingleColumnLayout'><FdtStaticTextControl label='Ready?'/>"
    L"<FdtButtonControl label='Go' tag='ok' actionId='7'/></GenericView></ApplicationArea>"
    L"</UILayoutDescription><Response clicked=''/></MethodPage>";

TEST_F(Offline, ShowsTheButtonsAsTheyFitAfterAMethod) {
    Change(dtm->layout, L"<ApplicationArea enableIconTooltip=\"1\">",
           L"<ApplicationArea enableIconTooltip=\"1\"><GenericView viewId=\"0\"/>");
    ASSERT_TRUE(Open());
    Choose(L"Displays");
    TurnWheel(GetParent(Find(L"State")), 5, 5, 20);
    Click(Find(L"Test"));
    EXPECT_THAT(dtm->CallsOf(L"QueueMethodRequest"),
                ElementsAre(L"QueueMethodRequest Dravik.UICtrl method_test"));
    Tell(UI_NOTIFY_METHOD_PAGE, methodPage);
    EXPECT_TRUE(Find(L"Go"));
    EXPECT_FALSE(Close());
    EXPECT_THAT(Messages(), SizeIs(1));
    // An upload waits behind the method, and the frame takes it back.
    Tell(UI_NOTIFY_UPLOAD_STARTED);
    Click(Find(L"Go"));
    EXPECT_THAT(dtm->CallsOf(L"SendMethodAnswer"), SizeIs(1));
    Tell(UI_NOTIFY_UPLOAD_FINISHED, L"Canceled");
    EXPECT_TRUE(Find(L"Go")) << "the method waits for it";
    Tell(UI_NOTIFY_METHOD_END);
    EXPECT_TRUE(Find(L"Test"));
    EXPECT_EQ(Buttons(), allButApply);
    EXPECT_TRUE(Close());
}

}  // namespace
