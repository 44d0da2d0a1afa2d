#include "ui/framework/views/LayoutDescriptionParser.h"

#include <algorithm>
#include <utility>

#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/Conversions.h"
#include "ui/framework/GlobalUtilities.h"
#include "ui/framework/INavigationArea.h"
#include "ui/framework/controls/ControlBase.h"
#include "ui/framework/views/ControlFactory.h"
#include "ui/framework/views/GenericApplicationView.h"
#include "ui/framework/views/LayoutManagers.h"

namespace {

LONG ReadId(IXMLDOMNode* element, LPCWSTR query) {
    return static_cast<LONG>(CGlobalUtilities::ToULong(CGlobalUtilities::GetNodeValue(element, query)));
}

// What is no flag is off.
bool ReadFlag(IXMLDOMNode* element, LPCWSTR query) {
    try {
        return CConversions::to_bool(CGlobalUtilities::GetNodeValue(element, query));
    } catch (const std::exception&) {
        return false;
    }
}

HTREEITEM GetItem(HWND tree, WPARAM which) {
    return reinterpret_cast<HTREEITEM>(SendMessageW(tree, TVM_GETNEXTITEM, which, 0));
}

// Of the widest label of the view's controls; 0 when the layout has none.
int MeasureLabels(IXMLDOMNode* view, HWND window) {
    int width = 0;
    const HDC dc = GetDC(window);
    const IXMLDOMNodeListPtr labels = view->selectNodes(L"./*/@label");
    while (const IXMLDOMNodePtr label = labels->nextNode()) {
        const std::wstring text = label->Gettext().str();
        SIZE size;
        GetTextExtentPoint32W(dc, text.c_str(), static_cast<int>(text.size()), &size);
        width = std::max(width, static_cast<int>(size.cx));
    }
    ReleaseDC(window, dc);
    return width;
}

class CKeepLabelWidth {
public:
    CKeepLabelWidth() = default;
    ~CKeepLabelWidth() { DefaultLabelWidth = before_; }
    CKeepLabelWidth(const CKeepLabelWidth&) = delete;
    CKeepLabelWidth& operator=(const CKeepLabelWidth&) = delete;

private:
    const int before_ = DefaultLabelWidth;
};

}  // namespace

void CLayoutDescriptionParser::Parse(const std::wstring& layout) {
    const auto document = CGlobalUtilities::LoadXml(layout);
    if (!document) return;
    INavigationArea& navigation = *controller_.GetNavigationArea();
    const HWND tree = navigation.GetWindowHandle();
    const NavigationEntry* const selected = navigation.GetEntry(GetItem(tree, TVGN_CARET));
    const bool hasSelection = selected != nullptr;
    const LONG viewId = selected ? selected->viewId : 0;

    const bool hasNewEntries = ParseNavigationArea(document);
    ParseApplicationArea(document);
    if (!hasNewEntries) return;
    const HTREEITEM item = hasSelection ? navigation.FindItemByViewId(viewId) : GetItem(tree, TVGN_ROOT);
    if (item) SelectEntry(tree, item);
}

// Which shows its view. A person who is at work in another window keeps the focus there.
void CLayoutDescriptionParser::SelectEntry(HWND tree, HTREEITEM item) {
    SendMessageW(tree, TVM_SELECTITEM, TVGN_CARET, reinterpret_cast<LPARAM>(item));
    const HWND focus = GetFocus();
    if (focus && GetAncestor(focus, GA_ROOT) != GetAncestor(tree, GA_ROOT)) return;
    if (!controller_.IsNavigationHidden()) {
        SetFocus(tree);
    } else if (IApplicationView* const view = controller_.FindView(controller_.GetActiveViewId())) {
        SetFocus(view->GetWindowHandle());
    }
}

// --- the navigation area ---

bool CLayoutDescriptionParser::ParseNavigationArea(IXMLDOMNode* document) {
    const IXMLDOMNodeListPtr entries = document->selectNodes(L"//NavigationArea/Entry");
    const bool hasEntries = entries->Getlength() > 0;
    if (hasEntries) controller_.GetNavigationArea()->RemoveAllEntries();
    while (const IXMLDOMNodePtr entry = entries->nextNode()) ParseEntry(entry, TVI_ROOT);
    if (CGlobalUtilities::GetNodeValue(document, L"//NavigationArea/@hide") == L"1") {
        controller_.SetNavigationHidden(true);
    }
    return hasEntries;
}

void CLayoutDescriptionParser::ParseEntry(IXMLDOMNode* element, HTREEITEM parent) {
    NavigationEntry* const entry = controller_.GetNavigationArea()->AddEntry(
        ReadId(element, L"./@assignedApplicationViewId"),
        CGlobalUtilities::GetNodeValue(element, L"./@label"), parent, TVI_LAST);
    entry->tag = CGlobalUtilities::GetNodeValue(element, L"./@tag");
    const HTREEITEM item = entry->item;
    const IXMLDOMNodeListPtr children = element->selectNodes(L"./Entry");
    while (const IXMLDOMNodePtr child = children->nextNode()) ParseEntry(child, item);
}

// --- the application area ---

void CLayoutDescriptionParser::ParseApplicationArea(IXMLDOMNode* document) {
    const IXMLDOMNodePtr area = document->selectSingleNode(L"//ApplicationArea");
    if (!area) return;
    const IXMLDOMNodeListPtr elements = area->selectNodes(L"./GenericView");
    while (const IXMLDOMNodePtr element = elements->nextNode()) {
        const LONG viewId = ReadId(element, L"./@viewId");
        auto view = CreateGenericView(element, viewId);
        if (!view) continue;
        controller_.RemoveView(viewId);
        controller_.RegisterView(viewId, std::move(view));
    }
}

WindowPtr<CGenericApplicationView> CLayoutDescriptionParser::CreateGenericView(IXMLDOMNode* element,
                                                                               LONG viewId) {
    auto view = MakeWindowPtr<CGenericApplicationView>();
    view->SetController(&controller_);
    view->SetViewId(viewId);
    if (!view->CreateView(controller_.GetHostWindow())) return nullptr;
    view->SetWindowContextHelpId(static_cast<DWORD>(ReadId(element, L"./@helpContextId")));
    view->SetLayoutManager(CLayoutManagerFactory::CreateLayoutManager(
        CGlobalUtilities::GetNodeValue(element, L"./@layoutManager", L"DummyLayout"), view.get()));

    const CKeepLabelWidth keepLabelWidth;
    if (ReadFlag(element, L"./@autoSizeLables")) {
        const int width = MeasureLabels(element, *view);
        if (width > 0) DefaultLabelWidth = width;
    }
    for (IXMLDOMNodePtr child = element->GetfirstChild(); child; child = child->GetnextSibling()) {
        LogFailures(controller_.GetProgId(), [&] {
            view->AddControl(CFdtControlFactory::CreateControl(child, view.get(), &controller_));
        });
    }
    if (ILayoutManager* const manager = view->GetLayoutManager()) manager->Arrange();
    return view;
}
