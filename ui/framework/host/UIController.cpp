#include "ui/framework/host/UIController.h"

#include <algorithm>

#include "dtm/runtime/CatchLadder.h"
#include "platform/window/Input.h"
#include "ui/framework/FailureText.h"
#include "ui/framework/GlobalUtilities.h"
#include "ui/framework/IUIEditModel.h"
#include "ui/framework/UIEvents.h"
#include "ui/framework/host/FrameWindows.h"
#include "ui/framework/host/KeyboardHook.h"
#include "ui/framework/views/LayoutDescriptionParser.h"

namespace {

bool HasFocus(HWND window) {
    const HWND focus = GetFocus();
    return focus && (focus == window || IsChild(window, focus));
}

template <class Objects>
auto* FindIn(const Objects& objects, LONG id) {
    const auto found = objects.find(id);
    return found == objects.end() ? nullptr : found->second.get();
}

template <class Objects>
std::vector<LONG> IdsOf(const Objects& objects) {
    std::vector<LONG> ids;
    for (const auto& [id, object] : objects) ids.push_back(id);
    return ids;
}

// Calls `work` with each object. It may remove any of them.
template <class Objects, class Work>
void ForEach(const Objects& objects, const Work& work) {
    for (const LONG id : IdsOf(objects)) {
        if (auto* const object = FindIn(objects, id)) work(*object);
    }
}

}  // namespace

// --- being busy ---

void CUIController::EnterBusy() {
    if (depth_++ == 0) control_ = owner_.GetControl();
}

void CUIController::LeaveBusy() {
    if (--depth_ > 0) return;
    const IUnknownPtr control = std::move(control_);  // may be its last reference
    owner_.OnIdle();
}

bool CUIController::Try(const std::function<void()>& work) {
    const CBusyGuard busy(*this);
    try {
        work();
        return true;
    } catch (...) {
        ShowFailure(GetFailureText());
        return false;
    }
}

void CUIController::ShowFailure(const std::wstring& reason) {
    failure_ = reason;
    if (windows_) windows_->statusArea.SetMessageText(reason);
}

void CUIController::TakeBackFailure() {
    const std::wstring reason = std::exchange(failure_, {});
    if (windows_ && !reason.empty() && windows_->statusArea.GetMessageText() == reason) {
        windows_->statusArea.SetMessageText({});
    }
}

// --- events and notifications ---

bool CUIController::FireEvent(CUIEventBase& event) {
    const CBusyGuard busy(*this);
    TakeBackFailure();
    return Dispatch(event);
}

bool CUIController::Dispatch(CUIEventBase& event) {
    bool handled = false;
    try {
        handled = editModel_ && editModel_->HandleEvent(event);
    } catch (...) {
        event.SetError(GetFailureText());
    }
    if (event.failed) ShowFailure(event.message);
    return handled;
}

void CUIController::ForwardToModel(LONG viewId, DWORD helpContextId) {
    Try([&] {
        if (editModel_) editModel_->OnHelpRequest(viewId, helpContextId);
    });
}

void CUIController::ActivateNavigationEntry(LONG viewId) {
    Try([&] {
        if (windows_) windows_->navigationArea.RefreshViewState(viewId);
        if (editModel_) editModel_->OnViewStateChanged(viewId);
    });
}

bool CUIController::OnDtmNotification(LONG kind, const std::wstring& payload) {
    const CBusyGuard busy(*this);
    const IXMLDOMDocument2Ptr info = kind == UI_NOTIFY_DTMINFO ? CGlobalUtilities::LoadXml(payload) : nullptr;
    if (info) {
        const std::wstring enabled = CGlobalUtilities::GetNodeValue(info, L"//@isPrivateDialogEnabled");
        if (!enabled.empty()) SetPrivateDialogEnabled(enabled == L"1");
        const std::wstring level = CGlobalUtilities::GetNodeValue(info, L"//@userLevel");
        if (!level.empty()) SetUserLevel(level);
    }

    if (windows_) windows_->actionArea.OnUpdateUI(kind, payload);
    // What it throws keeps nobody else from hearing it.
    const bool isDone = Try([&] {
        if (editModel_) editModel_->OnUpdateUI(kind, payload);
    });
    if (windows_) {
        windows_->identificationArea.OnUpdateUI(kind, payload);
        windows_->statusArea.OnUpdateUI(kind, payload);
        windows_->toolbarArea.OnUpdateUI(kind, payload);
    }
    if (notifyAllViews_) {
        ForEach(views_, [&](IApplicationView& view) { view.OnUpdateUI(kind, payload); });
    } else if (IApplicationView* const view = FindView(activeViewId_)) {
        view->OnUpdateUI(kind, payload);
    }
    ForEach(popups_, [&](IPopup& popup) { popup.OnUpdateUI(kind, payload); });
    return isDone;
}

// --- views and popups ---

HWND CUIController::GetHostWindow() {
    return windows_ ? windows_->splitter.m_hWnd : nullptr;
}

bool CUIController::RegisterView(LONG viewId, WindowPtr<IApplicationView> view) {
    return view && views_.try_emplace(viewId, std::move(view)).second;
}

IApplicationView* CUIController::FindView(LONG viewId) {
    return FindIn(views_, viewId);
}

void CUIController::RemoveView(LONG viewId) {
    // It is in the map no more when its fields send what is typed in them.
    const auto removed = views_.extract(viewId);
    if (!removed) return;
    const bool hadFocus = HasFocus(removed.mapped()->GetWindowHandle());
    const bool wasMarked = removed.mapped()->GetViewState() != ViewState::Normal;
    removed.mapped()->PropagateHostWindow();
    removed.mapped().reset();
    if (hadFocus) focusAfterView_ = GetFocus();
    if (wasMarked) ActivateNavigationEntry(viewId);  // its entry would keep the mark
}

void CUIController::RemoveAllViews() {
    for (const LONG viewId : IdsOf(views_)) RemoveView(viewId);
}

void CUIController::ActivateView(LONG viewId) {
    if (!windows_) return;
    Try([&] {
        TakeBackFailure();
        if (!FindView(viewId)) {
            CViewRequestEvent request(viewId);
            Dispatch(request);
        }
        IApplicationView* const requested = FindView(viewId);
        const HWND window = requested ? requested->GetWindowHandle() : nullptr;
        if (!IsWindow(window)) return;

        const bool takesFocus = HasFocus(windows_->splitter.GetSplitterPane(SPLIT_PANE_RIGHT)) ||
                                (focusAfterView_ && focusAfterView_ == GetFocus());
        focusAfterView_.reset();
        LeaveShownView(window);
        IApplicationView* const view = FindView(viewId);
        if (!view || view->GetWindowHandle() != window) return;  // what the other one has sent has ended it

        windows_->splitter.SetSplitterPane(SPLIT_PANE_RIGHT, window);
        ShowWindow(window, SW_SHOW);
        KeyboardHook::RegisterWindow(windows_, KeyboardHook::View, window);
        activeViewId_ = viewId;
        view->OnActivate();
        if (takesFocus && !HasFocus(window)) SetFocus(window);
        CViewActivatedEvent activated(viewId);
        Dispatch(activated);
    });
}

// The next one may be the one that is shown: it is told, but stays as it is, since a window that is hidden
// loses the focus.
void CUIController::LeaveShownView(HWND next) {
    const auto getShown = [this] { return windows_->splitter.GetSplitterPane(SPLIT_PANE_RIGHT); };
    // What a field sends when it is hidden may show yet another view.
    for (HWND left = nullptr, shown = getShown(); shown != left && IsWindow(shown); shown = getShown()) {
        left = shown;
        const auto found = std::ranges::find_if(
            views_, [&](const auto& view) { return view.second->GetWindowHandle() == shown; });
        if (found != views_.end()) found->second->OnDeactivate();
        if (shown != next) ShowWindow(shown, SW_HIDE);
    }
}

void CUIController::SetViewState(LONG viewId, const std::wstring& viewData) {
    if (IApplicationView* const view = FindView(viewId)) view->UpdateFromControlData(viewData);
}

void CUIController::RefreshAllViews() {
    ForEach(views_, [](IApplicationView& view) { view.RefreshControls(); });
}

bool CUIController::RegisterPopup(LONG popupId, WindowPtr<IPopup> popup) {
    return popup && popups_.try_emplace(popupId, std::move(popup)).second;
}

IPopup* CUIController::FindPopup(LONG popupId) {
    return FindIn(popups_, popupId);
}

void CUIController::CloseAll() {
    const CBusyGuard busy(*this);
    for (const LONG popupId : IdsOf(popups_)) {
        const auto popup = popups_.extract(popupId);
        LogFailures(progId_, [&] {
            if (popup && popup.mapped()->IsVisible()) popup.mapped()->Close();
        });
    }
    ForEach(views_, [this](IApplicationView& view) {
        LogFailures(progId_, [&] {
            if (view.IsActive()) view.OnDeactivate();
        });
    });
    RemoveAllViews();
    editModel_ = nullptr;
}

void CUIController::ApplyLayoutDescription(const std::wstring& layout) {
    if (windows_ && !layout.empty()) CLayoutDescriptionParser(*this).Parse(layout);
}

// --- the areas ---

IIdentificationArea* CUIController::GetIdentificationArea() {
    return windows_ ? &windows_->identificationArea : nullptr;
}
IActionArea* CUIController::GetActionArea() {
    return windows_ ? &windows_->actionArea : nullptr;
}
IStatusArea* CUIController::GetStatusArea() {
    return windows_ ? &windows_->statusArea : nullptr;
}
IToolbarArea* CUIController::GetToolbarArea() {
    return windows_ ? &windows_->toolbarArea : nullptr;
}
INavigationArea* CUIController::GetNavigationArea() {
    return windows_ ? &windows_->navigationArea : nullptr;
}

void CUIController::SetActionAreaHidden(bool hidden) {
    if (!windows_) return;
    windows_->actionArea.ShowWindow(hidden ? SW_HIDE : SW_SHOW);
    windows_->actionArea.SetVisible(!hidden);
    RequestArrange();
}

void CUIController::SetToolbarHidden(bool hidden) {
    if (!windows_) return;
    windows_->toolbarArea.SetVisible(!hidden);
    RequestArrange();
}

void CUIController::RequestArrange() {
    PostMessageW(windows_->splitter.GetParent(), WM_SIZE, 0, 0);
}

void CUIController::SetNavigationHidden(bool hidden) {
    if (windows_ && editModel_)
        windows_->splitter.SetSinglePaneMode(hidden ? SPLIT_PANE_RIGHT : SPLIT_PANE_NONE);
}

bool CUIController::IsNavigationHidden() {
    return windows_ && windows_->splitter.GetSinglePaneMode() == SPLIT_PANE_RIGHT;
}

int CUIController::GetNavigationWidth(int width) const {
    return navigationRatio_ == 0 ? navigationWidth_ : static_cast<int>(navigationRatio_ * width);
}

// --- rights ---

bool CUIController::IsEditAllowed() {
    return !editModel_ || editModel_->IsEditAllowed();
}

void CUIController::SetUserLevel(const std::wstring& level) {
    if (std::exchange(userLevel_, level) != level) RefreshAllViews();
}
