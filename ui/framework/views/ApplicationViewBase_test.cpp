#include "ui/framework/views/ApplicationViewBase.h"

#include "platform/window/DialogKeys.h"
#include "ui/framework/UIMessages.h"
#include "ui/framework/views/ConsistencyView.h"
#include "ui/framework/views/ControlFactory.h"
#include "ui/framework/views/GenericApplicationView.h"
#include "ui/framework/views/ViewTest.h"

namespace {

class ApplicationViewTest : public ViewTest {
protected:
    void Add(const std::wstring& element) {
        view.AddControl(CFdtControlFactory::CreateControl(Element(element), &view, &controller));
    }
    // The texts of the fields, in the order in which they were made.
    std::wstring Texts() const {
        std::wstring texts;
        for (HWND child = GetWindow(view, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT)) {
            if (CWindow(child).GetStyle() & WS_TABSTOP) texts += CWindow(child).GetWindowText() + L"|";
        }
        return texts;
    }
    HWND Field() const { return GetNextDlgTabItem(view, nullptr, FALSE); }

    CGenericApplicationView& view = Make<CGenericApplicationView>(12);
};

TEST_F(ApplicationViewTest, FillsItsControlsByTheirTags) {
    Add(L"<FdtTextControl controlId='3' tag='A'/>");
    Add(L"<FdtTextControl controlId='1' tag=\"x' or '1'='1\"/>");
    Add(L"<FdtTextControl controlId='2' tag='B'/>");
    Add(L"<FdtTextControl controlId='2' tag='C'/>");  // its id is taken
    EXPECT_EQ(Element(view.GetControlList())->Getxml(),
              L"<ListOfControls id=\"12\"><Control tag=\"x' or '1'='1\"/><Control tag=\"B\"/>"
              L"<Control tag=\"A\"/></ListOfControls>");

    view.UpdateFromControlData(
        L"<ViewData><ControlData/><ControlData tag='A' value='1'/><ControlData tag='A' value='2'/>"
        L"<ControlData tag='C' value='3'/></ViewData>");
    EXPECT_EQ(Texts(), L"1|||");
    view.UpdateFromControlData(L"<ViewData><ControlData tag='A' value='4'/>");
    EXPECT_EQ(Texts(), L"1|||");
}

TEST_F(ApplicationViewTest, HasTheStateOfItsWorstControl) {
    Add(L"<FdtTextControl tag='A'/>");
    Add(L"<FdtTextControl tag='B'/>");
    const struct {
        const wchar_t* attributes;
        LONG state;
        const wchar_t* refreshed;
    } cases[] = {
        {L"", ViewState::Normal, L""},
        {L"modified='1'", ViewState::Modified, L"12 "},
        {L"modified='1'", ViewState::Modified, L""},
        {L"refreshing='1'", ViewState::Refreshing, L"12 "},
        {L"available='0'", ViewState::NotAvailable, L"12 "},
        {L"value='8' semanticError='No'", ViewState::Normal, L"12 "},  // a wrong value, but the DTM's
    };
    for (const auto& [attributes, state, refreshed] : cases) {
        controller.refreshed.clear();
        view.UpdateFromControlData(L"<ViewData><ControlData tag='B' " + std::wstring(attributes) +
                                   L"/></ViewData>");
        EXPECT_EQ(view.GetViewState(), state) << ToUtf8(attributes);
        EXPECT_EQ(controller.refreshed, refreshed) << ToUtf8(attributes);
    }
}

TEST_F(ApplicationViewTest, SendsWhatIsTypedWhenItGoes) {
    Add(L"<FdtTextControl tag='A'/>");
    SetFocus(Field());
    Type(L"7");
    controller.onEvent = [&] { EXPECT_EQ(controller.FindView(12), nullptr); };
    controller.RemoveView(12);
    EXPECT_EQ(controller.events, std::vector<std::wstring>{L"text A=7"});
}

TEST_F(ApplicationViewTest, OutlivesItsWindowUntilTheControllerLetsItGo) {
    Add(L"<FdtTextControl tag='A'/>");
    DestroyWindow(host);
    EXPECT_EQ(view.GetWindowHandle(), nullptr);
    view.UpdateFromControlData(L"<ControlData tag='A' value='1' modified='1'/>");
    view.RefreshControls();
}

TEST_F(ApplicationViewTest, ScrollsTheFocusedControlToTheLowerEdge) {
    view.SetScrollSize({300, 2000});
    const auto offsetFor = [&](int top) {
        const TestWindow child({.parent = view, .rect = {10, top, 110, top + 20}});
        SendMessageW(view, WM_SCROLL_INTO_VIEW, reinterpret_cast<WPARAM>(static_cast<HWND>(child)), 0);
        POINT offset;
        EXPECT_TRUE(view.GetScrollOffset(&offset));
        return offset.y;
    };
    EXPECT_EQ(offsetFor(380), 0);      // in sight
    EXPECT_EQ(offsetFor(980), 600);    // below
    EXPECT_EQ(offsetFor(-150), 70);    // above
    EXPECT_EQ(offsetFor(-40), 0);      // at the top
    EXPECT_EQ(offsetFor(1990), 1600);  // no further than the content
}

TEST_F(ApplicationViewTest, HandsRequestsForHelpOn) {
    Add(L"<FdtTextControl tag='A' helpContextID='34'/>");
    SetFocus(Field());
    Press(VK_F1);
    EXPECT_EQ(controller.events, std::vector<std::wstring>{L"help 12 34"});
}

TEST_F(ApplicationViewTest, ShowsHowFarTheDeviceIsRead) {
    auto& progress = Make<CConsistencyView>(CONSISTENCY_VIEW_ID);
    progress.SetWindowPos(nullptr, 0, 0, 300, 100, 0);
    progress.SetStatusText(L"Reading & comparing");
    progress.SetProgress(40);
    const auto placeOf = [](HWND window) {
        RECT place;
        GetWindowRect(window, &place);
        CWindow(GetParent(window)).ScreenToClient(&place);
        return std::vector{place.left, place.top, place.right, place.bottom};
    };
    const HWND bar = GetWindow(progress, GW_CHILD);
    EXPECT_EQ(placeOf(bar), (std::vector{20, 40, 280, 60}));
    EXPECT_EQ(placeOf(GetWindow(bar, GW_HWNDNEXT)), (std::vector{20, 20, 280, 40}));
}

}  // namespace
