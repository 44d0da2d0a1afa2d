// The controls that only show something.

#include "platform/com/ClassObject.h"
#include "platform/window/ProgressBarMessages.h"
#include "platform/window/Resource.h"
#include "ui/framework/controls/CaptionControl.h"
#include "ui/framework/controls/ControlTest.h"
#include "ui/framework/controls/FloatBarControl.h"
#include "ui/framework/controls/ImageControl.h"
#include "ui/framework/controls/LEDControl.h"
#include "ui/framework/controls/LEDIndicator.h"
#include "ui/framework/controls/StaticControl.h"
#include "ui/framework/controls/StaticTextControl.h"

namespace {

constexpr PictureResource pictures[] = {
    {300, IMAGE_BITMAP, "grid 20 10\nbox #FF0000 0 0 20 10"},
    {301, IMAGE_BITMAP, "grid 30 10\nbox #00FF00 0 0 30 10"},
};
const ModuleResources resources({.pictures = pictures});

class DisplayTest : public ControlTest {
protected:
    DisplayTest() { EXPECT_EQ(RegisterModule(L"Instruments.dll"), S_OK); }

    COLORREF PixelOf(HWND window, int x, int y) {
        UpdateWindow(window);
        const HDC dc = GetDC(window);
        const COLORREF color = GetPixel(dc, x, y);
        ReleaseDC(window, dc);
        return color;
    }
    std::vector<HWND> Children() const {
        std::vector<HWND> windows;
        for (HWND window = GetWindow(*view, GW_CHILD); window; window = GetWindow(window, GW_HWNDNEXT)) {
            if (window != other) windows.push_back(window);
        }
        return windows;
    }
};

TEST_F(DisplayTest, ATextGrowsWithItsLines) {
    Make<CFdtStaticTextControl>();
    control->SetLabel(L"Short");
    EXPECT_EQ(control->GetSize().cy, 24);
    control->SetLabel(std::wstring(3 * 400 / 7 + 1, L'x'));
    EXPECT_EQ(control->GetSize().cy, 4 * 16);
    Update(L"label='Short'");
    EXPECT_EQ(control->GetSize().cy, 24);
}

TEST_F(DisplayTest, ACaptionHasALineUpToTheEndOfTheColumn) {
    Make<CFdtCaptionControl>();
    const HWND caption = Children().front();
    const auto line = [&] {
        RECT place;
        GetWindowRect(GetWindow(caption, GW_CHILD), &place);
        CWindow(caption).ScreenToClient(&place);
        return std::pair(place.left, place.right);
    };
    EXPECT_EQ(line(), std::pair(0, 400));
    Update(L"label='Texts'");
    control->SetColumnWidth(300);
    EXPECT_EQ(line(), std::pair(6 * 6, 300));
    const HWND separator = GetWindow(caption, GW_CHILD);
    EXPECT_EQ(PixelOf(separator, 5, 9), GetSysColor(COLOR_BTNSHADOW));
    EXPECT_EQ(PixelOf(separator, 5, 10), GetSysColor(COLOR_BTNHIGHLIGHT));
    control->SetLabel(std::wstring(100, L'x'));
    EXPECT_GE(line().second, line().first);
}

TEST_F(DisplayTest, ABannerGrowsLighter) {
    auto& banner = Make<CFdtStaticControl>();
    EXPECT_EQ(PixelOf(banner, 0, 1), RGB(32, 151, 64));
    EXPECT_EQ(PixelOf(banner, 399, 1), RGB(139, 199, 89));
}

TEST_F(DisplayTest, APictureComesFromTheModuleOrAFile) {
    const DWORD before = GetGuiResources(GetCurrentProcess(), GR_GDIOBJECTS);
    auto& picture = Make<CFdtImageControl>([](CFdtImageControl& made) { made.SetResourceId(300); });
    ASSERT_TRUE(picture.HasBitmap());
    EXPECT_EQ(control->GetSize().cx, 20);
    Click(picture, 5, 5);
    EXPECT_EQ(TakeEvents(), Events()) << "it has no action";
    Update(L"resourceId='301' width='120'");
    EXPECT_EQ(control->GetSize().cx, 30) << "its own size, since the height is missing";
    Update(L"resourceId='301' width='60' height='40'");
    EXPECT_EQ(control->GetSize().cy, 40);
    for (const wchar_t* attributes :
         {L"imagePath='missing.bmp'", L"resourceId='9'", L"resourceId='x'", L"label=''"}) {
        Update(attributes);
        EXPECT_EQ(control->GetSize().cy, 40) << attributes;
        EXPECT_EQ(PixelOf(picture, 5, 5), RGB(0, 255, 0)) << attributes;
    }
    picture.SetActionId(43);
    Click(picture, 5, 5);
    EXPECT_EQ(TakeEvents(), Events{L"action 43  status 2"});
    control->Destroy();
    control.reset();
    EXPECT_EQ(GetGuiResources(GetCurrentProcess(), GR_GDIOBJECTS), before);

    EXPECT_FALSE(
        Make<CFdtImageControl>([](CFdtImageControl& made) { made.SetImagePath(L"no.bmp"); }).HasBitmap());
}

TEST_F(DisplayTest, LampsShowTheBits) {
    Make<CFdtLEDControl>();
    EXPECT_EQ(control->GetSize().cy, 32) << "without lamps as high as its label";
    control->MoveTo(10, 40);
    const auto bit = [](const wchar_t* value, const wchar_t* status) {
        return std::wstring(L"<BitEnumerator label='Bit' value='") + value + L"' status='" + status +
               L"' tooltip='Tip'/>";
    };
    const std::wstring three = bit(L"1", L"ok") + bit(L"2", L"warning") + bit(L"4", L"error");
    Update(L"value='5'", three);
    EXPECT_EQ(control->GetSize().cy, 3 * 25 - 5);
    EXPECT_EQ(control->GetSize().cx, 160 + 26 + 25 + 3 * 6);
    EXPECT_EQ(control->GetPosition().y, 40);
    const std::vector<HWND> windows = Children();
    EXPECT_EQ(windows.size(), 2u + 2 * 3);

    const auto isOn = [&](std::size_t row) {
        ILedRoundPtr lamp;
        VARIANT_BOOL on = VARIANT_FALSE;
        if (SUCCEEDED(CAxWindow(Children()[2 + 2 * row]).QueryControl(&lamp))) lamp->GetOn(&on);
        return on == VARIANT_TRUE;
    };
    EXPECT_TRUE(isOn(0));
    EXPECT_FALSE(isOn(1));
    EXPECT_TRUE(isOn(2));
    Update(L"value='2' inconsistentFlag='Odd'", three);
    EXPECT_EQ(Children(), windows) << "the same lamps";
    EXPECT_TRUE(isOn(1));
    EXPECT_EQ(Reason(), L"Odd");
    Update(L"value='0'", bit(L"0", L"ok"));
    EXPECT_EQ(Children().size(), 2u + 2);
    EXPECT_TRUE(isOn(0));
    control->Destroy();
    EXPECT_TRUE(Children().empty());
}

TEST_F(DisplayTest, ABarStandsWhereTheValueIs) {
    const struct {
        const wchar_t* attributes;
        int position;
        const wchar_t* reason;
    } cases[] = {
        {L"value='12.5' min='0' max='50' unit='%'", 25, L""},
        {L"value='-3'", 0, L"FdtFloatBarControl_Value_Out_Of_Range"},
        {L"value='80'", 100, L"FdtFloatBarControl_Value_Out_Of_Range"},
        {L"value='x'", 100, L"FdtFloatBarControl_Value_Out_Of_Range"},
        {L"value='25' semanticError='Odd'", 50, L"Odd"},
        {L"value='5' min='5' max='5'", 0, L""},
    };
    for (const bool vertical : {false, true}) {
        Make<CFdtFloatBarControl>([&](CFdtFloatBarControl& made) { made.SetVertical(vertical); });
        EXPECT_EQ(control->GetSize().cx, vertical ? 21 + 160 : 21 + 5 + 320);
        Update(L"value='1'");
        EXPECT_EQ(control->GetState(), ControlState::Error) << "there is no range yet";
        for (const auto& [attributes, position, reason] : cases) {
            Update(attributes);
            EXPECT_EQ(SendMessageW(Children()[3], PBM_GETPOS, 0, 0), position) << attributes;
            EXPECT_EQ(Reason(), reason) << attributes;
        }
        Update(L"visible='0'");
        EXPECT_FALSE(IsWindowVisible(Children()[3]));
    }
}

}  // namespace
