#include "DeviceModel/MenuBuilder.h"

#include "DeviceModel/ModelTest.h"
#include "dtm/documents/UserInfo.h"
#include "dtm/runtime/ComApartment.h"

namespace {

constexpr LONG administrator = 32;
constexpr LONG maintenance = 4;

class MenuBuilderTest : public ModelTest {
protected:
    CMenuItemBase* Find(const std::wstring& name, LONG roles = administrator) {
        return menus.FindMenuItemByName(roles, L"UI", name);
    }

    ComApartment apartment;
    CMenuBuilder menus{parameters, services};
};

}  // namespace

TEST_F(MenuBuilderTest, FindsItemsByNameForTheirUsers) {
    menus.BeginRootMenu(L"UI", 0);
    menus.AddSubMenu(L"{SETUP}", L"Setup", true);
    menus.AddSubMenu(L"{SERVICE}", L"", true);
    menus.AddMenuRoles(maintenance);
    menus.AddSubMenu(L"{LIMITS}", L"Limits", true);
    menus.EndMenu();
    menus.EndMenu();
    EXPECT_EQ(Find(L"Setup"), nullptr);  // has no roles before its end
    menus.EndMenu();
    menus.BeginRootMenu(L"Other", 1);

    ASSERT_NE(Find(L"Setup"), nullptr);
    EXPECT_EQ(Find(L"Setup")->GetLabel(), L"{SETUP}");
    EXPECT_EQ(Find(L"MenuItem1000002"), nullptr);
    ASSERT_NE(Find(L"MenuItem1000002", maintenance), nullptr);
    EXPECT_EQ(Find(L"Limits")->GetParent(), Find(L"MenuItem1000002", maintenance));
    EXPECT_EQ(Find(L"Setup", 0), nullptr);
    EXPECT_EQ(Find(L"Unknown"), nullptr);
    EXPECT_EQ(menus.FindMenuItemByName(administrator, L"Other", L"Setup"), nullptr);
    EXPECT_EQ(menus.FindMenuItemByName(administrator, L"Unknown", L"Setup"), nullptr);
}

TEST_F(MenuBuilderTest, ATabContainerHoldsTabsOnly) {
    menus.BeginRootMenu(L"UI", 0);
    menus.AddTabWithId(5, L"NoTab", L"", true, -1);
    EXPECT_EQ(menus.FindMenuItemById(5), nullptr);
    menus.AddTabContainerWithId(7, L"Tabs", L"", true, 12);
    menus.AddCaptionEntry(L"dropped", true);
    menus.AddTabWithId(8, L"First", L"", true, -1);
    menus.AddCaptionEntry(L"kept", true);
    menus.EndMenu();
    menus.AddTab(L"", L"Second", false);
    menus.EndMenu();
    menus.EndMenu();

    auto* container = dynamic_cast<CTabContainerMenuItem*>(menus.FindMenuItemById(7));
    ASSERT_NE(container, nullptr);
    EXPECT_EQ(container->GetHelpContextId(), 12);
    EXPECT_TRUE(container->GetEntries().empty());
    EXPECT_TRUE(container->GetChildren().empty());
    ASSERT_EQ(container->GetTabs().size(), 2u);
    EXPECT_EQ(container->GetTabs()[0]->GetEntries().at(0).text, L"kept");
    EXPECT_EQ(container->GetTabs()[1]->GetId(), 1000001);
    EXPECT_EQ(Find(L"First"), nullptr);  // tabs are not searched
}

TEST_F(MenuBuilderTest, RefusesABrokenOrder) {
    EXPECT_THROW(menus.AddCaptionEntry(L"", true), std::logic_error);
    EXPECT_THROW(menus.AddSubMenu(L"", L"", true), std::logic_error);
    menus.BeginRootMenu(L"UI", 0);
    EXPECT_THROW(menus.EndMenu(), std::logic_error);
}

TEST_F(MenuBuilderTest, KnowsTheRolesOfAUser) {
    CUserInfo user;
    EXPECT_EQ(CMenuBuilder::GetUserRoleMask(user), 1);
    user.LoadFromXML(
        L"<FDT xmlns='x-schema:FDTUserInformationSchema.xml'>"
        L"<FDTUserInformation userLevel='maintenance' administrator='1' oemService='1'/></FDT>");
    EXPECT_EQ(CMenuBuilder::GetUserRoleMask(user), 4 + 32 + 16);
}
