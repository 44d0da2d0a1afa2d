#include "ui/framework/model/MethodProxy.h"

#include <utility>

#include "interfaces/UINotifications.h"
#include "platform/window/Input.h"
#include "ui/framework/GlobalUtilities.h"
#include "ui/framework/IActionArea.h"
#include "ui/framework/INavigationArea.h"

namespace {

// The level that the user has while a page waits for an answer, and while none does.
constexpr wchar_t answeringLevel[] = L"PlanningEngineer";
constexpr wchar_t waitingLevel[] = L"observer";

// The edit model's own buttons.
bool IsOwnersAction(LONG id) {
    return id == 100 || id == 200 || id == 300 || id == 10 || id == 11;
}

}  // namespace

void CMethodProxy::Init(IUIController* controller, const IMethodInteractionPtr& dtm,
                        IInternalUpdateUI* owner) {
    controller_ = controller;
    methods_ = dtm;
    owner_ = owner;
}

void CMethodProxy::Release() {
    const IMethodInteractionPtr methods = std::exchange(methods_, nullptr);
    if (std::exchange(running_, false)) Cancel(methods);
}

// --- the run ---

bool CMethodProxy::StartMethod(const std::wstring& method) {
    if (running_) return false;
    VARIANT_BOOL accepted = VARIANT_FALSE;
    _com_util_CheckError(
        methods_->QueueMethodRequest(_bstr_t(requester_).GetBSTR(), _bstr_t(method).GetBSTR(), &accepted));
    if (accepted != VARIANT_TRUE) return false;
    Lock();
    controller_->ActivateView(0);
    return true;
}

void CMethodProxy::BeginEditSession() {
    if (running_) return;
    editSession_ = true;
    Lock();
}

void CMethodProxy::CancelMethod() {
    Cancel(methods_);
}

void CMethodProxy::Cancel(const IMethodInteractionPtr& methods) {
    VARIANT_BOOL done = VARIANT_FALSE;
    _com_util_CheckError(methods->CancelMethod(_bstr_t(L"").GetBSTR(), &done));
}

void CMethodProxy::Lock() {
    running_ = true;
    savedViewId_ = controller_->GetActiveViewId();
    savedUserLevel_ = controller_->GetUserLevel();
    EnableFrame(false);
}

void CMethodProxy::EnableFrame(bool enable) {
    if (INavigationArea* const navigation = controller_->GetNavigationArea()) navigation->Enable(enable);
    if (IActionArea* const actions = controller_->GetActionArea()) actions->EnableAll(enable);
    controller_->SetToolbarHidden(!enable);
}

void CMethodProxy::End() {
    running_ = false;
    editSession_ = false;
    layout_.clear();
    EnableFrame(true);
    controller_->SetUserLevel(savedUserLevel_);
    // Before the refresh, which is for the view that is shown.
    controller_->ActivateView(savedViewId_);
    if (const auto kind = std::exchange(pendingRefresh_, std::nullopt)) owner_->OnUpdateUI(*kind, {});
    FocusView(savedViewId_);
}

// --- what the DTM tells ---

bool CMethodProxy::OnUpdateUI(LONG kind, const std::wstring& payload) {
    switch (kind) {
        case UI_NOTIFY_VALUE_STORED: return running_;
        case UI_NOTIFY_REFRESH:
            if (running_ && !pendingRefresh_) pendingRefresh_ = kind;
            return running_;
        case UI_NOTIFY_VALUE_CHANGED:
            if (running_) pendingRefresh_ = kind;
            return running_;
        case UI_NOTIFY_METHOD_PAGE:
            if (running_ && !editSession_) ShowPage(payload);
            return true;
        case UI_NOTIFY_METHOD_END:
            if (running_ && !editSession_) End();
            return true;
        case UI_NOTIFY_EDIT_ACTION:
            if (editSession_) ShowPage(payload);
            return true;
        case UI_NOTIFY_DISCONNECT_ACTION:
            if (editSession_) End();
            return true;
        default: return false;
    }
}

void CMethodProxy::ShowPage(const std::wstring& document) {
    const IXMLDOMDocument2Ptr page = CGlobalUtilities::LoadXml(document);
    if (!page) return;
    controller_->SetUserLevel(answeringLevel);
    CGlobalUtilities::SetNodeValue(page, L"//@viewId", std::to_wstring(METHOD_VIEW_ID));
    const std::wstring text = page->Getxml().str();
    const IXMLDOMNodePtr layout = page->selectSingleNode(L"//UILayoutDescription");
    const std::wstring layoutText = layout ? layout->Getxml().str() : L"";
    if (std::exchange(layout_, layoutText) == layoutText) {
        // It only tells new values. What the user has entered stays, and where the focus is.
        controller_->SetViewState(METHOD_VIEW_ID, text);
        return;
    }
    page_ = page;
    controller_->ApplyLayoutDescription(text);
    controller_->SetViewState(METHOD_VIEW_ID, text);
    controller_->ActivateView(METHOD_VIEW_ID);
    FocusView(METHOD_VIEW_ID);
}

void CMethodProxy::FocusView(LONG viewId) {
    if (IApplicationView* const view = controller_->FindView(viewId)) SetFocus(view->GetWindowHandle());
}

// --- what the user does on the page ---

bool CMethodProxy::OnEvent(CUIEventBase& event) {
    if (const auto value = dynamic_cast<CValueEvent*>(&event)) {
        if (value->viewId != METHOD_VIEW_ID) return false;
        if (const auto text = value->GetValidValue()) SetResponse(value->tag, *text);
        return true;
    }
    if (const auto activated = dynamic_cast<CViewActivatedEvent*>(&event)) {
        return activated->viewId == METHOD_VIEW_ID;
    }
    const auto action = dynamic_cast<CActionEvent*>(&event);
    if (!action || IsOwnersAction(action->actionId)) return false;
    if (!page_ || controller_->GetActiveViewId() != METHOD_VIEW_ID) return false;
    Answer(action->tag);
    return true;
}

void CMethodProxy::SetResponse(const std::wstring& tag, const std::wstring& value) {
    const IXMLDOMNodeListPtr values = page_->selectNodes(L"//Value[@tag]");
    while (const IXMLDOMNodePtr node = values->nextNode()) {
        if (CGlobalUtilities::GetNodeValue(node, L"./@tag") != tag) continue;
        CGlobalUtilities::SetNodeValue(node, L"./@value", value);
        return;
    }
}

void CMethodProxy::Answer(const std::wstring& clicked) {
    CGlobalUtilities::SetNodeValue(page_, L"//@clicked", clicked);
    VARIANT_BOOL done = VARIANT_FALSE;
    _com_util_CheckError(methods_->SendMethodAnswer(_bstr_t(page_->Getxml()).GetBSTR(), &done));
    if (done != VARIANT_TRUE) return;
    // Nothing can be pressed until the next page comes.
    layout_.clear();
    controller_->SetUserLevel(waitingLevel);
}

bool CMethodProxy::HasButtons() const {
    return page_ && page_->selectSingleNode(L"//FdtButtonControl");
}

void CMethodProxy::EnableOk(bool enable) {
    controller_->SetViewState(METHOD_VIEW_ID, enable ? L"<ControlData tag='ok' enabled='1'/>"
                                                     : L"<ControlData tag='ok' enabled='0'/>");
}
