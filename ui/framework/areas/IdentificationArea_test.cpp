#include "ui/framework/areas/IdentificationArea.h"

#include "ui/framework/areas/AreaTest.h"

namespace {

class IdentificationAreaTest : public AreaTest {
protected:
    IdentificationAreaTest() {
        area.Create(frame);
        area.MoveWindow(0, 0, 600, area.GetHeight());
    }

    using Edges = std::vector<LONG>;  // left, top, right, bottom

    // Of the nth window in the area: three lines, picture, logo.
    Edges PlaceOf(int index) const {
        HWND window = GetWindow(area, GW_CHILD);
        while (index-- > 0) window = GetWindow(window, GW_HWNDNEXT);
        RECT place;
        ::GetWindowRect(window, &place);
        area.ScreenToClient(&place);
        return {place.left, place.top, place.right, place.bottom};
    }
    static GdiObjectPtr Bitmap(int width, int height) {
        return GdiObjectPtr(CreateCompatibleBitmap(nullptr, width, height));
    }

    CIdentificationArea area;
};

TEST_F(IdentificationAreaTest, PutsTheTextBetweenPicturesThatFit) {
    EXPECT_EQ(area.GetHeight(), 70);
    area.SetDeviceImage(Bitmap(50, 40).get());
    area.SetLogo(Bitmap(144, 128).get());
    EXPECT_EQ(PlaceOf(3), (Edges{3, 3, 53, 43}));
    EXPECT_EQ(PlaceOf(4), (Edges{525, 3, 597, 67}));
    EXPECT_EQ(PlaceOf(0), (Edges{70, 10, 508, 23}));
    EXPECT_EQ(PlaceOf(1)[1], 27);
    EXPECT_EQ(PlaceOf(2)[1], 44);

    area.SetLogo(nullptr);
    EXPECT_EQ(PlaceOf(0)[2], 508);
    area.SetLogoFromFile(L"C:\\missing.bmp");
    EXPECT_EQ(PlaceOf(0)[2], 580);
    area.SetDeviceImageFromResource(4711);
    EXPECT_EQ(PlaceOf(0)[0], 20);
}

}  // namespace
