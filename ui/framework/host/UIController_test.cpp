#include "ui/framework/host/UIController.h"

#include "dtm/runtime/ComApartment.h"
#include "platform/window/WindowTest.h"
#include "ui/framework/host/FrameWindows.h"
#include "ui/framework/testing/TestController.h"

namespace {

class UIControllerTest : public WindowTest, public IControllerOwner {
protected:
    UIControllerTest() {
        windows.Create(control, controller, texts);
        controller.SetFrameWindows(&windows);
        controller.SetTextResource(&texts);
    }
    ~UIControllerTest() override {
        controller.CloseAll();
        windows.Release();
    }

    IUnknown* GetControl() override { return nullptr; }
    void OnIdle() override {}

    ComApartment apartment;
    TestWindow control{{.rect = {0, 0, 600, 400}}};
    TestController texts;
    CUIController controller{*this};
    CFrameWindows windows;
};

TEST_F(UIControllerTest, AMarkGoesFromTheTreeWithItsPage) {
    windows.navigationArea.SetStateIconMode(StateIconMode::FromViews);
    windows.navigationArea.AddEntry(1, L"Values", TVI_ROOT, TVI_LAST);
    controller.ApplyLayoutDescription(
        L"<UILayoutDescription><ApplicationArea><GenericView viewId='1'><FdtTextControl "
        L"tag='7'/></GenericView>"
        L"</ApplicationArea></UILayoutDescription>");
    controller.SetViewState(1, L"<ViewData><ControlData tag='7' modified='1'/></ViewData>");
    EXPECT_EQ(windows.navigationArea.GetOverallState(), ViewState::Modified);
    controller.RemoveView(1);
    EXPECT_EQ(windows.navigationArea.GetOverallState(), ViewState::Normal);
}

}  // namespace
