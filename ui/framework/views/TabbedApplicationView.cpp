#include "ui/framework/views/TabbedApplicationView.h"

#include <algorithm>

#include "ui/framework/UIEvents.h"

BOOL CTabbedApplicationViewBase::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                                      LRESULT& result, DWORD map) {
    const MessageRouter route(this, window, message, wParam, lParam, result);
    return route.Message(WM_INITDIALOG, &CTabbedApplicationViewBase::OnInitDialog) ||
           route.Message(WM_SIZE, &CTabbedApplicationViewBase::OnSize) ||
           CViewDialog::ProcessWindowMessage(window, message, wParam, lParam, result, map);
}

LRESULT CTabbedApplicationViewBase::OnInitDialog(UINT, WPARAM, LPARAM, BOOL&) {
    RECT client;
    GetClientRect(&client);
    tabs_.Create(m_hWnd, client, nullptr, WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | WS_TABSTOP);
    return FALSE;
}

LRESULT CTabbedApplicationViewBase::OnSize(UINT, WPARAM, LPARAM size, BOOL&) {
    tabs_.MoveWindow(0, 0, LOWORD(size), HIWORD(size));
    return 0;
}

bool CTabbedApplicationViewBase::AddPage(const std::wstring& label, WindowPtr<IApplicationView> page) {
    return tabs_.AddPage(label, std::move(page));
}

void CTabbedApplicationViewBase::OnTabChanged(IApplicationView* shown, IApplicationView* hidden) {
    if (hidden) hidden->OnDeactivate();
    if (!shown) return;
    shown->OnActivate();
    CViewActivatedEvent event(shown->GetViewId());
    controller_->FireEvent(event);
}

void CTabbedApplicationViewBase::OnActivate() {
    isActive_ = true;
    OnTabChanged(tabs_.GetCurrentPage(), nullptr);
}

void CTabbedApplicationViewBase::OnDeactivate() {
    isActive_ = false;
    OnTabChanged(nullptr, tabs_.GetCurrentPage());
}

void CTabbedApplicationViewBase::OnUpdateUI(LONG kind, const std::wstring& payload) {
    if (IApplicationView* const page = tabs_.GetCurrentPage()) page->OnUpdateUI(kind, payload);
}

std::wstring CTabbedApplicationViewBase::GetControlList() {
    IApplicationView* const page = tabs_.GetCurrentPage();
    return page ? page->GetControlList() : L"";
}

void CTabbedApplicationViewBase::UpdateFromControlData(const std::wstring& document) {
    if (IApplicationView* const page = tabs_.GetCurrentPage()) page->UpdateFromControlData(document);
}

void CTabbedApplicationViewBase::RefreshControls() {
    for (int i = 0; i < tabs_.GetPageCount(); ++i) tabs_.GetPage(i)->RefreshControls();
}

LONG CTabbedApplicationViewBase::GetViewState() {
    LONG worst = ViewState::Normal;
    for (int i = 0; i < tabs_.GetPageCount(); ++i) worst = std::max(worst, tabs_.GetPage(i)->GetViewState());
    return worst;
}
