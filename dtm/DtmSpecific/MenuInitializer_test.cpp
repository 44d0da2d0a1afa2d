#include "dtm/DtmSpecific/MenuInitializer.h"

#include "DeviceModel/MenuBuilder.h"
#include "DeviceModel/ModelTest.h"
#include "dtm/DtmSpecific/DescriptionTest.h"

using Menus = DescriptionTest;

TEST_F(Menus, HaveTheirPagesAndPicture) {
    CParameters parameters;
    NotedAudit audit;
    CMenuBuilder menus(parameters, services_, audit, nullptr);
    CMenuInitializer(&menus).Initialize();
    constexpr LONG administrator = 32;
    constexpr struct {
        const wchar_t* tree;
        const wchar_t* name;
        LONG id;
        std::size_t entries;
    } pages[] = {
        {L"TalvexOnline.UICtrl", L"MenuItem1000004", 1000004, 31},
        {L"TalvexOnline.UICtrl", L"TorqueOnline", 1000007, 12},
        {L"TalvexOnline.UICtrl", L"AnalogueIPOnline", 1000008, 2},
        {L"TalvexOnline.UICtrl", L"ProtectionOnline", 1000009, 6},
        {L"Dravik.UICtrl", L"TorqueOffline", 1000016, 12},
        {L"Dravik.UICtrl", L"ProtectionOffline", 1000017, 6},
    };
    for (const auto& [tree, name, id, entries] : pages) {
        const CMenuItemBase* page = menus.FindMenuItemByName(administrator, tree, name);
        ASSERT_NE(page, nullptr) << id;
        EXPECT_EQ(page->GetId(), id);
        EXPECT_EQ(page->GetEntries().size(), entries) << id;
        ExpectPicture(page->GetParent()->GetEntries().at(0).text);
    }
    // No download writes the redundancy.
    const auto isReadOnly = [&](const wchar_t* tree, const wchar_t* name) {
        return menus.FindMenuItemByName(administrator, tree, name)->GetEntries().at(0).readOnly;
    };
    EXPECT_FALSE(isReadOnly(L"TalvexOnline.UICtrl", L"MenuItem1000005"));
    EXPECT_TRUE(isReadOnly(L"Dravik.UICtrl", L"MenuItem1000014"));
}
