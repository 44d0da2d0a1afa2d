#include "ui/offline/EditModel.h"

#include <algorithm>
#include <set>

#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "platform/window/Input.h"
#include "ui/framework/GlobalUtilities.h"
#include "ui/framework/IActionArea.h"
#include "ui/framework/INavigationArea.h"
#include "ui/framework/IStatusArea.h"
#include "ui/framework/IToolbarArea.h"
#include "ui/framework/SharedIcons.h"
#include "ui/framework/model/EditSession.h"
#include "ui/offline/HandleQuota.h"
#include "ui/offline/PagePlace.h"
#include "ui/offline/Pictures.h"

namespace {

enum : LONG {
    ACTION_OK = 100,
    ACTION_CANCEL = 200,
    ACTION_APPLY = 300,
};

constexpr wchar_t pictureItem[] = L"DeviceImagePathOffline";
constexpr LONG printedFunction = 2;

constexpr std::size_t keptViews = 6;
constexpr std::size_t mostActivations = 20;

}  // namespace

// Whatever happens meanwhile, the buttons then fit to it.
class CEditModel::CButtonsGuard {
public:
    explicit CButtonsGuard(CEditModel& model) : model_(model) {}
    ~CButtonsGuard() { model_.EnableButtons(); }
    CButtonsGuard(const CButtonsGuard&) = delete;
    CButtonsGuard& operator=(const CButtonsGuard&) = delete;

private:
    CEditModel& model_;
};

// --- life ---

void CEditModel::Start() {
    const CButtonsGuard guard(*this);
    IUIController* const controller = GetController();
    methods_.Init(controller, GetDtmServices(), this);
    methods_.SetRequesterText(GetProgId());
    controller->SetCustomControlFactory(&controls_);
    controller->SetNavigationRatio(0.25);
    if (INavigationArea* const navigation = controller->GetNavigationArea()) {
        navigation->SetStateIconMode(StateIconMode::FromViews);
    }
    ManageEditSession(GetParameterAccess(), DataSet::Offline, EditSession::Begin);
    isUploading_ = AskDtm(L"IsUploading", false);
    isDownloading_ = AskDtm(L"IsDownloading", false);
    Build();
}

void CEditModel::ReleaseDtm() {
    LogFailures(GetProgId(), [this] { methods_.Release(); });
    LogFailures(GetProgId(),
                [this] { ManageEditSession(GetParameterAccess(), DataSet::Offline, EditSession::End); });
    CEditModelBase::ReleaseDtm();
}

bool CEditModel::IsEditAllowed() {
    // They would become part of the data set unasked. A method goes before the upload, and needs its answers.
    return CEditModelBase::IsEditAllowed() && (!isUploading_ || methods_.IsRunning());
}

bool CEditModel::CanClose() {
    if (methods_.IsRunning()) {
        ShowMessage(L"OFFLINEUI_CANNOT_CLOSE_UI");
        return false;
    }
    const HWND window = GetController()->GetHostWindow();
    if (::IsChild(window, GetFocus())) SetFocus(window);  // what is half typed belongs to the edits
    // They wait in the DTM for the next page, and end with it.
    if (isModified_) ShowMessage(L"OFFLINEUI_CHANGES_NOT_APPLIED");
    return true;
}

// --- what the DTM tells ---

void CEditModel::OnUpdateUI(LONG kind, const std::wstring& payload) {
    const CButtonsGuard guard(*this);
    if (methods_.OnUpdateUI(kind, payload)) return;
    switch (kind) {
        case UI_NOTIFY_DTMINFO: {
            const IXMLDOMDocument2Ptr info = CGlobalUtilities::LoadXml(payload);
            if (info && CGlobalUtilities::GetNodeValue(info, L"/DTMInfo/@languageChanged") == L"1") Build();
            break;
        }
        case UI_NOTIFY_REFRESH: RefreshOpenViews(); break;
        case UI_NOTIFY_VALUE_CHANGED: BuildPages(); break;
        case UI_NOTIFY_DOWNLOAD_STARTED:
            isDownloading_ = true;
            AskForEdits();
            RefreshOpenViews();
            break;
        case UI_NOTIFY_DOWNLOAD_FINISHED:
            isDownloading_ = AskDtm(L"IsDownloading", false);  // the next one may have begun
            BuildPages();
            break;
        case UI_NOTIFY_UPLOAD_STARTED:
            isUploading_ = true;
            GetController()->RefreshAllViews();
            break;
        case UI_NOTIFY_UPLOAD_FINISHED:
            isUploading_ = AskDtm(L"IsUploading", false);
            GetController()->RefreshAllViews();
            BuildPages();
            break;
        case UI_NOTIFY_DEVICE_IMAGE_OFFLINE: ShowDeviceImage(pictureItem); break;
    }
}

// --- what stands around the pages ---

void CEditModel::Build() {
    BuildActions();
    BuildToolbar();
    if (IStatusArea* const status = GetController()->GetStatusArea()) {
        status->SetLockState(GetController()->IsEditingEnabled() ? LockState::DataSet
                                                                 : LockState::DataSetLocked);
    }
    BuildPages();
    // Last, since the pages can do without it.
    ShowIdentification(pictureItem);
}

void CEditModel::BuildActions() {
    IActionArea* const actions = GetController()->GetActionArea();
    if (!actions) return;
    constexpr std::pair<LONG, const wchar_t*> rows[] = {
        {ACTION_OK, L"BUTTON_LABEL_OK"},
        {ACTION_CANCEL, L"BUTTON_LABEL_CANCEL"},
        {ACTION_APPLY, L"BUTTON_LABEL_APPLY"},
    };
    for (const auto& [id, key] : rows) {
        const std::wstring text = Translate(key);
        if (!actions->SetActionText(text, id)) actions->AddAction(id, text, false);
    }
}

void CEditModel::BuildToolbar() {
    IToolbarArea* const toolbar = GetController()->GetToolbarArea();
    if (!toolbar) return;
    toolbar->RemoveButton(ACTION_NAVIGATION);
    toolbar->RemoveButton(ACTION_PRINT);
    toolbar->AddButtonIcon(
        ACTION_NAVIGATION, CSharedIcons::GetIcon(SharedIcon::NavigationTree),
        GetController()->IsNavigationHidden() ? ToolbarButton::Toggle : ToolbarButton::PressedToggle,
        Translate(L"TOOLBAR_SHOW_NAV_TREE"));
    toolbar->AddButtonResourceBitmap(ACTION_PRINT, printerPicture, ToolbarButton::Command,
                                     Translate(L"TOOLBAR_PRINT_UI"));
}

void CEditModel::EnableButtons() {
    if (methods_.IsRunning()) return;  // it has locked them, and unlocks them when it ends
    IUIController* const controller = GetController();
    INavigationArea* const navigation = controller->GetNavigationArea();
    const bool isIdle = !isDownloading_ && !isUploading_;
    const bool canApply = isIdle && controller->GetUserLevel() != L"observer" &&
                          (!navigation || navigation->GetOverallState() != ViewState::Error);
    if (IActionArea* const actions = controller->GetActionArea()) {
        actions->EnableAction(ACTION_OK, canApply);
        actions->EnableAction(ACTION_CANCEL, isIdle);
        actions->EnableAction(ACTION_APPLY, canApply && isModified_);
    }
    if (IToolbarArea* const toolbar = controller->GetToolbarArea()) {
        toolbar->EnableButton(ACTION_NAVIGATION, isIdle);
        toolbar->EnableButton(ACTION_PRINT, isIdle);
    }
}

// --- the pages ---

// The one that is shown stays, if the DTM still has it.
void CEditModel::BuildPages() {
    // A running method needs its page, and brings the notification back when it ends.
    if (methods_.OnUpdateUI(UI_NOTIFY_VALUE_CHANGED, {})) return;
    AskForEdits();
    IUIController* const controller = GetController();
    _bstr_t layout;
    _com_util_CheckError(GetParameterAccess()->GetLayoutDescription(_bstr_t(GetProgId()).GetBSTR(),
                                                                    DataSet::Offline, layout.GetAddress()));
    const CPagePlace place(*controller);
    controller->RemoveAllViews();
    controller->ApplyLayoutDescription(layout.str());
    INavigationArea* const navigation = controller->GetNavigationArea();
    if (!navigation) return;
    navigation->ExpandAll();
    if (controller->FindView(controller->GetActiveViewId())) {
        place.Restore(*controller);
    } else if (const NavigationEntry* const root = navigation->FindEntryByTag(L"RootItem")) {
        navigation->SelectView(root->viewId);
    }
}

void CEditModel::RefreshOpenViews() {
    for (const LONG viewId : std::set(recentViews_.begin(), recentViews_.end())) RefreshView(viewId);
}

void CEditModel::RefreshView(LONG viewId) {
    IApplicationView* const view = GetController()->FindView(viewId);
    if (!view || viewId == METHOD_VIEW_ID) return;
    _bstr_t values;
    _com_util_CheckError(GetParameterAccess()->GetViewData(
        DataSet::Offline, _bstr_t(view->GetControlList()).GetBSTR(), values.GetAddress()));
    GetController()->SetViewState(viewId, values.str());
}

bool CEditModel::OnViewRequest(CViewRequestEvent& event) {
    _bstr_t layout;
    _com_util_CheckError(GetParameterAccess()->GetLayoutDescriptionAlt(
        _bstr_t(GetProgId()).GetBSTR(), DataSet::Offline, event.viewId, layout.GetAddress()));
    GetController()->ApplyLayoutDescription(layout.str());
    return true;
}

bool CEditModel::OnViewActivated(CViewActivatedEvent& event) {
    recentViews_.push_front(event.viewId);
    TrimViews();
    return true;
}

void CEditModel::TrimViews() {
    if (!IsViewLimitReached()) return;
    const std::deque<LONG> activations = recentViews_;
    recentViews_.resize(std::min(recentViews_.size(), keptViews));
    for (const LONG viewId : activations) {
        if (IsRecentView(viewId)) continue;
        if (HasWrongInput(viewId)) {
            recentViews_.push_back(viewId);
        } else {
            GetController()->RemoveView(viewId);
        }
    }
}

bool CEditModel::HasWrongInput(LONG viewId) const {
    IApplicationView* const view = GetController()->FindView(viewId);
    return view && view->GetViewState() == ViewState::Error;
}

bool CEditModel::IsViewLimitReached() const {
    return recentViews_.size() >= mostActivations || AreHandlesShort();
}

bool CEditModel::IsRecentView(LONG viewId) const {
    return std::ranges::count(recentViews_, viewId) > 0;
}

// --- events ---

bool CEditModel::HandleEvent(CUIEventBase& event) {
    const CButtonsGuard guard(*this);
    if (methods_.OnEvent(event)) return true;
    if (!CEditModelBase::HandleEvent(event)) return false;
    if (dynamic_cast<CViewRequestEvent*>(&event)) return true;
    const LONG activeView = GetController()->GetActiveViewId();
    RefreshView(activeView);
    // A field sends its text when the focus leaves it, and another page may be shown by then.
    const auto* const value = dynamic_cast<CValueEvent*>(&event);
    if (value && value->viewId != activeView) RefreshView(value->viewId);
    return true;
}

bool CEditModel::OnValueSet(CValueEvent& event) {
    // While the page is busy, it has not heard of an upload, which would take the value over.
    if (AskDtm(L"IsUploading", isUploading_)) return true;
    if (StoreValue(event, DataSet::Offline)) isModified_ = true;
    return true;
}

bool CEditModel::OnAction(CActionEvent& event) {
    // The answer would be about something else. The tree's button has changed by itself already.
    if (isAsking_ && event.actionId != ACTION_NAVIGATION) return true;
    switch (event.actionId) {
        case ACTION_OK:
            if (methods_.IsRunning()) {
                ShowMessage(L"OFFLINEUI_CANNOT_APPLY_CLOSE_UI");
            } else if (Apply()) {
                Close();
            }
            break;
        case ACTION_CANCEL:
            if (isModified_ && !Confirm(L"OFFLINEUI_ASK_USER_CLOSE_UI")) break;
            if (methods_.IsRunning()) {
                ShowMessage(L"OFFLINEUI_CANNOT_CLOSE_UI");
            } else if (Discard()) {
                Close();
            }
            break;
        case ACTION_APPLY:
            if (methods_.IsRunning()) {
                ShowMessage(L"OFFLINEUI_CANNOT_APPLY_DATA");
            } else if (Apply()) {
                RefreshOpenViews();
            }
            break;
        case ACTION_NAVIGATION: GetController()->SetNavigationHidden(event.status != 0); break;
        case ACTION_PRINT: {
            VARIANT_BOOL accepted = VARIANT_FALSE;
            _com_util_CheckError(GetDtmServices()->SetItem(_bstr_t(L"PrintRequest").GetBSTR(),
                                                           _variant_t(printedFunction, VT_I4), &accepted));
            event.status = 2;
            break;
        }
        default:
            if (!event.tag.empty()) methods_.StartMethod(event.tag);
    }
    return true;
}

// --- the edits ---

bool CEditModel::AskDtm(const wchar_t* item, bool otherwise) {
    bool answer = otherwise;
    LogFailures(GetProgId(), [&] { answer = GetItem(item) == L"1"; });
    return answer;
}

void CEditModel::AskForEdits() {
    isModified_ = AskDtm(L"HasUnappliedEdits", isModified_);
}

bool CEditModel::Apply() {
    return !isModified_ || EndEdits(EditSession::Apply, L"OFFLINEUI_CANNOT_APPLY_DATA");
}

bool CEditModel::Discard() {
    return EndEdits(EditSession::Discard, L"OFFLINEUI_CANNOT_CLOSE_UI");
}

bool CEditModel::EndEdits(LONG code, const wchar_t* refusal) {
    bool isAccepted = false;
    LogFailures(GetProgId(),
                [&] { isAccepted = ManageEditSession(GetParameterAccess(), DataSet::Offline, code); });
    if (isAccepted) {
        isModified_ = false;
    } else {
        ShowMessage(refusal);
    }
    return isAccepted;
}

void CEditModel::Close() {
    _com_util_CheckError(GetDtmServices()->CloseRequest(_bstr_t(GetInvokeId()).GetBSTR()));
}

void CEditModel::ShowMessage(const wchar_t* key) {
    const IUserInteractionPtr user(GetDtmServices());
    if (!user) return;
    _com_util_CheckError(user->ShowUserMessage(MessageType::Information,
                                               _bstr_t(Translate(L"OFFLINEUI_MSGBOX_TITLE")).GetBSTR(),
                                               _bstr_t(Translate(key)).GetBSTR()));
}

bool CEditModel::Confirm(const wchar_t* key) {
    const IUserInteractionPtr user(GetDtmServices());
    if (!user) return false;
    LONG answer = MessageAnswer::None;
    isAsking_ = true;
    const HRESULT result = user->AskUserQuestion(
        MessageType::Question, _bstr_t(Translate(L"OFFLINEUI_MSGBOX_TITLE")).GetBSTR(),
        _bstr_t(Translate(key)).GetBSTR(), MessageButtons::YesNo, MessageButton::No, &answer);
    isAsking_ = false;
    _com_util_CheckError(result);
    return answer == MessageAnswer::Yes;
}
