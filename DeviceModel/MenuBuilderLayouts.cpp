// The layouts that the menu builder makes from its menus.

#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/IParameters.h"
#include "DeviceModel/MenuBuilder.h"
#include "DeviceModel/MenuPageBuilder.h"
#include "DeviceModel/UILayoutDescriptionWriter.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/Translator.h"
#include "dtm/runtime/XMLLoader.h"

namespace {

constexpr wchar_t emptyLayout[] =
    L"<UILayoutDescription><NavigationArea/><ApplicationArea enableIconTooltip='1'>"
    L"\t<GenericView viewId='0' layoutManager='SingleColumnLayout'/></ApplicationArea></UILayoutDescription>";

void BuildNavigationEntries(const CMenuItemBase& parent, LONG roleMask, IXMLDOMNode* node) {
    for (const auto& item : parent.GetChildren()) {
        if (!item->IsVisible() || !(item->GetRoles() & roleMask)) continue;
        const IXMLDOMElementPtr entry = AppendElement(
            node, L"Entry",
            {{L"label", item->GetLabel()}, {L"assignedApplicationViewId", std::to_wstring(item->GetId())}});
        if (!parent.GetParent()) entry->setAttribute(L"tag", L"RootItem");
        BuildNavigationEntries(*item, roleMask, entry);
        // The page 0 is empty here, so that such an entry would lead nowhere.
        if (item->GetId() == 0 && !entry->GetfirstChild()) node->removeChild(entry);
    }
}

}  // namespace

// A layout with the user interface's own settings.
IXMLDOMDocument2Ptr CMenuBuilder::CreateLayout(const RootMenu* root) {
    const IXMLDOMDocument2Ptr layout =
        GetXMLLoader().LoadFromString(emptyLayout, false, GetNullNamespaceManager());
    if (root) {
        layout->GetdocumentElement()->setAttribute(L"progId", _bstr_t(root->progId));
        const IXMLDOMElementPtr navigation = layout->selectSingleNode(L"//NavigationArea");
        navigation->setAttribute(L"hide", root->hideNavigation ? L"1" : L"0");
    }
    return layout;
}

std::wstring CMenuBuilder::GetLayoutDescription(const CUserInfo& user, const std::wstring& progId,
                                                LONG dataSet) {
    parameters_.GetVirtualMemory(dataSet);  // throws for an unknown one
    const RootMenu* root = FindRootMenu(progId);
    const IXMLDOMDocument2Ptr layout = CreateLayout(root);
    LogFailures({}, [&] {
        if (!root) return;
        BuildNavigationEntries(*root->item, GetUserRoleMask(user),
                               layout->selectSingleNode(L"//NavigationArea"));
    });
    CTranslator::TranslateAttributeValues(layout);
    return layout->Getxml().str();
}

std::wstring CMenuBuilder::GetViewLayoutDescription(const CUserInfo& user, const std::wstring& progId,
                                                    LONG dataSet, LONG viewId) {
    IVirtualMemory& memory = *parameters_.GetVirtualMemory(dataSet);
    const RootMenu* root = FindRootMenu(progId);
    std::wstring text = emptyLayout;
    LogFailures({}, [&] {
        const CMenuItemBase* item = root ? FindMenuItem(GetUserRoleMask(user), *root->item, viewId) : nullptr;
        if (!item) return;
        const IXMLDOMDocument2Ptr layout = CreateLayout(root);
        CMenuPageBuilder({.memory = memory,
                          .names = *commonServices_.GetNameLookup(),
                          .operations = operations_,
                          .branding = brandingManager_,
                          .fillsEmptyPages = fillsEmptyPages_})
            .BuildView(*item, layout->selectSingleNode(L"//ApplicationArea"));
        CTranslator::TranslateAttributeValues(layout);
        text = layout->Getxml().str();
    });
    return text;
}
