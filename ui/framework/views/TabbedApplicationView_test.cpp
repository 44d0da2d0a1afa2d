#include "ui/framework/views/TabbedApplicationView.h"

#include "platform/window/TabControlMessages.h"
#include "ui/framework/views/GenericApplicationView.h"
#include "ui/framework/views/ViewTest.h"

namespace {

using TabbedViewTest = ViewTest;

TEST_F(TabbedViewTest, ShowsOnePageAtATime) {
    auto& view = Make<CGenericTabbedApplicationView>(5);
    std::vector<CGenericApplicationView*> pages;
    for (const wchar_t* label : {L"One", L"Two"}) {
        auto page = MakeWindowPtr<CGenericApplicationView>();
        page->SetController(&controller);
        page->SetViewId(10 + static_cast<LONG>(pages.size()));
        page->CreateView(view);
        pages.push_back(page.get());
        EXPECT_TRUE(view.AddPage(label, std::move(page)));
    }
    EXPECT_TRUE(pages[0]->IsWindowVisible());
    EXPECT_FALSE(pages[1]->IsWindowVisible());
    view.OnActivate();
    EXPECT_TRUE(pages[0]->IsActive());

    const HWND tabs = GetWindow(view, GW_CHILD);
    RECT second;
    SendMessageW(tabs, TCM_GETITEMRECT, 1, reinterpret_cast<LPARAM>(&second));
    Click(tabs, second.left + 2, second.top + 2);
    EXPECT_FALSE(pages[0]->IsActive() || pages[0]->IsWindowVisible());
    EXPECT_TRUE(pages[1]->IsActive() && pages[1]->IsWindowVisible());
    EXPECT_EQ(controller.events, (std::vector<std::wstring>{L"view activated 10", L"view activated 11"}));
    EXPECT_EQ(Element(view.GetControlList())->Getxml(), L"<ListOfControls id=\"11\"/>");

    // The page fills what the tabs leave.
    RECT page;
    pages[1]->GetWindowRect(&page);
    view.ScreenToClient(&page);
    EXPECT_EQ((std::vector{page.left, page.top, page.right, page.bottom}),
              (std::vector{3, second.bottom - second.top + 5, 497, 397}));

    controller.onEvent = [&] { controller.RemoveView(5); };
    Click(tabs, 5, 5);
    EXPECT_EQ(GetWindow(host, GW_CHILD), nullptr);
}

}  // namespace
