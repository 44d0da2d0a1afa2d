#include "ui/framework/controls/DatePickerControl.h"

#include "ui/framework/controls/ControlTest.h"

namespace {

class DatePickerControlTest : public ControlTest {};

TEST_F(DatePickerControlTest, SendsAnotherDateThanTheDtms) {
    auto& field = Make<CFdtDatePickerControl>();
    Update(L"value='2024-02-29'");
    field.SetFocus();
    Press(VK_RIGHT);
    Press(VK_UP);
    Press(VK_DOWN);
    Press(VK_RETURN);
    EXPECT_EQ(TakeEvents(), Events()) << "the date is the same again";
    Press(VK_UP);
    Press(VK_RETURN);
    EXPECT_EQ(TakeEvents(), Events{L"generic 12=2024-03-29"});
    Update(L"value='2024-03-29'");
    ::SetFocus(other);
    EXPECT_EQ(TakeEvents(), Events());

    controller.editAllowed = false;
    Update(L"value='2024-03-05'");
    EXPECT_FALSE(field.IsWindowEnabled());
}

TEST_F(DatePickerControlTest, MarksWhatIsNoDate) {
    auto& field = Make<CFdtDatePickerControl>();
    for (const wchar_t* value : {L"29.02.2024", L"", L"2023-02-29", L"2024-13-01"}) {
        Update(L"enabled='1' value='" + std::wstring(value) + L"'");
        EXPECT_EQ(field.GetState(), ControlState::Error) << value;
        EXPECT_EQ(Reason(), L"Input format is not valid");
    }
    ::SetFocus(field);
    ::SetFocus(other);
    EXPECT_EQ(TakeEvents(), Events());
}

}  // namespace
