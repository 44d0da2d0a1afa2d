/*
 * Describes small user interfaces to CMenuBuilder and compares its answers: items found by name or
 * id, the navigation area, the XML of single pages and the replies to two threads at once. The
 * usual course is a root menu from BeginRootMenu, items nested between their Add calls and
 * EndMenu, and then the questions. Parameters are made by a factory and reach a page through their
 * ids. Google Test makes a new fixture for each test, so no menu is left over from the test
 * before.
 */
#include "DeviceModel/MenuBuilder.h"

#include <thread>

#include "DeviceModel/BitEnumParameter.h"
#include "DeviceModel/BrandingManager.h"
#include "DeviceModel/EnumParameter.h"
#include "DeviceModel/ModelTest.h"
#include "DeviceModel/NumericParameter.h"
#include "DeviceModel/StringParameter.h"
#include "dtm/documents/UserInfo.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/LogCapture.h"

namespace {

using testing::HasSubstr;
using testing::Not;

// Bits of the mask that GetUserRoleMask returns. They can be combined: a maintenance user who is
// also an administrator has at least 4 + 32 = 36.
constexpr LONG administrator = 32;
constexpr LONG maintenance = 4;

class MenuBuilderTest : public ModelTest {
protected:
    CMenuItemBase* Find(const std::wstring& name, LONG roles = administrator) {
        return menus.FindMenuItemByName(roles, L"UI", name);
    }

    // The page, without what every layout has around it.
    std::wstring GetPage(LONG id) {
        // Cuts from the start tag of the view up to the end of the application area. A view that
        // comes last there therefore ends the result with its own closing tag, which the
        // comparisons rely on.
        std::wstring layout = menus.GetViewLayoutDescription(user, L"UI", DATASET_ONLINE, id);
        const std::size_t begin = layout.find(L"<GenericView viewId=\"" + std::to_wstring(id));
        // A page that the layout lacks gives an empty text, so a test can tell a withheld page
        // from one without controls.
        if (begin == std::wstring::npos) return {};
        return layout.substr(begin, layout.find(L"</ApplicationArea>") - begin);
    }

    CUserInfo user;
    LogCapture log{L"LOG_LEVEL_ERROR"};
    NotedAudit audit;
    // Stands after audit because members are initialised in the order of their declaration and the
    // builder takes audit in its constructor.
    CMenuBuilder menus{parameters, services, audit, nullptr};
};

}  // namespace

TEST_F(MenuBuilderTest, FindsItemsByNameForTheirUsers) {
    menus.BeginRootMenu(L"UI", 0);
    menus.AddSubMenu(L"{SETUP}", L"Setup", true);
    // Without a name the item is called MenuItem and its id. It is the second item here whose id
    // the builder assigns, hence MenuItem1000002 below.
    menus.AddSubMenu(L"{SERVICE}", L"", true);
    // The roles go to the innermost open menu, here the nameless one. That is why the
    // administrator does not find it below while the maintenance role does.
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
    // The administrator finds this item although its parent is closed to him: the search goes on
    // below an item that the roles exclude.
    EXPECT_EQ(Find(L"Limits")->GetParent(), Find(L"MenuItem1000002", maintenance));
    // A mask of 0 shares no bit with the roles of any item, so even a menu that was found a moment
    // ago stays hidden.
    EXPECT_EQ(Find(L"Setup", 0), nullptr);
    EXPECT_EQ(Find(L"Unknown"), nullptr);
    // The search stays inside the named root, so an item of the same name under another root does
    // not count.
    EXPECT_EQ(menus.FindMenuItemByName(administrator, L"Other", L"Setup"), nullptr);
    EXPECT_EQ(menus.FindMenuItemByName(administrator, L"Unknown", L"Setup"), nullptr);
}

TEST_F(MenuBuilderTest, ATabContainerHoldsTabsOnly) {
    menus.BeginRootMenu(L"UI", 0);
    // A tab outside a tab container is dropped and opens no level. The three EndMenu calls below
    // close the two tabs and the container, with none for this one.
    menus.AddTabWithId(5, L"NoTab", L"", true, -1);
    EXPECT_EQ(menus.FindMenuItemById(5), nullptr);
    menus.AddTabContainerWithId(7, L"Tabs", L"", true, 12);
    // Ends in CTabContainerMenuItem::AddEntry, which ignores it; the same call inside a tab is
    // kept.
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
    // The first id that the builder assigns is 1000001; the ids given by hand do not advance the
    // count.
    EXPECT_EQ(container->GetTabs()[1]->GetId(), 1000001);
    EXPECT_EQ(Find(L"First"), nullptr);  // tabs are not searched
}

TEST_F(MenuBuilderTest, RefusesABrokenOrder) {
    EXPECT_THROW(menus.AddCaptionEntry(L"", true), std::logic_error);
    EXPECT_THROW(menus.AddSubMenu(L"", L"", true), std::logic_error);
    menus.BeginRootMenu(L"UI", 0);
    // A root is not closed by EndMenu. One call too many throws instead of silently leaving the
    // tree.
    EXPECT_THROW(menus.EndMenu(), std::logic_error);
}

TEST_F(MenuBuilderTest, KnowsTheRolesOfAUser) {
    // A user without loaded information still has the bit 1, so the mask is not empty.
    EXPECT_EQ(CMenuBuilder::GetUserRoleMask(user), 1);
    user.LoadFromXML(
        L"<FDT xmlns='x-schema:FDTUserInformationSchema.xml'>"
        L"<FDTUserInformation userLevel='maintenance' administrator='1' oemService='1'/></FDT>");
    // The level gives 4 and the two flags add 32 and 16, in all 52. The bit 1 of the user without
    // information is not among them.
    EXPECT_EQ(CMenuBuilder::GetUserRoleMask(user), 4 + 32 + 16);
}

TEST_F(MenuBuilderTest, ShowsEachUserHisMenus) {
    menus.BeginRootMenu(L"UI", 1);
    menus.AddSubMenuWithId(5, L"Setup", L"{OK_KEY}", true, -1);
    menus.AddSubMenuWithId(6, L"Hidden", L"", false, -1);
    menus.EndMenu();
    menus.AddSubMenuWithId(7, L"Service", L"", true, -1);
    menus.AddMenuRoles(maintenance);
    menus.EndMenu();
    menus.AddSubMenuWithId(8, L"Limits", L"Limits", true, -1);
    menus.EndMenu();
    menus.EndMenu();
    // An item with the id 0 gets no entry: the expected text closes the navigation area right
    // after the entry of Setup.
    menus.AddSubMenuWithId(0, L"Nothing", L"", true, -1);
    menus.EndMenu();

    const std::wstring entries =
        L"<NavigationArea hide=\"1\"><Entry label=\"" + TranslateText(L"OK_KEY") +
        L"\" assignedApplicationViewId=\"5\" tag=\"RootItem\">"
        L"<Entry label=\"Limits\" assignedApplicationViewId=\"8\"/></Entry></NavigationArea>";
    EXPECT_THAT(menus.GetLayoutDescription(user, L"UI", DATASET_ONLINE), HasSubstr(entries));
    // The user has only the bit 1, so the roles withhold the page of the Service menu even when
    // its id is asked for directly.
    EXPECT_EQ(GetPage(7), L"");
    // Visibility may change after the tree is described, and the next layout has to follow it.
    menus.FindMenuItemById(6)->SetVisible(true);
    EXPECT_THAT(menus.GetLayoutDescription(user, L"UI", DATASET_ONLINE), HasSubstr(L"\"6\""));

    EXPECT_THAT(menus.GetLayoutDescription(user, L"Unknown", DATASET_ONLINE),
                HasSubstr(L"<NavigationArea/>"));
    EXPECT_THAT(menus.GetViewLayoutDescription(user, L"Unknown", DATASET_ONLINE, 5),
                HasSubstr(L"<NavigationArea/>"));
    // An unknown interface gives an empty navigation area, but an unknown data set is an error.
    EXPECT_ANY_THROW(menus.GetLayoutDescription(user, L"UI", 5));
}

TEST_F(MenuBuilderTest, PlacesControlsInTwoColumns) {
    menus.BeginRootMenu(L"UI", 0);
    menus.AddSubMenuWithId(5, L"", L"Page", true, 3);
    menus.AddCaptionEntry(L"a", true);
    menus.NextColumn();
    menus.AddCaptionEntry(L"b", true);
    // Leaves no element and does not disturb the place of the next control.
    menus.AddCaptionEntry(L"hidden", false);
    menus.AddCaptionEntry(L"c", true);
    // Goes back to the first column too, so "d" gets newRow 1 and column 0 without a further call.
    menus.NextRow();
    menus.AddCaptionEntry(L"d", true);
    menus.SetVerticalDivider(false);
    menus.EndMenu();

    const auto caption = [](const std::wstring& label, const std::wstring& row, const std::wstring& column) {
        return L"<FdtCaptionControl label=\"" + label + L"\"><Location newRow=\"" + row + L"\" column=\"" +
               column + L"\"/></FdtCaptionControl>";
    };
    EXPECT_EQ(GetPage(5),
              L"<GenericView viewId=\"5\" label=\"Page\" layoutManager=\"DoubleColumnLayout\" "
              L"verticalDivider=\"0\" helpContextId=\"3\">" +
                  caption(L"a", L"1", L"0") + caption(L"b", L"0", L"1") + caption(L"c", L"0", L"1") +
                  caption(L"d", L"1", L"0") + L"</GenericView>");
}

TEST_F(MenuBuilderTest, ChoosesTheControlByTheParameter) {
    factory.CreateNumericParameter(1, L"", ValueType::UInt8)->SetEditFormat(L"%d");
    CEnumParameter& options = *factory.CreateEnumParameter(2, L"", ValueType::Enum8);
    options.SetDisplayStyle(CEnumParameter::OPTION_BUTTONS);
    options.AddPossibleValue(4, L"OK_KEY", L"");
    factory.CreateEnumParameter(3, L"", ValueType::Enum8);
    factory.CreateBitEnumParameter(4, L"", ValueType::BitEnum8)->AddPossibleValue(2, L"OK_KEY", L"");
    factory.CreateStringParameter(5, L"", ValueType::Ascii, 12);
    factory.CreateNumericParameter(6, L"", ValueType::UInt8)->SetVisible(false);

    menus.BeginRootMenu(L"UI", 0);
    menus.AddSubMenuWithId(5, L"", L"Page", true, -1);
    // Parameter 6 is invisible and 99 does not exist, so neither may leave a control.
    for (const LONG id : {1, 2, 3, 4, 5, 6, 99}) {
        // All entries ask for automatic size, help 17 and width 80, so the expected text shows
        // which control heeds which wish. Only entry 1 is read-only, and only entry 5 wants the
        // icon.
        menus.AddParameterEntry(id, true, id == 1, true, 17, 80, id == 5);
    }
    menus.AddFloatBarEntry(1, true, true, false);
    // A bar needs a numeric parameter; for this string parameter none may appear.
    menus.AddFloatBarEntry(5, true, true, false);
    menus.AddCustomDialogEntry(44);
    menus.EndMenu();

    const std::wstring ok = TranslateText(L"OK_KEY");
    const std::wstring controls =
        L"<FdtNumericControl tag='1' enabled='0' helpContextID='17' showInstanceDatasetIcon='0' "
        L"editFormat='%d'/>"
        L"<FdtOptionControl tag='2' helpContextID='17' enabled='1' showInstanceDatasetIcon='0' "
        L"horizontal='0' "
        L"itemsEachLine='4294967295'><ChoiceCollection><Choice caption='" +
        ok +
        L"' tag='4'/></ChoiceCollection></FdtOptionControl>"
        L"<FdtCustomComboBoxControl tag='3' helpContextID='17' showInstanceDatasetIcon='0'>"
        L"<OverwriteSize controlWidth='80'/></FdtCustomComboBoxControl>"
        L"<FdtBitEnumeratedControl tag='4' showInstanceDatasetIcon='0'><BitEnumeratorList>"
        L"<BitEnumerator label='" +
        ok +
        L"' value='2' status='ok'/></BitEnumeratorList></FdtBitEnumeratedControl>"
        L"<FdtTextControl tag='5' helpContextID='17' autoSize='1' stringLength='12' "
        L"showInstanceDatasetIcon='1'/>"
        L"<FdtFloatBarControl tag='1' horizontalBar='1' showInstanceDatasetIcon='0'/>"
        L"<FdtCustomDialogControl tag='44'/></GenericView>";
    std::wstring page = GetPage(5);
    std::ranges::replace(page, L'"', L'\'');
    // The expected text includes the closing tag, so nothing may follow the dialog; the start tag
    // of the view is not compared.
    EXPECT_THAT(page, testing::EndsWith(controls));
}

// As the frame's thread and the command worker do.
TEST_F(MenuBuilderTest, AnswersTwoThreadsAtOnce) {
    CEnumParameter& enumeration = *factory.CreateEnumParameter(1, L"", ValueType::Enum8);
    enumeration.AddPossibleValue(4, L"OK_KEY", L"");
    // Lives in the offline data set only, while the enumeration is found online only; each thread
    // can thus tell whether it got the page of its own data set.
    CParameterFactory(&offline, &services).CreateNumericParameter(2, L"Speed", ValueType::UInt8);
    menus.BeginRootMenu(L"UI", 0);
    menus.AddSubMenuWithId(5, L"", L"Page", true, -1);
    menus.AddParameterEntry(1, true, false, false, -1, -1, false);
    menus.AddParameterEntry(2, true, false, false, -1, -1, false);
    menus.EndMenu();

    const auto ask = [&](LONG dataSet) {
        const ComApartment apartment;
        for (int i = 0; i < 50; ++i) {
            menus.FindMenuItemById(5)->SetVisible(i % 2);
            // The result is not compared, because the other thread may switch the visibility at
            // the same moment.
            menus.GetLayoutDescription(user, L"UI", dataSet);
            // Each data set has one of the two parameters.
            const std::wstring page = menus.GetViewData(user, L"UI", dataSet, 5);
            EXPECT_THAT(page, HasSubstr(dataSet == DATASET_ONLINE ? L"EEnum8" : L"EUInt8"));
            EXPECT_THAT(page, Not(HasSubstr(dataSet == DATASET_ONLINE ? L"EUInt8" : L"EEnum8")));
            // Both threads write to both data sets, so the writes to one parameter also meet each
            // other.
            EXPECT_EQ(menus.SetEngineeringValue(DATASET_OFFLINE, 2, std::to_wstring(i)), L"");
            EXPECT_EQ(menus.SetEngineeringValue(DATASET_ONLINE, 1, L"4"), L"");
        }
    };
    std::thread worker(ask, DATASET_OFFLINE);
    ask(DATASET_ONLINE);
    worker.join();
    // Two threads, 50 passes and 2 writes each make 200 events. Writing the unchanged 4 again
    // counts as well. The join before it ensures that no thread is still adding events.
    EXPECT_EQ(audit.events.size(), 200u);
}

TEST_F(MenuBuilderTest, ShowsTheDeviceOnAPageWithoutControls) {
    CBrandingManager branding;
    menus.SetBrandingManager(&branding);
    menus.BeginRootMenu(L"UI", 0);
    menus.AddSubMenuWithId(5, L"", L"", true, -1);
    menus.EndMenu();
    menus.AddSubMenuWithId(6, L"", L"", true, -1);
    menus.AddCaptionEntry(L"Title", true);
    menus.EndMenu();
    EXPECT_THAT(GetPage(5), HasSubstr(L"FdtImageControl"));
    menus.SetDevicePicturePlaceholder(false);
    EXPECT_THAT(GetPage(5), Not(HasSubstr(L"FdtImageControl")));
    // A sole title gets the picture even with the placeholder switched off, and the picture
    // follows the title.
    EXPECT_THAT(GetPage(6), HasSubstr(L"<FdtCaptionControl label=\"Title\"/><FdtImageControl"));
}
