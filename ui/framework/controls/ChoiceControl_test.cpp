#include "ui/framework/controls/ChoiceControl.h"

#include "ui/framework/controls/ComboBoxControl.h"
#include "ui/framework/controls/ControlTest.h"
#include "ui/framework/controls/CustomComboBoxControl.h"

namespace {

constexpr wchar_t choices[] =
    L"<ChoiceCollection><Choice caption='Open' tag='0'/><Choice caption='Close' tag='1'/>"
    L"<Choice caption='Stop' tag='2'/></ChoiceCollection>";

class ChoiceControlTest : public ControlTest {
protected:
    static LRESULT Selection(const CWindow& field) { return field.SendMessage(CB_GETCURSEL); }
};

TEST_F(ChoiceControlTest, ShowsTheChoiceOfTheValue) {
    auto& field = Make<CFdtComboBoxControl>();
    const struct {
        const wchar_t* attributes;
        const wchar_t* children;
        int selection;
    } steps[] = {
        {L"value='1'", choices, 1}, {L"value='2'", L"", 2}, {L"value='9'", L"", -1},
        {L"value='0'", L"", 0},     {L"", choices, -1},     {L"value='1'", L"<ChoiceCollection/>", -1},
    };
    for (const auto& [attributes, children, selection] : steps) {
        Update(attributes, children);
        EXPECT_EQ(Selection(field), selection) << attributes << children;
    }
    EXPECT_EQ(TakeEvents(), Events());
}

TEST_F(ChoiceControlTest, SendsEachChange) {
    auto& field = Make<CFdtComboBoxControl>();
    Update(L"value='0'", choices);
    field.SetFocus();
    Press(VK_DOWN);
    EXPECT_EQ(TakeEvents(), Events{L"choice 12=1"});
    controller.refusal = L"Not now";
    Press(VK_DOWN);
    EXPECT_EQ(Reason(), L"Not now");

    controller.editAllowed = false;
    field.UpdateReadOnly();
    EXPECT_FALSE(field.IsWindowEnabled());
}

TEST_F(ChoiceControlTest, SendsTheChoiceWhenThePersonIsDone) {
    auto& field = Make<CFdtCustomComboBoxControl>();
    Update(L"value='0'", choices);
    Click(field, 10, 10);
    Press(VK_ESCAPE);
    ::SetFocus(other);
    EXPECT_EQ(TakeEvents(), Events()) << "nothing was chosen";

    field.SetFocus();
    Press(VK_DOWN);
    Press(VK_DOWN);
    EXPECT_EQ(TakeEvents(), Events());
    ::SetFocus(other);
    EXPECT_EQ(TakeEvents(), Events{L"choice 12=2"});
    EXPECT_EQ(field.GetState(), ControlState::Modified);

    Update(L"value='2'");
    EXPECT_EQ(field.GetState(), ControlState::Normal);
    field.SetFocus();
    Press(VK_UP);
    Press(VK_RETURN);
    EXPECT_EQ(TakeEvents(), Events{L"choice 12=1"});
}

TEST_F(ChoiceControlTest, SendsOnceWhenAQuestionTakesTheFocus) {
    controller.onEvent = [this] { ::SetFocus(other); };
    auto& field = Make<CFdtCustomComboBoxControl>();
    Update(L"value='0'", choices);
    field.SetFocus();
    Press(VK_DOWN);
    Press(VK_RETURN);
    EXPECT_EQ(TakeEvents(), Events{L"choice 12=1"});
}

TEST_F(ChoiceControlTest, OpensForAnObserverAndKeepsTheValue) {
    auto& field = Make<CFdtCustomComboBoxControl>();
    controller.editAllowed = false;
    Update(L"value='1'", choices);
    Click(field, 10, 10);
    Press(VK_DOWN);
    Press(VK_RETURN);
    EXPECT_EQ(Selection(field), 1);
    Press(VK_UP);
    EXPECT_EQ(Selection(field), 1);
    ::SetFocus(other);
    EXPECT_EQ(Selection(field), 1);
    EXPECT_EQ(TakeEvents(), Events());
}

TEST_F(ChoiceControlTest, LeavesTheWheelToThePage) {
    auto& field = Make<CFdtComboBoxControl>();
    Update(L"value='0'", choices);
    field.SetFocus();
    field.SendMessage(WM_MOUSEWHEEL, MAKEWPARAM(0, -WHEEL_DELTA));
    EXPECT_EQ(Selection(field), 0);
    EXPECT_EQ(TakeEvents(), Events());
}

TEST_F(ChoiceControlTest, MayEndWhenItIsChosen) {
    controller.onEvent = [this] {
        view->DestroyWindow();
        control.reset();
    };
    auto& field = Make<CFdtCustomComboBoxControl>();
    Update(L"value='0'", choices);
    Click(field, 10, 10);
    Press(VK_DOWN);
    Press(VK_RETURN);
    EXPECT_EQ(TakeEvents(), Events{L"choice 12=1"});
}

}  // namespace
