#include <gmock/gmock.h>

#include "interfaces/UINotifications.h"
#include "platform/window/FileDialog.h"
#include "platform/window/SystemValues.h"
#include "ui/framework/testing/UserInterfaceTest.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

constexpr wchar_t target[] = L"C:\\plant\\V-101.ucf";

class EepromPages : public UserInterfaceTest {
protected:
    EepromPages() : UserInterfaceTest(simbrelUI, L"Simbrel.dll") {
        SetFileDialogProvider([this](const FileDialogQuestion& question) {
            asked.push_back((question.save ? L"save " : L"open ") + question.name);
            if (whileAsked) whileAsked();
            return answer;
        });
    }
    ~EepromPages() override { SetFileDialogProvider(nullptr); }

    void OpenFor(LONG function) {
        functionCall =
            L"<FDT xmlns='x-schema:DTMFunctionCallSchema.xml' "
            L"xmlns:func='x-schema:DTMFunctionsSchema.xml'><FDTFunctionCall func:functionId='" +
            std::to_wstring(function) + L"'/></FDT>";
        EXPECT_TRUE(Open());
    }
    // For an extraction, with the name that the DTM proposes.
    void OpenExtraction() {
        OpenFor(1004);
        Tell(UI_NOTIFY_EEPROM_DEFAULT_NAME, L"V-101 Wed 23 Dec 2026");
    }
    // With one that runs into the target.
    void StartExtraction() {
        OpenExtraction();
        Click(Find(L"Browse..."));
        Click(Find(L"Upload from device"));
        dtm->calls.clear();
    }
    void Tell(LONG kind, const std::wstring& text) {
        dtm->Notify(kind, text);
        PumpMessages();
    }

    // The buttons that can be pressed, but for Close.
    std::wstring Enabled() const {
        std::wstring enabled;
        for (const wchar_t* text : {L"Browse...", L"Upload from device", L"Cancel upload", L"Back"}) {
            const HWND button = Find(text);
            if (button && IsWindowEnabled(button)) enabled += std::wstring(text).substr(0, 6) + L" ";
        }
        return enabled;
    }

    std::vector<std::wstring> asked;  // as "save Name"
    std::optional<std::wstring> answer = target;
    std::function<void()> whileAsked;
};

TEST_F(EepromPages, ExtractIntoAFileAndShowIt) {
    OpenFor(1004);
    EXPECT_THAT(dtm->calls, Contains(L"RegisterActiveXControl Simbrel.UICtrl.Upload 1 yes"));
    EXPECT_EQ(Enabled(), L"") << "the DTM has promised a name";
    Tell(UI_NOTIFY_EEPROM_DEFAULT_NAME, L"V-101 Wed 23 Dec 2026");
    EXPECT_EQ(Enabled(), L"Browse ");

    answer = L"";
    Click(Find(L"Browse..."));
    EXPECT_EQ(Enabled(), L"Browse ") << "cancelled";
    answer = target;
    Click(Find(L"Browse..."));
    EXPECT_THAT(asked, ElementsAre(L"save V-101 Wed 23 Dec 2026", L"save V-101 Wed 23 Dec 2026"));
    EXPECT_TRUE(Find(target));
    EXPECT_EQ(Enabled(), L"Browse Upload ");

    SetFocus(Find(L"Upload from device"));
    Press(VK_RETURN);
    Press(VK_RETURN);  // one too many does not cancel it
    EXPECT_THAT(dtm->CallsOf(L"UploadEepromRequest"),
                ElementsAre(std::wstring(L"UploadEepromRequest ") + target));
    EXPECT_THAT(dtm->CallsOf(L"CancelUploadEeprom"), IsEmpty());
    EXPECT_EQ(Enabled(), L"Cancel ");
    EXPECT_EQ(Message(), L"The EEPROM is being read from the device.");

    dtm->files[target] = L"ID_MAIN\t01";
    Tell(UI_NOTIFY_EEPROM_UPLOAD_DONE, target);
    EXPECT_TRUE(Find(target));
    EXPECT_TRUE(Find(L"ID_MAIN\t01"));
    EXPECT_EQ(Enabled(), L"Browse Back ");
    EXPECT_EQ(Message(), L"The EEPROM has been saved to the file.");

    Click(Find(L"Back"));
    EXPECT_FALSE(Find(target)) << "every extraction begins without a file";
    EXPECT_EQ(Message(), L"") << "the next file has not been saved";
    EXPECT_EQ(Enabled(), L"Browse ");
    EXPECT_THAT(dtm->CallsOf(L"RequestDefaultEepromFilename"), SizeIs(1));
    Click(Find(L"Browse..."));
    Click(Find(L"Upload from device"));
    dtm->files[target] = L"ID_MAIN\t02";
    Tell(UI_NOTIFY_EEPROM_UPLOAD_DONE, target);
    EXPECT_TRUE(Find(L"ID_MAIN\t02"));

    dtm->texts[L"EE_UPLOAD_BUTTON"] = L"Vom Gerät lesen";
    Tell(UI_NOTIFY_DTMINFO, L"<DTMInfo languageChanged='1'/>");
    EXPECT_TRUE(Find(L"Vom Gerät lesen")) << "the first page, in the new language";
}

TEST_F(EepromPages, TellHowAnExtractionEnds) {
    StartExtraction();
    const struct {
        LONG kind;
        const wchar_t* status;
    } ends[] = {{UI_NOTIFY_EEPROM_UPLOAD_FAILED, L"The EEPROM could not be saved to the file."},
                {UI_NOTIFY_EEPROM_UPLOAD_CANCELLED, L"The upload has been cancelled."}};
    for (const auto& [kind, status] : ends) {
        Tell(kind, L"C:\\plant\\another.ucf");  // whose page has been closed
        EXPECT_EQ(Enabled(), L"Cancel ") << kind;
        Tell(kind, target);
        EXPECT_EQ(Enabled(), L"Browse Upload ") << kind;
        EXPECT_EQ(Message(), status);
        Click(Find(L"Upload from device"));
    }
    Click(Find(L"Cancel upload"));
    EXPECT_EQ(Message(), L"The upload is being cancelled.");
    EXPECT_EQ(Enabled(), L"Cancel ") << "until the DTM tells the end";
    dtm->refused = {L"CancelUploadEeprom", L"UploadEepromRequest"};
    Click(Find(L"Cancel upload"));
    EXPECT_EQ(Message(), L"The upload cannot be cancelled.");

    Tell(UI_NOTIFY_EEPROM_UPLOAD_FAILED, target);
    for (const bool isGone : {false, true}) {
        dtm->isGone = isGone;
        Click(Find(L"Upload from device"));
        EXPECT_EQ(Enabled(), L"Browse Upload ");
    }
    dtm->isGone = false;
}

TEST_F(EepromPages, WaitForTheNameOnlyWhileItCanCome) {
    OpenFor(1004);
    Tell(UI_NOTIFY_DTMINFO, L"<DTMInfo state='Configured'/>");
    Tell(UI_NOTIFY_DTMINFO, L"<DTMInfo state='CommunicationSet'/>");
    EXPECT_EQ(Enabled(), L"Browse ");
    Click(Find(L"Browse..."));
    EXPECT_THAT(asked, ElementsAre(L"save Actuator EEPROM File"));
}

TEST_F(EepromPages, AskForTheNameOfAnotherActuator) {
    const auto browse = [this] {
        Click(Find(L"Browse..."));
        return std::exchange(asked, {}).back();
    };
    OpenExtraction();
    EXPECT_EQ(browse(), L"save V-101 Wed 23 Dec 2026");
    for (const std::wstring state : {L"CommunicationSet", L"Aborted"}) {
        Tell(UI_NOTIFY_DTMINFO, L"<DTMInfo state='" + state + L"'/>");
        EXPECT_EQ(browse(), L"save Actuator EEPROM File");
        Tell(UI_NOTIFY_DTMINFO, L"<DTMInfo state='Online'/>");
        EXPECT_EQ(Enabled(), L"");
        Tell(UI_NOTIFY_EEPROM_DEFAULT_NAME, L"V-102 Wed 23 Dec 2026");
        EXPECT_EQ(Enabled(), L"Browse Upload ") << "the file that the user has chosen stays";
        EXPECT_EQ(browse(), L"save V-102 Wed 23 Dec 2026");
    }

    // It is exchanged while the file is shown.
    Click(Find(L"Upload from device"));
    Tell(UI_NOTIFY_EEPROM_UPLOAD_DONE, target);
    Tell(UI_NOTIFY_DTMINFO, L"<DTMInfo state='CommunicationSet'/>");
    Click(Find(L"Back"));
    Tell(UI_NOTIFY_EEPROM_DEFAULT_NAME, L"V-103 Wed 23 Dec 2026");
    EXPECT_EQ(browse(), L"save V-103 Wed 23 Dec 2026");
}

TEST_F(EepromPages, AreClosedWhenNothingOfTheirsIsOpen) {
    OpenExtraction();
    whileAsked = [this] { EXPECT_FALSE(Close()); };
    Click(Find(L"Browse..."));
    Click(Find(L"Upload from device"));
    dtm->calls.clear();
    EXPECT_TRUE(Close());
    EXPECT_THAT(dtm->calls, Contains(L"CancelUploadEeprom"));
    EXPECT_FALSE(dtm->HasControls());
}

TEST_F(EepromPages, CancelTheExtractionBeforeTheyAskToBeClosed) {
    StartExtraction();
    Click(Find(L"Close page"));
    EXPECT_THAT(dtm->calls, ElementsAre(L"CancelUploadEeprom", L"CloseRequest 1"));
}

TEST_F(EepromPages, BearTheEndOfTheirWindowUnderADialog) {
    OpenExtraction();
    whileAsked = [this] { DestroyWindow(host); };
    Click(Find(L"Browse..."));
    EXPECT_THAT(asked, SizeIs(1));
    EXPECT_FALSE(dtm->HasControls());
}

TEST_F(EepromPages, BearTheEndOfTheirWindowUnderAMessageOfTheDtm) {
    OpenFor(1006);
    dtm->onCall = [this](const std::wstring& operation) {
        if (operation != L"ViewEepromFileRequest") return;
        EXPECT_FALSE(Close());
        DestroyWindow(host);
    };
    Click(Find(L"Browse..."));
    dtm->onCall = nullptr;
    EXPECT_FALSE(dtm->HasControls());
}

TEST_F(EepromPages, ShowAFileOfTheUser) {
    dtm->files[target] = L"ID_MAIN\t01";
    OpenFor(1006);
    EXPECT_THAT(dtm->calls, Contains(L"RegisterActiveXControl Simbrel.UICtrl.View 1 yes"));
    EXPECT_EQ(Enabled(), L"Browse ") << "there is no way back";
    Click(Find(L"Browse..."));
    EXPECT_THAT(asked, ElementsAre(L"open "));
    EXPECT_TRUE(Find(L"ID_MAIN\t01"));

    answer = L"C:\\plant\\none.ucf";
    Click(Find(L"Browse..."));
    EXPECT_TRUE(Find(L"The file cannot be opened.")) << "as the DTM says";
    dtm->failures[L"ViewEepromFileRequest"] = L"No file system";
    Click(Find(L"Browse..."));
    EXPECT_TRUE(Find(L"The file cannot be shown."));

    Tell(UI_NOTIFY_DTMINFO, L"<DTMInfo state='Online'/>");
    EXPECT_THAT(dtm->CallsOf(L"RequestDefaultEepromFilename"), IsEmpty()) << "nothing is to be saved";
}

// The DTM may tell the user something about the file, and all other pages wait behind a notification.
TEST_F(EepromPages, ReadTheFileAfterTheNotification) {
    StartExtraction();
    dtm->Notify(UI_NOTIFY_EEPROM_UPLOAD_DONE, target);
    EXPECT_THAT(dtm->CallsOf(L"ViewEepromFileRequest"), IsEmpty());
    PumpMessages();
    EXPECT_THAT(dtm->CallsOf(L"ViewEepromFileRequest"), SizeIs(1));
}

TEST_F(EepromPages, KeepWhatTheUserHasChosenInANewLanguage) {
    OpenExtraction();
    Click(Find(L"Browse..."));
    const DWORD windows = GetGuiResources(GetCurrentProcess(), GR_USEROBJECTS);
    for (int i = 0; i < 3; ++i) {
        dtm->texts[L"EE_UPLOAD_BUTTON"] = L"Vom Gerät lesen";
        Tell(UI_NOTIFY_DTMINFO, L"<DTMInfo languageChanged='1'/>");
        Tell(UI_NOTIFY_VALUE_CHANGED, L"24");
    }
    EXPECT_EQ(GetGuiResources(GetCurrentProcess(), GR_USEROBJECTS), windows);
    EXPECT_TRUE(Find(target));
    Click(Find(L"Vom Gerät lesen"));
    EXPECT_THAT(dtm->CallsOf(L"UploadEepromRequest"), SizeIs(1));
}

TEST_F(EepromPages, LeaveObserversAndFramesWithoutDialogsNothingToPress) {
    for (const wchar_t* rights : {L"userLevel='observer' isPrivateDialogEnabled='1'",
                                  L"userLevel='planningEngineer' isPrivateDialogEnabled='0'"}) {
        dtm->info = std::wstring(L"<DTMInfo state='Online' ") + rights + L"/>";
        OpenExtraction();
        EXPECT_EQ(Enabled(), L"") << rights;
        Tell(UI_NOTIFY_DTMINFO, L"<DTMInfo userLevel='planningEngineer'/>");
        Tell(UI_NOTIFY_DTMINFO, L"<DTMInfo isPrivateDialogEnabled='1'/>");
        EXPECT_EQ(Enabled(), L"Browse ") << "they may get the right later";
        EXPECT_TRUE(Close());
        control = nullptr;
        host.DestroyWindow();
    }
}

}  // namespace
