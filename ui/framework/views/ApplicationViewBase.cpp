#include "ui/framework/views/ApplicationViewBase.h"

#include <algorithm>

#include "dtm/runtime/Conversions.h"
#include "ui/framework/GlobalUtilities.h"
#include "ui/framework/UIMessages.h"

CApplicationViewBase::CApplicationViewBase(int dialogId)
    : CViewDialog(dialogId), CScrollImpl(*static_cast<CWindow*>(this)) {}

CApplicationViewBase::~CApplicationViewBase() = default;

void CApplicationViewBase::End() {
    // Their popups belong to the controller, which may be gone when the last message of the window returns.
    for (const auto& [id, control] : controls_) {
        if (control->NeedsViewBinding()) control->Destroy();
    }
    CViewDialog::End();
}

// --- the window ---

BOOL CApplicationViewBase::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                                LRESULT& result, DWORD map) {
    const MessageRouter route(this, window, message, wParam, lParam, result);
    return route.Message(WM_INITDIALOG, &CApplicationViewBase::OnInitDialogMessage) ||
           route.Message(WM_SCROLL_INTO_VIEW, &CApplicationViewBase::OnScrollIntoView) ||
           CViewDialog::ProcessWindowMessage(window, message, wParam, lParam, result, map) ||
           CScrollImpl::ProcessWindowMessage(window, message, wParam, lParam, result, map);
}

LRESULT CApplicationViewBase::OnInitDialogMessage(UINT, WPARAM, LPARAM parameter, BOOL&) {
    toolTips_.Create(m_hWnd);
    OnInitDialog(parameter);
    return FALSE;  // the controller gives the focus
}

LRESULT CApplicationViewBase::OnScrollIntoView(UINT, WPARAM child, LPARAM, BOOL&) {
    RECT place;
    ::GetWindowRect(reinterpret_cast<HWND>(child), &place);
    ScreenToClient(&place);
    RECT client;
    GetClientRect(&client);
    POINT offset = CScrollImpl::GetScrollOffset();
    if (place.left < 0 || place.right > client.right) offset.x += place.right - client.right;
    if (place.top < 0 || place.bottom > client.bottom) offset.y += place.bottom - client.bottom;
    SetScrollOffset(offset);
    return 0;
}

bool CApplicationViewBase::GetScrollOffset(POINT* offset) {
    *offset = CScrollImpl::GetScrollOffset();
    return true;
}

void CApplicationViewBase::SetScrollOffset(POINT offset) {
    CScrollImpl::SetScrollOffset(offset.x, offset.y);
}

void CApplicationViewBase::SetScrollSize(SIZE size) {
    CScrollImpl::SetScrollSize(size.cx, size.cy);
}

void CApplicationViewBase::KeepRoomForDialog() {
    RECT place{};
    GetWindowRect(&place);
    SetScrollSize({place.right - place.left, place.bottom - place.top});
}

void CApplicationViewBase::SetCaption(int id, const wchar_t* key) {
    ::SetWindowTextW(GetDlgItem(id), Translate(key).c_str());
}

// --- while the view is shown ---

void CApplicationViewBase::OnActivate() {
    if (isActive_) return;
    for (const auto& [id, control] : controls_) {
        if (!control->NeedsViewBinding()) continue;
        control->SetView(this);
        control->Initialize();
    }
    isActive_ = true;
    toolTips_.Show();
}

void CApplicationViewBase::OnDeactivate() {
    isActive_ = false;
    toolTips_.Hide();
}

void CApplicationViewBase::PropagateHostWindow() {
    for (const auto& [id, control] : controls_) {
        if (control->NeedsViewBinding()) control->SetHostWindow(controller_->GetHostWindow());
    }
}

// --- the controls ---

void CApplicationViewBase::AddControl(std::unique_ptr<IFdtControl> control) {
    if (!control) return;
    std::unique_ptr<IFdtControl>& place = controls_[control->GetControlId()];
    if (place) {
        control->Destroy();
        return;
    }
    place = std::move(control);
    place->SetViewId(GetViewId());
    if (layoutManager_) layoutManager_->AddItem(place.get());
}

void CApplicationViewBase::SetLayoutManager(std::unique_ptr<ILayoutManager> manager) {
    layoutManager_ = std::move(manager);
}

std::wstring CApplicationViewBase::GetControlList() {
    const auto document = CGlobalUtilities::LoadXml(L"<ListOfControls/>");
    const IXMLDOMElementPtr list = document->GetdocumentElement();
    list->setAttribute(L"id", CConversions::to_string(static_cast<ULONG>(GetViewId())).c_str());
    for (const auto& [id, control] : controls_) {
        const IXMLDOMElementPtr element = document->createElement(L"Control");
        element->setAttribute(L"tag", control->GetTag().c_str());
        list->appendChild(element);
    }
    return document->Getxml().str();
}

void CApplicationViewBase::UpdateFromControlData(const std::wstring& text) {
    const auto document = CGlobalUtilities::LoadXml(text);
    if (!document) return;
    std::map<std::wstring, IXMLDOMNodePtr> values;  // by tag; the first one counts
    const IXMLDOMNodeListPtr nodes = document->selectNodes(L"//ControlData[@tag]");
    while (const IXMLDOMNodePtr node = nodes->nextNode()) {
        values.emplace(CGlobalUtilities::GetNodeValue(node, L"./@tag"), node);
    }
    for (const auto& [id, control] : controls_) {
        const auto value = values.find(control->GetTag());
        if (value != values.end()) control->UpdateFromXml(value->second);
    }
}

void CApplicationViewBase::RefreshControls() {
    for (const auto& [id, control] : controls_) control->UpdateReadOnly();
}

void CApplicationViewBase::UpdateViewState(ULONG) {
    if (!controller_) return;
    LONG worst = ControlState::Normal;
    for (const auto& [id, control] : controls_) {
        // A wrong value of the DTM has its mark, and keeps nobody from applying others.
        if (control->GetState() == ControlState::Error && !control->HasWrongInput()) continue;
        worst = std::max(worst, control->GetState());
    }

    static constexpr LONG states[] = {ViewState::Normal, ViewState::Modified, ViewState::Refreshing,
                                      ViewState::NotAvailable, ViewState::Error};  // by ControlState
    if (std::exchange(viewState_, states[worst]) == states[worst]) return;
    controller_->ActivateNavigationEntry(GetViewId());
}
