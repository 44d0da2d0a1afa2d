/*
 * Clicks on a toolbar in a test frame and compares the events that reach the controller, along
 * with the tips that the area hands out. The tip also serves as the sign of whether a button was
 * added at all, since a command without one gives "none".
 */
#include "ui/framework/areas/ToolbarArea.h"

#include "ui/framework/areas/AreaTest.h"

namespace {

class ToolbarAreaTest : public AreaTest {
protected:
    ToolbarAreaTest() {
        area.SetController(&controller);
        area.SetTextProvider(&controller);
        area.Create(frame);
        area.MoveWindow(0, 0, 500, area.GetHeight());
    }

    void Add(LONG command, LONG kind, const std::wstring& text = L"Tip") {
        area.AddButtonIcon(command, CSharedIcons::GetIcon(SharedIcon::Device), kind, text);
    }
    // Asks the control where the button is and clicks just inside its corner, so the test does not
    // depend on button widths or separators.
    Events ClickOn(LONG command) {
        RECT place;
        const LRESULT index = area.SendMessage(TB_COMMANDTOINDEX, command);
        area.SendMessage(TB_GETITEMRECT, index, reinterpret_cast<LPARAM>(&place));
        Click(area, place.left + 5, place.top + 5);
        return TakeEvents();
    }
    std::wstring TipOf(LONG command) {
        NMTTDISPINFOW request;
        return area.GetButtonToolTip(command, &request) ? request.lpszText : L"none";
    }

    CToolbarArea area;
};

TEST_F(ToolbarAreaTest, TellsWhetherAToggleIsPressed) {
    Add(10, ToolbarButton::PressedToggle);
    area.AddSeparator();
    Add(11, ToolbarButton::Command);
    Add(12, ToolbarButton::Toggle);
    // Button 10 starts pressed, so the first click releases it (1) and the second presses it again
    // (0). Button 12 starts released and goes to 0 at once; a command has no such state and
    // reports 2.
    EXPECT_EQ(ClickOn(10), Events{L"action 10  status 1"});
    EXPECT_EQ(ClickOn(10), Events{L"action 10  status 0"});
    EXPECT_EQ(ClickOn(11), Events{L"action 11  status 2"});
    EXPECT_EQ(ClickOn(12), Events{L"action 12  status 0"});
}

TEST_F(ToolbarAreaTest, SaysThatAButtonIsDisabled) {
    // The kind 5 is beyond the known ones and so gives a disabled button. Once enabled it acts as
    // a plain command.
    Add(10, 5, L"Print");
    Add(11, ToolbarButton::Command, std::wstring(300, L'x'));
    EXPECT_EQ(ClickOn(10), Events());
    EXPECT_EQ(TipOf(10), L"Text 27");
    area.EnableButton(10, true);
    EXPECT_EQ(TipOf(10), L"Print");
    EXPECT_EQ(ClickOn(10), Events{L"action 10  status 2"});
    EXPECT_EQ(TipOf(11), std::wstring(255, L'x') + L"...");

    area.RemoveButton(10);
    // The second removal finds nothing and must not take button 11 in its place.
    area.RemoveButton(10);
    EXPECT_EQ(TipOf(10), L"none");
    EXPECT_EQ(ClickOn(11), Events{L"action 11  status 2"});
}

TEST_F(ToolbarAreaTest, EndsInTheMiddleOfItsEvent) {
    auto doomed = std::make_unique<CToolbarArea>();
    doomed->SetController(&controller);
    doomed->Create(frame);
    doomed->AddButtonIcon(10, CSharedIcons::GetIcon(SharedIcon::Device), ToolbarButton::Toggle, L"Tip");
    // Destroys the window and the object while the click is still being handled, so this fails if
    // the handler uses the area after firing.
    controller.onEvent = [&] {
        doomed->DestroyWindow();
        doomed.reset();
    };
    Click(*doomed, 8, 8);
    EXPECT_EQ(TakeEvents().size(), 1u);
}

TEST_F(ToolbarAreaTest, HasNoButtonWithoutAPicture) {
    // A null icon, a missing file and an unknown resource all end without a picture, and so
    // without a button or tip.
    area.AddButtonIcon(10, nullptr, ToolbarButton::Command, L"Icon");
    area.AddButtonFileBitmap(11, L"C:\\missing.bmp", ToolbarButton::Command, L"File");
    area.AddButtonResourceBitmap(12, 4711, ToolbarButton::Command, L"Resource");
    for (const LONG command : {10, 11, 12}) EXPECT_EQ(TipOf(command), L"none");
}

}  // namespace
