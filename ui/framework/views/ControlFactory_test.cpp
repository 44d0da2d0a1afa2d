#include "ui/framework/views/ControlFactory.h"

#include "platform/window/DialogKeys.h"
#include "platform/window/EditMessages.h"
#include "ui/framework/views/CustomControlFactory.h"
#include "ui/framework/views/GenericApplicationView.h"
#include "ui/framework/views/ViewTest.h"

namespace {

class ControlFactoryTest : public ViewTest {
protected:
    std::unique_ptr<IFdtControl> Create(const std::wstring& element) {
        return CFdtControlFactory::CreateControl(Element(element), &view, &controller);
    }
    int CountWindows() const {
        int count = 0;
        for (HWND child = GetWindow(view, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT)) ++count;
        return count;
    }

    CCustomControlFactory customFactory;
    CGenericApplicationView& view = Make<CGenericApplicationView>();
};

TEST_F(ControlFactoryTest, MakesTheControlOfEachElement) {
    const std::wstring plain[] = {
        L"FdtTextControl",    L"FdtPackedAsciiControl", L"FdtButtonControl",       L"FdtComboBoxControl",
        L"FdtCaptionControl", L"FdtStaticTextControl",  L"FdtBitEnumeratedControl"};
    const std::wstring custom[] = {
        L"FdtStaticControl",   L"FdtDatePickerControl",     L"FdtLEDControl",
        L"FdtNumericControl",  L"FdtCustomComboBoxControl", L"FdtLabelButtonControl",
        L"FdtFloatBarControl", L"FdtCustomDialogControl"};
    for (const std::wstring& name : plain) EXPECT_EQ(Create(L"<" + name + L"/>")->GetTypeName(), name);
    for (const std::wstring& name : custom) EXPECT_EQ(Create(L"<" + name + L" tag='1'/>"), nullptr);
    controller.SetCustomControlFactory(&customFactory);
    for (const std::wstring& name : custom) {
        const auto control = Create(L"<" + name + L" tag='1'/>");
        ASSERT_NE(control, nullptr) << ToUtf8(name);
        EXPECT_EQ(control->GetTypeName(), name);
    }
    EXPECT_EQ(Create(L"<fdtTextControl/>"), nullptr);
    EXPECT_EQ(Create(L"<FdtOptionControl tag='1'/>"), nullptr);
}

TEST_F(ControlFactoryTest, NumbersControlsWithoutAnId) {
    EXPECT_EQ(Create(L"<FdtTextControl controlId='5'/>")->GetControlId(), 5u);
    const ULONG first = Create(L"<FdtTextControl/>")->GetControlId();
    EXPECT_GE(first, 20000u);
    EXPECT_EQ(Create(L"<FdtTextControl controlId='five'/>")->GetControlId(), first + 1);
}

TEST_F(ControlFactoryTest, ReadsSizePlaceAndGroup) {
    const auto sizeOf = [&](const std::wstring& element) {
        const SIZE size = Create(element)->GetSize();
        return std::vector{size.cx, size.cy};
    };
    EXPECT_EQ(sizeOf(L"<FdtButtonControl/>"), (std::vector{180, 24}));
    EXPECT_EQ(
        sizeOf(
            L"<FdtCaptionControl><OverwriteSize controlWidth='300' controlHeight='0'/></FdtCaptionControl>"),
        (std::vector{300, 20}));
    // Label, mark, gaps and unit are 236 wide.
    EXPECT_EQ(sizeOf(L"<FdtTextControl/>")[0], 386);
    EXPECT_EQ(sizeOf(L"<FdtTextControl><OverwriteSize controlWidth='0'/></FdtTextControl>")[0], 236);
    EXPECT_EQ(sizeOf(L"<FdtTextControl autoSize='1' stringLength='30'/>")[0], 236 + 30 * 6 + 6);
    EXPECT_EQ(sizeOf(L"<FdtTextControl autoSize='0' stringLength='30'/>")[0], 386);

    const auto control =
        Create(L"<FdtButtonControl groupType='4'><Location x='0' y='5'/></FdtButtonControl>");
    EXPECT_EQ(control->GetPosition().y, 5);
    EXPECT_EQ(control->GetGroupType(), 4);
}

TEST_F(ControlFactoryTest, MakesFieldsReadOnlyForThoseWhoMayNotEdit) {
    const auto isReadOnly = [&](const std::wstring& element) {
        const auto control = Create(element);
        const CWindow field = GetNextDlgTabItem(view, nullptr, FALSE);
        const bool result = (field.GetStyle() & ES_READONLY) != 0;
        control->Destroy();
        return result;
    };
    EXPECT_FALSE(isReadOnly(L"<FdtTextControl enabled='1'/>"));
    EXPECT_TRUE(isReadOnly(L"<FdtTextControl enabled='true'/>"));
    controller.editAllowed = false;
    EXPECT_TRUE(isReadOnly(L"<FdtTextControl/>"));
}

TEST_F(ControlFactoryTest, LeavesNoWindowOfWhatCannotBeRead) {
    controller.SetCustomControlFactory(&customFactory);
    for (const wchar_t* element :
         {L"<FdtTextControl><OverwriteSize controlWidth='wide'/></FdtTextControl>",
          L"<FdtTextControl><OverwriteSize controlHeight='2147483647'/></FdtTextControl>",
          L"<FdtTextControl stringLength='long'/>", L"<FdtButtonControl groupType='first'/>",
          L"<FdtNumericControl helpContextID='-3'/>", L"<FdtFloatBarControl horizontalBar='across'/>",
          L"<FdtCustomDialogControl tag='seven'/>"}) {
        EXPECT_THROW(Create(element), std::exception) << ToUtf8(element);
    }
    EXPECT_EQ(Create(L"<FdtImageControl imagePath='C:\\none.bmp'/>"), nullptr);
    EXPECT_EQ(CountWindows(), 0);
}

// --- the dialog in a page ---

class Popup : public CWindowImpl<Popup>, public IPopup {
public:
    static constexpr CWndClassInfo classInfo{.superclass = L"#32770"};

    Popup() { CWindowImpl::Create(nullptr, {0, 0, 80, 60}, nullptr, WS_POPUP); }

    HWND GetWindowHandle() override { return m_hWnd; }
    bool IsVisible() override { return IsWindowVisible(); }
    void Open() override { calls += L"open "; }
    void Close() override {
        calls += L"close ";
        ShowWindow(SW_HIDE);
    }
    void OnUpdateUI(LONG, const std::wstring&) override {}
    void SetView(IApplicationView* view) override {
        calls += L"view" + std::to_wstring(view->GetViewId()) + L" ";
    }
    void SetHostWindow(HWND) override { calls += L"host "; }
    void End() override { DestroyWindow(); }

    static inline std::wstring calls;

private:
    BOOL ProcessWindowMessage(HWND, UINT, WPARAM, LPARAM, LRESULT&, DWORD) override { return FALSE; }
    void OnFinalMessage(HWND) override { delete this; }
};

TEST_F(ControlFactoryTest, GivesAPopupAPlaceInThePage) {
    controller.SetCustomControlFactory(&customFactory);
    auto popup = MakeWindowPtr<Popup>();
    Popup& dialog = *popup;
    controller.RegisterPopup(7, std::move(popup));
    Popup::calls.clear();
    auto control = Create(L"<FdtCustomDialogControl tag='7'/>");
    EXPECT_EQ(control->GetControlId(), 7u);
    EXPECT_TRUE(dialog.IsVisible());
    EXPECT_EQ(control->GetSize().cx, 80);
    control->MoveTo(30, 40);
    control->OnMoved();
    view.AddControl(std::move(control));

    SetWindowPos(host, nullptr, 200, 100, 0, 0, SWP_NOSIZE | SWP_NOZORDER);
    view.OnActivate();
    POINT corner{30, 40};
    view.ClientToScreen(&corner);
    RECT place;
    dialog.GetWindowRect(&place);
    EXPECT_EQ((std::vector{place.left, place.top}), (std::vector{corner.x, corner.y}));

    view.PropagateHostWindow();
    controller.RemoveView(1);
    EXPECT_EQ(Popup::calls, L"view1 open view1 host close ");
}

}  // namespace
