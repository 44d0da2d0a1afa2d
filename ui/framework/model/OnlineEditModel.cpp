#include "ui/framework/model/OnlineEditModel.h"

#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/Conversions.h"
#include "ui/framework/GlobalUtilities.h"
#include "ui/framework/IActionArea.h"
#include "ui/framework/INavigationArea.h"
#include "ui/framework/IStatusArea.h"
#include "ui/framework/IToolbarArea.h"
#include "ui/framework/UIMessages.h"
#include "ui/framework/model/EditSession.h"
#include "ui/framework/views/ConsistencyView.h"

namespace {

constexpr wchar_t pictureItem[] = L"DeviceImagePathOnline";

constexpr LONG printedFunction = 3;

}  // namespace

void COnlineEditModel::Start() {
    GetController()->SetNavigationRatio(0.25);
    AddView(CONSISTENCY_VIEW_ID, MakeWindowPtr<CConsistencyView>());
    consistency_.Init(GetController(), GetParameterAccess(), [this] { ApplyBuiltInLayout(); });
    ApplyBuiltInLayout();
    if (AreChecksNeeded()) consistency_.RequestChecks();
}

void COnlineEditModel::ReleaseDtm() {
    const std::wstring context = GetProgId();
    LogFailures(context, [&] { CancelReads(); });
    LogFailures(context, [&] { consistency_.Release(); });
    CEditModelBase::ReleaseDtm();
}

void COnlineEditModel::OnUpdateUI(LONG kind, const std::wstring& payload) {
    if (consistency_.OnConsistencyUploadEvent(kind, payload)) return;
    switch (kind) {
        case UI_NOTIFY_DTMINFO: HandleDtmNotification(payload); break;
        case UI_NOTIFY_VALUE_CHANGED: ApplyBuiltInLayout(); break;
        case UI_NOTIFY_DEVICE_IMAGE_ONLINE: ShowDeviceImage(pictureItem); break;
    }
}

bool COnlineEditModel::IsEditAllowed() {
    return online_ && CEditModelBase::IsEditAllowed();
}

// --- what stands around the pages ---

void COnlineEditModel::ApplyBuiltInLayout() {
    CreateActions();
    UpdateOnlineState();
    IUIController* const controller = GetController();
    controller->ApplyLayoutDescription(GetBuiltInLayout());
    controller->SetToolbarHidden(true);
    if (navigationHidden_) controller->SetNavigationHidden(*navigationHidden_);
    navigationHidden_ = controller->IsNavigationHidden();
    INavigationArea* const navigation = controller->GetNavigationArea();
    if (navigation && !*navigationHidden_) navigation->ExpandAll();
    ShowFirstPage();
    // Last, since the page can do without it.
    ShowIdentification(pictureItem);
}

void COnlineEditModel::CreateActions() {
    if (IActionArea* const actions = GetController()->GetActionArea()) {
        const std::wstring text = Translate(L"BUTTON_LABEL_CLOSE");
        if (!actions->SetActionText(text, ACTION_CLOSE)) actions->AddAction(ACTION_CLOSE, text, false);
    }
    if (IStatusArea* const status = GetController()->GetStatusArea()) {
        status->SetLockState(LockState::Device);
        status->SetDirectMode(true);
    }
}

void COnlineEditModel::UpdateOnlineState() {
    _bstr_t info;
    _com_util_CheckError(GetDtmServices()->GetDTMInfo(info.GetAddress()));
    const IXMLDOMDocument2Ptr document = CGlobalUtilities::LoadXml(info.str());
    online_ = IsOnlineState(CGlobalUtilities::GetNodeValue(document, L"//@state"));
}

void COnlineEditModel::HandleDtmNotification(const std::wstring& info) {
    const IXMLDOMDocument2Ptr document = CGlobalUtilities::LoadXml(info);
    if (!document) return;
    const std::wstring state = CGlobalUtilities::GetNodeValue(document, L"//@state");
    if (!state.empty()) {
        online_ = IsOnlineState(state);
        IApplicationView* const view = GetController()->FindView(GetController()->GetActiveViewId());
        if (view) view->RefreshControls();
    }
    // The end of the checks brings the new texts, too.
    const bool hasNewLanguage =
        CGlobalUtilities::GetNodeValue(document, L"/DTMInfo/@languageChanged") == L"1";
    if (hasNewLanguage && consistency_.IsIdle()) ApplyBuiltInLayout();
}

// --- the checks ---

bool COnlineEditModel::AreChecksNeeded() {
    return IsCheckNeeded(L"IsIdentityCheckNeeded") || IsCheckNeeded(L"IsConsistencyUploadNeeded");
}

bool COnlineEditModel::IsCheckNeeded(const std::wstring& item) {
    const std::wstring answer = GetItem(item);
    return answer != L"0" && answer != L"false";
}

// --- events ---

bool COnlineEditModel::OnAction(CActionEvent& event) {
    IUIController* const controller = GetController();
    switch (event.actionId) {
        case ACTION_CLOSE:
            _com_util_CheckError(GetDtmServices()->CloseRequest(_bstr_t(GetInvokeId()).GetBSTR()));
            if (IActionArea* const actions = controller->GetActionArea()) {
                actions->EnableAction(ACTION_CLOSE, false);
            }
            break;
        case ACTION_NAVIGATION:
            controller->SetNavigationHidden(event.status != 0);
            navigationHidden_ = controller->IsNavigationHidden();
            break;
        case ACTION_PRINT:
            PostMessageW(GetParent(controller->GetHostWindow()), WM_PRINT_REQUEST, 0, 0);
            event.status = 2;
            break;
    }
    return true;
}

void COnlineEditModel::RequestPrint() {
    VARIANT_BOOL accepted = VARIANT_FALSE;
    _com_util_CheckError(GetDtmServices()->SetItem(_bstr_t(L"PrintRequest").GetBSTR(),
                                                   _variant_t(printedFunction, VT_INT), &accepted));
}

bool COnlineEditModel::OnViewActivated(CViewActivatedEvent& event) {
    CancelReads();
    if (IApplicationView* const view = GetController()->FindView(event.viewId)) view->RefreshControls();
    return true;
}

void COnlineEditModel::CancelReads() {
    const IParameterAccessPtr access = GetParameterAccess();
    if (!access) return;
    VARIANT_BOOL done = VARIANT_FALSE;
    _com_util_CheckError(
        access->CancelParameterReadRequests(_bstr_t(GetProgId()).GetBSTR(), VARIANT_FALSE, &done));
}

bool COnlineEditModel::OnValueSet(CValueEvent& event) {
    if (!StoreValue(event, DataSet::Online)) return false;
    _com_util_CheckError(GetParameterAccess()->RequestParameterWrite(
        DataSet::Online, _bstr_t(GetProgId()).GetBSTR(), CConversions::to_long(event.tag), VARIANT_FALSE));
    return true;
}
