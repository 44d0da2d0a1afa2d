#include "ui/framework/areas/NavigationArea.h"

#include <algorithm>
#include <optional>
#include <vector>

#include "platform/system/Number.h"
#include "ui/framework/GlobalUtilities.h"
#include "ui/framework/IUIController.h"
#include "ui/framework/SharedIcons.h"
#include "ui/framework/areas/HelpRequest.h"

namespace {

constexpr struct {
    LONG state;
    int icon;
} stateIcons[] = {
    {ViewState::Normal, SharedIcon::Normal},
    {ViewState::NotAvailable, SharedIcon::NotAvailable},
    {ViewState::Refreshing, SharedIcon::Communication},
    {ViewState::Modified, SharedIcon::Modified},
    {ViewState::Error, SharedIcon::Invalid},
};

// These work on the tree alone: a selection that moves may end the area.

HTREEITEM GetNextItem(HWND tree, UINT what, HTREEITEM item = nullptr) {
    return reinterpret_cast<HTREEITEM>(
        SendMessageW(tree, TVM_GETNEXTITEM, what, reinterpret_cast<LPARAM>(item)));
}

std::vector<HTREEITEM> GetChildren(HWND tree, HTREEITEM item) {
    std::vector<HTREEITEM> children;
    for (HTREEITEM child = GetNextItem(tree, TVGN_CHILD, item); child;
         child = GetNextItem(tree, TVGN_NEXT, child)) {
        children.push_back(child);
    }
    return children;
}

void ExpandBelow(HWND tree, HTREEITEM item, UINT how) {
    for (const HTREEITEM child : GetChildren(tree, item)) {
        SendMessageW(tree, TVM_EXPAND, how, reinterpret_cast<LPARAM>(child));
        ExpandBelow(tree, child, how);
    }
}

std::optional<LONG> ReadNumber(IXMLDOMNode* node, const wchar_t* query) {
    const std::wstring text = CGlobalUtilities::GetNodeValue(node, query);
    const auto number = ParseLong(text);
    if (text.empty() || number.length != text.size() || number.error != NumberError::None) return {};
    return number.value;
}

}  // namespace

HWND CNavigationArea::Create(HWND splitter) {
    CWindowImpl::Create(splitter, {}, nullptr,
                        WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | WS_CLIPCHILDREN | WS_TABSTOP |
                            TVS_HASBUTTONS | TVS_HASLINES | TVS_LINESATROOT | TVS_SHOWSELALWAYS);
    images_.reset(ImageList_Create(16, 16, ILC_COLOR32 | ILC_MASK, 5, 2));
    ResetStateIcons();
    return m_hWnd;
}

BOOL CNavigationArea::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                           LRESULT& result, DWORD) {
    const MessageRouter route(this, window, message, wParam, lParam, result);
    return route.ReflectedNotifyCode(TVN_SELCHANGEDW, &CNavigationArea::OnSelectionChanged) ||
           route.ReflectedNotifyCode(NM_RCLICK, &CNavigationArea::OnRightClick) ||
           route.Message(WM_COMMAND, &CNavigationArea::OnMenuCommand) ||
           route.Message(WM_HELP, &CNavigationArea::OnHelp);
}

// --- the entries ---

// Always gives an entry, if only one that nobody finds: the tree may have been closed while a page was built.
NavigationEntry* CNavigationArea::AddEntry(LONG viewId, const std::wstring& label, HTREEITEM parent,
                                           HTREEITEM after) {
    std::wstring text = label;
    const int image = imageOfState_.GetIndex(ViewState::Normal);
    TVINSERTSTRUCTW insertion{.hParent = parent, .hInsertAfter = after, .item = {}};
    insertion.item.mask = TVIF_TEXT | TVIF_IMAGE | TVIF_SELECTEDIMAGE;
    insertion.item.pszText = text.data();
    insertion.item.iImage = image;
    insertion.item.iSelectedImage = image;
    const auto item =
        reinterpret_cast<HTREEITEM>(SendMessage(TVM_INSERTITEMW, 0, reinterpret_cast<LPARAM>(&insertion)));
    NavigationEntry& entry = entries_[item];
    entry = {.viewId = viewId, .item = item, .tag = {}};
    return &entry;
}

// The selection moves to another item first, which activates its view.
bool CNavigationArea::RemoveEntry(HTREEITEM item) {
    if (GetNextItem(m_hWnd, TVGN_CHILD, item)) return false;
    entries_.erase(item);
    SendMessage(TVM_DELETEITEM, 0, reinterpret_cast<LPARAM>(item));
    return true;
}

void CNavigationArea::RemoveChildEntries(HTREEITEM item) {
    // Once for all: a selection below goes to the item.
    SendMessage(TVM_EXPAND, TVE_COLLAPSE, reinterpret_cast<LPARAM>(item));
    for (const HTREEITEM child : GetChildren(m_hWnd, item)) {
        RemoveChildEntries(child);
        RemoveEntry(child);
    }
}

void CNavigationArea::RemoveAllEntries() {
    entries_.clear();
    SendMessage(TVM_DELETEITEM, 0, reinterpret_cast<LPARAM>(TVI_ROOT));
}

NavigationEntry* CNavigationArea::GetEntry(HTREEITEM item) {
    const auto found = entries_.find(item);
    return item && found != entries_.end() ? &found->second : nullptr;
}

NavigationEntry* CNavigationArea::FindEntryByTag(const std::wstring& tag) {
    for (auto& [item, entry] : entries_) {
        if (entry.tag == tag) return &entry;
    }
    return nullptr;
}

HTREEITEM CNavigationArea::FindItemByViewId(LONG viewId) {
    for (const auto& [item, entry] : entries_) {
        if (entry.viewId == viewId) return item;
    }
    return nullptr;
}

// --- selecting and folding ---

bool CNavigationArea::SelectView(LONG viewId) {
    const HTREEITEM item = FindItemByViewId(viewId);
    if (item) SendMessage(TVM_SELECTITEM, TVGN_CARET, reinterpret_cast<LPARAM>(item));
    return item != nullptr;
}

void CNavigationArea::ExpandAll() {
    ExpandBelow(m_hWnd, TVI_ROOT, TVE_EXPAND);
    SendMessage(TVM_ENSUREVISIBLE, 0, reinterpret_cast<LPARAM>(GetNextItem(m_hWnd, TVGN_CARET)));
}

void CNavigationArea::CollapseAll() {
    ExpandBelow(m_hWnd, TVI_ROOT, TVE_COLLAPSE);
}

LRESULT CNavigationArea::OnSelectionChanged(int, NMHDR* header, BOOL&) {
    const NavigationEntry* entry = GetEntry(reinterpret_cast<NMTREEVIEWW*>(header)->itemNew.hItem);
    if (entry && controller_) controller_->ActivateView(entry->viewId);
    return 0;
}

LRESULT CNavigationArea::OnRightClick(int, NMHDR*, BOOL&) {
    const DWORD position = GetMessagePos();
    const POINT screen{GET_X_LPARAM(position), GET_Y_LPARAM(position)};
    TVHITTESTINFO hit{.pt = screen};
    ScreenToClient(&hit.pt);
    const HWND tree = m_hWnd;
    if (SendMessage(TVM_HITTEST, 0, reinterpret_cast<LPARAM>(&hit)))
        SendMessage(TVM_SELECTITEM, TVGN_CARET, reinterpret_cast<LPARAM>(hit.hItem));
    if (::IsWindow(tree) && popupHandler_) popupHandler_->Show(screen, tree);
    return 0;
}

LRESULT CNavigationArea::OnMenuCommand(UINT, WPARAM wParam, LPARAM, BOOL&) {
    if (popupHandler_) popupHandler_->OnCommand(LOWORD(wParam));
    return 0;
}

LRESULT CNavigationArea::OnHelp(UINT, WPARAM, LPARAM lParam, BOOL&) {
    ForwardHelpRequest(controller_, *reinterpret_cast<const HELPINFO*>(lParam));
    return TRUE;
}

void CNavigationArea::SetPopupHandler(std::unique_ptr<CPopupHandler> handler) {
    popupHandler_ = std::move(handler);
}

// --- the states ---

void CNavigationArea::SetStateIconMode(LONG mode) {
    if (mode == mode_) return;
    mode_ = mode;
    const bool showsStates = mode == StateIconMode::FromOutside || mode == StateIconMode::FromViews;
    SendMessage(TVM_SETIMAGELIST, 0, reinterpret_cast<LPARAM>(showsStates ? images_.get() : nullptr));
    if (mode == StateIconMode::FromViews) {
        ComputeState(TVI_ROOT);
    } else {
        for (const auto& [item, entry] : entries_) ShowImageOf(ViewState::Normal, item);
    }
}

// All trees, since entries in several of them may open the view.
void CNavigationArea::RefreshViewState(LONG) {
    if (mode_ == StateIconMode::FromViews) ComputeState(TVI_ROOT);
}

// Of the item's view and all below it.
LONG CNavigationArea::ComputeState(HTREEITEM item) {
    NavigationEntry* const entry = GetEntry(item);
    IApplicationView* const view = entry && controller_ ? controller_->FindView(entry->viewId) : nullptr;
    LONG state = view ? view->GetViewState() : ViewState::Normal;
    for (const HTREEITEM child : GetChildren(m_hWnd, item)) state = std::max(state, ComputeState(child));
    if (entry) {
        entry->state = state;
        ShowImageOf(state, item);
    }
    return state;
}

void CNavigationArea::ApplyViewStates(const std::wstring& document) {
    const IXMLDOMDocument2Ptr states = CGlobalUtilities::LoadXml(document);
    if (mode_ != StateIconMode::FromOutside || !states) return;
    const IXMLDOMNodeListPtr views = states->selectNodes(L"//ApplicationView");
    while (const IXMLDOMNodePtr view = views->nextNode()) {
        const auto viewId = ReadNumber(view, L"./@viewID");
        const auto state = ReadNumber(view, L"./@state");
        if (!viewId || !state) continue;
        for (auto& [item, entry] : entries_) {
            if (entry.viewId != *viewId) continue;
            entry.state = *state;
            ShowImageOf(*state, item);
        }
    }
}

LONG CNavigationArea::GetOverallState() {
    LONG worst = ViewState::Normal;
    for (const HTREEITEM item : GetChildren(m_hWnd, TVI_ROOT)) {
        if (const NavigationEntry* entry = GetEntry(item)) worst = std::max(worst, entry->state);
    }
    return worst;
}

void CNavigationArea::ResetStateIcons() {
    ImageList_RemoveAll(images_.get());
    imageOfState_.Clear();
    for (const auto& [state, icon] : stateIcons) SetStateIcon(state, icon);
}

// The first image stands for every state without one, so the normal state has it.
void CNavigationArea::SetStateIcon(LONG state, int iconId) {
    const bool replaces = state == ViewState::Normal && ImageList_GetImageCount(images_.get()) > 0;
    const int index = ImageList_ReplaceIcon(images_.get(), replaces ? 0 : -1, CSharedIcons::GetIcon(iconId));
    imageOfState_.SetMapping(state, index);
}

void CNavigationArea::ShowImageOf(LONG state, HTREEITEM item) {
    TVITEMW values{.mask = TVIF_IMAGE | TVIF_SELECTEDIMAGE, .hItem = item};
    values.iImage = values.iSelectedImage = imageOfState_.GetIndex(state);
    SendMessage(TVM_SETITEMW, 0, reinterpret_cast<LPARAM>(&values));
}
