#include "frame/app/UserDialogs.h"

#include <gmock/gmock.h>

#include "platform/window/MessageBox.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class UserDialogsTest : public testing::Test {
protected:
    UserDialogsTest() {
        SetMessageBoxProvider([this](const MessageBoxQuestion& question) {
            shown.push_back(question);
            if (onShown) onShown();
            return answer;
        });
    }
    ~UserDialogsTest() override { SetMessageBoxProvider(nullptr); }

    std::wstring Ask(const std::wstring& buttons, const std::wstring& defaultButton = L"buttonOk") {
        _bstr_t answered;
        IFdtDialogPtr(host.Container())
            ->UserDialog(_bstr_t(L"DTM1").GetBSTR(),
                         _bstr_t(L"<FDT xmlns='x-schema:FDTUserMessageSchema.xml' "
                                 L"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'><FDTUserMessage "
                                 L"messageType='messageStop' title='Identity' messageButtons='" +
                                 buttons + L"' messageDefault='" + defaultButton +
                                 L"'><TextLine fdt:string='one'/><TextLine fdt:string='two'/>"
                                 L"</FDTUserMessage></FDT>")
                             .GetBSTR(),
                         answered.GetAddress());
        return answered.str();
    }

    Host host;
    std::vector<std::wstring> listed;
    std::optional<UserDialogs> dialogs{std::in_place, host,
                                       [this](const std::wstring& text) { listed.push_back(text); }};
    std::vector<MessageBoxQuestion> shown;
    std::function<void()> onShown;
    int answer = IDOK;
};

}  // namespace

TEST_F(UserDialogsTest, AnswerAMessageAtOnceAndShowItAfterwards) {
    int open = 0;
    int most = 0;
    onShown = [&] {
        most = std::max(most, ++open);
        host.RunFor(0);  // as a box does while it waits
        --open;
    };
    EXPECT_THAT(Ask(L"buttonsOk"), HasSubstr(L"resultMessage='buttonOk'"));
    Ask(L"buttonsOk");
    EXPECT_TRUE(shown.empty());
    EXPECT_THAT(listed, ElementsAre(L"Identity: one\ntwo", L"Identity: one\ntwo"));
    host.RunFor(0);
    ASSERT_EQ(shown.size(), 2u);
    EXPECT_EQ(most, 1) << "one box at a time";
    EXPECT_EQ(shown[0].text, L"one\ntwo");
    EXPECT_EQ(shown[0].caption, L"Identity");
    EXPECT_EQ(shown[0].type, MB_OK | MB_ICONERROR);

    dialogs->asksOnly = true;
    Ask(L"buttonsOk");
    host.RunFor(0);
    EXPECT_EQ(shown.size(), 2u);
    EXPECT_EQ(listed.size(), 3u);
}

TEST_F(UserDialogsTest, GiveBackThePressedButton) {
    const struct {
        const wchar_t* buttons;
        const wchar_t* defaultButton;
        int pressed;
        UINT type;
        const wchar_t* answer;
    } cases[] = {
        {L"buttonsYesNo", L"buttonNo", IDYES, MB_YESNO | MB_DEFBUTTON2, L"buttonYes"},
        {L"buttonsYesNoCancel", L"buttonCancel", IDCANCEL, MB_YESNOCANCEL | MB_DEFBUTTON3, L"buttonCancel"},
        {L"buttonsAbortRetryIgnore", L"buttonAbort", IDRETRY, MB_ABORTRETRYIGNORE, L"buttonRetry"},
        {L"buttonsOkCancel", L"", IDOK, MB_OKCANCEL, L"buttonOk"},
    };
    for (const auto& [buttons, defaultButton, pressed, type, expected] : cases) {
        answer = pressed;
        EXPECT_THAT(Ask(buttons, defaultButton), HasSubstr(std::wstring(L"'") + expected + L"'"));
        EXPECT_EQ(shown.back().type, type | MB_ICONERROR);
    }
}

TEST_F(UserDialogsTest, MayEndUnderAnOpenBox) {
    onShown = [&] { dialogs.reset(); };
    Ask(L"buttonsOk");
    Ask(L"buttonsOk");
    host.RunFor(0);
    EXPECT_EQ(shown.size(), 1u);
}
