#include "ui/framework/model/ConsistencyUploaderProxy.h"

#include <utility>

#include "dtm/runtime/FdtEnumerations.h"
#include "interfaces/UINotifications.h"
#include "ui/framework/GlobalUtilities.h"
#include "ui/framework/model/EditSession.h"
#include "ui/framework/views/ConsistencyView.h"

void CConsistencyUploaderProxy::Init(IUIController* controller, IParameterAccess* dtm,
                                     std::function<void()> showPages) {
    controller_ = controller;
    dtm_ = dtm;
    showPages_ = std::move(showPages);
}

void CConsistencyUploaderProxy::Release() {
    const State state = std::exchange(state_, State::Idle);
    const IParameterAccessPtr dtm = std::exchange(dtm_, nullptr);
    if (state == State::Running) {
        ManageEditSession(dtm, DataSet::Online, EditSession::End, L"CancelConsistencyUpload");
    }
}

void CConsistencyUploaderProxy::RequestChecks() {
    if (!dtm_ || !ManageEditSession(dtm_, DataSet::Online, EditSession::Begin)) return;
    Begin();
    ShowProgress(L"ONLINE_CONSISTENCY_LOADING");
}

bool CConsistencyUploaderProxy::OnConsistencyUploadEvent(LONG kind, const std::wstring& payload) {
    if (!dtm_) return false;
    switch (kind) {
        case UI_NOTIFY_REFRESH:
        case UI_NOTIFY_VALUE_CHANGED:
            // The pages come back with what has changed.
            return !IsIdle();
        case UI_NOTIFY_IDENTITY_CHECK_START:
            Begin();
            state_ = State::Running;
            ShowProgress(L"ONLINE_CHECKING_IDENTITY_START", 0);
            return true;
        case UI_NOTIFY_IDENTITY_CHECK_END:
            ShowProgress(L"ONLINE_CHECKING_IDENTITY_END", 100);
            Finish();
            return true;
        case UI_NOTIFY_CONSISTENCY_START:
            Begin();
            ShowProgress(L"ONLINE_CONSISTENCY_START", 0);
            return true;
        case UI_NOTIFY_CONSISTENCY_PROGRESS:
            state_ = State::Running;
            ShowProgress(L"ONLINE_CONSISTENCY_INPROGRESS",
                         static_cast<int>(CGlobalUtilities::ToULong(payload)));
            return true;
        case UI_NOTIFY_CONSISTENCY_RESULT: OnResult(payload); return true;
        default: return false;
    }
}

void CConsistencyUploaderProxy::OnResult(const std::wstring& result) {
    state_ = State::Started;
    if (result == L"success") ShowProgress(L"ONLINE_CONSISTENCY_SUCCESS");
    if (result == L"error") {
        ShowProgress(L"ONLINE_CONSISTENCY_FAILURE");
        try {
            TellFailure();
        } catch (...) {
            Finish();
            throw;
        }
    }
    Finish();
}

void CConsistencyUploaderProxy::TellFailure() {
    ITextResource* const texts = controller_->GetTextResource();
    const _bstr_t title(texts->Translate(L"ONLINEUI_MSGBOX_TITLE"));
    const std::wstring message = texts->Translate(L"ERROR_CREATING_ONLINE_CONSISTENCY");
    _com_util_CheckError(IUserInteractionPtr(dtm_)->ShowUserMessage(MessageType::Exclamation, title.GetBSTR(),
                                                                    _bstr_t(message).GetBSTR()));
    ManageEditSession(dtm_, DataSet::Online, EditSession::Report, message);
}

void CConsistencyUploaderProxy::Begin() {
    if (!IsIdle()) return;
    state_ = State::Started;
    controller_->SetNavigationHidden(true);
    controller_->ActivateView(CONSISTENCY_VIEW_ID);
}

void CConsistencyUploaderProxy::Finish() {
    state_ = State::Idle;
    showPages_();
}

void CConsistencyUploaderProxy::ShowProgress(const wchar_t* textKey, std::optional<int> percent) {
    // First, since the DTM is asked for it, and the view may go meanwhile.
    const std::wstring text = controller_->GetTextResource()->Translate(textKey);
    const auto view = dynamic_cast<CConsistencyView*>(controller_->FindView(CONSISTENCY_VIEW_ID));
    if (!view) return;
    view->SetStatusText(text);
    if (percent) view->SetProgress(*percent);
}
