#include "ui/framework/controls/BitEnumeratedControl.h"

#include "platform/window/ButtonMessages.h"
#include "ui/framework/controls/ControlTest.h"

namespace {

class BitEnumeratedControlTest : public ControlTest {
protected:
    void MakeBits(std::vector<CBitEnumerator> bits) {
        Make<CFdtBitEnumeratedControl>([&](CFdtBitEnumeratedControl& made) { made.SetBitEnumerators(bits); });
        boxes.clear();
        for (HWND window = GetWindow(*view, GW_CHILD); window; window = GetWindow(window, GW_HWNDNEXT)) {
            if ((GetWindowLongPtrW(window, GWL_STYLE) & BS_TYPEMASK) == BS_AUTOCHECKBOX &&
                GetWindowLongPtrW(window, GWL_STYLE) & WS_TABSTOP) {
                boxes.push_back(window);
            }
        }
    }
    std::wstring Ticks() const {
        std::wstring ticks;
        for (const HWND box : boxes) ticks += SendMessageW(box, BM_GETCHECK, 0, 0) ? L'x' : L'-';
        return ticks;
    }

    std::vector<HWND> boxes;
};

TEST_F(BitEnumeratedControlTest, SendsTheWholeValueWithEachClick) {
    MakeBits({{L"Motor", L"It may run", 1}, {L"Heater", L"", 2}, {L"Lamp", L"", 0x80000000}});
    ASSERT_EQ(boxes.size(), 3u);
    EXPECT_EQ(control->GetSize().cy, 3 * 26 - 10);
    Update(L"value='1'", L"<Validator type='numericRange' max='2'/>");
    EXPECT_EQ(Ticks(), L"x--");
    Click(boxes[1], 5, 5);
    EXPECT_EQ(TakeEvents(), Events{L"bits 12=3 (invalid)"});
    EXPECT_EQ(control->GetState(), ControlState::Error);
    Update(L"value='3'");
    Click(boxes[2], 5, 5);
    ::SetFocus(boxes[0]);
    Press(VK_SPACE);
    EXPECT_EQ(TakeEvents(), (Events{L"bits 12=2147483651", L"bits 12=2147483650"}));
}

TEST_F(BitEnumeratedControlTest, ShowsTheValueOfTheDtm) {
    MakeBits({{L"Both", L"", 3}, {L"One", L"", 1}, {L"None", L"", 0}});
    const struct {
        const wchar_t* attributes;
        const wchar_t* ticks;
        LONG state;
    } cases[] = {
        {L"value='3'", L"xxx", ControlState::Normal},
        {L"value='1' inconsistentFlag='Not both'", L"-xx", ControlState::Error},
        {L"value='3' semanticError='ignored'", L"xxx", ControlState::Normal},
        {L"value='many'", L"xxx", ControlState::Error},
        {L"value='3' available='0'", L"--x", ControlState::NotAvailable},
    };
    for (const auto& [attributes, ticks, state] : cases) {
        Update(attributes);
        EXPECT_EQ(Ticks(), ticks) << attributes;
        EXPECT_EQ(control->GetState(), state) << attributes;
    }
    Update(L"value='3' enabled='0'");
    Click(boxes[0], 5, 5);
    Update(L"value='3'");
    Click(boxes[2], 5, 5);
    EXPECT_EQ(TakeEvents(), Events()) << "disabled, or a bit that changes nothing";
}

}  // namespace
