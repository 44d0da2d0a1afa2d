#include "DeviceModel/LayoutBuilder.h"

#include <algorithm>

#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/Translator.h"
#include "dtm/runtime/XMLLoader.h"

void CLayoutBuilder::LoadLayoutFile(const std::wstring& path) {
    ConvertFailures([&] {
        const IXMLDOMDocument2Ptr file = GetXMLLoader().LoadFromFile(path, true, GetNullNamespaceManager());
        std::vector<Layout> layouts;
        const IXMLDOMNodeListPtr nodes = file->selectNodes(L"//UILayoutDescription");
        while (const IXMLDOMNodePtr node = nodes->nextNode()) {
            const IXMLDOMNodePtr progId = node->selectSingleNode(L"@progId");
            layouts.push_back(
                {progId ? std::optional(progId->Gettext().str()) : std::nullopt, node->Getxml().str()});
        }
        layouts_ = std::move(layouts);
    });
}

std::wstring CLayoutBuilder::GetLayoutDescription(const std::wstring& progId) const {
    auto found = std::ranges::find(layouts_, progId, &Layout::progId);
    if (found == layouts_.end()) {
        found = std::ranges::find_if(layouts_, [](const Layout& layout) { return !layout.progId; });
    }
    if (found == layouts_.end()) return L"<UILayoutDescription />";
    const IXMLDOMDocument2Ptr layout =
        GetXMLLoader().LoadFromString(found->text, false, GetNullNamespaceManager());
    CTranslator::TranslateAttributeValues(layout);
    return layout->Getxml().str();
}
