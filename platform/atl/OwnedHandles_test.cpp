#include "platform/atl/OwnedHandles.h"

#include "platform/window/WindowTest.h"

TEST(OwnedHandles, DeleteWhatTheyHoldAndWhatAnotherOneReplaces) {
    const auto gdi = [] { return GetGuiResources(GetCurrentProcess(), GR_GDIOBJECTS); };
    const auto user = [] { return GetGuiResources(GetCurrentProcess(), GR_USEROBJECTS); };
    const DWORD gdiBefore = gdi();
    const DWORD userBefore = user();
    {
        const LOGFONTW description;
        GdiObjectPtr font(CreateFontIndirectW(&description));
        const GdiObjectPtr brush(CreateSolidBrush(RGB(1, 2, 3)));
        const GdiObjectPtr pen(CreatePen(PS_SOLID, 1, 0));
        const GdiObjectPtr bitmap(CreateCompatibleBitmap(nullptr, 4, 4));
        const IconPtr icon(
            static_cast<HICON>(CopyImage(LoadIconW(nullptr, IDI_ERROR), IMAGE_ICON, 0, 0, LR_DEFAULTCOLOR)));
        const ImageListPtr images(ImageList_Create(16, 16, ILC_COLOR32, 1, 1));
        ASSERT_TRUE(font && brush && pen && bitmap && icon && images);

        const DWORD all = gdi();
        font.reset(CreateFontIndirectW(&description));
        EXPECT_EQ(gdi(), all);
        EXPECT_GT(gdi() + user(), gdiBefore + userBefore);
    }
    EXPECT_EQ(gdi(), gdiBefore);
    EXPECT_EQ(user(), userBefore);
}
