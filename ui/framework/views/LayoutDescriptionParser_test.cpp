#include "ui/framework/views/LayoutDescriptionParser.h"

#include "platform/window/DialogKeys.h"
#include "ui/framework/areas/NavigationArea.h"
#include "ui/framework/controls/ControlBase.h"
#include "ui/framework/views/CustomControlFactory.h"
#include "ui/framework/views/ViewTest.h"

namespace {

class LayoutParserTest : public ViewTest {
protected:
    LayoutParserTest() {
        navigation.SetController(&controller);
        navigation.Create(frame);
        controller.navigationArea = &navigation;
        controller.SetCustomControlFactory(&customFactory);
    }

    void Parse(const std::wstring& navigationArea, const std::wstring& views = {}) {
        controller.activated.clear();
        CLayoutDescriptionParser(controller)
            .Parse(L"<UILayoutDescription><NavigationArea>" + navigationArea +
                   L"</NavigationArea><ApplicationArea>" + views +
                   L"</ApplicationArea></UILayoutDescription>");
    }
    // The labels, those below an entry in brackets.
    std::wstring Tree(HTREEITEM parent = TVI_ROOT) {
        std::wstring text;
        for (HTREEITEM item = Next(TVGN_CHILD, parent); item; item = Next(TVGN_NEXT, item)) {
            wchar_t label[20];
            TVITEMW data{.mask = TVIF_TEXT, .hItem = item, .pszText = label, .cchTextMax = 20};
            navigation.SendMessage(TVM_GETITEMW, 0, reinterpret_cast<LPARAM>(&data));
            const std::wstring children = Tree(item);
            text += label + (children.empty() ? L" " : L"(" + children + L") ");
        }
        return text;
    }
    HTREEITEM Next(WPARAM which, HTREEITEM item = nullptr) {
        return reinterpret_cast<HTREEITEM>(
            navigation.SendMessage(TVM_GETNEXTITEM, which, reinterpret_cast<LPARAM>(item)));
    }
    // The texts of all windows in the view.
    std::wstring Texts(LONG viewId) {
        std::wstring texts;
        const HWND view = controller.FindView(viewId)->GetWindowHandle();
        for (HWND child = GetWindow(view, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT)) {
            const std::wstring text = CWindow(child).GetWindowText();
            if (!text.empty()) texts += text + L" ";
        }
        return texts;
    }

    // Reflects, as the control's window does.
    TestWindow frame{{.rect = {0, 0, 200, 400}}, [this](UINT message, WPARAM wParam, LPARAM lParam) {
                         LRESULT result = 0;
                         return ReflectNotification(nullptr, message, wParam, lParam, result)
                                    ? std::optional(result)
                                    : std::nullopt;
                     }};
    CCustomControlFactory customFactory;
    CNavigationArea navigation;
};

constexpr wchar_t entries[] =
    L"<Entry label='A' assignedApplicationViewId='1' tag='RootItem'>"
    L"<Entry label='B' assignedApplicationViewId='2'/><Entry label='C' "
    L"assignedApplicationViewId='3'/></Entry>"
    L"<Entry label='D' assignedApplicationViewId='4'/>";

TEST_F(LayoutParserTest, BuildsTheTreeAndKeepsTheSelectedView) {
    Parse(entries);
    EXPECT_EQ(Tree(), L"A(B C ) D ");
    EXPECT_EQ(controller.activated, L"1 ");
    EXPECT_EQ(GetFocus(), navigation.m_hWnd);
    EXPECT_EQ(navigation.FindEntryByTag(L"RootItem")->viewId, 1);

    navigation.SelectView(3);
    Parse(entries);
    EXPECT_EQ(controller.activated, L"3 ");
    Parse(L"<Entry label='E' assignedApplicationViewId='5'/>");
    EXPECT_EQ(Tree(), L"E ");
    EXPECT_EQ(controller.activated, L"");

    Parse(L"", L"<GenericView viewId='5'/>");
    EXPECT_EQ(Tree(), L"E ");
    EXPECT_NE(controller.FindView(5), nullptr);
    CLayoutDescriptionParser(controller).Parse(L"<UILayoutDescription><NavigationArea><Entry label='F'/>");
    EXPECT_EQ(Tree(), L"E ");
}

TEST_F(LayoutParserTest, LeavesOutOnlyWhatCannotBeRead) {
    Parse(L"",
          L"<GenericView viewId='1' autoSizeLables='maybe' verticalDivider='x' helpContextId='y'>"
          L"<FdtTextControl label='a'/><FdtUnknownControl label='b'/>"
          L"<FdtTextControl label='c' stringLength='many'/><!-- d --><FdtImageControl imagePath='e.bmp'/>"
          L"<FdtFloatBarControl label='f' horizontalBar='2'/><FdtTextControl label='g'/></GenericView>"
          L"<TabbedContainer viewId='2'/><GenericView viewId='3'><FdtTextControl label='h'/></GenericView>");
    EXPECT_EQ(Texts(1), L"a g ");
    EXPECT_EQ(controller.FindView(2), nullptr);
    EXPECT_EQ(Texts(3), L"h ");
}

TEST_F(LayoutParserTest, GivesTheLabelsOfAViewTheWidthOfTheWidest) {
    Parse(L"",
          L"<GenericView viewId='1' autoSizeLables='1'><FdtTextControl label='Four'/>"
          L"<FdtTextControl label='Fourteen chars'/></GenericView>"
          L"<GenericView viewId='2'><FdtTextControl label='Four'/></GenericView>"
          L"<GenericView viewId='3' autoSizeLables='1'><FdtTextControl tag='7'/></GenericView>");
    const auto labelWidth = [&](LONG viewId) {
        RECT label;
        GetClientRect(GetWindow(controller.FindView(viewId)->GetWindowHandle(), GW_CHILD), &label);
        return label.right;
    };
    EXPECT_EQ(labelWidth(1), 14 * 7);
    EXPECT_EQ(labelWidth(2), 160);
    EXPECT_EQ(labelWidth(3), 160);  // its labels come with the values
    EXPECT_EQ(DefaultLabelWidth, 160);
}

TEST_F(LayoutParserTest, GivesTheFocusToThePageWhenThereIsNoTree) {
    Parse(L"", L"<GenericView viewId='1'><FdtTextControl/></GenericView>");
    const HWND page = controller.FindView(1)->GetWindowHandle();
    ShowWindow(page, SW_SHOW);
    controller.activeViewId = 1;
    CLayoutDescriptionParser(controller)
        .Parse(
            L"<UILayoutDescription><NavigationArea hide='1'><Entry assignedApplicationViewId='1'/>"
            L"</NavigationArea></UILayoutDescription>");
    EXPECT_TRUE(controller.IsNavigationHidden());
    EXPECT_EQ(GetFocus(), GetNextDlgTabItem(page, nullptr, FALSE));
}

// Pages take a new layout when the DTM is connected, whatever a person does meanwhile.
TEST_F(LayoutParserTest, LeavesTheFocusInAnotherWindow) {
    const TestWindow other({.rect = {0, 0, 50, 50}});
    SetFocus(other);
    Parse(entries);
    EXPECT_EQ(GetFocus(), other);
    SetFocus(frame);
    Parse(entries);
    EXPECT_EQ(GetFocus(), navigation);
}

}  // namespace
