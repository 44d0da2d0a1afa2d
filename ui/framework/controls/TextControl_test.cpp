#include "ui/framework/controls/TextControl.h"

#include "platform/window/Clipboard.h"
#include "platform/window/EditMessages.h"
#include "ui/framework/controls/ControlTest.h"
#include "ui/framework/controls/NumericControl.h"
#include "ui/framework/controls/PackedAsciiControl.h"

namespace {

constexpr wchar_t upTo100[] = L"<Validator type='numericRange' min='0' max='100'/>";

class TextControlTest : public ControlTest {
protected:
    void Enter(CWindow& field, const std::wstring& text) {
        field.SetFocus();
        field.SendMessage(EM_SETSEL, 0, -1);
        Type(text);
    }
    static void Paste(CWindow& field, const std::wstring& text) {
        OpenClipboard(field);
        EmptyClipboard();
        SetClipboardData(CF_UNICODETEXT, MemoryOfText(text));
        CloseClipboard();
        field.SendMessage(WM_PASTE);
    }
};

TEST_F(TextControlTest, SendsWhatIsTypedOnce) {
    auto& field = Make<CFdtTextControl>();
    Update(L"value='Valve'");
    field.SetFocus();
    Press(VK_RETURN);
    EXPECT_EQ(TakeEvents(), Events()) << "nothing was typed";
    Enter(field, L"Pump");
    Press(VK_RETURN);
    ::SetFocus(other);
    EXPECT_EQ(TakeEvents(), Events{L"text 12=Pump"});

    Enter(field, L"Fan");
    Update(L"value='Valve'");
    ::SetFocus(other);
    EXPECT_EQ(TakeEvents(), Events{L"text 12=Fan"}) << "a refresh has taken away what was half typed";
}

TEST_F(TextControlTest, KeepsARefusedTextWithItsReason) {
    controller.onEvent = [this] { Update(L"value='50' valueType='EUInt8'", upTo100); };
    auto& field = Make<CFdtNumericControl>();
    Update(L"value='50' valueType='EUInt8'", upTo100);

    Enter(field, L"105");
    EXPECT_EQ(field.GetState(), ControlState::Error) << "while it is typed";
    Press(VK_RETURN);
    EXPECT_EQ(TakeEvents(), Events{L"text 12=105 (invalid)"});
    EXPECT_EQ(field.GetWindowText(), L"105");
    EXPECT_EQ(field.GetState(), ControlState::Error);
    EXPECT_EQ(Reason(), L"Text 20");

    controller.refusal = L"Too fast";
    Enter(field, L"99");
    Press(VK_RETURN);
    EXPECT_EQ(field.GetWindowText(), L"99");
    EXPECT_EQ(Reason(), L"Too fast");
    TakeEvents();
    ::SetFocus(other);
    EXPECT_EQ(TakeEvents(), Events());

    Update(L"value='50'");
    EXPECT_EQ(field.GetWindowText(), L"99") << "a refresh for another reason";
    EXPECT_EQ(Reason(), L"Too fast");
    Update(L"value='60'");
    EXPECT_EQ(field.GetWindowText(), L"60");
    EXPECT_EQ(field.GetState(), ControlState::Normal);

    field.SetFocus();
    Enter(field, L"99");
    Press(VK_RETURN);
    controller.refusal.clear();
    TakeEvents();
    Press(VK_RETURN);
    EXPECT_EQ(TakeEvents(), Events{L"text 12=99"});
}

TEST_F(TextControlTest, GivesUpWhatNobodyMaySendAnyMore) {
    auto& field = Make<CFdtNumericControl>();
    Update(L"value='50' valueType='EUInt8'", upTo100);
    for (const LPCWSTR typed : {L"60", L"105"}) {
        controller.editAllowed = true;
        field.UpdateReadOnly();
        Enter(field, typed);
        controller.editAllowed = false;
        field.UpdateReadOnly();
        EXPECT_EQ(field.GetWindowText(), L"50");
        EXPECT_EQ(field.GetState(), ControlState::Normal);
        ::SetFocus(other);
        EXPECT_EQ(TakeEvents(), Events());
    }
}

TEST_F(TextControlTest, TellsItsOwnWrongValueFromTheUsers) {
    auto& field = Make<CFdtNumericControl>();
    Update(L"value='150' valueType='EUInt8'", upTo100);
    EXPECT_EQ(field.GetState(), ControlState::Error);
    EXPECT_FALSE(field.HasWrongInput());
    const int changes = view->stateChanges;
    Enter(field, L"105");
    EXPECT_TRUE(field.HasWrongInput());
    EXPECT_GT(view->stateChanges, changes);
    Press(VK_RETURN);
    EXPECT_TRUE(field.HasWrongInput()) << "it was refused";
}

TEST_F(TextControlTest, CannotBeChangedByAnObserver) {
    auto& field = Make<CFdtTextControl>();
    controller.editAllowed = false;
    Update(L"value='Valve'");
    Enter(field, L"Pump");
    Press(VK_RETURN);
    EXPECT_EQ(field.GetWindowText(), L"Valve");
    EXPECT_EQ(TakeEvents(), Events());
}

TEST_F(TextControlTest, CutsWhatIsTooLong) {
    auto& field = Make<CFdtTextControl>([](CFdtTextControl& made) {
        made.SetTextLimit(30);
        made.SetFitToLimit(true);
    });
    RECT place;
    field.GetWindowRect(&place);
    EXPECT_EQ(place.right - place.left, 30 * 6 + 6);
    Update(L"value='abcdef' stringLength='4'");
    EXPECT_EQ(field.GetWindowText(), L"abcd");
    Enter(field, L"123456");
    EXPECT_EQ(field.GetWindowText(), L"1234");
    Update(L"stringLength='-1' value='12'");
    Enter(field, L"123456");
    EXPECT_EQ(field.GetWindowText(), L"1234") << "the limit stays";
    Update(L"value='1' stringLength='x'");
    EXPECT_EQ(field.GetState(), ControlState::Error);
}

TEST_F(TextControlTest, MayEndWhileItLosesTheFocus) {
    auto& field = Make<CFdtTextControl>();
    Enter(field, L"Pump");
    controller.onEvent = [this] {
        view->DestroyWindow();
        control.reset();
    };
    ::SetFocus(other);
    EXPECT_EQ(TakeEvents(), Events{L"text 12=Pump"});
}

TEST_F(TextControlTest, TakesOnlyWhatCanBecomeANumber) {
    const struct {
        const wchar_t* attributes;
        const wchar_t* typed;
        const wchar_t* text;
    } cases[] = {
        {L"valueType='EUInt8'", L"2a555", L"255"},
        {L"valueType='EUInt8'", L"hello 7", L"7"},
        {L"valueType='EInt8'", L"-1289", L"-128"},
        {L"valueType='EFloat'", L"-1.5E-3", L"-1.5E-3"},
        {L"valueType='EFloat' editFormat='%.2f'", L"3.14159", L"3.14"},
        {L"valueType='EFloat' editFormat='%3.1f'", L"12345.67", L"123.6"},
        {L"valueType='EUInt16' editFormat='%2d'", L"123", L"12"},
        {L"valueType='EUInt16' editFormat='%4X'", L"G1Fx", L"1F"},
        {L"", L"1a", L""},
    };
    for (const auto& [attributes, typed, text] : cases) {
        SCOPED_TRACE(ToUtf8(std::wstring(attributes) + L": " + typed));
        auto& field = Make<CFdtNumericControl>();
        Update(attributes);
        Enter(field, typed);
        EXPECT_EQ(field.GetWindowText(), text);
    }
}

// Without the character that does not fit it would be another number.
TEST_F(TextControlTest, MakesNoOtherNumberOfWhatIsTyped) {
    const std::pair<const wchar_t*, const wchar_t*> cases[] = {
        {L"valueType='EFloat' editFormat='%3.1f'", L"1,5"},
        {L"valueType='EUInt8'", L"7.5"},
        {L"valueType='EUInt16'", L"1e3"},
        {L"valueType='EUInt8'", L"-5"},
        {L"valueType='EInt8'", L"--5"},
        {L"valueType='EInt16'", L"1,000"},
        {L"valueType='EUInt8'", L"5+3"},
    };
    for (const auto& [attributes, typed] : cases) {
        auto& field = Make<CFdtNumericControl>();
        Update(attributes);
        Enter(field, typed);
        Press(VK_RETURN);
        EXPECT_EQ(TakeEvents(), Events{L"text 12=" + std::wstring(typed) + L" (invalid)"});
        EXPECT_EQ(field.GetWindowText(), typed);
        EXPECT_EQ(field.GetState(), ControlState::Error);
    }
}

TEST_F(TextControlTest, ReplacesTheSelectionOfANumber) {
    auto& field = Make<CFdtNumericControl>();
    Update(L"value=' 255 ' valueType='EUInt8'");
    EXPECT_EQ(field.GetWindowText(), L"255");
    field.SetFocus();
    field.SendMessage(EM_SETSEL, 1, 2);
    Type(L"0");
    EXPECT_EQ(field.GetWindowText(), L"205");
}

TEST_F(TextControlTest, SendsHexadecimalNumbersInDecimal) {
    auto& field = Make<CFdtNumericControl>();
    Update(L"value='1E' valueType='EUInt32' editFormat='%X' max='4294967295'");
    EXPECT_EQ(field.GetWindowText(), L"1E");
    Enter(field, L"1F");
    Press(VK_RETURN);
    EXPECT_EQ(TakeEvents(), Events{L"text 12=31"});
    for (const wchar_t* text : {L"xyz", L"123456789"}) {
        field.SendMessage(EM_SETSEL, 0, -1);
        Paste(field, text);
        Press(VK_RETURN);
        EXPECT_EQ(TakeEvents(), Events()) << text;
        EXPECT_EQ(field.GetState(), ControlState::Error);
        EXPECT_EQ(Reason(), L"VALIDATION_ERROR_NOTMATCH_EDITFORMAT");
        ::SetFocus(other);
        Update(L"value='1E'");
        EXPECT_EQ(field.GetWindowText(), text) << "a refresh for another reason";
        field.SetFocus();
    }
}

TEST_F(TextControlTest, MarksANumberOf100000DigitsAtOnce) {
    for (const wchar_t* attributes : {L"valueType='EUInt8'", L"valueType='EFloat'"}) {
        auto& field = Make<CFdtNumericControl>();
        Update(attributes);
        field.SetFocus();
        Paste(field, std::wstring(100000, L'9'));
        EXPECT_EQ(field.GetState(), ControlState::Error) << attributes;
    }
}

TEST_F(TextControlTest, TakesOnlyPackedAscii) {
    auto& field = Make<CFdtPackedAsciiControl>();
    Enter(field, L"v-7`{|~\u00E9 x");
    EXPECT_EQ(field.GetWindowText(), L"V-7 X");
    Press(VK_BACK);
    EXPECT_EQ(field.GetWindowText(), L"V-7 ");
    for (const wchar_t* text : {L"a\tb", L"a\r\nb", L"\u00E9"}) Paste(field, text);
    EXPECT_EQ(field.GetWindowText(), L"V-7 ");
    Press('V', VK_CONTROL);
    EXPECT_EQ(field.GetWindowText(), L"V-7 ");
    Paste(field, L"ok 1");
    EXPECT_EQ(field.GetWindowText(), L"V-7 OK 1");
}

}  // namespace
